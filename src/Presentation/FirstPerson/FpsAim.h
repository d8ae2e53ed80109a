#pragma once

#include <optional>

#include "Core/Map/MapBlueprint.h"
#include "Engine/Render/Components/Camera.h"
#include "Presentation/Units/EntityView.h"

namespace Ordovan::Presentation {

/// What lies under the crosshair.
struct FpsAim {
    /// The nearest one that isn't of the viewer's team.
    std::optional<Core::EntityKey> Target;
    /// There, or on the ground; none in the sky.
    std::optional<Engine::Vector3> Point;

    /// As the rules judge shots.
    static FpsAim Along(const Engine::Ray& sight, const EntityView& entities, const Core::MapBlueprint& map);
};

/// How far an eye can stand back, up to `most`, before a building or a rock is in its way.
float RoomAlong(const Engine::Ray& way, float most, const EntityView& entities, const Core::MapBlueprint& map);

}  // namespace Ordovan::Presentation
