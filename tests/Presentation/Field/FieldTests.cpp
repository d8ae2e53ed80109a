#include <gtest/gtest.h>

#include "Content/ModelLibrary.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Scene/Scene.h"
#include "Match/TestGrid.h"
#include "Presentation/Battlefield.h"
#include "Presentation/Effects/Kit/EffectKit.h"
#include "Presentation/Field/BaseFlags.h"
#include "Presentation/Field/Casualties.h"
#include "Presentation/Field/ControlPointView.h"
#include "Presentation/Field/CrateView.h"
#include "Presentation/Field/Dismantling.h"
#include "Presentation/Field/MissileSilos.h"
#include "Presentation/Field/StructureView.h"
#include "Presentation/Field/SupplyTruckView.h"
#include "Presentation/Field/WreckView.h"
#include "Presentation/Units/EntityVisual.h"
#include "Presentation/Units/TeamColors.h"
#include "Presentation/World/Fog/FogView.h"
#include "Presentation/World/MapView.h"
#include "Presentation/World/Structures.h"
#include "Rules/Maps/MapGenerator.h"

namespace Ordovan::Presentation {
namespace {

using namespace Match;
using namespace Rules;
using namespace Engine;

class FieldTests : public ::testing::Test {
protected:
    template <typename View>
    void Show(View& shown, double seconds = 0.1) {
        shown.Present(view);
        scene.RunFrame(seconds);
    }

    RenderSettings settings;
    Scene scene;
    EffectKit& kit = scene.Root().AddChild("Kit").Add<EffectKit>();
    ViewProjection view{.Stamp = {{1, 2}, 1, 1}, .ViewerTeam = 1};
};

TEST(Casualties, FallWhereTheyStoodAndSinkInTheEnd) {
    Battlefield field;
    auto& fallen = field.Scene.Root().AddChild("Fallen").Add<Casualties>(field.Entities);
    const EntityKey tank = field.Add("MediumTank", {20, 0, 0}).Key;
    const EntityKey soldier = field.Add("Minigunner", {5, 0, 0}).Key;
    field.Run(0.2);
    field.Known.clear();
    field.Now.Readouts = Share<ProjectedReadout>({{.Kind = CombatReadoutKind::Destroyed, .Target = tank},
                                                  {.Kind = CombatReadoutKind::Destroyed, .Target = soldier}});
    fallen.Present(*field.Picture());
    field.Run(2);
    ASSERT_EQ(fallen.Count(), 1);
    const Node& body = *fallen.GetNode().Children()[0];
    EXPECT_NEAR(body.Position().x, 5, 1);
    EXPECT_LT(std::abs(body.Up().y), 0.2f);
    field.Run(12);
    EXPECT_EQ(fallen.Count(), 0);
}

TEST(Casualties, NobodyLiesThereAtOnceWhenABombHitsMany) {
    Battlefield field;
    auto& fallen = field.Scene.Root().AddChild("Fallen").Add<Casualties>(field.Entities);
    std::vector<ProjectedReadout> losses;
    for (int i = 0; i < 48; ++i) {
        const EntityKey soldier = field.Add("Minigunner", {i * 5.0, 0, 0}).Key;
        losses.push_back({.Kind = CombatReadoutKind::Destroyed, .Target = soldier});
    }
    field.Run(0.2);
    field.Now.Readouts = Share(std::move(losses));
    fallen.Present(*field.Picture());
    field.Scene.RunFrame(0.02);
    for (const auto& body : fallen.GetNode().Children()) {
        EXPECT_GT(body->Up().y, 0.9f);
    }
    field.Scene.RunFrame(5);
    EXPECT_EQ(fallen.Count(), 24) << "the first make room";
}

TEST_F(FieldTests, WhatIsSoldIsTakenDownAndWhatIsDestroyedIsNot) {
    auto& sold = scene.Root().AddChild("Sold").Add<Dismantling>(kit);
    const auto building = [](std::int64_t id, int team, bool isRemembered = false) {
        return std::make_shared<const ViewEntity>(ViewEntity{.Key = {{1, 2}, EntityKind::Building, id},
                                                             .Team = team,
                                                             .DefinitionId = "Barracks",
                                                             .Position = {},
                                                             .IsAlive = true,
                                                             .IsBuilt = true,
                                                             .IsRemembered = isRemembered});
    };
    view.Entities = Share<std::shared_ptr<const ViewEntity>>(
        {building(1, 1), building(2, 1), building(3, 2), building(5, 2, true)});
    Show(sold);
    EXPECT_TRUE(sold.GetNode().Children().empty());
    view.Entities = EmptyList<std::shared_ptr<const ViewEntity>>();
    view.Readouts = Share<ProjectedReadout>(
        {{.Kind = CombatReadoutKind::Destroyed, .Target = EntityKey{{1, 2}, EntityKind::Building, 2}}});
    Show(sold);
    EXPECT_EQ(sold.GetNode().Children().size(), 2u) << "one of each side";
    for (int frame = 0; frame < 30; ++frame) {
        Show(sold);
    }
    EXPECT_TRUE(sold.GetNode().Children().empty());

    view.Entities = Share<std::shared_ptr<const ViewEntity>>({building(4, 1)});
    Show(sold);
    view.Entities = EmptyList<std::shared_ptr<const ViewEntity>>();
    view.ServerTime += 30;
    Show(sold);
    EXPECT_TRUE(sold.GetNode().Children().empty()) << "who was away isn't told what became of it";
}

TEST(MissileSilos, StandEmptyFromTheLaunchUntilTheNextMissileIsReady) {
    Battlefield field;
    auto& silos = field.Scene.Root().AddChild("Silos").Add<MissileSilos>(field.Entities);
    field.Presented = [&] { silos.Present(*field.View); };
    const EntityKey own = field.Add("NuclearSilo", {0, 0, 0}, EntityKind::Building).Key;
    const EntityKey second = field.Add("NuclearSilo", {40, 0, 0}, EntityKind::Building).Key;
    ViewEntity& enemy = field.Add("NuclearSilo", {80, 0, 0}, EntityKind::Building);
    enemy.Owner = 2001;
    enemy.Faction = Faction::Syndicate;
    const auto missiles = [&] {
        std::string standing;
        for (const EntityKey& silo : {own, second, enemy.Key}) {
            standing += field.Entities.VisualRoot(silo)->FindChild("Missile")->IsActive() ? "|" : ".";
        }
        return standing;
    };
    field.Frame();
    EXPECT_EQ(missiles(), "|||");
    const auto launch = [](double x) {
        return AbilityReadout{.Event = StrikeEvent::NukeLaunch, .LaunchOrigin = WorldPosition{x, 0, 0}};
    };
    field.Now.AbilityReadouts = Share<AbilityReadout>({launch(0), launch(80), {.Event = StrikeEvent::NukeLaunch}});
    // The power was short for a while.
    field.Now.OwnAbilities = Share<AbilitySnapshot>({{.Owner = 1001, .Ability = "nuke", .ReadyAt = 200}});
    field.Frame(179);
    field.Now.AbilityReadouts = EmptyList<AbilityReadout>();
    field.Frame(2);
    EXPECT_EQ(missiles(), ".|.");
    field.Frame(20);
    EXPECT_EQ(missiles(), ".||");
    field.Frame();
    EXPECT_EQ(missiles(), "|||");
}

TEST_F(FieldTests, WrecksLieBurntWhereTheyBlockAndSinkInTheEnd) {
    const auto& entities = scene.Root().AddChild("Entities").Add<EntityView>();
    auto& wrecks = scene.Root().AddChild("Wrecks").Add<WreckView>(entities, kit);
    view.Wrecks = Share<WreckSnapshot>({{.Id = 4,
                                         .DefinitionId = "HeavyTank",
                                         .Faction = Faction::Syndicate,
                                         .Position = {30, 0, 40},
                                         .ExpiresAt = 90},
                                        {.Id = 5, .DefinitionId = "Harvester", .ExpiresAt = 90}});
    Show(wrecks);
    ASSERT_EQ(wrecks.GetNode().Children().size(), 2u);
    const Node& tank = *wrecks.GetNode().Children()[0];
    EXPECT_EQ(tank.Name(), "F2_HeavyTank");
    EXPECT_EQ(tank.Position().x, 30);
    EXPECT_EQ(tank.Position().z, 40);
    EXPECT_NE(tank.FindBelow<MeshRenderer>()->Instance().Tint, MeshInstance::FromMaterial);
    EXPECT_GT(kit.Smoke.LiveCount(), 0);

    const float height = tank.Position().y;
    view.ServerTime = 88.5;
    Show(wrecks);
    EXPECT_NEAR(tank.Position().y, height - 1.25f, 1e-3);

    view.Wrecks = Share<WreckSnapshot>({{.Id = 5, .DefinitionId = "Harvester", .ExpiresAt = 90}});
    Show(wrecks);
    ASSERT_EQ(wrecks.GetNode().Children().size(), 2u) << "it sinks to the end";
    EXPECT_LT(tank.Position().y, height - 1.25f);
    for (int second = 0; second < 3; ++second) {
        Show(wrecks, 1);
    }
    ASSERT_EQ(wrecks.GetNode().Children().size(), 1u);
    EXPECT_EQ(wrecks.GetNode().Children()[0]->Name(), "Harvester");
}

TEST_F(FieldTests, WrecksFallWithTheirBridge) {
    const auto& entities = scene.Root().AddChild("Entities").Add<EntityView>();
    auto& wrecks = scene.Root().AddChild("Wrecks").Add<WreckView>(entities, kit);
    view.Wrecks = Share<WreckSnapshot>({{.Id = 1, .Position = {50, 0, 50}, .ExpiresAt = 90},
                                        {.Id = 2, .Position = {50, 0, 80}, .ExpiresAt = 90},
                                        {.Id = 3, .Position = {90, 0, 50}, .ExpiresAt = 90}});
    const auto heights = [&](bool isBroken) {
        view.Bridges =
            Share<BridgeSnapshot>({{.Center = {50, 0, 50}, .SizeX = 24, .SizeZ = 64, .Destroyed = isBroken}});
        Show(wrecks);
        std::vector<float> found;
        for (const auto& wreck : wrecks.GetNode().Children()) {
            found.push_back(wreck->Position().y);
        }
        return found;
    };
    const std::vector<float> before = heights(false);
    const std::vector<float> after = heights(true);
    EXPECT_LT(after[0], before[0] - 2) << "in the river";
    EXPECT_LT(after[1], before[1]) << "on what still hangs from the bank";
    EXPECT_GT(after[1], before[1] - 0.5f);
    EXPECT_EQ(after[2], before[2]);
}

TEST(WreckView, AWreckRollsOutFromWhereItsVehicleWasDrawn) {
    Battlefield field;
    auto& kit = field.Scene.Root().AddChild("Kit").Add<EffectKit>();
    auto& wrecks = field.Scene.Root().AddChild("Wrecks").Add<WreckView>(field.Entities, kit);
    field.Presented = [&] { wrecks.Present(*field.View); };
    ViewEntity& tank = field.Add("MediumTank", {0, 0, 0});
    field.Run(0.5);
    // Over a slow line, it has come that far when its end is told.
    tank.Position.X = 8;
    field.Frame();
    field.Now.Readouts = Share<ProjectedReadout>(
        {{.Kind = CombatReadoutKind::Destroyed, .Target = tank.Key, .Position = WorldPosition{8, 0, 0}}});
    field.Now.Wrecks =
        Share<WreckSnapshot>({{.Id = 1, .DefinitionId = "MediumTank", .Position = {8, 0, 0}, .ExpiresAt = 90}});
    const float drawn = field.Entities.Find(tank.Key)->Place().x;
    field.Known.clear();
    field.Frame();
    const Node& wreck = *wrecks.GetNode().Children()[0];
    EXPECT_NEAR(wreck.Position().x, drawn, 1);
    field.Now.Readouts = EmptyList<ProjectedReadout>();
    field.Run(2);
    EXPECT_EQ(wreck.Position().x, 8);
}

TEST_F(FieldTests, CratesStayUntilTheyAreTaken) {
    auto& crates = scene.Root().AddChild("Crates").Add<CrateView>();
    view.Crates = Share<CrateSnapshot>(
        {{.Id = 1, .Kind = CrateKind::Credits, .Position = {5, -3, 6}}, {.Id = 2, .Kind = CrateKind::Repair}});
    Show(crates);
    ASSERT_EQ(crates.GetNode().Children().size(), 2u);
    EXPECT_EQ(crates.GetNode().Children()[0]->Position(), Vector3(5, 0, 6));
    EXPECT_EQ(crates.GetNode().Children()[1]->Name(), "RepairCrate");
    view.Crates = EmptyList<CrateSnapshot>();
    Show(crates);
    EXPECT_TRUE(crates.GetNode().Children().empty());
}

TEST_F(FieldTests, AControlPointShowsItsOwnerAndHowFarItsCaptureIs) {
    auto& fog = scene.Root().AddChild("Fog").Add<FogView>(settings, TestGrid({"....", "...."}).Grid.Blueprint());
    auto& points = scene.Root().AddChild("Points").Add<ControlPointView>(fog);
    const auto lines = [&] {
        int count = 0;
        for (const LineRenderer* line : points.GetNode().FindAll<LineRenderer>()) {
            count += line->IsRunning();
        }
        return count;
    };
    const auto isPainted = [&](int team) {
        Scene other;
        Node& model = Content::FindModel("FuelDepot")->Place(other.Root());
        Content::PaintTeam(model, PaintOfTeam(team, 1));
        const auto expected = model.FindAll<MeshRenderer>();
        const auto shown = points.GetNode().FindAll<MeshRenderer>();
        const auto paint = [](const MeshRenderer* part) { return part->Instance().Paint; };
        return std::ranges::equal(expected, shown, {}, paint, paint);
    };
    view.ControlPoints = Share<ControlPointSnapshot>({{.Kind = ControlPointKind::FuelDepot}});
    Show(points);
    EXPECT_TRUE(isPainted(0));
    EXPECT_EQ(lines(), 1);
    view.ControlPoints = Share<ControlPointSnapshot>(
        {{.Kind = ControlPointKind::FuelDepot, .OwnerTeam = 2, .Progress = 0.5, .ProgressTeam = 1}});
    Show(points);
    EXPECT_TRUE(isPainted(2));
    EXPECT_EQ(lines(), 2);
    // Whoever stands in the land sees none where nobody has been.
    fog.SeeFromWithin(1);
    Show(points);
    EXPECT_FALSE(points.GetNode().FindChild("FuelDepot")->IsActive());
    EXPECT_EQ(lines(), 0);
}

class StructureTests : public FieldTests {
protected:
    StructureTests() {
        map.Build().Finish();
        for (int i = 0; i < static_cast<int>(blueprint->Obstacles().size()); ++i) {
            bridge = map.BridgeObject(i) ? i : bridge;
            const Structure* landmark = map.LandmarkObject(i);
            house = landmark && landmark->Ruin ? i : house;
        }
    }

    std::shared_ptr<const MapBlueprint> blueprint =
        std::make_shared<const MapBlueprint>(MapGenerator::Generate("river", 7));
    MapView& map = scene.Root().AddChild("Map").Add<MapView>(blueprint);
    StructureView& structures = scene.Root().AddChild("Structures").Add<StructureView>(map, kit);
    int bridge = -1;
    int house = -1;
};

TEST_F(StructureTests, ABridgeFallsAndIsRepaired) {
    const Structure& shown = *map.BridgeObject(bridge);
    const auto show = [&](bool destroyed) {
        view.Bridges = Share<BridgeSnapshot>({{.Index = bridge, .Destroyed = destroyed}});
        Show(structures);
        EXPECT_EQ(shown.Whole->IsActive(), !destroyed);
        EXPECT_EQ(shown.Ruin->IsActive(), destroyed);
    };
    show(false);
    EXPECT_EQ(kit.Smoke.LiveCount(), 0);
    show(true);
    EXPECT_GT(kit.Smoke.LiveCount(), 50);
    show(false);
}

TEST_F(StructureTests, AHeldBuildingFliesAFlagAndARuinDoesNot) {
    const auto show = [&](StructureState state, std::size_t occupants) {
        view.Garrisons = Share<GarrisonStructureSnapshot>({{.Index = house,
                                                            .Height = 10,
                                                            .State = state,
                                                            .OccupantTeam = 1,
                                                            .Occupants = std::vector<EntityKey>(occupants),
                                                            .Slots = 4}});
        Show(structures);
        return structures.GetNode().Children().size();
    };
    const Structure& shown = *map.LandmarkObject(house);
    EXPECT_TRUE(shown.Ruin->IsActive()) << "from the beginning";
    EXPECT_FALSE(shown.Whole->IsActive());
    EXPECT_EQ(show(StructureState::Intact, 0), 0u);
    EXPECT_EQ(show(StructureState::Intact, 2), 1u);
    EXPECT_TRUE(shown.Whole->IsActive());
    EXPECT_FALSE(shown.Ruin->IsActive());
    EXPECT_EQ(show(StructureState::Ruin, 0), 0u);
    EXPECT_TRUE(shown.Ruin->IsActive());
}

TEST_F(StructureTests, FlagsTellOfABaseOnceItsGroundWasSeen) {
    auto& fog = scene.Root().AddChild("Fog").Add<FogView>(settings, *blueprint);
    auto& flags = scene.Root().AddChild("Flags").Add<BaseFlags>(blueprint, map, fog);
    Show(flags);
    EXPECT_TRUE(flags.GetNode().Children().empty());
    view.Fog = {.Revision = 1,
                .ViewerTeam = 1,
                .GridWidth = blueprint->GridWidth(),
                .GridHeight = blueprint->GridHeight(),
                .RevealAll = true};
    fog.Present(view);
    Show(flags);
    const std::size_t count = flags.GetNode().Children().size();
    EXPECT_GE(count, blueprint->BaseSites().size());
    EXPECT_LE(count, 4 * blueprint->BaseSites().size());
    for (const auto& flag : flags.GetNode().Children()) {
        EXPECT_EQ(map.HeightAt(flag->Position().x, flag->Position().z), 0);
    }
    const Node& first = *flags.GetNode().Children()[0];
    view.Entities = Share<std::shared_ptr<const ViewEntity>>(
        {std::make_shared<const ViewEntity>(ViewEntity{.Key = {{1, 2}, EntityKind::Building, 1},
                                                       .DefinitionId = "Wall",
                                                       .Position = {first.Position().x, 0, first.Position().z},
                                                       .IsAlive = true})});
    map.Present(std::make_shared<const ViewProjection>(view));
    Show(flags);
    Show(flags);
    EXPECT_FALSE(first.IsActive()) << "in a wall";
    EXPECT_TRUE(flags.GetNode().Children()[1]->IsActive());
}

TEST(SupplyTruckView, StandsOnLegsUntilItDrivesAgain) {
    Battlefield field;
    const EntityKey truck = field.Add("SupplyTruck", {20, 0, 30}).Key;
    auto& view = field.Scene.Root().AddChild("Trucks").Add<SupplyTruckView>(field.Entities);
    const auto show = [&](SupplyDeployState state) {
        field.Now.SupplyTrucks = Share<SupplyTruckSnapshot>({{.Truck = truck, .State = state}});
        field.Run(0.1);
        view.Present(*field.View);
        field.Run(0.1);
        return view.GetNode().FindChild("SupplyStand");
    };
    const Node* stand = show(SupplyDeployState::Deploying);
    ASSERT_TRUE(stand);
    EXPECT_NEAR(stand->Position().x, 20, 0.1);
    EXPECT_EQ(show(SupplyDeployState::Mobile), nullptr);
}

}  // namespace
}  // namespace Ordovan::Presentation
