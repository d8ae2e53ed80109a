#include <algorithm>
#include <array>
#include <benchmark/benchmark.h>
#include <vector>

#include "Rules/Combat/CombatRules.h"
#include "Rules/MatchFixture.h"

namespace Ordovan::Rules {
namespace {

/// What the match session asks of a running match costs little.
class OpenPolicy final : public ICombatPolicy {
public:
    bool IsVisible(int, const EntityState&) override { return true; }
    CombatOperation Operation(const EntityState&) override { return {true, 1}; }
    void OnDestroyed(const EntityState&, std::int64_t) override {}
};

/// 1,000 units in two lines, each opposite an enemy within range; nobody ever dies.
struct Battle : MatchFixture {
    Battle() {
        const std::array<Name, 5> kinds{"MediumTank", "Minigunner", "Grenadier", "RocketSoldier", "Humvee"};
        for (int place = 0; place < 500; ++place) {
            const Name kind = kinds[static_cast<std::size_t>(place) % kinds.size()];
            const double x = 1 + 1.5 * place;
            Units.push_back(AddUnit(place % 2 ? PlayerOwner : AllyOwner, x, 100, kind, 1e9));
            Units.push_back(AddUnit(EnemyOwner, x, 112, kind, 1e9));
        }
    }

    std::vector<EntityKey> Units;
    OpenPolicy Weapons;
    CombatRules Combat{Authority, Weapons};
};

/// What half a second of battle costs: everybody fires what is due at its target.
void FireOneTick(benchmark::State& state) {
    Battle battle;
    std::int64_t shots = 0;
    for (auto _ : state) {
        battle.Clock.Now += 0.5;
        for (std::size_t unit = 0; unit < battle.Units.size(); ++unit) {
            const auto receipt = battle.Combat.TryFire(battle.Units[unit], battle.Units[unit ^ 1]);
            shots += receipt ? receipt->Shots : 0;
        }
    }
    state.SetItemsProcessed(shots);
}
BENCHMARK(FireOneTick)->Unit(benchmark::kMicrosecond);

/// Everybody looks for a target among 64 enemies.
void FindTargets(benchmark::State& state) {
    const Battle battle;
    std::vector<EntityKey> enemies[2];
    for (std::size_t unit = 0; unit < battle.Units.size(); ++unit) {
        enemies[unit % 2 ? 0 : 1].push_back(battle.Units[unit]);
    }
    for (auto _ : state) {
        for (std::size_t unit = 0; unit < battle.Units.size(); ++unit) {
            const std::size_t first = std::clamp<std::size_t>(unit / 2, 32, 500 - 32) - 32;
            const std::span<const EntityKey> near = std::span(enemies[unit % 2]).subspan(first, 64);
            const auto shooter = battle.Combat.TryShooter(battle.Units[unit]);
            benchmark::DoNotOptimize(battle.Combat.TryFindTarget(*shooter, near));
        }
    }
}
BENCHMARK(FindTargets)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Ordovan::Rules
