#pragma once

// The referee of the tutorial: six steps, each of which the player proves by doing. It changes nothing in the match.
// When the lesson can't go on, such as after the target's death, it asks for a reset, which the match carries out:
//
//     if (const auto plan = training.TryPlanReset(training.Snapshot().Attempt)) {
//         ... do as planned; then one of:
//         training.CommitReset(*plan, scenario);
//         training.ReportResetFailed(plan->Attempt);
//     }

#include <cstdint>
#include <optional>

#include "Core/Match/MatchBinding.h"
#include "Core/Modes/TrainingRecords.h"

namespace Ordovan::Core {

class TrainingRules {
public:
    static constexpr int SquadSize = 3;
    static constexpr double CreditFloor = 400;
    static constexpr double OutpostHp = 160;
    /// Seconds from the last proof to the end of the match.
    static constexpr double CompleteDelaySeconds = 2.5;

    /// Throws ArgumentError when the match is no training match, or `humanOwner` is not the only human who plays.
    TrainingRules(MatchAuthority& authority, std::int64_t humanOwner);

    /// Begins the lesson; once. The player's unit is a Minigunner, the target any unit of a computer commander, and the
    /// outpost that commander's PowerPlant.
    bool BindScenario(const TrainingScenario& scenario);

    /// Whether it proves the current step, or, for an attack, was noted.
    bool Observe(const TrainingAttempt& attempt, TrainingProof proof, const EntityKey& subject);
    void Tick();

    bool RequestRetry(const TrainingAttempt& attempt);
    /// None while no reset is due. It stays due until it is committed or reported as failed.
    std::optional<TrainingResetPlan> TryPlanReset(const TrainingAttempt& attempt) const;
    bool CommitReset(const TrainingResetPlan& plan, const TrainingScenario& scenario);
    bool ReportResetFailed(const TrainingAttempt& attempt);

    TrainingSnapshot Snapshot() const;
    void Invalidate();

private:
    MatchBinding match_;
    std::int64_t human_;
};

}  // namespace Ordovan::Core
