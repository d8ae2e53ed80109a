#include "Engine/Render/Components/MeshRenderer.h"
#include "Presentation/World/Ground/GroundNoise.h"
#include "Presentation/World/Ground/GroundSurface.h"
#include "Presentation/World/Ground/WildLand.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// What the picture of the shore spans, in units off it.
constexpr float ShoreStart = -4;
constexpr float ShoreEnd = 14;
constexpr float SheetStep = 16;
/// Off the shore, in its middle.
constexpr float ShallowestWater = 4;

/// How far off the shore the water reaches around there.
float WidestNear(const ScalarField& shore, int column, int row) {
    constexpr int Reach = 2;
    float widest = ShoreStart;
    for (int z = std::max(row - Reach, 0); z <= std::min(row + Reach, shore.Height() - 1); ++z) {
        for (int x = std::max(column - Reach, 0); x <= std::min(column + Reach, shore.Width() - 1); ++x) {
            widest = std::max(widest, shore(x, z));
        }
    }
    return widest;
}

std::vector<std::uint8_t> ShorePixels(const MapTerrain& terrain) {
    const ScalarField& shore = terrain.Shore();
    std::vector<std::uint8_t> pixels;
    pixels.reserve(static_cast<std::size_t>(shore.Width()) * shore.Height() * 4);
    const auto toByte = [](float share) {
        return static_cast<std::uint8_t>(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f);
    };
    for (int row = 0; row < shore.Height(); ++row) {
        for (int column = 0; column < shore.Width(); ++column) {
            const Vector2 at = shore.PointAt(column, row);
            const float noise = 0.75f * GroundNoise::Value(at.x / 19, at.y / 19, terrain.Seed() + 77) +
                                0.25f * GroundNoise::Value(at.x / 6, at.y / 6, terrain.Seed() + 91);
            // Where it is nowhere deep, there would be nothing but foam: that ground has run dry.
            const float missing = std::max(ShallowestWater - WidestNear(shore, column, row), 0.0f);
            const float off = shore(column, row) - 2 * missing;
            pixels.insert(pixels.end(), {toByte((off - ShoreStart) / (ShoreEnd - ShoreStart)), toByte(noise), 0, 255});
        }
    }
    return pixels;
}

/// Squares wherever there is water below, and on to where rivers are lost in the haze.
MeshData SheetOver(const MapTerrain& terrain) {
    const ScalarField& shore = terrain.Shore();
    const Vector2 low = shore.Origin();
    const Vector2 size = Vector2(shore.Width() - 1, shore.Height() - 1) * shore.Step();
    MeshData sheet;
    for (float z = -WildLandReach; z < size.y + WildLandReach; z += SheetStep) {
        for (float x = -WildLandReach; x < size.x + WildLandReach; x += SheetStep) {
            const Vector2 middle = low + Vector2(x, z) + SheetStep / 2;
            if (terrain.ShoreDistance(middle.x, middle.y) < -SheetStep) {
                continue;
            }
            const auto first = static_cast<std::uint32_t>(sheet.Vertices.size());
            for (const Vector2 corner : {Vector2(0, 0), Vector2(1, 0), Vector2(0, 1), Vector2(1, 1)}) {
                const Vector2 at = Vector2(x, z) + corner * SheetStep;
                const Vector2 place = (terrain.AlongRivers(low + at) - low) / size;
                sheet.Vertices.push_back({{low.x + at.x, MapTerrain::WaterLevel, low.y + at.y}, {0, 1, 0}, place});
            }
            sheet.Indices.insert(sheet.Indices.end(), {first, first + 2, first + 1, first + 1, first + 2, first + 3});
        }
    }
    return sheet;
}

}  // namespace

Gradual PaintBanks(MapSite& site) {
    if (!site.Terrain.HasWater()) {
        co_return;
    }
    const auto rough = [&](const Vector2& point) {
        return (GroundNoise::Value(point.x / 5, point.y / 5, site.Terrain.Seed() + 5) - 0.5f) * 5;
    };
    co_await site.Painter.Everywhere(GroundLayer::Dirt, [&](const Vector2& point) {
        const float shore = site.Terrain.ShoreDistance(point.x, point.y);
        return shore < -12 ? 0.0f : 0.85f * GroundNoise::Smooth(-5.5f, -1.5f, shore + rough(point));
    });
}

GradualOf<PreparedWater> PrepareWater(const MapTerrain& terrain) {
    PreparedWater water;
    if (terrain.HasWater()) {
        water.Shores = ShorePixels(terrain);
        co_yield 0;
        water.Ripples = co_await SoilTile::Ripples();
        water.Sheet = SheetOver(terrain);
    }
    co_return water;
}

void BuildWater(MapSite& site, PreparedWater prepared) {
    if (!site.Terrain.HasWater()) {
        return;
    }
    const Color& water = site.Look.Water;
    Surface surface(MaterialRole::Water);
    surface.DeepColor = {0.6f * water.R, 0.8f * water.G, 0.78f * water.B, std::min(water.A + 0.04f, 1.0f)};
    surface.ShallowColor = {glm::mix(water.R, 0.34f, 0.5f), glm::mix(water.G, 0.6f, 0.5f),
                            glm::mix(water.B, 0.58f, 0.45f), 0.7f};
    surface.ShoreMap = site.Assets.Keep(
        "Shore distance",
        {.Width = site.Terrain.Shore().Width(), .Height = site.Terrain.Shore().Height(), .Srgb = false},
        std::move(prepared.Shores));
    surface.BaseMap = site.Assets.Keep("Ripples",
                                       {.Width = SoilTile::Texels,
                                        .Height = SoilTile::Texels,
                                        .Filter = TextureFilter::Trilinear,
                                        .Srgb = false,
                                        .Mipmaps = true,
                                        .Repeat = true,
                                        .Anisotropy = 4},
                                       std::move(prepared.Ripples));
    Mesh& sheet = site.Assets.Keep("Water", std::move(prepared.Sheet));
    site.Root.AddChild("Water").Add<MeshRenderer>(sheet, site.Assets.Keep("Water", surface)).Shadows =
        ShadowCasting::Off;
}

}  // namespace Ordovan::Presentation
