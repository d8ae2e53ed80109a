#include "Presentation/World/Blight.h"

#include "Content/Grain.h"
#include "Content/Landscape/Heap.h"
#include "Content/ModelLibrary.h"
#include "Engine/Geometry.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Presentation/World/Chance.h"
#include "Presentation/World/Ground/GroundNoise.h"
#include "Presentation/World/Ground/MapRoadNetwork.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr int Pools = 46;
constexpr int Wrecks = 60;
constexpr float BetweenPylons = 58;
/// Along a road.
constexpr float BetweenCars = 46;
/// From the middle of a base: players build there.
constexpr float BuildZone = 80;

/// How near the edge between two plates is, in shares of a plate's size; plates lie around points strewn by chance.
float EdgeOfPlate(const Vector2& at, std::uint32_t seed) {
    const Vector2 cell = glm::floor(at);
    float first = 9;
    float second = 9;
    for (int neighbour = 0; neighbour < 9; ++neighbour) {
        const Vector2 there = cell + Vector2(neighbour % 3 - 1, neighbour / 3 - 1);
        const std::uint32_t mix = GroundNoise::Mix(static_cast<int>(there.x), static_cast<int>(there.y), seed);
        const Vector2 off = there + 0.1f + Vector2(mix & 1023, (mix >> 10) & 1023) * (0.8f / 1023) - at;
        const float away = glm::dot(off, off);
        second = std::min(second, std::max(first, away));
        first = std::min(first, away);
    }
    return std::sqrt(second) - std::sqrt(first);
}

/// Cables that hang from one pylon to the next.
void HangCables(Content::Heap& cables, const Vector2& from, const Vector2& to) {
    constexpr int Pieces = 8;
    constexpr Color Copper = Color::Hex(0x2B2725);
    const Vector2 way = glm::normalize(to - from);
    const Vector2 aside(-way.y, way.x);
    for (const float side : {-5.6f, 5.6f}) {
        const auto at = [&](int piece) {
            const float along = static_cast<float>(piece) / Pieces;
            const Vector2 place = glm::mix(from, to, along) + aside * side;
            return Vector3(place.x, 12.4f - 4 * 5.5f * along * (1 - along), place.y);
        };
        for (int piece = 0; piece < Pieces; ++piece) {
            cables.Bar(at(piece), at(piece + 1), 0.14f, Copper);
        }
    }
}

class Strewer {
public:
    Strewer(MapSite& site, MapDecor& decor, ClearGround& ground)
        : site_(site), decor_(decor), ground_(ground), chance_(site.Terrain.Seed() ^ 0xB119u) {}

    void RaisePowerLine();
    void LeaveCars(const std::vector<Vector2>& road);
    void LeaveWrecks();
    void FillPools();

private:
    Vector2 Anywhere() {
        const float x = chance_.Between(0, site_.Terrain.Width());
        return {x, chance_.Between(0, site_.Terrain.Height())};
    }
    void Put(const Content::Model& model, const Vector2& at, float yaw, const DecorHabit& habit = {}) {
        decor_.Add(model, {at.x, 0, at.y}, yaw, Vector3(1), habit);
    }

    MapSite& site_;
    MapDecor& decor_;
    ClearGround& ground_;
    Chance chance_;
};

void Strewer::RaisePowerLine() {
    const Vector2 size(site_.Terrain.Width(), site_.Terrain.Height());
    // Across the map, past its middle.
    const bool isAlongX = chance_.Happens(0.5f);
    const float start = chance_.Between(0.25f, 0.42f);
    const Vector2 from = isAlongX ? Vector2(4, start * size.y) : Vector2(start * size.x, 4);
    const Vector2 to = isAlongX ? Vector2(size.x - 4, (1 - start) * size.y) : Vector2((1 - start) * size.x, size.y - 4);
    const Vector2 way = glm::normalize(to - from);
    const float yaw = glm::degrees(std::atan2(-way.y, way.x));
    Content::Heap cables(0);
    std::optional<Vector2> last;
    for (float along = 0; along < glm::distance(from, to); along += BetweenPylons) {
        const Vector2 at = from + way * along;
        if (!ground_.IsClear(at, 4) || !site_.IsFarFromBases(at, BuildZone)) {
            last.reset();
            continue;
        }
        const bool isBroken = chance_.Happens(0.3f);
        Put(*Content::FindModel(isBroken ? "BrokenPylon" : "Pylon"), at, yaw + chance_.Between(-4, 4));
        site_.Painter.Disc(GroundLayer::Dirt, at, 6, 0.6f, 0.7f);
        ground_.TakeDisc(at, 4);
        if (last && !isBroken) {
            HangCables(cables, *last, at);
        }
        last = isBroken ? std::nullopt : std::optional(at);
    }
    MeshData line = cables.Take();
    if (!line.Indices.empty()) {
        Content::Polish(line);
        site_.Root.AddChild("Power line")
            .Add<MeshRenderer>(site_.Assets.Keep("Power line", std::move(line)), Content::ModelMaterial());
    }
}

void Strewer::LeaveCars(const std::vector<Vector2>& road) {
    Walk(road, BetweenCars * chance_.Between(0.3f, 1), [&](const Vector2& middle, const Vector2& way) {
        const float side = (chance_.Happens(0.5f) ? 1.0f : -1.0f) * chance_.Between(7.5f, 10);
        const Vector2 at = middle + Vector2(-way.y, way.x) * side;
        if (ground_.IsClear(at, 3) && site_.IsFarFromBases(at, BuildZone)) {
            Put(chance_.Some("CrushedCar", 2), at, glm::degrees(std::atan2(-way.y, way.x)) + chance_.Between(-35, 35));
            site_.Painter.Disc(GroundLayer::Scorch, at, chance_.Between(4, 7), 0.55f, 0.9f);
            ground_.TakeDisc(at, 3);
        }
        return BetweenCars * chance_.Between(0.4f, 1.6f);
    });
}

void Strewer::LeaveWrecks() {
    // Whole ones only where no unit comes.
    const auto& obstacles = site_.Blueprint().Obstacles();
    int left = obstacles.empty() ? 0 : Wrecks;
    for (int tries = 0; left > 0 && tries < 40 * Wrecks; ++tries) {
        const Match::ObstacleGeometry& beside = chance_.OneOf(obstacles);
        const float angle = chance_.Between(0, FullTurn);
        const Vector2 at = PlaceBeside(beside, angle, chance_.Between(1, 5));
        const bool isInside = at.x > 0 && at.y > 0 && at.x < site_.Terrain.Width() && at.y < site_.Terrain.Height();
        if (isInside && !site_.Terrain.IsOpen(at.x, at.y) && std::abs(site_.Terrain.HeightAt(at.x, at.y)) < 0.3f) {
            Put(chance_.Some("CarWreck", 3), at, chance_.Between(0, 360));
            site_.Painter.Disc(GroundLayer::Scorch, at, 5, 0.5f, 0.9f);
            --left;
        }
    }
}

void Strewer::FillPools() {
    int left = Pools;
    for (int tries = 0; left > 0 && tries < 40 * Pools; ++tries) {
        // Several stand together.
        const Vector2 middle = Anywhere();
        const int count = 2 + chance_.Below(4);
        for (int pool = 0; pool < count; ++pool) {
            const Vector2 at = middle + Vector2(chance_.Between(-15, 15), chance_.Between(-15, 15));
            const float size = chance_.Between(0.45f, 1.35f);
            if (!ground_.IsClear(at, 6 * size) || !site_.IsFarFromBases(at, BuildZone)) {
                continue;
            }
            decor_.Add(chance_.Some("SulphurPool", 2), {at.x, 0, at.y}, chance_.Between(0, 360),
                       {size, 1, size * chance_.Between(0.7f, 1)}, {.Shadows = false});
            site_.Painter.Disc(GroundLayer::Scorch, at, 8 * size, 0.5f, 0.9f);
            ground_.TakeDisc(at, 5 * size);
            --left;
        }
    }
}

}  // namespace

Gradual PaintCracks(MapSite& site) {
    using namespace GroundNoise;
    const std::uint32_t seed = site.Terrain.Seed();
    // Reckoned on a coarse lattice: it decides for most places that there is nothing to paint.
    const ScalarField& heights = site.Terrain.Heights();
    ScalarField fields(heights.Origin(), heights.Step(), heights.Width(), heights.Height());
    fields.Fill([&](float x, float z) {
        const Vector2 size(site.Terrain.Width(), site.Terrain.Height());
        const Vector2 outside = glm::max(-Vector2(x, z), Vector2(x, z) - size);
        return Smooth(24, 0, std::max(outside.x, outside.y)) *
               Smooth(0.47f, 0.64f,
                      0.65f * Value(x / 61, z / 61, seed + 71) + 0.35f * Value(x / 19, z / 19, seed + 73));
    });
    co_await site.Painter.Everywhere(GroundLayer::Scorch, [&](const Vector2& at) {
        const float depth = fields.At(at.x, at.y);
        if (depth < 0.02f) {
            return 0.0f;
        }
        const Vector2 bent =
            at + 2.6f * Vector2(Value(at.x / 3.1f, at.y / 3.1f, seed + 1), Value(at.x / 3.1f, at.y / 3.1f, seed + 2));
        const float wide = 0.6f * Smooth(0.1f * depth, 0.04f, EdgeOfPlate(bent / 13.0f, seed));
        const float fine = 0.4f * Smooth(0.12f * depth, 0.05f, EdgeOfPlate(bent / 5.0f, seed + 1));
        // Wheels have filled them with dirt.
        return depth * std::max(wide, fine) * (1 - site.Painter.WeightAt(GroundLayer::Dirt, at));
    });
}

void StrewBlight(MapSite& site, MapDecor& decor, ClearGround& ground, const std::vector<std::vector<Vector2>>& roads) {
    Strewer strewer(site, decor, ground);
    strewer.RaisePowerLine();
    for (const auto& road : roads) {
        strewer.LeaveCars(road);
    }
    strewer.LeaveWrecks();
    strewer.FillPools();
}

}  // namespace Ordovan::Presentation
