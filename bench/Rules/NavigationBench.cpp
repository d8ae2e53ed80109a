// What ways, neighbours and sight cost on the standard map of 96 x 96 cells.

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <vector>

#include "Match/Ground/DirectMovement.h"
#include "Match/TestGrid.h"
#include "Rules/Navigation/Navigation.h"
#include "Rules/Navigation/Separation.h"

namespace Ordovan::Rules {
namespace {

constexpr int WorkPerStep = 8192;
constexpr int StepsPerMovement = 6;

/// A wall through the middle with two gates, and a closed yard.
std::vector<std::string> Battlefield() {
    std::vector<std::string> rows(96, std::string(96, '.'));
    for (std::size_t z = 0; z < 96; ++z) {
        rows[z][48] = z == 20 || z == 80 ? '.' : '#';
    }
    for (std::size_t i = 4; i <= 28; ++i) {
        rows[4][i] = rows[28][i] = rows[i][4] = rows[i][28] = '#';
    }
    return rows;
}

void SegmentAcrossTheMap(benchmark::State& state) {
    const TestGrid ground(std::vector<std::string>(96, std::string(96, '.')));
    for (auto _ : state) {
        benchmark::DoNotOptimize(
            CanTraverse(ground.Grid, TestGrid::At(1, 1), TestGrid::At(94, 80), {.IsVehicle = true}));
    }
}
BENCHMARK(SegmentAcrossTheMap);

/// One path on a grid that has just changed, from the question to the answer.
void PathAroundAWall(benchmark::State& state) {
    TestGrid ground(Battlefield());
    Navigation paths(ground.Grid);
    std::int64_t slices = 0;
    // A wall comes and goes.
    const CellRectangle wall{60, 60, 1, 1};
    for (auto _ : state) {
        if (!ground.Grid.TryReserveFootprint(wall, 1)) {
            ground.Grid.TryReleaseFootprint(wall, 1);
        }
        const auto id = paths.TryRequest({TestGrid::At(10, 60), TestGrid::At(90, 50)});
        while (paths.GetStatus(*id) == NavigationStatus::Pending) {
            paths.ProcessWork(WorkPerStep);
        }
        slices = paths.TryTakeResult(*id)->LatencySlices;
    }
    state.counters["slices"] = static_cast<double>(slices);
}
BENCHMARK(PathAroundAWall)->Unit(benchmark::kMicrosecond);

/// A unit that asks for a path as soon as it is let, and again when there is none.
struct Walker {
    WorldPosition From;
    WorldPosition Goal;
    std::optional<std::int64_t> Request{};
    bool HasPath = false;

    void AskOrCollect(Navigation& paths) {
        if (HasPath) {
            return;
        }
        if (!Request) {
            Request = paths.TryRequest({From, Goal});
        } else if (const auto result = paths.TryTakeResult(*Request)) {
            HasPath = result->Status == NavigationStatus::Complete;
            Request.reset();
        }
    }
};

/// Walled-in units ask for ways out again and again, and 50 free ones behind them in the queue for a way through the
/// wall, each to another place. Shows after how many steps the last free one has its path, and the costliest step.
void TrappedAndFreeUnits(benchmark::State& state) {
    const int trapped = static_cast<int>(state.range(0));
    double slowestStep = 0;
    int steps = 0;
    for (auto _ : state) {
        const TestGrid ground(Battlefield());
        Navigation paths(ground.Grid);
        std::vector<Walker> units;
        for (int i = 0; i < trapped; ++i) {
            units.push_back({TestGrid::At(5 + i % 23, 5 + i / 23), TestGrid::At(30 + i % 60, 94 - i / 60)});
        }
        for (int i = 0; i < 50; ++i) {
            units.push_back({TestGrid::At(35 + i % 10, 35 + i / 10), TestGrid::At(60 + i % 10, 40 + i / 10)});
        }
        const auto hasPath = [](const Walker& unit) { return unit.HasPath; };
        for (steps = 0; !std::all_of(units.end() - 50, units.end(), hasPath); ++steps) {
            if (steps % StepsPerMovement == 0) {
                for (Walker& unit : units) {
                    unit.AskOrCollect(paths);
                }
            }
            const auto start = std::chrono::steady_clock::now();
            paths.ProcessWork(WorkPerStep);
            const std::chrono::duration<double, std::micro> spent = std::chrono::steady_clock::now() - start;
            slowestStep = std::max(slowestStep, spent.count());
        }
    }
    state.counters["steps"] = steps;
    state.counters["slowest_step_us"] = slowestStep;
}
BENCHMARK(TrappedAndFreeUnits)->Arg(0)->Arg(500)->Unit(benchmark::kMillisecond);

/// What keeping 1,000 units apart costs in one movement tick.
void SeparationOfAnArmy(benchmark::State& state) {
    constexpr Uid match{1, 2};
    std::vector<SpatialBody> army;
    for (int i = 0; i < 1000; ++i) {
        army.push_back({{match, EntityKind::Unit, i + 1}, {200.0 + i % 40 * 5, 0, 200.0 + i / 40 * 5}});
    }
    SpatialIndex index(16);
    for (auto _ : state) {
        index.Clear();
        for (const SpatialBody& body : army) {
            index.Update(body);
        }
        for (const SpatialBody& body : army) {
            benchmark::DoNotOptimize(Separation::Calculate(body, index.Query(body.Position, 7.5), 7.5, 1));
        }
    }
}
BENCHMARK(SeparationOfAnArmy)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Ordovan::Rules
