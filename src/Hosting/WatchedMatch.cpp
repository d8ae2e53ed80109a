/*
 * Runs a match between two computer players and keeps a picture of it for one of them. The
 * constructor makes the session on a new map and starts it; after that, each Advance moves the
 * session first and then takes the picture, so that the picture shows the new state.
 */
#include "Hosting/WatchedMatch.h"

#include <utility>

#include "Commanders/ComputerCommanders.h"
#include "Hosting/Start/NewMap.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
using namespace Commanders;
namespace {

std::unique_ptr<MatchSession> BetweenComputers(std::string_view biome, std::int32_t number, MatchOptions options) {
    MatchSetup setup{.Roster = {{WatchedMatch::Watched, 1, ActorNamespace::Ai}, {2001, 2, ActorNamespace::Ai}},
                     .Options = std::move(options)};
    // The number replaces any seed in the options, while a factory given there is kept.
    setup.Options.Seed = number;
    if (!setup.Options.AiFactory) {
        setup.Options.AiFactory = ComputerCommanders();
    }
    return OnNewMap(biome, static_cast<std::uint32_t>(number), [&](std::shared_ptr<const MapBlueprint> map) {
        setup.Blueprint = std::move(map);
        return std::make_unique<MatchSession>(setup);
    });
}

}  // namespace

WatchedMatch::WatchedMatch(std::string_view biome, std::int32_t number, MatchOptions options)
    : session_(BetweenComputers(biome, number, std::move(options))), pictures_(*session_, Watched) {
    session_->Start();
    // Gives Picture something to return before the first Advance.
    pictures_.Take();
}

void WatchedMatch::Advance(double seconds) {
    session_->Advance(seconds);
    pictures_.Take();
}

}  // namespace Ordovan::Hosting
