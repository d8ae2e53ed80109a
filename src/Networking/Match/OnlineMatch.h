#pragma once

// The player's side of a match on a server. It is played like any other; when the network fails, it finds its way back.
//
//     game.Play(JoinMatch(online, [&](const PlayerPicture& lobby) { ... }));   // the match of the player's room

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "Base/Errors.h"
#include "Match/PlayedMatch.h"
#include "Match/Steering/SteeringForecast.h"
#include "Networking/Match/MatchConnection.h"
#include "Networking/Services/Online.h"

namespace Ordovan::Networking {

class OnlineMatch final : public Match::PlayedMatch {
public:
    /// Orders on their way at the same time; more are refused.
    static constexpr std::size_t MaxPending = 64;
    /// Away for longer, the player is out.
    static constexpr double MaxAwaySeconds = 120;

    /// The player must be in a room whose match runs. Not to be played before it IsReady.
    explicit OnlineMatch(std::shared_ptr<Online> online);

    /// It has begun.
    bool IsReady() const { return picture_ && picture_->Phase != Match::MatchPhase::Lobby; }
    /// The server should have let the player in by now.
    bool IsLate() const;

    std::shared_ptr<const Match::MapBlueprint> Map() const override { return map_; }
    void Advance(double seconds) override;
    std::shared_ptr<const Match::PlayerPicture> Picture() const override { return picture_; }
    bool IsOnline() const override { return true; }
    Match::ConnectionState Connection() const override;
    int SecondsToReturn() const override;
    void TakeBack() override;

    Match::CommandResult Submit(Match::CommandKind kind, Match::CommandPayload payload) override;
    void Forfeit() override;

    void BeginSteering(const Match::EntityKey& unit) override;
    void EndSteering() override;
    void Steer(const Match::PossessionInput& input) override;
    void UseSteeredAbility() override;

private:
    struct Order {
        Match::CommandRequest Request;
        /// In seconds of the match, as the player saw it.
        double GivenAt = 0;
    };

    /// Null once the player is no longer in the room of this match.
    PrivateRoom* Room() const;
    void Connect(double now);
    /// A new picture, and what else the connection has brought.
    void TakeNews();
    void Break(double now);
    /// Those that a broken line has left without an answer are given again, if they may be, or have failed.
    void SettleOrders(bool mayRepeat);
    /// It ends for the player alone; without a verdict when only the server could tell how.
    void End(std::optional<Match::MatchVerdict> verdict);
    void Answer(const CommandReceipt& receipt);
    void SendSteering(double now);
    /// The steered unit answers at once.
    void LookAhead(double seconds);
    void RaiseEvents();
    bool IsOver() const { return picture_ && picture_->Phase == Match::MatchPhase::Ended; }

    std::shared_ptr<Online> online_;
    Uid roomId_;
    std::optional<MatchConnection> connection_;
    Match::ConnectionState state_ = Match::ConnectionState::Reconnecting;
    double awaySince_ = 0;
    double nextTryAt_ = 0;
    int tries_ = 0;
    /// Under which the server knows this device; empty while the player wants to play here, wherever they did before.
    std::string session_;
    /// The server knows that the player sees the battlefield.
    bool isShown_ = false;

    std::shared_ptr<const Match::MapBlueprint> map_;
    std::shared_ptr<const Match::PlayerPicture> picture_;
    /// As it has arrived.
    std::shared_ptr<const Match::PlayerPicture> heard_;
    std::int64_t lastSequence_ = 0;
    /// Without an answer so far, by their numbers.
    std::map<std::int64_t, Order> pending_;

    std::optional<Match::EntityKey> wantedUnit_;
    double wantedSince_ = 0;
    /// The newest, until it is sent. A shot is never lost.
    std::optional<Match::PossessionInput> input_;
    std::int64_t inputSequence_ = 0;
    double nextInputAt_ = 0;
    /// What the player does, sent or not.
    Match::PossessionInput hands_;
    std::optional<Match::SteeringForecast> forecast_;
    double advancedAt_ = 0;

    // Raised at the end of Advance
    std::vector<Match::CommandAnswer> answers_;
    std::vector<double> salvages_;
    std::vector<Match::PossessionRefusal> refusals_;
};

/// There will be no match to play.
class NoMatchError : public IoError {
public:
    /// `textKey` names the text that tells the player why.
    explicit NoMatchError(std::string_view textKey) : IoError(std::string(textKey)) {}
};

/// For whoever waits for the match of the player's room: null until it can be played. Throws NoMatchError when it can't
/// be reached. As long as others are awaited, `tell` is shown the match as it stands.
std::function<std::unique_ptr<Match::PlayedMatch>()> JoinMatch(
    std::shared_ptr<Online> online, std::function<void(const Match::PlayerPicture&)> tell = {});

}  // namespace Ordovan::Networking
