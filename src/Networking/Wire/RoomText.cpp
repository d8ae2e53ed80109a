#include "Networking/Wire/RoomText.h"

#include <algorithm>

#include "Base/Enums.h"
#include "Base/Errors.h"
#include "Base/Json.h"
#include "Base/Tokens.h"
#include "Base/UtcTime.h"
#include "Definitions/ContentRevision.h"
#include "Networking/Wire/AccountText.h"
#include "Networking/Wire/JsonFields.h"
#include "Networking/Wire/RecipientBinding.h"

namespace Ordovan::Networking {

using Match::ActorNamespace;
using Match::RosterEntry;

namespace {

constexpr std::size_t MaxText = 65'536;
constexpr std::string_view VersionKey = "version";
constexpr EnumTable<RoomMode, std::string_view> Modes{{"pvp", "coop"}};
constexpr EnumTable<Room::Phase, std::string_view> Phases{{"lobby", "running", "ended"}};

template <typename Value>
Value Demand(std::optional<Value> value) {
    RequireSound(value.has_value());
    return *std::move(value);
}

bool IsComputer(const RosterEntry& slot) {
    return slot.Namespace == ActorNamespace::Ai;
}

void Add(JsonWriter& json, const MatchDescriptor& match) {
    JsonFields<Way::Write> fields(json);
    DescribeKnown(fields, match);
}

void Add(JsonWriter& json, const Room& room) {
    json.Add("roomId", room.Id.ToString())
        .Add("mode", ToWire(room.Mode))
        .Add("hostOwner", room.Host)
        .Add("phase", Phases[room.Now])
        .AddObjects("players", room.Players,
                    [&](const RoomPlayer& player) {
                        json.Add("owner", player.Owner)
                            .Add("name", player.Name)
                            .Add("ready", player.IsReady)
                            .Add("faction", ToWire(player.Faction));
                    })
        .Add("turnedAway", room.TurnedAway);
    if (room.Match) {
        json.AddObject("descriptor", [&] { Add(json, *room.Match); });
    } else {
        json.Add("descriptor", std::optional<bool>());
    }
}

Faction ReadFaction(const Json& json) {
    const Json* faction = json.Find("faction");
    return faction ? Demand(TryParseFaction(faction->Text(16))) : Faction::Vanguard;
}

RosterEntry ReadSlot(const Json& json) {
    json.Expect({"owner", "team", "role", "name"}, {"faction"});
    const std::string_view role = json["role"].Text(8);
    RequireSound(role == "human" || role == "ai");
    const std::int64_t owner = json["owner"].Integer(-MaxExactInteger);
    RequireSound(owner != 0);
    RosterEntry slot(owner, json["team"].Int(1, 2), role == "ai" ? ActorNamespace::Ai : ActorNamespace::Human, true,
                     ReadFaction(json));
    slot.Name = json["name"].Text(24);
    return slot;
}

/// Whether the same people play in the same teams; sides may have been chosen since.
bool SamePlayers(const std::vector<RosterEntry>& roster, const std::vector<RosterEntry>& expected) {
    return std::ranges::equal(roster, expected, [](const RosterEntry& one, const RosterEntry& other) {
        return one.Owner == other.Owner && one.Team == other.Team && one.Namespace == other.Namespace &&
               one.Name == other.Name;
    });
}

MatchDescriptor ReadMatch(const Json& json, const Room& room) {
    json.Expect({"processId", "stamp", "mode", "biome", "contentIdentity", "rulesVersion", "blueprintHash",
                 "applicationProtocol", "commandFramingVersion", "snapshotFramingVersion", "deadlineSeconds",
                 "roster"});
    const Json& stamp = json["stamp"];
    stamp.Expect({"matchUid", "epoch", "generation"});
    MatchDescriptor match{.ProcessId = Demand(Uid::Parse(json["processId"].Text(32))),
                          .Stamp = Demand(Match::MatchStamp::TryCreate(
                              stamp["matchUid"].Text(32), stamp["epoch"].Integer(1), stamp["generation"].Integer(1))),
                          .Mode = Demand(TryParseRoomMode(json["mode"].Text(4))),
                          .BlueprintHash = std::string(json["blueprintHash"].Text(64))};
    constexpr std::string_view digits = "0123456789abcdef";
    RequireSound(match.Mode == room.Mode && match.BlueprintHash.size() == 64 &&
                 match.BlueprintHash.find_first_not_of(digits) == std::string::npos);
    // What this build plays
    RequireSound(json["biome"].Text(32) == MatchDescriptor::Biome &&
                 json["contentIdentity"].Text(128) == ContentRevision() &&
                 json["rulesVersion"].Text(128) == RulesVersion &&
                 json["deadlineSeconds"].Number() == MatchDescriptor::DeadlineSeconds);
    for (const auto version : {"applicationProtocol", "commandFramingVersion", "snapshotFramingVersion"}) {
        json[version].Integer(1, 1);
    }
    for (const Json& slot : json["roster"].Items(Room::MaxPlayers + 1)) {
        match.Roster.push_back(ReadSlot(slot));
    }
    // The computer may stand anywhere.
    std::vector<RosterEntry> sorted = match.Roster;
    std::ranges::stable_partition(sorted, [](const RosterEntry& slot) { return !IsComputer(slot); });
    RequireSound(room.Players.size() >= Room::MinPlayers && SamePlayers(sorted, RosterOf(room, {})));
    return match;
}

/// Else friends of different versions would find out only once their match has begun.
Json ReadOwnVersion(std::string_view text) {
    Json json = Json::Read(text, MaxText);
    const Json* version = json.Find(VersionKey);
    if (!version || version->Text(128) != GameVersion()) {
        throw VersionError();
    }
    return json;
}

Room Read(const Json& json, std::int64_t owner) {
    json.Expect({"roomId", "mode", "hostOwner", "phase", "players", "descriptor", "turnedAway"},
                {VersionKey, "inviteCode"});
    Room room{.Id = Demand(Uid::Parse(json["roomId"].Text(32))),
              .Mode = Demand(TryParseRoomMode(json["mode"].Text(4))),
              .Host = json["hostOwner"].Integer(1),
              .Now = Demand(Phases.Find(json["phase"].Text(16)))};
    for (const Json& each : json["players"].Items(Room::MaxPlayers)) {
        each.Expect({"owner", "name", "ready"}, {"faction"});
        const RoomPlayer player{each["owner"].Integer(1), std::string(each["name"].Text(24)), each["ready"].Boolean(),
                                ReadFaction(each)};
        RequireSound(!room.Find(player.Owner) && IsUsername(player.Name));
        room.Players.push_back(player);
    }
    RequireSound(room.Find(owner) && room.Find(room.Host));
    for (const Json& name : json["turnedAway"].Items()) {
        room.TurnedAway.emplace_back(name.Text(24));
    }
    const Json& descriptor = json["descriptor"];
    RequireSound(descriptor.IsNull() == (room.Now == Room::Phase::Lobby));
    if (!descriptor.IsNull()) {
        room.Match = ReadMatch(descriptor, room);
    }
    return room;
}

}  // namespace

template <Way W>
void DescribeKnown(JsonFields<W>& fields, const MatchDescriptor& match) {
    fields.Same("processId", match.ProcessId.ToString());
    fields.Object("stamp", [&](JsonFields<W>& stamp) { DescribeKnown(stamp, match.Stamp); });
    fields.Same("mode", ToWire(match.Mode));
    fields.Same("biome", MatchDescriptor::Biome);
    fields.Same("contentIdentity", ContentRevision());
    fields.Same("rulesVersion", RulesVersion);
    fields.Same("blueprintHash", match.BlueprintHash);
    fields.Same("applicationProtocol", 1);
    fields.Same("commandFramingVersion", 1);
    fields.Same("snapshotFramingVersion", 1);
    fields.Same("deadlineSeconds", static_cast<int>(MatchDescriptor::DeadlineSeconds));
    fields.SameObjects("roster", match.Roster, [](JsonFields<W>& slot, const RosterEntry& player) {
        slot.Same("owner", player.Owner);
        slot.Same("team", player.Team);
        slot.Same("role", std::string_view(IsComputer(player) ? "ai" : "human"));
        slot.Same("name", player.Name);
        slot.Same("faction", ToWire(player.Faction));
    });
}

template void DescribeKnown(JsonFields<Way::Write>&, const MatchDescriptor&);
template void DescribeKnown(JsonFields<Way::Read>&, const MatchDescriptor&);

std::string_view ToWire(RoomMode mode) {
    return Modes[mode];
}

std::optional<RoomMode> TryParseRoomMode(std::string_view text) {
    return Modes.Find(text);
}

int MatchDescriptor::TeamOf(std::int64_t owner) const {
    const auto slot = std::ranges::find(Roster, owner, &RosterEntry::Owner);
    return slot == Roster.end() || IsComputer(*slot) ? 0 : slot->Team;
}

bool Room::AllReady() const {
    return Players.size() >= MinPlayers && std::ranges::all_of(Players, &RoomPlayer::IsReady);
}

const RoomPlayer* Room::Find(std::int64_t owner) const {
    const auto player = std::ranges::find(Players, owner, &RoomPlayer::Owner);
    return player == Players.end() ? nullptr : &*player;
}

std::vector<RosterEntry> RosterOf(const Room& room, Faction computer) {
    std::vector<RosterEntry> roster;
    for (const RoomPlayer& player : room.Players) {
        const int team = room.Mode == RoomMode::Coop ? 1 : static_cast<int>(roster.size() % 2) + 1;
        roster.emplace_back(player.Owner, team, ActorNamespace::Human, true, player.Faction).Name = player.Name;
    }
    if (room.Mode == RoomMode::Coop) {
        roster.emplace_back(MatchDescriptor::ComputerOwner, 2, ActorNamespace::Ai, true, computer).Name =
            MatchDescriptor::ComputerName;
    }
    return roster;
}

SecretText WriteVersion() {
    return WriteJson<SecretText>([](JsonWriter& json) { json.Add(VersionKey, GameVersion()); });
}

SecretText WriteRoom(const Room& room, const SecretText& invitation) {
    return WriteJson<SecretText>([&](JsonWriter& json) {
        json.Add(VersionKey, GameVersion());
        Add(json, room);
        if (!invitation.IsEmpty()) {
            json.Add("inviteCode", invitation.View());
        }
    });
}

SecretText WriteNewRoom(const NewRoom& room) {
    return WriteJson<SecretText>([&](JsonWriter& json) {
        json.Add(VersionKey, GameVersion())
            .AddObject("room", [&] { Add(json, room.Opened); })
            .Add("inviteCode", room.Invitation.View());
    });
}

std::string WriteDescriptor(const MatchDescriptor& match) {
    return WriteJson([&](JsonWriter& json) { Add(json, match); });
}

SecretText WriteTicket(const MatchTicket& ticket) {
    return WriteJson<SecretText>([&](JsonWriter& json) {
        json.Add("ticket", ticket.Secret.View())
            .Add("expiresAt", WriteUtcTime(ticket.ExpiresAt))
            .AddObject("descriptor", [&] { Add(json, ticket.Match); });
    });
}

Room ReadRoom(std::string_view text, std::int64_t owner) {
    return Read(ReadOwnVersion(text), owner);
}

SecretText ReadInvitation(std::string_view text) {
    const Json json = ReadOwnVersion(text);
    const Json* invitation = json.Find("inviteCode");
    return invitation ? ReadToken(*invitation) : SecretText();
}

NewRoom ReadNewRoom(std::string_view text, std::int64_t owner) {
    const Json json = ReadOwnVersion(text);
    json.Expect({VersionKey, "room", "inviteCode"});
    return {Read(json["room"], owner), ReadToken(json["inviteCode"])};
}

MatchDescriptor ReadDescriptor(std::string_view text, const Room& room) {
    return ReadMatch(Json::Read(text, MaxText), room);
}

MatchTicket ReadTicket(std::string_view text, const Room& room) {
    const Json json = Json::Read(text, MaxText);
    json.Expect({"ticket", "expiresAt", "descriptor"});
    return {.Secret = ReadToken(json["ticket"]),
            .ExpiresAt = Demand(ReadUtcTime(json["expiresAt"].Text(64))),
            .Match = ReadMatch(json["descriptor"], room)};
}

}  // namespace Ordovan::Networking
