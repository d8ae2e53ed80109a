#pragma once

// A sandbox match belongs to one human who plays alone: what they may do, who is a mere practice target, and how much
// fits on the map.
//
//     SandboxRules sandbox(humanOwner, economy, buildings, production, visibility);
//     sandbox.SetOptions({.FreeCredits = true, .Instant = true});

#include <cstdint>
#include <unordered_set>

#include "Definitions/ModeDefinitions.h"
#include "Rules/Economy/EconomyRules.h"
#include "Rules/Production/ProductionRules.h"
#include "Rules/Vision/TeamVisibility.h"

namespace Ordovan::Rules {

using namespace Match;

class SandboxRules {
public:
    SandboxRules(std::int64_t owner, EconomyRules& economy, BuildingRules& buildings, const ProductionRules& production,
                 TeamVisibility& visibility);

    const SandboxOptionsDefinition& GetOptions() const { return options_; }
    /// A number that rises with every change of the options.
    std::int64_t Revision() const { return revision_; }
    void SetOptions(const SandboxOptionsDefinition& options);

    // Limits are for all owners together

    static constexpr int UnitLimit = ModeDefinitions::Sandbox.UnitLimit;
    static constexpr int BuildingLimit = ModeDefinitions::Sandbox.BuildingLimit;
    /// All units of the match, also those that ride in transports.
    int UnitCount() const { return production_.CountUnits(); }
    int BuildingCount() const { return static_cast<int>(buildings_.BuildingCount()); }
    bool CanCreateUnit(std::int64_t owner) const;

    /// Makes a unit a practice target, for as long as it lives: it sees nothing and helps nobody.
    void MarkPassive(const EntityKey& unit);
    bool IsPassive(const EntityKey& unit) const { return passive_.contains(unit); }
    /// The unit has left the match.
    void Forget(const EntityKey& unit);

private:
    const MatchState& match_;
    int team_;
    EconomyRules& economy_;
    BuildingRules& buildings_;
    const ProductionRules& production_;
    TeamVisibility& visibility_;
    SandboxOptionsDefinition options_ = ModeDefinitions::Sandbox.Options;
    std::int64_t revision_ = 0;
    std::unordered_set<EntityKey> passive_;
};

}  // namespace Ordovan::Rules
