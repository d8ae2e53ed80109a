#pragma once

#include <vector>

#include "Engine/Render/Components/InstancedRenderer.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Render/Resources/AssetSet.h"
#include "Presentation/World/Ground/MapTerrain.h"

namespace Ordovan::Presentation {

/// The ground that a building takes.
struct Lot {
    Engine::Vector2 Center;
    Engine::Vector2 Half;
    int Team = 0;

    bool operator==(const Lot&) const = default;
};

/// What a base makes of the land below it: trampled yards around its buildings, and lit paths from each to the next.
/// Ground that was once built on stays bare.
class BaseGround {
public:
    /// `land` is what the ground is painted with. Whoever builds on one of `aprons`, the concrete of unused bases,
    /// tears it up: it would never fit.
    BaseGround(Engine::Node& root, Engine::AssetSet& assets, const MapTerrain& terrain, const Engine::Surface& land,
               std::vector<Engine::Handle<Engine::Node>> aprons);

    /// All buildings that the player knows of. The same ones as before cost nothing.
    void Show(const std::vector<Lot>& lots);
    /// `darkness` goes from 0, when all lamps are out, to 1.
    void Shine(float darkness);

private:
    struct Path {
        Engine::Vector2 From;
        Engine::Vector2 To;
    };

    /// Tramples its yard, and a path to the next building.
    void Settle(const Lot& lot);
    /// Around a box, by how far each place is from what wears it.
    template <typename Function>
    void Wear(const Engine::Vector2& low, const Engine::Vector2& high, float width, const Function& distanceAt);
    void Lay();
    void PlaceLamps();
    void LightPath(const Path& path, std::vector<Engine::Matrix4>& poses) const;

    const MapTerrain& terrain_;
    std::vector<Engine::Handle<Engine::Node>> aprons_;
    std::vector<Lot> lots_;
    std::vector<Path> paths_;
    /// From 0, as the land is, to 1, bare.
    ScalarField wear_;
    Engine::Mesh& ground_;
    Engine::MeshRenderer& shown_;
    Engine::InstancedRenderer& lamps_;
    /// What the lamps throw on the ground.
    Engine::Material& glow_;
    Engine::InstancedRenderer& glows_;
};

}  // namespace Ordovan::Presentation
