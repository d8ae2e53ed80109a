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
    const Model tank("Tank", {{.Name = "Hull", .Position = {0, 1, 0}, .Shape = MeshData::Cube()},
                              {.Name = "Turret",
                               .Parent = "Hull",
                               .Position = {0, 2, 0},
                               .Angles = {0, 90, 0},
                               .Finish = ModelFinish::Team,
                               .Shape = MeshData::Cube()},
                              {.Name = "Muzzle", .Parent = "Turret", .Position = {0, 0, -3}}});
    Scene scene;
    Node& placed = tank.Place(scene.Root());

    const Node* muzzle = placed.FindChild("Hull/Turret/Muzzle");
    ASSERT_TRUE(muzzle);
    EXPECT_NEAR(muzzle->Position().x, -3, 1e-5);
    EXPECT_FALSE(muzzle->Find<MeshRenderer>());
    EXPECT_EQ(placed.FindChild("Hull/Turret")->Find<MeshRenderer>()->Materials[0].Get(),
              &MaterialOf(ModelFinish::Team));
    EXPECT_NEAR(tank.LocalBounds().Max.y, 3.5f, 1e-5);
}

TEST(Model, RefusesAPartWithoutItsCarrier) {
    EXPECT_THROW(Model("Tank", {{.Name = "Turret", .Parent = "Hull"}}), ArgumentError);
}

TEST(ModelBuilder, KeepsEachFinishOfAPartApartAndMovesThemTogether) {
    ModelBuilder builder;
    builder.Begin("Turret", {}, {0, 2, 0});
    builder.Box({Color{}, ModelFinish::Team}, Vector3(1), {0, 0, 0});
    builder.From({0, 1, 0});
    builder.Box({Color::Hex(0x808080)}, Vector3(1), {0, 0, -3});
    builder.Box({Color::Hex(0x404040)}, Vector3(1), {0, 0, 3});
    builder.Mark("Muzzle", {0, 0, -4});
    const Model model("Gun", builder.Take());

    ASSERT_EQ(model.Pieces().size(), 3u);
    EXPECT_EQ(model.Pieces()[0].Finish, ModelFinish::Team);
    EXPECT_EQ(model.Pieces()[1].Finish, ModelFinish::Solid);
    EXPECT_EQ(model.Pieces()[1].Parent, 0);
    EXPECT_NEAR(model.Pieces()[1].Shape->LocalBounds().Size().z, 7, 1e-4);
    EXPECT_NEAR(model.Pieces()[2].Pose[3].y, 3, 1e-5);
}

TEST(ModelLibrary, MakesEveryListedModelOnce) {
    for (const auto& recipes : {LandscapeRecipes(), ArmyRecipes(), BuildingRecipes()}) {
        for (const ModelRecipe& recipe : recipes) {
            const Model* model = FindModel(recipe.Name);
            ASSERT_TRUE(model) << recipe.Name;
            EXPECT_FALSE(model->LocalBounds().IsEmpty()) << recipe.Name;
            EXPECT_EQ(FindModel(recipe.Name), model);
        }
    }
    EXPECT_FALSE(FindModel("Dragon"));
}

}  // namespace
}  // namespace Ordovan::Content
