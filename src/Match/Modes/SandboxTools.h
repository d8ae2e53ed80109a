#pragma once

// What the player of a sandbox match can do beyond playing: change the rules, and put units on the map to command or
// to shoot at.
//
//     if (SandboxTools* tools = match.Sandbox()) {
//         tools->TrySetOptions({.FreeCredits = true, .Instant = true});
//         tools->TrySpawn("HeavyTank", SandboxSpawnSide::Target, 5, {200, 0, 300});
//     }

#include <cstdint>
#include <string_view>

#include "Definitions/ModeDefinitions.h"
#include "Match/Entities/Entity.h"

namespace Ordovan::Match {

enum class SandboxSpawnSide : std::int32_t {
    Own,
    /// The units belong to the opponent, stand still and shoot at nobody.
    Target
};

struct SandboxSpawnResult {
    int Spawned = 0;
    /// Why there are not more: "unitLimit", "noSpace" or "unavailable"; empty when all have come.
    std::string_view Reason;

    bool operator==(const SandboxSpawnResult&) const = default;
};

class SandboxTools {
public:
    virtual ~SandboxTools() = default;

    virtual const SandboxOptionsDefinition& Options() const = 0;
    /// Takes all options or none.
    virtual bool TrySetOptions(const SandboxOptionsDefinition& options) = 0;

    /// The units and buildings of all players together; ModeDefinitions::Sandbox has the limits.
    virtual int UnitCount() const = 0;
    virtual int BuildingCount() const = 0;
    /// Creates one unit or five, at `position` or around it.
    virtual SandboxSpawnResult TrySpawn(std::string_view unitType, SandboxSpawnSide side, int count,
                                        const WorldPosition& position) = 0;
};

}  // namespace Ordovan::Match
