/*
 * Carries one match from its start through every frame, and takes out players who have lost.
 * Advance goes through the clock, the orders, the steered units, the scheduled jobs, the verdict
 * and the pictures in that order; the scheduler gets this session so that it can call Run for the
 * jobs that are due.
 */
#include "Hosting/MatchSession.h"

#include <utility>

#include "Base/ScopedFlag.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

/// How long such a match may last.
std::optional<double> TimeLimitOf(const MatchSetup& setup) {
    switch (setup.Kind) {
        case MatchKind::Normal:
            return setup.Options.DeadlineSeconds;
        case MatchKind::Blitz:
            return ModeDefinitions::Blitz.Duration;
        default:
            return std::nullopt;
    }
}

}  // namespace

MatchSession::MatchSession(MatchSetup setup)
    : setup_(std::move(setup)), rules_(setup_), scheduler_(rules_.State(), *this), computers_(rules_) {
    if (rules_.Training) {
        coach_.emplace(rules_);
    }
    if (rules_.Sandbox) {
        sandbox_.emplace(rules_);
    }
}

bool MatchSession::Start() {
    std::optional<double> deadline = TimeLimitOf(rules_.Setup);
    // The limit becomes a moment of the match clock: 600 seconds from a start at 5 end at 605.
    if (deadline) {
        *deadline += rules_.Clock.Now;
    }
    // When the start is refused, the referee, the coach and the crates are left untouched.
    if (!rules_.Authority.Start(deadline)) {
        return false;
    }
    referee_.Start();
    if (coach_) {
        coach_->Start();
    }
    if (IsContest(rules_.Setup.Kind)) {
        rules_.Crates.DropFirst();
        if (rules_.Setup.Options.IonStorms) {
            rules_.Storms.Start();
        }
    }
    rules_.RefreshFog();
    return true;
}

void MatchSession::Advance(double dt, double skipped) {
    const ScopedFlag advancing(isAdvancing_);
    // Skipped time moves only the clock: with dt 0.1 and skipped 0.4 it gains 0.5, while drivers
    // and jobs get 0.1.
    rules_.Clock.Now += dt + skipped;
    rules_.Authority.CheckDeadline();
    const bool hadOrders = !rules_.Router.Drain().empty();
    if (hadOrders && dt == 0) {
        // In a pause, no turn comes that would count what was sold.
        rules_.Economy.RecalculatePowerAndStorage(rules_.Buildings.SnapshotBuildings());
    }
    rules_.Drivers.Step(dt);
    scheduler_.Step(dt);
    // After the jobs, which may have settled the match already, and before the pictures, so that
    // they can show the verdict.
    referee_.DecideIfEnded();
    views_.Publish();
    Advanced.Raise();
}

void MatchSession::EliminateOwner(std::int64_t owner, std::string_view reason) {
    referee_.LetGo(owner, reason);
    rules_.Strikes.Dismiss(owner);
    rules_.ControlPoints.Release(owner);
    rules_.Neutral.Release(owner);
    const auto entities = rules_.State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        // The loop runs over a snapshot, so removing entities does not disturb it.
        if (entity.Owner == owner && rules_.Authority.RemoveEntity(entity.Key)) {
            rules_.Removals.OnDestroyed(entity);
        }
    }
    rules_.RefreshFog();
    // The entities are gone by now, so a team without another base is out: of teams 1 and 2,
    // losing the last of 2 lets 1 win.
    referee_.Tick("abandon");
}

}  // namespace Ordovan::Hosting
