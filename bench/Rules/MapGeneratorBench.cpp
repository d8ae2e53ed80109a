/*
 * Times the generation of whole maps, separately for each of five biomes.
 */
#include <benchmark/benchmark.h>

#include "Rules/Maps/MapGenerator.h"

namespace Ordovan::Rules {
namespace {

/// One map each time, of the next seed. Limit: 20 ms.
void GenerateMap(benchmark::State& state, const char* biome) {
    // Raised before use, so the first map has seed 1. Each run starts over, so the biomes are
    // compared on the same sequence of seeds.
    std::uint32_t seed = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(MapGenerator::Generate(biome, ++seed));
    }
}
BENCHMARK_CAPTURE(GenerateMap, temperate, "temperate")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GenerateMap, desert, "desert")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GenerateMap, arctic, "arctic")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GenerateMap, river, "river")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GenerateMap, wasteland, "wasteland")->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Ordovan::Rules
