#include "Networking/Match/OnlineMatch.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <utility>

#include "Match/Commands/CommandTable.h"
#include "Networking/Wire/CommandFrame.h"
#include "Networking/Wire/PossessionFrame.h"

namespace Ordovan::Networking {

using namespace Match;

namespace {

constexpr double JoinSeconds = 90;
/// Between two frames of a game that nobody has put to sleep.
constexpr double LongestPause = 10;
constexpr double InputSeconds = 0.05;
/// With the silence before it. Orders from before a longer one aren't what the player wants any more.
constexpr double LongestBreak = 15;
/// Without an answer, the unit isn't given.
constexpr double SteeringPatience = 3;

/// On a clock that never jumps, and runs on in a menu.
double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

/// Nothing happens twice.
std::shared_ptr<const ViewProjection> WithoutEvents(const std::shared_ptr<const ViewProjection>& view) {
    if (view->Readouts->empty() && view->AbilityReadouts->empty()) {
        return view;
    }
    ViewProjection quiet = *view;
    quiet.Readouts = EmptyList<ProjectedReadout>();
    quiet.AbilityReadouts = EmptyList<AbilityReadout>();
    return std::make_shared<const ViewProjection>(std::move(quiet));
}

/// In a battle, each second counts.
double PauseBefore(int attempt) {
    return attempt == 0 ? 1 : 2;
}

}  // namespace

OnlineMatch::OnlineMatch(std::shared_ptr<Online> online) : online_(std::move(online)), awaySince_(Now()) {
    if (const PrivateRoom* room = online_->Room(); room && room->Current()) {
        roomId_ = room->Current()->Id;
    }
}

bool OnlineMatch::IsLate() const {
    return session_.empty() && Now() - awaySince_ > JoinSeconds;
}

PrivateRoom* OnlineMatch::Room() const {
    PrivateRoom* room = online_->Room();
    return room && room->Current() && room->Current()->Id == roomId_ ? room : nullptr;
}

void OnlineMatch::Advance(double seconds) {
    const double now = Now();
    if (!IsReady() && !session_.empty() && now - advancedAt_ > LongestPause) {
        // Only the server knows whether it is too late for who was asleep, as phones are. Whoever had not been there
        // yet would take the place of another device.
        awaySince_ = now;
    }
    if (connection_) {
        connection_->Update(now);
        TakeNews();
        if (connection_->IsBroken()) {
            Break(now);
        }
    } else if (state_ == ConnectionState::Reconnecting && !IsOver()) {
        Connect(now);
    }
    if (state_ == ConnectionState::Connected) {
        if (seconds > 0 && !wantedUnit_ && !std::exchange(isShown_, true) && !input_) {
            // By this the others learn that the player has done with loading, and the match that they left their unit
            // while the line was broken. Whoever steers, or is about to, tells it anyway.
            connection_->Send(WritePossession(picture_->View->Stamp, Networking::EndSteering{}));
        }
        SendSteering(now);
        LookAhead(now - advancedAt_);
    }
    advancedAt_ = now;
    RaiseEvents();
}

ConnectionState OnlineMatch::Connection() const {
    // Once the match is over, nobody misses the server.
    if (IsOver()) {
        return ConnectionState::Connected;
    }
    const bool isSilent = state_ == ConnectionState::Connected && connection_->IsSilent();
    return isSilent ? ConnectionState::Silent : state_;
}

int OnlineMatch::SecondsToReturn() const {
    return static_cast<int>(std::ceil(std::max(0.0, awaySince_ + MaxAwaySeconds - Now())));
}

void OnlineMatch::TakeBack() {
    if (state_ == ConnectionState::Elsewhere) {
        state_ = ConnectionState::Reconnecting;
        session_.clear();
        awaySince_ = nextTryAt_ = Now();
        tries_ = 0;
    }
}

void OnlineMatch::Connect(double now) {
    PrivateRoom* room = Room();
    if (!room || now - awaySince_ > MaxAwaySeconds) {
        state_ = ConnectionState::Lost;
        // Whoever was signed out may still come back.
        if (online_->IsSignedIn()) {
            End(std::nullopt);
        }
    } else if (auto ticket = room->TakeTicket()) {
        connection_.emplace(online_->Net(), *online_->Server(), *std::move(ticket), online_->Account()->Who().Owner,
                            picture_, session_);
    } else if (now >= nextTryAt_ && !room->IsBusy()) {
        nextTryAt_ = now + PauseBefore(tries_++);
        room->AskForTicket();
    }
}

void OnlineMatch::TakeNews() {
    if (const auto picture = connection_->Picture(); picture && picture != heard_) {
        picture_ = heard_ = picture;
        if (state_ != ConnectionState::Connected) {
            const Bootstrap& welcome = *connection_->Welcome();
            state_ = ConnectionState::Connected;
            tries_ = 0;
            map_ = map_ ? map_ : welcome.Map;
            lastSequence_ = std::max(lastSequence_, welcome.LastSequence);
            SettleOrders(session_ == welcome.Binding.SessionId);
            session_ = welcome.Binding.SessionId;
        }
        if (!picture_->Steered) {
            forecast_.reset();
        } else {
            if (!forecast_) {
                forecast_.emplace(map_);
            }
            forecast_->Correct(*picture_);
        }
    }
    for (const CommandReceipt& receipt : connection_->TakeReceipts()) {
        if (receipt.Status != CommandStatus::Queued) {
            Answer(receipt);
        }
    }
    for (const double credits : connection_->TakeSalvages()) {
        salvages_.push_back(credits);
    }
    for (const PossessionRefusal refusal : connection_->TakeSteeringRefusals()) {
        wantedUnit_.reset();
        refusals_.push_back(refusal);
    }
}

void OnlineMatch::Break(double now) {
    const bool isReplaced = connection_->IsReplaced();
    connection_.reset();
    isShown_ = false;
    if (isReplaced) {
        state_ = ConnectionState::Elsewhere;
    } else if (state_ == ConnectionState::Connected) {
        state_ = ConnectionState::Reconnecting;
        awaySince_ = now;
        nextTryAt_ = now;
    }
    input_.reset();
    forecast_.reset();
}

void OnlineMatch::SettleOrders(bool mayRepeat) {
    for (auto next = pending_.begin(); next != pending_.end();) {
        const auto& [sequence, order] = *next++;
        const CommandKind kind = order.Request.Kind;
        const auto newer = std::count_if(next, pending_.end(),
                                         [kind](const auto& other) { return other.second.Request.Kind == kind; });
        // The server lets in only so many at once, and the latest count.
        if (mayRepeat && picture_->View->ServerTime < order.GivenAt + LongestBreak && newer < RowOf(kind).Burst) {
            // By its number, the server knows one that it has carried out, and only answers it again.
            connection_->Send(WriteCommand(order.Request));
        } else {
            Answer({sequence, CommandStatus::HandlerFailure});
        }
    }
}

void OnlineMatch::Answer(const CommandReceipt& receipt) {
    CommandResult result;
    result.Status = receipt.Status;
    result.Reason = receipt.Reason;
    result.Sequence = receipt.Sequence;
    if (auto order = pending_.extract(receipt.Sequence)) {
        CommandRequest& request = order.mapped().Request;
        answers_.push_back({request.Kind, std::move(request.Payload), result});
    } else if (receipt.Sequence == 0) {
        answers_.push_back({receipt.Kind, {}, result});
    }
}

CommandResult OnlineMatch::Submit(CommandKind kind, CommandPayload payload) {
    const MatchStamp& stamp = picture_->View->Stamp;
    CommandResult result;
    result.MatchUid = stamp.MatchUid;
    result.Epoch = stamp.Epoch;
    if (IsOver()) {
        result.Status = CommandStatus::WrongPhase;
    } else if (state_ != ConnectionState::Connected || pending_.size() >= MaxPending) {
        result.Status = CommandStatus::QueueFull;
    } else {
        result.Sequence = lastSequence_ + 1;
        CommandRequest request{stamp.MatchUid, stamp.Epoch, result.Sequence, kind, payload};
        try {
            if (connection_->Send(WriteCommand(request))) {
                lastSequence_ = result.Sequence;
                pending_.emplace(result.Sequence, Order{std::move(request), picture_->View->ServerTime});
                return result;
            }
            result.Status = CommandStatus::QueueFull;
        } catch (const FormatError&) {
            result.Status = CommandStatus::Malformed;
        }
    }
    answers_.push_back({kind, std::move(payload), result});
    return result;
}

void OnlineMatch::Forfeit() {
    if (PrivateRoom* room = Room()) {
        room->Leave();
    }
    connection_.reset();
    state_ = ConnectionState::Lost;
    End(MatchVerdict{MatchOutcome::Defeat, "abandon"});
}

void OnlineMatch::End(std::optional<MatchVerdict> verdict) {
    forecast_.reset();
    SettleOrders(false);
    if (!picture_) {
        return;
    }
    // The server has nothing more to tell to somebody who has left.
    PlayerPicture last = *picture_;
    last.Steered.reset();
    last.Phase = MatchPhase::Ended;
    last.Verdict = std::move(verdict);
    picture_ = std::make_shared<const PlayerPicture>(std::move(last));
}

void OnlineMatch::BeginSteering(const EntityKey& unit) {
    if (wantedUnit_ && state_ == ConnectionState::Connected) {
        // Of two, the server gives the first, and would refuse the second.
        return;
    }
    if (state_ == ConnectionState::Connected &&
        connection_->Send(WritePossession(picture_->View->Stamp, Networking::BeginSteering{unit.Id}))) {
        wantedUnit_ = unit;
        wantedSince_ = Now();
        isShown_ = true;
    } else {
        wantedUnit_.reset();
        refusals_.push_back(PossessionRefusal::InactiveMatch);
    }
}

void OnlineMatch::EndSteering() {
    wantedUnit_.reset();
    input_.reset();
    if (connection_) {
        connection_->Send(WritePossession(picture_->View->Stamp, Networking::EndSteering{}));
    }
}

void OnlineMatch::Steer(const PossessionInput& input) {
    const bool hadFired = input_ && input_->Fire;
    input_ = input;
    input_->Fire |= hadFired;
    if (input.Fire && !hands_.Fire) {
        // The trigger doesn't wait for its turn.
        nextInputAt_ = 0;
    }
    hands_ = input;
}

void OnlineMatch::SendSteering(double now) {
    if (wantedUnit_ && picture_->Steered) {
        wantedUnit_.reset();
    } else if (wantedUnit_ && now - wantedSince_ > SteeringPatience) {
        // It may still be given.
        EndSteering();
        refusals_.push_back(PossessionRefusal::InactiveMatch);
    }
    if (input_ && picture_->Steered && now >= nextInputAt_) {
        nextInputAt_ = now + InputSeconds;
        PossessionInput input = *std::exchange(input_, std::nullopt);
        input.Seq = ++inputSequence_;
        connection_->Send(WritePossession(picture_->View->Stamp, input));
    }
}

void OnlineMatch::LookAhead(double seconds) {
    if (!forecast_) {
        return;
    }
    hands_.Seq = inputSequence_;
    forecast_->Advance(hands_, seconds);
    PlayerPicture ahead = *picture_;
    if (picture_ != heard_) {
        ahead.View = WithoutEvents(ahead.View);
    }
    forecast_->Show(*ahead.Steered);
    picture_ = std::make_shared<const PlayerPicture>(std::move(ahead));
}

void OnlineMatch::UseSteeredAbility() {
    if (picture_->Steered) {
        Submit(CommandKind::UseUnitAbility, Payload::UnitsAbility{{picture_->Steered->Unit.Id}, ""});
    }
}

void OnlineMatch::RaiseEvents() {
    for (const CommandAnswer& answer : std::exchange(answers_, {})) {
        Answered.Raise(answer);
    }
    for (const double credits : std::exchange(salvages_, {})) {
        Salvaged.Raise(credits);
    }
    for (const PossessionRefusal refusal : std::exchange(refusals_, {})) {
        SteeringRefused.Raise(refusal);
    }
}

std::function<std::unique_ptr<PlayedMatch>()> JoinMatch(std::shared_ptr<Online> online,
                                                        std::function<void(const PlayerPicture&)> tell) {
    // Held together, since a function must be copyable.
    const auto match = std::make_shared<std::unique_ptr<OnlineMatch>>(std::make_unique<OnlineMatch>(online));
    return [match, online = std::move(online), tell = std::move(tell)]() -> std::unique_ptr<PlayedMatch> {
        OnlineMatch& joining = **match;
        joining.Advance(0);
        if (joining.Connection() == ConnectionState::Elsewhere) {
            throw NoMatchError("connectionElsewhere");
        }
        if (joining.Connection() == ConnectionState::Lost || joining.IsLate()) {
            const PrivateRoom* room = online->Room();
            throw NoMatchError(room && !room->Trouble().empty() ? room->Trouble() : "tps_failed");
        }
        if (joining.IsReady()) {
            return std::move(*match);
        }
        if (joining.Picture() && tell) {
            tell(*joining.Picture());
        }
        return nullptr;
    };
}

}  // namespace Ordovan::Networking
