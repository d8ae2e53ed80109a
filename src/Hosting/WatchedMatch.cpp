#include "Hosting/WatchedMatch.h"

#include "Core/Map/MapGenerator.h"
#include "Hosting/Computers/ComputerCommanders.h"

namespace Ordovan::Hosting {

using namespace Core;

namespace {

constexpr std::int64_t Watched = 1001;

MatchSetup SetupOf(std::string_view biome, std::int32_t number, MatchOptions options) {
    MatchSetup setup{.Blueprint = std::make_shared<const MapBlueprint>(MapGenerator::Generate(
                         biome, MapGenerator::SeedFromNumber(static_cast<std::uint32_t>(number)))),
                     .Roster = {{Watched, 1, ActorNamespace::Ai}, {2001, 2, ActorNamespace::Ai}},
                     .Kind = MatchKind::Normal,
                     .Options = std::move(options)};
    setup.Options.Seed = number;
    setup.Options.AiFactory = ComputerCommanders();
    return setup;
}

}  // namespace

WatchedMatch::WatchedMatch(std::string_view biome, std::int32_t number, MatchOptions options)
    : setup_(SetupOf(biome, number, std::move(options))), session_(setup_), pictures_(session_, Watched) {
    session_.Start();
    pictures_.Take();
}

void WatchedMatch::Advance(double seconds) {
    session_.Advance(seconds);
    pictures_.Take();
}

}  // namespace Ordovan::Hosting
