// The game's own work for a frame, drawing apart: the match moves on and the scene follows it. A hundred units a side
// fight, and thirty are selected. The goal is 4 ms in the median.

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <vector>

#include "Bootstrap/TwoArmies.h"

namespace Ordovan::Bootstrap {
namespace {

void AFrameOfTheGame(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    WindowlessGame game(Match::MatchKind::Sandbox);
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
