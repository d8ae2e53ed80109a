#include "Hosting/MatchSession.h"

#include "Base/ScopedFlag.h"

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
      scheduler_(rules_.State(), *this),
      human_(setup.HumanOwner != 0 ? rules_.Authority.IssueActor(setup.HumanOwner, ActorNamespace::Human) : nullptr),
      computers_(rules_) {
    if (rules_.Training) {
        coach_.emplace(rules_);
    }
    if (rules_.Sandbox) {
        sandbox_.emplace(rules_);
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

void MatchSession::Advance(double dt, double skipped) {
    if (isRetired_) {
        return;
    }
    const ScopedFlag advancing(isAdvancing_);
    rules_.Clock.Now += dt + skipped;
    rules_.Authority.CheckDeadline();
    rules_.Router.Drain();
    rules_.Drivers.Step(dt);
    scheduler_.Step(dt);
    referee_.DecideIfEnded();
    views_.Publish();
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
    isRetired_ = true;
    rules_.Authority.RevokeActor(human_);
    rules_.Authority.End();
}

}  // namespace Ordovan::Hosting
