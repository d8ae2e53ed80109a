/*
 * Keeps one pair of metallic and smoothness values for each material role, and finds the role for
 * a word or a name. Get is the single way to the table, and both forms of Apply go through it, so
 * an undefined role throws before a surface or mesh is touched. Roles come either from
 * TryRoleForMapStyle, which wants a whole word, or from the Classify functions, which look for
 * keywords anywhere in a name and fall back on a default. Both ways ignore the case of ASCII
 * letters.
 */
#include "Content/MaterialProfiles.h"

#include <algorithm>
#include <cmath>

#include "Base/Enums.h"
#include "Base/Errors.h"

namespace Ordovan::Content::MaterialProfiles {

namespace {

// The rows carry no names and must stand in the order of MaterialRole, from VehicleHull to
// ClothInfantry. A role put in between needs its row at the same place, or those after it take the
// wrong values.
constexpr EnumTable<MaterialRole, MaterialProfile> Profiles{{{.Metallic = 0.45f, .Smoothness = 0.45f},
                                                             {.Metallic = 0.6f, .Smoothness = 0.5f},
                                                             {.Metallic = 0, .Smoothness = 0.85f},
                                                             {.Metallic = 0, .Smoothness = 0.25f},
                                                             {.Metallic = 0.4f, .Smoothness = 0.35f},
                                                             {.Metallic = 0, .Smoothness = 0.15f}}};

struct StyleWord {
    std::string_view Word;
    MaterialRole Role;
};
constexpr StyleWord StyleWords[] = {
    {"Bridge", MaterialRole::BuildingConcrete},   {"Apron", MaterialRole::BuildingConcrete},
    {"Concrete", MaterialRole::BuildingConcrete}, {"Building", MaterialRole::BuildingConcrete},
    {"MetalRoof", MaterialRole::MetalRoof},       {"Vehicle", MaterialRole::VehicleHull},
    {"Weapon", MaterialRole::WeaponBarrel},       {"Glass", MaterialRole::Glass},
    {"Cloth", MaterialRole::ClothInfantry},       {"Infantry", MaterialRole::ClothInfantry}};

constexpr std::string_view VehicleGlass[] = {"glass",   "window", "windshield", "canopy",
                                             "cockpit", "visor",  "lens",       "optics"};
constexpr std::string_view VehicleWeapons[] = {"barrel",   "weapon",  "gun",    "cannon",    "muzzle",
                                               "launcher", "missile", "rocket", "turret_gun"};
constexpr std::string_view BuildingGlass[] = {"glass", "window", "lens", "optics"};
constexpr std::string_view BuildingWeapons[] = {"barrel", "weapon",   "gun",     "cannon",
                                                "muzzle", "launcher", "missile", "rocket"};
// Keywords match inside longer words too, so a short one added here may catch names that have
// nothing to do with it.
constexpr std::string_view BuildingMetal[] = {"roof", "metal", "steel", "iron",  "corrugated", "sheet", "antenna",
                                              "dish", "radar", "pipe",  "crane", "silo",       "vent"};
constexpr std::string_view InfantryGlass[] = {"glass", "visor", "goggle", "lens", "optics"};
constexpr std::string_view InfantryWeapons[] = {"weapon", "gun",    "rifle",   "sniper", "launcher",
                                                "barrel", "rocket", "missile", "blade",  "metal"};

// Changes only A to Z, whatever the locale, and leaves other bytes as they are, so it can take any
// char.
constexpr char ToLower(char letter) {
    return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
}

// Rounds to the nearest step: 0.45 becomes 114.75 and then 115. The share must lie within 0 to 1,
// as a larger one wouldn't fit into a byte.
std::uint8_t ToByte(float share) {
    return static_cast<std::uint8_t>(std::lround(255 * share));
}

}  // namespace

MaterialProfile Get(MaterialRole role) {
    if (!IsDefined(role)) {
        throw ArgumentRangeError("Unknown material role.", "role");
    }
    return Profiles[role];
}

void Apply(Engine::Surface& surface, MaterialRole role) {
    const MaterialProfile profile = Get(role);
    surface.Metallic = profile.Metallic;
    surface.Smoothness = profile.Smoothness;
}

void Apply(Engine::MeshData& shape, MaterialRole role) {
    const MaterialProfile profile = Get(role);
    // Overwrites what the vertices held before. A mesh of several materials must therefore be
    // treated piece by piece, before the pieces are joined.
    for (Engine::MeshVertex& vertex : shape.Vertices) {
        vertex.Metallic = ToByte(profile.Metallic);
        vertex.Smoothness = ToByte(profile.Smoothness);
    }
}

std::optional<MaterialRole> TryRoleForMapStyle(std::string_view word) {
    const auto* found = std::ranges::find_if(StyleWords, [word](const StyleWord& style) {
        // Compares the whole word: "metalroof" is found, "Steel" is not and gives nullopt, which
        // leaves the choice to the caller.
        return std::ranges::equal(word, style.Word, {}, ToLower, ToLower);
    });
    return found == std::end(StyleWords) ? std::nullopt : std::optional(found->Role);
}

MaterialRole ClassifyVehicleMaterial(std::string_view name) {
    // The first list that matches wins, so "gun_lens" is glass although it also names a weapon.
    // "Steel" is in neither list and becomes the hull.
    return ContainsAny(name, VehicleGlass)     ? MaterialRole::Glass
           : ContainsAny(name, VehicleWeapons) ? MaterialRole::WeaponBarrel
                                               : MaterialRole::VehicleHull;
}

MaterialRole ClassifyBuildingMaterial(std::string_view name) {
    // Glass goes before weapons and weapons before metal: "radar_window" is glass, "radar" alone a
    // metal roof.
    return ContainsAny(name, BuildingGlass)     ? MaterialRole::Glass
           : ContainsAny(name, BuildingWeapons) ? MaterialRole::WeaponBarrel
           : ContainsAny(name, BuildingMetal)   ? MaterialRole::MetalRoof
                                                : MaterialRole::BuildingConcrete;
}

MaterialRole ClassifyInfantryMaterial(std::string_view name) {
    // Here "metal" counts as a weapon, whereas on a building it means the roof.
    return ContainsAny(name, InfantryGlass)     ? MaterialRole::Glass
           : ContainsAny(name, InfantryWeapons) ? MaterialRole::WeaponBarrel
                                                : MaterialRole::ClothInfantry;
}

bool ContainsAny(std::string_view value, std::span<const std::string_view> keywords) {
    return std::ranges::any_of(keywords, [value](std::string_view keyword) {
        // A search without success returns an empty range. An empty keyword does so as well and
        // thus matches nothing, and neither does an empty list.
        return !std::ranges::search(value, keyword, {}, ToLower, ToLower).empty();
    });
}

}  // namespace Ordovan::Content::MaterialProfiles
