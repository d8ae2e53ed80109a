#include <gtest/gtest.h>

#include "Bootstrap/WindowlessGame.h"

namespace Ordovan::Bootstrap {
namespace {

using Engine::Key;
using Engine::MouseButton;
using Engine::Vector2;
using Engine::Vector3;
using Match::EntityKey;
using Match::SandboxSpawnSide;
using Match::WorldPosition;

/// A sandbox whose player steps into one of their units.
class FirstPersonTests : public testing::Test {
protected:
    FirstPersonTests() { game.Devices.Mouse.Present = game.Devices.Mouse.Locked = true; }

    /// Before the player's base, toward the middle of the map.
    WorldPosition Front(double distance = 50) {
        const Match::MapBlueprint& map = *game.Fight().Match().Map();
        const WorldPosition base = map.BaseSites().front().Position;
        const Vector2 way = glm::normalize(Vector2(map.MapWidth() / 2 - base.X, map.MapHeight() / 2 - base.Z));
        return {base.X + way.x * distance, 0, base.Z + way.y * distance};
    }
    EntityKey Spawn(std::string_view unit, SandboxSpawnSide side, const WorldPosition& place) {
        EXPECT_EQ(game.Fight().Match().Sandbox()->TrySpawn(unit, side, 1, place).Spawned, 1);
        game.Run(0.5);
        const int team = side == SandboxSpawnSide::Own ? 1 : 2;
        for (const auto& entity : *game.Picture().View->Entities) {
            if (entity->DefinitionId == unit && entity->Team == team) {
                return entity->Key;
            }
        }
        return {};
    }
    void Enter(const EntityKey& unit) {
        game.Fight().Controls.Selection.SelectUnits({unit}, false);
        game.Press(Key::I);
        game.Run(0.6);
        ASSERT_TRUE(Rig().Seat());
        ASSERT_EQ(Rig().Seat()->Key(), unit);
    }
    const Presentation::FpsCameraRig& Rig() { return game.Fight().FirstPerson; }
    Engine::Camera& Eye() { return game.Fight().Scene.Camera.Eye(); }

    /// Beside what the player sees of their unit.
    bool IsTold(std::string_view text) {
        const auto says = [text](const auto& self, const Engine::Element& element) -> bool {
            const auto* label = dynamic_cast<const Engine::Label*>(&element);
            return (label && label->GetText() == text) ||
                   std::ranges::any_of(element.Children(), [&](const auto& child) { return self(self, *child); });
        };
        return says(says, game.CanvasOf("First person"));
    }

    /// One frame of a hand that brings the crosshair to a point.
    void LookAt(const Vector3& point) {
        const Vector3 way = glm::inverse(Eye().GetNode().Rotation()) * (point - Eye().GetNode().Position());
        const Vector2 off(std::atan2(way.x, way.z), std::atan2(way.y, glm::length(Vector2(way.x, way.z))));
        game.Devices.Mouse.Movement = glm::clamp(off * 150.0f, Vector2(-40), Vector2(40));
    }
    void Hold(Key key, bool held) { game.Devices.Keyboard.Held.set(static_cast<std::size_t>(key), held); }

    /// The pointer, for a test that asks. The game lets go of it at its end.
    bool isLocked = false;
    WindowlessGame game{Match::MatchKind::Sandbox};
};

TEST_F(FirstPersonTests, ATankIsDrivenAndItsGunFindsItsTarget) {
    const EntityKey tank = Spawn("HeavyTank", SandboxSpawnSide::Own, Front());
    const float fieldOfView = Eye().FieldOfView;
    const float near = Eye().Near;
    Enter(tank);
    EXPECT_FALSE(game.Fight().Controls.IsInputReady()) << "the commander's controls rest";

    // It drives forward, and the eye follows in the same frame.
    const Vector3 start = Rig().Seat()->Place();
    Hold(Key::W, true);
    for (int i = 0; i < 60; ++i) {
        game.Frame();
        const Vector3 eye = Rig().Seat()->Pose().Position;
        EXPECT_LT(glm::distance(eye, Eye().GetNode().Position()), 0.01f);
        EXPECT_GT(glm::distance(eye, Rig().Seat()->Place()), 5) << "never within the tank";
    }
    Hold(Key::W, false);
    EXPECT_GT(glm::dot(Rig().Seat()->Place() - start, Eye().GetNode().Forward()), 2) << "where the player looks";

    const Vector3 before = Eye().GetNode().Forward();
    game.Devices.Mouse.Movement = {30, 0};
    game.Frame();
    EXPECT_GT(glm::dot(Eye().GetNode().Forward(), glm::normalize(glm::cross(Vector3(0, 1, 0), before))), 0.02f)
        << "in the frame in which the mouse moved to the right";

    const Vector3 tankPlace = Rig().Seat()->Place();
    const EntityKey enemy = Spawn("Humvee", SandboxSpawnSide::Target, {tankPlace.x - 12, 0, tankPlace.z - 12});
    const auto isAlive = [&] {
        const auto shown = game.Picture().View->Find(enemy);
        return shown && shown->IsAlive;
    };
    ASSERT_TRUE(isAlive());
    constexpr auto Trigger = static_cast<std::size_t>(MouseButton::Left);
    for (int frame = 0; frame < 60 * 60 && isAlive(); ++frame) {
        LookAt(*game.Fight().Scene.Entities.TryGetAnchor(enemy));
        // The gun fires once for each pull.
        game.Devices.Mouse.Held.set(Trigger, Rig().Seat()->Aim().Target == enemy && frame % 120 < 100);
        game.Frame();
    }
    EXPECT_FALSE(isAlive());
    game.Devices.Mouse.Held.reset();
    game.Devices.Mouse.Movement = Vector2(0);

    const Vector3 place = Rig().Seat()->Place();
    game.Press(Key::Escape);
    game.Run(0.5);
    EXPECT_FALSE(Rig().HoldsControls());
    EXPECT_FALSE(game.Fight().IsMenuOpen()) << "Escape has done its work";
    EXPECT_TRUE(game.Fight().Scene.Camera.IsRunning());
    EXPECT_LT(glm::distance(game.Fight().Scene.Camera.GroundTarget(), {place.x, 0, place.z}), 1);
    EXPECT_EQ(Eye().FieldOfView, fieldOfView);
    EXPECT_EQ(Eye().Near, near);
    EXPECT_EQ(game.Scene.FaultCount(), 0);
}

TEST_F(FirstPersonTests, WhoeverStandsOnARiseIsHitWhereTheyAreSeen) {
    const auto& scene = game.Fight().Scene;
    const Engine::GroundSwell& land = scene.Hills.Land();
    constexpr float Apart = 16;
    const auto rise = [&](const Vector2& foot) {
        const bool isDry = !scene.Map.IsWaterAt(foot.x, foot.y) && !scene.Map.IsWaterAt(foot.x, foot.y + Apart);
        return isDry ? land.HeightAt(foot.x, foot.y + Apart) - land.HeightAt(foot.x, foot.y) : 0;
    };
    Vector2 foot(150);
    for (float x = 150; x < 600; x += 8) {
        for (float z = 150; z < 600; z += 8) {
            foot = rise({x, z}) > rise(foot) ? Vector2(x, z) : foot;
        }
    }
    ASSERT_GT(rise(foot), 3);
    const EntityKey soldier = Spawn("Minigunner", SandboxSpawnSide::Own, {foot.x, 0, foot.y});
    const EntityKey enemy = Spawn("Humvee", SandboxSpawnSide::Target, {foot.x, 0, foot.y + Apart});
    Enter(soldier);
    const Vector3 body = *scene.Entities.TryGetAnchor(enemy);
    for (int frame = 0; frame < 60 && Rig().Seat()->Aim().Target != enemy; ++frame) {
        LookAt(body + Vector3(0, land.HeightAt(body.x, body.z), 0));
        game.Frame();
    }
    EXPECT_EQ(Rig().Seat()->Aim().Target, enemy);
    EXPECT_LT(Rig().Seat()->Aim().Point->y, 3) << "the match is told of the plain that it knows";
}

TEST_F(FirstPersonTests, WhoeverShootsAtAHouseHitsTheSoldiersInIt) {
    const auto& match = static_cast<const Hosting::LocalMatch&>(game.Fight().Match());
    auto& rules = const_cast<Rules::MatchRules&>(match.Rules());
    const auto& obstacles = match.Map()->Obstacles();
    const auto walls = std::ranges::find_if(obstacles, [&](const Match::ObstacleGeometry& obstacle) {
        return rules.Garrisons.Find({obstacle.CenterX, 0, obstacle.CenterZ}, 0);
    });
    ASSERT_NE(walls, obstacles.end());
    Rules::GarrisonStructure& house = *rules.Garrisons.Find({walls->CenterX, 0, walls->CenterZ}, 0);
    house.HitPoints = house.MaxHitPoints;
    const EntityKey enemy = Spawn("Minigunner", SandboxSpawnSide::Target, house.OutsideFrom(Front()));
    ASSERT_TRUE(rules.Garrisons.TryEnter(enemy, house));
    const auto soldier = [&] { return *rules.State().TryGetEntity(enemy); };

    const WorldPosition window = soldier().Position;
    const Vector2 out = glm::normalize(Vector2(window.X - walls->CenterX, window.Z - walls->CenterZ)) * 14.0f;
    Enter(Spawn("Grenadier", SandboxSpawnSide::Own, {window.X + out.x, 0, window.Z + out.y}));
    const double health = soldier().HitPoints;
    for (int frame = 0; frame < 300 && soldier().HitPoints == health; ++frame) {
        // At another window than theirs. A shot on the way there might hit them by chance.
        LookAt({walls->CenterX + out.y / 4, walls->Height / 2, walls->CenterZ - out.x / 4});
        game.Devices.Mouse.Held.set(static_cast<std::size_t>(MouseButton::Left), frame > 60 && frame % 20 < 10);
        game.Frame();
    }
    EXPECT_LT(soldier().HitPoints, health);
}

TEST_F(FirstPersonTests, TheViewBeginsWhereTheUnitFaces) {
    const auto ahead = [](const Engine::Node& node) {
        return glm::normalize(Vector2(node.Forward().x, node.Forward().z));
    };
    // Nobody has to make room for the harvester there.
    WorldPosition aside = Front(40);
    aside.Z -= 30;
    for (const char* type : {"Minigunner", "HeavyTank", "Gunship"}) {
        const EntityKey unit = Spawn(type, SandboxSpawnSide::Own, aside);
        const Engine::Node& body = *game.Fight().Scene.Entities.VisualRoot(unit);
        // Models look back along their own z.
        const Vector2 faces = -ahead(body);
        Enter(unit);
        EXPECT_GT(glm::dot(ahead(Eye().GetNode()), faces), 0.99f) << type;
        EXPECT_GT(glm::dot(-ahead(body), faces), 0.99f) << type << " doesn't turn round";
        EXPECT_EQ(game.Settings.Shroud.Paleness, 1) << "unknown land lies in haze";
        game.Press(Key::I);
        game.Run(0.4);
        EXPECT_FALSE(Rig().HoldsControls());
        EXPECT_EQ(game.Settings.Shroud.Paleness, 0) << "and in the dark from above";
    }
}

TEST_F(FirstPersonTests, AWeaponInHandSwaysAlikeOnEveryScreen) {
    Enter(Spawn("Minigunner", SandboxSpawnSide::Own, Front()));
    const Engine::Node& weapon = *Eye().GetNode().FindChild("Hands/Weapon");
    const auto turn = [&](double degrees, double rate, double seconds) {
        constexpr double PixelsPerDegree = 4;
        game.Devices.Mouse.Movement.x = static_cast<float>(degrees * PixelsPerDegree / rate);
        for (int frame = 0; frame < rate * seconds; ++frame) {
            game.Frame(1 / rate);
        }
        return weapon.LocalPosition().x;
    };
    const float rest = turn(0, 60, 1);
    for (const double rate : {10, 30, 60, 144, 240, 1000}) {
        EXPECT_NEAR(turn(120, rate, 1), rest - 0.01f, 0.0005f) << rate;
        EXPECT_NEAR(turn(0, rate, 1), rest, 0.0005f) << rate;
    }
    // In one quick move.
    for (const double rate : {2, 100000}) {
        EXPECT_NEAR(turn(20 * rate, rate, 1 / rate), rest, 0.036f) << rate;
        turn(0, 60, 1);
    }
}

TEST_F(FirstPersonTests, ASniperWhoLeavesInMidAimLeavesNothingBehind) {
    const EntityKey sniper = Spawn("Sniper", SandboxSpawnSide::Own, Front());
    const float fieldOfView = Eye().FieldOfView;
    Enter(sniper);
    game.Devices.Mouse.Held.set(static_cast<std::size_t>(MouseButton::Right));
    game.Run(0.5);
    EXPECT_LT(Eye().FieldOfView, 25);
    game.Devices.Mouse.Held.reset();
    game.Frame();
    game.Press(Key::I);
    game.Run(0.5);
    EXPECT_EQ(Eye().FieldOfView, fieldOfView);
    for (const auto* part : game.Fight().Scene.Entities.VisualRoot(sniper)->FindAll<Engine::Drawable>()) {
        EXPECT_NE(part->Shadows, Engine::ShadowCasting::Only);
    }
    EXPECT_EQ(game.Scene.FaultCount(), 0);
}

TEST_F(FirstPersonTests, NoLauncherFromBesideReachesIntoAGunnersSight) {
    const EntityKey vehicle = Spawn("AntiAir", SandboxSpawnSide::Own, Front());
    WorldPosition beside = Front();
    beside.X += 5;
    const EntityKey other = Spawn("AntiAir", SandboxSpawnSide::Own, beside);
    const auto isHidden = [&] {
        const auto parts = game.Fight().Scene.Entities.VisualRoot(other)->FindAll<Engine::Drawable>();
        return parts.front()->Shadows == Engine::ShadowCasting::Only;
    };
    Enter(vehicle);
    EXPECT_FALSE(isHidden()) << "the eye is far behind";
    game.Devices.Mouse.Held.set(static_cast<std::size_t>(MouseButton::Right));
    game.Run(0.5);
    EXPECT_TRUE(isHidden());
    game.Devices.Mouse.Held.reset();
    game.Run(0.5);
    EXPECT_FALSE(isHidden());
}

TEST_F(FirstPersonTests, KeysCountFromTheMomentInWhichAUnitIsLeft) {
    const EntityKey tank = Spawn("HeavyTank", SandboxSpawnSide::Own, Front());
    const EntityKey soldier = Spawn("Minigunner", SandboxSpawnSide::Own, Front(60));
    game.Fight().Controls.Selection.SelectUnits({soldier}, false);
    game.Fight().Controls.Selection.SaveGroup(2);
    Enter(tank);
    for (const Key key : {Key::I, Key::Digit2, Key::I}) {
        game.Press(key);
    }
    game.Run(1.5);
    ASSERT_TRUE(Rig().Seat());
    EXPECT_EQ(Rig().Seat()->Key(), soldier);

    game.Press(Key::I);
    // As somebody does who has just fired.
    game.Click(MouseButton::Left, Vector2(300));
    game.Click(MouseButton::Right, Vector2(300));
    game.Run(0.5);
    EXPECT_EQ(game.Fight().Controls.Selection.SelectedUnits(), std::vector{soldier}) << "nobody clicks in flight";
}

TEST_F(FirstPersonTests, AFingerThatStillFiresSendsNobodyAway) {
    game.Devices.InUse = Engine::Device::Touchscreen;
    Enter(Spawn("Minigunner", SandboxSpawnSide::Own, Front()));
    game.Fight().FirstPerson.Leave();
    game.Frame();
    for (const Engine::TouchPhase phase : {Engine::TouchPhase::Began, Engine::TouchPhase::Ended}) {
        game.Devices.Touches = {{0, {800, 300}, phase}};
        game.Frame(0.4);
    }
    game.Devices.Touches.clear();
    game.Run(0.5);
    EXPECT_TRUE(game.Picture().View->OwnOrders->empty());
}

TEST_F(FirstPersonTests, ALessonShowsItsNextGoalOnceTheViewIsBack) {
    WindowlessGame training(Match::MatchKind::Training);
    training.Run(0.5);
    const Match::TrainingLesson& lesson = *training.Fight().Match().Lesson();
    training.Fight().Scene.Camera.SetZoom(20);
    training.Fight().FirstPerson.Enter(lesson.Snapshot().Scenario.MarkedUnit);
    training.Run(1);
    ASSERT_TRUE(training.Fight().FirstPerson.Seat());
    training.Press(Key::Escape);
    training.Run(2);
    EXPECT_TRUE(training.IsInSight(lesson.Anchors()->Target));
}

TEST_F(FirstPersonTests, AQuestionThatComesFirstKeepsThePointer) {
    const EntityKey tank = Spawn("HeavyTank", SandboxSpawnSide::Own, Front());
    game.Fight().FirstPerson.LockPointer = [this](bool locked) { isLocked = locked; };
    game.Ui.FindControl("sandbox_tools")->Submit();
    game.Ui.FindControl("sandbox_exit")->Submit();
    game.Fight().FirstPerson.Enter(tank);
    game.Run(1);
    ASSERT_TRUE(Rig().Seat());
    EXPECT_FALSE(isLocked) << "the answer has to be clicked";
    game.Press(Key::Escape);
    game.Frame();
    EXPECT_TRUE(isLocked);
}

TEST_F(FirstPersonTests, WhoseUnitDiesIsToldAndGoesOnWithNothingSelected) {
    const EntityKey tank = Spawn("HeavyTank", SandboxSpawnSide::Own, Front());
    Enter(tank);
    // Nobody shoots in a sandbox.
    const auto& match = static_cast<const Hosting::LocalMatch&>(game.Fight().Match());
    const_cast<Rules::MatchRules&>(match.Rules()).Combat.ApplyHazardDamage(tank, 1e6, Match::DamageCause::Cannon, {});
    game.Run(0.6);
    EXPECT_GT(Rig().DeathShare(), 0) << "the view goes dark before the player is back above the battlefield";
    game.Run(1.5);
    EXPECT_FALSE(Rig().HoldsControls());
    EXPECT_TRUE(game.Fight().Controls.Selection.SelectedUnits().empty());
    for (const Engine::Canvas* canvas : game.Ui.Canvases()) {
        EXPECT_FALSE(canvas->Name() == "Selection" && canvas->IsVisible());
    }
    EXPECT_EQ(game.Scene.FaultCount(), 0);
}

TEST_F(FirstPersonTests, AnEngineerWhoTakesADerrickIsNotMournedFor) {
    // Not every one has room beside it.
    const WorldPosition home = game.FindOwn("ConstructionYard")->Position;
    const auto& entities = *game.Picture().View->Entities;
    const auto derrick = std::ranges::min_element(entities, {}, [&](const auto& each) {
        return each->DefinitionId == "OilDerrick" ? Match::GroundDistance(each->Position, home) : INFINITY;
    });
    const EntityKey key = (*derrick)->Key;
    const WorldPosition place = (*derrick)->Position;
    Enter(Spawn("Engineer", SandboxSpawnSide::Own, {place.X + 14, 0, place.Z}));
    const auto isOwn = [&] { return game.Picture().View->Find(key)->Team == 1; };
    for (int frame = 0; frame < 600 && !isOwn(); ++frame) {
        LookAt({static_cast<float>(place.X), 1.5f, static_cast<float>(place.Z)});
        game.Devices.Mouse.Held.set(static_cast<std::size_t>(MouseButton::Left), frame % 20 < 10);
        game.Frame();
    }
    game.Devices.Mouse.Held.reset();
    ASSERT_TRUE(isOwn());
    game.Run(2);
    EXPECT_TRUE(IsTold("TAKEN: Oil Derrick"));
}

TEST_F(FirstPersonTests, WhoeverAimsIsToldWhetherTheyReachIt) {
    using Reach = Presentation::FpsSeat::Reach;
    const auto look = [&](const EntityKey& target) {
        for (int frame = 0; frame < 60; ++frame) {
            LookAt(*game.Fight().Scene.Entities.TryGetAnchor(target));
            game.Frame();
        }
        return Rig().Seat()->ReachOfAim();
    };
    const WorldPosition place = Front();
    const EntityKey near = Spawn("MediumTank", SandboxSpawnSide::Target, {place.X + 11, 0, place.Z});
    const EntityKey far = Spawn("HeavyTank", SandboxSpawnSide::Target, {place.X, 0, place.Z + 25});
    Enter(Spawn("Artillery", SandboxSpawnSide::Own, place));
    EXPECT_EQ(look(near), Reach::TooClose);
    EXPECT_EQ(look(far), Reach::Good);
    game.Press(Key::Escape);
    game.Run(1);
    Enter(Spawn("Minigunner", SandboxSpawnSide::Own, place));
    EXPECT_EQ(look(far), Reach::TooFar);
    game.Press(Key::Escape);
    game.Run(1);
    Enter(Spawn("Engineer", SandboxSpawnSide::Own, place));
    EXPECT_EQ(look(far), Reach::Nothing) << "nothing for an engineer";
    game.Press(Key::Escape);
    game.Run(1);
    Enter(Spawn("AttackDog", SandboxSpawnSide::Own, {place.X, 0, place.Z + 20}));
    EXPECT_EQ(look(far), Reach::Nothing) << "teeth do a tank no harm";
}

TEST_F(FirstPersonTests, WithoutATurretOnlyWhoIsAheadIsInTheSights) {
    const WorldPosition place = Front(80);
    Enter(Spawn("Humvee", SandboxSpawnSide::Own, place));
    const Vector3 ahead = Eye().GetNode().Forward();
    const auto isInSights = [&](std::string_view type, float x, float z) {
        const EntityKey enemy = Spawn(type, SandboxSpawnSide::Target, {place.X + 14 * x, 0, place.Z + 14 * z});
        for (int frame = 0; frame < 60; ++frame) {
            LookAt(*game.Fight().Scene.Entities.TryGetAnchor(enemy));
            game.Frame();
        }
        EXPECT_EQ(Rig().Seat()->Aim().Target, enemy);
        return Rig().Seat()->ReachOfAim() == Presentation::FpsSeat::Reach::Good;
    };
    EXPECT_TRUE(isInSights("MediumTank", ahead.x, ahead.z));
    EXPECT_FALSE(isInSights("HeavyTank", ahead.z, -ahead.x));
}

TEST_F(FirstPersonTests, WhoeverStandsIsToldWhy) {
    constexpr std::string_view Reason = "It can't drive while it is set up";
    Enter(Spawn("SupplyTruck", SandboxSpawnSide::Own, Front()));
    Hold(Key::W, true);
    game.Run(0.5);
    EXPECT_FALSE(IsTold(Reason));
    game.Press(Key::R);
    game.Run(0.5);
    EXPECT_TRUE(IsTold(Reason));
}

TEST_F(FirstPersonTests, StartOpensTheMenu) {
    Enter(Spawn("HeavyTank", SandboxSpawnSide::Own, Front()));
    game.Devices.Gamepad.Present = true;
    game.Devices.InUse = Engine::Device::Gamepad;
    game.Devices.Gamepad.Pressed.set(static_cast<std::size_t>(Engine::PadButton::Start));
    game.Frame();
    EXPECT_TRUE(game.Fight().IsMenuOpen());
    EXPECT_TRUE(Rig().Seat());
}

TEST_F(FirstPersonTests, WhoeverClosesTheMenuSteersOn) {
    Enter(Spawn("HeavyTank", SandboxSpawnSide::Own, Front()));
    game.Push(Engine::PadButton::Start);
    game.Push(Engine::PadButton::Select);
    EXPECT_FALSE(game.Fight().IsMenuOpen());
    EXPECT_TRUE(Rig().Seat());

    game.Push(Engine::PadButton::Start);
    game.Press(Key::I);
    game.Run(1);
    EXPECT_TRUE(game.Fight().IsMenuOpen());
    EXPECT_TRUE(game.Fight().Scene.Camera.IsRunning()) << "the view finds back while the match stands still";
}

TEST_F(FirstPersonTests, NewsLeavesTheHorizonFree) {
    const Engine::Element& news = *game.CanvasOf("News").SafeArea().Children().front();
    const auto begin = [&] { return WindowlessGame::Screen.y - news.ScreenBounds().Y - news.ScreenBounds().Height; };
    const float before = begin();
    Enter(Spawn("HeavyTank", SandboxSpawnSide::Own, Front()));
    EXPECT_LT(begin(), 20);
    game.Press(Key::Escape);
    game.Run(1);
    EXPECT_EQ(begin(), before);
}

TEST_F(FirstPersonTests, WhoeverStepsInWhileTheMatchWaitsLetsItGoOn) {
    const EntityKey tank = Spawn("HeavyTank", SandboxSpawnSide::Own, Front());
    game.Press(Key::Escape);
    ASSERT_TRUE(game.Fight().IsMenuOpen());
    Enter(tank);
    EXPECT_FALSE(game.Fight().IsMenuOpen());
    game.Run(1);
    game.Press(Key::Escape);
    game.Run(1);
    EXPECT_FALSE(Rig().HoldsControls());
}

TEST_F(FirstPersonTests, WhoLosesTheirPlaceInAUnitIsTold) {
    Enter(Spawn("HeavyTank", SandboxSpawnSide::Own, Front()));
    // As after a long break of the line.
    game.Fight().Match().EndSteering();
    game.Run(1);
    EXPECT_FALSE(Rig().Seat());
    EXPECT_TRUE(IsTold("Your unit is on its own again"));
}

TEST_F(FirstPersonTests, TheEndOfTheMatchPutsThePlayerAboveTheBattlefield) {
    WindowlessGame battle;
    battle.Devices.Mouse.Locked = true;
    battle.Run(0.5);
    battle.Fight().FirstPerson.Enter(battle.FindOwn("Harvester")->Key);
    battle.Run(0.6);
    ASSERT_TRUE(battle.Fight().FirstPerson.Seat());
    const Subscription listening = battle.Fight().FirstPerson.Dismissed.Subscribe(
        [] { ADD_FAILURE() << "the end of the match says enough by itself"; });
    battle.Fight().Match().Forfeit();
    battle.Run(1.5);
    EXPECT_FALSE(battle.Fight().FirstPerson.HoldsControls());
    EXPECT_EQ(battle.Scene.FaultCount(), 0);
}

}  // namespace
}  // namespace Ordovan::Bootstrap
