/*
 * Writes and reads a player's online progress and the pages of the leaderboard as JSON. Each has
 * one description for both ways, which also tells values that follow from others, such as levels
 * and ranks, and compares them on reading. The readers limit the length of the text, fill the
 * record and then check what no single field can show: that counts fit together, that an award
 * fits its profile, and that a page is full and in order.
 */
#include "Networking/Wire/ProgressText.h"

#include <algorithm>
#include <functional>

#include "Base/Enums.h"
#include "Match/Progress/OnlineRewardRules.h"
#include "Networking/Wire/AccountText.h"
#include "Networking/Wire/JsonFields.h"
#include "Networking/Wire/RecipientBinding.h"

namespace Ordovan::Networking {

using Match::OnlineRewardRules::LevelForXp;

namespace {

constexpr std::size_t MaxText = 32'768;
constexpr EnumTable<OnlineAward::Status, std::string_view> Statuses{
    {"saved", "duplicate", "pending", "ineligible", "unavailable"}};

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, OnlineStats>& stats) {
    auto& [matches, wins, losses] = stats;
    fields.Value("matches", matches);
    fields.Value("wins", wins);
    fields.Value("losses", losses);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, OnlineAward>& award) {
    auto& [match, now, xp, revision] = award;
    Describe(fields, match);
    fields.Word("status", now, Statuses);
    fields.Value("xp", xp);
    fields.Value("revision", revision);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, OnlineProfile>& profile) {
    auto& [totalXp, pvp, coop, latest] = profile;
    // The profile works its revision out from its own data, which comes later in the text. So the
    // told one waits in a local variable and is compared at the end, when modes and award are
    // filled in.
    auto revision = profile.Revision();
    fields.Same("status", std::string_view("saved"));
    fields.Value("revision", revision);
    fields.Value("totalXp", totalXp);
    // Follows the total, because the level is computed from it.
    fields.Same("level", profile.Level());
    fields.Object("modeStats", [&](JsonFields<W>& modes) {
        modes.Object("pvp", [&](JsonFields<W>& inner) { Describe(inner, pvp); });
        modes.Object("coop", [&](JsonFields<W>& inner) { Describe(inner, coop); });
    });
    fields.OptionalObject("latestAward", latest, [](auto& inner, auto& award) { Describe(inner, award); });
    RequireSound(revision == profile.Revision());
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, LeaderboardPage>& page) {
    fields.Same("status", std::string_view("confirmed-projection"));
    // The reader sets the number that it asked for beforehand, so an answer with another page is
    // refused.
    fields.Same("page", page.Number);
    fields.Integer("loadedCount", page.Total, 0, LeaderboardPage::Size * LeaderboardPage::Count);
    int rank = page.FirstRank();
    fields.Objects("rows", page.Rows, LeaderboardPage::Size, [&](JsonFields<W>& inner, auto& row) {
        auto& [name, totalXp] = row;
        // Counts up with each row from the first rank of the page, so a gap or a repeated rank
        // doesn't pass.
        inner.Same("rank", rank++);
        inner.Text("username", name, 24);
        inner.Value("totalXp", totalXp);
        inner.Same("level", LevelForXp(totalXp));
    });
}

bool IsSound(const OnlineStats& stats) {
    // The rest are matches neither won nor lost. Of 10 matches with 6 wins, 4 losses pass and 5
    // don't. Subtracting avoids a sum that could overflow, and the first comparison keeps the
    // difference from falling below zero.
    return stats.Wins <= stats.Matches && stats.Losses <= stats.Matches - stats.Wins;
}

bool IsSound(const OnlineAward& award, const OnlineProfile& profile) {
    // A duplicate was booked earlier, so it has XP and a revision just like a saved award. With
    // the other statuses neither may be above 0.
    const bool isBooked = award.Now == OnlineAward::Status::Saved || award.Now == OnlineAward::Status::Duplicate;
    return isBooked == (award.Xp > 0) && isBooked == (award.Revision > 0) && award.Xp <= profile.TotalXp &&
           award.Revision <= profile.Revision();
}

}  // namespace

int OnlineProfile::Level() const {
    return LevelForXp(TotalXp);
}

std::string WriteProfile(const OnlineProfile& profile) {
    return WriteFields([&](auto& fields) { Describe(fields, profile); });
}

OnlineProfile ReadProfile(std::string_view text) {
    OnlineProfile profile;
    ReadFields(Json::Read(text, MaxText), [&](auto& fields) { Describe(fields, profile); });
    RequireSound(IsSound(profile.Pvp) && IsSound(profile.Coop) &&
                 (!profile.Latest || IsSound(*profile.Latest, profile)));
    return profile;
}

std::string WriteLeaderboard(const LeaderboardPage& page) {
    return WriteFields([&](auto& fields) { Describe(fields, page); });
}

LeaderboardPage ReadLeaderboard(std::string_view text, int number) {
    // The number must be set before the fields are described: both the page check and the first
    // rank depend on it.
    LeaderboardPage page{.Number = number};
    ReadFields(Json::Read(text, MaxText), [&](auto& fields) { Describe(fields, page); });
    // Rows that this page must have. With a total of 45 and a first rank of 41 that is 5, unless a
    // page holds fewer. A page beyond the end gives a negative number, which becomes 0.
    const int expected = std::clamp(page.Total - page.FirstRank() + 1, 0, LeaderboardPage::Size);
    // Sorted from most XP to least, and equal totals may stand next to each other.
    RequireSound(static_cast<int>(page.Rows.size()) == expected &&
                 std::ranges::is_sorted(page.Rows, std::greater(), &LeaderboardPage::Row::TotalXp) &&
                 std::ranges::all_of(page.Rows, IsUsername, &LeaderboardPage::Row::Name));
    return page;
}

}  // namespace Ordovan::Networking
