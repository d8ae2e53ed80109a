/*
 * Turns the river cells of the grid into a field of signed distances to a winding shore, and bends
 * that shore beyond the map. FindShore marks and blurs the wet cells, then MeasureShore cuts the
 * bank with noise, lets RaiseIslets take islands out of the water, and only then measures. The
 * field itself holds rivers that run straight out of the map; AlongRivers shifts the place that is
 * looked up instead.
 */
#include "Presentation/World/Ground/MapTerrain.h"

#include "Presentation/World/Ground/GroundNoise.h"

namespace Ordovan::Presentation {

using namespace Match;
using Engine::Vector2;

namespace {

/// By cell. Water runs on below bridges, and out of the map.
std::vector<bool> FindWater(const Match::OccupancyGrid& grid) {
    std::vector<bool> wet(grid.CellCount());
    const auto mark = [&](const CellRectangle& cells, bool isWet) {
        cells.ForEach([&](CellCoordinate cell) { wet[grid.IndexOf(cell)] = isWet; });
    };
    for (const ObstacleGeometry& obstacle : grid.Blueprint().Obstacles()) {
        if (obstacle.Kind == ObstacleKind::River && obstacle.BlocksNavigation) {
            mark(grid.CellsUnder(obstacle), true);
        }
    }
    // Has to follow the rivers: where an apron lies over one, its cells turn dry again.
    for (const BaseSite& site : grid.Blueprint().BaseSites()) {
        if (site.ApronSize > 0) {
            mark(grid.CellsUnder({ObstacleKind::Custom, "Apron", site.Position.X, site.Position.Z, site.ApronSize,
                                  site.ApronSize, 0, 0, false}),
                 false);
        }
    }
    return wet;
}

}  // namespace

void MapTerrain::FindShore() {
    const std::vector<bool> wet = FindWater(grid_);
    hasWater_ = std::ranges::find(wet, true) != wet.end();
    if (!hasWater_) {
        // So far inland that no bed is cut anywhere and the mountains rise in full.
        shore_.Fill([](float, float) { return -1000.0f; });
        return;
    }
    // Cells have corners; a shore has none.
    const auto cellSize = static_cast<float>(grid_.GridSize());
    shore_.Fill([&](float x, float z) {
        // A place in the margin takes the nearest cell of the map, which carries a river straight
        // on over the edge.
        const int cellX = std::clamp(static_cast<int>(std::floor(x / cellSize)), 0, grid_.GridWidth() - 1);
        const int cellZ = std::clamp(static_cast<int>(std::floor(z / cellSize)), 0, grid_.GridHeight() - 1);
        return wet[grid_.IndexOf({cellX, cellZ})] ? 1.0f : 0.0f;
    });
    // Makes slopes of the steps between 0 and 1, so that noise can shift the bank along them.
    shore_.Blur(2);
    shore_.Blur(1);
    MeasureShore();
}

void MapTerrain::MeasureShore() {
    const int width = shore_.Width();
    const int height = shore_.Height();
    std::vector<bool> water(static_cast<std::size_t>(width) * height);
    for (int row = 0; row < height; ++row) {
        for (int column = 0; column < width; ++column) {
            const Vector2 at = shore_.PointAt(column, row);
            const float wander = GroundNoise::Value(at.x / 13, at.y / 13, seed_ + 77) * 0.25f;
            // Noise only takes from the water: at 0.4 a point needs more than 0.6 to be wet, not
            // 0.5.
            water[static_cast<std::size_t>(row) * width + column] = shore_(column, row) - wander > 0.5f;
        }
    }
    // Before the distances are taken, so that islets get shores of their own.
    RaiseIslets(water);
    const std::vector<float> toWater = DistanceToMarked(water, width, height);
    // From here on it marks the land.
    water.flip();
    const std::vector<float> toLand = DistanceToMarked(water, width, height);
    for (int row = 0; row < height; ++row) {
        for (int column = 0; column < width; ++column) {
            const std::size_t i = static_cast<std::size_t>(row) * width + column;
            // One of the two is 0 at every point, which gives the sign: five steps from land, with
            // a step of 2, make 10, and five steps from water make -10.
            const float straight = (toLand[i] - toWater[i]) * shore_.Step();
            // Land juts out into the water, but never as far as the other bank: nobody can cross there. Water never
            // juts out into the land: units use it up to the shore.
            const Vector2 at = shore_.PointAt(column, row);
            const float jut =
                9 * GroundNoise::Smooth(0.3f, 0.9f, GroundNoise::Value(at.x / 26, at.y / 26, seed_ + 83)) +
                6 * GroundNoise::Value(at.x / 11, at.y / 11, seed_ + 85);
            // Land takes at most a quarter of the distance: 20 with a jut of 9 stays at 15, while
            // 40 becomes 31. So the middle of a river stays above 0. The 1 taken off on land moves
            // the line of 0 towards the water.
            shore_(column, row) = straight > 0 ? std::max(straight - jut, 0.75f * straight) : straight - 1;
        }
    }
    shore_.Blur(1);
}

void MapTerrain::RaiseIslets(std::vector<bool>& water) const {
    const std::vector<Islet> islets = FindIslets(water);
    const auto isOnIslet = [&](const Vector2& at) {
        // Scales the ellipse by 0.6 to 1.4. The longest half is 11, so an islet reaches 15.4 at
        // most, less than the Room of 17 that FindIslets keeps: water remains all around it.
        const float ragged = 0.6f + 0.8f * GroundNoise::Value(at.x / 6, at.y / 6, seed_ + 155);
        return std::ranges::any_of(
            islets, [&](const Islet& islet) { return glm::length((at - islet.Middle) / islet.Half) <= ragged; });
    };
    for (std::size_t i = 0; i < water.size(); ++i) {
        const int column = static_cast<int>(i) % shore_.Width();
        const int row = static_cast<int>(i) / shore_.Width();
        water[i] = water[i] && !isOnIslet(shore_.PointAt(column, row));
    }
}

std::vector<MapTerrain::Islet> MapTerrain::FindIslets(const std::vector<bool>& water) const {
    /// From their middle to the nearest land.
    constexpr float Room = 17;
    // Side of the squares that get one islet at most. It must stay below the map's Margin, as a
    // place drawn in the last square can lie that far beyond the map and still has to fall within
    // the field.
    constexpr float Apart = 75;
    std::vector<bool> land = water;
    land.flip();
    const std::vector<float> toLand = DistanceToMarked(land, shore_.Width(), shore_.Height());
    const auto hasRoom = [&](const Vector2& at) {
        const Vector2 place = (at - shore_.Origin()) / shore_.Step();
        const std::size_t i = static_cast<std::size_t>(place.y) * shore_.Width() + static_cast<std::size_t>(place.x);
        return toLand[i] * shore_.Step() >= Room && !IsOnBridge(at.x, at.y, 2 * Room);
    };
    std::vector<Islet> islets;
    for (float z = 0; z < Height(); z += Apart) {
        for (float x = 0; x < Width(); x += Apart) {
            const auto draw = [&](std::uint32_t own) {
                // Depends on the square and the seed alone, so a map gets the same islets each
                // time.
                return GroundNoise::Hash(static_cast<int>(x), static_cast<int>(z), seed_ + own);
            };
            // The first place in this square that is far enough from both banks.
            for (std::uint32_t tries = 0; tries < 24; ++tries) {
                const Vector2 at = Vector2(x, z) + Apart * Vector2(draw(200 + 2 * tries), draw(201 + 2 * tries));
                if (hasRoom(at)) {
                    islets.push_back({at, {5 + 6 * draw(151), 4 + 4 * draw(152)}});
                    break;
                }
            }
        }
    }
    return islets;
}

Vector2 MapTerrain::AlongRivers(const Vector2& at) const {
    using namespace GroundNoise;
    // 0 on the map, and beyond it the way back to the nearest edge, with its sign.
    const Vector2 outside = at - glm::clamp(at, Vector2(0), Vector2(Width(), Height()));
    if (outside == Vector2(0)) {
        return at;
    }
    // Only ever aside of the way that a river takes out of the map.
    const auto bend = [&](float away, std::uint32_t side) {
        const float own = Hash(away > 0 ? 1 : 0, 0, seed_ + side);
        // Taking off the sine at the edge makes the bend start from 0, so the river meets its
        // course on the map without a break.
        const float wide = std::sin(std::abs(away) / 64 + 0.9f * own) - std::sin(0.9f * own);
        return (own > 0.5f ? 46.0f : -46.0f) * wide * Smooth(0, 90, std::abs(away));
    };
    // Distance beyond one edge shifts the other axis: 50 units past the end in z move x and leave
    // z as it is.
    return at + Vector2(bend(outside.y, 87), bend(outside.x, 89));
}

}  // namespace Ordovan::Presentation
