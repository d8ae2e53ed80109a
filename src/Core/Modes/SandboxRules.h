#pragma once

// A sandbox match belongs to one human who plays alone: what they may do, who is a mere practice target, and how much
// fits on the map.
//
//     SandboxRules sandbox(humanOwner, economy, production, visibility);
//     sandbox.TrySetOptions(actor, {.FreeCredits = true, .Instant = true});

#include <cstdint>
#include <unordered_set>

#include "Core/Economy/EconomyRules.h"
#include "Core/Economy/ProductionRules.h"
#include "Core/Vision/TeamVisibility.h"
#include "Definitions/ModeDefinitions.h"

namespace Ordovan::Core {

class SandboxRules {
public:
    /// Throws ArgumentError when the match is no sandbox, or not `owner`'s.
    SandboxRules(std::int64_t owner, EconomyRules& economy, ProductionRules& production, TeamVisibility& visibility);

    /// Nobody else joined. The match must end when this fails.
    bool IsSoloPresenceValid() const;

    const SandboxOptionsDefinition& GetOptions() const { return options_; }
    /// Rises with every change of the options.
    std::int64_t Revision() const { return revision_; }
    /// All of them or none.
    bool TrySetOptions(const ActorHandle& actor, const SandboxOptionsDefinition& options);

    // Limits are for all owners together

    static constexpr int UnitLimit = ModeDefinitions::Sandbox.UnitLimit;
    static constexpr int BuildingLimit = ModeDefinitions::Sandbox.BuildingLimit;
    /// Those that ride in transports count too.
    int UnitCount() const;
    int BuildingCount() const { return static_cast<int>(economy_.Buildings().BuildingCount()); }
    bool CanCreateUnit(std::int64_t owner) const;

    /// Makes a unit a practice target, for as long as it lives: it sees nothing and helps nobody.
    bool TryMarkPassive(const EntityKey& unit);
    bool IsPassive(const EntityKey& unit) const { return passive_.contains(unit); }

    void Tick();

private:
    MatchBinding match_;
    std::int64_t owner_;
    int team_;
    EconomyRules& economy_;
    ProductionRules& production_;
    TeamVisibility& visibility_;
    SandboxOptionsDefinition options_;
    std::int64_t revision_ = 0;
    std::unordered_set<EntityKey> passive_;
};

}  // namespace Ordovan::Core
