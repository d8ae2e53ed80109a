/*
 * Times one step of supply and one of support on a match full of damaged buildings and units. The
 * clock and the rules advance together by the same tiny moment, so the damage hardly changes and
 * later iterations find as much to do as the first.
 */
#include <benchmark/benchmark.h>

#include "Rules/Combat/CombatFixture.h"
#include "Rules/EconomyFixture.h"
#include "Rules/Support/SupplyRules.h"
#include "Rules/Support/SupportRules.h"

namespace Ordovan::Rules {
namespace {

/// So short that nobody ever gets well.
constexpr double Moment = 1e-9;

/// After a battle: 400 buildings and 1,000 units, all of them damaged, a tenth of the units
/// there to help, and 60 mines that nobody steps on.
struct Aftermath : EconomyFixture {
    Aftermath() {
        for (int plot = 0; plot < 400; ++plot) {
            // Each row of 20 has one depot, one refinery, three mines and 15 power plants.
            const Name type = plot % 20 == 0   ? "ServiceDepot"
                              : plot % 20 == 1 ? "Refinery"
                              : plot % 20 < 5  ? "Mine"
                                               : "PowerPlant";
            Damage(Grant(plot % 2 ? PlayerOwner : EnemyOwner, type, {plot % 20 * 4, plot / 20 * 4}));
        }
        const Name helpers[] = {"SupplyTruck", "Medic", "RepairVehicle"};
        for (int unit = 0; unit < 1000; ++unit) {
            // Every tenth unit helps, in turn: unit 0 is a truck, 10 a medic, 20 a repair vehicle.
            const Name type = unit % 10 == 0 ? helpers[unit / 10 % 3] : unit % 2 ? "HeavyTank" : "Minigunner";
            // Owners change every two units, not every one; otherwise all tanks would be on one
            // side and all Minigunners on the other.
            Damage(AddUnit(unit / 2 % 2 ? PlayerOwner : EnemyOwner, 400 + unit % 32 * 8, unit / 32 * 12, type));
        }
    }
    void Damage(const EntityKey& key) {
        EntityState entity = Entity(key);
        entity.HitPoints /= 2;
        Authority.TryUpdateEntity(entity);
    }
};

void SupplyStep(benchmark::State& state) {
    Aftermath match;
    SupplyRules supply(match.Economy, match.Buildings);
    for (auto _ : state) {
        match.Clock.Now += Moment;
        supply.Tick(Moment);
    }
}
BENCHMARK(SupplyStep)->Unit(benchmark::kMicrosecond);

void SupportStep(benchmark::State& state) {
    Aftermath match;
    TestCombatPolicy weapons;
    CombatRules combat(match.Authority, weapons);
    SupportRules support(match.Economy, match.Buildings, combat);
    for (auto _ : state) {
        match.Clock.Now += Moment;
        support.Tick(Moment);
    }
}
BENCHMARK(SupportStep)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Ordovan::Rules
