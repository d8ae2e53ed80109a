// Starting a battle never freezes the picture: the longest frame until the battlefield is shown, and how long that
// takes. The goal is 30 ms for a frame.

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>

#include "Bootstrap/WindowlessGame.h"

namespace Ordovan::Bootstrap {
namespace {

void TheLongestFrameOfLoading(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    constexpr const char* Biomes[] = {"temperate", "river", "desert", "arctic", "wasteland"};
    WindowlessGame game;
    double longest = 0;
    std::int32_t seed = 7;
    for (auto _ : state) {
        game.Game.Play(
            *Hosting::MatchRequest::TryNormalize(Match::MatchKind::Normal, Biomes[seed % 5], seed, "normal"));
        ++seed;
        do {
            const auto start = Clock::now();
            game.Frame();
            longest = std::max(longest, std::chrono::duration<double, std::milli>(Clock::now() - start).count());
        } while (!game.Game.CurrentBattle());
    }
    state.counters["longest ms"] = longest;
}
BENCHMARK(TheLongestFrameOfLoading)->Unit(benchmark::kMillisecond)->Iterations(10);

}  // namespace
}  // namespace Ordovan::Bootstrap
