#pragma once

// What the referee of the tutorial tells the match and the player.

#include <cstdint>
#include <optional>

#include "Match/Entities/Entity.h"

namespace Ordovan::Match {

/// What proves each of the six steps, in their order.
enum class TrainingProof : std::int32_t {
    /// The marked unit was selected.
    Selection,
    /// An attack on the target was ordered. The step ends when the target is gone.
    Attack,
    BuildingCompleted,
    Economy,
    UnitProduced,
    /// The outpost was destroyed or taken.
    OutpostResolved
};

enum class TrainingResetReason : std::int32_t {
    /// The player asked for it.
    Manual,
    /// No unit is left to fight with.
    Auto,
    /// The target was gone before the player had ordered an attack.
    TargetLost,
    /// The step needs a sound base.
    Prerequisite
};

/// Whom and what the lesson is about.
struct TrainingScenario {
    EntityKey MarkedUnit;
    EntityKey Target;
    EntityKey Outpost;

    bool operator==(const TrainingScenario&) const = default;
};

/// Names the situation that the player acts in. Reports about an earlier one are refused.
struct TrainingAttempt {
    Uid RunId;
    std::int64_t Number = 0;

    bool operator==(const TrainingAttempt&) const = default;
};

struct TrainingSnapshot {
    /// False when the lesson can't go on.
    bool Valid = false;
    bool HasScenario = false;
    TrainingAttempt Attempt{};
    /// Steps proven, 0 to 6.
    int Step = 0;
    /// The target died before an attack was ordered: the player must do that.
    bool NeedAttack = false;
    /// The step has just started again by itself.
    bool Retrying = false;
    bool ResetFailed = false;
    std::optional<TrainingResetReason> PendingReset{};
    TrainingScenario Scenario{};

    /// The number of the step that the player is at, from 1 to 6.
    int CurrentStep() const { return Completed() ? 6 : Step + 1; }
    bool Completed() const { return Step >= 6; }
    bool operator==(const TrainingSnapshot&) const = default;
};

/// What the match must do so that the lesson can go on. In every case it also gives the player back what is missing of
/// the base, a harvester, and credits up to TrainingRules::CreditFloor.
struct TrainingResetPlan {
    TrainingResetReason Reason{};
    TrainingAttempt Attempt{};
    /// The step that the player was at, and the one to go on with.
    int RetryStep = 0;
    int ResumeStep = 0;

    bool RemoveCombatUnits = false;
    /// How many Minigunners the player gets. The first is the new marked unit when they come in step 1 or 2.
    int SpawnSquad = 0;
    bool RespawnTarget = false;
    bool RestoreTargetHp = false;
    /// The outpost must be built anew, with TrainingRules::OutpostHp; that is also what a damaged one is restored to.
    bool RecreateOutpost = false;
    bool RestoreOutpostHp = false;

    bool operator==(const TrainingResetPlan&) const = default;
};

}  // namespace Ordovan::Match
