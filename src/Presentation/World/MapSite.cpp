#include "Presentation/World/MapSite.h"

#include <algorithm>
#include <cmath>

namespace Ordovan::Presentation {

using Engine::Vector2;

bool MapSite::IsFarFromBases(const Vector2& at, float distance) const {
    return std::ranges::all_of(Blueprint().BaseSites(), [&](const Match::BaseSite& base) {
        return glm::distance(at, Vector2(base.Position.X, base.Position.Z)) > distance;
    });
}

void MapSite::DigCrater(const Vector2& at, float radius) {
    Painter.Disc(GroundLayer::Dirt, at, 1.5f * radius, 0.42f, 1);
    Painter.Ring(GroundLayer::Rim, at, 0.6f * radius, 1.1f * radius, 0.9f, 0.9f);
    Painter.Disc(GroundLayer::Scorch, at, 0.85f * radius, Look.CraterDepth, 0.9f);
}

Vector2 PlaceBeside(const Match::ObstacleGeometry& obstacle, float angle, float away) {
    const Vector2 way(std::cos(angle), std::sin(angle));
    const Vector2 half(obstacle.SizeX / 2, obstacle.SizeZ / 2);
    const float edge = 1 / std::max(std::abs(way.x) / half.x, std::abs(way.y) / half.y);
    return Vector2(obstacle.CenterX, obstacle.CenterZ) + way * (edge + away);
}

}  // namespace Ordovan::Presentation
