#pragma once

#include <optional>
#include <string>

#include "Definitions/Faction.h"
#include "Match/Entities/Roster.h"

namespace Ordovan::UI {

/// What the player wants to play, as they choose it in the lobby.
struct MatchChoice {
    Match::MatchKind Kind = Match::MatchKind::Normal;
    /// A biome, or "random".
    std::string Biome = "random";
    /// "easy", "normal" or "hard".
    std::string Difficulty = "normal";
    Faction Own = Faction::Vanguard;
    /// Drawn by lot when there is none.
    std::optional<Faction> Opponent{};
    bool IonStorms = true;

    bool operator==(const MatchChoice&) const = default;
};

}  // namespace Ordovan::UI
