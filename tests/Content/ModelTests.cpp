#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Content/ModelLibrary.h"
#include "Engine/Render/MeshRenderer.h"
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

TEST(ModelLibrary, MakesEveryListedModelOnce) {
    for (const ModelRecipe& recipe : LandscapeRecipes()) {
        const Model* model = FindModel(recipe.Name);
        ASSERT_TRUE(model) << recipe.Name;
        EXPECT_FALSE(model->LocalBounds().IsEmpty()) << recipe.Name;
        EXPECT_EQ(FindModel(recipe.Name), model);
    }
    EXPECT_FALSE(FindModel("Dragon"));
}

}  // namespace
}  // namespace Ordovan::Content
