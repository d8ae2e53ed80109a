/*
 * Covers models from their parts to the finished library: how a part tree is placed and posed in a
 * scene, how ModelBuilder turns bars and marks into vertices and joints, and how FindModel hands
 * out the listed recipes. Positions are worked out by hand from small offsets, so a wrong order of
 * turning and moving shows up at once.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Content/ModelBuilder.h"
#include "Content/ModelLibrary.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Content {
namespace {

using namespace Engine;

TEST(Model, PlacesItsPartsAsATree) {
    const Model tank(
        "Tank",
        {{.Name = "Hull", .Position = {0, 1, 0}, .Shape = MeshData::Cube()},
         {.Name = "Turret", .Parent = "Hull", .Position = {0, 2, 0}, .Angles = {0, 90, 0}, .Shape = MeshData::Cube()},
         {.Name = "Muzzle", .Parent = "Turret", .Position = {0, 0, -3}}});
    Scene scene;
    Node& placed = tank.Place(scene.Root());

    const Node* muzzle = placed.FindChild("Hull/Turret/Muzzle");
    ASSERT_TRUE(muzzle);
    // The turret's quarter turn about y swings the muzzle's offset from (0, 0, -3) to (-3, 0, 0).
    EXPECT_NEAR(muzzle->Position().x, -3, 1e-5);
    // All of it is one mesh, and each part of that follows its node.
    const auto parts = placed.FindAll<MeshRenderer>();
    ASSERT_EQ(parts.size(), 1u);
    // Hull and turret have shapes and so count as bones; the muzzle is a bare point.
    ASSERT_EQ(parts[0]->BoneCount(), 2u);
    Node& turret = *placed.FindChild("Hull/Turret");
    turret.SetLocalPosition({5, 2, 0});
    // A pose takes points from where they lay in the unmoved model. The turret's middle lay at (0,
    // 1 + 2, 0), so shifting the turret to x = 5 carries it there, while the hull stays.
    EXPECT_NEAR((parts[0]->PoseOf(2) * Vector4(0, 3, 0, 1)).x, 5, 1e-5);
    EXPECT_NEAR(parts[0]->PoseOf(1)[3].x, 0, 1e-5);
    turret.SetActive(false);
    // A zero matrix draws all of a hidden part's vertices into one point, so the shared mesh needs
    // no change.
    EXPECT_EQ(parts[0]->PoseOf(2), Matrix4(0));
    EXPECT_NEAR(tank.LocalBounds().Max.y, 3.5f, 1e-5);
}

TEST(Model, RefusesAPartWithoutItsCarrier) {
    EXPECT_THROW(Model("Tank", {{.Name = "Turret", .Parent = "Hull"}}), ArgumentError);
}

TEST(ModelBuilder, SaysOfEachVertexWhatCoversIt) {
    ModelBuilder builder;
    builder.Begin("Turret", {}, {0, 2, 0});
    builder.Bar({Color{}, ModelFinish::Team}, Vector3(1), {0, 0, 0});
    builder.From({0, 1, 0});
    builder.Bar({Color::Hex(0x808080)}, Vector3(1), {0, 0, -3});
    builder.Mark("Muzzle", {0, 0, -4});
    const Model model("Gun", builder.Take());

    ASSERT_EQ(model.Joints().size(), 2u);
    // From moves the origin for what follows, marks included: 2 from Begin plus 1 from From puts
    // the muzzle at 3.
    EXPECT_NEAR(model.Joints()[1].Pose[3].y, 3, 1e-5);
    const auto& vertices = model.Shape().Data().Vertices;
    // A bar has 6 faces of 2 triangles, with 3 vertices to each: 36.
    EXPECT_EQ(std::ranges::count(vertices, ModelFinish::Team, &MeshVertex::Finish), 36);
    EXPECT_EQ(std::ranges::count(vertices, ModelFinish::Solid, &MeshVertex::Finish), 36);
}

TEST(ModelBuilder, LightsTheRimOfAThinPlateAsThePlate) {
    // Finds the least upward normal among the vertices that don't face down: 1 if all are lit like
    // the top, 0 if upright sides keep their own light.
    const auto lowest = [](const Vector3& size, const Vector3& at) {
        ModelBuilder house(Grain::Panels);
        house.Begin("Roof");
        house.Bar({Color{}}, size, at);
        float up = 1;
        for (const ModelPart& part : house.Take()) {
            for (const MeshVertex& vertex : part.Shape.Vertices) {
                // What lies below isn't seen.
                up = vertex.Normal.y < -0.5f ? up : std::min(up, vertex.Normal.y);
            }
        }
        return up;
    };
    EXPECT_NEAR(lowest({4, 0.2f, 4}, {0, 5, 0}), 1, 1e-4);
    EXPECT_NEAR(lowest({6, 0.2f, 0.2f}, {0, 5, 0}), 1, 1e-4);
    EXPECT_NEAR(lowest({4, 2, 4}, {0, 5, 0}), 0, 1e-4);
}

TEST(ModelLibrary, MakesEveryListedModelOnce) {
    for (const auto& recipes : {LandscapeRecipes(), ArmyRecipes(), BuildingRecipes()}) {
        for (const ModelRecipe& recipe : recipes) {
            const Model* model = FindModel(recipe.Name);
            ASSERT_TRUE(model) << recipe.Name;
            EXPECT_FALSE(model->LocalBounds().IsEmpty()) << recipe.Name;
            // The same address again shows that the model is kept and not built anew.
            EXPECT_EQ(FindModel(recipe.Name), model);
        }
    }
    EXPECT_FALSE(FindModel("Dragon"));
}

}  // namespace
}  // namespace Ordovan::Content
