// What one step of a match costs, with a player's picture of it, while two armies fight and all losses are replaced. On
// a quiet machine, 99 % of the steps with 4,000 units are to take less than 6 ms and none more than 12; with 1,000
// units none more than 3.

#include <algorithm>
#include <array>
#include <benchmark/benchmark.h>
#include <ctime>
#include <vector>

#include "Hosting/MatchSession.h"
#include "Hosting/Players/PlayerPictures.h"
#include "Rules/Maps/MapGenerator.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

// This and the next constant give the same rate. Change them together, or the warm-up and the
// replacing of losses no longer go by whole seconds of the match.
constexpr double StepSeconds = 1.0 / 30;
constexpr int StepsPerSecond = 30;
// Recruits take these in turn. Minigunner stands here twice, so two recruits of five are of that
// type.
constexpr std::array<std::string_view, 5> Troops{"Minigunner", "RocketSoldier", "MediumTank", "Minigunner",
                                                 "HeavyTank"};

MatchSetup TwoSides() {
    MatchSetup setup;
    setup.Blueprint = std::make_shared<const MapBlueprint>(MapGenerator::Generate("temperate", 12));
    setup.Roster = {{1, 1, ActorNamespace::Human}, {2, 2, ActorNamespace::Human}};
    setup.HumanOwner = 1;
    setup.Options.Seed = 12;
    setup.Options.Ids = SeededIds(12);
    return setup;
}

/// Both armies march at each other over the whole map. Who falls comes back on their own side; buildings don't fall.
class Armies {
public:
    explicit Armies(int size) : size_(size) {
        match_.Start();
        for (const std::int64_t side : {1, 2}) {
            commanders_.push_back(match_.Rules().Authority.IssueActor(side, ActorNamespace::Human));
        }
        Replenish();
        // Ten seconds, or 300 steps, are played before the benchmark begins. Their times land in
        // Milliseconds too, which is why Battle() clears it before its loop.
        for (int step = 0; step < 10 * StepsPerSecond; ++step) {
            Advance();
        }
    }

    // Once a second the losses are replaced before the clock is read, so Milliseconds has only the
    // step and the picture in it. The benchmark's own time includes the replacing.
    void Advance() {
        if (steps_ % StepsPerSecond == 0) {
            Replenish();
        }
        // Time of this thread, so that other programs of a busy machine don't count.
        const double start = Now();
        match_.Advance(StepSeconds);
        pictures_.Take();
        Milliseconds.push_back(1000 * (Now() - start));
        ++steps_;
    }

    bool IsRunning() const { return match_.Rules().State().IsRunning(); }

    std::vector<double> Milliseconds;

private:
    static double Now() {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
    }

    // Counts the units of each side in a snapshot, restores the buildings, then adds units until
    // each side has half of size_ again: with a size of 4,000 and 1,950 left, 50 recruits. The
    // owner less one is the index into the counts, so units may only belong to owner 1 or 2, or to
    // 0, which is left out.
    void Replenish() {
        MatchRules& rules = match_.Rules();
        std::array<int, 2> counts{};
        const auto entities = rules.State().SnapshotEntities();
        for (const EntityState& entity : *entities) {
            if (entity.Key.Kind == EntityKind::Unit && entity.Owner != 0) {
                ++counts[static_cast<std::size_t>(entity.Owner - 1)];
            } else if (entity.Key.Kind == EntityKind::Building) {
                EntityState whole = entity;
                whole.HitPoints = whole.MaxHitPoints;
                rules.Authority.TryUpdateEntity(whole);
            }
        }
        for (std::size_t side = 0; side < counts.size(); ++side) {
            std::vector<std::int64_t> recruits;
            for (int count = counts[side]; count < size_ / 2; ++count) {
                // The count runs on across sides and calls, so the mix keeps to Troops even if
                // only a few fall at a time.
                const Name type = Troops[static_cast<std::size_t>(added_++) % Troops.size()];
                const double hitPoints = UnitDefinitions::Get(type).Hp;
                const auto unit = rules.Authority.TryAddEntity(
                    EntityKind::Unit, type, static_cast<std::int64_t>(side) + 1, PlaceOf(side), hitPoints, hitPoints);
                recruits.push_back(unit->Id);
                // No order names more than MaxSelection units, so a large wave marches in several
                // groups, each with a destination of its own.
                if (recruits.size() == CoreLimits::MaxSelection) {
                    Send(side, std::move(recruits));
                    recruits.clear();
                }
            }
            if (!recruits.empty()) {
                Send(side, std::move(recruits));
            }
        }
    }

    // Sends units of one side to a random place on the other's half. Both commanders share the
    // sequence, so each order has a higher number than the one before, whoever gives it.
    void Send(std::size_t side, std::vector<std::int64_t> units) {
        const MatchState& state = match_.Rules().State();
        match_.Rules().Router.Submit(commanders_[side],
                                     {state.MatchUid(), state.Epoch(), ++sequence_, CommandKind::AttackMove,
                                      Payload::UnitsAt{std::move(units), PlaceOf(1 - side)}});
    }

    /// On the half of the map that belongs to the side.
    WorldPosition PlaceOf(std::size_t side) {
        const OccupancyGrid& grid = match_.Rules().Grid;
        while (true) {
            const int half = grid.GridWidth() / 2;
            // On a grid 100 wide, side 0 draws x from 0 to 49 and side 1 from 50 to 99. Cells that
            // aren't walkable are drawn again, so each half needs at least one that is, or the
            // loop never ends.
            const int x = random_.Inclusive(0, half - 1) + (side == 0 ? 0 : half);
            const int z = random_.Inclusive(0, grid.GridHeight() - 1);
            if (grid.IsWalkable({x, z})) {
                return grid.CellToWorld({x, z}).value();
            }
        }
    }

    // The order matters: the match is built from the setup, and the pictures from the match.
    MatchSetup setup_ = TwoSides();
    MatchSession match_{setup_};
    PlayerPictures pictures_{match_, 1};
    int size_;
    int steps_ = 0;
    int added_ = 0;
    std::int64_t sequence_ = 0;
    RandomStream random_{12};
    std::vector<ActorHandle> commanders_;
};

void Battle(benchmark::State& state) {
    Armies armies(static_cast<int>(state.range(0)));
    armies.Milliseconds.clear();
    for (auto _ : state) {
        armies.Advance();
    }
    std::vector<double>& steps = armies.Milliseconds;
    std::ranges::sort(steps);
    // Of 900 sorted steps, this takes index 450 and the next line index 891, which leaves eight
    // above it.
    state.counters["median_ms"] = steps[steps.size() / 2];
    state.counters["99%_ms"] = steps[steps.size() * 99 / 100];
    state.counters["worst_ms"] = steps.back();
    state.counters["faults"] = static_cast<double>(Faults::Total());
    // Steps after the end of the match would have no battle in them, so the figures wouldn't
    // count.
    if (!armies.IsRunning()) {
        state.SkipWithError("the match has ended");
    }
}
BENCHMARK(Battle)
    ->Arg(250)
    ->Arg(1000)
    ->Arg(2000)
    ->Arg(4000)
    ->Iterations(30 * StepsPerSecond)
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Ordovan::Hosting
