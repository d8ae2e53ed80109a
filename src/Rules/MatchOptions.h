#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Base/Ids.h"
#include "Rules/Computers/HostAiDriver.h"

namespace Ordovan::Rules {

using namespace Match;

/// How a match is hosted, beyond its map and players.
struct MatchOptions {
    /// The most that one frame advances the match, up to a second: the rest of a long frame is dropped.
    double MaxFrameSeconds = 0.2;
    /// Small pieces of path finding in one frame, 1 to 65,536.
    int NavigationWorkPerFrame = 8192;
    /// Ends a Normal match after so many seconds, up to a day.
    std::optional<double> DeadlineSeconds;
    /// 1 to 32 characters: "easy", "normal" or "hard".
    std::string AiDifficulty = "normal";
    /// Seed of everything that is drawn by lot; the map's own when there is none.
    std::optional<std::int32_t> Seed;
    /// Without one, computer players stand idle.
    HostAiFactory AiFactory;
    bool NeutralDerricks = true;
    /// The opponent of a Sandbox match has no base and no commander of its own.
    bool ScriptedSandboxOpponent = false;
    /// Only in matches that somebody wins.
    bool IonStorms = true;
    /// Seeded ids make a match that can be repeated exactly.
    IdSource Ids = FreshUid;
    /// Hides how many units others have, for players on other machines; nobody may guess it.
    std::optional<std::uint32_t> IdSeed;

    /// Throws ArgumentRangeError or ArgumentError for values out of bounds.
    void Check() const;
};

}  // namespace Ordovan::Rules
