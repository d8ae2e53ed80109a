#pragma once

// All models of the game by name. Each is made when it is first asked for, and lives as long as the application.
//
//     if (const Model* pine = FindModel("Pine_0")) pine->Place(node);
//
// A new model is one more row in the table of its room: see ModelRecipe.

#include <span>
#include <string_view>
#include <vector>

#include "Content/Model.h"

namespace Ordovan::Content {

struct ModelRecipe {
    std::string_view Name;
    std::vector<ModelPart> (*Make)(int variant);
    /// Lets one recipe make several models.
    int Variant = 0;
};

/// The recipe of a function that makes one model.
template <std::vector<ModelPart> (*Make)()>
std::vector<ModelPart> Made(int) {
    return Make();
}

/// Null when there is none of that name.
const Model* FindModel(std::string_view name);

// The tables, one a room.
std::span<const ModelRecipe> LandscapeRecipes();
/// Units, by their id.
std::span<const ModelRecipe> ArmyRecipes();
/// Buildings, by their id.
std::span<const ModelRecipe> BuildingRecipes();
/// What the Syndicate has in place of them: "F2_" and the id.
std::span<const ModelRecipe> SyndicateRecipes();

}  // namespace Ordovan::Content
