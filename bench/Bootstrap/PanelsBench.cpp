// All panels of a battle together, with what they draw. The goals: 0.1 ms while nothing changes, and 1 ms in the frames
// of a fight of two hundred units of which thirty are selected.

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>

#include "Bootstrap/PanelsApart.h"
#include "Bootstrap/TwoArmies.h"

namespace Ordovan::Bootstrap {
namespace {

void PanelsWhileNothingChanges(benchmark::State& state) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    Gather(game);
    PanelsApart panels(game);
    panels.Present();
    for (int frame = 0; frame < 100; ++frame) {
        panels.Frame();
    }
    for (auto _ : state) {
        panels.Frame();
    }
}
BENCHMARK(PanelsWhileNothingChanges)->Unit(benchmark::kMicrosecond);

void PanelsInAFight(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    WindowlessGame game(Match::MatchKind::Sandbox);
    Gather(game);
    SendAll(game, {380, 0, 430});
    PanelsApart panels(game);
    std::shared_ptr<const Match::PlayerPicture> shown;
    std::vector<double> frames;
    for (auto _ : state) {
        game.Frame();
        const auto start = Clock::now();
        if (const auto picture = game.Fight().Match().Picture(); picture != shown) {
            shown = picture;
            panels.Present();
        }
        panels.Frame();
        frames.push_back(std::chrono::duration<double>(Clock::now() - start).count());
        state.SetIterationTime(frames.back());
    }
    std::ranges::sort(frames);
    state.counters["median us"] = frames[frames.size() / 2] * 1e6;
    state.counters["99% us"] = frames[frames.size() * 99 / 100] * 1e6;
    state.counters["worst us"] = frames.back() * 1e6;
}
BENCHMARK(PanelsInAFight)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(900);

}  // namespace
}  // namespace Ordovan::Bootstrap
