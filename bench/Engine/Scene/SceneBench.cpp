#include <benchmark/benchmark.h>

#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {
namespace {

/// A unit of eight nodes that drives, with wheels that turn.
class Driver : public Component {
public:
    using Component::Component;
    void Update() override {
        const auto now = static_cast<float>(GetScene().Time().Now);
        GetNode().SetLocalPose({now, 0, 0}, Rotation({0, now, 0}));
        for (const auto& part : GetNode().Children()) {
            part->SetLocalRotation(Rotation({now, 0, 0}));
        }
    }
};

/// What most components of a scene are: there, without a frame of their own.
class Idle : public Component {
public:
    using Component::Component;
};

/// A frame of a large battle, as the renderer reads it: every world matrix once.
void AFrameOfTheBattlefield(benchmark::State& state) {
    Scene scene;
    std::vector<const Node*> drawn;
    const auto add = [&](Node& parent) -> Node& {
        Node& node = parent.AddChild("Part");
        node.Add<Idle>();
        drawn.push_back(&node);
        return node;
    };
    for (int i = 0; i < 1000; ++i) {
        Node& unit = add(scene.Root());
        unit.Add<Driver>();
        for (int part = 0; part < 7; ++part) {
            add(unit);
        }
    }
    for (int i = 0; i < 10'000; ++i) {
        add(scene.Root());
    }
    for (auto _ : state) {
        scene.RunFrame(0.016);
        for (const Node* node : drawn) {
            benchmark::DoNotOptimize(&node->WorldMatrix());
        }
    }
}
BENCHMARK(AFrameOfTheBattlefield)->Unit(benchmark::kMicrosecond);

/// Shots and effects that come and go on a full battlefield.
void AHundredNodesComeAndGo(benchmark::State& state) {
    Scene scene;
    for (int i = 0; i < 10'000; ++i) {
        scene.Root().AddChild("Plant").Add<Driver>().SetEnabled(false);
    }
    for (auto _ : state) {
        std::vector<Node*> shots;
        for (int i = 0; i < 100; ++i) {
            shots.push_back(&scene.Root().AddChild("Shot"));
            shots.back()->Add<Driver>();
        }
        for (Node* shot : shots) {
            shot->Destroy();
        }
        scene.RunFrame(0.016);
    }
}
BENCHMARK(AHundredNodesComeAndGo)->Unit(benchmark::kMicrosecond);

void FindingTheLastComponent(benchmark::State& state) {
    Scene scene;
    for (int i = 0; i < 10'000; ++i) {
        scene.Root().AddChild("Plant").Add<Idle>();
    }
    scene.Root().AddChild("Unit").Add<Driver>();
    for (auto _ : state) {
        benchmark::DoNotOptimize(scene.Root().FindBelow<Driver>());
    }
}
BENCHMARK(FindingTheLastComponent)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Ordovan::Engine
