#pragma once

#include <cstdint>
#include <optional>

#include "Match/Entities/Entity.h"

namespace Ordovan::Match {

enum class HarvesterState : std::int32_t {
    /// Goes where its player sent it, or flees to a construction yard.
    ManualMove,
    Idle,
    /// Found nothing to do and looks again in a few seconds.
    Waiting,
    MovingToField,
    Harvesting,
    ReturningToRefinery,
    Depositing
};
constexpr HarvesterState LastOf(HarvesterState) {
    return HarvesterState::Depositing;
}

struct HarvesterSnapshot {
    EntityKey Key;
    std::int64_t Owner = 0;
    HarvesterState State{};
    /// Crystal on board.
    double Cargo = 0;
    double Capacity = 0;
    /// The crystal that it goes to or harvests.
    std::optional<CellCoordinate> TargetCell{};
    std::optional<EntityKey> RefineryKey{};

    bool IsHarvesting() const { return State == HarvesterState::Harvesting; }
    bool operator==(const HarvesterSnapshot&) const = default;
};

}  // namespace Ordovan::Match
