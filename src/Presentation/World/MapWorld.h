#pragma once

#include "Engine/Scene/Node.h"
#include "Presentation/World/CrystalFields.h"
#include "Presentation/World/MapDecor.h"
#include "Presentation/World/Structures.h"

namespace Ordovan::Presentation {

/// All that MapView builds for one map; it takes everything away again when it goes.
class MapWorld {
public:
    MapWorld(Engine::Node& parent, const Core::MatchStamp& stamp, std::shared_ptr<const Core::MapBlueprint> blueprint);
    ~MapWorld();
    MapWorld(const MapWorld&) = delete;
    MapWorld& operator=(const MapWorld&) = delete;

    const MapTerrain& Terrain() const { return terrain_; }
    MapDecor& Decor() { return *decor_; }
    CrystalFields& Crystal() { return crystal_; }
    const ObstacleNodes& Bridges() const { return bridges_; }
    const ObstacleNodes& Holders() const { return holders_; }
    const std::vector<std::vector<Engine::Vector2>>& Roads() const { return roads_; }

private:
    void Build();

    MapTerrain terrain_;
    Engine::AssetSet assets_;
    Engine::Handle<Engine::Node> root_;
    CrystalFields crystal_;
    MapDecor* decor_ = nullptr;
    ObstacleNodes bridges_;
    ObstacleNodes holders_;
    std::vector<std::vector<Engine::Vector2>> roads_;
};

}  // namespace Ordovan::Presentation
