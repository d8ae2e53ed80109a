#include "Hosting/Players/HumanSeat.h"

#include <algorithm>
#include <utility>

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

/// Longer than a hiccup of the network.
constexpr double StaleInputSeconds = 0.5;
/// Longer than a broken line takes to mend: from then on, the unit looks after itself.
constexpr double AbandonedSeconds = 10;
/// Longer than it takes to notice that a silent line is dead, and to come back.
constexpr double OldNewsSeconds = 15;

}  // namespace

HumanSeat::HumanSeat(MatchSession& match, std::int64_t owner)
    : match_(match),
      actor_(match.Rules().Authority.IssueActor(owner, ActorNamespace::Human)),
      feedback_(match.Rules(), actor_),
      pictures_(match, owner),
      watching_(match.Advanced.Subscribe([this] { ReleaseStaleInput(); })) {}

CommandResult HumanSeat::Submit(CommandKind kind, CommandPayload payload) {
    const MatchStamp& stamp = match_.Rules().Stamp();
    lastSequence_ = NextCounter(lastSequence_);
    return Submit({stamp.MatchUid, stamp.Epoch, lastSequence_, kind, std::move(payload)});
}

CommandResult HumanSeat::Submit(const CommandRequest& request) {
    const CommandResult result = match_.Rules().Router.Submit(actor_, request);
    if (result.Status == CommandStatus::Queued) {
        lastSequence_ = std::max(lastSequence_, request.Sequence);
    } else {
        feedback_.Tell({request.Kind, request.Payload, result});
    }
    return result;
}

void HumanSeat::BeginSteering(const EntityKey& unit) {
    const bool mayPlay =
        match_.Rules().State().Phase() == MatchPhase::Running && match_.Rules().Authority.Admitted(actor_);
    const PossessionRefusal refusal =
        mayPlay ? match_.Rules().Drivers.Begin(Owner(), unit) : PossessionRefusal::InvalidEntity;
    if (refusal != PossessionRefusal::None) {
        feedback_.Tell(refusal);
    }
}

void HumanSeat::EndSteering() {
    match_.Rules().Drivers.End(Owner());
}

void HumanSeat::Steer(PossessionInput input) {
    PossessionDriver* driver = match_.Rules().Drivers.Find(Owner());
    if (driver && !input.Unit.IsValid()) {
        input.Unit = driver->Unit();
    }
    if (driver) {
        driver->Submit(input);
    }
}

void HumanSeat::UseSteeredAbility() {
    if (const PossessionDriver* driver = match_.Rules().Drivers.Find(Owner())) {
        Submit(CommandKind::UseUnitAbility, Payload::UnitsAbility{{driver->Unit().Id}, ""});
    }
}

void HumanSeat::ReleaseStaleInput() {
    PossessionDriver* driver = match_.Rules().Drivers.Find(Owner());
    if (driver && driver->InputSeconds() > AbandonedSeconds) {
        EndSteering();
    } else if (driver && driver->InputSeconds() > StaleInputSeconds) {
        driver->ReleaseIntent();
    }
}

void HumanSeat::Return() {
    feedback_.TakeAnswers();
    feedback_.TakeSteeringRefusals();
    const auto& last = LastPicture();
    if (!last || match_.Rules().Clock.Now - last->View->ServerTime > OldNewsSeconds) {
        feedback_.TakeSalvages();
        pictures_.ForgetEvents();
    }
    pictures_.ForgetShots();
}

void HumanSeat::Close() {
    EndSteering();
    match_.Rules().Authority.RevokeActor(actor_);
}

}  // namespace Ordovan::Hosting
