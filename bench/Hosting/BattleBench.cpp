// What an advance costs while a thousand units of four sides are on one map. The goal is 2 ms in the median and 8 ms at
// worst.

#include <algorithm>
#include <benchmark/benchmark.h>
#include <ctime>
#include <vector>

#include "Core/Map/MapGenerator.h"
#include "Hosting/Players/PlayerPictures.h"

namespace Ordovan::Hosting {

using namespace Core;
namespace {

constexpr int UnitCount = 1000;

/// A generated map where two more teams start beside the first two.
std::shared_ptr<const MapBlueprint> MapForFour() {
    MapBlueprintParts parts = MapGenerator::Generate("temperate", 12).Parts();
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

/// Four armies of tanks and riflemen that no weapon can kill; for those who are crushed, others come. Every ten seconds
/// each group is sent to fight somewhere else.
struct EndlessWar {
    EndlessWar() {
        Match.Start();
        MatchRules& rules = Match.Rules();
        for (std::int64_t side = 1; side <= 4; ++side) {
            commanders_.push_back(rules.Authority.IssueActor(side, ActorNamespace::Human));
        }
        for (int added = 0; added < UnitCount; ++added) {
            Add(added % 3 == 0 ? "HeavyTank" : "Minigunner", added % 4 + 1);
        }
    }

    void Add(Name type, std::int64_t side) {
        Match.Rules().Authority.TryAddEntity(EntityKind::Unit, type, side, AnyPlace(), 1e9, 1e9);
    }
    void Replenish() {
        const auto entities = Match.Rules().State().SnapshotEntities();
        const auto alive = std::ranges::count(*entities, 1e9, &EntityState::MaxHitPoints);
        for (std::int64_t added = alive; added < UnitCount; ++added) {
            Add("Minigunner", added % 4 + 1);
        }
    }

    void SendAll(double reach) {
        Replenish();
        const MatchState& state = Match.Rules().State();
        std::vector<std::vector<std::int64_t>> armies(4);
        const auto entities = state.SnapshotEntities();
        for (const EntityState& entity : *entities) {
            if (entity.Key.Kind == EntityKind::Unit && entity.MaxHitPoints == 1e9) {
                armies[static_cast<std::size_t>(entity.Owner - 1)].push_back(entity.Key.Id);
            }
        }
        for (std::size_t side = 0; side < armies.size(); ++side) {
            const std::vector<std::int64_t>& army = armies[side];
            for (std::size_t first = 0; first < army.size(); first += CoreLimits::MaxSelection) {
                const std::size_t last = std::min(army.size(), first + CoreLimits::MaxSelection);
                const WorldPosition place = AnyPlace();
                const double middle = state.MapWidth() / 2;
                const WorldPosition goal{middle + (place.X - middle) * reach, 0, middle + (place.Z - middle) * reach};
                Match.Rules().Router.Submit(commanders_[side],
                                            {state.MatchUid(), state.Epoch(), ++sequence_,
                                             first % 60 == 0 ? CommandKind::Move : CommandKind::AttackMove,
                                             Payload::UnitsAt{{army.begin() + static_cast<std::ptrdiff_t>(first),
                                                               army.begin() + static_cast<std::ptrdiff_t>(last)},
                                                              goal}});
            }
        }
    }

    WorldPosition AnyPlace() {
        const OccupancyGrid& grid = Match.Rules().Grid;
        while (true) {
            const int x = random_.Inclusive(0, grid.GridWidth() - 1);
            const int z = random_.Inclusive(0, grid.GridHeight() - 1);
            if (grid.IsWalkable(x, z)) {
                return grid.CellToWorld(x, z).value();
            }
        }
    }

    MatchSetup Setup = FourSides();
    MatchSession Match{Setup};

private:
    RandomStream random_{12};
    std::vector<ActorHandle> commanders_;
    std::int64_t sequence_ = 0;
};

/// The argument is how much of the map's width the armies fight over, in percent.
void Battle(benchmark::State& state) {
    EndlessWar war;
    std::vector<double> milliseconds;
    for (auto _ : state) {
        if (milliseconds.size() % 600 == 0) {
            war.SendAll(static_cast<double>(state.range(0)) / 100);
        }
        // Time of the processor, so that other programs of a busy machine don't count.
        const std::clock_t start = std::clock();
        war.Match.Advance(1.0 / 60);
        milliseconds.push_back(1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
    }
    std::ranges::sort(milliseconds);
    state.counters["median_ms"] = milliseconds[milliseconds.size() / 2];
    state.counters["99%_ms"] = milliseconds[milliseconds.size() * 99 / 100];
    state.counters["worst_ms"] = milliseconds.back();
    state.counters["faults"] = static_cast<double>(Faults::Total());
}
BENCHMARK(Battle)->Arg(100)->Arg(30)->Iterations(60 * 60)->Unit(benchmark::kMillisecond);

/// What one player's picture of that battle costs, each frame.
void Picture(benchmark::State& state) {
    EndlessWar war;
    war.SendAll(0.3);
    PlayerPictures pictures(war.Match, war.Setup.HumanOwner);
    for (auto _ : state) {
        state.PauseTiming();
        war.Replenish();
        war.Match.Advance(1.0 / 60);
        state.ResumeTiming();
        pictures.Take();
    }
    state.counters["entities"] = static_cast<double>(pictures.Last()->View->Entities->size());
}
BENCHMARK(Picture)->Iterations(60 * 60)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Ordovan::Hosting
