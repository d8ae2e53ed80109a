#pragma once

// Leads the player of a training match through the lesson: it lays out the ground, shows the referee what the player
// has done, and lets them try again.

#include "Base/Event.h"
#include "Core/Modes/TrainingField.h"
#include "Core/Modes/TrainingLesson.h"
#include "Core/Modes/TrainingRules.h"

namespace Ordovan::Core {

class TrainingCoach final : public TrainingLesson {
public:
    explicit TrainingCoach(MatchRules& rules);
    TrainingCoach(const TrainingCoach&) = delete;
    TrainingCoach& operator=(const TrainingCoach&) = delete;

    /// As soon as the match runs. A match in which no lesson can be given goes on without one.
    void Start();
    void Tick();

    TrainingSnapshot Snapshot() const override { return referee_.Snapshot(); }
    const std::optional<TrainingAnchors>& Anchors() const override { return field_.Anchors(); }
    bool ReportSelection(const TrainingAttempt& attempt, const EntityKey& unit) override {
        return referee_.Observe(attempt, TrainingProof::Selection, unit);
    }
    bool RequestRetry(const TrainingAttempt& attempt) override { return referee_.RequestRetry(attempt); }
    bool IsOver() const override;

private:
    void ReportAttack();
    void ReportProduced(const EntityKey& unit, const EntityKey& producer);
    /// What can be seen from how things stand.
    void ReportState();
    void ResetIfNeeded();

    MatchRules& rules_;
    TrainingRules& referee_;
    TrainingField field_;
    Subscription commands_;
    Subscription production_;
    /// The player's harvester has unloaded crystal in the third step or the fourth.
    bool hasDeposited_ = false;
    std::optional<double> completedAt_;
};

}  // namespace Ordovan::Core
