#include "Networking/Wire/ProgressText.h"

#include <algorithm>
#include <array>

#include "Base/Enums.h"
#include "Base/Errors.h"
#include "Base/Json.h"
#include "Match/Progress/OnlineRewardRules.h"
#include "Networking/Wire/AccountText.h"
#include "Networking/Wire/Fields.h"

namespace Ordovan::Networking {

using Match::OnlineRewardRules::LevelForXp;

namespace {

constexpr std::size_t MaxText = 32'768;
constexpr EnumTable<OnlineAward::Status, std::string_view> Statuses{
    {"saved", "duplicate", "pending", "ineligible", "unavailable"}};

bool IsBooked(OnlineAward::Status status) {
    return status == OnlineAward::Status::Saved || status == OnlineAward::Status::Duplicate;
}

OnlineStats ReadStats(const Json& json) {
    json.Expect({"matches", "wins", "losses"});
    const OnlineStats stats{json["matches"].Integer(), json["wins"].Integer(), json["losses"].Integer()};
    RequireSound(stats.Wins <= stats.Matches && stats.Losses <= stats.Matches - stats.Wins);
    return stats;
}

OnlineAward ReadAward(const Json& json, const OnlineProfile& profile) {
    json.Expect({"matchUid", "epoch", "generation", "status", "xp", "revision"});
    const auto stamp = Match::MatchStamp::TryCreate(json["matchUid"].Text(32), json["epoch"].Integer(1),
                                                    json["generation"].Integer(1));
    const auto status = Statuses.Find(json["status"].Text(16));
    RequireSound(stamp && status);
    const OnlineAward award{*stamp, *status, json["xp"].Integer(), json["revision"].Integer()};
    RequireSound(IsBooked(award.Now) ? award.Xp >= 1 && award.Xp <= profile.TotalXp && award.Revision >= 1 &&
                                           award.Revision <= profile.Revision()
                                     : award.Xp == 0 && award.Revision == 0);
    return award;
}

}  // namespace

int OnlineProfile::Level() const {
    return LevelForXp(TotalXp);
}

std::string WriteProfile(const OnlineProfile& profile) {
    return WriteJson([&](JsonWriter& json) {
        const auto addStats = [&](std::string_view mode, const OnlineStats& stats) {
            json.AddObject(
                mode, [&] { json.Add("matches", stats.Matches).Add("wins", stats.Wins).Add("losses", stats.Losses); });
        };
        json.Add("status", "saved")
            .Add("revision", profile.Revision())
            .Add("totalXp", profile.TotalXp)
            .Add("level", profile.Level())
            .AddObject("modeStats", [&] {
                addStats("pvp", profile.Pvp);
                addStats("coop", profile.Coop);
            });
        if (const auto& award = profile.Latest) {
            json.AddObject("latestAward", [&] {
                json.Add("matchUid", award->Match.MatchUid.ToString())
                    .Add("epoch", award->Match.Epoch)
                    .Add("generation", award->Match.Generation)
                    .Add("status", Statuses[award->Now])
                    .Add("xp", award->Xp)
                    .Add("revision", award->Revision);
            });
        } else {
            json.Add("latestAward", std::optional<bool>());
        }
    });
}

OnlineProfile ReadProfile(std::string_view text) {
    const Json json = Json::Read(text, MaxText);
    json.Expect({"status", "revision", "totalXp", "level", "modeStats", "latestAward"});
    const Json& modes = json["modeStats"];
    modes.Expect({"pvp", "coop"});
    OnlineProfile profile{json["totalXp"].Integer(), ReadStats(modes["pvp"]), ReadStats(modes["coop"])};
    RequireSound(json["status"].Text() == "saved" && json["revision"].Integer() == profile.Revision() &&
                 json["level"].Integer() == profile.Level());
    if (const Json& award = json["latestAward"]; !award.IsNull()) {
        profile.Latest = ReadAward(award, profile);
    }
    return profile;
}

std::string WriteLeaderboard(const LeaderboardPage& page) {
    return WriteJson([&](JsonWriter& json) {
        int rank = page.FirstRank();
        json.Add("status", "confirmed-projection")
            .Add("page", page.Number)
            .Add("loadedCount", page.Total)
            .AddObjects("rows", page.Rows, [&](const LeaderboardPage::Row& row) {
                json.Add("rank", rank++)
                    .Add("username", row.Name)
                    .Add("totalXp", row.TotalXp)
                    .Add("level", LevelForXp(row.TotalXp));
            });
    });
}

LeaderboardPage ReadLeaderboard(std::string_view text, int number) {
    const Json json = Json::Read(text, MaxText);
    json.Expect({"status", "page", "loadedCount", "rows"});
    LeaderboardPage page{.Number = json["page"].Int(number, number),
                         .Total = json["loadedCount"].Int(0, LeaderboardPage::Size * LeaderboardPage::Count)};
    RequireSound(json["status"].Text() == "confirmed-projection");
    int rank = page.FirstRank();
    for (const Json& each : json["rows"].Items(LeaderboardPage::Size)) {
        each.Expect({"rank", "username", "totalXp", "level"});
        const LeaderboardPage::Row row{std::string(each["username"].Text(24)), each["totalXp"].Integer()};
        each["rank"].Int(rank, rank);
        ++rank;
        RequireSound(IsUsername(row.Name) && each["level"].Integer() == LevelForXp(row.TotalXp) &&
                     (page.Rows.empty() || row.TotalXp <= page.Rows.back().TotalXp));
        page.Rows.push_back(row);
    }
    const int expected = std::clamp(page.Total - page.FirstRank() + 1, 0, LeaderboardPage::Size);
    RequireSound(static_cast<int>(page.Rows.size()) == expected);
    return page;
}

}  // namespace Ordovan::Networking
