#pragma once

#include "Engine/Render/Resources/AssetSet.h"
#include "Engine/Scene/Node.h"
#include "Presentation/World/BiomeLook.h"
#include "Presentation/World/Ground/MapGroundPainter.h"
#include "Presentation/World/Ground/MapTerrain.h"

namespace Ordovan::Presentation {

/// What each stage of building a map works with.
struct MapSite {
    Engine::Node& Root;
    const MapTerrain& Terrain;
    const BiomeLook& Look;
    Engine::AssetSet& Assets;
    MapGroundPainter& Painter;

    const Match::MapBlueprint& Blueprint() const { return Terrain.Blueprint(); }
    bool IsFarFromBases(const Engine::Vector2& at, float distance) const;
    /// What a shell has left.
    void DigCrater(const Engine::Vector2& at, float radius);
};

/// So far `away` from the obstacle's edge.
Engine::Vector2 PlaceBeside(const Match::ObstacleGeometry& obstacle, float angle, float away);

}  // namespace Ordovan::Presentation
