#pragma once

#include "Definitions/Faction.h"
#include "Definitions/UnitDefinitions.h"
#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Presentation {

/// What a player holds before their eyes: x right, y up, z forward, in world units.
struct FpsWeaponShape {
    Engine::MeshData Mesh{};
    /// Where the weapon is held, seen from the eye.
    Engine::Vector3 Rest{0};
    Engine::Vector3 Muzzle{0};
    /// Across its flash; 0 has none.
    float Flash = 0;
};

/// Its weapon with both hands; the paws of a dog, the barrel of a vehicle. Change the tables in FpsWeaponShapes.cpp.
FpsWeaponShape ShapeOfWeapon(const UnitDefinition& unit, Faction faction);

}  // namespace Ordovan::Presentation
