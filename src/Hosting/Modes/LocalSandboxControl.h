#pragma once

// What the player of a sandbox match can do beyond playing: change the rules, and put units on the map for himself or
// to shoot at.
//
//     control.TrySetOptions({.FreeCredits = true, .Instant = true});
//     control.TrySpawn("HeavyTank", SandboxSpawnSide::Target, 5, {200, 0, 300});

#include <cstdint>
#include <optional>
#include <string_view>

#include "Core/Modes/SandboxRules.h"

namespace Ordovan::Hosting {

using namespace Core;

struct MatchRules;

enum class SandboxSpawnSide : std::int32_t {
    Own,
    /// Of the opponent: they stand still and shoot at nobody.
    Target
};

struct SandboxSpawnResult {
    int Spawned = 0;
    /// Why there are not more: "unitLimit", "noSpace" or "unavailable"; empty when all have come.
    std::string_view Reason;

    bool operator==(const SandboxSpawnResult&) const = default;
};

class LocalSandboxControl {
public:
    LocalSandboxControl(MatchRules& rules, ActorHandle human) : rules_(rules), human_(std::move(human)) {}

    /// What is allowed now, and how many units and buildings there are.
    const SandboxRules& Rules() const;
    /// Somebody else plays here: the match must end.
    bool RetireRequired() const { return !Rules().IsSoloPresenceValid(); }

    bool TrySetOptions(const SandboxOptionsDefinition& options);
    /// One unit or five, at `position` or around it.
    SandboxSpawnResult TrySpawn(std::string_view unitType, SandboxSpawnSide side, int count,
                                const WorldPosition& position);

private:
    std::optional<WorldPosition> FindRoom(const UnitDefinition& unit, const WorldPosition& position) const;
    bool IsFree(const UnitDefinition& unit, const WorldPosition& position) const;

    MatchRules& rules_;
    ActorHandle human_;
};

}  // namespace Ordovan::Hosting
