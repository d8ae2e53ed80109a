#include <benchmark/benchmark.h>

#include "Base/RandomStream.h"
#include "Rules/MatchFixture.h"

namespace Ordovan::Rules {
namespace {

/// 4,000 entities in the middle of a battle: a tenth are buildings, and as many units as live have died before.
struct Battle : MatchFixture {
    Battle() {
        RandomStream random(1);
        for (int building = 0; building < 400; ++building) {
            AddBuilding(PlayerOwner, 8, 8);
        }
        for (int unit = 0; unit < 7200; ++unit) {
            Units.push_back(AddUnit(unit % 2 ? PlayerOwner : EnemyOwner, unit % 768, 8));
        }
        for (int deaths = 0; deaths < 3600; ++deaths) {
            const int victim = random.Inclusive(0, static_cast<int>(Units.size()) - 1);
            Authority.RemoveEntity(Units[static_cast<std::size_t>(victim)]);
            Units.erase(Units.begin() + victim);
        }
    }
    void MoveAll() {
        for (const EntityKey& key : Units) {
            EntityState unit = *Authority.State().TryGetEntity(key);
            unit.Position.Z = unit.Position.Z < 700 ? unit.Position.Z + 1 : 0;
            Authority.TryUpdateEntity(unit);
        }
    }

    std::vector<EntityKey> Units;
};

void SnapshotUnchanged(benchmark::State& state) {
    const Battle battle;
    for (auto _ : state) {
        benchmark::DoNotOptimize(battle.Authority.State().SnapshotEntities());
    }
}
BENCHMARK(SnapshotUnchanged);

void FindEntity(benchmark::State& state) {
    const Battle battle;
    std::size_t next = 0;
    for (auto _ : state) {
        next = (next + 1009) % battle.Units.size();
        benchmark::DoNotOptimize(battle.Authority.State().TryGetEntity(battle.Units[next]));
    }
}
BENCHMARK(FindEntity);

/// One movement tick: every unit is read, moved and written back.
void MoveEveryUnit(benchmark::State& state) {
    Battle battle;
    for (auto _ : state) {
        battle.MoveAll();
    }
    state.SetItemsProcessed(state.iterations() * static_cast<std::int64_t>(battle.Units.size()));
}
BENCHMARK(MoveEveryUnit)->Unit(benchmark::kMicrosecond);

/// The same while the view holds the list of the last tick: one copy of everything.
void MoveEveryUnitUnderASnapshot(benchmark::State& state) {
    Battle battle;
    for (auto _ : state) {
        const auto held = battle.Authority.State().SnapshotEntities();
        battle.MoveAll();
    }
}
BENCHMARK(MoveEveryUnitUnderASnapshot)->Unit(benchmark::kMicrosecond);

void CopyForOneChange(benchmark::State& state) {
    Battle battle;
    double x = 0;
    for (auto _ : state) {
        const auto held = battle.Authority.State().SnapshotEntities();
        EntityState unit = held->front();
        unit.Position.X = x = x < 700 ? x + 1 : 0;
        battle.Authority.TryUpdateEntity(unit);
    }
}
BENCHMARK(CopyForOneChange)->Unit(benchmark::kMicrosecond);

/// The oldest unit dies, which moves all others up, and a new one comes in before the buildings.
void ReplaceOneUnit(benchmark::State& state) {
    Battle battle;
    for (auto _ : state) {
        const EntityKey oldest = battle.Authority.State().SnapshotEntities()->front().Key;
        battle.Authority.RemoveEntity(oldest);
        battle.AddUnit(Battle::PlayerOwner, 8, 8);
    }
}
BENCHMARK(ReplaceOneUnit)->Unit(benchmark::kMicrosecond)->Iterations(20000);

}  // namespace
}  // namespace Ordovan::Rules
