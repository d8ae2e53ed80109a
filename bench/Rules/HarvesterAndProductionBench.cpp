// What a step of harvesters and of production costs late in a large match: 400 buildings, 1,000 units, and 1,000 cells
// of crystal.

#include <benchmark/benchmark.h>

#include "Rules/EconomyFixture.h"
#include "Rules/Harvesting/HarvesterRules.h"
#include "Rules/Production/ProductionRules.h"

namespace Ordovan::Rules {
namespace {

/// Carries every harvester to its goal at once, so that they search, harvest and unload as often as they can.
class SwiftMotion final : public IHarvesterMotion {
public:
    explicit SwiftMotion(MatchAuthority& authority) : authority_(authority) {}

    // RequestMove has already finished when it returns, so there is never a move under way to
    // report.
    bool HasMoveTarget(const EntityKey&) const override { return false; }
    // Changes a copy of the unit and writes it back through the authority, which is what makes the
    // new position visible to the rules. The unit must still exist, since value() throws on an
    // empty result.
    void RequestMove(const EntityKey& unit, const WorldPosition& target) override {
        EntityState moved = authority_.State().TryGetEntity(unit).value();
        moved.Position = target;
        authority_.TryUpdateEntity(moved);
    }
    void Stop(const EntityKey&) override {}
    double StuckSeconds(const EntityKey&) const override { return 0; }
    // An empty result is neither yes nor no: this motion does not know about ways.
    std::optional<bool> IsReachable(const WorldPosition&, const WorldPosition&) const override { return {}; }

private:
    MatchAuthority& authority_;
};

// Keeps the keys of finished units so that a benchmark can remove them again before its next step.
class SpawnedUnits final : public IProductionSpawnSink {
public:
    void OnUnitSpawned(const EntityKey& unit, const EntityKey&, const WorldPosition&) override {
        Units.push_back(unit);
    }

    std::vector<EntityKey> Units;
};

struct LargeMatch : EconomyFixture {
    explicit LargeMatch(int harvesters) : EconomyFixture(Options()) {
        for (int plot = 0; plot < 400; ++plot) {
            // The last plot of each row is a refinery, in column 76 and so nearest to the crystal.
            // That makes 20 refineries and 380 barracks.
            const bool isRefinery = plot % 20 == 19;
            const EntityKey key =
                Grant(PlayerOwner, isRefinery ? "Refinery" : "Barracks", {plot % 20 * 4, plot / 20 * 4});
            if (!isRefinery) {
                Barracks.push_back(key);
            }
        }
        for (int unit = 0; unit < 1000; ++unit) {
            AddUnit(PlayerOwner, 648 + unit % 25 * 4, unit / 25 * 16, unit < harvesters ? "Harvester" : "Minigunner");
        }
    }
    static EconomyFixtureOptions Options() {
        EconomyFixtureOptions options{.Economy = {.StartingCredits = 1e9, .StartingMaxStorage = 1e9}};
        // Columns 81 to 95, rows 0 to 93. The amounts are large so that harvesting does not use
        // the fields up during a run.
        for (int cell = 0; cell < 1400; ++cell) {
            options.Ground.ResourceFields.push_back({81 + cell % 15, cell / 15, 1e6, 1e6});
        }
        return options;
    }
    // The index counts barracks, not plots: as refineries are left out, index 19 is the building
    // on plot 20.
    void Train(std::size_t building) {
        const std::vector<EntityKey> selection;
        const CommandRequest request =
            Request(CommandKind::ProduceUnit, Payload::Production{Barracks[building], "Minigunner"});
        Production.Commit({Authority.State(), Player, request, selection});
    }

    std::vector<EntityKey> Barracks;
    // Must stand before Harvesters, which takes a reference to it; members are built in the order
    // of their declaration. The same holds for Spawned and Production.
    SwiftMotion Motion{Authority};
    HarvesterRules Harvesters{Economy, Buildings, Motion};
    SpawnedUnits Spawned;
    ProductionRules Production{Economy, Buildings, Transports, Spawned};
};

void HarvesterStep(benchmark::State& state) {
    LargeMatch match(static_cast<int>(state.range(0)));
    for (auto _ : state) {
        match.Harvesters.Tick(0.5);
    }
}
BENCHMARK(HarvesterStep)->Arg(20)->Arg(100)->Unit(benchmark::kMicrosecond);

/// All start at once: every one looks for crystal in the same step.
void HarvestersLookForCrystal(benchmark::State& state) {
    LargeMatch match(static_cast<int>(state.range(0)));
    for (auto _ : state) {
        state.PauseTiming();
        // New rules in each iteration carry over nothing they had noted about a harvester, while
        // the positions reached before stay in the match. Their construction is not timed, but
        // their destruction at the end of the iteration is.
        HarvesterRules harvesters(match.Economy, match.Buildings, match.Motion);
        state.ResumeTiming();
        harvesters.Tick(0.5);
    }
}
BENCHMARK(HarvestersLookForCrystal)->Arg(20)->Arg(100)->Unit(benchmark::kMicrosecond);

// Every barracks gets one order up front, and the steps are so short that none is finished, so
// each iteration advances the same 380 orders.
void ProductionStep(benchmark::State& state) {
    LargeMatch match(0);
    for (std::size_t building = 0; building < match.Barracks.size(); ++building) {
        match.Train(building);
    }
    for (auto _ : state) {
        match.Production.Tick(1e-9);
    }
}
BENCHMARK(ProductionStep)->Unit(benchmark::kMicrosecond);

/// So many units are finished in one step.
void ProductionStepWithSpawns(benchmark::State& state) {
    LargeMatch match(0);
    for (auto _ : state) {
        state.PauseTiming();
        // The exchange empties the list while handing it over, so each unit is removed just once
        // and the match is back at 1,000 units before the next step.
        for (const EntityKey& unit : std::exchange(match.Spawned.Units, {})) {
            match.Authority.RemoveEntity(unit);
        }
        for (std::int64_t building = 0; building < state.range(0); ++building) {
            match.Train(static_cast<std::size_t>(building));
        }
        state.ResumeTiming();
        match.Production.Tick(1000);
    }
}
// The count is fixed because the library would otherwise choose it by measured time, which leaves
// out the paused preparation.
BENCHMARK(ProductionStepWithSpawns)->Arg(10)->Arg(50)->Unit(benchmark::kMicrosecond)->Iterations(2000);

}  // namespace
}  // namespace Ordovan::Rules
