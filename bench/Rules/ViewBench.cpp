// A team's picture of a large battle: everything in sight, a tenth of it changed since the last picture.

#include <benchmark/benchmark.h>

#include "Rules/View/ViewFixture.h"

namespace Ordovan::Rules {
namespace {

class Battle : public ViewFixture {
public:
    explicit Battle(std::int64_t entities) {
        // Both coordinates run from 100 to 699 and repeat together after 600 entities, so 1,500 of
        // them share 600 places.
        for (std::int64_t i = 0; i < entities; ++i) {
            const double x = 100 + static_cast<double>(i * 37 % 600);
            const double z = 100 + static_cast<double>(i * 101 % 600);
            units_.push_back(i % 8 == 0 ? AddBuilding(PlayerOwner, x, z)
                                        : AddUnit(i % 2 ? PlayerOwner : EnemyOwner, x, z));
        }
        // Every other unit has a target, as in the middle of a fight.
        Sources.TargetOf = [this](const EntityKey& key) {
            return key.Id % 2 == 0 ? std::optional(Scout) : std::nullopt;
        };
        Sources.RankOf = [](const EntityKey& key) { return static_cast<int>(key.Id % 3); };
        // Sight has to be up to date before the first Look, which in turn gives the timed ones an
        // earlier picture to start from.
        Vision.Update();
        Look();
    }

    // A share of 0 changes nothing, and the test for it also keeps the loop from standing still.
    // With 1,500 entities, a share of 10 changes 150.
    void ChangeOneIn(std::size_t share) {
        for (std::size_t i = 0; share != 0 && i < units_.size(); i += share) {
            EntityState entity = Entity(units_[i]);
            // Stays from 20 to below 100 and always differs from the old value: 41 becomes 62,
            // then 83, then 24.
            entity.HitPoints = 20 + std::fmod(entity.HitPoints + 1, 80);
            Authority.TryUpdateEntity(entity);
        }
    }
    // Hands in the previous picture and keeps the new one for the next call.
    void Look() { picture_ = ProjectView(Authority.State(), Vision, 1, 0, Sources, picture_); }

private:
    std::vector<EntityKey> units_;
    Picture picture_;
};

void TeamPicture(benchmark::State& state) {
    Battle battle(state.range(0));
    for (auto _ : state) {
        state.PauseTiming();
        battle.ChangeOneIn(static_cast<std::size_t>(state.range(1)));
        state.ResumeTiming();
        battle.Look();
    }
}
BENCHMARK(TeamPicture)
    ->ArgNames({"entities", "changed one in"})
    ->Args({1500, 0})
    ->Args({1500, 10})
    ->Args({1500, 1})
    ->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Ordovan::Rules
