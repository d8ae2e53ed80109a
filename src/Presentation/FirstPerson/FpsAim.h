#pragma once

#include <optional>

#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/GroundSwell.h"
#include "Match/Map/MapBlueprint.h"
#include "Presentation/Units/EntityView.h"

namespace Ordovan::Presentation {

/// What lies under the crosshair.
struct FpsAim {
    /// The nearest one that isn't of the viewer's team.
    std::optional<Match::EntityKey> Target;
    /// There, or on the ground; none in the sky.
    std::optional<Engine::Vector3> Point;

    /// As the rules judge shots. The sight runs over the land as it is seen, `Point` lies on the plain that the rules
    /// know. With a `gun`, all of a house counts as the soldiers in it, since nobody sees where they are, and walls
    /// behind the gun don't count.
    static FpsAim Along(const Engine::Ray& sight, const EntityView& entities, const Match::MapBlueprint& map,
                        const Engine::GroundSwell& land, const std::optional<Engine::Vector3>& gun = {});
};

/// How far an eye can stand back, up to `most`, before a building or a rock is in its way.
float RoomAlong(const Engine::Ray& way, float most, const EntityView& entities, const Match::MapBlueprint& map);

}  // namespace Ordovan::Presentation
