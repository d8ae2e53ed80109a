#pragma once

// What the player's side sees of the lesson in a training match, and tells it.
//
//     if (TrainingLesson* lesson = match.Lesson()) {
//         const TrainingSnapshot now = lesson->Snapshot();
//         if (IsSelected(now.Scenario.MarkedUnit)) lesson->ReportSelection(now.Attempt, now.Scenario.MarkedUnit);
//     }

#include <optional>

#include "Match/Modes/TrainingRecords.h"

namespace Ordovan::Match {

/// Where the player has to look.
struct TrainingAnchors {
    WorldPosition Squad;
    WorldPosition Target;
    WorldPosition Outpost;

    bool operator==(const TrainingAnchors&) const = default;
};

class TrainingLesson {
public:
    virtual ~TrainingLesson() = default;

    virtual TrainingSnapshot Snapshot() const = 0;
    /// None when the map has no room for a lesson.
    virtual const std::optional<TrainingAnchors>& Anchors() const = 0;
    /// The player has selected this unit. Whether that was the first step.
    virtual bool ReportSelection(const TrainingAttempt& attempt, const EntityKey& unit) = 0;
    /// The player wants to start the step anew.
    virtual bool RequestRetry(const TrainingAttempt& attempt) = 0;
    /// The last step is done, and the player has had time to enjoy it: the match can end.
    virtual bool IsOver() const = 0;
};

}  // namespace Ordovan::Match
