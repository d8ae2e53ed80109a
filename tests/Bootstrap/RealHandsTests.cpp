#include "Bootstrap/RealGame.h"

namespace Ordovan::Bootstrap {
namespace {

using Engine::Device;
using Engine::Selectable;
using Engine::Vector2;
using Match::WorldPosition;

/// The same short battle, for every kind of hands: a barracks is built, a soldier trained and sent on the way.
class RealHands : public RealGame {
protected:
    void SetUp() override {
        RealGame::SetUp();
        if (!IsSkipped()) {
            Play("normal");
        }
    }
    Selectable& Find(std::string_view name) const {
        if (Selectable* control = application->Ui.FindControl(name)) {
            return *control;
        }
        throw std::runtime_error("there is no " + std::string(name));
    }
    const Input::VisibleEntity* FindSoldier() const {
        const auto& entities = battle->Scene.Entities.GetVisibleEntities();
        const auto found = std::ranges::find(entities, Name("Minigunner"), &Input::VisibleEntity::DefinitionId);
        return found == entities.end() ? nullptr : &*found;
    }

    virtual void Press(std::string_view control) = 0;
    virtual void Place(const WorldPosition& place) = 0;
    virtual void Select(const WorldPosition& place) = 0;
    virtual void Order(const WorldPosition& place) = 0;

    void PlayABattle() {
        const Match::PlayedMatch& match = battle->Match();
        Press("Barracks");
        WaitUntil([&] { return battle->Controls.Tool() != nullptr; });
        const auto site = *FindSite(match, "Barracks");
        const WorldPosition middle = Match::CellRectangle{site.X, site.Z, 3, 3}.Centre(match.Map()->GridSize());
        battle->Scene.Camera.SetTarget(middle);
        Place(middle);
        WaitUntil([&] { return FindBuilding(match, "Barracks") != nullptr; });
        EXPECT_EQ(battle->Controls.Tool(), nullptr);

        Skip(15);
        Press("menuInfantry");
        Press("Minigunner");
        WaitUntil([&] { return IsTraining(match); });
        Skip(12);
        ASSERT_TRUE(FindSoldier());
        const WorldPosition start = FindSoldier()->Position;
        battle->Scene.Camera.SetTarget(start);
        Select(start);
        WaitUntil([&] { return !battle->Controls.Selection.SelectedUnits().empty(); });
        Order({start.X, 0, start.Z + 25});
        WaitUntil([&] { return FindSoldier()->Position.Z > start.Z + 2; });
        EXPECT_EQ(application->Scene.FaultCount(), 0);
    }
    Vector2 PixelOf(const WorldPosition& place) const { return *battle->Scene.Camera.TryWorldToScreen(place); }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            application->RunFrame();
        }
    }
};

/// Fingers, as the system would report them.
class TouchTests : public RealHands {
protected:
    void Finger(SDL_EventType type, Vector2 pixel) {
        SDL_Event event{};
        event.tfinger = {type,
                         0,
                         1,
                         1,
                         pixel.x / (Size.Width - 1),
                         1 - pixel.y / (Size.Height - 1),
                         0,
                         0,
                         1,
                         SDL_GetWindowID(SdlWindow())};
        SDL_PushEvent(&event);
        application->RunFrame();
    }
    void Tap(Vector2 pixel) {
        Finger(SDL_FINGERDOWN, pixel);
        Finger(SDL_FINGERUP, pixel);
        Frames(2);
    }
    void Press(std::string_view name) override {
        const Selectable& control = Find(name);
        // Down the list, until it can be seen.
        for (int i = 0; i < 20 && !application->Ui.HitsAt(control.ScreenMiddle()).front()->IsWithin(control); ++i) {
            const Vector2 list = MiddleOf(*control.Parent()->Parent());
            Finger(SDL_FINGERDOWN, list);
            Finger(SDL_FINGERMOTION, list + Vector2(0, 40));
            Finger(SDL_FINGERMOTION, list + Vector2(0, 60));
            Finger(SDL_FINGERUP, list + Vector2(0, 60));
        }
        Tap(control.ScreenMiddle());
    }
    void Place(const WorldPosition& place) override {
        Tap(PixelOf(place));
        Press("placeConfirm");
    }
    void Select(const WorldPosition& place) override { Tap(PixelOf(place)); }
    void Order(const WorldPosition& place) override { Tap(PixelOf(place)); }
};

TEST_F(TouchTests, FingersBuildTrainAndCommand) {
    Tap({260, 130});
    EXPECT_GT(Find("menuInfantry").Size().x, 50) << "everything has grown with the first touch";
    Press("menuBuildings");  // small screens begin with it closed
    PlayABattle();
    Press("act_menu");
    EXPECT_TRUE(battle->IsMenuOpen());
    Press("pause_resume");
    EXPECT_FALSE(battle->IsMenuOpen());
}

/// A gamepad that SDL makes up.
class PadTests : public RealHands {
protected:
    void SetUp() override {
        RealHands::SetUp();
        if (IsSkipped()) {
            return;
        }
        place_ = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                           SDL_CONTROLLER_BUTTON_MAX, 0);
        ASSERT_GE(place_, 0) << SDL_GetError();
        WaitUntil([&] { return application->Input().Gamepad.Present; });
        pad_ = SDL_JoystickFromInstanceID(application->Input().Gamepad.Id);
    }
    void TearDown() override {
        if (pad_) {
            SDL_JoystickDetachVirtual(place_);
        }
    }

    void Push(SDL_GameControllerButton button) {
        SDL_JoystickSetVirtualButton(pad_, button, 1);
        Frames(2);
        SDL_JoystickSetVirtualButton(pad_, button, 0);
        Frames(2);
    }
    void Press(std::string_view name) override {
        if (!application->Ui.GamepadFocused()) {
            Push(SDL_CONTROLLER_BUTTON_START);
        }
        const Selectable& aim = Find(name);
        for (int i = 0; i < 40 && application->Ui.GamepadFocused() != &aim; ++i) {
            const Selectable* now = application->Ui.GamepadFocused();
            ASSERT_TRUE(now) << "the focus is lost on the way to " << name;
            const Vector2 way = aim.ScreenMiddle() - now->ScreenMiddle();
            // Now and then the other way, where the straight one is blocked.
            const bool across = (std::abs(way.x) > std::abs(way.y)) != (i % 5 == 4);
            Push(across      ? way.x > 0 ? SDL_CONTROLLER_BUTTON_DPAD_RIGHT : SDL_CONTROLLER_BUTTON_DPAD_LEFT
                 : way.y > 0 ? SDL_CONTROLLER_BUTTON_DPAD_UP
                             : SDL_CONTROLLER_BUTTON_DPAD_DOWN);
        }
        ASSERT_EQ(application->Ui.GamepadFocused(), &aim) << name;
        Push(SDL_CONTROLLER_BUTTON_A);
    }
    /// With the stick, as a thumb would.
    void PointAt(const WorldPosition& place) {
        if (application->Ui.GamepadFocused()) {
            Push(SDL_CONTROLLER_BUTTON_B);
        }
        const auto tilt = [this](SDL_GameControllerAxis axis, float share) {
            SDL_JoystickSetVirtualAxis(pad_, axis, static_cast<Sint16>(std::clamp(share, -1.0f, 1.0f) * 32'000));
        };
        WaitUntil([&] {
            const Vector2 way = PixelOf(place) - battle->Controls.PointerPosition();
            // The least push goes 150 pixels a second: in a long frame, past the place.
            const bool isThere = glm::length(way) < std::max(5.0, 150 * application->Scene.Time().UnscaledDelta);
            const Vector2 stick =
                isThere ? Vector2(0) : glm::normalize(way) * std::clamp(glm::length(way) / 100, 0.4f, 1.0f);
            tilt(SDL_CONTROLLER_AXIS_RIGHTX, stick.x);
            tilt(SDL_CONTROLLER_AXIS_RIGHTY, -stick.y);
            return isThere;
        });
        Frames(1);
        battle->Controls.MovePointer(PixelOf(place));
    }
    void Place(const WorldPosition& place) override { Select(place); }
    void Select(const WorldPosition& place) override {
        PointAt(place);
        Push(SDL_CONTROLLER_BUTTON_A);
    }
    void Order(const WorldPosition& place) override {
        PointAt(place);
        Push(SDL_CONTROLLER_BUTTON_X);
    }

private:
    int place_ = -1;
    SDL_Joystick* pad_ = nullptr;
};

TEST_F(PadTests, AGamepadBuildsTrainsAndCommands) {
    PlayABattle();
    Push(SDL_CONTROLLER_BUTTON_B);
    EXPECT_TRUE(battle->Controls.Selection.SelectedUnits().empty());
    Push(SDL_CONTROLLER_BUTTON_BACK);
    EXPECT_TRUE(battle->IsMenuOpen());
    Press("pause_resume");
    EXPECT_FALSE(battle->IsMenuOpen());
}

}  // namespace
}  // namespace Ordovan::Bootstrap
