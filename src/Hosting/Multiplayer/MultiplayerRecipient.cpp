#include "Hosting/Multiplayer/MultiplayerRecipient.h"

#include <utility>

namespace Ordovan::Hosting {

using namespace Core;
namespace {

/// Longer than a hiccup of the network.
constexpr double StaleInputSeconds = 0.5;

}  // namespace

MultiplayerRecipient::MultiplayerRecipient(MatchSession& match, std::int64_t owner)
    : match_(&match),
      actor_(match.Rules().Authority.IssueActor(owner, ActorNamespace::Human)),
      feedback_(match.Rules(), actor_),
      pictures_(match, owner) {}

bool MultiplayerRecipient::SetReady(bool ready) {
    if (!match_ || match_->IsAdvancing() || match_->Rules().State().Phase() != MatchPhase::Lobby) {
        return false;
    }
    isReady_ = ready;
    return true;
}

CommandResult MultiplayerRecipient::Submit(const CommandRequest& request) {
    if (!match_) {
        return {.Status = CommandStatus::Unauthorized,
                .Sequence = request.Sequence,
                .MatchUid = request.MatchUid,
                .Epoch = request.Epoch};
    }
    return match_->Rules().Router.Submit(actor_, request);
}

std::shared_ptr<const PlayerPicture> MultiplayerRecipient::TakePicture(bool withEvents) {
    return match_ ? pictures_.Take(withEvents) : nullptr;
}

bool MultiplayerRecipient::MaySteer() const {
    return match_ && !match_->IsAdvancing() && match_->Rules().State().Phase() == MatchPhase::Running;
}

bool MultiplayerRecipient::TryBeginPossession(std::int64_t unitId) {
    PossessionRefusal refusal = PossessionRefusal::InvalidEntity;
    if (MaySteer()) {
        MatchRules& rules = match_->Rules();
        refusal = rules.Drivers.Begin(Owner(), {rules.State().MatchUid(), EntityKind::Unit, unitId});
    }
    if (refusal != PossessionRefusal::None) {
        refusal_ = {refusal, refusal_.Serial + 1};
        return false;
    }
    lastInputAt_ = match_->Rules().Clock.Now;
    return true;
}

bool MultiplayerRecipient::TryEndPossession() {
    return match_ && !match_->IsAdvancing() && match_->Rules().Drivers.End(Owner());
}

bool MultiplayerRecipient::SubmitPossessionInput(PossessionInput input) {
    PossessionDriver* driver = MaySteer() ? match_->Rules().Drivers.Find(Owner()) : nullptr;
    if (!driver || !driver->Submit(input)) {
        return false;
    }
    lastInputAt_ = match_->Rules().Clock.Now;
    return true;
}

void MultiplayerRecipient::ReleaseStaleInput() {
    MatchRules& rules = match_->Rules();
    PossessionDriver* driver = rules.Drivers.Find(Owner());
    if (driver && rules.Clock.Now - lastInputAt_ > StaleInputSeconds) {
        driver->ReleaseIntent();
    }
}

void MultiplayerRecipient::Disconnect() {
    MatchRules& rules = std::exchange(match_, nullptr)->Rules();
    rules.Drivers.End(Owner());
    rules.Authority.RevokeActor(actor_);
    // What nobody has taken by now is meant for nobody.
    feedback_.TakeAnswers();
    feedback_.TakeSalvages();
    isReady_ = false;
}

}  // namespace Ordovan::Hosting
