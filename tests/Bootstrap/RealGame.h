#pragma once

#include "Base/TemporaryFolder.h"
#include "Bootstrap/Recruit.h"
#include "Bootstrap/Shell.h"
#include "Engine/RealDisplay.h"

namespace Ordovan::Bootstrap {

/// The game in a window, under the hands of a player: everything that is done in it is done by mouse and keys.
class RealGame : public Engine::RealDisplay {
protected:
    void Open() {
        stored.emplace(folder.Path());
        application.emplace(Engine::WindowOptions{.Title = "Test", .Size = Size});
        Stage stage = Stage::Of(*application, *stored, folder.Path());
        stage.Quit = [this] { hasQuit = true; };
        game = &application->Scene.Root().AddChild("Game").Add<Shell>(stage);
    }
    void Play(std::string_view difficulty) {
        Open();
        Begin(difficulty);
    }
    /// In place of the battle that is shown.
    void Begin(std::string_view difficulty) {
        game->Play(*Hosting::MatchRequest::TryNormalize(Match::MatchKind::Normal, "temperate", 7, difficulty));
        application->RunFrame();
        WaitUntil([&] { return HasKeyboard() && game->CurrentBattle(); });
        battle = game->CurrentBattle();
    }

    template <typename Condition>
    void WaitUntil(const Condition& happened) {
        Repeat([this] { application->RunFrame(); }, happened);
    }
    /// Mouse and keys, and the frame that hears them.
    void Use(const std::string& what) {
        Do(what);
        WaitUntil([] { return true; });
    }
    /// Without a picture, faster than it would take.
    void Skip(double seconds) {
        // Until then, the last click is a new one in each frame.
        application->RunFrame();
        for (double passed = 0; passed < seconds; passed += 0.1) {
            application->Scene.RunFrame(0.1);
        }
    }

    const Match::PlayerPicture& Picture() const { return *battle->Match().Picture(); }

    void PointAt(Engine::Vector2 pixel) { Point(static_cast<int>(pixel.x), static_cast<int>(pixel.y)); }
    void PointAt(const Match::WorldPosition& place) { PointAt(*battle->Scene.Camera.TryWorldToScreen(place)); }
    static Engine::Vector2 MiddleOf(const Engine::Element& element) {
        const Engine::Rectangle place = element.ScreenBounds();
        return {place.X + place.Width / 2, place.Y + place.Height / 2};
    }

    /// Waits until there is a control of this name.
    void ClickControl(std::string_view name) {
        const Engine::Selectable* control = nullptr;
        WaitUntil([&] {
            control = application->Ui.FindControl(name);
            return control && control->IsInteractable();
        });
        // It may be farther down a list.
        const auto isSeen = [&] { return std::ranges::count(application->Ui.HitsAt(MiddleOf(*control)), control) > 0; };
        const Engine::Element* list = control->Parent()->Parent();
        for (int steps = 0; steps < 20 && !isSeen(); ++steps) {
            PointAt(MiddleOf(*list));
            Use("click 5");
        }
        PointAt(MiddleOf(*control));
        Use("click 1");
    }

    TemporaryFolder folder;
    std::optional<Engine::StoredSettings> stored;
    std::optional<Engine::Application> application;
    Shell* game = nullptr;
    Battle* battle = nullptr;
    bool hasQuit = false;
};

}  // namespace Ordovan::Bootstrap
