/*
 * Turns rooms, match descriptors and tickets into JSON and back, and works out who plays in which
 * team. Each record has one description for both directions; a room's nests its players and its
 * match, and a ticket's nests a match. Reading a room for one of its players goes in three steps:
 * the version, then the fields, then whether the parts fit each other. RosterOf is the measure for
 * the last step: a match belongs to a room only if its roster has the players and teams that
 * RosterOf gives.
 */
#include "Networking/Wire/RoomText.h"

#include <algorithm>

#include "Base/Enums.h"
#include "Definitions/ContentRevision.h"
#include "Networking/Wire/AccountText.h"
#include "Networking/Wire/JsonFields.h"
#include "Networking/Wire/RecipientBinding.h"

namespace Ordovan::Networking {

using Match::ActorNamespace;
using Match::RosterEntry;

namespace {

constexpr std::size_t MaxText = 65'536;
constexpr std::size_t MaxName = 24;
constexpr std::size_t HashLength = 64;
constexpr std::string_view VersionKey = "version";
// Listed in the order of the enumerators, so a new mode needs its word at the same place.
constexpr EnumTable<RoomMode, std::string_view> Modes{{"pvp", "coop"}};
constexpr EnumTable<Room::Phase, std::string_view> Phases{{"lobby", "running", "ended"}};

bool IsComputer(const RosterEntry& slot) {
    return slot.Namespace == ActorNamespace::Ai;
}

template <Way W>
void DescribeSide(JsonFields<W>& fields, RecordFor<W, Faction>& side) {
    // A text without a faction leaves the side as it is, the default in a new record.
    if (fields.Has("faction")) {
        fields.Word("faction", side, Ordovan::ToWire);
    }
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, RosterEntry>& slot) {
    // The role isn't stored but made from the namespace. A reader starts with the namespace of the
    // entry it was given, lets the text replace the role, and fills the namespace from that.
    std::string role = IsComputer(slot) ? "ai" : "human";
    fields.Owner("owner", slot.Owner);
    fields.Integer("team", slot.Team, 1, 2);
    fields.Text("role", role, 8);
    RequireSound(role == "ai" || role == "human");
    fields.Fill(slot.Namespace, role == "ai" ? ActorNamespace::Ai : ActorNamespace::Human);
    fields.Text("name", slot.Name, MaxName);
    DescribeSide(fields, slot.Faction);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, RoomPlayer>& player) {
    // Names all fields, so that a new one stops the build here until somebody decides whether it
    // travels.
    auto& [owner, name, isReady, side] = player;
    fields.Id("owner", owner);
    fields.Text("name", name, MaxName);
    fields.Value("ready", isReady);
    DescribeSide(fields, side);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, Room>& room) {
    auto& [id, mode, host, now, players, match, turnedAway] = room;
    const auto each = [](auto& inner, auto& item) { Describe(inner, item); };
    fields.Digits("roomId", id);
    fields.Word("mode", mode, Modes);
    fields.Id("hostOwner", host);
    fields.Word("phase", now, Phases);
    fields.Objects("players", players, Room::MaxPlayers, each);
    fields.Texts("turnedAway", turnedAway, MaxName);
    fields.OptionalObject("descriptor", match, each);
}

/// With the invitation for those who may know it, else without.
template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, Room>& room, RecordFor<W, SecretText>& invitation) {
    fields.Same(VersionKey, GameVersion());
    Describe(fields, room);
    fields.OptionalToken("inviteCode", invitation);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, NewRoom>& room) {
    fields.Same(VersionKey, GameVersion());
    fields.Object("room", [&](JsonFields<W>& inner) { Describe(inner, room.Opened); });
    fields.Token("inviteCode", room.Invitation);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, MatchTicket>& ticket) {
    fields.Token("ticket", ticket.Secret);
    fields.Time("expiresAt", ticket.ExpiresAt);
    fields.Object("descriptor", [&](JsonFields<W>& inner) { Describe(inner, ticket.Match); });
}

/// Whether the same people play in the same teams; sides may have been chosen since.
bool SamePlayers(const std::vector<RosterEntry>& roster, const std::vector<RosterEntry>& expected) {
    return std::ranges::equal(roster, expected, [](const RosterEntry& one, const RosterEntry& other) {
        return one.Owner == other.Owner && one.Team == other.Team && one.Namespace == other.Namespace &&
               one.Name == other.Name;
    });
}

/// Throws unless it can be the match of this room.
void Check(const MatchDescriptor& match, const Room& room) {
    // The computer may stand anywhere.
    std::vector<RosterEntry> sorted = match.Roster;
    // RosterOf puts the computer last, so it goes there here too: owners 1, -1, 2 become 1, 2, -1.
    // The partition must be stable, as the order of the players is compared.
    std::ranges::stable_partition(sorted, [](const RosterEntry& slot) { return !IsComputer(slot); });
    RequireSound(match.Mode == room.Mode && room.Players.size() >= Room::MinPlayers &&
                 SamePlayers(sorted, RosterOf(room, {})));
}

/// Throws unless `owner` can be in such a room.
void Check(const Room& room, std::int64_t owner) {
    for (const RoomPlayer& player : room.Players) {
        // Find gives the first player with that number, so of two entries with owner 7 the second
        // finds the other one and fails. This keeps owners unique.
        RequireSound(room.Find(player.Owner) == &player && IsUsername(player.Name));
    }
    RequireSound(room.Find(owner) && room.Find(room.Host));
    // A lobby with a match fails, and so does a running or ended room without one.
    RequireSound(room.Match.has_value() == (room.Now != Room::Phase::Lobby));
    if (room.Match) {
        Check(*room.Match, room);
    }
}

/// Else friends of different versions would find out only once their match has begun.
Json ReadOwnVersion(std::string_view text) {
    Json json = Json::Read(text, MaxText);
    // Looked at before all other fields, because a text from another version may hold nothing but
    // this one, as WriteVersion makes it, and would otherwise count as malformed.
    const Json* version = json.Find(VersionKey);
    if (!version || version->Text(128) != GameVersion()) {
        throw VersionError();
    }
    return json;
}

/// The text of a room, with the invitation to it if there is one.
NewRoom ReadAll(std::string_view text) {
    NewRoom room;
    ReadFields(ReadOwnVersion(text), [&](auto& fields) { Describe(fields, room.Opened, room.Invitation); });
    return room;
}

}  // namespace

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, MatchDescriptor>& match) {
    const auto each = [](auto& inner, auto& item) { Describe(inner, item); };
    fields.Digits("processId", match.ProcessId);
    fields.Object("stamp", [&](JsonFields<W>& inner) { Describe(inner, match.Stamp); });
    fields.Word("mode", match.Mode, Modes);
    // The values given to Same from here on aren't kept in the record. They are written from this
    // build and compared when reading, so a match made for other content or rules is refused.
    fields.Same("biome", MatchDescriptor::Biome);
    fields.Same("contentIdentity", ContentRevision());
    fields.Same("rulesVersion", RulesVersion);
    fields.Text("blueprintHash", match.BlueprintHash, HashLength);
    fields.Same("applicationProtocol", 1);
    fields.Same("commandFramingVersion", 1);
    fields.Same("snapshotFramingVersion", 1);
    fields.Same("deadlineSeconds", MatchDescriptor::DeadlineSeconds);
    fields.Objects("roster", match.Roster, Room::MaxPlayers + 1, each, RosterEntry(1, 1, ActorNamespace::Human));
    // The hash must have exactly 64 digits, with a to f in small letters.
    RequireSound(match.BlueprintHash.size() == HashLength &&
                 match.BlueprintHash.find_first_not_of("0123456789abcdef") == std::string::npos);
}

template void Describe(JsonFields<Way::Write>&, const MatchDescriptor&);
template void Describe(JsonFields<Way::Read>&, MatchDescriptor&);

std::string_view ToWire(RoomMode mode) {
    return Modes[mode];
}

std::optional<RoomMode> TryParseRoomMode(std::string_view text) {
    return Modes.Find(text);
}

int MatchDescriptor::TeamOf(std::int64_t owner) const {
    const auto slot = std::ranges::find(Roster, owner, &RosterEntry::Owner);
    // The computer has a slot and a team, but asking for its owner -1 gives 0, as for a stranger.
    return slot == Roster.end() || IsComputer(*slot) ? 0 : slot->Team;
}

bool Room::AllReady() const {
    // The size must be tested too, as all_of is true for an empty room.
    return Players.size() >= MinPlayers && std::ranges::all_of(Players, &RoomPlayer::IsReady);
}

const RoomPlayer* Room::Find(std::int64_t owner) const {
    const auto player = std::ranges::find(Players, owner, &RoomPlayer::Owner);
    // Points into Players, so it holds only until that list changes or the room goes away.
    return player == Players.end() ? nullptr : &*player;
}

std::vector<RosterEntry> RosterOf(const Room& room, Faction computer) {
    std::vector<RosterEntry> roster;
    for (const RoomPlayer& player : room.Players) {
        // The roster grows with each turn, so its size before the new entry decides: four players
        // against each other get teams 1, 2, 1, 2, and together all get 1.
        const int team = room.Mode == RoomMode::Coop ? 1 : static_cast<int>(roster.size() % 2) + 1;
        roster.emplace_back(player.Owner, team, ActorNamespace::Human, true, player.Faction).Name = player.Name;
    }
    if (room.Mode == RoomMode::Coop) {
        // Stands after the players, which Check relies on when it sorts the roster of a match.
        roster.emplace_back(MatchDescriptor::ComputerOwner, 2, ActorNamespace::Ai, true, computer).Name =
            MatchDescriptor::ComputerName;
    }
    return roster;
}

SecretText WriteVersion() {
    return WriteFields<SecretText>([](auto& fields) { fields.Same(VersionKey, GameVersion()); });
}

SecretText WriteRoom(const Room& room, const SecretText& invitation) {
    return WriteFields<SecretText>([&](auto& fields) { Describe(fields, room, invitation); });
}

SecretText WriteNewRoom(const NewRoom& room) {
    return WriteFields<SecretText>([&](auto& fields) { Describe(fields, room); });
}

std::string WriteDescriptor(const MatchDescriptor& match) {
    return WriteFields([&](auto& fields) { Describe(fields, match); });
}

SecretText WriteTicket(const MatchTicket& ticket) {
    return WriteFields<SecretText>([&](auto& fields) { Describe(fields, ticket); });
}

Room ReadRoom(std::string_view text, std::int64_t owner) {
    Room room = ReadAll(text).Opened;
    Check(room, owner);
    return room;
}

SecretText ReadInvitation(std::string_view text) {
    // Reads the whole room for it, so a malformed room throws here as well.
    return ReadAll(text).Invitation;
}

NewRoom ReadNewRoom(std::string_view text, std::int64_t owner) {
    NewRoom room;
    ReadFields(ReadOwnVersion(text), [&](auto& fields) { Describe(fields, room); });
    Check(room.Opened, owner);
    return room;
}

MatchDescriptor ReadDescriptor(std::string_view text, const Room& room) {
    MatchDescriptor match;
    // A descriptor carries no game version; its content and rules are compared instead.
    ReadFields(Json::Read(text, MaxText), [&](auto& fields) { Describe(fields, match); });
    Check(match, room);
    return match;
}

MatchTicket ReadTicket(std::string_view text, const Room& room) {
    MatchTicket ticket;
    ReadFields(Json::Read(text, MaxText), [&](auto& fields) { Describe(fields, ticket); });
    Check(ticket.Match, room);
    return ticket;
}

}  // namespace Ordovan::Networking
