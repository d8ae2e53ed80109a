/*
 * Times the recurring steps of construction and economy, and single questions about placement,
 * against a crowded town. Each benchmark builds its own Town before the timed loop, so the setup
 * does not count in the figures. The steps work on one town throughout, each iteration going on
 * from where the last one left it, and the options are what keep its load nearly constant.
 */
#include <benchmark/benchmark.h>

#include "Rules/Construction/McvRules.h"
#include "Rules/EconomyFixture.h"

namespace Ordovan::Rules {
namespace {

/// A crowded map: 400 buildings, half of them unfinished for good, 1,000 units and 900 cells of crystal.
struct Town : EconomyFixture {
    Town() : EconomyFixture(Options()) {
        Economy.AddCredits(PlayerOwner, 1e9);
        // Lays the plots out 20 to a row and 4 cells apart: plot 21 starts at cell (4, 4).
        const auto cellOf = [](int plot) { return CellCoordinate{plot % 20 * 4, plot / 20 * 4}; };
        for (int plot = 0; plot < 400; plot += 2) {
            Grant(plot % 4 ? PlayerOwner : EnemyOwner, "PowerPlant", cellOf(plot));
        }
        // The odd plots go through the command path instead of Grant. With a construction speed of
        // 0 they stay sites, so ConstructionTick meets the same 200 of them in every iteration.
        for (int plot = 1; plot < 400; plot += 2) {
            Order(cellOf(plot));
        }
        for (int unit = 0; unit < 1000; ++unit) {
            AddUnit(unit % 2 ? PlayerOwner : EnemyOwner, 640 + unit % 32 * 4, unit / 32 * 20);
        }
    }

    // Static because the base class is built from the result before any member of Town exists.
    static EconomyFixtureOptions Options() {
        EconomyFixtureOptions options{
            .Buildings = {.ConstructionSpeedMultiplier = 0, .Privileges = {.UnlockAllTech = true}},
            .Economy = {
                .StartingMaxStorage = 1e9, .AiDifficulty = "hard", .ResourceConfig = {.CrystalRegenRate = 1e-6}}};
        // Fills columns 81 to 95 and rows 0 to 59, to the right of the last plots, which start in
        // column 76.
        for (int cell = 0; cell < 900; ++cell) {
            options.Ground.ResourceFields.push_back({81 + cell % 15, cell / 15, 150, 300});
        }
        return options;
    }
    void Order(CellCoordinate cell) {
        const std::vector<EntityKey> selection;
        const CommandRequest request =
            Request(CommandKind::PlaceBuilding, Payload::Placement{"PowerPlant", cell.X, cell.Z});
        Buildings.Commit({Authority.State(), Player, request, selection});
    }
};

void ConstructionStep(benchmark::State& state) {
    Town town;
    for (auto _ : state) {
        town.Buildings.ConstructionTick(0.1);
    }
}
BENCHMARK(ConstructionStep)->Unit(benchmark::kMicrosecond);

void EconomyStep(benchmark::State& state) {
    Town town;
    for (auto _ : state) {
        town.Earn(1);
    }
}
BENCHMARK(EconomyStep)->Unit(benchmark::kMicrosecond);

void BuildingSnapshots(benchmark::State& state) {
    const Town town;
    for (auto _ : state) {
        benchmark::DoNotOptimize(town.Buildings.SnapshotBuildings());
    }
}
BENCHMARK(BuildingSnapshots)->Unit(benchmark::kMicrosecond);

/// What the player's cursor asks in every frame, and a computer commander many times a second.
void PlacementCheck(benchmark::State& state) {
    const Town town;
    for (auto _ : state) {
        benchmark::DoNotOptimize(town.Buildings.CheckPlacement(Town::PlayerOwner, "Wall", {3, 3}));
    }
}
BENCHMARK(PlacementCheck)->Unit(benchmark::kMicrosecond);

/// The site lies in the middle of a thousand units.
void PlacementCheckInACrowd(benchmark::State& state) {
    const Town town;
    for (auto _ : state) {
        benchmark::DoNotOptimize(town.Buildings.CanPlaceStartingAt(Town::PlayerOwner, "Refinery", {88, 64}));
    }
}
BENCHMARK(PlacementCheckInACrowd)->Unit(benchmark::kMicrosecond);

// Cell (88, 80) lies to the right of the last plots and past the crystal, which ends in row 59.
void McvSiteCheck(benchmark::State& state) {
    Town town;
    const McvRules rules(town.Buildings);
    for (auto _ : state) {
        benchmark::DoNotOptimize(rules.CheckSite(Town::PlayerOwner, TestGrid::At(88, 80)));
    }
}
BENCHMARK(McvSiteCheck)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Ordovan::Rules
