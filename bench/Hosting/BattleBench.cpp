// What an advance costs while a thousand units of four sides are on one map. The goal is 2 ms in the median and 8 ms at
// worst.

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <vector>

#include "Core/Economy/FactionCatalog.h"
#include "Core/Map/MapGenerator.h"
#include "Hosting/MatchSession.h"

namespace Ordovan::Hosting {
namespace {

constexpr int UnitCount = 1000;

/// A generated map where two more teams start beside the first two.
std::shared_ptr<const MapBlueprint> MapForFour() {
    const MapBlueprint map = MapGenerator::Generate("temperate", 12);
    MapBlueprintParts parts{.MapName = map.MapName(),
                            .Biome = map.Biome(),
                            .ContentRevision = map.ContentRevision(),
                            .RulesRevision = map.RulesRevision(),
                            .MapWidth = map.MapWidth(),
                            .MapHeight = map.MapHeight(),
                            .GridSize = map.GridSize(),
                            .AirCruiseHeight = map.AirCruiseHeight(),
                            .BaseSites = map.BaseSites(),
                            .Obstacles = map.Obstacles(),
                            .ResourceFields = map.ResourceFields(),
                            .Provenance = map.Provenance()};
    for (int site = 0; site < 2; ++site) {
        parts.BaseSites.push_back(parts.BaseSites[static_cast<std::size_t>(site)]);
        parts.BaseSites.back().TeamId = site + 3;
    }
    return std::make_shared<const MapBlueprint>(std::move(parts));
}

MatchSetup FourSides() {
    MatchSetup setup;
    setup.Blueprint = MapForFour();
    for (int side = 1; side <= 4; ++side) {
        setup.Roster.emplace_back(side, side, ActorNamespace::Human);
    }
    setup.HumanOwner = 1;
    setup.Options.Seed = 12;
    setup.Options.Ids = SeededIds(12);
    return setup;
}

/// Tanks and riflemen of all sides, mixed over the whole map.
void AddUnits(MatchRules& rules) {
    RandomStream random(12);
    for (int added = 0; added < UnitCount;) {
        const int x = static_cast<int>(random.Next() % 96);
        const int z = static_cast<int>(random.Next() % 96);
        if (!rules.Grid.IsWalkable(x, z)) {
            continue;
        }
        const std::int64_t owner = added % 4 + 1;
        const UnitDefinition& unit =
            *FactionCatalog::TryUnitFor(rules.State(), owner, added % 3 == 0 ? "HeavyTank" : "Minigunner");
        rules.Authority.TryAddEntity(EntityKind::Unit, unit.Id, owner, *rules.Grid.CellToWorld(x, z), unit.Hp, unit.Hp);
        ++added;
    }
}

void Battle(benchmark::State& state) {
    const MatchSetup setup = FourSides();
    MatchSession match(setup);
    match.Start();
    AddUnits(match.Rules());

    using Clock = std::chrono::steady_clock;
    std::vector<double> milliseconds;
    for (auto _ : state) {
        const auto start = Clock::now();
        match.Advance(1.0 / 60);
        milliseconds.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
    }
    std::ranges::sort(milliseconds);
    state.counters["median_ms"] = milliseconds[milliseconds.size() / 2];
    state.counters["worst_ms"] = milliseconds.back();
    state.counters["entities"] = static_cast<double>(match.Rules().State().EntityCount());
    state.counters["faults"] = static_cast<double>(match.FaultCount());
}
BENCHMARK(Battle)->Iterations(60 * 60)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Ordovan::Hosting
