#include "Presentation/Units/PartBindings.h"

#include <map>

#include "Base/Text.h"
#include "Definitions/BuildingDefinitions.h"
#include "Definitions/UnitDefinitions.h"
#include "Engine/Render/Components/MeshRenderer.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// What aims at something, other than whoever holds a gun in their hands or flies with one.
bool HasTurret(Name type) {
    if (const UnitDefinition* unit = UnitDefinitions::TryGet(type)) {
        return unit->IsGroundVehicle() && unit->Damage > 0;
    }
    const BuildingDefinition* building = BuildingDefinitions::TryGet(type);
    return building && building->IsDefense;
}

void Collect(const Node& node, std::multimap<std::string, const Node*>& parts) {
    for (const auto& child : node.Children()) {
        parts.emplace(child->Name(), child.get());
        Collect(*child, parts);
    }
}

std::string FindFault(Name type, const Node& model) {
    const std::size_t meshes = model.FindAll<MeshRenderer>().size();
    if (meshes != 1) {
        return "Visuals root must have exactly 1 child mesh, found " + ToText(meshes) + ".";
    }
    const Vector3 size = model.FindBelow<MeshRenderer>()->Shape->LocalBounds().Size();
    if (!(std::min({size.x, size.y, size.z}) > 0.0001f)) {
        return "SourceBounds extent is non-finite or non-positive.";
    }
    if (!HasTurret(type)) {
        return "";
    }
    std::multimap<std::string, const Node*> parts;
    Collect(model, parts);
    const std::string body = UnitDefinitions::TryGet(type) ? "Hull" : "Body";
    for (const std::string& name : {body, std::string("Turret"), std::string("Barrel"), std::string("Muzzle")}) {
        if (parts.count(name) == 0) {
            return "Missing required transform references (" + body + ", Turret, Barrel, or Muzzle).";
        }
        if (parts.count(name) > 1) {
            return "Transform references must be distinct objects.";
        }
    }
    for (const auto& [name, parent] : {std::pair("Barrel", "Turret"), std::pair("Muzzle", "Barrel")}) {
        if (parts.find(name)->second->Parent() != parts.find(parent)->second) {
            return std::string(name) + " must be direct hierarchical child of " + parent + ".";
        }
    }
    return "";
}

}  // namespace

std::string PartBindings::Validate(Name type, const Node& model) {
    const std::string fault = FindFault(type, model);
    return fault.empty() ? "" : "[" + type.ToString() + "] " + fault;
}

}  // namespace Ordovan::Presentation
