/*
 * Merges the four recipe tables into one map at the first lookup, then builds a model when its
 * name is first found and keeps it in its entry for later calls.
 */
#include "Content/ModelLibrary.h"

#include <functional>
#include <map>
#include <string>

namespace Ordovan::Content {

namespace {

struct Entry {
    const ModelRecipe* Recipe;
    std::unique_ptr<Model> Made;
};

std::map<std::string_view, Entry> ReadRecipes() {
    std::map<std::string_view, Entry> entries;
    for (const auto& recipes : {LandscapeRecipes(), ArmyRecipes(), BuildingRecipes(), SyndicateRecipes()}) {
        for (const ModelRecipe& recipe : recipes) {
            // A name that is already there keeps its first row, so an earlier table wins. Entries
            // point into the tables, which must outlive the map.
            entries.emplace(recipe.Name, Entry{&recipe, nullptr});
        }
    }
    return entries;
}

}  // namespace

const Model* FindModel(std::string_view name) {
    static auto& entries = *new std::map<std::string_view, Entry>(ReadRecipes());
    const auto found = entries.find(name);
    if (found == entries.end()) {
        return nullptr;
    }
    auto& [recipe, made] = found->second;
    if (!made) {
        made = std::make_unique<Model>(std::string(name), recipe->Make(recipe->Variant));
    }
    return made.get();
}

}  // namespace Ordovan::Content
