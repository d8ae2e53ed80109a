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
#include <string_view>
#include <vector>

#include "Match/Modes/TrainingRecords.h"
#include "Rules/State/MatchAuthority.h"

namespace Ordovan::Rules {

using namespace Match;

class TrainingRules {
public:
    static constexpr int SquadSize = 3;
    static constexpr double CreditFloor = 400;
    static constexpr double OutpostHp = 160;
    /// Seconds from the last proof to the end of the match.
    static constexpr double CompleteDelaySeconds = 2.5;

    TrainingRules(const MatchAuthority& authority, std::int64_t humanOwner)
        : authority_(authority), human_(humanOwner) {}

    /// Begins the lesson; once. The player's unit is a Minigunner, the target any unit of a computer commander, and the
    /// outpost that commander's PowerPlant.
    bool BindScenario(const TrainingScenario& scenario);

    /// Whether it proves the current step, or, for an attack, was noted.
    bool Observe(const TrainingAttempt& attempt, TrainingProof proof, const EntityKey& subject);
    void Tick();
    /// The player has lost a part of the base: they get it back when the step needs it.
    void ReportGapInBase();

    bool RequestRetry(const TrainingAttempt& attempt);
    /// None while no reset is due. It stays due until it is committed or reported as failed.
    std::optional<TrainingResetPlan> TryPlanReset(const TrainingAttempt& attempt) const;
    bool CommitReset(const TrainingResetPlan& plan, const TrainingScenario& scenario);
    bool ReportResetFailed(const TrainingAttempt& attempt);

    TrainingSnapshot Snapshot() const;
    /// The player's units that can win a fight.
    std::vector<EntityKey> Fighters() const;
    /// The lesson can't go on.
    void GiveUp() { isGivenUp_ = true; }

private:
    static constexpr int Steps = 6;

    /// A lesson is under way.
    bool IsTeaching() const { return !isGivenUp_ && attempt_.Number > 0 && step_ < Steps; }
    bool Accepts(const TrainingAttempt& attempt) const { return IsTeaching() && attempt == attempt_; }
    /// Whether the entity lives, belongs to `owner`, and is of that type if one is named.
    bool Owns(std::int64_t owner, const EntityKey& key, std::string_view definitionId = {}) const;
    bool HasBarracks() const { return Owns(human_, barracks_); }
    /// No reset is due, and the last one hasn't just failed.
    bool MayReset() const { return !pendingReset_ && now_ >= patienceUntil_; }

    bool Proves(TrainingProof proof, const EntityKey& subject) const;
    void BeginStep(int step);
    bool AcceptsScenario(const TrainingResetPlan& plan, const TrainingScenario& scenario) const;

    const MatchAuthority& authority_;
    std::int64_t human_;
    /// Who owned the target and the outpost in the beginning.
    std::int64_t opponent_ = 0;

    bool isGivenUp_ = false;
    TrainingScenario scenario_;
    TrainingAttempt attempt_;
    /// Steps proven: the proof that is due next has this number.
    int step_ = 0;

    bool attackOrdered_ = false;
    bool needAttack_ = false;
    /// The one that proved its step. The next two steps need it.
    EntityKey barracks_;
    /// The player's when the step began: only another one proves that somebody was trained.
    std::vector<EntityKey> former_;

    std::optional<TrainingResetReason> pendingReset_;
    bool resetFailed_ = false;
    /// Until when the player is told that the step has started again, in seconds of the match clock.
    std::optional<double> retryingUntil_;
    /// No reset by itself before that.
    double patienceUntil_ = 0;
    /// The match clock at the last tick.
    double now_ = 0;
};

}  // namespace Ordovan::Rules
