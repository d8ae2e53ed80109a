#include "Content/Landscape/Trees.h"
#include "Content/ModelLibrary.h"

namespace Ordovan::Content {

namespace {

std::vector<ModelPart> Single(Engine::MeshData shape, ModelFinish finish) {
    std::vector<ModelPart> parts(1);
    parts[0] = {.Name = "Body", .Finish = finish, .Shape = std::move(shape)};
    return parts;
}

std::vector<ModelPart> MakePine(int variant) {
    return Single(Pine(variant), ModelFinish::Foliage);
}

std::vector<ModelPart> MakeOak(int variant) {
    return Single(Oak(variant), ModelFinish::Foliage);
}

constexpr ModelRecipe Recipes[] = {
    {"Pine_0", MakePine, 0}, {"Pine_1", MakePine, 1}, {"Pine_2", MakePine, 2},
    {"Oak_0", MakeOak, 0},   {"Oak_1", MakeOak, 1},   {"Oak_2", MakeOak, 2},
};

}  // namespace

std::span<const ModelRecipe> LandscapeRecipes() {
    return Recipes;
}

}  // namespace Ordovan::Content
