#include "Server/Matches/PlayerLink.h"

#include <algorithm>
#include <variant>

#include "Base/Errors.h"
#include "Networking/Wire/ReceiptText.h"

namespace Ordovan::Server {

using namespace Networking;

namespace {

constexpr double PictureSeconds = 0.1;

SocketMessage Text(std::string text) {
    return {true, std::move(text)};
}

SocketMessage Binary(const std::vector<std::uint8_t>& bytes) {
    return {false, std::string(bytes.begin(), bytes.end())};
}

}  // namespace

PlayerLink::PlayerLink(Hosting::HumanSeat& seat, const Bootstrap& welcome, std::shared_ptr<WebSocket> socket,
                       double now)
    : seat_(seat), binding_(welcome.Binding), socket_(std::move(socket)), sender_(binding_), now_(now), heardAt_(now) {
    socket_->Listen(
        {.Received = [this](const SocketMessage& message) { Take(message); }, .Closed = [this] { isOpen_ = false; }});
    socket_->Stay();
    socket_->Send(Text(WriteBootstrap(welcome)));
}

PlayerLink::~PlayerLink() {
    socket_->Close("goodbye");
}

void PlayerLink::Take(const SocketMessage& message) {
    heardAt_ = now_;
    try {
        if (message.IsText) {
            throw FormatError("Players send frames alone.");
        }
        std::visit([this](const auto& frame) { Do(frame); }, ReadClientFrame(binding_, message.Binary()));
    } catch (const FormatError&) {
        isOpen_ = false;
        socket_->Close("protocol");
    }
}

void PlayerLink::Do(const Match::CommandRequest& order) {
    newestOrder_ = order.Sequence;
    // What becomes of it, Feedback tells: refused at the door, too.
    seat_.Submit(order);
}

void PlayerLink::Do(const PossessionMessage& message) {
    isLoading_ = false;
    if (const auto* begin = std::get_if<BeginSteering>(&message)) {
        seat_.BeginSteering({binding_.Stamp.MatchUid, Match::EntityKind::Unit, begin->UnitId});
    } else if (const auto* input = std::get_if<Match::PossessionInput>(&message)) {
        seat_.Steer(*input);
    } else {
        seat_.EndSteering();
    }
}

void PlayerLink::Update(double now, const SharedList<Match::MissingPlayer>& missing, bool isOver) {
    now_ = now;
    if (!isOpen_) {
        return;
    }
    TellWhatBecameOfOrders();
    // For whoever has gone without a word since the last one, the news wait until they are back. How it has ended
    // doesn't: the match may be gone by then.
    if (now >= nextPictureAt_ && sender_.IsReady(isOver ? now : heardAt_)) {
        // A little early is better than a whole step late.
        nextPictureAt_ = std::max(nextPictureAt_ + PictureSeconds, now + PictureSeconds / 2);
        SendPicture(missing);
    }
}

void PlayerLink::TellWhatBecameOfOrders() {
    for (const Match::CommandAnswer& answer : seat_.Feedback().TakeAnswers()) {
        const Match::CommandResult& result = answer.Result;
        if (result.Status == Match::CommandStatus::RateLimited && result.Sequence == newestOrder_) {
            // When a halted line goes on, more may come at once than are let in, and the newest is what the player
            // wants. It tries again until it gets in.
            seat_.Submit({result.MatchUid, result.Epoch, result.Sequence, answer.Kind, answer.Payload});
            continue;
        }
        socket_->Send(Text(WriteReceipt({result.Sequence, result.Status, result.Reason, answer.Kind})));
    }
}

void PlayerLink::SendPicture(const SharedList<Match::MissingPlayer>& missing) {
    const auto salvages = seat_.Feedback().TakeSalvages();
    news_.Salvages.assign(salvages.begin(), salvages.end());
    for (const Match::PossessionRefusal refusal : seat_.Feedback().TakeSteeringRefusals()) {
        news_.SteeringRefusal = refusal;
        ++news_.SteeringRefusals;
    }
    Match::PlayerPicture picture = *seat_.TakePicture();
    picture.Missing = missing;
    socket_->Send(Text(WritePrivateText(binding_, sender_.NextRevision(), picture, news_)));
    for (const auto& frame : sender_.Send(*picture.View, now_)) {
        socket_->Send(Binary(frame));
    }
}

}  // namespace Ordovan::Server
