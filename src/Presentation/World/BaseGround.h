#pragma once

#include <array>
#include <optional>
#include <vector>

#include "Engine/Render/Components/InstancedRenderer.h"
#include "Engine/Render/Components/LightPools.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Render/Resources/AssetSet.h"
#include "Presentation/World/BaseRuins.h"
#include "Presentation/World/Ground/MapTerrain.h"

namespace Ordovan::Presentation {

/// What a base makes of the land below it: trampled yards around its buildings, and lit roads with kerbs from each to
/// the next. Where one is gone, its ruins lie until the land has taken them back.
class BaseGround {
public:
    /// `land` is what the ground is painted with, `pavement` a picture of its roads. Whoever builds on one of `aprons`,
    /// the concrete of unused bases, tears it up: it would never fit. `weed` is what grows first.
    BaseGround(Engine::Node& root, Engine::AssetSet& assets, const MapTerrain& terrain, const Engine::Surface& land,
               std::vector<std::uint8_t> pavement, std::vector<Engine::Handle<Engine::Node>> aprons,
               const Content::Model& weed);

    /// All buildings that the player knows of. The same ones as before cost nothing.
    void Show(const std::vector<Lot>& lots, double now);
    /// Adds those that still show that a building stood there.
    void AddOldLots(std::vector<Lot>& lots) const;
    /// Adds the ground that its roads take.
    void AddRoads(std::vector<Lot>& lots) const;
    /// `darkness` goes from 0, when all lamps are out, to 1.
    void Shine(float darkness);

private:
    struct Yard {
        Lot Ground;
        /// When the building was last seen; none while it stands.
        std::optional<double> LeftAt{};
        /// From 0 to 1, in steps.
        float Overgrown = 0;
    };
    /// Between two yards, by number. It runs along the walls, and turns once at most.
    struct Path {
        std::size_t From;
        std::size_t To;
        std::array<Engine::Vector2, 3> Way;

        float DistanceTo(const Engine::Vector2& at) const;
    };
    struct Area {
        Engine::Vector2 Low;
        Engine::Vector2 High;
    };

    /// Tramples its yard, and a path to the next building.
    void Settle(const Lot& lot);
    /// With its yard.
    static Area AreaAround(const Lot& lot);
    /// All that looks different when the yard does.
    Area AreaWithPaths(std::size_t yard) const;
    /// Whether the yard looks different from now on.
    bool Age(Yard& yard, bool isBuiltOn, double now);
    /// Works out how worn the land is there.
    void Wear(const Area& area);
    void Pave(const Area& area);
    void Lay();
    void PlaceLamps();
    void PlaceKerbs();
    void ShowRuins();
    /// Calls `place` with each spot beside a road, `aside` from its middle, and with the way out of it. Spots that a
    /// building or a road takes are left out.
    template <typename Function>
    void Line(const Path& path, float aside, float step, const Function& place) const;
    bool IsInUse(const Path& path) const { return !yards_[path.From].LeftAt && !yards_[path.To].LeftAt; }
    bool IsVisible(const Path& path) const { return yards_[path.From].Overgrown < 1 && yards_[path.To].Overgrown < 1; }

    const MapTerrain& terrain_;
    std::vector<Engine::Handle<Engine::Node>> aprons_;
    /// All that stand, also walls and mines, which have no yard.
    std::vector<Lot> lots_;
    std::vector<Yard> yards_;
    std::vector<Path> paths_;
    /// From 0, as the land is, to 1, bare.
    ScalarField wear_;
    /// The same for concrete: half way up is its edge.
    ScalarField paving_;
    Engine::Mesh& ground_;
    Engine::Mesh& concrete_;
    Engine::InstancedRenderer& kerbs_;
    Engine::InstancedRenderer& lamps_;
    /// What the lamps throw on the ground.
    Engine::LightPools& lamplight_;
    BaseRuins ruins_;
};

}  // namespace Ordovan::Presentation
