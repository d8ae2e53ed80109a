#pragma once

// A human's place in a match, whether they play at this machine or elsewhere: their orders go in here, and all that
// they may know comes out. It is theirs for the whole match. Whoever connects anew finds the enemy buildings that they
// have seen, the number of their last order and the count of what they have done.
//
//     HumanSeat seat(match, owner);
//     seat.Submit(CommandKind::Stop, ...);
//     match.Advance(seconds);
//     for (const CommandAnswer& answer : seat.Feedback().TakeAnswers()) send(answer);
//     send(seat.TakePicture());

#include <memory>

#include "Hosting/MatchSession.h"
#include "Hosting/Players/HumanFeedback.h"
#include "Hosting/Players/PlayerPictures.h"

namespace Ordovan::Hosting {

class HumanSeat {
public:
    /// Throws ArgumentError for somebody who is no human player of this match.
    HumanSeat(MatchSession& match, std::int64_t owner);
    HumanSeat(const HumanSeat&) = delete;
    HumanSeat& operator=(const HumanSeat&) = delete;

    std::int64_t Owner() const { return actor_->Owner(); }
    int Team() const { return actor_->Team(); }
    /// The player's right to command.
    const Rules::ActorHandle& Actor() const { return actor_; }

    /// The order gets its number here.
    Match::CommandResult Submit(Match::CommandKind kind, Match::CommandPayload payload);
    /// The player has numbered the order, above LastSequence; one that is sent again is carried out once.
    Match::CommandResult Submit(const Match::CommandRequest& request);
    /// The number of the last order that was let in. A client that starts anew goes on from here.
    std::int64_t LastSequence() const { return lastSequence_; }

    /// What became of the orders, those refused at the door too, and what else the player must be told once.
    HumanFeedback& Feedback() { return feedback_; }
    const HumanFeedback& Feedback() const { return feedback_; }

    /// The match as it stands now, with everything that the player has seen happen since the last picture, however many
    /// frames ago that was. The same object as before while nothing has changed. Never null.
    const std::shared_ptr<const Match::PlayerPicture>& TakePicture() { return pictures_.Take(); }
    /// Null until one was taken.
    const std::shared_ptr<const Match::PlayerPicture>& LastPicture() const { return pictures_.Last(); }

    // One of the player's units in first person: see PossessionDrivers. Feedback tells why one may not be steered.

    void BeginSteering(const Match::EntityKey& unit);
    void EndSteering();
    /// Must come twice a second at least, or the unit stands still; after some seconds it is nobody's any more. The
    /// newest counts. Without a unit, it is for the one that is steered.
    void Steer(Match::PossessionInput input);
    void UseSteeredAbility();

    /// The player sits down anew. Of what nobody took in a short absence, they still learn all but the shots.
    void Return();
    /// Nothing that this player orders counts any more. They may still look.
    void Close();

private:
    void ReleaseStaleInput();

    MatchSession& match_;
    Rules::ActorHandle actor_;
    HumanFeedback feedback_;
    PlayerPictures pictures_;
    std::int64_t lastSequence_ = 0;
    Subscription watching_;
};

}  // namespace Ordovan::Hosting
