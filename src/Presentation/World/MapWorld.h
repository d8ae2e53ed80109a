#pragma once

#include <optional>

#include "Base/Gradual.h"
#include "Engine/Scene/Node.h"
#include "Presentation/World/BaseGround.h"
#include "Presentation/World/CrystalFields.h"
#include "Presentation/World/MapDecor.h"
#include "Presentation/World/Structures.h"
#include "Presentation/World/Turf.h"

namespace Ordovan::Presentation {

/// All that MapView builds for one map.
///
///     MapWorld world(node, blueprint);
///     world.Build().Finish();
class MapWorld {
public:
    MapWorld(Engine::Node& root, std::shared_ptr<const Match::MapBlueprint> blueprint);

    /// Once, before anything else is asked. It takes half a second or so, most of it on other threads.
    Gradual Build();

    const MapTerrain& Terrain() const { return *terrain_; }
    MapDecor& Decor() { return *decor_; }
    CrystalFields& Crystal() { return crystal_; }
    BaseGround& Bases() { return *bases_; }
    Turf& Grass() { return *turf_; }
    const Structures& Bridges() const { return bridges_; }
    const Structures& Landmarks() const { return landmarks_; }
    const std::vector<std::vector<Engine::Vector2>>& Roads() const { return roads_; }
    const std::vector<Lot>& Runways() const { return runways_; }

private:
    Engine::Node& root_;
    std::shared_ptr<const Match::MapBlueprint> blueprint_;
    std::unique_ptr<const MapTerrain> terrain_;
    Engine::AssetSet assets_;
    CrystalFields crystal_;
    std::optional<BaseGround> bases_;
    std::optional<Turf> turf_;
    MapDecor* decor_ = nullptr;
    Structures bridges_;
    Structures landmarks_;
    std::vector<std::vector<Engine::Vector2>> roads_;
    std::vector<Lot> runways_;
};

}  // namespace Ordovan::Presentation
