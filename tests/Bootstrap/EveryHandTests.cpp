/*
 * Plays the game without a window and checks that fingers, thumbs and a gamepad can use what it
 * shows. The helpers walk the tree of elements and compare rectangles and typeset words with fixed
 * limits. A test sets the device in use, the size and often the safe area, runs the game for a
 * moment so that the layout can follow, and then measures. A touch is a list in Devices.Touches
 * that a frame reads, so each phase needs a frame of its own and the list is cleared afterwards.
 * Tests that switch to Romanian put English back.
 */
#include <gtest/gtest.h>
#include <set>

#include "Bootstrap/Recruit.h"
#include "Bootstrap/WindowlessGame.h"
#include "Engine/Ui/Controls/ScrollView.h"
#include "Engine/Ui/Text/TextBlock.h"
#include "UI/Language/Language.h"

namespace Ordovan::Bootstrap {
namespace {

using Engine::Element;
using Engine::PadButton;
using Engine::Rectangle;
using Engine::Selectable;
using Engine::Vector2;

/// In points: what a browser calls a pixel.
struct Phone {
    const char* Name;
    Vector2 Size;
    /// Taken from the left edge.
    float Notch;
};
// The order matters: two tests take Phones[1] and Phones[2] as the phones that are held sideways.
// Just the third entry has a notch, so it is the one that tells whether panels keep clear of the
// left edge.
constexpr Phone Phones[] = {{"smallest phone", {640, 304}, 0},
                            {"small phone", {667, 375}, 0},
                            {"phone", {844, 390}, 47},
                            {"upright phone", {390, 844}, 0},
                            {"tablet", {1180, 820}, 0}};

// Rectangles overlap when they do so along both axes by more than one point, so neighbours that
// share an edge or are rounded into each other pass. If a ends at 100, a b that begins at 99 is
// beside it (99 + 1 is not below 100), while one that begins at 98 overlaps.
bool Overlap(const Rectangle& a, const Rectangle& b) {
    constexpr float Shared = 1;
    return a.X + Shared < b.X + b.Width && b.X + Shared < a.X + a.Width && a.Y + Shared < b.Y + b.Height &&
           b.Y + Shared < a.Y + a.Height;
}

/// What stands on the screen, each with its canvas.
std::vector<std::pair<std::string, Rectangle>> PanelsOf(const Engine::UserInterface& ui) {
    std::vector<std::pair<std::string, Rectangle>> panels;
    for (Engine::Canvas* canvas : ui.Canvases()) {
        // The safe area is an element of its own and can be switched off while its canvas stays
        // on, so both are asked.
        if (!canvas->IsSelfActive() || !canvas->SafeArea().IsSelfActive()) {
            continue;
        }
        for (const auto& panel : canvas->SafeArea().Children()) {
            const Rectangle place = panel->ScreenBounds();
            // A panel without a pointer target and without an active child is an empty frame: it
            // shows nothing and takes no taps, so it may lie over others.
            const bool isSeen =
                panel->IsPointerTarget() ||
                std::ranges::any_of(panel->Children(), [](const auto& child) { return child->IsSelfActive(); });
            if (panel->IsSelfActive() && isSeen && place.Width > 0 && place.Height > 0) {
                // The name joins canvas and panel, as in "Sidebar/Room", which a test below
                // compares by this very text.
                panels.emplace_back(canvas->Name() + "/" + panel->Name(), place);
            }
        }
    }
    return panels;
}

/// Every word can be read, and all of it.
void ExpectLetters(Engine::UserInterface& ui, const Element& element, const std::string& when) {
    // Whatever lies below a hidden element is left out with it, since the walk ends here.
    if (!element.IsSelfActive()) {
        return;
    }
    const auto* label = dynamic_cast<const Engine::Label*>(&element);
    if (label && !label->GetText().empty()) {
        constexpr float Smallest = 11;
        // Sets the words again in the label's own style and size, so that the checks below see the
        // font that was chosen, the lines that fit and the words that had to be broken.
        const Engine::TextBlock block = Typeset(ui.Fonts(), label->GetText(), label->Style(), 1, label->Size());
        EXPECT_GE(block.Font->Pixels(), Smallest) << when << ": " << label->GetText();
        // Whole means that no line was dropped, no word was split and the widest line goes at most
        // 2 points beyond the label.
        const bool isWhole = block.ShownLines == block.Text.Lines.size() && !block.Text.BrokeWord &&
                             block.Text.Width() <= label->Size().x + 2;
        EXPECT_TRUE(isWhole) << when << ": " << element.Root().Name() << "/" << element.Parent()->Name() << "/"
                             << element.Name() << " has no room for " << label->GetText();
        // A label that was squeezed flat still has its words, but they run over its neighbours.
        // With a font of 20 pixels it has to be at least 16 points high.
        EXPECT_GE(label->Size().y, 0.8f * block.Font->Pixels())
            << when << ": " << element.Root().Name() << " lays others over " << label->GetText();
    }
    for (const auto& child : element.Children()) {
        ExpectLetters(ui, *child, when);
    }
}

/// With all that it stands on; a list may be longer than what it shows.
void ExpectOnScreen(const Rectangle& screen, const Element& control, const std::string& when) {
    const Element* part = &control;
    // The loop goes on to the root, so `part` ends as the outermost list around the control, or
    // stays the control if there is none. What a list holds may be scrolled out of view, so the
    // check begins at the list itself.
    for (const Element* around = control.Parent(); around; around = around->Parent()) {
        part = dynamic_cast<const Engine::ScrollView*>(around) ? around : part;
    }
    for (; part; part = part->Parent()) {
        // Each parent is measured too, because a control can be on the screen while the panel that
        // it stands on sticks out. There is no slack here, and the screen is taken to begin at 0,
        // 0.
        const Rectangle place = part->ScreenBounds();
        EXPECT_TRUE(place.X >= 0 && place.Y >= 0 && place.X + place.Width <= screen.Width &&
                    place.Y + place.Height <= screen.Height)
            << when << ": " << part->Name() << " around " << control.Root().Name() << "/" << control.Name()
            << " leaves the screen: " << place.X << ' ' << place.Y << ' ' << place.Width << ' ' << place.Height;
    }
}

/// Large enough for a finger, with words that can be read.
void ExpectControls(Engine::UserInterface& ui, const std::string& when) {
    for (const Selectable* control : ui.Controls()) {
        // Controls that can't be reached now, such as those under a window, are not measured.
        if (ui.IsWithinReach(*control)) {
            // The root is the canvas, so its bounds stand for the whole screen, notch included.
            ExpectOnScreen(control->Root().ScreenBounds(), *control, when);
            constexpr float Long = 44;
            constexpr float Short = 34;
            // The shorter side needs 34 points and the longer one 44, whichever way the control
            // lies: 34 x 44 and 44 x 34 pass, 40 x 40 fails because its longer side is too short.
            const auto [less, more] = std::minmax({control->ScreenBounds().Width, control->ScreenBounds().Height});
            EXPECT_TRUE(less >= Short && more >= Long)
                << when << ": " << control->Root().Name() << "/" << control->Name() << " " << less << " x " << more;
        }
    }
    // Words are checked on each canvas, not just on controls, so plain labels count as well.
    for (const Engine::Canvas* canvas : ui.Canvases()) {
        ExpectLetters(ui, *canvas, when);
    }
}

// Checks the screen as it stands: first that the panels keep to the safe area and apart from each
// other, then the controls and words through ExpectControls. It runs no frame, so the caller has
// to let the layout settle before.
void ExpectRoomForFingers(Engine::UserInterface& ui, const std::string& when) {
    const auto panels = PanelsOf(ui);
    const Rectangle safe = ui.SafeArea();
    for (std::size_t i = 0; i < panels.size(); ++i) {
        const auto& [name, place] = panels[i];
        // Rounding may cost a point at the top, right and bottom. The left side gets none, since
        // the notch is there.
        EXPECT_TRUE(place.X >= safe.X && place.Y >= safe.Y - 1 && place.X + place.Width <= safe.X + safe.Width + 1 &&
                    place.Y + place.Height <= safe.Y + safe.Height + 1)
            << when << ": " << name << " leaves the screen";
        // Comparing with the earlier panels alone meets each pair once, and no panel with itself.
        for (std::size_t j = 0; j < i; ++j) {
            EXPECT_FALSE(Overlap(place, panels[j].second)) << when << ": " << name << " and " << panels[j].first;
        }
    }
    ExpectControls(ui, when);
}

/// In whatever the player does there.
void ExpectRoomIn(WindowlessGame& game, const std::string& where) {
    // Half a second passes before each look, so that panels which open or move after a change have
    // found their place.
    const auto expectRoom = [&](const std::string& doing) {
        game.Run(0.5);
        ExpectRoomForFingers(game.Ui, where + doing);
    };
    expectRoom("looking");
    Input::PlayerControls& controls = game.Fight().Controls;
    // Not each kind of match has to start with a harvester or a yard; the steps that need one are
    // passed over without it.
    if (const auto* harvester = game.FindOwn("Harvester")) {
        controls.Selection.SelectUnits({harvester->Key}, false);
        expectRoom("commanding");
        controls.Selection.SaveGroup(1);
        expectRoom("grouping");
    }
    if (const auto* yard = game.FindOwn("ConstructionYard")) {
        controls.Selection.SelectBuilding(yard->Key);
        expectRoom("building");
    }
    // Nothing stays selected from here on, so the menus are measured without the panel of a
    // selected building.
    controls.Selection.Clear();
    // menuBuildings comes last, so its tab is the open one when PowerPlant is pressed below.
    for (const std::string_view menu :
         {"menuDefenses", "menuInfantry", "menuVehicles", "menuAircraft", "menuBuildings"}) {
        game.Ui.FindControl(menu)->Submit();
        expectRoom(std::string(menu));
    }
    game.Ui.FindControl("PowerPlant")->Submit();
    expectRoom("placing");
    // While placing, the pointer marks where the building would stand. If a panel lay over that
    // spot, the player couldn't see what is about to be placed.
    EXPECT_FALSE(game.Ui.IsOverInterface(controls.PointerPosition())) << where << "a panel hides what is placed";
    // The same game goes through this for the next phone, which has to begin without a building in
    // hand.
    controls.DropTool();
}

// Four kinds, two languages and five phones make 40 rounds of ExpectRoomIn. One game serves the
// ten rounds of its kind, so the layout also has to follow when size and language change in a
// running battle.
TEST(EveryHandTests, PhonesHaveRoomForFingers) {
    for (const Match::MatchKind kind :
         {Match::MatchKind::Normal, Match::MatchKind::Training, Match::MatchKind::Blitz, Match::MatchKind::Sandbox}) {
        WindowlessGame game(kind);
        game.Devices.InUse = Engine::Device::Touchscreen;
        // Sandbox() is null in matches of other kinds.
        if (Match::SandboxTools* tools = game.Fight().Match().Sandbox()) {
            // With every superweapon.
            SandboxOptionsDefinition options = tools->Options();
            // The options are read, changed in one place and handed back, so the others stay as
            // they were.
            options.UnlockTech = true;
            tools->TrySetOptions(options);
        }
        if (const auto* refinery = game.FindOwn("Refinery")) {
            // With a queue.
            for (int i = 0; i < 3; ++i) {
                // Three orders at one refinery leave some waiting behind the first, so the queue
                // takes its room on the screen too.
                game.Fight().Match().Submit(Match::CommandKind::ProduceUnit,
                                            Match::Payload::Production{refinery->Key, "Harvester"});
            }
        }
        for (const UiLocale language : {UiLocale::En, UiLocale::Ro}) {
            UI::SetLanguage(language);
            for (const Phone& phone : Phones) {
                game.Size = phone.Size;
                // The safe area begins to the right of the notch and loses that width: on the
                // phone with a notch of 47, it goes from 47 and is 844 - 47 = 797 wide.
                game.Ui.SetSafeArea({phone.Notch, 0, phone.Size.x - phone.Notch, phone.Size.y});
                ExpectRoomIn(game, std::string(phone.Name) + ", kind " + std::to_string(static_cast<int>(kind)) +
                                       (language == UiLocale::Ro ? ", Romanian, " : ", English, "));
            }
        }
        UI::SetLanguage(UiLocale::En);
    }
}

// Measures two languages, four sizes, both ways of holding them and two menus, 32 layouts in all,
// with a damaged refinery selected. The buttons to sell, repair and rally have to be there each
// time and keep clear of the other panels.
TEST(EveryHandTests, OnUprightPhonesADamagedRefineryLeavesTheMapFree) {
    WindowlessGame game;
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Run(0.5);
    const Match::EntityKey refinery = game.FindOwn("Refinery")->Key;
    // The cast isn't checked at run time: it relies on the game's default match being a
    // LocalMatch, whose rules can be reached.
    const auto& match = static_cast<const Hosting::LocalMatch&>(game.Fight().Match());
    Match::EntityState damaged = match.Rules().State().TryGetEntity(refinery).value();
    damaged.HitPoints = 1;
    // The match hands out its rules as const. The test casts that away to write the damage
    // straight into the state, as no order of a player could set hit points to 1.
    const_cast<Rules::MatchRules&>(match.Rules()).Authority.TryUpdateEntity(damaged);
    game.Fight().Controls.Selection.SelectBuilding(refinery);
    for (const UiLocale language : {UiLocale::En, UiLocale::Ro}) {
        UI::SetLanguage(language);
        for (const Vector2 size : {Vector2(360, 640), {375, 667}, {390, 844}, {412, 732}}) {
            // The turned size goes first and the upright one last, so the part about placing below
            // runs on an upright phone.
            for (const Vector2 turned : {Vector2(size.y, size.x), size}) {
                game.Size = turned;
                for (const char* menu : {"menuBuildings", "menuInfantry"}) {
                    game.Ui.FindControl(menu)->Submit();
                    game.Run(0.3);
                    const std::string when = ToText(turned.x) + " wide, " + menu;
                    ExpectControls(game.Ui, when);
                    for (const char* action : {"sellHint", "repair", "rallyHint"}) {
                        const Rectangle button = game.Ui.FindControl(action)->ScreenBounds();
                        for (const auto& [panel, place] : PanelsOf(game.Ui)) {
                            // Sidebar/Room is the one panel that may share its place with these
                            // buttons; they are compared with each of the others.
                            EXPECT_FALSE(panel != "Sidebar/Room" && Overlap(button, place))
                                << when << ": " << action << " and " << panel;
                        }
                    }
                }
            }
            game.Ui.FindControl("menuBuildings")->Submit();
            game.Ui.FindControl("PowerPlant")->Submit();
            game.Run(0.3);
            // The rectangle is kept as a value because the button goes away with the tool. Only
            // after that does sellHint take its place, and the two are compared across time: a
            // second tap on the old spot must not hit it.
            const Rectangle place = game.Ui.FindControl("placeConfirm")->ScreenBounds();
            game.Fight().Controls.DropTool();
            game.Run(0.3);
            EXPECT_FALSE(Overlap(place, game.Ui.FindControl("sellHint")->ScreenBounds()))
                << ToText(size.x) << " wide: who taps once more than needed to place something sells the refinery";
        }
    }
    UI::SetLanguage(UiLocale::En);
}

/// No panel covers the place.
void ExpectSight(WindowlessGame& game, const Match::WorldPosition& place, const std::string& when) {
    EXPECT_TRUE(game.IsInSight(place)) << when;
}

TEST(EveryHandTests, NoPanelCoversWhomALessonSendsAndWhere) {
    WindowlessGame game(Match::MatchKind::Training);
    Match::TrainingLesson& lesson = *game.Fight().Match().Lesson();
    Presentation::RtsCamera& camera = game.Fight().Scene.Camera;
    // Checks one size of screen from four sides. Each turn adds 90 degrees, so after the fourth
    // the camera has gone round once and the next phone begins from the same direction.
    const auto look = [&](const std::string& device) {
        // The eye keeps a screen size of its own, which has to match the game's before places are
        // projected onto the screen.
        camera.Eye().ScreenSize = game.Size;
        for (int turn = 0; turn < 4; ++turn) {
            const std::string when = device + ", turned " + std::to_string(90 * turn);
            camera.ApplyRotation(90);
            // The view goes to the origin first, so that what is seen after the retry doesn't
            // depend on where the last round left it.
            camera.SetTarget({});
            ASSERT_TRUE(lesson.RequestRetry(lesson.Snapshot().Attempt));
            game.Run(1);
            ExpectSight(game, lesson.Anchors()->Target, when + ": the target");
            // The squad and the target only have to fit together on a screen that is wider than
            // high. On an upright one, the target is enough.
            if (game.Size.x > game.Size.y) {
                ExpectSight(game, lesson.Anchors()->Squad, when + ": the squad");
            }
            // A selected unit brings its own panels, which may cover what was free a second ago,
            // so the target is checked again.
            game.Fight().Controls.Selection.SelectUnits({lesson.Snapshot().Scenario.MarkedUnit}, false);
            game.Run(1);
            ExpectSight(game, lesson.Anchors()->Target, when + ": the target, once somebody is selected");
        }
    };
    game.Run(0.5);
    ExpectSight(game, lesson.Anchors()->Squad, "at first");
    ExpectSight(game, lesson.Anchors()->Target, "at first");
    game.Fight().Controls.Selection.SelectUnits({lesson.Snapshot().Scenario.MarkedUnit}, false);
    game.Run(0.5);
    // Selecting the marked unit has to bring the lesson to step 2 before the rounds begin;
    // otherwise they would look at another goal.
    ASSERT_EQ(lesson.Snapshot().CurrentStep(), 2);
    look("mouse");
    game.Devices.InUse = Engine::Device::Touchscreen;
    for (const Phone& phone : Phones) {
        game.Size = phone.Size;
        game.Ui.SetSafeArea({phone.Notch, 0, phone.Size.x - phone.Notch, phone.Size.y});
        game.Run(0.5);
        look(phone.Name);
    }
}

// When squad and target are both in sight, selecting the unit moves the lesson on to step 2, but
// the camera has to stay where the player left it.
TEST(EveryHandTests, ALessonLeavesTheViewToAFingerThatSeesItsNextGoal) {
    WindowlessGame game(Match::MatchKind::Training);
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Size = {844, 390};
    game.Run(0.5);
    Match::TrainingLesson& lesson = *game.Fight().Match().Lesson();
    Presentation::RtsCamera& camera = game.Fight().Scene.Camera;
    camera.Eye().ScreenSize = game.Size;
    camera.SetTarget({});
    ASSERT_TRUE(lesson.RequestRetry(lesson.Snapshot().Attempt));
    game.Run(1);
    ExpectSight(game, lesson.Anchors()->Squad, "the squad");
    ExpectSight(game, lesson.Anchors()->Target, "the target");
    const Engine::Vector3 before = camera.GroundTarget();
    game.Fight().Controls.Selection.SelectUnits({lesson.Snapshot().Scenario.MarkedUnit}, false);
    game.Run(3);
    EXPECT_EQ(lesson.Snapshot().CurrentStep(), 2);
    // Compared exactly, after three seconds: even a slow drift towards the goal would fail.
    EXPECT_EQ(camera.GroundTarget(), before);
}

TEST(EveryHandTests, NothingCoversTheBarracksThatALessonAskedFor) {
    for (const Phone& phone : Phones) {
        // Each phone gets a new game, because the barracks can be asked for just once in a lesson.
        WindowlessGame game(Match::MatchKind::Training);
        game.Devices.InUse = Engine::Device::Touchscreen;
        game.Size = phone.Size;
        game.Run(0.5);
        Recruit(game.Fight().Match());
        game.Run(1);
        ASSERT_TRUE(game.FindOwn("Barracks")) << phone.Name;
        ExpectSight(game, game.FindOwn("Barracks")->Position, phone.Name);
    }
}

// Plays a lesson up to step 6 on two phones held sideways, and after each step looks whether its
// subject is in sight although a menu was open. The steps build on one another, so their order
// can't be changed.
TEST(EveryHandTests, OnAPhoneNoMenuCoversWhatALessonSpeaksOf) {
    for (const Phone& phone : {Phones[1], Phones[2]}) {
        WindowlessGame game(Match::MatchKind::Training);
        game.Devices.InUse = Engine::Device::Touchscreen;
        game.Size = phone.Size;
        game.Fight().Scene.Camera.Eye().ScreenSize = phone.Size;
        game.Run(0.5);
        Match::PlayedMatch& match = game.Fight().Match();
        const Match::TrainingLesson& lesson = *match.Lesson();
        const auto reach = [&](int step) {
            // Waits at most 400 times half a second, 200 seconds of play, and stops as soon as the
            // step is reached. The check after it also fails when the lesson has gone past the
            // step. It ends just this lambda, not the test.
            for (int i = 0; i < 400 && lesson.Snapshot().CurrentStep() < step; ++i) {
                game.Run(0.5);
            }
            ASSERT_EQ(lesson.Snapshot().CurrentStep(), step) << phone.Name;
        };
        // Kept from the first step, so the unit and the target stay known however the snapshot
        // changes later.
        const Match::TrainingScenario scenario = lesson.Snapshot().Scenario;
        game.Fight().Controls.Selection.SelectUnits({scenario.MarkedUnit}, false);
        reach(2);
        match.Submit(Match::CommandKind::AttackTarget,
                     Match::Payload::UnitsTarget{{scenario.MarkedUnit.Id}, scenario.Target});
        reach(3);

        game.Ui.FindControl("menuBuildings")->Submit();
        // The button leaves the player with barracks to place, while Recruit is given the match
        // alone and knows nothing of the menu. DropTool then puts the building in hand away, as
        // the barracks should be seen without it.
        game.Ui.FindControl("Barracks")->Submit();
        Recruit(match);
        game.Run(0.5);
        game.Fight().Controls.DropTool();
        game.Run(0.5);
        ASSERT_TRUE(game.FindOwn("Barracks")) << phone.Name;
        ExpectSight(game, game.FindOwn("Barracks")->Position, std::string(phone.Name) + ": the barracks");

        reach(4);
        game.Run(0.5);
        ExpectSight(game, game.FindOwn("Refinery")->Position, std::string(phone.Name) + ": the refinery");

        reach(5);
        Selectable& menu = *game.Ui.FindControl("menuInfantry");
        menu.Submit();
        // A finger goes down on the tab and stays there while the lesson reaches step 6. Began has
        // to be seen by one frame before the phase becomes Stationary, or the touch would have no
        // beginning.
        game.Devices.Touches = {{1, menu.ScreenMiddle(), Engine::TouchPhase::Began}};
        game.Frame();
        game.Devices.Touches.front().Phase = Engine::TouchPhase::Stationary;
        Recruit(match);
        reach(6);
        game.Run(0.5);
        EXPECT_TRUE(game.Ui.FindControl("Minigunner")) << phone.Name << ": it closes below a finger";
        // Cancelled takes the finger away without a tap, so the tab isn't pressed once more. After
        // that the menu no longer has a reason to stay, and the outpost has 2.5 seconds to come
        // into sight.
        game.Devices.Touches.front().Phase = Engine::TouchPhase::Cancelled;
        game.Frame();
        game.Devices.Touches.clear();
        game.Run(2.5);
        ExpectSight(game, lesson.Anchors()->Outpost, std::string(phone.Name) + ": the outpost");
        const auto units = game.Fight().Controls.Selecting.OwnUnits();
        // One minigunner in sight is enough; the others may stand elsewhere.
        EXPECT_TRUE(std::ranges::any_of(units, [&](const auto& unit) {
            return unit.second->DefinitionId == "Minigunner" && game.IsInSight(unit.second->Position);
        })) << phone.Name;
    }
}

TEST(EveryHandTests, APhoneCutsNoOrderInTwo) {
    for (const Phone& phone : {Phones[1], Phones[2]}) {
        WindowlessGame game(Match::MatchKind::Training);
        game.Devices.InUse = Engine::Device::Touchscreen;
        game.Size = phone.Size;
        game.Run(0.5);
        game.Fight().Controls.Selection.SelectUnits({game.Fight().Match().Lesson()->Snapshot().Scenario.MarkedUnit},
                                                    false);
        game.Run(0.5);
        UI::SetLanguage(UiLocale::Ro);
        game.Run(0.5);
        const Element& orders = *game.Ui.FindControl("order_stop")->Parent();
        const Element* list = &orders;
        // Climbs from the row of orders to the list that scrolls it. The climb ends at nothing but
        // a ScrollView, so the orders have to lie in one.
        while (!dynamic_cast<const Engine::ScrollView*>(list)) {
            list = list->Parent();
        }
        const float end = list->ScreenBounds().X + list->ScreenBounds().Width;
        for (const auto& order : orders.Children()) {
            const Rectangle place = order->ScreenBounds();
            // An order is either wholly inside the right end of the list or wholly beyond it. With
            // an end at 400, buttons from 360 to 400 and from 400 to 440 pass, but one from 380 to
            // 420 is cut in two. The 0.1 is for rounding.
            EXPECT_TRUE(!order->IsSelfActive() || place.X >= end || place.X + place.Width <= end + 0.1f)
                << phone.Name << ": " << order->Name();
        }
        UI::SetLanguage(UiLocale::En);
    }
}

/// Everything that lies over a battle or comes before and after one.
void ExpectRoomInWindows(UiLocale language) {
    WindowlessGame game;
    UI::SetLanguage(language);
    game.Devices.InUse = Engine::Device::Touchscreen;
    // Waits before pressing, so that a window which has just opened or closed has its controls,
    // and after it, so that the next look finds the new one. A name that isn't there ends the
    // lambda before it is used.
    const auto press = [&](std::string_view name) {
        game.Run(0.3);
        Selectable* control = game.Ui.FindControl(name);
        ASSERT_TRUE(control) << name;
        control->Submit();
        game.Run(0.3);
    };
    const auto expectRoom = [&](const std::string& where) {
        for (const Phone& phone : Phones) {
            game.Size = phone.Size;
            game.Ui.SetSafeArea({phone.Notch, 0, phone.Size.x - phone.Notch, phone.Size.y});
            game.Run(0.3);
            ExpectControls(
                game.Ui, std::string(phone.Name) + (language == UiLocale::Ro ? ", Romanian, " : ", English, ") + where);
        }
    };
    // For buttons that open a window over the present one: press, measure on each phone, and close
    // with Escape, which has to bring back the screen that holds the next button.
    const auto expectRoomBehind = [&](std::initializer_list<const char*> names) {
        for (const char* name : names) {
            press(name);
            expectRoom(name);
            game.Press(Engine::Key::Escape);
        }
    };
    game.Run(0.5);
    game.Fight().OpenMenu(true);
    expectRoom("pause");
    expectRoomBehind({"help_title", "hub_settings", "hub_leave_match"});
    // The menu is closed first, so that the result comes up over the battle and not over the
    // pause. It then gets four seconds to appear.
    game.Fight().OpenMenu(false);
    game.Fight().Match().Forfeit();
    game.Run(4);
    expectRoom("result");
    // Escape leaves the result for the lobby, where the buttons named hub_ are.
    game.Press(Engine::Key::Escape);
    // These are pressed one after another without Escape, since each one replaces what the one
    // before it showed.
    for (const char* name : {"hub_training", "hub_ai", "hub_blitz", "hub_sandbox"}) {
        press(name);
        expectRoom(name);
    }
    expectRoomBehind({"lobby_coop", "hub_settings", "help_title"});
}

TEST(EveryHandTests, WindowsHaveRoomForFingers) {
    ExpectRoomInWindows(UiLocale::En);
    ExpectRoomInWindows(UiLocale::Ro);
    // The language doesn't belong to a game and outlives it, so the tests that follow would
    // otherwise start in Romanian.
    UI::SetLanguage(UiLocale::En);
}

TEST(EveryHandTests, TheTableOfScoresFitsTheNarrowestPhone) {
    WindowlessGame game;
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Size = {360, 640};
    // The table of scores is on the screen while the menu is open.
    game.Fight().OpenMenu(true);
    for (const UiLocale language : {UiLocale::En, UiLocale::Ro}) {
        UI::SetLanguage(language);
        game.Run(0.3);
        const auto canvases = game.Ui.Canvases();
        // The canvas is looked up by its name and used at once, so it has to exist; the table is
        // the first panel in its safe area.
        const Element& table =
            *(*std::ranges::find(canvases, "Score", &Engine::Canvas::Name))->SafeArea().Children().front();
        ExpectLetters(game.Ui, table, "scores");
        // The title goes across the table, so its right edge is the limit for the last cell of
        // each row. Children without cells of their own, as a plain label, are passed over.
        const Rectangle title = table.Children().front()->ScreenBounds();
        for (const auto& row : table.Children()) {
            if (!row->Children().empty()) {
                const Rectangle last = row->Children().back()->ScreenBounds();
                EXPECT_LE(last.X + last.Width, title.X + title.Width);
            }
        }
    }
    UI::SetLanguage(UiLocale::En);
}

TEST(EveryHandTests, OtherPanelsMakeRoomForTheMenuOfAPhone) {
    WindowlessGame game;
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Run(0.5);
    // The selected yard and the open menu of defenses fill the screen before the loop. They are
    // set up once, so each phone also tests whether they came back after the menu of the phone
    // before.
    game.Fight().Controls.Selection.SelectBuilding(game.FindOwn("ConstructionYard")->Key);
    game.Ui.FindControl("menuDefenses")->Submit();
    for (const Phone& phone : Phones) {
        game.Size = phone.Size;
        game.Ui.SetSafeArea({phone.Notch, 0, phone.Size.x - phone.Notch, phone.Size.y});
        game.Fight().OpenMenu(true);
        game.Run(0.3);
        // If a panel of the battle stayed under the pause menu, the two would overlap and be named
        // here.
        ExpectRoomForFingers(game.Ui, std::string(phone.Name) + ", paused");
        game.Fight().OpenMenu(false);
        game.Run(0.3);
        EXPECT_TRUE(game.Ui.FindControl("menuDefenses")) << "they come back";
    }
}

TEST(EveryHandTests, WhatAFingerPlacesWaitsBehindTheMenu) {
    WindowlessGame game;
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Run(0.5);
    // The power plant is chosen once and has to stay in hand through five sizes, pauses and stray
    // taps.
    game.Ui.FindControl("PowerPlant")->Submit();
    for (const Phone& phone : Phones) {
        game.Size = phone.Size;
        game.Ui.SetSafeArea({phone.Notch, 0, phone.Size.x - phone.Notch, phone.Size.y});
        game.Run(0.3);
        // Read anew for each phone, after the layout has settled, because a change of size moves
        // the pointer too.
        const Vector2 before = game.Fight().Controls.PointerPosition();
        game.Fight().OpenMenu(true);
        game.Run(0.3);
        ExpectRoomForFingers(game.Ui, std::string(phone.Name) + ", placing and paused");
        // Beside the menu.
        for (const Engine::TouchPhase phase : {Engine::TouchPhase::Began, Engine::TouchPhase::Ended}) {
            // The tap lands in the top left corner, 5 points inside the safe area; beside a notch
            // of 47 that is at 52, 5. While the menu is open it may neither move the building nor
            // put it away.
            game.Devices.Touches = {{0, {phone.Notch + 5, 5}, phase}};
            game.Frame();
        }
        game.Devices.Touches.clear();
        game.Fight().OpenMenu(false);
        game.Run(0.3);
        EXPECT_EQ(game.Fight().Controls.PointerPosition(), before) << phone.Name;
        EXPECT_TRUE(game.Ui.FindControl("placeConfirm")) << phone.Name;
    }
}

TEST(EveryHandTests, TheSmallestPhoneShowsTheWholePauseMenu) {
    WindowlessGame game;
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Size = {640, 304};
    game.Run(0.5);
    game.Fight().OpenMenu(true);
    game.Run(0.2);
    const Selectable* last = game.Ui.FindControl("hub_leave_match");
    ASSERT_TRUE(last);
    // ExpectOnScreen climbs from this button to the root, so the menu around it has to fit into
    // 640 x 304 as well.
    ExpectOnScreen({0, 0, 640, 304}, *last, "pause");
}

// Typing happens before the touchscreen is in use. The first touch makes the lobby larger, and the
// name in the field has to survive that.
TEST(EveryHandTests, AFirstTouchTakesNothingAwayThatWasTyped) {
    WindowlessGame game;
    game.Game.ShowLobby();
    game.Run(0.2);
    const float before = game.Ui.FindControl("hub_start_ai")->Size().y;
    game.Ui.FindControl("lobby_coop")->Submit();
    game.Run(0.2);
    auto* name = dynamic_cast<Engine::InputField*>(game.Ui.FindControl("account_name"));
    ASSERT_TRUE(name);
    name->SetText("anna");
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Run(0.5);
    // Looked up again, since the change for fingers may have put another field in place of the
    // first; the old pointer is not used any more.
    name = dynamic_cast<Engine::InputField*>(game.Ui.FindControl("account_name"));
    ASSERT_TRUE(name);
    EXPECT_EQ(name->GetText(), "anna");
    game.Ui.FindControl("account_close")->Submit();
    game.Run(0.5);
    // The height from the time of the mouse is the measure: the button has to have grown, or the
    // test would have seen no change at all.
    EXPECT_GT(game.Ui.FindControl("hub_start_ai")->Size().y, before) << "now there is room for fingers";
}

// The touch comes at two moments while a second battle loads: after a single frame, or as soon as
// the battle's node exists but isn't the current one yet. In both cases the buttons of the new
// battle have to be made for fingers.
TEST(EveryHandTests, AFirstTouchWhileABattleLoadsMakesRoomForFingers) {
    for (const bool isLate : {false, true}) {
        WindowlessGame game;
        // Measured in the first battle, before there was a touch.
        const float before = game.Ui.FindControl("menuInfantry")->Size().x;
        game.Game.Play(*Hosting::MatchRequest::TryNormalize(Match::MatchKind::Normal, "desert", 8, "easy"));
        // The early case runs the body once, because its condition fails at once. The late case
        // goes on frame by frame until a Battle is found in the tree.
        do {
            game.Frame();
        } while (isLate && game.Game.GetNode().FindAll<Battle>().empty());
        // Makes sure that loading isn't over; otherwise the touch would come too late to test it.
        ASSERT_FALSE(game.Game.CurrentBattle());
        game.Devices.InUse = Engine::Device::Touchscreen;
        game.WaitForBattle();
        game.Frame();
        EXPECT_GT(game.Ui.FindControl("menuInfantry")->Size().x, before) << (isLate ? "late" : "early");
    }
}

/// The numbers on the pictures of the units that are selected.
std::vector<std::string> CountsOn(const Element& element) {
    std::vector<std::string> counts;
    for (const auto& child : element.Children()) {
        if (!child->IsSelfActive()) {
            continue;
        }
        const auto* label = dynamic_cast<const Engine::Label*>(child.get());
        // A number counts only when its label lies directly in an element called Portrait, which
        // keeps other labels of the panel out. The walk goes in the order of the children, so the
        // numbers come out as they are arranged.
        if (label && element.Name() == "Portrait") {
            counts.push_back(label->GetText());
        }
        std::ranges::copy(CountsOn(*child), std::back_inserter(counts));
    }
    return counts;
}

TEST(EveryHandTests, APhoneShowsEveryKindThatIsSelected) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Size = {844, 390};
    game.Run(0.5);
    const Match::WorldPosition home = game.FindOwn("ConstructionYard")->Position;
    // Selects the player's units anew and reads the numbers from the panel. The harvester, which
    // the side already has, is left out, as it would add a number that isn't expected.
    const auto counts = [&] {
        std::vector<Match::EntityKey> units;
        for (const Input::VisibleEntity& unit : game.Fight().Scene.Entities.GetVisibleEntities()) {
            if (unit.Key.Kind == Match::EntityKind::Unit && unit.Team == 1 && unit.DefinitionId != "Harvester") {
                units.push_back(unit.Key);
            }
        }
        game.Fight().Controls.Selection.SelectUnits(units, false);
        game.Run(0.2);
        return CountsOn(game.CanvasOf("Selection"));
    };
    std::vector<std::string> expected;
    for (const char* kind :
         {"Minigunner", "MediumTank", "RocketSoldier", "HeavyTank", "Humvee", "Grenadier", "Medic"}) {
        // The first kind comes five strong and the others alone, so a number in the wrong place is
        // noticed. After three kinds the panel has to show 5, 1, 1, and at the end a 5 and six
        // times 1.
        const int count = expected.empty() ? 5 : 1;
        game.Fight().Match().Sandbox()->TrySpawn(kind, Match::SandboxSpawnSide::Own, count, home);
        game.Run(0.5);
        expected.push_back(std::to_string(count));
        EXPECT_EQ(counts(), expected) << kind;
    }
}

/// The first that begins like this, of those that `element` shows.
const Engine::Label* FindLabel(const Element& element, std::string_view start) {
    const auto* label = dynamic_cast<const Engine::Label*>(&element);
    if (!element.IsSelfActive()) {
        return nullptr;
    }
    if (label && label->GetText().starts_with(start)) {
        return label;
    }
    for (const auto& child : element.Children()) {
        // Goes deep before it goes on to the next child, so the first match in the order of the
        // tree wins. Null means that no visible label begins like this.
        if (const Engine::Label* found = FindLabel(*child, start)) {
            return found;
        }
    }
    return nullptr;
}

TEST(EveryHandTests, WhatAFingerAddsWithStaysInPlaceWhateverTheChosenCanDo) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Run(0.5);
    // A set keeps equal numbers once. If the button stands at the same X for all three units, one
    // entry is left; the smallest shift makes a second one.
    std::set<float> places;
    for (const char* unit : {"Medic", "MCV", "SupplyTruck"}) {
        const Match::WorldPosition yard = game.FindOwn("ConstructionYard")->Position;
        // Has to succeed, since the unit is looked up by its name and used right after.
        ASSERT_EQ(game.Fight().Match().Sandbox()->TrySpawn(unit, Match::SandboxSpawnSide::Own, 1, yard).Spawned, 1);
        game.Run(0.5);
        game.Fight().Controls.Selection.SelectUnits({game.FindOwn(unit)->Key}, false);
        game.Run(0.5);
        places.insert(game.Ui.FindControl("order_add")->ScreenBounds().X);
    }
    EXPECT_EQ(places.size(), 1u);
}

TEST(EveryHandTests, AMixedArmyLeavesRoomForItsWords) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    game.Run(0.5);
    const Match::WorldPosition home = game.FindOwn("ConstructionYard")->Position;
    for (const char* kind : {"Minigunner", "MediumTank", "RocketSoldier", "HeavyTank", "Humvee", "Medic"}) {
        game.Fight().Match().Sandbox()->TrySpawn(kind, Match::SandboxSpawnSide::Own, 1, home);
    }
    game.Run(0.5);
    game.Fight().Controls.Selecting.SelectAllOwnUnits();
    game.Run(0.2);
    // The two labels are found by how their English text begins.
    for (const char* start : {"Selected: ", "+"}) {
        const Engine::Label* label = FindLabel(game.CanvasOf("Selection"), start);
        ASSERT_TRUE(label) << start;
        // Set with the label's own width, so words that are too long show as a second line, and a
        // single word that can't be broken shows as too wide.
        const Engine::TextBlock block = Typeset(game.Ui.Fonts(), label->GetText(), label->Style(), 1, label->Size());
        EXPECT_EQ(block.Text.Lines.size(), 1u) << label->GetText();
        EXPECT_LE(block.Text.Width(), label->Size().x) << label->GetText();
    }
}

// Goes into a harvester and out again on each phone and compares three things: the panel of who is
// steered, the button to leave and the clock, which is why it needs a Blitz match.
TEST(EveryHandTests, WhoIsSteeredStandsBesideTheWayOutAndTheClock) {
    WindowlessGame game(Match::MatchKind::Blitz);
    game.Devices.InUse = Engine::Device::Touchscreen;
    for (const Phone& phone : Phones) {
        game.Size = phone.Size;
        game.Run(0.5);
        game.Fight().FirstPerson.Enter(game.FindOwn("Harvester")->Key);
        game.Run(1);
        const Element* leave = game.Ui.FindControl("act_leave");
        ASSERT_TRUE(leave) << phone.Name;
        const Rectangle panel = game.CanvasOf("First person").SafeArea().Children().front()->ScreenBounds();
        EXPECT_FALSE(Overlap(panel, leave->ScreenBounds())) << phone.Name;
        const Rectangle clock = game.CanvasOf("Blitz").SafeArea().Children().front()->ScreenBounds();
        EXPECT_FALSE(Overlap(panel, clock)) << phone.Name;
        game.Fight().FirstPerson.Leave();
        // The view needs a moment to come back from the seat before the size changes and the next
        // phone enters again.
        game.Run(1);
    }
}

TEST(EveryHandTests, AFingerOnAnAlarmLooksThere) {
    WindowlessGame game;
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Size = {844, 390};
    game.Run(0.5);
    Presentation::BattleScene& scene = game.Fight().Scene;
    const Match::WorldPosition place = game.FindOwn("Harvester")->Position;
    // The camera starts at the origin, and only the tap on the banner should take it to the
    // harvester.
    scene.Camera.SetTarget({});
    scene.Alerted.Raise({.Place = place, .Of = Presentation::BaseAlert::Victim::Harvester});
    game.Run(0.2);
    const Rectangle banner = game.CanvasOf("Alerts").SafeArea().Children().front()->ScreenBounds();
    const Vector2 middle(banner.X + banner.Width / 2, banner.Y + banner.Height / 2);
    for (const Engine::TouchPhase phase : {Engine::TouchPhase::Began, Engine::TouchPhase::Ended}) {
        game.Devices.Touches = {{0, middle, phase}};
        // Each phase gets a frame of 0.7 seconds, so this is a slow press, and it still has to
        // count.
        game.Frame(0.7);
    }
    game.Devices.Touches.clear();
    game.Run(1);
    const auto seen = scene.Camera.TryWorldToScreen(place);
    ASSERT_TRUE(seen);
    // The middle is that of WindowlessGame::Screen and not of the size set above, since this test
    // leaves the eye's own screen size alone. Sixty points of distance allow for the harvester,
    // which may have driven on.
    EXPECT_LT(glm::distance(*seen, WindowlessGame::Screen / 2.0f), 60);
}

TEST(EveryHandTests, WhatAFingerAsksTheMapIsAnsweredInFullSight) {
    WindowlessGame game;
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Size = {667, 375};
    game.Run(0.5);
    Presentation::RtsCamera& camera = game.Fight().Scene.Camera;
    const Match::WorldPosition yard = game.FindOwn("ConstructionYard")->Position;
    // At the left edge, below the buttons of the view.
    constexpr Vector2 Finger(100, 190);
    Match::WorldPosition look = yard;
    // Brings the yard below the finger by moving the view by what is still lacking: if the ground
    // there is at X 10 and the yard at 30, the view goes 20 further. One step needn't hit it
    // exactly, so it is done four times, with a second each for the camera to follow.
    for (int step = 0; step < 4; ++step) {
        const Match::WorldPosition below = *camera.TryScreenToGround(Finger);
        look.X += yard.X - below.X;
        look.Z += yard.Z - below.Z;
        camera.SetTarget(look);
        game.Run(1);
    }
    game.Devices.Touches = {{0, Finger, Engine::TouchPhase::Began}};
    game.Frame();
    game.Devices.Touches = {{0, Finger, Engine::TouchPhase::Stationary}};
    game.Run(1);
    const auto canvases = game.Ui.Canvases();
    const auto hint = std::ranges::find(canvases, "Order hint", &Engine::Canvas::Name);
    // The answer is the last child of the canvas itself, not of its safe area.
    const Element& answer = *(*hint)->Children().back();
    ASSERT_TRUE(answer.IsSelfActive());
    // Canvases that come later in the list lie above the hint, so only their panels could cover
    // it; those before it don't matter.
    for (auto above = hint + 1; above != canvases.end(); ++above) {
        for (const auto& panel : (*above)->SafeArea().Children()) {
            EXPECT_FALSE(panel->IsSelfActive() && Overlap(answer.ScreenBounds(), panel->ScreenBounds()))
                << (*above)->Name();
        }
    }
}

TEST(EveryHandTests, AFingerTakesASuperweaponToItsPlaceBeforeItFires) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Size = {667, 375};
    game.Run(0.5);
    Match::PlayedMatch& match = game.Fight().Match();
    match.Sandbox()->TrySetOptions({.Instant = true});
    const auto site = FindSite(match, "NuclearSilo");
    ASSERT_TRUE(site);
    match.Submit(Match::CommandKind::PlaceBuilding, Match::Payload::Placement{"NuclearSilo", site->X, site->Z});
    // Looks into the latest picture with each call and returns a copy, so the answer is always of
    // now. The ability has to be in the list, whether it is ready or not.
    const auto nuke = [&] {
        const auto& abilities = *game.Picture().View->OwnAbilities;
        return *std::ranges::find(abilities, "nuke", &Match::AbilitySnapshot::Ability);
    };
    // The weapon has to charge. The check in the loop ends the test after 300 seconds of play, so
    // a weapon that never gets ready can't keep it waiting for ever.
    while (!nuke().Available) {
        ASSERT_LT(game.Picture().ElapsedSeconds, 300);
        game.Run(5);
    }
    ExpectRoomForFingers(game.Ui, "with a superweapon");

    game.Ui.FindControl("nuke")->Submit();
    game.Run(0.3);
    // A whole touch: down, resting for the given time, up, and then a second in which whatever it
    // caused can happen. With 0 seconds it is a quick tap.
    const auto tap = [&](Vector2 place, double seconds = 0) {
        game.Devices.Touches = {{0, place, Engine::TouchPhase::Began}};
        game.Frame();
        game.Devices.Touches = {{0, place, Engine::TouchPhase::Stationary}};
        game.Run(seconds);
        game.Devices.Touches = {{0, place, Engine::TouchPhase::Ended}};
        game.Frame();
        game.Devices.Touches.clear();
        game.Run(1);
    };
    // Neither a quick tap nor a long press may fire. Both only carry the aim to another place, so
    // the weapon stays available after four touches.
    for (const double seconds : {0.0, 1.0}) {
        tap({300, 180}, seconds);
        tap({400, 200}, seconds);
        EXPECT_TRUE(nuke().Available) << "it only moves there";
    }
    tap(game.Ui.FindControl("placeConfirm")->ScreenMiddle());
    // Only the button that confirms has used it up.
    EXPECT_FALSE(nuke().Available);
}

/// Three taps at once, where one was enough.
void TapInHaste(WindowlessGame& game, Vector2 place) {
    // The place stays the same for all three taps, so the second and third hit whatever the first
    // one brought there. Six frames of 0.1 seconds make 0.6 seconds in all.
    for (int tap = 0; tap < 3; ++tap) {
        for (const Engine::TouchPhase phase : {Engine::TouchPhase::Began, Engine::TouchPhase::Ended}) {
            game.Devices.Touches = {{0, place, phase}};
            game.Frame(0.1);
        }
    }
    game.Devices.Touches.clear();
    game.Run(1);
}

TEST(EveryHandTests, WhoeverTapsInHasteOnlyDoesWhatTheFirstTapDoes) {
    WindowlessGame game;
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Size = {844, 390};
    game.Run(0.5);
    Input::PlayerControls& controls = game.Fight().Controls;
    const std::size_t buildings = game.Picture().Buildings->size();
    // With the refinery selected, its buttons come back as soon as the plant is placed, just where
    // the finger is still tapping.
    controls.Selection.SelectBuilding(game.FindOwn("Refinery")->Key);
    game.Ui.FindControl("menuBuildings")->Submit();
    game.Run(0.3);
    game.Ui.FindControl("PowerPlant")->Submit();
    const auto site = FindSite(game.Fight().Match(), "PowerPlant").value();
    const BuildingDefinition& plant = BuildingDefinitions::Get("PowerPlant");
    const Match::CellRectangle cells{site.X, site.Z, plant.FootprintX, plant.FootprintZ};
    // Moves the camera so that the middle of a free site lies below the pointer. Otherwise the
    // confirming tap could be refused for the ground, and the test would show nothing.
    game.Fight().Scene.Camera.HoldBelow(cells.Centre(game.Fight().Match().Map()->GridSize()),
                                        controls.PointerPosition());
    game.Run(0.5);
    // Where the refinery is sold soon after.
    const Rectangle confirm = game.Ui.FindControl("placeConfirm")->ScreenBounds();
    TapInHaste(game, {confirm.X + confirm.Width - 10, confirm.Y + 10});
    // Exactly one more: a second plant would make it two more, and a sold refinery would bring the
    // number back to where it was.
    EXPECT_EQ(game.Picture().Buildings->size(), buildings + 1);

    int orders = 0;
    controls.Orders.GroundOrderIssued = [&](const Match::WorldPosition&, bool) { ++orders; };
    // With a harvester selected, a tap that goes through to the ground would be an order. The
    // first tap closes the menu, and the other two must not become orders.
    controls.Selection.SelectUnits({game.FindOwn("Harvester")->Key}, false);
    game.Fight().OpenMenu(true);
    game.Run(0.3);
    TapInHaste(game, game.Ui.FindControl("pause_resume")->ScreenMiddle());
    EXPECT_FALSE(game.Fight().IsMenuOpen());
    EXPECT_EQ(orders, 0);
}

TEST(EveryHandTests, AFingerThatRestsOnTheSmallMapOrdersOnce) {
    WindowlessGame game(Match::MatchKind::Sandbox);
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Run(0.5);
    Input::PlayerControls& controls = game.Fight().Controls;
    controls.Selection.SelectUnits({game.FindOwn("Harvester")->Key}, false);
    std::vector<bool> attacks;
    // Notes each order with its kind, so the list tells both how many there were and whether they
    // were attacks.
    controls.Orders.GroundOrderIssued = [&](const Match::WorldPosition&, bool attack) { attacks.push_back(attack); };
    const Rectangle map = game.CanvasOf("Minimap").SafeArea().Children().front()->ScreenBounds();
    const Vector2 middle(map.X + map.Width / 2, map.Y + map.Height / 2);
    for (const bool attack : {false, true}) {
        // Set before each touch, because it speaks of the next order only. One second of resting
        // covers many frames, yet each touch may give one order, which leaves false and then true.
        controls.Orders.Next.AttackMove = attack;
        game.Devices.Touches = {{0, middle, Engine::TouchPhase::Began}};
        game.Frame();
        game.Devices.Touches = {{0, middle, Engine::TouchPhase::Stationary}};
        game.Run(1);
        game.Devices.Touches = {{0, middle, Engine::TouchPhase::Ended}};
        game.Frame();
        game.Devices.Touches.clear();
        game.Run(1);
    }
    EXPECT_EQ(attacks, (std::vector<bool>{false, true}));
}

TEST(EveryHandTests, APhoneMayBeTurnedWhileABuildingLooksForItsPlace) {
    WindowlessGame game;
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Size = {844, 390};
    game.Run(0.5);
    const float distance = game.Fight().Scene.Camera.Zoom();
    game.Ui.FindControl("menuBuildings")->Submit();
    game.Run(0.3);
    game.Ui.FindControl("PowerPlant")->Submit();
    game.Run(0.3);
    ASSERT_TRUE(game.Fight().Controls.Tool());
    // 633 of 844 is three quarters of the width and 195 of 390 half of the height. Turned, the
    // same shares are 0.75 * 390 = 292.5 and 0.5 * 844 = 422.
    game.Fight().Controls.MovePointer({633, 195});

    game.Size = {390, 844};
    game.Run(0.3);
    const Vector2 pointer = game.Fight().Controls.PointerPosition();
    EXPECT_NEAR(pointer.x, 292.5, 1) << "as far to the right as before";
    EXPECT_NEAR(pointer.y, 422, 1);
    // Zoom() is the distance of the camera here, so a larger number shows more of the map; an
    // upright screen needs that for its small width.
    EXPECT_GT(game.Fight().Scene.Camera.Zoom(), 1.5f * distance) << "else it shows half of the base";

    game.Size = {844, 390};
    game.Run(0.3);
    // Turning back restores the distance, so turning a phone again and again doesn't carry the
    // camera away.
    EXPECT_FLOAT_EQ(game.Fight().Scene.Camera.Zoom(), distance);
}

TEST(EveryHandTests, AFingerMayRestOnEverything) {
    WindowlessGame game;
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Run(0.5);
    const auto hold = [&](Vector2 place, double seconds) {
        game.Devices.Touches = {{0, place, Engine::TouchPhase::Began}};
        game.Frame();
        game.Devices.Touches = {{0, place, Engine::TouchPhase::Stationary}};
        game.Run(seconds);
        game.Devices.Touches = {{0, place, Engine::TouchPhase::Ended}};
        game.Frame();
        game.Devices.Touches.clear();
    };
    for (const std::string_view tab : {"menuDefenses", "menuInfantry", "menuBuildings"}) {
        hold(game.Ui.FindControl(tab)->ScreenMiddle(), 0.1);
        // The places are noted before anything is held, as a held control may open, close or
        // replace others; a pointer to it might not outlive that, but a place does.
        std::vector<Vector2> places;
        for (const Selectable* control : game.Ui.Controls()) {
            if (game.Ui.IsWithinReach(*control)) {
                places.push_back(control->ScreenMiddle());
            }
        }
        EXPECT_GT(places.size(), 10u);
        for (const Vector2& place : places) {
            // Long enough for whatever shows itself under a resting finger. By then something else
            // may lie at a place, which is just as welcome.
            EXPECT_NO_THROW(hold(place, 0.8)) << tab << ' ' << place.x << ' ' << place.y;
        }
    }
    EXPECT_EQ(game.Scene.FaultCount(), 0);
}

TEST(EveryHandTests, ThumbsSteerAUnit) {
    WindowlessGame game;
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Run(0.5);
    game.Fight().FirstPerson.Enter(game.FindOwn("Harvester")->Key);
    game.Run(0.8);
    const Presentation::FpsSeat* seat = game.Fight().FirstPerson.Seat();
    ASSERT_TRUE(seat);
    const Engine::Vector3 start = seat->Place();
    const Engine::Vector3 ahead = game.Fight().Scene.Camera.Eye().GetNode().Forward();
    using enum Engine::TouchPhase;
    // The left finger is the stick and the right one turns the view. Both begin, then move: 70
    // points up and 100 to the right.
    game.Devices.Touches = {{0, {90, 90}, Began}, {1, {900, 400}, Began}};
    game.Frame();
    game.Devices.Touches = {{0, {90, 160}, Moved}, {1, {1000, 400}, Moved}};
    game.Frame();
    game.Devices.Touches = {{0, {90, 160}, Stationary}, {1, {1000, 400}, Stationary}};
    // Both fingers rest for two seconds, and the unit has to keep driving although nothing moves
    // any more.
    game.Run(2);
    EXPECT_GT(glm::distance(seat->Place(), start), 1);
    // Two directions of length 1 have a product of 0.99 when they are about 8 degrees apart, so
    // the view has turned by more than that.
    EXPECT_LT(glm::dot(game.Fight().Scene.Camera.Eye().GetNode().Forward(), ahead), 0.99f);
    // A third finger comes down lower on the left and goes again. If it took over the stick, or
    // ended it, Move would no longer point ahead.
    game.Devices.Touches = {{0, {90, 160}, Stationary}, {2, {90, 20}, Began}};
    game.Frame();
    game.Devices.Touches = {{0, {90, 160}, Stationary}, {2, {90, 20}, Ended}};
    game.Frame();
    EXPECT_GT(game.Fight().FirstPerson.Fingers.Move.y, 0.5f) << "the stick has its thumb already";
    game.Devices.Touches = {{0, {90, 160}, Ended}};
    game.Frame();
    // The first thumb has gone, so the next one starts the stick afresh, this time on the banner
    // of an alarm. The banner may not swallow the touch while a unit is steered.
    game.Fight().Scene.Alerted.Raise({});
    game.Frame();
    const Rectangle alarm = game.CanvasOf("Alerts").SafeArea().Children().front()->ScreenBounds();
    game.Devices.Touches = {{0, {alarm.X + 10, alarm.Y + 10}, Began}};
    game.Frame();
    EXPECT_NE(game.Fight().FirstPerson.Fingers.Move, Vector2(0)) << "an alarm leaves the stick to the thumb";
    EXPECT_EQ(game.Scene.FaultCount(), 0);
}

TEST(EveryHandTests, OnAPhoneAGamepadAndThumbsSteerInTurn) {
    WindowlessGame game;
    game.Size = {844, 390};
    game.Devices.InUse = Engine::Device::Touchscreen;
    game.Run(0.5);
    const auto touch = [&](const Vector2& place, Engine::TouchPhase phase) {
        // Pushes of the gamepad come in between, so each touch says anew which device is in use.
        game.Devices.InUse = Engine::Device::Touchscreen;
        game.Devices.Touches = {{0, place, phase}};
        game.Frame();
    };
    game.Fight().Controls.Selection.SelectUnits({game.FindOwn("Harvester")->Key}, false);
    game.Run(0.5);
    game.Push(PadButton::Start);
    // Start takes the gamepad from the field to the buttons; the focus is then put on the one for
    // steering, and South presses it.
    game.Ui.BringGamepad(*game.Ui.FindControl("order_possess"));
    game.Push(PadButton::South);
    game.Run(1);
    const Presentation::FpsCameraRig& rig = game.Fight().FirstPerson;
    ASSERT_TRUE(rig.Seat());
    EXPECT_TRUE(game.Ui.GamepadPlays()) << "it steers, and doesn't walk among the buttons for thumbs";
    game.Push(PadButton::Start);
    ASSERT_TRUE(game.Fight().IsMenuOpen());
    // The focus comes to the menu a frame after it opened.
    game.Frame();
    ASSERT_TRUE(game.Ui.GamepadFocused());
    EXPECT_EQ(game.Ui.GamepadFocused()->Name(), "pause_resume");

    const Vector2 resume = game.Ui.FindControl("pause_resume")->ScreenMiddle();
    touch(resume, Engine::TouchPhase::Began);
    touch(resume, Engine::TouchPhase::Ended);
    EXPECT_FALSE(game.Fight().IsMenuOpen());
    game.Push(PadButton::LeftStick);
    // The gamepad was used last, so this touch also has to switch devices. It must move the stick
    // in that same frame and not be spent on the switch.
    touch({90, 160}, Engine::TouchPhase::Began);
    EXPECT_GT(rig.Fingers.Move.y, 0.5f) << "the first touch counts";
    touch({90, 160}, Engine::TouchPhase::Ended);
    game.Push(PadButton::LeftStick);
    const Vector2 leave = game.Ui.FindControl("act_leave")->ScreenMiddle();
    touch(leave, Engine::TouchPhase::Began);
    touch(leave, Engine::TouchPhase::Ended);
    // The same holds for a button: after the gamepad, one tap is enough to leave.
    EXPECT_FALSE(rig.Seat());
}

/// Every control that the player could press now can be walked to from any other.
void ExpectNoTraps(WindowlessGame& game, const std::string& where) {
    game.Frame();
    std::vector<Selectable*> all = game.Ui.Controls();
    // What is greyed out or lies behind a window can't be pressed, so nobody has to get there.
    std::erase_if(all,
                  [&](Selectable* control) { return !control->IsInteractable() || !game.Ui.IsWithinReach(*control); });
    ASSERT_FALSE(all.empty()) << where;
    // Starts from the first and the last control. A corner that can be left but not entered, or
    // entered but not left, shows from at least one side if the two starts lie on different sides
    // of it.
    for (Selectable* start : {all.front(), all.back()}) {
        std::set<Selectable*> reached{start};
        std::vector<Selectable*> open{start};
        // Searches from each control that was found in all four directions. A control is put in
        // line only when the set hadn't known it, so each is tried once and the search comes to an
        // end.
        while (!open.empty()) {
            Selectable* from = open.back();
            open.pop_back();
            for (int way = 0; way < 4; ++way) {
                // Navigate moves the focus, so it is put back before each way; otherwise the
                // second way would start from where the first one led.
                game.Ui.Focus(from);
                game.Ui.Navigate(static_cast<Engine::Direction>(way));
                if (reached.insert(game.Ui.Focused()).second) {
                    open.push_back(game.Ui.Focused());
                }
            }
        }
        for (const Selectable* control : all) {
            EXPECT_TRUE(reached.contains(const_cast<Selectable*>(control)))
                << where << ": " << control->Root().Name() << "/" << control->Name() << " " << control->Hint();
        }
    }
}

// Walks through battle, pause, settings and lobby with a gamepad alone. Start goes to the buttons,
// Select opens the menu, and East goes back by one step each time, which is why two pushes lead
// from the settings to the battle.
TEST(EveryHandTests, AGamepadReachesEverything) {
    WindowlessGame game;
    game.Devices.Gamepad.Present = true;
    game.Devices.InUse = Engine::Device::Gamepad;
    game.Run(0.5);
    game.Push(PadButton::Start);
    ASSERT_TRUE(game.Ui.GamepadFocused());
    ExpectNoTraps(game, "battle");
    game.Push(PadButton::East);
    // The search before has moved the focus about; East goes back to the field, and the selection
    // then changes what Start focuses first.
    game.Fight().Controls.Selection.SelectUnits({game.FindOwn("Harvester")->Key}, false);
    game.Run(0.5);
    game.Push(PadButton::Start);
    EXPECT_EQ(game.Ui.GamepadFocused()->Hint(), "order_attackMove") << "what those who are selected can do comes first";
    game.Push(PadButton::Select);
    ASSERT_TRUE(game.Fight().IsMenuOpen());
    EXPECT_EQ(game.Ui.GamepadFocused()->Name(), "pause_resume");
    ExpectNoTraps(game, "pause");
    game.Fight().SettingsWanted.Raise();
    ExpectNoTraps(game, "settings");
    game.Push(PadButton::East);
    ASSERT_TRUE(game.Fight().IsMenuOpen()) << "only the settings are closed";
    game.Push(PadButton::East);
    EXPECT_FALSE(game.Fight().IsMenuOpen()) << "the battle goes on";
    game.Push(PadButton::Select);
    game.Push(PadButton::Select);
    EXPECT_FALSE(game.Fight().IsMenuOpen());
    // Each in a frame of its own, but no more.
    for (const PadButton button : {PadButton::Select, PadButton::Start}) {
        // Sets the button for one frame itself instead of using Push. Select opens the menu and
        // Start closes it in the very next frame.
        game.Devices.Gamepad.Pressed.set(static_cast<std::size_t>(button));
        game.Frame();
    }
    EXPECT_FALSE(game.Fight().IsMenuOpen()) << "back in the battle, it goes on";
    // The pointer of the gamepad is laid over a button of the interface, without the focus being
    // there.
    game.Fight().Controls.MovePointer(game.Ui.FindControl("act_menu")->ScreenMiddle());
    game.Push(PadButton::South);
    EXPECT_TRUE(game.Fight().IsMenuOpen()) << "the cross presses what it lies on";

    game.Game.ShowLobby();
    game.Run(0.5);
    EXPECT_TRUE(game.Ui.GamepadFocused()) << "there is nothing else to do here";
    ExpectNoTraps(game, "lobby");
}

TEST(EveryHandTests, EachBattleBeginsWithTheGamepadOnTheField) {
    WindowlessGame game;
    game.Devices.Gamepad.Present = true;
    game.Devices.InUse = Engine::Device::Gamepad;
    game.Run(0.5);
    // One that somebody else prepares can be called off, with a button that has the focus.
    game.Game.Play([]() -> std::unique_ptr<Match::PlayedMatch> {
        return Hosting::CreateMatch(
            *Hosting::MatchRequest::TryNormalize(Match::MatchKind::Normal, "desert", 8, "easy"));
    });
    game.Frame();
    game.WaitForBattle();
    game.Frame();
    // The button for calling it off had the focus while the match was prepared. That focus may not
    // last into the battle, where the gamepad has to command units.
    EXPECT_TRUE(game.Ui.GamepadPlays());
}

TEST(EveryHandTests, TheScoreTellsWhatToHoldForIt) {
    WindowlessGame game;
    // Looks for the label each time, since its words change; both versions begin with SCORE. It is
    // used without a check, so the table has to be visible, which is what holding the button is
    // for.
    const auto title = [&] { return FindLabel(game.CanvasOf("Score"), "SCORE")->GetText(); };
    game.Devices.Keyboard.Held.set(static_cast<std::size_t>(Engine::Key::Tab));
    game.Frame();
    EXPECT_EQ(title(), UI::Text("scoreTitle"));
    // Tab is let go first, so that in the second half it is the gamepad's button alone that holds
    // the table open.
    game.Devices.Keyboard.Held.reset();
    game.Devices.Gamepad.Present = true;
    game.Devices.InUse = Engine::Device::Gamepad;
    game.Devices.Gamepad.Held.set(static_cast<std::size_t>(PadButton::Left));
    game.Run(0.2);
    EXPECT_EQ(title(), UI::Text("scoreTitle_pad"));
}

}  // namespace
}  // namespace Ordovan::Bootstrap
