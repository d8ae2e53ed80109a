#include <gtest/gtest.h>

#include "Base/TemporaryFolder.h"
#include "Bootstrap/Battle.h"
#include "Engine/Render/Renderer.h"
#include "Engine/System/Folders.h"
#include "Hosting/Start/MatchRequest.h"

namespace Ordovan::Bootstrap {
namespace {

using namespace Engine;

/// A match under the compact HUD, without a window.
class SliceHudTests : public ::testing::Test {
protected:
    SliceHudTests() {
        node.SetActive(false);
        battle.Build().Finish();
        node.SetActive(true);
        Run(0.5);
    }

    void Frame(double seconds = 1.0 / 60) {
        ui.Update(devices, {1280, 720}, static_cast<float>(seconds));
        scene.RunFrame(seconds);
        devices.Mouse.Pressed.reset();
        devices.Mouse.Released.reset();
        devices.Keyboard.Pressed.reset();
    }
    void Run(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.1) {
            Frame(0.1);
        }
    }
    void Press(Key key) {
        devices.Keyboard.Pressed.set(static_cast<std::size_t>(key));
        Frame();
    }
    void Click(const Match::WorldPosition& place) {
        devices.Mouse.Position = *battle.Scene.Camera.TryWorldToScreen(place);
        devices.Mouse.Pressed.set(static_cast<std::size_t>(MouseButton::Left));
        devices.Mouse.Released.set(static_cast<std::size_t>(MouseButton::Left));
        Frame();
    }
    const Match::PlayerPicture& Picture() const { return *battle.Match().Picture(); }
    const Match::BuildingSnapshot* Find(Name type) const {
        const auto found = std::ranges::find(*Picture().Buildings, type, &Match::BuildingSnapshot::DefinitionId);
        return found == Picture().Buildings->end() ? nullptr : &*found;
    }

    TemporaryFolder folder;
    StoredSettings stored{folder.Path()};
    InputDevices devices;
    UserInterface ui;
    RenderSettings settings;
    RecordingBackend backend;
    int frameLimit = 0;
    Stage stage{.Input = devices, .Ui = ui, .Backend = backend, .Graphics = {settings, frameLimit, stored}};
    UI::InterfaceKit kit{ui, backend, stored, PlatformKind::Desktop, false};
    Scene scene;
    Presentation::AudioManager& audio = scene.Root().AddChild("Sound").Add<Presentation::AudioManager>(AssetFolder());
    Node& node = scene.Root().AddChild("Battle");
    Battle& battle = node.Add<Battle>(stage, kit, audio,
                                      Hosting::CreateMatch({.Biome = "temperate", .Seed = 7, .Difficulty = "easy"}),
                                      UI::AddCompactPanels);
};

TEST_F(SliceHudTests, SoldiersAreTrainedAndSentHomeThroughIt) {
    const double cell = battle.Match().Map()->GridSize();
    const Match::CellRectangle yard = Find("ConstructionYard")->Footprint;
    const Match::WorldPosition middle = yard.Centre(cell);
    // One cell between them, and below no panel.
    const Match::WorldPosition site{middle.X, 0, middle.Z - cell * (yard.Height / 2.0 + 2.5)};
    battle.Scene.Camera.SetTarget(site);
    ui.FindControl("Barracks")->Submit();
    Frame();
    Click(site);
    Run(1);
    ASSERT_TRUE(Find("Barracks"));
    EXPECT_FALSE(ui.FindControl("Minigunner")) << "nobody trains any yet";
    Run(20);
    ASSERT_TRUE(Find("Barracks")->IsBuilt);

    Click(Find("Barracks")->Footprint.Centre(cell));
    const auto queued = [&] {
        const auto queue =
            std::ranges::find(*Picture().Queues, Find("Barracks")->Key, &Match::ProductionQueueSnapshot::BuildingKey);
        return queue->Items.size();
    };
    // Without a mouse: the menus are walked from left to right.
    Press(Key::PageDown);
    Press(Key::Enter);
    Press(Key::Enter);
    Run(0.3);
    EXPECT_EQ(queued(), 2u);
    Press(Key::PageUp);
    Press(Key::Up);
    Press(Key::Enter);
    Run(0.3);
    EXPECT_EQ(queued(), 1u);
}

}  // namespace
}  // namespace Ordovan::Bootstrap
