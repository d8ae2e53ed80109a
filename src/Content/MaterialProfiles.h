#pragma once

// How each kind of surface gleams, agreed once for all models: a hull is half metal, glass is smooth, cloth is dull.
// Whoever paints a shape says by name what it is made of:
//
//     MaterialProfiles::Apply(hull, MaterialProfiles::ClassifyVehicleMaterial("Steel"));

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "Engine/Render/Resources/Material.h"
#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Content {

/// What a surface is made of. Not Engine::MaterialRole, which says how it is drawn.
enum class MaterialRole : std::uint8_t { VehicleHull, WeaponBarrel, Glass, BuildingConcrete, MetalRoof, ClothInfantry };
constexpr MaterialRole LastOf(MaterialRole) {
    return MaterialRole::ClothInfantry;
}

/// From 0 to 1, as in Engine::Surface.
struct MaterialProfile {
    float Metallic = 0;
    float Smoothness = 0;

    bool operator==(const MaterialProfile&) const = default;
};

namespace MaterialProfiles {

/// Throws ArgumentRangeError for what is no role.
MaterialProfile Get(MaterialRole role);

void Apply(Engine::Surface& surface, MaterialRole role);
/// To all corners of a shape, whatever material it is drawn with.
void Apply(Engine::MeshData& shape, MaterialRole role);

/// The role that such a word names: "Concrete", "MetalRoof", "Vehicle", "Weapon", "Glass", "Cloth" and a few more.
std::optional<MaterialRole> TryRoleForMapStyle(std::string_view word);

// By what a name contains, such as "window" or "gun". All others are what such a model is mostly made of.

MaterialRole ClassifyVehicleMaterial(std::string_view name);
MaterialRole ClassifyBuildingMaterial(std::string_view name);
MaterialRole ClassifyInfantryMaterial(std::string_view name);

/// In small letters or capitals.
bool ContainsAny(std::string_view value, std::span<const std::string_view> keywords);

}  // namespace MaterialProfiles
}  // namespace Ordovan::Content
