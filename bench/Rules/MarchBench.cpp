// How much farther than the shortest way single tanks march over whole maps. Over all biomes it should be at most 3 %
// on average, and never more than 12 %. A march that never ends counts as infinite.

#include <algorithm>
#include <benchmark/benchmark.h>
#include <numeric>

#include "Rules/Orders/Marching/LoneMarches.h"

namespace Ordovan::Rules {
namespace {

constexpr std::uint32_t Maps = 20;
constexpr int MarchesOnEach = 20;

void Marches(benchmark::State& state, std::string_view biome) {
    std::vector<double> excess;
    for (auto _ : state) {
        for (std::uint32_t seed = 1; seed <= Maps; ++seed) {
            const std::vector<double> here = LoneMarches(biome, seed).Excess(MarchesOnEach);
            excess.insert(excess.end(), here.begin(), here.end());
        }
    }
    state.counters["longer_%"] =
        std::accumulate(excess.begin(), excess.end(), 0.0) / static_cast<double>(excess.size());
    state.counters["worst_%"] = *std::ranges::max_element(excess);
}
BENCHMARK_CAPTURE(Marches, temperate, "temperate")->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(Marches, desert, "desert")->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(Marches, arctic, "arctic")->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(Marches, river, "river")->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(Marches, wasteland, "wasteland")->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace Ordovan::Rules
