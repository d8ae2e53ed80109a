/*
 * Tells the identity of a match as JSON and reads it back, both through one templated description,
 * so that writer and reader can't drift apart. The description goes from the match to its roster
 * and to each player, and ends with a check of the whole roster in either direction. AddDescriptor
 * puts the result under a key of an object that is being written. ReadDescriptor fills a new
 * descriptor and calls Finish once all fields are described.
 */
#include "Networking/Wire/MatchDescriptor.h"

#include <algorithm>

#include "Networking/Wire/JsonFields.h"
#include "Networking/Wire/RecipientBinding.h"

namespace Ordovan::Networking {

using namespace Core;
namespace {

constexpr std::size_t MaxPlayers = 8;
constexpr std::size_t MaxTextLength = 128;
constexpr double MaxDeadlineSeconds = 86'400;

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, MatchPlayer>& player) {
    fields.Integer("owner", player.Seat.Owner, -MaxExactInteger, MaxExactInteger);
    fields.Integer("team", player.Seat.Team, 1, CoreLimits::MaxActors);
    const auto role = [](bool isComputer) -> std::string_view { return isComputer ? "ai" : "human"; };
    fields.Word("role", player.IsComputer, role, false, true);
    // Needs the role from above. A computer's name is a fixed word that isn't stored, so its Name
    // stays empty after reading.
    if (player.IsComputer) {
        fields.Same("name", std::string_view("Computer"));
    } else {
        fields.Text("name", player.Name, MaxTextLength);
    }
    if (fields.Has("faction")) {
        fields.Word("faction", player.Seat.Faction, Ordovan::ToWire, Faction::Vanguard, Faction::Syndicate);
    }
}

}  // namespace

// The pointer leads into Players, so it holds only until that list changes.
const MatchPlayer* MatchDescriptor::Find(std::int64_t owner) const {
    const auto player = std::ranges::find(Players, owner, [](const MatchPlayer& each) { return each.Seat.Owner; });
    return player == Players.end() ? nullptr : &*player;
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, MatchDescriptor>& match) {
    fields.Digits("processId", match.ProcessId);
    fields.Object("stamp", [&](JsonFields<W>& stamp) { Describe(stamp, match.Stamp); });
    fields.Word("mode", match.Mode, [](PartyMode mode) { return ToWire(mode); }, PartyMode::Versus,
                PartyMode::Cooperative);
    fields.Text("biome", match.Biome, MaxTextLength);
    fields.Text("contentIdentity", match.ContentIdentity, MaxTextLength);
    fields.Text("rulesVersion", match.RulesVersion, MaxTextLength);
    fields.Text("blueprintHash", match.BlueprintHash, 64);
    for (const char* protocol : {"applicationProtocol", "commandFramingVersion", "snapshotFramingVersion"}) {
        fields.Same(protocol, 1);
    }
    fields.Number("deadlineSeconds", match.DeadlineSeconds, 0, MaxDeadlineSeconds);
    fields.Objects("roster", match.Players, MaxPlayers, [](auto& inner, auto& player) { Describe(inner, player); });
    // Owners must be unique and not 0. Find gives the first match, so with owners 7, 9, 7 the
    // third player gets the address of the first, and the check fails.
    for (const MatchPlayer& player : match.Players) {
        RequireSound(player.Seat.Owner != 0 && match.Find(player.Seat.Owner) == &player);
    }
}

// The header only declares the template. These two make its body available to other sources that
// describe a match as part of something bigger.
template void Describe(JsonFields<Way::Write>&, const MatchDescriptor&);
template void Describe(JsonFields<Way::Read>&, MatchDescriptor&);

void AddDescriptor(JsonWriter& json, std::string_view key, const MatchDescriptor& match) {
    JsonFields<Way::Write>(json).Object(key, [&](JsonFields<Way::Write>& fields) { Describe(fields, match); });
}

MatchDescriptor ReadDescriptor(const Json& json) {
    MatchDescriptor match;
    JsonFields<Way::Read> fields(json);
    Describe(fields, match);
    fields.Finish();
    return match;
}

}  // namespace Ordovan::Networking
