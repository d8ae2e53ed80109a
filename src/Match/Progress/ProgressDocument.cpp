/*
 * Turns a LocalProgress into JSON and back, where a text is taken whole or not at all.
 * ReadProgress checks version and kind first, then reads the values, looks for unknown members and
 * at last applies the rules of IsValid. A FormatError on the way leads to a search of the raw text
 * for its version, which separates Foreign from Damaged. The member names stand in the writer, in
 * the reader and in HasOnlyKnownMembers, so all three must change together.
 */
#include "Match/Progress/ProgressDocument.h"

#include <algorithm>
#include <utility>

#include "Base/Errors.h"
#include "Base/Json.h"
#include "Base/Text.h"

namespace Ordovan::Match {

namespace {

constexpr int Version = 1;
constexpr std::string_view Kind = "ov.localProfile";
// A document of this version with another text here counts as Damaged, not as Foreign.
constexpr std::string_view Trust = "local-untrusted";
// Shared by the writer, the reader and the search in the raw text, which must all mean the same
// member.
constexpr std::string_view VersionKey = "schemaVersion";

// JSON that lacks either member belongs to something else, so it is Foreign and not Damaged. The
// null tests must stand before each use.
bool IsForeign(const Json& document) {
    const Json* version = document.Find(VersionKey);
    const Json* kind = document.Find("kind");
    return !version || version->Number() != Version || !kind || kind->Text() != Kind;
}

/// A later version may have added something.
bool HasOnlyKnownMembers(const Json& document) {
    // The names inside recentAwards are match keys and can't be listed here; IsValid checks them
    // later.
    const Json& settings = document["settings"];
    const Json& progress = document["progress"];
    return document.HasOnly({VersionKey, "kind", "trust", "revision", "settings", "progress"}) &&
           settings.HasOnly({"locale", "volume"}) &&
           settings["volume"].HasOnly({"master", "music", "voice", "sfx", "ambient"}) &&
           progress.HasOnly({"totalXp", "stats", "trainingCompleted", "awardSerial", "recentAwards", "aiDailyDay",
                             "aiDailyCount"}) &&
           progress["stats"].HasOnly({"ai"}) && progress["stats"]["ai"].HasOnly({"matches", "wins", "losses"});
}

// Ranges and the locale are not checked here: ReadProgress leaves that to IsValid, once the whole
// record is read.
LocalSettings ReadSettings(const Json& settings) {
    const Json& volume = settings["volume"];
    return {.Locale = std::string(settings["locale"].Text()),
            .MasterVolume = volume["master"].Int(),
            .MusicVolume = volume["music"].Int(),
            .VoiceVolume = volume["voice"].Int(),
            .SfxVolume = volume["sfx"].Int(),
            .AmbientVolume = volume["ambient"].Int()};
}

LocalProgress ReadValues(const Json& document) {
    const Json& progress = document["progress"];
    const Json& ai = progress["stats"]["ai"];
    std::map<std::string, std::int64_t> awards;
    for (const auto& [match, serial] : progress["recentAwards"].Members()) {
        awards.emplace(match, serial.Integer());
    }
    return {.Revision = document["revision"].Integer(),
            .Settings = ReadSettings(document["settings"]),
            .TotalXp = progress["totalXp"].Integer(),
            .Ai = {ai["matches"].Integer(), ai["wins"].Integer(), ai["losses"].Integer()},
            .TrainingCompleted = progress["trainingCompleted"].Boolean(),
            .AwardSerial = progress["awardSerial"].Integer(),
            .RecentAwards = std::move(awards),
            .AiDailyDay = progress["aiDailyDay"].Integer(),
            .AiDailyCount = progress["aiDailyCount"].Integer()};
}

/// Even what can't be read any more may tell that another version wrote it.
bool NamesAnotherVersion(std::string_view text) {
    // Includes both quotes and the colon, so that the bare word within some other text doesn't
    // match.
    const std::string key = '"' + std::string(VersionKey) + "\":";
    const std::size_t at = text.find(key);
    if (at == std::string_view::npos) {
        return false;
    }
    std::string_view rest = text.substr(at + key.size());
    // When nothing but white space is left, find_first_not_of gives npos; min turns that into the
    // size, because remove_prefix must not go beyond the end.
    rest.remove_prefix(std::min(rest.find_first_not_of(" \t\r\n"), rest.size()));
    // A text cut off after "schemaVersion": 2 yields "2" and names another version. With 1, or
    // with no digit after the colon, it doesn't.
    const std::string_view number = rest.substr(0, rest.find_first_not_of("0123456789"));
    return !number.empty() && number != ToText(Version);
}

}  // namespace

std::string WriteProgress(const LocalProgress& progress) {
    // Such a record would be read back as Damaged, so it is refused before any text is made.
    if (!progress.IsValid()) {
        throw ArgumentError("Invalid local progress record.", "progress");
    }
    return WriteJson([&](JsonWriter& json) {
        json.Add(VersionKey, Version).Add("kind", Kind).Add("trust", Trust).Add("revision", progress.Revision);
        json.AddObject("settings", [&] {
            const LocalSettings& settings = progress.Settings;
            json.Add("locale", settings.Locale).AddObject("volume", [&] {
                json.Add("master", settings.MasterVolume)
                    .Add("music", settings.MusicVolume)
                    .Add("voice", settings.VoiceVolume)
                    .Add("sfx", settings.SfxVolume)
                    .Add("ambient", settings.AmbientVolume);
            });
        });
        json.AddObject("progress", [&] {
            json.Add("totalXp", progress.TotalXp).AddObject("stats", [&] {
                json.AddObject("ai", [&] {
                    const LocalModeStats& ai = progress.Ai;
                    json.Add("matches", ai.Matches).Add("wins", ai.Wins).Add("losses", ai.Losses);
                });
            });
            json.Add("trainingCompleted", progress.TrainingCompleted).Add("awardSerial", progress.AwardSerial);
            json.AddObject("recentAwards", [&] {
                // The map is walked in the order of its keys, so equal records list their awards
                // in the same order.
                for (const auto& [match, serial] : progress.RecentAwards) {
                    json.Add(match, serial);
                }
            });
            json.Add("aiDailyDay", progress.AiDailyDay).Add("aiDailyCount", progress.AiDailyCount);
        });
    });
}

ProgressReading ReadProgress(std::string_view text) {
    try {
        const Json document = Json::Read(text, MaxDocumentSize);
        // Must come before ReadValues: a document of another version may have other members, and
        // failing to read them would say nothing about damage.
        if (IsForeign(document)) {
            return {DocumentState::Foreign};
        }
        LocalProgress progress = ReadValues(document);
        // An unknown member makes even a document of this version Foreign. This comes before the
        // check of trust and values, so that a text with additions is kept rather than called
        // damaged.
        if (!HasOnlyKnownMembers(document)) {
            return {DocumentState::Foreign};
        }
        // Well-formed JSON can still break the rules: a volume of 1001 or a list of 33 awards is
        // Damaged.
        const bool isSound = document["trust"].Text() == Trust && progress.IsValid();
        return isSound ? ProgressReading{DocumentState::Intact, std::move(progress)}
                       : ProgressReading{DocumentState::Damaged};
    } catch (const FormatError&) {
        // Progress is left at its defaults here, as for every state but Intact. Exceptions of
        // other types pass through to the caller.
        return {NamesAnotherVersion(text) ? DocumentState::Foreign : DocumentState::Damaged};
    }
}

}  // namespace Ordovan::Match
