#pragma once

// What a team's picture of a match is made of, beside the records that the rules themselves hand out.

#include <cstdint>
#include <optional>

#include "Base/SharedList.h"
#include "Definitions/Faction.h"
#include "Match/Entities/Entity.h"
#include "Match/Picture/CombatReadout.h"

namespace Ordovan::Match {

/// One unit, building or crystal cell as the viewer's team knows it. Another team's decoy is a heavy tank here.
struct ViewEntity {
    EntityKey Key;
    /// The owner's id; 0 for a neutral entity.
    std::int64_t Owner = 0;
    /// The owner's team; 0 when nobody who plays owns the entity.
    int Team = 0;
    Name DefinitionId;
    WorldPosition Position;
    /// Radians: where the body of a unit faces.
    double Heading = 0;
    /// How near a click must be, in world units.
    double SelectionRadius = 0;
    bool IsAlive = false;
    /// The part of its hit points that the entity still has, from 0 to 1.
    double HealthFraction = 0;
    /// False only for a building under construction.
    bool IsBuilt = true;
    /// The part of a building that stands, from 0 to 1.
    double BuildProgress = 1;
    /// What it attacks, where that is and in which direction; none when the viewer is not told of the target.
    std::optional<EntityKey> TargetKey{};
    std::optional<WorldPosition> AimPosition{};
    /// Radians.
    std::optional<double> AimYaw{};
    /// Veterans have 1 or more.
    int Rank = 0;
    /// Drives backwards.
    bool IsReversing = false;
    /// Sits in a building of the landscape.
    bool IsGarrisoned = false;
    Ordovan::Faction Faction{};
    /// Another's or a neutral building as the team last saw it. It may be gone by now.
    bool IsRemembered = false;

    bool operator==(const ViewEntity&) const = default;
};

/// A shot, a hit or a loss, as far as the viewer's team sees it: Attacker and Origin when it sees where the shot left,
/// all else when it sees where it lands.
struct ProjectedReadout {
    CombatReadoutKind Kind{};
    std::optional<EntityKey> Attacker{};
    std::optional<EntityKey> Target{};
    std::optional<WorldPosition> Origin{};
    std::optional<WorldPosition> Position{};
    DamageCause Cause = DamageCause::None;
    double Damage = 0;
    /// When a bomb that still falls will land.
    std::optional<double> ImpactAt{};

    bool operator==(const ProjectedReadout&) const = default;
};

/// The fog of war of the viewer's team. Cells are indexes x + z * GridWidth, in no order. Comparing is cheap: lists
/// that did not change are the same.
struct ViewFog {
    std::int64_t Revision = 0;
    int ViewerTeam = 0;
    int GridWidth = 0;
    int GridHeight = 0;
    SharedList<int> VisibleCells = EmptyList<int>();
    /// Ever seen, those visible now included.
    SharedList<int> ExploredCells = EmptyList<int>();
    /// The team sees the whole map, whatever the cells say.
    bool RevealAll = false;

    bool operator==(const ViewFog&) const = default;
};

}  // namespace Ordovan::Match
