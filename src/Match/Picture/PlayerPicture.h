#pragma once

// All that one player may know of the match they play, at one moment. Panels, the battlefield and the sound read this
// and nothing else; whether the match runs here or on a server, they can't tell.
//
//     const auto picture = match.Picture();
//     credits.Show(picture->Economy.Credits);
//     if (picture->Queues != shown->Queues) ...   // lists that did not change are the same object

#include <memory>
#include <optional>
#include <string>

#include "Match/Entities/Roster.h"
#include "Match/Picture/BuildingSnapshot.h"
#include "Match/Picture/EconomySnapshot.h"
#include "Match/Picture/HarvesterSnapshot.h"
#include "Match/Picture/ProductionSnapshot.h"
#include "Match/Picture/ResourceCellSnapshot.h"
#include "Match/Picture/Score.h"
#include "Match/Picture/ViewProjection.h"

namespace Ordovan::Match {

struct PlayerSeat {
    std::int64_t Owner = 0;
    int Team = 0;
    Ordovan::Faction Faction{};

    bool operator==(const PlayerSeat&) const = default;
};

/// Somebody who plays in the match, as everyone may know them.
struct MatchPlayer {
    PlayerSeat Seat;
    /// What the player calls themselves; empty for a computer, and where nobody else plays.
    std::string Name;
    bool IsComputer = false;
    /// How strong a computer plays, by the names of GameDefinition; empty where others have chosen it.
    std::string Difficulty{};

    bool operator==(const MatchPlayer&) const = default;
};

/// A player who should be in a match that runs elsewhere, and isn't.
struct MissingPlayer {
    std::int64_t Owner = 0;
    /// Whole seconds until the match goes on without them. None while they are only silent or loading, and
    /// once they are out.
    std::optional<int> SecondsLeft{};
    /// Why they are out for good, as in MatchVerdict; empty as long as they may return.
    std::string Reason{};
    /// They are there, but their game is still building the battlefield.
    bool IsLoading = false;

    bool operator==(const MissingPlayer&) const = default;
};

enum class MatchOutcome : std::int32_t { Victory, Defeat, Draw };
constexpr MatchOutcome LastOf(MatchOutcome) {
    return MatchOutcome::Draw;
}

/// How the match ended for the player.
struct MatchVerdict {
    MatchOutcome Outcome{};
    /// "bases", "timeout", "abandon"; "connection" for who was away for too long, "absent" for who wasn't there when it
    /// began. Where only the server could tell how a match has ended, and nobody can ask it any more, there is no
    /// verdict.
    std::string Reason;

    bool operator==(const MatchVerdict&) const = default;
};

/// The unit that the player steers in first person.
struct SteeredUnit {
    /// Where a vehicle's gun points; angles as in PossessionInput.
    struct Gun {
        double YawRadians = 0;
        double PitchRadians = 0;

        bool operator==(const Gun&) const = default;
    };
    struct Ability {
        Name Id{};
        /// Seconds that the ability still works, and until it can be used again.
        double ActiveSeconds = 0;
        double CooldownSeconds = 0;

        bool operator==(const Ability&) const = default;
    };

    EntityKey Unit;
    /// Where its body is at this moment: the view may have it where it was a little earlier.
    WorldPosition Position{};
    double HeadingRadians = 0;
    /// World units a second that it can go now.
    double Speed = 0;
    /// The number of the newest input that it heeds, and for how many seconds it has done so.
    std::int64_t LastInput = 0;
    double InputSeconds = 0;
    std::optional<Gun> Turret{};
    std::optional<Ability> Special{};

    bool operator==(const SteeredUnit&) const = default;
};

/// How one of the player's units was told to meet enemies.
struct GivenStance {
    EntityKey Unit;
    UnitStance Stance{};

    bool operator==(const GivenStance&) const = default;
};

struct PlayerPicture {
    PlayerSeat Player;
    /// All who play, this player too, in the order of the roster.
    SharedList<MatchPlayer> Players = EmptyList<MatchPlayer>();
    /// Those of them who aren't there. Before the match has begun, they are awaited.
    SharedList<MissingPlayer> Missing = EmptyList<MissingPlayer>();
    MatchKind Kind{};
    MatchPhase Phase{};
    /// What the player's team sees. Never null.
    std::shared_ptr<const ViewProjection> View;

    // The player's own affairs

    PlayerEconomySnapshot Economy{};
    /// The player's buildings, those under construction too, by id.
    SharedList<BuildingSnapshot> Buildings = EmptyList<BuildingSnapshot>();
    /// One for each finished building, also those that produce nothing, by id.
    SharedList<ProductionQueueSnapshot> Queues = EmptyList<ProductionQueueSnapshot>();
    SharedList<HarvesterSnapshot> Harvesters = EmptyList<HarvesterSnapshot>();
    /// Of the player's units, by id; those that aren't here pursue.
    SharedList<GivenStance> Stances = EmptyList<GivenStance>();
    /// As far as the player knows it: see KnownCrystal.h.
    SharedList<ResourceCellSnapshot> Crystal = EmptyList<ResourceCellSnapshot>();
    /// A sandbox: everything can be built from the start.
    bool IsTechUnlocked = false;
    std::optional<SteeredUnit> Steered{};
    Ordovan::Match::Score Score{};

    // The match

    double ElapsedSeconds = 0;
    /// Seconds until a match with a time limit ends; none in other matches.
    std::optional<double> RemainingSeconds{};
    /// None until the match is decided, and for lessons and sandboxes.
    std::optional<MatchVerdict> Verdict{};

    /// Cheap: lists and the view are compared by identity.
    bool operator==(const PlayerPicture&) const = default;
};

}  // namespace Ordovan::Match
