/*
 * Keeps a grid of flags that tells later stages of map building where they may still put things.
 * The constructor marks what the terrain and the blueprint already fill, TakeDisc and TakeLine add
 * to it through Take, and IsClear reads it. A square is marked when its centre is covered, and no
 * mark is ever removed, so whoever places something must ask before marking its own ground.
 */
#include "Presentation/World/Ground/ClearGround.h"

namespace Ordovan::Presentation {

using Engine::Vector2;

namespace {

constexpr float CellSize = 2;
constexpr float BaseClearance = 22;
/// At both ends of a bridge, and beside it.
constexpr float BridgeClearance = 9;
constexpr float ShoreClearance = 2;

}  // namespace

ClearGround::ClearGround(const MapTerrain& terrain)
    : width_(std::max(1, static_cast<int>(std::ceil(terrain.Width() / CellSize)))),
      height_(std::max(1, static_cast<int>(std::ceil(terrain.Height() / CellSize)))),
      taken_(static_cast<std::size_t>(width_) * height_) {
    for (int row = 0; row < height_; ++row) {
        for (int column = 0; column < width_; ++column) {
            const Vector2 at = (Vector2(column, row) + 0.5f) * CellSize;
            // A square stays clear only at a shore distance of -2 or less, which takes a strip of
            // land along with the water.
            taken_[static_cast<std::size_t>(row) * width_ + column] =
                !terrain.IsOpen(at.x, at.y) || terrain.ShoreDistance(at.x, at.y) > -ShoreClearance;
        }
    }
    const Match::MapBlueprint& blueprint = terrain.Blueprint();
    for (const Match::BaseSite& site : blueprint.BaseSites()) {
        // Half the apron and 6 more, but no less than 22: an apron of 40 takes a radius of 26, one
        // of 30 gives 21 and so takes 22.
        TakeDisc({site.Position.X, site.Position.Z},
                 std::max(static_cast<float>(site.ApronSize) / 2 + 6, BaseClearance));
    }
    for (const Match::ObstacleGeometry& obstacle : blueprint.Obstacles()) {
        if (obstacle.Kind == Match::ObstacleKind::Bridge) {
            const Vector2 center(obstacle.CenterX, obstacle.CenterZ);
            // The clearance is added on every side: a bridge of 20 by 60 takes a rectangle of 38
            // by 78.
            const Vector2 half = Vector2(obstacle.SizeX, obstacle.SizeZ) / 2.0f + BridgeClearance;
            Take(center - half, center + half, [](const Vector2&) { return true; });
        }
    }
    const auto cell = static_cast<float>(blueprint.GridSize());
    for (const Match::ResourceFieldCell& crystal : blueprint.ResourceFields()) {
        TakeDisc((Vector2(crystal.CellX, crystal.CellZ) + 0.5f) * cell, cell / 2 + 6);
    }
}

template <typename Test>
void ClearGround::Take(const Vector2& low, const Vector2& high, const Test& covers) {
    // Clamped before the cast, as a float too large for an int has no defined result. The limits
    // lie one square outside the grid, so that a box wholly off the map leaves the loops below
    // empty instead of marking the edge.
    const auto index = [](float place, int count) {
        return static_cast<int>(std::clamp(std::floor(place / CellSize), -1.0f, static_cast<float>(count)));
    };
    for (int row = std::max(index(low.y, height_), 0); row <= std::min(index(high.y, height_), height_ - 1); ++row) {
        for (int column = std::max(index(low.x, width_), 0); column <= std::min(index(high.x, width_), width_ - 1);
             ++column) {
            if (covers((Vector2(column, row) + 0.5f) * CellSize)) {
                taken_[static_cast<std::size_t>(row) * width_ + column] = true;
            }
        }
    }
}

void ClearGround::TakeDisc(const Vector2& center, float radius) {
    Take(center - radius, center + radius, [&](const Vector2& at) { return glm::distance(at, center) <= radius; });
}

void ClearGround::TakeLine(const Vector2& from, const Vector2& to, float radius) {
    const Vector2 way = to - from;
    // Never zero, so a line whose ends meet can be divided by it and takes a plain disc.
    const float length2 = std::max(glm::dot(way, way), 1e-6f);
    Take(glm::min(from, to) - radius, glm::max(from, to) + radius, [&](const Vector2& at) {
        // The nearest point of the line, held between its ends, which makes them round. From (0,
        // 0) to (10, 0), the place (13, 0) gives 1.3, held to 1, and so lies 3 away.
        const float along = std::clamp(glm::dot(at - from, way) / length2, 0.0f, 1.0f);
        return glm::distance(at, from + way * along) <= radius;
    });
}

bool ClearGround::IsCellClear(const Vector2& at) const {
    // Floor, not a cast, keeps places just below 0 off the map; a cast would put them into the
    // first square.
    const Vector2 cell = glm::floor(at / CellSize);
    return cell.x >= 0 && cell.y >= 0 && cell.x < static_cast<float>(width_) && cell.y < static_cast<float>(height_) &&
           !taken_[static_cast<std::size_t>(cell.y) * width_ + static_cast<std::size_t>(cell.x)];
}

bool ClearGround::IsClear(const Vector2& at, float radius) const {
    if (!IsCellClear(at)) {
        return false;
    }
    // Up to half a square, the one under the middle is answer enough.
    if (radius <= 1) {
        return true;
    }
    // Eight points on the rim, 45 degrees apart. One that falls off the map counts as taken, so
    // things keep their radius from the edge.
    for (int corner = 0; corner < 8; ++corner) {
        const float angle = static_cast<float>(corner) * 0.7853982f;
        if (!IsCellClear(at + radius * Vector2(std::cos(angle), std::sin(angle)))) {
            return false;
        }
    }
    return true;
}

}  // namespace Ordovan::Presentation
