#include "Base/TemporaryFolder.h"
#include "Bootstrap/Recruit.h"
#include "Bootstrap/Shell.h"
#include "Engine/RealDisplay.h"

namespace Ordovan::Bootstrap {
namespace {

/// The game in a window, under the hands of a player.
class RealGameTests : public Engine::RealDisplay {
protected:
    void SetUp() override {
        RealDisplay::SetUp();
        if (IsSkipped()) {
            return;
        }
        stored.emplace(folder.Path() / "settings.txt");
        application.emplace(Engine::WindowOptions{.Title = "Test", .Size = Size});
        auto& game =
            application->Scene.Root().AddChild("Game").Add<Shell>(Stage::Of(*application, *stored, folder.Path()));
        game.Play(*MatchRequest::TryNormalize(Core::MatchKind::Normal, "temperate", 7, "normal"));
        WaitUntil([&] { return HasKeyboard() && game.CurrentBattle(); });
        battle = game.CurrentBattle();
    }

    template <typename Condition>
    void WaitUntil(const Condition& happened) {
        Repeat([this] { application->RunFrame(); }, happened);
    }
    /// Without a picture, faster than it would take.
    void Skip(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.1) {
            application->Scene.RunFrame(0.1);
        }
    }
    void PointAt(const Core::WorldPosition& place) {
        const Engine::Vector2 pixel = *battle->Scene.Camera.TryWorldToScreen(place);
        Point(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
    }
    /// The card whose hint begins with a name. The sidebar has to show its menu.
    void ClickCard(std::string_view name) {
        const auto controls = application->Ui.Controls();
        const auto card = std::ranges::find_if(
            controls, [&](const Engine::Selectable* control) { return control->Hint().starts_with(name); });
        ASSERT_NE(card, controls.end()) << name;
        const Engine::Rectangle place = (*card)->ScreenBounds();
        Point(static_cast<int>(place.X + place.Width / 2), static_cast<int>(place.Y + place.Height / 2));
        Do("click 1");
    }
    const Input::VisibleEntity* FindSoldier() const {
        const auto& entities = battle->Scene.Entities.GetVisibleEntities();
        const auto found = std::ranges::find(entities, Name("Minigunner"), &Input::VisibleEntity::DefinitionId);
        return found == entities.end() ? nullptr : &*found;
    }

    TemporaryFolder folder;
    std::optional<Engine::StoredSettings> stored;
    std::optional<Engine::Application> application;
    Battle* battle = nullptr;
};

TEST_F(RealGameTests, MouseAndKeysBuildABaseAndCommandAnArmy) {
    Presentation::RtsCamera& camera = battle->Scene.Camera;
    const Core::PlayedMatch& match = battle->Match();
    ClickCard("Barracks");
    WaitUntil([&] { return battle->Controls.Tool() != nullptr; });
    const auto site = *FindSite(match, "Barracks");
    const Core::WorldPosition middle = Core::CellRectangle{site.X, site.Z, 3, 3}.Centre(match.Map()->GridSize());
    camera.SetTarget(middle);
    PointAt(middle);
    Do("click 1");
    WaitUntil([&] { return match.Picture()->Buildings->back().DefinitionId == "Barracks"; });
    EXPECT_EQ(match.Picture()->Buildings->back().Footprint.X, site.X);
    EXPECT_EQ(battle->Controls.Tool(), nullptr);

    Skip(15);
    Do("key F3");
    WaitUntil([&] { return true; });
    ClickCard("Minigunner");
    WaitUntil([&] { return !match.Picture()->Queues->back().Items.empty(); });
    Skip(12);
    ASSERT_TRUE(FindSoldier());

    PointAt(FindSoldier()->Position);
    Do("click 1");
    WaitUntil([&] { return !battle->Controls.Selection.SelectedUnits().empty(); });
    const Core::WorldPosition start = FindSoldier()->Position;
    const Core::WorldPosition goal{start.X, 0, start.Z + 20};
    PointAt(goal);
    Do("click 3");
    WaitUntil([&] { return FindSoldier()->Position.Z > start.Z + 2; });

    const float zoom = camera.Zoom();
    Do("click 4");
    WaitUntil([&] { return camera.Zoom() < zoom; });
    const float x = camera.GroundTarget().x;
    Do("keydown a");
    WaitUntil([&] { return camera.GroundTarget().x < x - 10; });
    Do("keyup a");
    Do("key h");
    WaitUntil([&] { return camera.GroundTarget().x > x - 10; });
    EXPECT_EQ(application->Scene.FaultCount(), 0);
}

}  // namespace
}  // namespace Ordovan::Bootstrap
