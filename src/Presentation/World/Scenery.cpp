#include "Presentation/World/Scenery.h"

#include "Base/PerlinNoise.h"
#include "Content/ModelLibrary.h"
#include "Engine/Geometry.h"
#include "Match/Map/MapFeatureLayout.h"
#include "Presentation/World/Chance.h"
#include "Presentation/World/Ground/GroundNoise.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Content::Model;
using Match::MapFeatureLayout::TryParseLandmark;
using Match::MapFeatureLayout::TryParseRelief;

namespace {

/// Of all layers together, on any map.
constexpr int DecorCount = 4700;
constexpr int DecorAtOnce = 500;
/// Every second piece is drawn always, half of the others only from medium quality on.
constexpr RenderQuality Turns[] = {RenderQuality::Low, RenderQuality::Medium, RenderQuality::Low, RenderQuality::High};
/// Around a base site, where buildings will stand.
constexpr float BaseZone = 80;
/// Over four units; nothing takes root on more.
constexpr float SteepestStep = 2.6f;
/// How far the wilderness goes on beyond the map.
constexpr float WildMargin = 100;

const Model& Find(std::string_view name) {
    return *Content::FindModel(name);
}

bool IsRock(const Match::ObstacleGeometry& obstacle) {
    if (obstacle.Height <= 0 || TryParseLandmark(obstacle.Name)) {
        return false;
    }
    if (const auto relief = TryParseRelief(obstacle.Name)) {
        // The others are part of the ground.
        return relief->Kind == Match::MapReliefKind::Rocks || relief->Kind == Match::MapReliefKind::Ridge ||
               relief->Kind == Match::MapReliefKind::Spire;
    }
    return obstacle.Kind == Match::ObstacleKind::Rock || obstacle.Kind == Match::ObstacleKind::Custom;
}

/// A stone, or something larger, that is so wide.
const Model& SomeRock(const BiomeLook& look, float width, Chance& chance) {
    constexpr float LargestStone = 2.5f;
    return Find(chance.OneOf(width > LargestStone ? look.Outcrops : look.Rocks));
}

/// One large rock with smaller ones leaning on it, so that together they fill the box and no two heaps are alike.
void HeapRocks(const Vector2& center, const Vector2& size, float height, const BiomeLook& look, Chance& chance,
               MapDecor& decor) {
    // Places and sizes are shares of the box.
    const auto put = [&](const auto& models, const Vector2& place, float width, float tall) {
        const Model& rock = Find(chance.OneOf(models));
        const int quarter = chance.Below(4);
        const float yaw = static_cast<float>(quarter) * 90 + chance.Between(-12, 12);
        const Vector2 span = (quarter % 2 ? Vector2(size.y, size.x) : size) * width;
        const Vector2 at = center + place * size;
        decor.Add(rock, {at.x, -0.3f, at.y}, yaw, {span.x, tall * height + 0.3f, span.y});
    };
    const float shift = chance.Between(-0.08f, 0.08f);
    const float core = chance.Between(0.72f, 0.85f);
    put(look.Outcrops, {shift, -shift}, core, 1);
    for (int corner = 0; corner < 4; ++corner) {
        const Vector2 way(corner % 2 ? 1 : -1, corner < 2 ? 1 : -1);
        const float width = chance.Between(0.38f, 0.55f);
        const float out = (0.5f - width / 2) * chance.Between(0.85f, 1.05f);
        const float tall = chance.Between(0.3f, 0.7f);
        put(look.Outcrops, way * out, width, tall);
    }
    for (int crumb = 0; crumb < 5; ++crumb) {
        const float angle = chance.Between(0, FullTurn);
        const float out = chance.Between(0.5f, 0.62f);
        const float width = chance.Between(0.07f, 0.16f);
        put(look.Rocks, Vector2(std::cos(angle), std::sin(angle)) * out, width, width * 0.9f);
    }
}

const DecorLayer& Choose(const std::vector<DecorLayer>& layers, Chance& chance) {
    float total = 0;
    for (const DecorLayer& layer : layers) {
        total += layer.Weight;
    }
    float draw = chance.Between(0, total);
    for (const DecorLayer& layer : layers) {
        draw -= layer.Weight;
        if (draw <= 0) {
            return layer;
        }
    }
    return layers.back();
}

bool IsSteep(const MapTerrain& terrain, const Vector2& at) {
    const float ahead = terrain.HeightAt(at.x + 2, at.y) - terrain.HeightAt(at.x - 2, at.y);
    const float aside = terrain.HeightAt(at.x, at.y + 2) - terrain.HeightAt(at.x, at.y - 2);
    return std::hypot(ahead, aside) > SteepestStep;
}

/// One plant of the layer.
void Grow(const DecorLayer& layer, const Vector3& at, Chance& chance, MapDecor& decor) {
    const Model& model = Find(chance.OneOf(layer.Models));
    const float yaw = chance.Between(0, 360);
    decor.Add(model, at, yaw, Vector3(chance.Between(layer.MinScale, layer.MaxScale)),
              {.From = layer.From, .Shadows = layer.Shadows, .IsPlant = layer.IsPlant});
}

/// Scree and fallen blocks at its foot, and what grows on its tables.
void FurnishRidge(const Ridge& ridge, MapSite& site, Chance& chance, MapDecor& decor) {
    constexpr float Apart = 6;
    for (float along = ridge.Low.y; along < ridge.High.y; along += Apart) {
        for (const float side : {-1.0f, 1.0f}) {
            const float edge = side < 0 ? ridge.Low.x : ridge.High.x;
            const Vector2 foot(edge, along + chance.Between(0, Apart));
            site.Painter.Disc(GroundLayer::Rock, foot, chance.Between(2.5f, 7), 0.75f, 0.8f);
            if (chance.Happens(0.55f)) {
                const float width = chance.Between(1.5f, 6);
                const float x = edge - side * (width / 2 + chance.Between(-1, 1.5f));
                const float tall = width * chance.Between(0.5f, 0.9f);
                const float yaw = chance.Between(0, 360);
                decor.Add(SomeRock(site.Look, width, chance), {x, -0.3f, foot.y}, yaw, {width, tall, width});
            }
        }
    }
    const Vector2 size = ridge.High - ridge.Low;
    for (int tries = static_cast<int>(size.x * size.y / 70); tries > 0; --tries) {
        const DecorLayer& layer = Choose(site.Look.Decor, chance);
        const float x = chance.Between(0.1f, 0.9f);
        const Vector2 at = ridge.Low + Vector2(x, chance.Between(0.02f, 0.98f)) * size;
        if (!IsSteep(site.Terrain, at)) {
            Grow(layer, {at.x, site.Terrain.HeightAt(at.x, at.y) - 0.15f, at.y}, chance, decor);
        }
    }
}

/// Where this layer would grow next.
Vector2 PlaceFor(const DecorLayer& layer, const MapSite& site, Chance& chance) {
    const MapTerrain& terrain = site.Terrain;
    const Vector2 size(terrain.Width(), terrain.Height());
    const auto anywhere = [&](float beyond) {
        const float x = chance.Between(-beyond, size.x + beyond);
        return Vector2(x, chance.Between(-beyond, size.y + beyond));
    };
    const auto& obstacles = site.Blueprint().Obstacles();
    if (layer.Grows != DecorLayer::Place::Wood || obstacles.empty() || chance.Between(0, 1) < 0.3f) {
        return anywhere(WildMargin);
    }
    // Beside something that units drive around anyway.
    const Match::ObstacleGeometry& beside = chance.OneOf(obstacles);
    const float angle = chance.Between(0, FullTurn);
    const float off = chance.Between(0, 1);
    return PlaceBeside(beside, angle, 1.2f + 9 * off * off);
}

/// Whether this layer would grow here.
bool Suits(const DecorLayer& layer, const MapTerrain& terrain, const Vector2& at) {
    const bool outside = at.x < 0 || at.y < 0 || at.x > terrain.Width() || at.y > terrain.Height();
    switch (layer.Grows) {
        case DecorLayer::Place::Wood:
            return outside || terrain.ObstacleDistance(at.x, at.y) < 12;
        case DecorLayer::Place::Bank:
            return terrain.ShoreDistance(at.x, at.y) > -7;
        case DecorLayer::Place::Meadow:
            return true;
    }
    return false;
}

/// A few stones along the foot of a hill tell from afar where it begins.
void StrewFoot(const Vector2& center, const Vector2& size, MapSite& site, Chance& chance, MapDecor& decor) {
    for (int stone = 0; stone < 7; ++stone) {
        const float angle = chance.Between(0, FullTurn);
        const Vector2 at = center + Vector2(std::cos(angle), std::sin(angle)) * size * chance.Between(0.36f, 0.48f);
        const float width = chance.Between(1.5f, 5);
        const Model& rock = SomeRock(site.Look, width, chance);
        const float tall = width * chance.Between(0.5f, 0.9f);
        const float yaw = chance.Between(0, 360);
        decor.Add(rock, {at.x, site.Terrain.HeightAt(at.x, at.y) - 0.5f, at.y}, yaw, {width, tall, width});
    }
}

/// A hill is not for driving over: it may be as wild as it likes.
void PlantHill(const Match::ObstacleGeometry& hill, MapSite& site, Chance& chance, MapDecor& decor) {
    const Vector2 center(hill.CenterX, hill.CenterZ);
    const Vector2 size(hill.SizeX, hill.SizeZ);
    site.Painter.Disc(GroundLayer::Rock, center, 0.6f * std::max(size.x, size.y), 0.45f, 0.5f);
    StrewFoot(center, size, site, chance, decor);
    const auto count = static_cast<int>(hill.SizeX * hill.SizeZ / 55);
    for (int i = 0; i < count; ++i) {
        const DecorLayer& layer = Choose(site.Look.Decor, chance);
        const float angle = chance.Between(0, FullTurn);
        const float out = std::sqrt(chance.Between(0, 1)) * 0.46f;
        const Vector2 at(hill.CenterX + std::cos(angle) * out * hill.SizeX,
                         hill.CenterZ + std::sin(angle) * out * hill.SizeZ);
        Grow(layer, {at.x, site.Terrain.HeightAt(at.x, at.y) - 0.15f, at.y}, chance, decor);
    }
}

}  // namespace

void BuildRocks(MapSite& site, MapDecor& decor) {
    const std::vector<Ridge>& ridges = site.Terrain.Ridges();
    for (const Ridge& ridge : ridges) {
        Chance chance(GroundNoise::Mix(static_cast<int>(ridge.Low.x), static_cast<int>(ridge.Low.y), 5));
        FurnishRidge(ridge, site, chance, decor);
    }
    std::uint32_t index = 0;
    for (const Match::ObstacleGeometry& obstacle : site.Blueprint().Obstacles()) {
        ++index;
        Chance chance(GroundNoise::Mix(static_cast<int>(index), 5, site.Terrain.Seed()));
        if (!IsRock(obstacle)) {
            if (TryParseRelief(obstacle.Name)) {
                PlantHill(obstacle, site, chance, decor);
            }
            continue;
        }
        const Vector2 center(obstacle.CenterX, obstacle.CenterZ);
        const Vector2 size(obstacle.SizeX, obstacle.SizeZ);
        if (std::ranges::any_of(ridges, [&](const Ridge& ridge) { return ridge.Inside(center) > 0; })) {
            continue;
        }
        HeapRocks(center, size, static_cast<float>(obstacle.Height), site.Look, chance, decor);
        site.Painter.Disc(GroundLayer::Rock, center, 0.68f * std::max(size.x, size.y), 0.8f, 0.45f);
    }
}

Gradual PaintScree(MapSite& site) {
    const Vector2 size(site.Terrain.Width(), site.Terrain.Height());
    co_await site.Painter.Everywhere(GroundLayer::Rock, [&](const Vector2& at) {
        const Vector2 outside = glm::max(glm::max(-at, at - size), Vector2(0));
        const float away = std::max(outside.x, outside.y);
        if (away < 12) {
            return 0.0f;
        }
        const float fray = GroundNoise::Value(at.x / 9, at.y / 9, site.Terrain.Seed()) * 22;
        // In fields with gaps between them, and not for ever.
        const float field = GroundNoise::Value(at.x / 19, at.y / 19, site.Terrain.Seed() + 1);
        return (0.3f + 0.5f * field) * GroundNoise::Smooth(14, 44, away + fray - 8) *
               GroundNoise::Smooth(MapTerrain::Margin - 8, 84, away);
    });
}

void DigCraters(MapSite& site, const ClearGround& ground, int count) {
    Chance chance(site.Terrain.Seed() ^ 0xC2A7u);
    for (int tries = 0; count > 0 && tries < 1500; ++tries) {
        const float x = chance.Between(30, site.Terrain.Width() - 30);
        const Vector2 at(x, chance.Between(30, site.Terrain.Height() - 30));
        if (!site.IsFarFromBases(at, BaseZone + 20)) {
            continue;
        }
        // Shells come in salvoes.
        const int salvo = 1 + chance.Below(5);
        for (int shell = 0; shell < salvo; ++shell) {
            const Vector2 hit = at + Vector2(chance.Between(-15, 15), chance.Between(-15, 15));
            const float radius = chance.Between(2.2f, shell == 0 ? 9 : 5);
            if (ground.IsClear(hit, radius + 2)) {
                site.DigCrater(hit, radius);
                --count;
            }
        }
    }
}

Gradual PlantDecor(MapSite& site, MapDecor& decor, const ClearGround& ground) {
    const MapTerrain& terrain = site.Terrain;
    Chance chance(terrain.Seed() ^ 0x5EEDu);
    int placed = 0;
    for (int tries = 0; placed < DecorCount && tries < DecorCount * 30; ++tries) {
        const DecorLayer& layer = Choose(site.Look.Decor, chance);
        const Vector2 at = PlaceFor(layer, site, chance);
        const float size = chance.Between(layer.MinScale, layer.MaxScale);
        const Model& model = Find(chance.OneOf(layer.Models));
        const float yaw = chance.Between(0, 360);
        const auto kind = static_cast<float>(&layer - site.Look.Decor.data());
        const float patch = PerlinNoise(at.x / 55 + kind * 37, at.y / 55 + kind * 11);
        if (chance.Between(0, 1) > 1 + layer.Cluster * (GroundNoise::Smooth(0.4f, 0.66f, patch) - 1)) {
            continue;
        }
        const bool outside = at.x < 0 || at.y < 0 || at.x > terrain.Width() || at.y > terrain.Height();
        const bool dry = terrain.ShoreDistance(at.x, at.y) < -1.5f;
        if (!dry || IsSteep(terrain, at) || !Suits(layer, terrain, at) || (!outside && !ground.IsClear(at, 1.2f))) {
            continue;
        }
        const RenderQuality from = std::max(Turns[placed % 4], layer.From);
        decor.Add(model, {at.x, terrain.HeightAt(at.x, at.y) - 0.05f, at.y}, yaw, Vector3(size),
                  {.From = from, .Shadows = layer.Shadows, .IsPlant = layer.IsPlant});
        if (++placed % DecorAtOnce == 0) {
            co_yield static_cast<float>(placed) / DecorCount;
        }
    }
}

}  // namespace Ordovan::Presentation
