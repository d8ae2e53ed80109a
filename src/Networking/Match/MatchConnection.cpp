#include "Networking/Match/MatchConnection.h"

#include <utility>

#include "Base/Errors.h"
#include "Base/Json.h"
#include "Base/Log.h"

namespace Ordovan::Networking {

using namespace Match;

namespace {

// The server says something ten times a second.
constexpr double NoticedSilence = 2;
constexpr double LongestSilence = 10;

template <typename Item>
SharedList<Item> Join(const SharedList<Item>& earlier, const SharedList<Item>& later) {
    if (earlier->empty()) {
        return later;
    }
    std::vector<Item> all = *earlier;
    all.insert(all.end(), later->begin(), later->end());
    return Share(std::move(all));
}

/// The later picture, with what happened in the earlier one, too: nobody will see that one.
std::shared_ptr<const PlayerPicture> WithEventsOf(const PlayerPicture& earlier,
                                                  const std::shared_ptr<const PlayerPicture>& later) {
    if (earlier.View->Readouts->empty() && earlier.View->AbilityReadouts->empty()) {
        return later;
    }
    ViewProjection view = *later->View;
    view.Readouts = Join(earlier.View->Readouts, view.Readouts);
    view.AbilityReadouts = Join(earlier.View->AbilityReadouts, view.AbilityReadouts);
    PlayerPicture picture = *later;
    picture.View = std::make_shared<const ViewProjection>(std::move(view));
    return std::make_shared<const PlayerPicture>(std::move(picture));
}

}  // namespace

MatchConnection::MatchConnection(NetThread& net, const ServerAddress& server, MatchTicket ticket, std::int64_t owner,
                                 std::shared_ptr<const PlayerPicture> former, std::string_view session)
    : match_(std::move(ticket.Match)), owner_(owner), former_(std::move(former)), socket_(net, server) {
    const auto message = WriteJson<SecretText>([&](JsonWriter& json) {
        json.Add("ticket", ticket.Secret.View());
        if (!session.empty()) {
            json.Add("sessionId", session);
        }
    });
    socket_.SendText(message.View());
}

void MatchConnection::Update(double now) {
    if (heardAt_ == 0) {
        heardAt_ = now;
    }
    fresh_ = 0;
    try {
        while (const auto message = isBroken_ ? std::nullopt : socket_.Take()) {
            heardAt_ = now;
            Take(*message, now);
        }
    } catch (const FormatError& error) {
        Log::Warning("OV Online", std::string("The server says what can't be: ") + error.what());
        isBroken_ = true;
    }
    const SocketState state = socket_.State();
    isSilent_ = now - heardAt_ > NoticedSilence;
    isBroken_ |= state == SocketState::Closed || state == SocketState::Untrusted || now - heardAt_ > LongestSilence;
    if (receiver_ && !isBroken_) {
        if (const auto request = receiver_->Poll(now)) {
            socket_.SendBinary(*request);
        }
    }
}

void MatchConnection::Take(const SocketMessage& message, double now) {
    if (message.IsText) {
        TakeText(message.Bytes, now);
    } else if (receiver_) {
        if (const auto snapshot = receiver_->Receive(message.Binary(), now)) {
            socket_.SendBinary(snapshot->Acknowledgement);
            TakePicture(*snapshot);
        }
    }
}

void MatchConnection::TakeText(const std::string& text, double now) {
    if (!welcome_) {
        welcome_ = ReadBootstrap(text, match_, owner_);
        receiver_.emplace(welcome_->Binding, now);
        builder_.emplace(*welcome_, std::move(former_));
        return;
    }
    Json json = Json::Read(text, MaxServerTextSize);
    const std::string_view type = json["type"].Text();
    if (type == "private") {
        builder_->Stage(std::move(json));
    } else if (type == "command") {
        receipts_.push_back(ReadReceipt(json));
    } else {
        throw FormatError("A message of an unknown type.");
    }
}

void MatchConnection::TakePicture(const TeamSnapshot& snapshot) {
    const auto picture = builder_->Build(snapshot);
    picture_ = fresh_++ > 0 ? WithEventsOf(*picture_, picture) : picture;
    const PlayerNews& news = builder_->News();
    salvages_.insert(salvages_.end(), news.Salvages.begin(), news.Salvages.end());
    if (news.SteeringRefusals > refusalsHeard_) {
        refusalsHeard_ = news.SteeringRefusals;
        steeringRefusals_.push_back(news.SteeringRefusal);
    }
}

}  // namespace Ordovan::Networking
