#include "Hosting/MatchSession.h"

namespace Ordovan::Hosting {

using namespace Core;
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

MatchSession::MatchSession(const MatchSetup& setup)
    : rules_(setup),
      scheduler_(rules_.Authority, rules_.Router, *this),
      human_(setup.HumanOwner != 0 ? rules_.Authority.IssueActor(setup.HumanOwner, ActorNamespace::Human) : nullptr),
      computers_(rules_) {
    if (rules_.Training) {
        coach_.emplace(rules_);
    }
    if (rules_.Sandbox) {
        sandbox_.emplace(rules_, human_);
    }
}

bool MatchSession::Start() {
    std::optional<double> deadline = TimeLimitOf(rules_.Setup);
    if (deadline) {
        *deadline += rules_.Clock.Now;
    }
    if (isRetired_ || !rules_.Authority.Start(deadline)) {
        return false;
    }
    referee_.Start();
    if (coach_) {
        coach_->Start();
    }
    if (IsContest(rules_.Setup.Kind)) {
        rules_.Crates.DropFirst();
        if (rules_.Setup.Options.IonStorms.value_or(true)) {
            rules_.Storms.Start();
        }
    }
    rules_.RefreshFog();
    return true;
}

FrameStatus MatchSession::Advance(double dt, double skipped) {
    if (isRetired_) {
        return FrameStatus::ClockFailure;
    }
    const ScopedFlag advancing(isAdvancing_);
    rules_.Clock.Now += dt + skipped;
    DrainCommands();
    rules_.Drivers.Step(dt);
    const FrameResult frame = scheduler_.Step(dt);
    referee_.DecideIfEnded();
    views_.Publish();
    return frame.Status;
}

void MatchSession::DrainCommands() {
    // At most as many as fit into the queue: orders that come meanwhile wait for the next frame.
    for (int drained = 0; drained < CoreLimits::MaxPendingCommands && rules_.Router.PendingCount() > 0;
         drained += CoreLimits::MaxDrain) {
        rules_.Router.Drain(CoreLimits::MaxDrain);
    }
}

void MatchSession::EliminateOwner(std::int64_t owner) {
    const auto entities = rules_.State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        if (entity.Owner == owner && rules_.Authority.RemoveEntity(entity.Key)) {
            rules_.Removals.OnDestroyed(entity);
        }
    }
    rules_.RefreshFog();
    referee_.Tick();
}

void MatchSession::Retire() {
    if (isRetired_) {
        return;
    }
    isRetired_ = true;
    rules_.Authority.RevokeActor(human_);
    // Every rule checks the match's stamp before it acts.
    rules_.Authority.RestartToLobby();
    rules_.Grid.Invalidate();
}

}  // namespace Ordovan::Hosting
