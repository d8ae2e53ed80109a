#pragma once

// Leads the player of a training match through the lesson: it lays out the ground, shows the referee what the player
// has done, and lets them try again.

#include "Base/Event.h"
#include "Hosting/Modes/TrainingField.h"
#include "Match/Modes/TrainingLesson.h"
#include "Rules/MatchRules.h"
#include "Rules/Modes/TrainingRules.h"

namespace Ordovan::Hosting {

class TrainingCoach final : public Match::TrainingLesson {
public:
    explicit TrainingCoach(Rules::MatchRules& rules);
    TrainingCoach(const TrainingCoach&) = delete;
    TrainingCoach& operator=(const TrainingCoach&) = delete;

    /// As soon as the match runs. A match in which no lesson can be given goes on without one.
    void Start();
    void Tick();

    Match::TrainingSnapshot Snapshot() const override { return referee_.Snapshot(); }
    const std::optional<Match::TrainingAnchors>& Anchors() const override { return field_.Anchors(); }
    bool ReportSelection(const Match::TrainingAttempt& attempt, const Match::EntityKey& unit) override {
        return referee_.Observe(attempt, Match::TrainingProof::Selection, unit);
    }
    bool RequestRetry(const Match::TrainingAttempt& attempt) override { return referee_.RequestRetry(attempt); }
    bool IsOver() const override;

private:
    void ReportAttack();
    void ReportProduced(const Match::EntityKey& unit, const Match::EntityKey& producer);
    /// What can be seen from how things stand.
    void ReportState();
    void ResetIfNeeded();

    Rules::MatchRules& rules_;
    Rules::TrainingRules& referee_;
    TrainingField field_;
    Subscription commands_;
    Subscription production_;
    /// The player's harvester has unloaded crystal in the step that asks for it.
    bool hasDeposited_ = false;
    /// By when the player has read that step; none before it begins.
    std::optional<double> readAt_;
    std::optional<double> completedAt_;
};

}  // namespace Ordovan::Hosting
