#pragma once

// The match that the player plays, wherever it runs: the game's one door to it.
//
//     match.Advance(frameSeconds);
//     battlefield.Present(*match.Picture());
//     match.Submit(CommandKind::Stop, ...);
//
// It lives from the first frame of a match to its last. Another match is another object.

#include <memory>
#include <optional>

#include "Base/Event.h"
#include "Match/Map/MapBlueprint.h"
#include "Match/Modes/SandboxTools.h"
#include "Match/Modes/TrainingLesson.h"
#include "Match/Picture/PlayerPicture.h"
#include "Match/Progress/BlitzReplayMetadata.h"
#include "Match/Progress/LocalMatchResult.h"
#include "Match/Steering/PossessionInput.h"
#include "Match/Steering/PossessionRefusal.h"

namespace Ordovan::Match {

/// What became of one of the player's orders.
struct CommandAnswer {
    CommandKind Kind{};
    CommandPayload Payload;
    CommandResult Result;
};

/// How a match that runs elsewhere can be reached.
enum class ConnectionState : std::int32_t {
    Connected,
    /// Nothing has come for a moment.
    Silent,
    Reconnecting,
    /// The player plays it from another device now.
    Elsewhere,
    /// For good: the match goes on without the player.
    Lost
};

class PlayedMatch {
public:
    virtual ~PlayedMatch() = default;

    virtual std::shared_ptr<const MapBlueprint> Map() const = 0;
    virtual void Advance(double seconds) = 0;
    /// Never null, and never older than the last one, also when the connection broke meanwhile. The same object until
    /// there is something new.
    virtual std::shared_ptr<const PlayerPicture> Picture() const = 0;

    /// Others play it, too: it doesn't stand still while the player looks at a menu.
    virtual bool IsOnline() const { return false; }
    virtual ConnectionState Connection() const { return ConnectionState::Connected; }
    /// While it reconnects: for how many seconds the player's place is still kept.
    virtual int SecondsToReturn() const { return 0; }
    /// From the other device to this one.
    virtual void TakeBack() {}

    /// Gives an order; it gets its number here. The answer is Queued, or why it is refused at the door.
    virtual CommandResult Submit(CommandKind kind, CommandPayload payload) = 0;
    /// Raised once for each order, when it has been carried out or refused, at the door too. All events of a match are
    /// raised at the end of Advance, so that their listeners may give orders.
    Event<const CommandAnswer&> Answered;
    /// Credits that a wreck has brought the player.
    Event<double> Salvaged;
    /// The player gives up.
    virtual void Forfeit() = 0;
    /// What the match, now over, earns experience for on this device; `utcDay` counts from 1970-01-01. None when it
    /// earns nothing whatever its end, and when a server keeps the player's progress.
    virtual std::optional<LocalMatchResult> TryCreateAwardResult(std::int64_t /*utcDay*/) const { return std::nullopt; }
    /// None for any other match than a Blitz that is over.
    virtual std::optional<BlitzReplayMetadata> CaptureBlitzReplay() const { return std::nullopt; }

    // Steering one of the player's units in first person. PlayerPicture::Steered tells which it is now.

    virtual void BeginSteering(const EntityKey& unit) = 0;
    Event<PossessionRefusal> SteeringRefused;
    virtual void EndSteering() = 0;
    virtual void Steer(const PossessionInput& input) = 0;
    virtual void UseSteeredAbility() = 0;

    // Null unless the match is of that kind

    virtual TrainingLesson* Lesson() { return nullptr; }
    virtual SandboxTools* Sandbox() { return nullptr; }
};

}  // namespace Ordovan::Match
