#pragma once

// Private rooms, where friends meet before a match, as JSON. The server writes what the players read.
//
//     send(WriteRoom(room));
//     const Room room = ReadRoom(answer, ownId);

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Errors.h"
#include "Base/Secret.h"
#include "Match/Entities/Roster.h"
#include "Networking/Wire/Fields.h"

namespace Ordovan::Networking {

/// Against each other, or together against a computer.
enum class RoomMode : std::int32_t { Pvp, Coop };
constexpr RoomMode LastOf(RoomMode) {
    return RoomMode::Coop;
}
std::string_view ToWire(RoomMode mode);
std::optional<RoomMode> TryParseRoomMode(std::string_view text);

struct RoomPlayer {
    std::int64_t Owner = 0;
    std::string Name;
    bool IsReady = false;
    Ordovan::Faction Faction{};

    bool operator==(const RoomPlayer&) const = default;
};

/// The match that a room plays.
struct MatchDescriptor {
    static constexpr double DeadlineSeconds = 1800;
    static constexpr std::int64_t ComputerOwner = -1;
    static constexpr std::string_view ComputerName = "Computer";
    static constexpr std::string_view Biome = "temperate";

    /// Of the server that runs it.
    Uid ProcessId;
    Match::MatchStamp Stamp;
    RoomMode Mode{};
    /// 64 hexadecimal digits.
    std::string BlueprintHash;
    /// Players in the order in which they joined, and the computer of a "coop" match.
    std::vector<Match::RosterEntry> Roster{};

    /// 0 for somebody who doesn't play.
    int TeamOf(std::int64_t owner) const;
    bool operator==(const MatchDescriptor&) const = default;
};

struct Room {
    static constexpr std::size_t MinPlayers = 2;
    static constexpr std::size_t MaxPlayers = 4;

    enum class Phase : std::int32_t { Lobby, Running, Ended };
    friend constexpr Phase LastOf(Phase) { return Phase::Ended; }

    Uid Id;
    RoomMode Mode{};
    std::int64_t Host = 0;
    Phase Now{};
    /// In the order of joining. Who leaves a running match stays listed.
    std::vector<RoomPlayer> Players{};
    /// None in the lobby.
    std::optional<MatchDescriptor> Match{};
    /// Who had the invitation, and a game of another version.
    std::vector<std::string> TurnedAway{};

    bool AllReady() const;
    /// Null for somebody who isn't in it.
    const RoomPlayer* Find(std::int64_t owner) const;
    bool operator==(const Room&) const = default;
};

/// Who plays a match of this room, with whom: against each other in turn, or all together against a computer.
std::vector<Match::RosterEntry> RosterOf(const Room& room, Faction computer);

struct NewRoom {
    Room Opened;
    /// Whoever knows it may join.
    SecretText Invitation;
};

/// Lets one player into one match, once.
struct MatchTicket {
    SecretText Secret;
    std::int64_t ExpiresAt = 0;
    MatchDescriptor Match;
};

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, MatchDescriptor>& match);

/// The server's game is of another version than the player's: all else that it says would be read wrongly.
class VersionError : public FormatError {
public:
    VersionError() : FormatError("The server has another version.") {}
};

/// All that a room's text says to a game of another version.
SecretText WriteVersion();
/// For those who may invite, with the invitation.
SecretText WriteRoom(const Room& room, const SecretText& invitation = {});
SecretText WriteNewRoom(const NewRoom& room);
std::string WriteDescriptor(const MatchDescriptor& match);
SecretText WriteTicket(const MatchTicket& ticket);

// All throw FormatError, and the first three VersionError: for what is malformed, for a match that this build can't
// play, and for a room without `owner`, the one who reads.

Room ReadRoom(std::string_view text, std::int64_t owner);
/// What the text of a room says of it; empty when it says nothing.
SecretText ReadInvitation(std::string_view text);
NewRoom ReadNewRoom(std::string_view text, std::int64_t owner);
/// The match must be one of this room.
MatchDescriptor ReadDescriptor(std::string_view text, const Room& room);
MatchTicket ReadTicket(std::string_view text, const Room& room);

}  // namespace Ordovan::Networking
