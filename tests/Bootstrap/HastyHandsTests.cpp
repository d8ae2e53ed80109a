#include <algorithm>
#include <array>
#include <gtest/gtest.h>

#include "Base/RandomStream.h"
#include "Base/Text.h"
#include "Bootstrap/WindowlessGame.h"
#include "UI/Language/Language.h"

namespace Ordovan::Bootstrap {
namespace {

using Engine::Device;
using Engine::Key;
using Engine::MouseButton;
using Engine::PadButton;
using Engine::Selectable;
using Engine::TouchPhase;
using Engine::Vector2;
using Match::MatchKind;

constexpr std::array Kinds{MatchKind::Normal, MatchKind::Sandbox, MatchKind::Training, MatchKind::Blitz};

/// Somebody who presses everything at once, turns the phone, changes the language, gives up and starts again, in no
/// order at all. The same seed does the same again, until another match loads: that takes as long as it takes.
class HastyHands {
public:
    explicit HastyHands(int seed)
        : seed_(seed), chance_(static_cast<std::uint32_t>(seed)), game_(Kinds[static_cast<std::size_t>(seed) % 4]) {
        game_.Devices.Mouse.Present = game_.Devices.Keyboard.Present = game_.Devices.Gamepad.Present = true;
    }
    ~HastyHands() { UI::SetLanguage(UiLocale::En); }

    void Do(int deeds) {
        constexpr std::array<void (HastyHands::*)(), 20> All{
            &HastyHands::Click,    &HastyHands::Click,     &HastyHands::Click,      &HastyHands::Click,
            &HastyHands::Type,     &HastyHands::Type,      &HastyHands::Type,       &HastyHands::Type,
            &HastyHands::PressAny, &HastyHands::PressAny,  &HastyHands::PressAny,   &HastyHands::PressAny,
            &HastyHands::Touch,    &HastyHands::Touch,     &HastyHands::UseGamepad, &HastyHands::Speak,
            &HastyHands::Resize,   &HastyHands::LoseFocus, &HastyHands::LoseUnit,   &HastyHands::GoElsewhere};
        for (int deed = 0; deed < deeds && !testing::Test::HasFailure(); ++deed) {
            const auto act = All[static_cast<std::size_t>(Below(All.size()))];
            EXPECT_NO_THROW((this->*act)()) << Story();
            Frame(Below(4) == 0 ? 0.1 : 1.0 / 60);
        }
    }

    /// With empty hands, a battle must still be there to play.
    void ExpectBattleGoesOn() {
        Battle* battle = game_.Game.CurrentBattle();
        if (!battle || battle->Match().Picture()->Phase != Match::MatchPhase::Running) {
            return;
        }
        game_.Devices = {};
        for (int window = 0; window < 10 && game_.Ui.HasModal(); ++window) {
            game_.Press(Key::Escape);
        }
        battle->OpenMenu(false);
        const double before = game_.Picture().ElapsedSeconds;
        game_.Run(2);
        EXPECT_FALSE(game_.Ui.HasModal()) << Story();
        EXPECT_GT(game_.Picture().ElapsedSeconds, before) << Story();
        EXPECT_FALSE(battle->Controls.DragBox().IsActive) << Story();
        game_.Press(Key::Escape);
        game_.Run(2);
        EXPECT_TRUE(battle->Controls.IsInputReady()) << Story();
    }

private:
    int Below(std::size_t end) { return chance_.Inclusive(0, static_cast<int>(end) - 1); }
    void Note(std::string deed) {
        last_.push_back(std::move(deed));
        if (last_.size() > 12) {
            last_.erase(last_.begin());
        }
    }
    std::string Story() const {
        std::string story = "seed " + ToText(seed_) + ", deed " + ToText(deeds_) + ", after";
        for (const std::string& deed : last_) {
            story += "\n  " + deed;
        }
        return story;
    }

    void Frame(double seconds) {
        ++deeds_;
        EXPECT_NO_THROW(game_.Frame(seconds)) << Story();
        EXPECT_EQ(game_.Scene.FaultCount(), 0) << Story();
        if (Below(8) == 0) {
            game_.Ui.Draw();
        }
        game_.Devices.Gamepad.Released.reset();
        game_.Devices.Keyboard.Released.reset();
        std::erase_if(game_.Devices.Touches,
                      [](const Engine::Touch& finger) { return finger.Phase == TouchPhase::Ended; });
        for (Engine::Touch& finger : game_.Devices.Touches) {
            finger.Phase = TouchPhase::Stationary;
        }
    }

    /// Often one of the player's own, sometimes past the edge.
    Vector2 Place() {
        std::vector<Vector2> own;
        if (Battle* battle = game_.Game.CurrentBattle()) {
            for (const Input::VisibleEntity& entity : battle->Scene.Entities.GetVisibleEntities()) {
                const auto pixel = battle->Scene.Camera.TryWorldToScreen(entity.Position);
                if (pixel && entity.Team == 1) {
                    own.push_back(*pixel);
                }
            }
        }
        if (!own.empty() && Below(2) == 0) {
            return own[static_cast<std::size_t>(Below(own.size()))];
        }
        constexpr int Past = 20;
        const int x = chance_.Inclusive(-Past, static_cast<int>(game_.Size.x) + Past);
        const int y = chance_.Inclusive(-Past, static_cast<int>(game_.Size.y) + Past);
        return {x, y};
    }

    /// Holds, lets go or taps it.
    template <typename Button>
    void Push(Engine::ButtonStates<Button>& buttons, Button button) {
        const auto place = static_cast<std::size_t>(button);
        const bool wasHeld = buttons.Held[place];
        buttons.Held[place] = !wasHeld && Below(3) == 0;
        buttons.Pressed[place] = !wasHeld;
        buttons.Released[place] = !buttons.Held[place];
    }

    void Click() {
        game_.Devices.InUse = Device::Mouse;
        const Vector2 place = Place();
        game_.Devices.Mouse.Movement = place - game_.Devices.Mouse.Position;
        game_.Devices.Mouse.Position = place;
        const auto button = Below(3) == 0 ? MouseButton::Right : MouseButton::Left;
        Push(game_.Devices.Mouse, button);
        Note("mouse " + ToText(static_cast<int>(button)) + " at " + ToText(place.x) + " " + ToText(place.y));
    }

    void Type() {
        constexpr std::array Common{Key::Escape, Key::O, Key::I, Key::U, Key::B, Key::Digit1, Key::LeftControl};
        const Key key = Below(2) == 0 ? Common[static_cast<std::size_t>(Below(Common.size()))]
                                      : static_cast<Key>(Below(static_cast<std::size_t>(Key::Count)));
        Push(game_.Devices.Keyboard, key);
        Note("key " + ToText(static_cast<int>(key)));
    }

    /// Of all buttons that can be reached, except those that leave this machine.
    void PressAny() {
        std::vector<Selectable*> controls = game_.Ui.Controls();
        std::erase_if(controls, [this](const Selectable* control) {
            constexpr std::array<std::string_view, 9> Outside{
                "lobby_coop", "lobby_pvp", "account", "room", "website", "download", "privacy", "credits", "progress"};
            return !control->IsInteractable() || !game_.Ui.IsWithinReach(*control) ||
                   std::ranges::any_of(Outside, [control](std::string_view word) {
                       return control->Name().find(word) != std::string::npos;
                   });
        });
        if (!controls.empty()) {
            Selectable* control = controls[static_cast<std::size_t>(Below(controls.size()))];
            Note("button " + control->Root().Name() + "/" + control->Name());
            game_.Ui.ClickAt(control->ScreenMiddle(), Below(6) == 0 ? MouseButton::Right : MouseButton::Left);
        }
    }

    void Touch() {
        auto& fingers = game_.Devices.Touches;
        if (seed_ % 3 != 0) {
            return;
        }
        game_.Devices.InUse = Device::Touchscreen;
        if (fingers.size() < 3 && Below(2) == 0) {
            fingers.push_back({deeds_, Place(), TouchPhase::Began});
        } else if (!fingers.empty()) {
            Engine::Touch& finger = fingers[static_cast<std::size_t>(Below(fingers.size()))];
            finger.Position = Place();
            finger.Phase = Below(2) == 0 ? TouchPhase::Moved : TouchPhase::Ended;
        }
        Note("fingers: " + ToText(static_cast<int>(fingers.size())));
    }

    void UseGamepad() {
        game_.Devices.InUse = Device::Gamepad;
        game_.Devices.Gamepad.LeftStick = {Below(3) - 1, Below(3) - 1};
        game_.Devices.Gamepad.RightStick = {Below(3) - 1, Below(3) - 1};
        const auto button = static_cast<PadButton>(Below(static_cast<std::size_t>(PadButton::Count)));
        Push(game_.Devices.Gamepad, button);
        Note("gamepad " + ToText(static_cast<int>(button)));
    }

    void Speak() {
        Note("language");
        UI::SetLanguage(UI::CurrentLanguage() == UiLocale::En ? UiLocale::Ro : UiLocale::En);
    }

    void Resize() {
        constexpr std::array<Vector2, 5> Sizes{{{1280, 720}, {640, 360}, {1920, 1080}, {390, 844}, {2560, 600}}};
        game_.Size = Sizes[static_cast<std::size_t>(Below(Sizes.size()))];
        Note("size " + ToText(game_.Size.x));
    }

    void LoseFocus() {
        Note("focus lost");
        game_.Scene.FocusChanged.Raise(false);
    }

    /// One that is selected, or is looked through.
    void LoseUnit() {
        Battle* battle = game_.Game.CurrentBattle();
        if (!battle) {
            return;
        }
        const Presentation::FpsSeat* seat = battle->FirstPerson.Seat();
        const auto& selected = battle->Controls.Selection.SelectedUnits();
        if (seat || !selected.empty()) {
            Note("a unit dies");
            const auto& match = static_cast<const Hosting::LocalMatch&>(battle->Match());
            const_cast<Rules::MatchRules&>(match.Rules())
                .Combat.ApplyHazardDamage(seat ? seat->Key() : selected.front(), 1e6, Match::DamageCause::Cannon, {});
        }
    }

    void GoElsewhere() {
        Battle* battle = game_.Game.CurrentBattle();
        const int way = Below(12);
        if (way == 0 && battle) {
            Note("give up");
            battle->Match().Forfeit();
        } else if (way == 1 || (!battle && way < 6)) {
            Note("another match");
            const MatchKind kind = Kinds[static_cast<std::size_t>(Below(Kinds.size()))];
            game_.Game.Play(*Hosting::MatchRequest::TryNormalize(kind, "temperate", 7, "normal"));
        }
    }

    const int seed_;
    RandomStream chance_;
    WindowlessGame game_;
    int deeds_ = 0;
    std::vector<std::string> last_;
};

class HastyHandsTests : public testing::TestWithParam<int> {};

/// `--gtest_random_seed=7` plays otherwise.
TEST_P(HastyHandsTests, BreakNothing) {
    HastyHands hands(GetParam() + 4 * GTEST_FLAG_GET(random_seed));
    hands.Do(150);
    hands.ExpectBattleGoesOn();
}

INSTANTIATE_TEST_SUITE_P(Seeds, HastyHandsTests, testing::Range(1, 5));

}  // namespace
}  // namespace Ordovan::Bootstrap
