// One full look at the fog of war: four teams, on the standard map.

#include <benchmark/benchmark.h>
#include <string>

#include "Rules/MatchFixture.h"
#include "Rules/Vision/TeamVisibility.h"

namespace Ordovan::Rules {
namespace {

void FogPass(benchmark::State& state) {
    MatchClock clock;
    std::vector<RosterEntry> roster;
    for (int team = 1; team <= 4; ++team) {
        roster.push_back({team, team, ActorNamespace::Human});
    }
    MatchAuthority authority(clock, roster, {.ContentRevision = "3", .RulesRevision = "1.1.0"}, SeededIds(1));
    authority.Start();
    for (int i = 0; i < state.range(0); ++i) {
        authority.TryAddEntity(EntityKind::Unit, "HeavyTank", i % 4 + 1, {i * 37 % 768 + 0.5, 0, i * 101 % 768 + 0.5},
                               100, 100);
    }
    TeamVisibility vision(authority.State());
    const EntityState scout = authority.State().SnapshotEntities()->front();
    bool there = false;
    for (auto _ : state) {
        // The pass is always one in which something changed.
        EntityState moved = scout;
        moved.Position = there ? scout.Position : WorldPosition{700, 0, 700};
        there = !there;
        authority.TryUpdateEntity(moved);
        vision.Update();
    }
}
BENCHMARK(FogPass)->Arg(1000)->Arg(16000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Ordovan::Rules
