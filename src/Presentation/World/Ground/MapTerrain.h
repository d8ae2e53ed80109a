#pragma once

#include <memory>
#include <vector>

#include "Match/Ground/OccupancyGrid.h"
#include "Presentation/World/Ground/ScalarField.h"

namespace Ordovan::Presentation {

/// Rocks in a row, without room for a unit between them.
struct Ridge {
    Engine::Vector2 Low;
    Engine::Vector2 High;
    float Height;
    int Rocks = 1;

    /// How far inside its edge a place is; below 0 outside.
    float Inside(const Engine::Vector2& at) const {
        const Engine::Vector2 in = glm::min(at - Low, High - at);
        return std::min(in.x, in.y);
    }
};

/// The shape of a map's ground, with some land around it: banks and river beds, hills and ridges, and where they are.
/// Ground that units can reach is flat, at height 0.
class MapTerrain {
public:
    /// How far the shaped ground reaches beyond the map.
    static constexpr float Margin = 128;
    static constexpr float WaterLevel = -0.9f;
    static constexpr float SwellHeight = 5;

    explicit MapTerrain(std::shared_ptr<const Match::MapBlueprint> blueprint);

    const Match::MapBlueprint& Blueprint() const { return grid_.Blueprint(); }
    /// Chance and noise of this map come from it.
    std::uint32_t Seed() const { return seed_; }
    float Width() const { return static_cast<float>(grid_.MapWidth()); }
    float Height() const { return static_cast<float>(grid_.MapHeight()); }

    /// On the map, and neither rock nor water.
    bool IsOpen(float x, float z) const;
    bool IsWaterAt(float x, float z) const;
    /// World units to the nearest shore: above 0 in the water, below 0 on land.
    float ShoreDistance(float x, float z) const {
        const Engine::Vector2 at = AlongRivers({x, z});
        return shore_.At(at.x, at.y);
    }
    /// Where on the shaped ground the shore runs as it does here: beyond the map, rivers wind.
    Engine::Vector2 AlongRivers(const Engine::Vector2& at) const;
    bool HasWater() const { return hasWater_; }
    float HeightAt(float x, float z) const { return heights_.At(x, z); }
    /// Without hills, but also of the land beyond the map, as far as anyone can see.
    float WildHeightAt(float x, float z) const;
    const std::vector<Ridge>& Ridges() const { return ridges_; }
    /// Beyond the map or on a ridge: where the land is cut in faces, as rocks are.
    bool IsRugged(const Engine::Vector2& at) const;
    /// On the deck of a bridge or its ramps, or so near to them.
    bool IsOnBridge(float x, float z, float margin = 3) const;
    /// On the concrete of a base.
    bool IsOnApron(float x, float z) const;

    /// World units to the nearest rock or hill, or to the edge of the map.
    float ObstacleDistance(float x, float z) const { return obstacles_.At(x, z); }

    /// Soft rises and hollows of land that the rules take for a plain, at most SwellHeight above and below it.
    const ScalarField& Swells() const { return swells_; }

    /// What the ground is drawn from.
    const ScalarField& Heights() const { return heights_; }
    const ScalarField& Shore() const { return shore_; }

private:
    struct Islet {
        Engine::Vector2 Middle;
        Engine::Vector2 Half;
    };

    /// Cuts a slope in layers: as tables where wind has left them, in a desert, and elsewhere as broken cliffs.
    float Layered(float height, const Engine::Vector2& at) const;
    /// 0 where there is none.
    float RidgeAt(const Engine::Vector2& at) const;
    /// The mountains around the map, `away` from its edge.
    float RangeAt(const Engine::Vector2& at, float away) const;
    void FindShore();
    /// Works out how far the water is away, from where it is.
    void MeasureShore();
    /// Wide water gets small islands.
    void RaiseIslets(std::vector<bool>& water) const;
    std::vector<Islet> FindIslets(const std::vector<bool>& water) const;
    void ShapeGround();
    void MeasureObstacles();
    void ShapeSwells();

    Match::OccupancyGrid grid_;
    std::uint32_t seed_;
    bool isDesert_;
    std::vector<Ridge> ridges_;
    bool hasWater_ = false;
    ScalarField shore_;
    ScalarField heights_;
    ScalarField obstacles_;
    ScalarField swells_;
};

/// Steps from each cell to the nearest one that is marked: 1 along rows and columns, a little more across. All 0 when
/// none is marked.
std::vector<float> DistanceToMarked(const std::vector<bool>& marked, int width, int height);

}  // namespace Ordovan::Presentation
