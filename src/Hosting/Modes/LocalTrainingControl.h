#pragma once

// Leads the player of a training match through his lesson: it lays out the ground, shows his referee what he has done,
// and lets him try again. The application asks it each frame:
//
//     const TrainingSnapshot lesson = control.Snapshot();
//     if (selection.Contains(lesson.Scenario.MarkedUnit)) control.ReportSelection(lesson.Attempt, ...);
//     if (control.TryTakeCompletion()) cheer();
//     if (control.IsRetireDue()) endMatch();

#include "Base/Event.h"
#include "Core/Modes/TrainingRules.h"
#include "Hosting/Modes/TrainingField.h"

namespace Ordovan::Hosting {

using namespace Core;

class LocalTrainingControl {
public:
    explicit LocalTrainingControl(MatchRules& rules);
    LocalTrainingControl(const LocalTrainingControl&) = delete;
    LocalTrainingControl& operator=(const LocalTrainingControl&) = delete;

    /// As soon as the match runs. A match in which no lesson can be given goes on without one.
    void Start();
    void Tick();

    TrainingSnapshot Snapshot() const { return referee_.Snapshot(); }
    /// None when there is no lesson.
    const std::optional<TrainingAnchors>& Anchors() const { return field_.Anchors(); }
    /// The player has selected this unit. Whether that was the first step.
    bool ReportSelection(const TrainingAttempt& attempt, const EntityKey& unit) {
        return referee_.Observe(attempt, TrainingProof::Selection, unit);
    }
    /// The player wants to start the step anew.
    bool RequestRetry(const TrainingAttempt& attempt) { return referee_.RequestRetry(attempt); }
    /// True once, when the last step is done.
    bool TryTakeCompletion();
    /// The player has had time to enjoy it: the match can end.
    bool IsRetireDue() const;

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
    bool isCompletionTaken_ = false;
};

}  // namespace Ordovan::Hosting
