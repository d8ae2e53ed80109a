/*
 * Measures what it costs to show a battle, from a changed picture to recorded draw calls. Fight()
 * alters the units and the shots, Picture() gives a view of them, Entities.Present() takes that
 * view in, and a run of the scene follows. Two of the benchmarks time work on this path, and the
 * other two time the renderer once the scene is ready. The battle is changed while the timing is
 * paused, so that only the work under test counts.
 */
#include <benchmark/benchmark.h>

#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/Renderer.h"
#include "Presentation/Battlefield.h"
#include "Presentation/Effects/DamageEffects.h"
#include "Presentation/Effects/ImpactEffects.h"
#include "Presentation/Effects/Kit/EffectKit.h"
#include "Presentation/Effects/NightLights.h"
#include "Presentation/Effects/TravelEffects.h"
#include "Presentation/Markers/HealthBarRenderer.h"
#include "Presentation/Markers/OrderMarkersRenderer.h"
#include "Presentation/Markers/SelectionRingRenderer.h"

namespace Ordovan::Presentation {
namespace {

using namespace Match;
using namespace Engine;

constexpr double FrameSeconds = 1.0 / 60;

/// Two sides, each of its own faction, all on the move, all aiming, and thirty of them selected. However many they are,
/// the camera sees them all.
class Battle : public Battlefield {
public:
    explicit Battle(int units = 200) {
        constexpr const char* Army[] = {"Minigunner", "MediumTank", "RocketSoldier", "HeavyTank", "Humvee"};
        // Keeps the armies about equally deep whatever their size: 200 units make 10 ranks 9
        // apart, 2,000 make 100 ranks 0.9 apart. Unit 43, for example, is on side 1 at x = 2 * 9 =
        // 18 and z = 1 * 9 + 120 = 129.
        const double spacing = 1800.0 / units;
        for (int i = 0; i < units; ++i) {
            const int side = i % 2;
            ViewEntity& unit = Add(Army[i / 2 % 5], {(i / 20) * spacing, 0, (i / 2 % 10) * 9.0 + side * 120});
            unit.Team = side + 1;
            unit.Owner = 1001 + side;
            unit.Faction = side ? Faction::Syndicate : Faction::Vanguard;
        }
        // A loop of its own, since a unit's target may be added after it. `i ^ 1` pairs 0 with 1
        // and 2 with 3, always one of each side, so the number of units has to be even. Only even
        // ones are selected, as these belong to the selection's owner, 1001.
        for (int i = 0; i < units; ++i) {
            Known[i]->TargetKey = Known[i ^ 1]->Key;
            if (i % 2 == 0 && selection.Units.size() < 30) {
                selection.Units.push_back(Known[i]->Key);
            }
        }
        Node& camera = Scene.Root().AddChild("Camera");
        camera.SetLocalPose({40, 110, 0}, Rotation({55, 0, 0}));
        camera.Add<Camera>();
        // Reads the selection at each call, so a later change to it reaches the markers without
        // another Bind().
        const SelectionSource selected = [this] { return selection; };
        markers.Add<SelectionRingRenderer>().Bind(selected, Entities);
        auto& orders = markers.Add<OrderMarkersRenderer>();
        orders.Bind(selected, Entities);
        auto& bars = markers.Add<HealthBarRenderer>();
        bars.Bind(Entities, selected, {});
        Presented = [this, &orders, &bars] {
            orders.Present(*View);
            bars.Present(*View);
        };
        Run(0.2);
    }

    /// Everybody takes a step, to and fro before the camera, and loses some health; ten shots fall.
    void Fight() {
        // Steps forward in rounds 1 to 39, back in 40 to 79 and forward again from 80, so a unit
        // stays between 0.5 behind and 19.5 ahead of its start, however long the benchmark runs.
        const double step = ++round % 80 < 40 ? 0.5 : -0.5;
        std::vector<ProjectedReadout> shots;
        for (const auto& unit : Known) {
            unit->Position.X += step;
            // Health sinks to about a half and then jumps back to full, so nobody falls and the
            // number of units stays the same.
            unit->HealthFraction = unit->HealthFraction > 0.5 ? unit->HealthFraction - 0.01 : 1;
            if (static_cast<int>(shots.size()) < 10) {
                shots.push_back({.Attacker = unit->Key, .Target = unit->TargetKey, .Cause = DamageCause::Cannon});
            }
        }
        Now.Readouts = Share(std::move(shots));
    }

    int round = 0;
    PlayerSelection selection{.Owner = 1001, .Team = 1};
    Node& markers = Scene.Root().AddChild("Markers");
    Node& effects = Scene.Root().AddChild("Effects");
    // Declared before the effects below, which are given it when they are added.
    EffectKit& Kit = effects.Add<EffectKit>();
    ImpactEffects& Effects = effects.Add<ImpactEffects>(Entities, Kit);
    DamageEffects& Damage = effects.Add<DamageEffects>(Entities, Kit);
    TravelEffects& Travel = effects.Add<TravelEffects>(Entities, Kit);
    NightLights& Lights = effects.Add<NightLights>(Entities);
};

/// What the game itself does for a frame, drawing apart. The first argument is whether effects are shown, the second
/// whether anybody moves or fires.
void AFrameOfABattle(benchmark::State& state) {
    Battle battle;
    battle.effects.SetActive(state.range(0) != 0);
    int frame = 0;
    for (auto _ : state) {
        state.PauseTiming();
        // Shots are in the picture for one frame only. At 60 frames a second, every sixth one
        // brings a new round, which makes ten a second.
        battle.Now.Readouts = EmptyList<ProjectedReadout>();
        if (++frame % 6 == 0 && state.range(1) != 0) {
            battle.Fight();
        }
        // Made while the timing is paused, so the benchmark pays for taking the picture in but not
        // for making it.
        const auto view = battle.Picture();
        state.ResumeTiming();
        battle.Entities.Present(view);
        if (battle.Effects.IsRunning()) {
            battle.Effects.Present(*view);
        }
        battle.Scene.RunFrame(FrameSeconds);
    }
}
BENCHMARK(AFrameOfABattle)
    ->ArgNames({"effects", "action"})
    ->ArgsProduct({{0, 1}, {0, 1}})
    ->Unit(benchmark::kMicrosecond);

/// Culling, sorting and joining it into draw calls. With `action`, shots fall, columns drive and buildings burn.
void ABattleMadeReadyToDraw(benchmark::State& state) {
    Battle battle;
    battle.effects.SetActive(state.range(0) != 0);
    if (state.range(1) != 0) {
        for (int i = 0; i < 12; ++i) {
            battle.Add("Barracks", {-20 + 11.0 * i, 0, 60}, EntityKind::Building).HealthFraction = 0.05 * i;
        }
    }
    RecordingBackend backend;
    Renderer renderer(backend);
    const RenderSettings settings;
    int frame = 0;
    std::size_t most = 0;
    for (auto _ : state) {
        state.PauseTiming();
        if (++frame % 6 == 0 && state.range(1) != 0) {
            battle.Fight();
        }
        if (battle.Effects.IsRunning()) {
            battle.Effects.Present(*battle.Picture());
        }
        battle.Frame();
        state.ResumeTiming();
        renderer.Draw(battle.Scene, settings, 1280, 720);
        // Effects come and go, so the last frame alone would say little; the counter shows the
        // highest number of calls in any frame.
        most = std::max(most, backend.Frame->ShadowCasters.size() + backend.Frame->Opaque.size() +
                                  backend.Frame->Transparent.size());
    }
    state.counters["calls"] = static_cast<double>(most);
    state.counters["particles"] = battle.Kit.Smoke.LiveCount();
}
BENCHMARK(ABattleMadeReadyToDraw)
    ->ArgNames({"effects", "action"})
    ->ArgsProduct({{0, 1}, {0, 1}})
    ->Unit(benchmark::kMicrosecond);

/// 2,000 fighting units take their places in the picture.
void AnArmyMoved(benchmark::State& state) {
    Battle battle(2000);
    for (auto _ : state) {
        state.PauseTiming();
        battle.Fight();
        // Taking the picture in isn't timed here. What counts is the markers, which Presented()
        // brings up to date, and the run of the scene.
        battle.Entities.Present(battle.Picture());
        state.ResumeTiming();
        battle.Presented();
        battle.Scene.RunFrame(FrameSeconds);
    }
}
BENCHMARK(AnArmyMoved)->Unit(benchmark::kMicrosecond);

/// Making a picture of 2,000 fighting units ready is to take less than 2 ms and 400 draw calls.
void AnArmyMadeReadyToDraw(benchmark::State& state) {
    Battle battle(2000);
    RecordingBackend backend;
    Renderer renderer(backend);
    const RenderSettings settings;
    for (auto _ : state) {
        state.PauseTiming();
        battle.Fight();
        // Brings the scene up to date before the timing resumes, so that only the renderer's own
        // work is measured.
        battle.Frame();
        state.ResumeTiming();
        renderer.Draw(battle.Scene, settings, 1280, 720);
    }
    // The last frame that was drawn stands for all, and its shadow casters are counted in both
    // numbers.
    const RenderFrame& frame = *backend.Frame;
    state.counters["calls"] =
        static_cast<double>(frame.ShadowCasters.size() + frame.Opaque.size() + frame.Transparent.size());
    state.counters["shadows"] = static_cast<double>(frame.ShadowCasters.size());
}
BENCHMARK(AnArmyMadeReadyToDraw)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Ordovan::Presentation
