#pragma once

#include "Base/TemporaryFolder.h"
#include "Base/WaitUntil.h"
#include "Bootstrap/Shell.h"
#include "Engine/Render/Renderer.h"

namespace Ordovan::Bootstrap {

/// The whole game, frame by frame, without a window. It begins in a battle.
///
///     WindowlessGame game;
///     game.Run(30);
///     game.Click(Engine::MouseButton::Left, tank.Position);
class WindowlessGame {
public:
    static constexpr Engine::Vector2 Screen{1280, 720};

    explicit WindowlessGame(Match::MatchKind kind = Match::MatchKind::Normal)
        : Game(Scene.Root().AddChild("Game").Add<Shell>(Stage{.Input = Devices,
                                                              .Ui = Ui,
                                                              .Backend = Backend,
                                                              .Graphics = {Settings, frameLimit_, stored_},
                                                              .Folder = Folder.Path()})) {
        // Frames of a tenth of a second would have Auto draw less and less.
        Scene.Root().FindBelow<Presentation::RenderQualityController>()->SetTier(Presentation::GraphicsQuality::High,
                                                                                 /*persist=*/false);
        Game.Play(*Hosting::MatchRequest::TryNormalize(kind, "temperate", 7, "normal"));
        WaitForBattle();
    }

    Battle& Fight() { return *Game.CurrentBattle(); }
    const Match::PlayerPicture& Picture() { return *Fight().Match().Picture(); }
    /// Until one that was asked for is shown.
    void WaitForBattle() {
        do {
            Frame();
        } while (!Game.CurrentBattle());
    }

    /// From the lobby, as friends do.
    void SignIn(const std::string& server, const std::string& name, const std::string& password) {
        Game.ShowLobby();
        Frame();
        Ui.FindControl("lobby_coop")->Submit();
        Frame();
        for (const auto& [field, text] :
             {std::pair("account_server", server), {"account_name", name}, {"account_password", password}}) {
            dynamic_cast<Engine::InputField&>(*Ui.FindControl(field)).SetText(text);
        }
        Ui.FindControl("account_signIn")->Submit();
        WaitUntil([this] { return Ui.FindControl("account_signOut"); }, [this] { Frame(); });
    }

    void Frame(double seconds = 1.0 / 60) {
        Ui.Update(Devices, Size, static_cast<float>(seconds));
        Scene.RunFrame(seconds);
        Devices.Mouse.Pressed.reset();
        Devices.Mouse.Released.reset();
        Devices.Keyboard.Pressed.reset();
        Devices.Gamepad.Pressed.reset();
    }
    void Run(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.1) {
            Frame(0.1);
        }
    }
    /// What a graphics card would be given.
    const Engine::RenderFrame& Draw() {
        renderer_.Draw(Scene, Settings, Screen.x, Screen.y, &Ui.Draw());
        return *Backend.Frame;
    }

    void Press(Engine::Key key) {
        Devices.Keyboard.Pressed.set(static_cast<std::size_t>(key));
        Frame();
    }
    /// No panel lies over the place, and it is within the picture.
    bool IsInSight(const Match::WorldPosition& place) {
        const auto pixel = Fight().Scene.Camera.TryWorldToScreen(place);
        return pixel && Ui.SafeArea().Contains(*pixel) && !Ui.IsOverInterface(*pixel);
    }
    /// With the mouse.
    void PointAt(const Match::WorldPosition& place) {
        Devices.Mouse.Inside = true;
        Devices.Mouse.Position = *Fight().Scene.Camera.TryWorldToScreen(place);
    }
    void Click(Engine::MouseButton button, const Match::WorldPosition& place) {
        PointAt(place);
        Click(button, Devices.Mouse.Position);
    }
    /// In pixels.
    void Click(Engine::MouseButton button, Engine::Vector2 point) {
        Devices.Mouse.Position = point;
        Devices.Mouse.Pressed.set(static_cast<std::size_t>(button));
        Devices.Mouse.Released.set(static_cast<std::size_t>(button));
        Frame();
    }
    /// On the gamepad.
    void Push(Engine::PadButton button) {
        Devices.Gamepad.Present = true;
        Devices.InUse = Engine::Device::Gamepad;
        Devices.Gamepad.Pressed.set(static_cast<std::size_t>(button));
        Frame();
        Frame();
    }

    Engine::Canvas& CanvasOf(std::string_view name) const {
        const auto canvases = Ui.Canvases();
        return **std::ranges::find(canvases, name, &Engine::Canvas::Name);
    }

    /// Selects what is in the picture.
    void SelectAll() {
        constexpr auto Left = static_cast<std::size_t>(Engine::MouseButton::Left);
        Devices.Mouse.Position = {5, 5};
        Devices.Mouse.Pressed.set(Left);
        Devices.Mouse.Held.set(Left);
        Frame();
        Devices.Mouse.Position = Screen - 5.0f;
        Frame();
        Devices.Mouse.Held.reset();
        Devices.Mouse.Released.set(Left);
        Frame();
    }

    /// The player's first one, as they see it.
    const Input::VisibleEntity* FindOwn(Name type) {
        for (const Input::VisibleEntity& entity : Fight().Scene.Entities.GetVisibleEntities()) {
            if (entity.DefinitionId == type && entity.Team == 1) {
                return &entity;
            }
        }
        return nullptr;
    }

    /// Of the screen, in pixels.
    Engine::Vector2 Size = Screen;
    Engine::InputDevices Devices;
    Engine::UserInterface Ui;
    Engine::RenderSettings Settings;
    Engine::RecordingBackend Backend;
    TemporaryFolder Folder;

private:
    Engine::StoredSettings stored_{Folder.Path()};
    int frameLimit_ = 0;
    Engine::Renderer renderer_{Backend};

public:
    Engine::Scene Scene;
    Shell& Game;
};

}  // namespace Ordovan::Bootstrap
