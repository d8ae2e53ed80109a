#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <numbers>
#include <set>

#include "Content/ModelLibrary.h"
#include "Definitions/BuildingDefinitions.h"
#include "Definitions/UnitDefinitions.h"
#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/Components/Light.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Presentation/Battlefield.h"
#include "Presentation/Units/FactionModel.h"
#include "Presentation/Units/PartBindings.h"

namespace Ordovan::Presentation {
namespace {

using namespace Match;
using namespace Engine;

Vector3 PlaceOf(const Battlefield& field, const ViewEntity& entity) {
    return field.Entities.VisualRoot(entity.Key)->Position();
}

/// Where a node looks, over the ground: models look along their -z.
Vector2 LookOf(const Node& node) {
    return -glm::normalize(Vector2(node.Forward().x, node.Forward().z));
}

/// Of what never moves.
Bounds BodyOf(const Content::Model& model) {
    Bounds body;
    for (const MeshVertex& vertex : model.Shape().Data().Vertices) {
        if (vertex.Bone == 0) {
            body.Grow(vertex.Position);
        }
    }
    return body;
}

TEST(EntityView, HasAModelForEverythingInTheGame) {
    for (const UnitDefinition& unit : UnitDefinitions::All()) {
        const Content::Model* model = FindModel(unit.Id, Faction::Vanguard);
        ASSERT_TRUE(model) << unit.Id.Text();
        const bool hasMuzzle = std::ranges::any_of(model->Joints(), [](const auto& p) { return p.Name == "Muzzle"; });
        EXPECT_EQ(hasMuzzle, unit.Damage > 0 && unit.WeaponType != WeaponType::Claws) << unit.Id.Text();
    }
    for (const BuildingDefinition& building : BuildingDefinitions::All()) {
        const Content::Model* model = Content::FindModel(building.Id);
        ASSERT_TRUE(model) << building.Id.Text();
        // Cranes and pumps aside, it stays on its own ground.
        const Bounds body = BodyOf(*model);
        EXPECT_LE(body.Size().x, 8.01f * static_cast<float>(building.FootprintX)) << building.Id.Text();
        EXPECT_LE(body.Size().z, 8.01f * static_cast<float>(building.FootprintZ)) << building.Id.Text();
    }
}

TEST(PartBindings, AreRightOnEveryModelOfBothSides) {
    Scene scene;
    std::vector<Name> types;
    std::ranges::transform(UnitDefinitions::All(), std::back_inserter(types), &UnitDefinition::Id);
    std::ranges::transform(BuildingDefinitions::All(), std::back_inserter(types), &BuildingDefinition::Id);
    for (const Name type : types) {
        for (const Faction side : {Faction::Vanguard, Faction::Syndicate}) {
            EXPECT_EQ(PartBindings::Validate(type, FindModel(type, side)->Place(scene.Root())), "");
        }
    }
}

TEST(PartBindings, SayWhatIsWrong) {
    Scene scene;
    const auto faultOf = [&](const char* barrel, const char* carrier) {
        const Content::Model model("Tank", {{.Name = "Hull", .Shape = MeshData::Cube()},
                                            {.Name = "Turret", .Shape = MeshData::Cube()},
                                            {.Name = barrel, .Parent = carrier, .Shape = MeshData::Cube()},
                                            {.Name = "Muzzle", .Parent = barrel}});
        return PartBindings::Validate("MediumTank", model.Place(scene.Root()));
    };
    EXPECT_EQ(faultOf("Barrel", "Turret"), "");
    EXPECT_EQ(faultOf("Barrel", "Hull"), "[MediumTank] Barrel must be direct hierarchical child of Turret.");
    EXPECT_EQ(faultOf("Gun", "Turret"),
              "[MediumTank] Missing required transform references (Hull, Turret, Barrel, or Muzzle).");
    EXPECT_EQ(PartBindings::Validate("Minigunner", scene.Root().AddChild("Nobody")),
              "[Minigunner] Visuals root must have exactly 1 child mesh, found 0.");
}

/// Where on a model its moving parts are: each with the part that carries it.
std::set<std::pair<std::string, std::string>> MovingPartsOf(const Content::Model& model) {
    std::set<std::pair<std::string, std::string>> parts;
    for (const Content::Model::Joint& piece : model.Joints()) {
        for (const char* name :
             {"Turret", "Barrel", "Muzzle", "Torso", "Brow", "LeftLeg", "RightLeg", "Rotor", "TailRotor", "Drill",
              "HarvestedCrystals", "Dish", "Crane", "PumpArm", "Missile", "Searchlight"}) {
            if (piece.Name == name) {
                parts.emplace(name, piece.Parent < 0 ? "" : model.Joints()[piece.Parent].Name);
            }
        }
    }
    return parts;
}

class SyndicateModelTests : public ::testing::Test {
protected:
    /// Its own model, which does what the other faction's does.
    static const Content::Model& Check(std::string_view id) {
        const Content::Model& first = *FindModel(id, Faction::Vanguard);
        const Content::Model& own = *FindModel(id, Faction::Syndicate);
        EXPECT_NE(&own, &first) << id;
        EXPECT_EQ(MovingPartsOf(own), MovingPartsOf(first)) << id;
        return own;
    }
};

TEST_F(SyndicateModelTests, EachUnitHasItsOwnWithAllThatMoves) {
    for (const UnitDefinition& unit : UnitDefinitions::All()) {
        const Content::Model& model = Check(unit.Id);
        const bool rolls = std::ranges::any_of(
            model.Joints(), [](const auto& p) { return p.Name.starts_with("Wheel") || p.Name == "LeftTread"; });
        EXPECT_EQ(rolls, unit.IsGroundVehicle()) << unit.Id.Text();
    }
}

TEST_F(SyndicateModelTests, EachBuildingHasItsOwnOnItsOwnGround) {
    for (const BuildingDefinition& building : BuildingDefinitions::All()) {
        const Bounds body = BodyOf(Check(building.Id));
        EXPECT_LE(body.Size().x, 8.01f * static_cast<float>(building.FootprintX)) << building.Id.Text();
        EXPECT_LE(body.Size().z, 8.01f * static_cast<float>(building.FootprintZ)) << building.Id.Text();
    }
}

TEST(EntityView, BuildsManyNewcomersOverSeveralFrames) {
    Battlefield field;
    for (int i = 0; i < 100; ++i) {
        field.Add("Minigunner", {i * 5.0, 0, 0});
    }
    field.Frame();
    EXPECT_EQ(field.Entities.RenderedCount(), 48);
    EXPECT_EQ(field.Entities.PendingCount(), 52);

    // One who dies while waiting is never built.
    field.Known.pop_back();
    field.Frame();
    field.Frame();
    EXPECT_EQ(field.Entities.RenderedCount(), 99);
    EXPECT_EQ(field.Entities.PendingCount(), 0);
    EXPECT_EQ(field.Entities.GetVisibleEntities()[98].Position.X, 98 * 5);

    field.Known.clear();
    field.Frame();
    EXPECT_EQ(field.Entities.RenderedCount(), 0);
}

/// The match moves units ten times a second, whatever the screen does.
class DriveTests : public ::testing::TestWithParam<double> {};

TEST_P(DriveTests, UnitsMoveEvenlyAtAnyFrameRate) {
    const double seconds = 1 / GetParam();
    constexpr double Speed = 16;
    Battlefield field;
    ViewEntity& tank = field.Add("MediumTank", {0, 0, 0});
    tank.Heading = -std::numbers::pi / 2;
    double slowest = INFINITY;
    double fastest = 0;
    Vector3 before(0);
    for (double time = 0; time < 4; time += seconds) {
        tank.Position.X = Speed * std::floor(time / 0.1) * 0.1;
        field.Frame(seconds);
        const Vector3 now = PlaceOf(field, tank);
        if (time > 1) {
            slowest = std::min(slowest, (now.x - before.x) / seconds);
            fastest = std::max(fastest, (now.x - before.x) / seconds);
            EXPECT_LT(tank.Position.X - now.x, 0.25 * Speed);
        }
        before = now;
    }
    EXPECT_GT(slowest, 0.85 * Speed);
    EXPECT_LT(fastest, 1.15 * Speed);
    EXPECT_NEAR(LookOf(*field.Entities.VisualRoot(tank.Key)).x, 1, 1e-3);

    field.Run(1);
    EXPECT_NEAR(PlaceOf(field, tank).x, tank.Position.X, 1e-3);
}

TEST(EntityView, UnitsFaceTheirWayInSlowPicturesToo) {
    Battlefield field;
    ViewEntity& soldier = field.Add("Minigunner", {0, 0, 0});
    for (int frame = 0; frame < 8; ++frame) {
        soldier.Position.X += 3;
        field.Frame(0.25);
    }
    EXPECT_NEAR(LookOf(*field.Entities.VisualRoot(soldier.Key)).x, 1, 1e-2);
}

TEST(EntityView, NoTankTurnsBeforeItsCornerOverASlowLine) {
    Battlefield field;
    ViewEntity& tank = field.Add("MediumTank", {0, 0, 0});
    for (int frame = 0; frame < 240; ++frame) {
        if (frame % 20 == 0) {
            const bool isRound = frame >= 120;
            (isRound ? tank.Position.Z : tank.Position.X) += 5;
            tank.Heading = isRound ? std::numbers::pi : -std::numbers::pi / 2;
            field.Entities.Present(field.Picture());
        }
        field.Scene.RunFrame(1.0 / 60);
        if (PlaceOf(field, tank).z == 0) {
            EXPECT_GT(LookOf(*field.Entities.VisualRoot(tank.Key)).x, 0.9);
        }
    }
    EXPECT_GT(LookOf(*field.Entities.VisualRoot(tank.Key)).y, 0.9);
}

INSTANTIATE_TEST_SUITE_P(FrameRates, DriveTests, ::testing::Values(24, 30, 37, 60, 144));

/// The height of the sole that is lower.
float LowestFoot(const Node& soldier) {
    const MeshRenderer& body = *soldier.FindBelow<MeshRenderer>();
    float lowest = 9;
    for (const MeshVertex& corner : body.Shape->Data().Vertices) {
        lowest = std::min(lowest, (body.PoseOf(corner.Bone) * Vector4(corner.Position, 1)).y);
    }
    return lowest;
}

TEST(EntityView, SoldiersNeitherFloatNorSinkWhetherTheyRunOrKneel) {
    Battlefield field;
    ViewEntity& stands = field.Add("Minigunner", {0, 0, 0});
    ViewEntity& kneels = field.Add("Minigunner", {9, 0, 0});
    field.Run(0.2);
    const Node& standing = *field.Entities.VisualRoot(stands.Key);
    const Node& kneeling = *field.Entities.VisualRoot(kneels.Key);
    const float hip = standing.FindChild("Torso")->Position().y;
    stands.AimPosition = kneels.AimPosition = WorldPosition{0, 1, -20};
    field.Run(2);
    EXPECT_GT(standing.FindChild("Torso")->Position().y, 0.95f * hip);
    EXPECT_LT(kneeling.FindChild("Torso")->Position().y, 0.7f * hip);
    EXPECT_NEAR(LowestFoot(standing), 0, 0.15);
    EXPECT_NEAR(LowestFoot(kneeling), 0, 0.15);

    stands.AimPosition = {};
    for (int frame = 0; frame < 120; ++frame) {
        stands.Position.X -= 0.2;
        field.Frame();
        EXPECT_NEAR(LowestFoot(standing), 0, 0.35);
    }
}

TEST(EntityView, GatesOpenForTheirOwnWhoDriveByAndCloseAgain) {
    Battlefield field;
    const ViewEntity& factory = field.Add("WarFactory", {0, 0, 0}, EntityKind::Building);
    ViewEntity& tank = field.Add("MediumTank", {0, 0, -24});
    tank.Team = 2;
    field.Run(0.2);
    const Node& gate = *field.Entities.VisualRoot(factory.Key)->FindChild("Gate");
    const auto isOpenAfter = [&](double speed) {
        for (int step = 0; step < 20; ++step) {
            tank.Position.X += (step < 10 ? 0.1 : -0.1) * speed;
            field.Run(0.1);
        }
        return gate.LocalScale().y < 0.2f;
    };
    EXPECT_FALSE(isOpenAfter(8));
    tank.Team = 1;
    EXPECT_TRUE(isOpenAfter(8));
    EXPECT_FALSE(isOpenAfter(0));
}

TEST(EntityView, PutsDownWhatIsFarAway) {
    Battlefield field;
    ViewEntity& tank = field.Add("MediumTank", {0, 0, 0});
    field.Run(0.1);
    tank.Position.X = 60;
    field.Frame();
    EXPECT_EQ(PlaceOf(field, tank).x, 60);
}

TEST(EntityView, NobodyWhirlsRoundWhoIsPushedOrStopsAfterReversing) {
    struct Case {
        const char* Unit;
        /// Units a second.
        Vector2 Speed;
    };
    for (const auto& [unit, speed] :
         {Case{"MediumTank", {0, -9.6f}}, {"MediumTank", {3.5f, 0}}, {"Minigunner", {0, -3.5f}}}) {
        SCOPED_TRACE(unit);
        Battlefield field;
        ViewEntity& moved = field.Add(unit, {0, 0, 0});
        moved.Heading = std::numbers::pi;
        field.Frame();
        for (int step = 0; step < 20; ++step) {
            const bool isStill = step >= 10;
            moved.IsReversing = speed.y < -4 && !isStill;
            moved.Position.X += isStill ? 0 : 0.1 * speed.x;
            moved.Position.Z += isStill ? 0 : 0.1 * speed.y;
            for (int frame = 0; frame < 6; ++frame) {
                field.Frame();
                EXPECT_GT(LookOf(*field.Entities.VisualRoot(moved.Key)).y, 0.7);
            }
        }
    }
}

TEST(EntityView, ATankThatTurnsOnTheSpotIsSeenToTurn) {
    Battlefield field;
    ViewEntity& tank = field.Add("MediumTank", {0, 0, 0});
    field.Frame();
    EXPECT_NEAR(LookOf(*field.Entities.VisualRoot(tank.Key)).y, -1, 1e-3);
    tank.Heading = std::numbers::pi / 2;
    field.Run(0.1);
    EXPECT_GT(LookOf(*field.Entities.VisualRoot(tank.Key)).x, -0.9) << "not at once";
    field.Run(1);
    EXPECT_NEAR(LookOf(*field.Entities.VisualRoot(tank.Key)).x, -1, 1e-3);
}

TEST(EntityView, GunsFollowTheirTargetAndSoldiersTurnToIt) {
    Battlefield field;
    ViewEntity& tank = field.Add("MediumTank", {0, 0, 0});
    ViewEntity& soldier = field.Add("Minigunner", {0, 0, 20});
    const ViewEntity& enemy = field.Add("Gunship", {20, 0, 0});
    tank.TargetKey = soldier.TargetKey = enemy.Key;
    field.Run(2);

    const Node* turret = field.Entities.Turret(tank.Key);
    ASSERT_TRUE(turret);
    EXPECT_NEAR(LookOf(*turret).x, 1, 1e-2);
    EXPECT_LT(LookOf(*field.Entities.VisualRoot(tank.Key)).x, 0.1);
    EXPECT_NEAR(LookOf(*field.Entities.VisualRoot(soldier.Key)).x, std::sqrt(0.5), 1e-2);

    // The gunship flies, so the gun points up.
    const auto muzzle = field.Entities.TryGetAnchor(tank.Key, Anchor::Muzzle);
    EXPECT_GT(muzzle->y, turret->Position().y + 1);
}

TEST(EntityView, AircraftFlyAboveAllRocks) {
    Battlefield field;
    const ViewEntity& plane = field.Add("Fighter", {5, 3, 5});
    field.Frame();
    EXPECT_EQ(field.Entities.GetVisibleEntities()[0].Position.Y, GameDefinition::Default.AirCruiseHeight);
    EXPECT_EQ(PlaceOf(field, plane).y, GameDefinition::Default.AirCruiseHeight);
}

TEST(EntityView, BuildingsRiseInStages) {
    Battlefield field;
    ViewEntity& plant = field.Add("PowerPlant", {50, 0, 50}, EntityKind::Building);
    plant.IsBuilt = false;
    const auto wallsAt = [&](double progress) {
        plant.BuildProgress = progress;
        field.Frame();
        const Node& root = *field.Entities.VisualRoot(plant.Key);
        EXPECT_FALSE(root.FindChild("Body")->IsActive());
        // Scaffolding and cranes are nobody's colour.
        float top = 0;
        for (const MeshVertex& vertex :
             root.FindChild("PowerPlantSite/Shape")->Find<MeshRenderer>()->Shape->Data().Vertices) {
            top = vertex.Finish == ModelFinish::Team ? std::max(top, vertex.Position.y) : top;
        }
        return top;
    };
    const float foundation = wallsAt(0);
    const float half = wallsAt(0.5);
    EXPECT_LT(foundation, 1);
    EXPECT_GT(half, 2 * foundation);
    EXPECT_GT(wallsAt(0.9), 1.2f * half);
    plant.IsBuilt = true;
    field.Frame();
    const Node& root = *field.Entities.VisualRoot(plant.Key);
    EXPECT_TRUE(root.FindChild("Body")->IsActive());
    EXPECT_FALSE(root.FindChild("PowerPlantSite"));
}

TEST(EntityView, WhoLooksAtABuildingSeesThatItHasJustBeenFinished) {
    Battlefield field;
    Node& eye = field.Scene.Root().AddChild("Eye");
    eye.Add<Camera>();
    for (const bool isWatched : {true, false}) {
        ViewEntity& plant = field.Add("PowerPlant", {isWatched ? 50.0 : 500.0, 0, 50}, EntityKind::Building);
        plant.IsBuilt = false;
        eye.SetLocalPose({50, 60, 50}, Rotation({90, 0, 0}));
        field.Frame();
        plant.IsBuilt = true;
        field.Frame();
        const Light& lamp = *field.Entities.VisualRoot(plant.Key)->FindBelow<Light>();
        EXPECT_EQ(lamp.IsRunning(), isWatched);
        field.Run(1);
        eye.SetLocalPose({static_cast<float>(plant.Position.X), 60, 50}, Rotation({90, 0, 0}));
        field.Frame();
        EXPECT_FALSE(lamp.IsRunning()) << "it is old news";
    }
}

TEST(EntityView, WhoHoldsABuildingIsHiddenAndShootsFromItsWindows) {
    Battlefield field;
    ViewEntity& soldier = field.Add("Minigunner", {10, 0, 0});
    field.Frame();
    soldier.IsGarrisoned = true;
    field.Frame();
    EXPECT_FALSE(field.Entities.VisualRoot(soldier.Key)->IsActive());
    EXPECT_EQ(field.Entities.TryGetAnchor(soldier.Key, Anchor::Muzzle), Vector3(10, 6, 0));
    soldier.IsGarrisoned = false;
    field.Frame();
    EXPECT_TRUE(field.Entities.VisualRoot(soldier.Key)->IsActive());
}

TEST(EntityView, HarvestersDigAndCarryCrystal) {
    Battlefield field;
    const EntityKey harvester = field.Add("Harvester", {0, 0, 0}).Key;
    field.Frame();
    const Node& root = *field.Entities.VisualRoot(harvester);
    const Node& drill = *root.FindChild("Drill");
    const Quaternion rest = drill.LocalRotation();
    EXPECT_FALSE(root.FindChild("HarvestedCrystals")->IsActive());
    field.Frame();
    EXPECT_EQ(drill.LocalRotation(), rest);

    field.Entities.ShowHarvesters(
        {{.Key = harvester, .State = HarvesterState::Harvesting, .Cargo = 50, .Capacity = 700}});
    field.Frame();
    EXPECT_TRUE(root.FindChild("HarvestedCrystals")->IsActive());
    EXPECT_FALSE(root.FindChild("HarvestedBlueCrystals")->IsActive());
    EXPECT_NE(drill.LocalRotation(), rest);
}

TEST(EntityView, LooksAnewAtWhatHasChanged) {
    Battlefield field;
    ViewEntity& decoy = field.Add("HeavyTank", {0, 0, 0});
    field.Frame();
    EXPECT_FALSE(field.Entities.VisualRoot(decoy.Key)->FindChild("DecoyBadge"));
    decoy.DefinitionId = "Decoy";
    field.Frame();
    EXPECT_TRUE(field.Entities.VisualRoot(decoy.Key)->FindChild("DecoyBadge"));
    EXPECT_EQ(field.Entities.RenderedCount(), 1);
}

}  // namespace
}  // namespace Ordovan::Presentation
