/*
 * Builds a map's ground once, in the constructor, and then answers questions about it. Ridges and
 * hills are read from the obstacles of the blueprint; shore, heights, distances to obstacles and
 * swells are each worked out into a field of their own. Questions about cells, bridges and aprons
 * go to the grid and the blueprint instead, so they follow the rules of the match and not the
 * drawn shape.
 */
#include "Presentation/World/Ground/MapTerrain.h"

#include "Match/Map/MapFeatureLayout.h"
#include "Presentation/World/Ground/GroundNoise.h"

namespace Ordovan::Presentation {

using namespace Match;
using Engine::Vector2;

namespace {

// Also the spacing of the swells, which have to match the ground's mesh.
constexpr float HeightStep = 4;
constexpr float ShoreStep = 2;
constexpr int MaxSteps = 512;

// FNV-1a over the bytes of the text. Unlike std::hash, it gives the same number on each platform.
// The cast keeps bytes above 127 from becoming negative where char is signed.
std::uint32_t SeedOf(const std::string& hash) {
    std::uint32_t seed = 2166136261u;
    for (const char letter : hash) {
        seed = (seed ^ static_cast<unsigned char>(letter)) * 16777619u;
    }
    return seed;
}

/// Over the map and its margin, coarser where the map is very large.
ScalarField FieldOver(const MapBlueprint& blueprint, float finest) {
    const Vector2 size(blueprint.MapWidth(), blueprint.MapHeight());
    const Vector2 span = size + 2 * MapTerrain::Margin;
    // A map 2000 wide spans 2256 with its margins, so the step is 4.4 for both fields; one 400
    // wide keeps the finest step.
    const float step = std::max(finest, std::max(span.x, span.y) / MaxSteps);
    // One more point than steps, so that the far edge of the margin is covered too.
    return {Vector2(-MapTerrain::Margin), step, static_cast<int>(std::ceil(span.x / step)) + 1,
            static_cast<int>(std::ceil(span.y / step)) + 1};
}

/// A hill of grass or sand, as high and wide as the obstacle that it stands for.
struct Hill {
    Vector2 Center;
    Vector2 Half;
    float Height;

    float HeightAt(const Vector2& point) const {
        // 0 at the middle, 1 at the rim, along each axis. At 0.7 on both, the cubes below give
        // 0.88, where an ellipse would give 0.99 and leave hardly any height.
        const Vector2 off = glm::abs(point - Center) / Half;
        if (off.x >= 1 || off.y >= 1) {
            return 0;
        }
        // Between an ellipse and a box, so that it fills its corners.
        const float out = std::pow(std::pow(off.x, 3.0f) + std::pow(off.y, 3.0f), 1 / 3.0f);
        // Full height up to 0.4 of the way out, then down to 0 at the rim.
        return Height * GroundNoise::Smooth(1, 0.4f, out);
    }
};

std::vector<Hill> HillsOf(const MapBlueprint& blueprint) {
    std::vector<Hill> hills;
    for (const ObstacleGeometry& obstacle : blueprint.Obstacles()) {
        const auto relief = MapFeatureLayout::TryParseRelief(obstacle.Name);
        if (relief && (relief->Kind == MapReliefKind::Hill || relief->Kind == MapReliefKind::Mound ||
                       relief->Kind == MapReliefKind::Dune)) {
            // Two units wider on each side than the obstacle, as the slope has run out to 0 at the
            // rim: a size of 20 gives a half of 12.
            hills.push_back({{obstacle.CenterX, obstacle.CenterZ},
                             Vector2(obstacle.SizeX, obstacle.SizeZ) / 2.0f + 2.0f,
                             static_cast<float>(obstacle.Height)});
        }
    }
    return hills;
}

// Joins rocks that stand in a row along z. A rock is compared with the far end of the ridges so
// far, so those of a row have to be listed by rising z. The ridge keeps the height of its first
// rock.
std::vector<Ridge> RidgesOf(const MapBlueprint& blueprint) {
    /// Too narrow for a unit.
    constexpr float Gap = 6;
    std::vector<Ridge> ridges;
    for (const ObstacleGeometry& obstacle : blueprint.Obstacles()) {
        if (obstacle.Kind != ObstacleKind::Rock || MapFeatureLayout::TryParseRelief(obstacle.Name)) {
            continue;
        }
        const Vector2 center(obstacle.CenterX, obstacle.CenterZ);
        const Vector2 half = Vector2(obstacle.SizeX, obstacle.SizeZ) / 2.0f;
        const Ridge rock{center - half, center + half, static_cast<float>(obstacle.Height)};
        const auto before = std::ranges::find_if(ridges, [&](const Ridge& ridge) {
            // Exact equality: rocks that differ at all in x or width do not join.
            const bool isInRow = ridge.Low.x == rock.Low.x && ridge.High.x == rock.High.x;
            return isInRow && std::abs(rock.Low.y - ridge.High.y) < Gap;
        });
        if (before == ridges.end()) {
            ridges.push_back(rock);
        } else {
            // Rocks from 0 to 10 and from 14 to 24 leave a gap of 4 and become one ridge from 0 to
            // 24.
            before->High.y = rock.High.y;
            ++before->Rocks;
        }
    }
    // A rock on its own is no ridge, and the ground stays flat below it.
    std::erase_if(ridges, [](const Ridge& ridge) { return ridge.Rocks == 1; });
    return ridges;
}

}  // namespace

// Two sweeps over the grid, each passing on distances from neighbours that it has already visited.
// The result counts steps in eight directions, so it is slightly long elsewhere: three columns and
// one row away is 3.41, not 3.16.
std::vector<float> DistanceToMarked(const std::vector<bool>& marked, int width, int height) {
    constexpr float Across = 1.4142135f;
    constexpr float Far = 1e9f;
    std::vector<float> distance(marked.size());
    bool any = false;
    for (std::size_t i = 0; i < marked.size(); ++i) {
        distance[i] = marked[i] ? 0 : Far;
        any = any || marked[i];
    }
    // Otherwise Far would be left everywhere and pass for a real distance.
    if (!any) {
        return std::vector<float>(marked.size(), 0.0f);
    }
    const auto reach = [&](int x, int z, int dx, int dz, float step) {
        const int fromX = x + dx;
        const int fromZ = z + dz;
        if (fromX >= 0 && fromX < width && fromZ >= 0 && fromZ < height) {
            float& here = distance[static_cast<std::size_t>(z) * width + x];
            here = std::min(here, distance[static_cast<std::size_t>(fromZ) * width + fromX] + step);
        }
    };
    // Carries distances right and down; the sweep after it carries them left and up.
    for (int z = 0; z < height; ++z) {
        for (int x = 0; x < width; ++x) {
            reach(x, z, -1, 0, 1);
            reach(x, z, 0, -1, 1);
            reach(x, z, -1, -1, Across);
            reach(x, z, 1, -1, Across);
        }
    }
    for (int z = height - 1; z >= 0; --z) {
        for (int x = width - 1; x >= 0; --x) {
            reach(x, z, 1, 0, 1);
            reach(x, z, 0, 1, 1);
            reach(x, z, 1, 1, Across);
            reach(x, z, -1, 1, Across);
        }
    }
    return distance;
}

// Fields are only sized in the initialisers, which read the grid, so grid_ has to stay the first
// member.
MapTerrain::MapTerrain(std::shared_ptr<const MapBlueprint> blueprint)
    : grid_(std::move(blueprint)),
      seed_(SeedOf(grid_.Blueprint().BlueprintHash())),
      isDesert_(grid_.Blueprint().Biome() == "desert"),
      ridges_(RidgesOf(grid_.Blueprint())),
      shore_(FieldOver(grid_.Blueprint(), ShoreStep)),
      heights_(FieldOver(grid_.Blueprint(), HeightStep)) {
    // The shore has to come first: ShapeGround cuts the river beds by it, and ShapeSwells keeps
    // its distance from it.
    FindShore();
    ShapeGround();
    MeasureObstacles();
    ShapeSwells();
}

bool MapTerrain::IsOpen(float x, float z) const {
    // Beyond the map there is no cell, and the answer is false.
    const auto cell = grid_.WorldToCell({x, 0, z});
    return cell && grid_.IsStaticWalkable(*cell);
}

bool MapTerrain::IsWaterAt(float x, float z) const {
    const auto cell = grid_.WorldToCell({x, 0, z});
    return cell && grid_.IsWaterBlocked(*cell);
}

bool MapTerrain::IsOnBridge(float x, float z, float margin) const {
    return std::ranges::any_of(Blueprint().Obstacles(), [&](const ObstacleGeometry& obstacle) {
        return obstacle.Kind == ObstacleKind::Bridge && std::abs(x - obstacle.CenterX) < obstacle.SizeX / 2 + margin &&
               std::abs(z - obstacle.CenterZ) < obstacle.SizeZ / 2 + margin;
    });
}

bool MapTerrain::IsOnApron(float x, float z) const {
    return std::ranges::any_of(Blueprint().BaseSites(), [&](const BaseSite& site) {
        // The larger of the two offsets makes this a square. A site with a size of 0 has no apron,
        // as nothing is less than 0.
        return std::max(std::abs(x - site.Position.X), std::abs(z - site.Position.Z)) < site.ApronSize / 2;
    });
}

void MapTerrain::ShapeGround() {
    const std::vector<Hill> hills = HillsOf(Blueprint());
    heights_.Fill([this](float x, float z) { return WildHeightAt(x, z); });
    for (const Hill& hill : hills) {
        const float step = heights_.Step();
        // First and last points of the field within the hill's box: from 10.5 to 14.2 steps, those
        // are 11 to 14.
        const Vector2 low = glm::ceil((hill.Center - hill.Half - heights_.Origin()) / step);
        const Vector2 high = glm::floor((hill.Center + hill.Half - heights_.Origin()) / step);
        for (int row = static_cast<int>(low.y); row <= static_cast<int>(high.y); ++row) {
            for (int column = static_cast<int>(low.x); column <= static_cast<int>(high.x); ++column) {
                const Vector2 at = heights_.PointAt(column, row);
                const float rough = 0.75f + 0.5f * GroundNoise::Value(at.x / 9, at.y / 9, seed_ + 11);
                // The higher one wins, so hills that overlap merge instead of piling up.
                heights_(column, row) = std::max(heights_(column, row), hill.HeightAt(at) * rough);
            }
        }
    }
}

void MapTerrain::ShapeSwells() {
    using namespace GroundNoise;
    // At the corners of the ground's own mesh: whatever lies on it bends where it does.
    swells_ = ScalarField(Vector2(0), HeightStep, static_cast<int>(Width() / HeightStep) + 1,
                          static_cast<int>(Height() / HeightStep) + 1);
    swells_.Fill([&](float x, float z) {
        // Banks that wind from one level to the next tell more of the land's shape than waves.
        const float bend = 40 * Value(x / 47, z / 47, seed_ + 107);
        const float broad =
            0.78f * Value((x + bend) / 84, (z - bend) / 84, seed_ + 101) + 0.22f * Value(x / 31, z / 31, seed_ + 103);
        // Makes three levels with banks between them: -1 below 0.22, 0 around 0.485, and 1 above
        // 0.75.
        const float level = Smooth(0.22f, 0.48f, broad) + Smooth(0.49f, 0.75f, broad) - 1;
        const float toEdge = std::min({x, z, Width() - x, Height() - z});
        // No swell within 3 units of the shore, in the water, or within 4 of the map's edge. Shore
        // distances are negative on land, hence the sign.
        float room = std::min(Smooth(3, 34, -ShoreDistance(x, z)), Smooth(4, 40, toEdge));
        for (const BaseSite& base : Blueprint().BaseSites()) {
            const Vector2 off(x - base.Position.X, z - base.Position.Z);
            // Flat up to 50 units from a base and free from 120 on. Several bases near one another
            // each take their share.
            room *= Smooth(50, 120, glm::length(off));
        }
        // The weights keep the promise of SwellHeight: at a level of 1 and a broad of 1, 0.8 + 0.2
        // is exactly 1.
        return room * SwellHeight * (0.8f * level + 0.4f * (broad - 0.5f));
    });
}

void MapTerrain::MeasureObstacles() {
    const int width = grid_.GridWidth();
    const int height = grid_.GridHeight();
    const auto size = static_cast<float>(grid_.GridSize());
    std::vector<bool> marked(static_cast<std::size_t>(width) * height);
    for (int z = 0; z < height; ++z) {
        for (int x = 0; x < width; ++x) {
            // The edge counts as an obstacle, which also means that there is always something
            // marked to measure from.
            const bool isEdge = x == 0 || z == 0 || x == width - 1 || z == height - 1;
            marked[static_cast<std::size_t>(z) * width + x] =
                isEdge || (!grid_.IsStaticWalkable({x, z}) && !grid_.IsWaterBlocked({x, z}));
        }
    }
    const std::vector<float> cells = DistanceToMarked(marked, width, height);
    // Values belong to the middles of cells, so the field starts half a cell in.
    obstacles_ = ScalarField(Vector2(size / 2), size, std::max(width, 2), std::max(height, 2));
    for (int z = 0; z < height; ++z) {
        for (int x = 0; x < width; ++x) {
            // From cells to world units: 3 cells of size 4 are 12.
            obstacles_(x, z) = cells[static_cast<std::size_t>(z) * width + x] * size;
        }
    }
}

}  // namespace Ordovan::Presentation
