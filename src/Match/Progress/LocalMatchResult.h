#pragma once

#include <cstdint>
#include <string>

#include "Match/Entities/Roster.h"

namespace Ordovan::Match {

enum class LocalAwardOutcome : std::int32_t { Win, Loss, Draw, Forfeit };
constexpr LocalAwardOutcome LastOf(LocalAwardOutcome) {
    return LocalAwardOutcome::Forfeit;
}

/// What a finished match against computers earns experience for. Whoever keeps the player's progress judges it.
struct LocalMatchResult {
    /// Different for every match.
    std::string MatchKey;
    MatchKind Kind{};
    std::string Difficulty;
    LocalAwardOutcome Outcome{};
    bool Ended = false;
    /// The player gave orders.
    bool Acted = false;
    double ElapsedSeconds = 0;
    /// Whole days since 1970-01-01.
    std::int64_t UtcDay = 0;

    bool operator==(const LocalMatchResult&) const = default;
};

}  // namespace Ordovan::Match
