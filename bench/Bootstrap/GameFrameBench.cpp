// The game's own work for a frame, drawing apart: the match moves on and the scene follows it. A hundred units a side
// fight, and thirty are selected. The goal is 4 ms in the median.

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <vector>

#include "Bootstrap/WindowlessGame.h"

namespace Ordovan::Bootstrap {
namespace {

constexpr const char* Army[] = {"Minigunner", "MediumTank", "RocketSoldier", "HeavyTank", "Humvee"};

/// Two armies face each other across the middle of the map.
void Gather(WindowlessGame& game) {
    Core::SandboxTools& sandbox = *game.Fight().Match().Sandbox();
    for (int group = 0; group < 20; ++group) {
        const double x = 300 + group * 8.0;
        sandbox.TrySpawn(Army[group % 5], Core::SandboxSpawnSide::Own, 5, {x, 0, 330});
        sandbox.TrySpawn(Army[group % 5], Core::SandboxSpawnSide::Target, 5, {x, 0, 420});
    }
    game.Run(1);
    game.Fight().Scene.Camera.SetTarget({380, 0, 375});
    game.SelectAll();
}

void SendAll(WindowlessGame& game, const Core::WorldPosition& goal) {
    std::vector<std::int64_t> ids;
    for (const Input::VisibleEntity& unit : game.Fight().Scene.Entities.GetVisibleEntities()) {
        if (unit.Key.Kind == Core::EntityKind::Unit && unit.Team == 1) {
            ids.push_back(unit.Key.Id);
        }
    }
    for (std::size_t first = 0; first < ids.size(); first += Core::CoreLimits::MaxSelection) {
        const auto last = std::min(ids.size(), first + Core::CoreLimits::MaxSelection);
        game.Fight().Match().Submit(Core::CommandKind::AttackMove,
                                    Core::Payload::UnitsAt{{ids.begin() + static_cast<std::ptrdiff_t>(first),
                                                            ids.begin() + static_cast<std::ptrdiff_t>(last)},
                                                           goal});
    }
}

void AFrameOfTheGame(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    WindowlessGame game(Core::MatchKind::Sandbox);
    Gather(game);
    std::vector<double> frames;
    for (auto _ : state) {
        if (frames.size() % 600 == 0) {
            state.PauseTiming();
            SendAll(game, {380, 0, frames.size() % 1200 == 0 ? 430.0 : 330.0});
            state.ResumeTiming();
        }
        const auto start = Clock::now();
        game.Frame();
        frames.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
    }
    std::ranges::sort(frames);
    state.counters["median ms"] = frames[frames.size() / 2];
    state.counters["99% ms"] = frames[frames.size() * 99 / 100];
    state.counters["worst ms"] = frames.back();
    state.counters["units"] = static_cast<double>(game.Fight().Scene.Entities.RenderedCount());
}
BENCHMARK(AFrameOfTheGame)->Unit(benchmark::kMillisecond)->Iterations(1800);

}  // namespace
}  // namespace Ordovan::Bootstrap
