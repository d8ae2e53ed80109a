/*
 * Measures the main thread's share of a frame in which a thousand units move among plants that
 * stand still. The army builds its scene once; each Frame() then opens a frame of that scene,
 * poses the units, draws into a recording backend and closes the frame. Time advances by a fixed
 * sixtieth of a second, so the motion doesn't depend on how fast the machine is. The counters read
 * the last recorded frame and so need at least one Frame() before them.
 */
#include <benchmark/benchmark.h>
#include <memory>
#include <vector>

#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/Components/InstancedRenderer.h"
#include "Engine/Render/Components/Light.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {
namespace {

/// An army of eight-part units on the move between ten thousand plants, all in sight and with shadows.
class Army {
public:
    static constexpr int Units = 1000;
    static constexpr int Parts = 8;
    static constexpr int Kinds = 10;

    Army() {
        Node& eye = scene_.Root().AddChild("Eye");
        eye.SetLocalPose({0, 220, -160}, Rotation({52, 0, 0}));
        eye.Add<Camera>();
        Node& sun = scene_.Root().AddChild("Sun");
        sun.SetLocalRotation(Rotation({45, -35, 0}));
        sun.Add<Light>(LightKind::Sun);
        // The far corners of the plants' bounds, at x = 82 and z = 50, are about 315 from the eye
        // at (0, 220, -160), so the whole field is within this distance.
        settings_.ShadowDistance = 320;
        for (int unit = 0; unit < Units; ++unit) {
            Node& body = scene_.Root().AddChild("Unit");
            for (int part = 0; part < Parts; ++part) {
                Node& node = part == 0 ? body : body.AddChild("Part");
                node.Add<MeshRenderer>(*parts_[part], material_).SetTint(Color::Hex(unit % 2 ? 0x3F74B5 : 0xB4452F));
            }
            bodies_.push_back(&body);
        }
        Plant();
    }

    void Frame() {
        scene_.BeginFrame(1.0 / 60);
        scene_.Update();
        const auto time = static_cast<float>(scene_.Time().Now);
        for (int unit = 0; unit < Units; ++unit) {
            // Rows of forty: unit 999 stands at x = (39 - 20) * 4 = 76 and z = (24 - 12) * 4 = 48,
            // give or take 1 in x for the sway.
            const Vector3 at(static_cast<float>(unit % 40 - 20) * 4 + std::sin(time), 0,
                             static_cast<float>(unit / 40 - 12) * 4);
            bodies_[unit]->SetLocalPose(at, Rotation({0, time * 20, 0}));
            for (const auto& part : bodies_[unit]->Children()) {
                part->SetLocalRotation(Rotation({0, time * 40, 0}));
            }
        }
        scene_.LateUpdate();
        renderer_.Draw(scene_, settings_, 1280, 720);
        scene_.EndFrame();
    }

    const RenderFrame& Drawn() const { return *backend_.Frame; }

private:
    void Plant() {
        for (int kind = 0; kind < Kinds; ++kind) {
            std::vector<Matrix4> poses;
            for (int plant = 0; plant < 1000; ++plant) {
                poses.push_back(
                    Pose({static_cast<float>(plant % 40 - 20) * 4, 0, static_cast<float>(plant / 40 - 12) * 4}));
            }
            auto& renderer = scene_.Root().AddChild("Plants").Add<InstancedRenderer>(*plants_[kind], material_);
            // All kinds stand on the same thousand spots, x from -80 to 76 and z from -48 to 48.
            // The box is written by hand, so it has to change with the grid above.
            renderer.SetPoses(poses, {{-82, 0, -50}, {82, 5, 50}});
        }
    }

    /// Own ones, so that no two kinds share a draw call.
    static std::vector<std::unique_ptr<Mesh>> Make(int count) {
        std::vector<std::unique_ptr<Mesh>> meshes;
        for (int i = 0; i < count; ++i) {
            meshes.push_back(std::make_unique<Mesh>("Shape", MeshData::Cube()));
        }
        return meshes;
    }

    // Declared before the scene, so that meshes and material outlive the nodes that were given
    // them.
    std::vector<std::unique_ptr<Mesh>> parts_ = Make(Parts);
    std::vector<std::unique_ptr<Mesh>> plants_ = Make(Kinds);
    Material material_{"Solid", MaterialRole::Lit};
    Scene scene_;
    RecordingBackend backend_;
    Renderer renderer_{backend_};
    RenderSettings settings_;
    std::vector<Node*> bodies_;
};

/// Everything that we do for a frame on the main thread, without what the graphics card does.
void ArmyOnTheMove(benchmark::State& state) {
    Army army;
    for (auto _ : state) {
        army.Frame();
    }
    state.counters["calls"] = static_cast<double>(army.Drawn().Opaque.size());
    state.counters["moving"] = static_cast<double>(army.Drawn().Instances.size());
}
BENCHMARK(ArmyOnTheMove)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Ordovan::Engine
