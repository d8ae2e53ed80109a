/*
 * Builds maps and single pieces of decor in a scene, draws them through a backend that records the
 * frame, and judges them by the recorded batches: which meshes there are, how many copies and in
 * what pose. Build replaces the current map, Draw aims the camera, runs the scene and records, and
 * CountOf reads what was recorded last. A change to the map or its decor therefore shows in a
 * count only after another Draw. Buildings reach the map as presented projections, and what is
 * explored comes from a FogView linked to it.
 */
#include <gtest/gtest.h>

#include "Content/ModelLibrary.h"
#include "Definitions/BiomeDefinitions.h"
#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Scene.h"
#include "Match/TestGrid.h"
#include "Presentation/World/Fog/FogView.h"
#include "Presentation/World/MapView.h"
#include "Presentation/World/MapWorld.h"
#include "Rules/Maps/MapGenerator.h"

namespace Ordovan::Presentation {
namespace {

using namespace Match;
using namespace Rules;
using namespace Engine;

// Each character is a cell of 8 units, with the first row at z = 0. The blueprint is a new object
// of its own, so it does not depend on the temporary grid.
std::shared_ptr<const MapBlueprint> Drawn(const std::vector<std::string>& rows) {
    return std::make_shared<const MapBlueprint>(TestGrid(rows).Grid.Blueprint());
}

class MapViewTests : public ::testing::Test {
protected:
    // Looks straight down from a height of 60; the y of the argument is the z of the world. The
    // scene runs before the picture is drawn, so that pending changes are in it. The result refers
    // to the backend's frame and is no copy.
    const RenderFrame& Draw(const Vector2& over) {
        Node& node = Camera::Main(scene)->GetNode();
        node.SetLocalPose({over.x, 60, over.y}, Rotation({90, 0, 0}));
        scene.RunFrame(0.1);
        renderer.Draw(scene, settings, 800, 600);
        return *backend.Frame;
    }
    /// Copies of everything whose mesh has this name, in the last picture.
    int CountOf(std::string_view mesh) const {
        int count = 0;
        for (const DrawBatch& batch : backend.Frame->Opaque) {
            // Compares only the beginning of the name, so "Pine" counts every mesh whose name
            // starts that way. Batches without a shape count as none.
            count += batch.Shape && batch.Shape->Name().starts_with(mesh) ? static_cast<int>(batch.InstanceCount) : 0;
        }
        return count;
    }

    /// In place of the last one.
    MapView& Build(const std::shared_ptr<const MapBlueprint>& blueprint) {
        if (map) {
            // Otherwise the old map would be drawn along with the new one and spoil the counts.
            map->GetNode().Destroy();
        }
        Node& node = scene.Root().AddChild("Map");
        // As in a game that is loading.
        node.SetActive(false);
        map = node.Add<MapView>(blueprint);
        // Runs the whole of the building at once, before the node becomes active.
        map->Build().Finish();
        node.SetActive(true);
        return *map;
    }

    // Declared before the scene, so that it outlives the fog views which some tests add with a
    // reference to it.
    RenderSettings settings;
    Scene scene;
    RecordingBackend backend;
    Renderer renderer{backend};
    Camera& eye = scene.Root().AddChild("Eye").Add<Camera>();
    // Empty until Build is called. Tests that add their own MapDecor do without it.
    Handle<MapView> map;
};

TEST_F(MapViewTests, EveryBiomeIsBuiltWithFewDrawCalls) {
    for (const BiomeDefinition& biome : BiomeDefinitions::All()) {
        const auto blueprint = std::make_shared<const MapBlueprint>(MapGenerator::Generate(biome.Id, 7));
        Build(blueprint);
        const RenderFrame& frame = Draw({384, 384});
        EXPECT_GT(frame.Opaque.size(), 5u);
        // The upper limit guards the batching: far more objects than this stand on a map, so
        // copies of a mesh have to share a call.
        EXPECT_LT(frame.Opaque.size(), 70u) << std::string_view(biome.Id);
        for (std::size_t i = 0; i < blueprint->Obstacles().size(); ++i) {
            const ObstacleGeometry& obstacle = blueprint->Obstacles()[i];
            // Both lookups take the index of the obstacle in the blueprint and must give nothing
            // for obstacles of another sort.
            EXPECT_EQ(map->BridgeObject(static_cast<int>(i)) != nullptr, obstacle.Kind == ObstacleKind::Bridge);
            EXPECT_EQ(map->LandmarkObject(static_cast<int>(i)) != nullptr, obstacle.Name.starts_with("LM"));
        }
    }
}

TEST_F(MapViewTests, CrystalShrinksAndGoes) {
    // The vertical scale of the first crystal bed in the last picture. There must be at least one
    // bed in it.
    const auto height = [&] {
        const auto batch = std::ranges::find_if(backend.Frame->Opaque, [](const DrawBatch& call) {
            return call.Shape && call.Shape->Name() == "Crystal bed";
        });
        return batch->Fixed->Instances()[0].Pose.Rows[1].y;
    };
    Build(Drawn({"....", ".**.", "...."}));
    Draw({16, 12});
    EXPECT_EQ(CountOf("Crystal bed"), 2);
    const float full = height();
    // The cell (1, 1) keeps 250 of 1000 and shrinks, while (2, 1) is empty and vanishes. So the
    // one bed that is left is the one to measure.
    map->ShowCrystal(Share<ResourceCellSnapshot>({{{1, 1}, 250, 1000}, {{2, 1}, 0, 1000}}));
    Draw({16, 12});
    EXPECT_EQ(CountOf("Crystal bed"), 1);
    EXPECT_LT(height(), 0.75f * full);
}

TEST_F(MapViewTests, GroundIsFlatWhereUnitsGoAndSinksUnderWater) {
    Build(Drawn({"........", "........", "..~~~~..", "..~~~~..", "..~~~~..", "........", "........"}));
    EXPECT_EQ(map->HeightAt(4, 4), 0);
    // The water fills columns 2 to 5 and rows 2 to 4, that is x from 16 to 48 and z from 16 to 40,
    // with its middle at (32, 28).
    EXPECT_LT(map->HeightAt(32, 28), MapTerrain::WaterLevel);
    EXPECT_TRUE(map->IsWaterAt(32, 28));
    EXPECT_FALSE(map->IsWaterAt(4, 4));
}

TEST_F(MapViewTests, RocksInARowAreOneRidgeWithinTheirBoxes) {
    MapBlueprintParts parts = TestGrid::Open(40, 40);
    // Each rock is 44 deep, so they cover z from 40 to 84 and from 88 to 132. The heights are read
    // at z = 86, in the gap of 4 units between them.
    for (const double z : {62, 110}) {
        parts.Obstacles.emplace_back(ObstacleKind::Rock, "Wall", 114, z, 28, 44, 20, 0, true);
    }
    Build(std::make_shared<const MapBlueprint>(std::move(parts)));
    float between = 0;
    for (float x = 80; x < 148; ++x) {
        const float height = map->HeightAt(x, 86);
        between = std::max(between, height);
        // The boxes cover x from 100 to 128. The ridge may reach up to 4 units beyond them and no
        // farther.
        if (x < 96 || x > 132) {
            EXPECT_EQ(height, 0) << x;
        }
    }
    EXPECT_GT(between, 7) << "no unit fits through there, and nobody should think so";
}

TEST_F(MapViewTests, NoTreeStandsBeforeAnEyeOnTheGround) {
    Build(std::make_shared<const MapBlueprint>(MapGenerator::Generate("temperate", 7)));
    const Vector2 over(200, 200);
    // The first picture tells the camera its shape, and so which trees are in view.
    Draw(over);
    Draw(over);
    const auto trees = std::ranges::find_if(backend.Frame->Opaque, [](const DrawBatch& batch) {
        return batch.Fixed && batch.Shape->Name().starts_with("Pine");
    });
    // The iterator is dereferenced next, so the test has to stop here if no pine is in view.
    ASSERT_NE(trees, backend.Frame->Opaque.end());
    const auto& rows = trees->Fixed->Instances()[0].Pose.Rows;
    // The last column of the pose holds the position. 3 units above the foot is a point within the
    // tree.
    const Vector3 within(rows[0].w, rows[1].w + 3, rows[2].w);
    Draw(over);
    const int before = CountOf("Pine");
    // Both ends of the sight are the same point, so only what stands around the eye itself has to
    // go.
    map->KeepClear(MapDecor::Sight{within, within});
    Draw(over);
    EXPECT_LT(CountOf("Pine"), before);
    // Without a sight the hidden trees come back: they were left out of the picture, not removed.
    map->KeepClear(std::nullopt);
    Draw(over);
    EXPECT_EQ(CountOf("Pine"), before);
}

TEST_F(MapViewTests, NoRockStandsBetweenTheEyeAndItsTank) {
    const Content::Model& stone = *Content::FindModel("Rock_desert_0");
    const Vector3 tank(50, 1.7f, 50);
    // 15 units behind the tank and higher up, so the line of sight runs along x = 50 and sinks
    // towards the tank.
    const Vector3 behind(50, 7, 35);
    struct Case {
        float Width;
        Vector3 At;
        Vector3 Eye;
        bool IsSeen;
    };
    // A rock in the line is hidden. One of width 8 that stands 5 units to the side is still too
    // near, while at 10 units it may stay.
    const Case cases[] = {{3.5f, {50, 0, 47}, behind, false},
                          {8, {55, 0, 41}, behind, false},
                          {8, {60, 0, 41}, behind, true},
                          // The tank stops at it.
                          {8, {50, 0, 57}, behind, true},
                          // A soldier who takes cover sees what is beside them.
                          {8, {55, 0, 50}, tank, true}};
    for (const Case& each : cases) {
        // A fresh decor for each case, destroyed at its end, so that the count covers this one
        // rock. Pieces are added first, then sealed, and the sight is set last.
        auto& decor = scene.Root().AddChild("Decor").Add<MapDecor>(Rectangle{0, 0, 100, 100});
        decor.Add(stone, each.At, 0, Vector3(each.Width));
        decor.Seal();
        decor.KeepClear(MapDecor::Sight{each.Eye, tank});
        Draw({50, 50});
        Draw({50, 50});
        EXPECT_EQ(CountOf("Rock"), each.IsSeen ? 1 : 0) << each.Width << " at " << each.At.x;
        decor.GetNode().Destroy();
    }
}

TEST_F(MapViewTests, ABuildingLeavesNoStubOfATrench) {
    auto& decor = scene.Root().Add<MapDecor>(Rectangle{0, 0, 100, 100});
    const Content::Model& piece = *Content::FindModel("OldTrench_temperate_0");
    for (const float x : {20.0f, 30.0f, 40.0f}) {
        // The same number in Whole ties these three pieces together as one trench.
        decor.Add(piece, {x, 0, 50}, 0, Vector3(1), {.Whole = 1});
    }
    decor.Add(piece, {50, 0, 50}, 0, Vector3(1), {.Whole = 2});
    decor.Add(piece, {60, 0, 50}, 0, Vector3(1));
    decor.Seal();
    const auto count = [&] {
        // The first picture tells the camera its shape.
        Draw({40, 50});
        Draw({40, 50});
        return CountOf("OldTrench");
    };
    EXPECT_EQ(count(), 5);
    // The building covers only the piece at x = 20, but those at 30 and 40 belong to the same
    // trench and go too. The trench with another number and the piece without one remain: 5 - 3 =
    // 2.
    decor.SetOccupied({{.Center = {20, 50}, .Half = {3, 3}}});
    EXPECT_EQ(count(), 2);
    decor.SetOccupied({});
    EXPECT_EQ(count(), 5);
}

TEST_F(MapViewTests, TreesFallBeforeVehicles) {
    Build(std::make_shared<const MapBlueprint>(MapGenerator::Generate("temperate", 7)));
    const Vector2 over(200, 200);
    // The first picture tells the camera its shape, and so which trees are in view.
    Draw(over);
    Draw(over);
    // Searches anew at each call, because every Draw records another frame. It needs a pine in
    // view.
    const auto tree = [&]() -> const auto& {
        const auto batch = std::ranges::find_if(backend.Frame->Opaque, [](const DrawBatch& call) {
            return call.Fixed && call.Shape->Name().starts_with("Pine");
        });
        return batch->Fixed->Instances()[0].Pose.Rows;
    };
    const Vector3 foot(tree()[0].w, 0, tree()[2].w);
    // The upward part of the tree's own vertical axis. It shrinks with the cosine of the tilt, so
    // less than a fifth of it means that the tree leans by more than 78 degrees.
    const float upright = tree()[1].y;
    map->Trample(foot, {1, 0, 0});
    // 1.2 seconds in all, time enough to fall.
    for (int frame = 0; frame < 12; ++frame) {
        Draw(over);
    }
    EXPECT_LT(tree()[1].y, 0.2f * upright);
}

TEST_F(MapViewTests, NothingGrowsUnderAWholeFoundation) {
    Build(Drawn({"........", "........", "........", "...#....", "........", "........", "........"}));
    // Draws first, then counts the rocks whose position lies in the rectangle around the centre.
    // Half is the distance from the centre to each side.
    const auto rocksUnder = [&](const Vector2& center, const Vector2& half) {
        Draw(center);
        int count = 0;
        for (const DrawBatch& batch : backend.Frame->Opaque) {
            if (batch.Fixed && batch.Shape->Name().starts_with("Rock_desert")) {
                count += static_cast<int>(std::ranges::count_if(batch.Fixed->Instances(), [&](const auto& rock) {
                    return std::abs(rock.Pose.Rows[0].w - center.x) < half.x &&
                           std::abs(rock.Pose.Rows[2].w - center.y) < half.y;
                }));
            }
        }
        return count;
    };
    // A corner of the foundation that lies outside any circle within it.
    const Vector2 rock(28, 28);
    const int before = rocksUnder(rock, {4, 4});
    // With hardly any rocks to begin with, finding none later would prove nothing.
    ASSERT_GT(before, 2);
    auto factory = std::make_shared<ViewEntity>();
    factory->Key.Kind = EntityKind::Building;
    factory->DefinitionId = "WarFactory";
    // The rock is 15 and 11 units from the middle of the building, about 18.6 in a straight line.
    factory->Position = {28 + 15, 0, 28 + 11};
    factory->IsAlive = true;
    ViewProjection view;
    view.Entities = Share<std::shared_ptr<const ViewEntity>>({factory});
    map->Present(std::make_shared<const ViewProjection>(view));
    EXPECT_EQ(rocksUnder(rock, {4, 4}), 0);
    // The factory is missing from this projection, which counts as its loss.
    map->Present(std::make_shared<const ViewProjection>());
    // The first frame lets the map notice the loss; only then does the long one let the time pass.
    scene.RunFrame(1);
    scene.RunFrame(301);  // until its floor is overgrown
    EXPECT_EQ(rocksUnder(rock, {4, 4}), before);
}

TEST_F(MapViewTests, AFloorRemainsOfALostBuildingUntilItIsOvergrown) {
    Build(Drawn(std::vector<std::string>(12, "............")));
    ViewEntity factory;
    factory.Key.Kind = EntityKind::Building;
    factory.DefinitionId = "WarFactory";
    factory.Position = {48, 0, 48};
    factory.IsAlive = true;
    // Presents the factory as it is now, in a copy of its own, so that later changes to the
    // variable do not reach back into what the map has already been given.
    const auto follow = [&] {
        ViewProjection view;
        view.Entities = Share<std::shared_ptr<const ViewEntity>>({std::make_shared<const ViewEntity>(factory)});
        map->Present(std::make_shared<const ViewProjection>(view));
        scene.RunFrame(1);
        Draw({48, 48});
    };
    follow();
    EXPECT_EQ(CountOf("OldFloor"), 0);
    factory.IsAlive = false;
    follow();
    EXPECT_EQ(CountOf("OldFloor"), 1);
    factory.IsAlive = true;
    follow();
    EXPECT_EQ(CountOf("OldFloor"), 0) << "the same place is built on again";
    // The new owner is presented while the building still stands, and only then is it lost. The
    // floor depends on who held it last.
    factory.Faction = Faction::Syndicate;
    follow();
    factory.IsAlive = false;
    follow();
    EXPECT_EQ(CountOf("OldFloor"), 0) << "its new owner had none";
}

TEST_F(MapViewTests, ARoadChangesWithTheBuildingsBesideIt) {
    Build(Drawn(std::vector<std::string>(12, "....................")));
    // The number of indices in the pavement mesh serves as a measure of how much is paved; 0 if
    // there is no such mesh. It draws first, so that CountOf can be used right after it.
    const auto paved = [&] {
        Draw({80, 48});
        const auto concrete = std::ranges::find_if(backend.Frame->Opaque, [](const DrawBatch& batch) {
            return batch.Shape && batch.Shape->Name() == "Pavement";
        });
        return concrete == backend.Frame->Opaque.end() ? 0 : concrete->Shape->Data().Indices.size();
    };
    // Presents two barracks 60 units apart and any walls, all of one owner. The list replaces the
    // one before, so nothing carries over from an earlier call.
    const auto pavedBy = [&](Faction owner, const std::vector<WorldPosition>& walls = {}) {
        std::vector<std::shared_ptr<const ViewEntity>> buildings;
        const auto add = [&](Name building, const WorldPosition& place) {
            ViewEntity entity;
            entity.Key.Kind = EntityKind::Building;
            entity.DefinitionId = building;
            entity.Faction = owner;
            entity.Position = place;
            entity.IsAlive = true;
            buildings.push_back(std::make_shared<const ViewEntity>(entity));
        };
        add("Barracks", {50, 0, 48});
        add("Barracks", {110, 0, 48});
        for (const WorldPosition& wall : walls) {
            add("Wall", wall);
        }
        ViewProjection view;
        view.Entities = Share(std::move(buildings));
        map->Present(std::make_shared<const ViewProjection>(view));
        scene.RunFrame(1);
        return paved();
    };
    const std::size_t whole = pavedBy(Faction::Vanguard);
    EXPECT_GT(whole, 0u);
    EXPECT_EQ(pavedBy(Faction::Syndicate), 0u);
    // Changing the owner back must restore the very same amount of paving, neither less nor a
    // second layer.
    EXPECT_EQ(pavedBy(Faction::Vanguard), whole);
    const int lamps = CountOf("LampPost");
    // The result is dropped, but the call also draws the picture in which the lamps are counted.
    pavedBy(Faction::Vanguard, {{82, 0, 44}});
    EXPECT_EQ(CountOf("LampPost"), lamps - 1) << "none stands in a wall";

    // With no building left, the road is given up like a lost one's floor and needs the same long
    // time to vanish.
    map->Present(std::make_shared<const ViewProjection>());
    scene.RunFrame(1);
    scene.RunFrame(301);
    EXPECT_EQ(paved(), 0u) << "the land has taken all of it back";
}

TEST_F(MapViewTests, BridgesAppearOnceTheyAreExplored) {
    const auto blueprint = std::make_shared<const MapBlueprint>(MapGenerator::Generate("river", 7));
    Build(blueprint);
    auto& fog = scene.Root().AddChild("Fog").Add<FogView>(settings, *blueprint);
    // From here on the map asks this fog what is explored. Nothing has been presented to it yet,
    // so the bridge stays hidden.
    map->Fog = fog;
    // The seed has to give a map with at least one bridge.
    const ObstacleGeometry& bridge =
        *std::ranges::find(blueprint->Obstacles(), ObstacleKind::Bridge, &ObstacleGeometry::Kind);
    Draw({bridge.CenterX, bridge.CenterZ});
    EXPECT_EQ(CountOf("Bridge deck"), 0);
    ViewProjection view;
    view.ViewerTeam = 1;
    view.Fog.Revision = 1;
    const auto cellAt = [&](double place) { return static_cast<int>(place / blueprint->GridSize()); };
    // Cells are numbered row by row: the row from z times the width, plus the column from x.
    view.Fog.VisibleCells = Share<int>({cellAt(bridge.CenterZ) * blueprint->GridWidth() + cellAt(bridge.CenterX)});
    fog.Present(view);
    Draw({bridge.CenterX, bridge.CenterZ});
    EXPECT_GT(CountOf("Bridge deck"), 0);
}

TEST_F(MapViewTests, CrystalAppearsOnceItsGroundIsExplored) {
    const auto blueprint = Drawn({"*...", "...*"});
    Build(blueprint);
    auto& fog = scene.Root().AddChild("Fog").Add<FogView>(settings, *blueprint);
    map->Fog = fog;
    // The revision has to rise from call to call, because the fog view repaints only when it
    // changes.
    const auto look = [&](std::vector<int> visible, std::int64_t revision) {
        ViewProjection view;
        view.ViewerTeam = 1;
        view.Fog.Revision = revision;
        view.Fog.ViewerTeam = 1;
        view.Fog.GridWidth = 4;
        view.Fog.GridHeight = 2;
        view.Fog.VisibleCells = Share(std::move(visible));
        fog.Present(view);
        Draw({16, 8});
        return CountOf("Crystal bed");
    };
    EXPECT_EQ(look({}, 1), 0);
    EXPECT_EQ(look({0}, 2), 1);
    // Once seen, it stays.
    EXPECT_EQ(look({7}, 3), 2);
    fog.SetVisible(false);
    Draw({16, 8});
    EXPECT_EQ(CountOf("Crystal bed"), 2);
}

}  // namespace
}  // namespace Ordovan::Presentation
