#pragma once

// A player's progress online and the board of the best, as JSON. The server alone counts; players read.

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Match/Entities/Roster.h"

namespace Ordovan::Networking {

struct OnlineStats {
    std::int64_t Matches = 0;
    std::int64_t Wins = 0;
    std::int64_t Losses = 0;

    bool operator==(const OnlineStats&) const = default;
};

/// What the last match brought.
struct OnlineAward {
    enum class Status : std::int32_t { Saved, Duplicate, Pending, Ineligible, Unavailable };
    friend constexpr Status LastOf(Status) { return Status::Unavailable; }

    Match::MatchStamp Match;
    Status Now{};
    /// 0 unless something was booked.
    std::int64_t Xp = 0;
    /// The profile's revision that it made.
    std::int64_t Revision = 0;

    bool operator==(const OnlineAward&) const = default;
};

struct OnlineProfile {
    std::int64_t TotalXp = 0;
    OnlineStats Pvp{};
    OnlineStats Coop{};
    std::optional<OnlineAward> Latest{};

    /// Rises with every match that counts.
    std::int64_t Revision() const { return Pvp.Matches + Coop.Matches; }
    int Level() const;
    bool operator==(const OnlineProfile&) const = default;
};

/// 25 of the best 50, the best first.
struct LeaderboardPage {
    static constexpr int Size = 25;
    static constexpr int Count = 2;

    struct Row {
        std::string Name;
        std::int64_t TotalXp = 0;

        bool operator==(const Row&) const = default;
    };

    /// 1 or 2.
    int Number = 1;
    /// On all pages.
    int Total = 0;
    std::vector<Row> Rows{};

    /// Of the first one on this page.
    int FirstRank() const { return Size * (Number - 1) + 1; }
    bool operator==(const LeaderboardPage&) const = default;
};

std::string WriteProfile(const OnlineProfile& profile);
std::string WriteLeaderboard(const LeaderboardPage& page);

// Throw FormatError, also for numbers that contradict each other.

OnlineProfile ReadProfile(std::string_view text);
LeaderboardPage ReadLeaderboard(std::string_view text, int page);

}  // namespace Ordovan::Networking
