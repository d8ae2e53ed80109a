#include "Networking/Match/MatchConnection.h"

#include <algorithm>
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

/// What is read in one frame. A server that floods the player must not stop the game.
constexpr std::size_t MostAtOnce = 262'144;
/// No message costs less than one of so many bytes.
constexpr std::size_t LeastSize = 1024;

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
    const SocketState state = socket_.State();
    bool mayHaveMore = false;
    try {
        mayHaveMore = !isBroken_ && TakeSome(now);
    } catch (const FormatError& error) {
        Log::Warning("OV Online", std::string("The server says what can't be: ") + error.what());
        isBroken_ = true;
    }
    const bool isCut = state == SocketState::Closed || state == SocketState::Untrusted;
    isSilent_ = now - heardAt_ > NoticedSilence;
    isBroken_ |= (isCut && !mayHaveMore) || now - heardAt_ > LongestSilence;
    if (receiver_ && !isBroken_) {
        if (const auto request = receiver_->Poll(now)) {
            socket_.SendBinary(*request);
        }
    }
}

bool MatchConnection::TakeSome(double now) {
    const auto before = picture_;
    for (std::size_t size = 0; size < MostAtOnce && picture_ == before;) {
        const auto message = socket_.Take();
        if (!message) {
            return false;
        }
        size += std::max(message->Bytes.size(), LeastSize);
        heardAt_ = now;
        Take(*message, now);
    }
    return true;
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
    picture_ = builder_->Build(snapshot);
    const PlayerNews& news = builder_->News();
    salvages_.insert(salvages_.end(), news.Salvages.begin(), news.Salvages.end());
    if (news.SteeringRefusals > refusalsHeard_) {
        refusalsHeard_ = news.SteeringRefusals;
        steeringRefusals_.push_back(news.SteeringRefusal);
    }
}

}  // namespace Ordovan::Networking
