#include "Engine/Ui/Controls/Button.h"
#include "Input/CommanderFixture.h"

namespace Ordovan::Input {
namespace {

using PlayerControlsTest = CommanderFixture;

TEST_F(PlayerControlsTest, AClickSelectsTheNearestOwnUnitAndEmptyGroundLetsGo) {
    Add(1, 100, 100);
    Add(2, 120, 100);
    Add(3, 300, 100, Enemy);
    Click({118, 100});
    EXPECT_EQ(Selected(), Ids{2});
    Click({102, 100}, {.Shift = true});
    EXPECT_EQ(Selected(), (Ids{2, 1}));
    Click({300, 100});
    EXPECT_EQ(Selected(), Ids{});
}

TEST_F(PlayerControlsTest, AClickOnABuildingMeansItUnlessAUnitStandsInFront) {
    const EntityKey yard = Add(9, 200, 200, Me, "ConstructionYard", EntityKind::Building);
    entities.back().SelectionRadius = 60;
    Add(1, 220, 200);
    Click({240, 200});
    EXPECT_EQ(actions.Selection.SelectedBuilding(), yard) << "though a unit is nearer than its middle";
    Click({225, 200});
    EXPECT_EQ(Selected(), Ids{1});
    Click({200, 280});
    EXPECT_EQ(actions.Selection.SelectedBuilding(), std::nullopt);
    camera.Slant = 0.5f;
    Click({200, 125});
    EXPECT_EQ(actions.Selection.SelectedBuilding(), yard);
    Click({200, 140});
    EXPECT_EQ(actions.Selection.SelectedBuilding(), std::nullopt) << "the ground behind it is free";
}

TEST_F(PlayerControlsTest, ADoubleClickSelectsAllOfTheType) {
    Add(5, 100, 100);
    Add(1, 400, 100);
    Add(2, 500, 100, Me, "HeavyTank");
    Click({100, 100});
    Click({100, 100});
    EXPECT_EQ(Selected(), (Ids{1, 5}));
    // The next click starts anew.
    Click({100, 100});
    EXPECT_EQ(Selected(), Ids{5});
    Wait();
    Click({100, 100});
    EXPECT_EQ(Selected(), Ids{5}) << "too slow for a double click";
}

TEST_F(PlayerControlsTest, ABoxSelectsAtMostThirtyOfTheOldestOwnUnits) {
    for (int id = 40; id >= 1; --id) {
        Add(id, 100 + id, 100);
    }
    Add(50, 110, 100, Enemy);
    Drag({90, 90}, {200, 200});
    EXPECT_EQ(Selected().size(), 30u);
    EXPECT_EQ(Selected().front(), 1);
    Drag({90, 90}, {200, 200});
    EXPECT_EQ(Selected().size(), 30u);
    EXPECT_EQ(Selected().front(), 1);
    Drag({600, 400}, {700, 500});
    EXPECT_TRUE(Selected().empty());
}

TEST_F(PlayerControlsTest, SixPixelsMakeAClickAndMoreABox) {
    Add(1, 100, 100);
    Drag({100, 100}, {106, 100});
    EXPECT_EQ(Selected(), Ids{1});
    Drag({200, 200}, {206.5f, 200});
    EXPECT_TRUE(Selected().empty());
}

TEST_F(PlayerControlsTest, ABoxThatASlowPictureSawOnlyBeginAndEndSelects) {
    Add(1, 100, 100);
    Add(2, 120, 100);
    Frame({.Pointer = {90, 90}, .Left = {.Down = true, .Held = true}});
    Frame({.Pointer = {200, 200}, .Left = {.Up = true}});
    EXPECT_EQ(Selected(), (Ids{1, 2}));
}

TEST_F(PlayerControlsTest, WhatIsDraggedOverAPanelSelectsNothing) {
    Add(1, 100, 100);
    ui.AddCanvas("Panel", 0).Add<Engine::Button>("Button", Engine::Placement::At({0, 0}, {130, 130}, {50, 50}));
    Drag({90, 90}, {150, 150});
    EXPECT_EQ(Selected(), Ids{});
    Frame({.Pointer = {90, 90}, .Left = {.Down = true, .Held = true}});
    Frame({.Pointer = {150, 150}, .Left = {.Held = true}});
    EXPECT_FALSE(actions.DragBox().IsActive);
    Frame({.Pointer = {200, 200}, .Left = {.Up = true}});
    EXPECT_EQ(Selected(), Ids{}) << "though it ends beside the panel";
}

TEST_F(PlayerControlsTest, AClickThatClosesAPanelSelectsNothingBelowIt) {
    Add(1, 100, 100);
    Engine::Canvas& question = ui.AddCanvas("Question", 0);
    question.Add<Engine::Button>("Yes", Engine::Placement::At({0, 0}, {50, 50}, {200, 200})).OnClick = [&] {
        question.SetActive(false);
    };
    // Down and up between two slow pictures.
    devices.Mouse.Present = true;
    devices.Mouse.Position = {100, 100};
    devices.Mouse.Pressed.set(0);
    devices.Mouse.Released.set(0);
    const InputFrame click{.Pointer = {100, 100}, .Left = {.Down = true, .Up = true}};
    ui.Update(devices, {1280, 720}, 0.1f);
    ASSERT_FALSE(question.IsSelfActive());
    Frame(click);
    EXPECT_EQ(Selected(), Ids{});
    ui.Update(devices, {1280, 720}, 0.1f);
    Frame(click);
    EXPECT_EQ(Selected(), Ids{}) << "nor does a second one at once";
    devices.Mouse.Pressed.reset();
    devices.Mouse.Released.reset();
    for (int i = 0; i < 5; ++i) {
        ui.Update(devices, {1280, 720}, 0.1f);
    }
    Frame(click);
    EXPECT_EQ(Selected(), Ids{1});
}

TEST_F(PlayerControlsTest, GroupsKeepOnlyWhoStillLives) {
    Add(1, 100, 100);
    Add(2, 110, 100);
    Drag({90, 90}, {200, 200});
    Frame({.Control = true, .Digit = 3});
    Click({500, 500});
    entities[0].IsAlive = false;
    Frame({.Digit = 3});
    EXPECT_EQ(Selected(), Ids{2});
    Frame({.Digit = 4});
    EXPECT_EQ(Selected(), Ids{2}) << "a group never saved changes nothing";
    Click({500, 500});
    Frame({.Control = true, .Digit = 3});
    Frame({.Digit = 3});
    EXPECT_EQ(Selected(), Ids{}) << "it is saved as it is: empty";
}

TEST_F(PlayerControlsTest, AGroupThatRidesIsFoundInItsCarrier) {
    const EntityKey rider = Add(1, 100, 100);
    Add(2, 110, 100);
    const EntityKey carrier = Add(3, 300, 100, Me, "APC");
    Drag({90, 90}, {200, 200});
    Frame({.Control = true, .Digit = 3});
    Click({500, 500});
    entities.erase(entities.begin());
    match.Show([&](Match::PlayerPicture& picture) {
        auto view = std::make_shared<Match::ViewProjection>(*picture.View);
        view->OwnTransports = std::make_shared<const std::vector<Match::TransportSnapshot>>(
            1, Match::TransportSnapshot{carrier, Me, 5, {{"Minigunner", 50, 50, rider}}});
        picture.View = view;
    });
    Frame({.Digit = 3});
    EXPECT_EQ(Selected(), (Ids{3, 2}));
}

struct OrderCase {
    const char* Name;
    InputFrame Keys;
    CommandKind Expected;
};

TEST_F(PlayerControlsTest, AQuickChordCountsThoughItBeganAndEndedInOneFrame) {
    Add(1, 100, 100);
    Click({100, 100});
    for (const auto key : {Engine::Key::LeftControl, Engine::Key::Digit4}) {
        devices.Keyboard.Pressed.set(static_cast<std::size_t>(key));
        devices.Keyboard.Released.set(static_cast<std::size_t>(key));
    }
    Frame(InputFrame::FromDevices(devices, devices.Keyboard));
    EXPECT_TRUE(actions.Selection.HasGroup(4));
}

TEST_F(PlayerControlsTest, ARightClickOnTheGroundObeysTheKeysHeld) {
    Add(1, 100, 100);
    Click({100, 100});
    const OrderCase cases[] = {
        {"plain", {}, CommandKind::Move},
        {"F", {.AttackMove = true}, CommandKind::AttackMove},
        {"F and Shift", {.AttackMove = true, .Shift = true}, CommandKind::AttackMove},
        {"Shift", {.Shift = true}, CommandKind::QueueMove},
        {"N", {.Queue = true}, CommandKind::QueueMove},
        {"G and F", {.AttackMove = true, .Reverse = true}, CommandKind::ReverseMove},
    };
    for (const OrderCase& order : cases) {
        Order({400, 400}, order.Keys);
        EXPECT_EQ(commands.back().Kind, order.Expected) << order.Name;
        EXPECT_EQ(std::get<Match::Payload::UnitsAt>(commands.back().Payload),
                  (Match::Payload::UnitsAt{{1}, {400, 0, 400}}))
            << order.Name;
    }
    EXPECT_EQ(commands.size(), std::size(cases));
}

TEST_F(PlayerControlsTest, WhatIsClickedDecidesTheOrder) {
    Add(1, 100, 100);
    Add(2, 300, 100, Enemy);
    Add(3, 300, 300, Friend);
    Add(4, 500, 100, Enemy, "Mine", EntityKind::Building);
    const EntityKey transport = Add(5, 500, 300, Me, "APC");
    Click({100, 100});
    Add(6, 700, 300, 0, "OilDerrick", EntityKind::Building);
    entities.back().Team = 0;
    Add(7, 900, 300, Enemy, "Barracks", EntityKind::Building);
    entities.back().IsRemembered = true;
    const std::pair<Vector2, CommandKind> cases[] = {{{300, 100}, CommandKind::AttackTarget},
                                                     {{300, 300}, CommandKind::Move},
                                                     {{500, 100}, CommandKind::Move},
                                                     {{700, 300}, CommandKind::AttackTarget},
                                                     {{900, 300}, CommandKind::AttackStructure},
                                                     {{500, 300}, CommandKind::LoadTransport}};
    for (const auto& [at, expected] : cases) {
        Order(at);
        EXPECT_EQ(commands.back().Kind, expected) << at.x << ' ' << at.y;
    }
    Order({900, 300}, {.AttackMove = true});
    EXPECT_EQ(commands.back().Kind, CommandKind::AttackMove) << "what was asked for";
    Order({500, 300});
    EXPECT_EQ(std::get<Match::Payload::UnitsTarget>(commands.back().Payload).Target, transport);
    Click({500, 300});
    Order({500, 300});
    EXPECT_EQ(commands.back().Kind, CommandKind::UnloadTransport);
    Add(8, 700, 100, Me, "MediumTank");
    Click({700, 100});
    Order({500, 300});
    EXPECT_EQ(commands.back().Kind, CommandKind::Move) << "a tank can't ride";
}

TEST_F(PlayerControlsTest, BridgesAndRuinsTurnAMoveIntoMore) {
    Add(1, 100, 100);
    Click({100, 100});
    const auto show = [&](bool destroyed) {
        match.Show([&](Match::PlayerPicture& picture) {
            Match::ViewProjection view = *picture.View;
            view.Bridges = Share<Match::BridgeSnapshot>(
                {{.Center = {400, 0, 400}, .SizeX = 10, .SizeZ = 10, .Destroyed = destroyed}});
            picture.View = std::make_shared<const Match::ViewProjection>(view);
        });
    };
    show(false);
    Order({400, 400});
    EXPECT_EQ(commands.back().Kind, CommandKind::Move);
    Order({400, 400}, {.Control = true});
    EXPECT_EQ(commands.back().Kind, CommandKind::AttackStructure);
    show(true);
    Order({400, 400});
    EXPECT_EQ(commands.back().Kind, CommandKind::EnterStructure);
    Order({400, 400}, {.Shift = true});
    EXPECT_EQ(commands.back().Kind, CommandKind::QueueMove) << "what was planned before stays";
}

TEST_F(PlayerControlsTest, UnloadingBringsSoldiersOutOfTransportsAndBuildings) {
    const EntityKey transport = Add(1, 100, 100, Me, "APC");
    Add(2, 110, 100);
    entities.back().IsGarrisoned = true;
    Add(3, 120, 100);
    Drag({90, 90}, {200, 200});
    Frame({.Order = PlayerIntent::Unload});
    ASSERT_EQ(commands.size(), 2u);
    EXPECT_EQ(commands[0].Payload, Match::CommandPayload(Match::Payload::Entity{transport}));
    EXPECT_EQ(commands[1].Kind, CommandKind::ExitStructure);
    EXPECT_EQ(commands[1].Payload, Match::CommandPayload(Match::Payload::Units{{2}}));
}

TEST_F(PlayerControlsTest, TheSameDigitTwiceLooksAtTheGroup) {
    Add(1, 100, 100);
    Click({100, 100});
    Frame({.Control = true, .Digit = 4});
    Frame({.Digit = 4});
    EXPECT_EQ(camera.Target, Match::WorldPosition());
    Frame({}, 0.1f);
    Frame({.Digit = 4});
    EXPECT_EQ(camera.Target, (Match::WorldPosition{100, 0, 100}));
}

TEST_F(PlayerControlsTest, AGamepadGoesFromGroupToGroup) {
    for (const int unit : {1, 2}) {
        Add(unit, 100.0f * unit, 100);
        Wait();
        Click({100.0f * unit, 100});
        Frame({.Control = true, .Digit = 3 * unit});
    }
    for (const int unit : {1, 2, 1}) {
        Frame({.NextGroup = true});
        EXPECT_EQ(actions.Selection.SelectedUnits().front().Id, unit);
    }
}

TEST_F(PlayerControlsTest, AfterItsKeyOneClickOfEitherButtonIsAnAttackMove) {
    Add(1, 100, 100);
    Click({100, 100});
    Frame({.AttackMove = true});
    Frame({});
    Click({300, 300});
    ASSERT_EQ(commands.size(), 1u);
    EXPECT_EQ(commands[0].Kind, CommandKind::AttackMove);
    Order({400, 400});
    EXPECT_EQ(commands[1].Kind, CommandKind::Move) << "only once";
    EXPECT_EQ(Selected(), Ids{1});
    EXPECT_FALSE(actions.ClickOnMap({200, 0, 200})) << "a plain click only looks there";
    Frame({.AttackMove = true});
    EXPECT_TRUE(actions.ClickOnMap({200, 0, 200}));
    EXPECT_EQ(commands.back().Kind, CommandKind::AttackMove);
}

TEST_F(PlayerControlsTest, WhileItsKeyIsHeldEachClickIsAnAttackMoveThoughTheHandTrembles) {
    Add(1, 100, 100);
    Click({100, 100});
    const InputFrame held{.AttackMove = true};
    Frame(held);
    Drag({300, 300}, {308, 300}, held);
    Drag({400, 300}, {408, 300}, held);
    ASSERT_EQ(commands.size(), 2u);
    EXPECT_EQ(commands[1].Kind, CommandKind::AttackMove);
    Frame({});
    Click({500, 500});
    EXPECT_EQ(commands.size(), 2u) << "and none after that";
    EXPECT_EQ(Selected(), Ids{});
}

TEST_F(PlayerControlsTest, WhoeverIsSelectedNextIsNotToldToAttack) {
    Add(1, 100, 100);
    Add(2, 300, 100);
    Click({300, 100});
    Frame({.Control = true, .Digit = 3});
    const std::pair<const char*, std::function<void()>> ways[] = {{"a box",
                                                                   [&] {
                                                                       Drag({200, 50}, {400, 200});
                                                                   }},
                                                                  {"a group", [&] { Frame({.Digit = 3}); }}};
    for (const auto& [way, select] : ways) {
        Wait();
        Click({100, 100});
        Frame({.AttackMove = true});
        Frame({});
        select();
        EXPECT_EQ(Selected(), Ids{2}) << way;
        EXPECT_FALSE(actions.Orders.IsNextSpecial()) << way;
    }
}

TEST_F(PlayerControlsTest, LettingGoTakesBackTheNextOrderAndKeepsTheSelection) {
    Add(1, 100, 100);
    Click({100, 100});
    Frame({.AttackMove = true});
    EXPECT_TRUE(actions.LetGo());
    EXPECT_FALSE(actions.Orders.IsNextSpecial());
    EXPECT_FALSE(actions.LetGo()) << "Escape opens the menu now";
    EXPECT_EQ(Selected(), Ids{1});

    // The button of a gamepad takes back one after the other.
    Frame({});
    Frame({.AttackMove = true});
    Frame({.Cancel = true});
    EXPECT_EQ(Selected(), Ids{1});
    Frame({.Cancel = true});
    EXPECT_TRUE(Selected().empty());
}

TEST_F(PlayerControlsTest, ALeftClickCanOrderWhatComesAfterTheRest) {
    Add(1, 100, 100);
    Click({100, 100});
    Frame({.Queue = true});
    Frame({});
    Click({300, 300});
    ASSERT_EQ(commands.size(), 1u);
    EXPECT_EQ(commands[0].Kind, CommandKind::QueueMove);
    Click({300, 300});
    EXPECT_EQ(commands.size(), 1u) << "only once";
}

TEST_F(PlayerControlsTest, ASelectedBuildingGetsARallyPoint) {
    const EntityKey barracks = Add(1, 100, 100, Me, "Barracks", EntityKind::Building);
    Click({100, 100});
    Order({400, 400});
    ASSERT_EQ(commands.size(), 1u);
    EXPECT_EQ(commands[0].Kind, CommandKind::SetRallyPoint);
    EXPECT_EQ(std::get<Match::Payload::BuildingAt>(commands[0].Payload).Building, barracks);
}

class Stamp final : public GroundTool {
public:
    void Hover(const std::optional<Vector2>& pointer) override { At = pointer; }
    bool Use(const Vector2& pointer, bool again) override {
        Used.push_back(pointer);
        return again;
    }
    void Drop() override { ++Drops; }

    std::optional<Vector2> At;
    std::vector<Vector2> Used;
    int Drops = 0;
};

TEST_F(PlayerControlsTest, ClicksBelongToTheToolUntilItsWorkIsDone) {
    Add(1, 100, 100);
    Click({100, 100});
    Stamp tool;
    actions.Take(tool);
    Click({500, 500}, {.Shift = true});
    Drag({500, 500}, {513, 500});
    Frame({.Pointer = {300, 300}, .Order = PlayerIntent::Stop});
    EXPECT_EQ(tool.At, Vector2(300, 300));
    EXPECT_EQ(actions.Tool(), &tool);
    Drag({400, 400}, {412, 400});
    EXPECT_EQ(actions.Tool(), nullptr);
    EXPECT_EQ(tool.Used, (std::vector<Vector2>{{500, 500}, {412, 400}}));

    actions.Take(tool);
    EXPECT_FALSE(actions.ClickOnMap({200, 0, 200})) << "who clicks there only looks";
    Order({500, 500});
    EXPECT_EQ(tool.Drops, 2);
    EXPECT_EQ(Selected(), Ids{1});
    EXPECT_TRUE(commands.empty());
}

TEST_F(PlayerControlsTest, WhoeverChangesTheirMindWithTheButtonDownKeepsTheSelection) {
    Add(1, 100, 100);
    Click({100, 100});
    Stamp tool;
    for (const bool places : {true, false}) {
        if (places) {
            actions.Take(tool);
        } else {
            Frame({.AttackMove = true});
        }
        Frame({.Pointer = {500, 500}, .Left = {.Down = true, .Held = true}});
        EXPECT_TRUE(actions.LetGo());
        Frame({.Pointer = {500, 500}, .Left = {.Up = true}});
        EXPECT_EQ(Selected(), Ids{1}) << places;
    }
    EXPECT_TRUE(tool.Used.empty() && commands.empty());
}

TEST_F(PlayerControlsTest, AToolThatIsGoneIsInNobodysHand) {
    Add(1, 100, 100);
    auto tool = std::make_unique<Stamp>();
    actions.Take(*tool);
    tool.reset();
    EXPECT_FALSE(actions.Tool());
    Click({100, 100});
    EXPECT_EQ(Selected(), Ids{1});
}

TEST_F(PlayerControlsTest, AWindowThatOpensEndsTheBox) {
    Add(1, 100, 100);
    Click({100, 100});
    Add(2, 200, 200);
    const InputFrame held{.Pointer = {300, 300}, .Left = {.Held = true}};
    Frame({.Pointer = {150, 150}, .Left = {.Down = true, .Held = true}});
    Frame(held);
    EXPECT_TRUE(actions.DragBox().IsActive);
    auto& window = ui.AddCanvas("Window", 0);
    window.SetModal(true);
    Frame(held);
    window.SetActive(false);
    Frame(held);
    EXPECT_FALSE(actions.DragBox().IsActive);
    Frame({.Pointer = {300, 300}, .Left = {.Up = true}});
    EXPECT_EQ(Selected(), Ids{1});
}

TEST_F(PlayerControlsTest, TheStanceIsThatOfTheMatchAndChangesAtOnce) {
    using enum Match::UnitStance;
    const EntityKey unit = Add(1, 100, 100);
    Click({100, 100});
    for (const Match::UnitStance expected : {Hold, Standground, Aggressive, Hold}) {
        Frame({.Order = PlayerIntent::SetStance});
        EXPECT_EQ(std::get<Match::Payload::UnitsStance>(commands.back().Payload).Stance, expected);
        EXPECT_EQ(actions.Stances.Current(), expected) << "before any news from the match";
    }
    Match::CommandAnswer refusal{.Kind = commands.back().Kind, .Payload = commands.back().Payload, .Result = {}};
    refusal.Result.Reason = Match::SafeRefusal::InvalidPlacement;
    match.Answered.Raise(refusal);
    EXPECT_EQ(actions.Stances.Current(), Aggressive) << "the match has refused it";

    Frame({.Order = PlayerIntent::SetStance});
    match.Show([&](Match::PlayerPicture& picture) {
        picture.ElapsedSeconds += 30;
        picture.Stances = Share<Match::GivenStance>({{unit, Standground}});
    });
    EXPECT_EQ(actions.Stances.Current(), Standground) << "as after a broken connection";
}

TEST_F(PlayerControlsTest, TheCameraFollowsKeysWheelAndEdges) {
    Frame({.Pointer = {400, 300}, .Wheel = 360, .Pan = {1, 1}, .Turn = 1}, 0.5f);
    EXPECT_NEAR(camera.Panned.x, 0.7071f, 1e-3f);
    EXPECT_FLOAT_EQ(camera.Turned, 45);
    EXPECT_FLOAT_EQ(camera.Zoomed, 1.2f);
    Frame({.Approach = 0.5f}, 0.5f);
    EXPECT_FLOAT_EQ(camera.Zoomed, 1.2f + 0.75f);
    Frame({.Approach = -0.05f}, 0.5f);
    EXPECT_FLOAT_EQ(camera.Zoomed, 1.2f + 0.75f) << "worn triggers don't zoom by themselves";
    camera.Panned = {0, 0};
    Frame({.Pointer = {799, 300}, .AtScreen = true});
    EXPECT_EQ(camera.Panned, Vector2(1, 0));
    Frame({.Pointer = {799, 300}});
    EXPECT_EQ(camera.Panned, Vector2(1, 0)) << "the pointer has left the window";
    auto& settings = ui.AddCanvas("Settings", 0);
    settings.SetModal(true);
    Frame({.Pointer = {799, 300}, .AtScreen = true});
    EXPECT_EQ(camera.Panned, Vector2(1, 0)) << "the player looks at something else";
    settings.SetActive(false);
    Add(9, 200, 200, Me, "ConstructionYard", EntityKind::Building);
    Frame({.Home = true});
    EXPECT_EQ(camera.Target, (Match::WorldPosition{200, 0, 200}));
}

TEST_F(PlayerControlsTest, OnlyOrdersThatAreTakenAreMarkedOnTheGround) {
    Add(1, 100, 100);
    Click({100, 100});
    int marked = 0;
    actions.Orders.GroundOrderIssued = [&](const Match::WorldPosition&, bool) { ++marked; };
    Order({400, 400});
    match.Answer = Match::CommandStatus::RateLimited;
    Order({400, 400});
    EXPECT_EQ(commands.size(), 2u);
    EXPECT_EQ(marked, 1);
}

}  // namespace
}  // namespace Ordovan::Input
