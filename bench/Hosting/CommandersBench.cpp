// A whole match of two commanders, up to 30 minutes of it. The goal is less than 10 s.

#include <benchmark/benchmark.h>

#include "Commanders/ComputerCommanders.h"
#include "Hosting/MatchSession.h"
#include "Rules/Maps/MapGenerator.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
using namespace Commanders;
namespace {

void Commanders(benchmark::State& state) {
    MatchSetup setup;
    setup.Blueprint = std::make_shared<const MapBlueprint>(MapGenerator::Generate("wasteland", 2));
    setup.Roster = {{1001, 1, ActorNamespace::Ai}, {2001, 2, ActorNamespace::Ai}};
    setup.Options.AiFactory = ComputerCommanders();
    setup.Options.Ids = SeededIds(2);
    for (auto _ : state) {
        MatchSession match(setup);
        match.Start();
        while (!match.Referee().Result() && match.Referee().ElapsedSeconds() < 30 * 60) {
            match.Advance(1.0 / 30);
        }
        state.counters["minutes"] = match.Referee().ElapsedSeconds() / 60;
    }
}
BENCHMARK(Commanders)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Ordovan::Hosting
