#include "Presentation/World/Ground/SoftHills.h"

#include "Engine/Scene/Scene.h"
#include "Match/Map/MapFeatureLayout.h"
#include "Presentation/World/Ground/GroundNoise.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// From the foundation of a building to where the land is as it was.
constexpr float Slope = 14;
/// Units a second.
constexpr float DiggingPace = 4;

/// The same land, even under each lot. Between two lots, the nearer one counts.
ScalarField Levelled(const ScalarField& land, const std::vector<Lot>& lots) {
    ScalarField levels(land.Origin(), land.Step(), land.Width(), land.Height());
    ScalarField weights = levels;
    ScalarField shares = levels;
    ScalarField even = land;
    for (const Lot& lot : lots) {
        const float level = land.At(lot.Center.x, lot.Center.y);
        const Vector2 reach = lot.Half + Slope;
        const Vector2 last(land.Width() - 1, land.Height() - 1);
        const Vector2 from = glm::clamp((lot.Center - reach - land.Origin()) / land.Step(), Vector2(0), last);
        const Vector2 to = glm::clamp((lot.Center + reach - land.Origin()) / land.Step(), Vector2(0), last);
        for (int row = static_cast<int>(from.y); row <= static_cast<int>(to.y); ++row) {
            for (int column = static_cast<int>(from.x); column <= static_cast<int>(to.x); ++column) {
                const Vector2 off = glm::abs(land.PointAt(column, row) - lot.Center) - lot.Half - land.Step();
                const float near = std::max(1 - glm::length(glm::max(off, Vector2(0))) / Slope, 0.0f);
                if (near <= 0) {
                    continue;
                }
                // On a lot, no other one matters: floors and roofs stay whole.
                const float weight = std::pow(near / (1.01f - near), 4.0f) + 1e-6f;
                levels(column, row) += weight * level;
                weights(column, row) += weight;
                shares(column, row) = std::max(shares(column, row), GroundNoise::Smooth(0, 1, near));
                even(column, row) =
                    glm::mix(land(column, row), levels(column, row) / weights(column, row), shares(column, row));
            }
        }
    }
    return even;
}

}  // namespace

SoftHills::SoftHills(Node& node, RenderSettings& settings) : Component(node), settings_(settings) {}

void SoftHills::Raise(const MapTerrain& terrain, std::vector<Lot> level) {
    size_ = {terrain.Width(), terrain.Height()};
    /// Even land around bridges: whatever is built farther away has slopes that end before the paving.
    constexpr float Banks = 32;
    std::vector<Lot> bridges;
    for (const Match::ObstacleGeometry& obstacle : terrain.Blueprint().Obstacles()) {
        const Vector2 center(obstacle.CenterX, obstacle.CenterZ);
        const Vector2 half = Vector2(obstacle.SizeX, obstacle.SizeZ) / 2.0f;
        if (obstacle.Kind == Match::ObstacleKind::Bridge) {
            bridges.push_back({center, half + Banks});
        } else if (Match::MapFeatureLayout::TryParseLandmark(obstacle.Name)) {
            level.push_back({center, half});
        }
    }
    // Bridges first: a ruin that is half on their land would else be bent.
    natural_ = wanted_ = seen_ = Levelled(Levelled(terrain.Swells(), bridges), level);
    relief_ = std::make_unique<Texture>(
        "Soft hills",
        TextureDescription{
            .Width = seen_.Width(), .Height = seen_.Height(), .Format = TextureFormat::R8, .Srgb = false});
    Upload();
    Apply();
}

void SoftHills::Level(const std::vector<Lot>& lots) {
    if (lots != lots_ && relief_) {
        lots_ = lots;
        wanted_ = Levelled(natural_, lots);
        moves_ = true;
    }
}

void SoftHills::SetShare(float share) {
    if (share_ != share) {
        share_ = share;
        Apply();
    }
}

void SoftHills::LateUpdate() {
    if (!moves_) {
        return;
    }
    const float step = DiggingPace * static_cast<float>(GetScene().Time().Delta);
    moves_ = false;
    for (int row = 0; row < seen_.Height(); ++row) {
        for (int column = 0; column < seen_.Width(); ++column) {
            const float way = wanted_(column, row) - seen_(column, row);
            if (way != 0) {
                seen_(column, row) += std::clamp(way, -step, step);
                moves_ = true;
            }
        }
    }
    Upload();
}

void SoftHills::Upload() {
    std::vector<std::uint8_t> pixels;
    pixels.reserve(static_cast<std::size_t>(seen_.Width()) * seen_.Height());
    for (int row = 0; row < seen_.Height(); ++row) {
        for (int column = 0; column < seen_.Width(); ++column) {
            const float share = std::clamp(seen_(column, row) / MapTerrain::SwellHeight, -1.0f, 1.0f);
            pixels.push_back(static_cast<std::uint8_t>(std::lround(128 + 127 * share)));
        }
    }
    relief_->Upload(pixels);
}

void SoftHills::Apply() {
    settings_.Swell =
        relief_ && IsRunning()
            ? GroundSwell{.Relief = *relief_, .Size = size_, .Height = MapTerrain::SwellHeight, .Share = share_}
            : GroundSwell{};
}

}  // namespace Ordovan::Presentation
