#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "Match/Entities/Roster.h"
#include "Match/Map/MapBlueprint.h"
#include "Rules/MatchOptions.h"

namespace Ordovan::Rules {

using namespace Match;

/// What a match is made from. A restart makes another one from the same.
struct MatchSetup {
    std::shared_ptr<const MapBlueprint> Blueprint{};
    std::vector<RosterEntry> Roster{};
    MatchKind Kind = MatchKind::Normal;
    /// The one who plays at this machine; 0 when only computers play.
    std::int64_t HumanOwner = 0;
    MatchOptions Options{};

    /// Throws ArgumentError when map, players and options don't go together.
    void Check() const;

    /// The opponent of a lesson or of target practice is put together piece by piece while the match runs: it has no
    /// base and no commander.
    bool HasScriptedOpponent() const {
        return Kind == MatchKind::Training || (Kind == MatchKind::Sandbox && Options.ScriptedSandboxOpponent);
    }

    /// The first computer player who is against the human; 0 when there is none.
    std::int64_t FindOpponent() const;

    /// The seed of one thing that is drawn by lot, such as where crates fall.
    std::uint32_t SeedOf(std::uint32_t salt) const;
};

/// Four letters as a number: what each thing drawn by lot is salted with.
constexpr std::uint32_t Salt(const char (&letters)[5]) {
    std::uint32_t salt = 0;
    for (int i = 0; i < 4; ++i) {
        salt = salt << 8 | static_cast<unsigned char>(letters[i]);
    }
    return salt;
}

}  // namespace Ordovan::Rules
