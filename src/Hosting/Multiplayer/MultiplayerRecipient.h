#pragma once

// One player's connection to a match with others: their commands go in here, and all that they may know comes
// out. Once they have left, or have connected anew, the old connection answers nothing any more.
//
//     player->Submit(request);
//     for (const CommandAnswer& answer : player->Feedback().TakeAnswers()) send(answer);
//     send(player->TakePicture());

#include <memory>
#include <optional>

#include "Hosting/MatchSession.h"
#include "Hosting/Players/PlayerPictures.h"

namespace Ordovan::Hosting {

/// Why a player may not steer a unit.
struct SteeringRefusal {
    Core::PossessionRefusal Reason{};
    /// How often that player was refused: the same reason may come twice.
    std::int64_t Serial = 0;

    bool operator==(const SteeringRefusal&) const = default;
};

class MultiplayerRecipient {
public:
    /// Takes the player's seat: whoever spoke for them before can't any more.
    MultiplayerRecipient(MatchSession& match, std::int64_t owner);
    MultiplayerRecipient(const MultiplayerRecipient&) = delete;
    MultiplayerRecipient& operator=(const MultiplayerRecipient&) = delete;

    std::int64_t Owner() const { return actor_->Owner(); }
    int Team() const { return actor_->Team(); }
    bool IsConnected() const { return match_ != nullptr; }

    /// Ready to start; only in the lobby.
    bool SetReady(bool ready);
    bool IsReady() const { return isReady_; }

    Core::CommandResult Submit(const Core::CommandRequest& request);
    /// What became of the commands of this connection.
    HumanFeedback& Feedback() { return feedback_; }

    /// With what just happened, or only how things stand. Null once the player has left.
    std::shared_ptr<const Core::PlayerPicture> TakePicture(bool withEvents = true);

    // They steer one of their units in first person: see PossessionDrivers

    bool TryBeginPossession(std::int64_t unitId);
    bool TryEndPossession();
    /// False for input that the driver refuses, too. Must come twice a second at least, or the unit stands still. The
    /// newest counts; how many may come is for the server to limit.
    bool SubmitPossessionInput(Core::PossessionInput input);
    /// The last one.
    const SteeringRefusal& Refusal() const { return refusal_; }

private:
    friend class MultiplayerMatchHost;

    /// Not in the middle of an advance either.
    bool MaySteer() const;
    void ReleaseStaleInput();
    void Disconnect();

    /// Null once disconnected.
    MatchSession* match_;
    Core::ActorHandle actor_;
    HumanFeedback feedback_;
    PlayerPictures pictures_;
    bool isReady_ = false;
    /// When they were last heard of as the driver of a unit.
    double lastInputAt_ = 0;
    SteeringRefusal refusal_;
};

}  // namespace Ordovan::Hosting
