/*
 * Writes a player's local progress as one compact JSON object and reads it back. Reading goes in
 * two steps: MemberReader flattens the nested objects into a map from path to raw text, then
 * ProgressReader takes the members out of that map by path. What is still in the map at the end is
 * unknown and makes the document Foreign rather than Damaged. Both steps report trouble with
 * FormatError, which ReadProgress turns into one of these two states.
 */
#include "Core/Profile/ProgressDocument.h"

#include <algorithm>
#include <optional>

#include "Base/Errors.h"
#include "Base/Text.h"

namespace Ordovan::Core {

namespace {

constexpr std::string_view Version = "1";
// With its quotes, because the map keeps values as written and WriteProgress appends them
// unchanged.
constexpr std::string_view Kind = "\"ov.localProfile\"";
constexpr std::string_view Trust = "\"local-untrusted\"";
constexpr std::string_view VersionKey = "schemaVersion";

/// Every value by where it stands, as it is written: "settings/volume/master" is "1000".
using Members = std::map<std::string, std::string, std::less<>>;

/// Reads objects of texts without escapes, whole numbers and truth values: all that the document has.
class MemberReader {
public:
    explicit MemberReader(std::string_view text) : rest_(text) {}

    /// Throws FormatError.
    Members Read() {
        ReadObject("", 0);
        SkipBlanks();
        Require(rest_.empty());
        return std::move(members_);
    }

private:
    // The outermost object has depth 0, so nine levels pass and a tenth throws; this bounds the
    // recursion.
    static constexpr int MaxDepth = 8;

    static void Require(bool holds) {
        if (!holds) {
            throw FormatError("The document is damaged.");
        }
    }
    // With nothing but blanks left the search answers npos; the minimum turns that into the whole
    // rest, as remove_prefix must not go past the end.
    void SkipBlanks() { rest_.remove_prefix(std::min(rest_.find_first_not_of(" \t\r\n"), rest_.size())); }
    bool TryTake(char sign) {
        SkipBlanks();
        const bool found = rest_.starts_with(sign);
        rest_.remove_prefix(found);
        return found;
    }
    std::string_view Take(std::size_t length) {
        // Also catches a failed search, as npos is longer than the rest. A length of 0 is a
        // missing value, as in {"a":,}.
        Require(length > 0 && length <= rest_.size());
        const std::string_view taken = rest_.substr(0, length);
        rest_.remove_prefix(length);
        return taken;
    }

    /// With its quotes.
    std::string_view ReadText() {
        SkipBlanks();
        Require(rest_.starts_with('"'));
        // An escaped quote ends the text here too, but then the backslash before it is part of the
        // text and gets refused below.
        const std::size_t end = rest_.find('"', 1);
        Require(end != std::string_view::npos);
        const std::string_view text = Take(end + 1);
        Require(std::ranges::all_of(text, [](char c) { return c >= ' ' && c <= '~' && c != '\\'; }));
        return text;
    }

    void ReadObject(const std::string& path, int depth) {
        Require(depth <= MaxDepth && TryTake('{'));
        if (TryTake('}')) {
            return;
        }
        do {
            const std::string_view key = ReadText();
            Require(TryTake(':'));
            ReadValue(path + std::string(key.substr(1, key.size() - 2)), depth);
        } while (TryTake(','));
        Require(TryTake('}'));
    }

    void ReadValue(const std::string& path, int depth) {
        SkipBlanks();
        if (rest_.starts_with('{')) {
            // The slash joins the levels: settings/, then settings/volume/, then
            // settings/volume/master. An empty object leaves no member behind.
            ReadObject(path + "/", depth + 1);
            return;
        }
        // A bare value runs up to the next blank, comma or closing brace; whether it makes sense
        // shows when ProgressReader takes it.
        const auto value = rest_.starts_with('"') ? ReadText() : Take(rest_.find_first_of(" \t\r\n,}"));
        // A path that comes twice damages the document; otherwise the second value would be
        // dropped silently.
        Require(members_.emplace(path, value).second);
    }

    std::string_view rest_;
    Members members_;
};

/// Takes the members out one by one; what is left in the end doesn't belong there.
class ProgressReader {
public:
    explicit ProgressReader(Members members) : members_(std::move(members)) {}

    // Must come before Read: it takes out both members, which would otherwise be left over there.
    // A missing one reads as empty text and so counts as foreign, too.
    bool IsForeign() { return Take(VersionKey) != Version || Take("kind") != Kind; }

    /// Throws FormatError for values that can't be.
    ProgressReading Read() {
        LocalProgress progress;
        // Judged after the leftovers, so that an unknown member makes the document Foreign even
        // when this is wrong as well.
        const bool isTrue = Take("trust") == Trust;
        progress.Revision = Number("revision");
        ReadSettings(progress.Settings);
        progress.TotalXp = Number("progress/totalXp");
        progress.Ai = {Number("progress/stats/ai/matches"), Number("progress/stats/ai/wins"),
                       Number("progress/stats/ai/losses")};
        const std::string trained = Take("progress/trainingCompleted");
        progress.TrainingCompleted = trained == "true";
        progress.AwardSerial = Number("progress/awardSerial");
        progress.AiDailyDay = Number("progress/aiDailyDay");
        progress.AiDailyCount = Number("progress/aiDailyCount");
        constexpr std::string_view awards = "progress/recentAwards/";
        // The map is sorted, so the awards stand together, and Number removes each one, which
        // brings the next to the front. A leftover that sorts before them stops the loop and makes
        // the document Foreign below.
        while (!members_.empty() && members_.begin()->first.starts_with(awards)) {
            const std::string path = members_.begin()->first;
            progress.RecentAwards[path.substr(awards.size())] = Number(path);
        }
        if (!members_.empty()) {
            return {DocumentState::Foreign};
        }
        // A missing or different word was read as false above, so the text itself is checked again
        // here.
        const bool isSound = isTrue && (trained == "true" || trained == "false") && progress.IsValid();
        return isSound ? ProgressReading{DocumentState::Intact, std::move(progress)}
                       : ProgressReading{DocumentState::Damaged};
    }

private:
    std::string Take(std::string_view path) {
        const auto found = members_.find(path);
        if (found == members_.end()) {
            return {};
        }
        return std::move(members_.extract(found).mapped());
    }
    std::int64_t Number(std::string_view path) {
        const auto number = ParseNumber<std::int64_t>(Take(path));
        if (!number) {
            throw FormatError("No number at " + std::string(path));
        }
        return *number;
    }
    int Volume(std::string_view path) {
        // Capped before the cast, as a big number would wrap: 4294967297 would turn into 1, but
        // becomes one more than full volume.
        return static_cast<int>(std::min<std::int64_t>(Number(path), LocalSettings::FullVolume + 1));
    }
    void ReadSettings(LocalSettings& settings) {
        const std::string locale = Take("settings/locale");
        settings.Locale = locale.size() < 2 ? "" : locale.substr(1, locale.size() - 2);
        settings.MasterVolume = Volume("settings/volume/master");
        settings.MusicVolume = Volume("settings/volume/music");
        settings.VoiceVolume = Volume("settings/volume/voice");
        settings.SfxVolume = Volume("settings/volume/sfx");
        settings.AmbientVolume = Volume("settings/volume/ambient");
    }

    Members members_;
};

/// Even what can't be read any more may tell that another version wrote it.
bool NamesAnotherVersion(std::string_view text) {
    // Searches the raw text, since the document could not be read as a whole. Cut off after
    // {"schemaVersion":2,"ki it still gives 2 and is Foreign; with 1, or no digits, it is Damaged.
    const std::string key = '"' + std::string(VersionKey) + "\":";
    const std::size_t at = text.find(key);
    if (at == std::string_view::npos) {
        return false;
    }
    const std::string_view rest = text.substr(at + key.size());
    const std::string_view number = rest.substr(0, rest.find_first_not_of("0123456789"));
    return !number.empty() && number != Version;
}

}  // namespace

std::string WriteProgress(const LocalProgress& progress) {
    if (!progress.IsValid()) {
        throw ArgumentError("Invalid local progress record.", "progress");
    }
    std::string text = "{";
    const auto add = [&text](std::string_view key, std::string_view value) {
        // No comma right after an opening brace: the value { opens an object, and the braces that
        // close it are appended by hand below.
        text += text.ends_with('{') ? "\"" : ",\"";
        text.append(key).append("\":").append(value);
    };
    const auto number = [&add](std::string_view key, std::int64_t value) { add(key, ToText(value)); };
    add(VersionKey, Version);
    add("kind", Kind);
    add("trust", Trust);
    number("revision", progress.Revision);
    add("settings", "{");
    add("locale", '"' + progress.Settings.Locale + '"');
    add("volume", "{");
    number("master", progress.Settings.MasterVolume);
    number("music", progress.Settings.MusicVolume);
    number("voice", progress.Settings.VoiceVolume);
    number("sfx", progress.Settings.SfxVolume);
    number("ambient", progress.Settings.AmbientVolume);
    text += "}}";
    add("progress", "{");
    number("totalXp", progress.TotalXp);
    add("stats", "{");
    add("ai", "{");
    number("matches", progress.Ai.Matches);
    number("wins", progress.Ai.Wins);
    number("losses", progress.Ai.Losses);
    text += "}}";
    add("trainingCompleted", progress.TrainingCompleted ? "true" : "false");
    number("awardSerial", progress.AwardSerial);
    add("recentAwards", "{");
    for (const auto& [key, serial] : progress.RecentAwards) {
        number(key, serial);
    }
    text += "}";
    number("aiDailyDay", progress.AiDailyDay);
    number("aiDailyCount", progress.AiDailyCount);
    return text + "}}";
}

ProgressReading ReadProgress(std::string_view text) {
    try {
        ProgressReader reader(MemberReader(text).Read());
        return reader.IsForeign() ? ProgressReading{DocumentState::Foreign} : reader.Read();
    } catch (const FormatError&) {
        return {NamesAnotherVersion(text) ? DocumentState::Foreign : DocumentState::Damaged};
    }
}

}  // namespace Ordovan::Core
