#include "Presentation/World/OpenLand.h"

#include "Content/ModelLibrary.h"
#include "Engine/Geometry.h"
#include "Presentation/World/Chance.h"
#include "Presentation/World/Ground/GroundNoise.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// One sight in each square of this size, as far as there is room.
constexpr float BetweenSights = 52;
/// From the middle of a base: nothing lies there that has to do with people.
constexpr float BuildZone = 96;
constexpr int Streams = 4;
constexpr float StreamStep = 2.5f;

class Furnisher {
public:
    Furnisher(MapSite& site, MapDecor& decor, ClearGround& ground)
        : site_(site), decor_(decor), ground_(ground), chance_(site.Terrain.Seed() ^ 0x09E1u) {}

    /// False where there was no room for one.
    bool TryDryStream();
    void Furnish(const Vector2& corner);
    /// Woods and reeds along the water, where the rules have water already: no unit gets there.
    void GrowBanks();

private:
    /// Where a stream rose or seeped away.
    void LeaveDryPond(const Vector2& middle);
    void Bloom(const Vector2& middle);
    void LaySlabs(const Vector2& middle);
    void LeaveWrecks(const Vector2& middle);
    void Plough(const Vector2& middle);
    /// Corn that nobody has reaped.
    void Sow(const Vector2& middle, const Vector2& half, const Vector2& way);
    /// A few trees close together, with bushes at their feet.
    void GrowCopse(const Vector2& middle);
    /// One old tree by itself.
    void GrowGiant(const Vector2& middle);

    bool IsByCrystal(const Vector2& at) const {
        constexpr float Clearance = 8;
        const auto cell = static_cast<float>(site_.Blueprint().GridSize());
        return std::ranges::any_of(site_.Blueprint().ResourceFields(), [&](const Match::ResourceFieldCell& crystal) {
            return glm::distance(at, (Vector2(crystal.CellX, crystal.CellZ) + 0.5f) * cell) < cell / 2 + Clearance;
        });
    }
    void Put(const Content::Model& model, const Vector2& at, float sunk, const Vector3& size, const DecorHabit& habit) {
        decor_.Add(model, {at.x, -sunk, at.y}, chance_.Between(0, 360), size, habit);
    }
    void Stone(const Vector2& at, const Vector3& size) {
        Put(*Content::FindModel(chance_.OneOf(site_.Look.Rocks)), at, 0.2f * size.y, size,
            {.From = size.x > 2.5f ? RenderQuality::Low : RenderQuality::Medium});
    }
    void Tuft(const Vector2& at, std::string_view model, float size) {
        Put(*Content::FindModel(model), at, 0.05f, Vector3(size),
            {.From = chance_.Happens(0.2f) ? RenderQuality::Low : RenderQuality::Medium,
             .Shadows = false,
             .IsPlant = true});
    }
    /// Something that grows as high as trees do here.
    void Tree(const DecorLayer& kind, const Vector2& at, float size) {
        Put(*Content::FindModel(chance_.OneOf(kind.Models)), at, 0.15f, Vector3(size), {.IsPlant = true});
    }
    const DecorLayer& SomeTree() {
        std::vector<const DecorLayer*> kinds;
        for (const DecorLayer& layer : site_.Look.Decor) {
            if (layer.Grows == DecorLayer::Place::Wood) {
                kinds.push_back(&layer);
            }
        }
        return *chance_.OneOf(kinds);
    }
    /// Bushes and high grass around the feet of trees.
    void Undergrow(const Vector2& middle, float radius, int count) {
        const auto bush = std::ranges::find_if(site_.Look.Decor, [](const DecorLayer& layer) {
            return layer.Grows == DecorLayer::Place::Meadow && layer.Shadows && layer.IsPlant;
        });
        for (int plant = 0; plant < count; ++plant) {
            const Vector2 at = middle + Within(radius);
            if (plant % 3 == 0) {
                Put(*Content::FindModel(bush->Models.front()), at, 0.1f, Vector3(chance_.Between(0.8f, 1.6f)),
                    {.From = plant % 2 ? RenderQuality::Medium : RenderQuality::Low, .IsPlant = true});
            } else {
                Tuft(at, site_.Look.Blossoms.front(), chance_.Between(0.8f, 1.5f));
            }
        }
    }
    Vector2 Within(float radius) {
        const float angle = chance_.Between(0, FullTurn);
        return Vector2(std::cos(angle), std::sin(angle)) * radius * std::sqrt(chance_.Between(0, 1));
    }

    MapSite& site_;
    MapDecor& decor_;
    ClearGround& ground_;
    Chance chance_;
};

bool Furnisher::TryDryStream() {
    const Vector2 size(site_.Terrain.Width(), site_.Terrain.Height());
    const ScalarField& swells = site_.Terrain.Swells();
    const float x = chance_.Between(0.1f, 0.9f) * size.x;
    Vector2 at(x, chance_.Between(0.1f, 0.9f) * size.y);
    float course = chance_.Between(0, FullTurn);
    const float first = course;
    std::vector<Vector2> bed;
    // Downhill where it can, and never in a straight line.
    for (int step = 0; step < 90 && ground_.IsClear(at, 5); ++step) {
        bed.push_back(at);
        float lowest = 1e9f;
        float best = course;
        for (const float turn : {-0.3f, 0.0f, 0.3f}) {
            const float angle = course + turn + chance_.Between(-0.12f, 0.12f);
            const Vector2 ahead = at + Vector2(std::cos(angle), std::sin(angle)) * 9.0f;
            // It never turns back on itself.
            const float astray = std::max(std::abs(angle - first) - 0.9f, 0.0f);
            const float height = swells.At(ahead.x, ahead.y) + chance_.Between(0, 0.4f) + 20 * astray;
            if (height < lowest) {
                lowest = height;
                best = angle;
            }
        }
        course = best;
        at += Vector2(std::cos(course), std::sin(course)) * StreamStep;
    }
    constexpr std::size_t Shortest = 16;
    if (bed.size() < Shortest) {
        return false;
    }
    for (std::size_t i = 0; i < bed.size(); ++i) {
        // It begins and ends as a trickle.
        const float toEnd = static_cast<float>(std::min(i, bed.size() - 1 - i)) / 8;
        const float wide = std::min(0.35f + toEnd, 1.0f) * chance_.Between(0.85f, 1.15f);
        site_.Painter.Disc(GroundLayer::Dirt, bed[i], 4.2f * wide, 0.5f, 0.9f);
        site_.Painter.Disc(GroundLayer::Rock, bed[i], 2.6f * wide, 0.75f, 0.7f);
        site_.Painter.Disc(GroundLayer::Rut, bed[i], 3 * wide, 0.9f, 0.6f);
        if (i % 3 == 0) {
            const Vector2 way = i > 0 ? glm::normalize(bed[i] - bed[i - 1]) : Vector2(1, 0);
            const Vector2 bank = Vector2(-way.y, way.x) * (chance_.Happens(0.5f) ? 1.0f : -1.0f);
            const float large = chance_.Between(0.6f, 2.1f);
            Stone(bed[i] + bank * chance_.Between(2.5f, 4.5f) * wide, {large, 0.6f * large, large});
            for (int blade = 0; blade < 3 && !site_.Look.Blossoms.empty(); ++blade) {
                Tuft(bed[i] - bank * chance_.Between(4, 6.5f) * wide, site_.Look.Blossoms.front(),
                     chance_.Between(1, 1.9f));
            }
        }
        ground_.TakeDisc(bed[i], 3.5f);
    }
    LeaveDryPond(bed.front());
    LeaveDryPond(bed.back());
    return true;
}

void Furnisher::LeaveDryPond(const Vector2& middle) {
    for (int hollow = 0; hollow < 4; ++hollow) {
        const Vector2 at = middle + Within(5);
        const float wide = chance_.Between(4, 6.5f);
        site_.Painter.Disc(GroundLayer::Dirt, at, 1.3f * wide, 0.5f, 0.9f);
        site_.Painter.Disc(GroundLayer::Rock, at, 0.7f * wide, 0.7f, 0.8f);
        const float large = chance_.Between(0.8f, 2.8f);
        Stone(at + Within(wide), {large, 0.6f * large, large});
    }
    Undergrow(middle, 9, 8);
    ground_.TakeDisc(middle, 9);
}

void Furnisher::Bloom(const Vector2& middle) {
    // Several patches that run into each other, each of one kind.
    for (int patch = 0; patch < 4; ++patch) {
        const Vector2 center = middle + Within(13);
        const auto& kind = chance_.OneOf(site_.Look.Blossoms);
        const float reach = chance_.Between(5, 10);
        for (int tuft = 0; tuft < 22; ++tuft) {
            const Vector2 at = center + Within(reach);
            if (ground_.IsClear(at, 1)) {
                Tuft(at, kind, chance_.Between(1, 1.8f));
            }
        }
    }
}

void Furnisher::LaySlabs(const Vector2& middle) {
    const float angle = chance_.Between(0, FullTurn);
    const Vector2 way(std::cos(angle), std::sin(angle));
    const Vector2 aside(-way.y, way.x);
    const int count = 5 + chance_.Below(5);
    for (int slab = 0; slab < count; ++slab) {
        // Along a seam that has come to the surface; the largest lie in its middle.
        const float along = chance_.Between(-1, 1);
        const Vector2 at = middle + way * along * 11.0f + aside * (5 * along * along + chance_.Between(-3, 3));
        const float large = (1.15f - 0.7f * std::abs(along)) * chance_.Between(2.6f, 6);
        const Vector3 size(large * chance_.Between(1, 1.5f), chance_.Between(0.5f, 1.1f), large);
        Put(*Content::FindModel(chance_.OneOf(site_.Look.Slabs)), at, 0.1f, size, {});
        site_.Painter.Disc(GroundLayer::Rock, at, large + 1.5f, 0.75f, 0.7f);
    }
    site_.Painter.Disc(GroundLayer::Dirt, middle, 12, 0.4f, 1);
    ground_.TakeDisc(middle, 9);
}

void Furnisher::LeaveWrecks(const Vector2& middle) {
    const int count = 1 + chance_.Below(2);
    for (int wreck = 0; wreck < count; ++wreck) {
        const Vector2 at = middle + Within(13);
        if (!ground_.IsClear(at, 3)) {
            continue;
        }
        // Sunk into the mud up to its deck.
        Put(chance_.Some("TankWreck", 4), at, 0.95f, Vector3(1),
            {.From = wreck == 0 ? RenderQuality::Low : RenderQuality::Medium});
        site_.Painter.Disc(GroundLayer::Dirt, at, 6.5f, 0.8f, 0.7f);
        site_.Painter.Disc(GroundLayer::Scorch, at, 5, 0.6f, 0.9f);
        ground_.TakeDisc(at, 3);
    }
    for (int shell = 0; shell < 5; ++shell) {
        const Vector2 hit = middle + Within(19);
        const float radius = chance_.Between(1.8f, 4.5f);
        site_.DigCrater(hit, radius);
        Put(chance_.Some("Litter", 4), hit + Within(3), 0, Vector3(chance_.Between(0.9f, 1.4f)),
            {.From = RenderQuality::Medium});
    }
}

void Furnisher::Sow(const Vector2& middle, const Vector2& half, const Vector2& way) {
    constexpr float Apart = 1.7f;
    const Vector2 aside(-way.y, way.x);
    for (float row = 1 - half.y; row < half.y; row += Apart) {
        for (float along = 1 - half.x; along < half.x; along += Apart) {
            const Vector2 at = middle + way * (along + chance_.Between(-0.4f, 0.4f)) + aside * row;
            if (!ground_.IsClear(at, 1)) {
                continue;
            }
            Put(*Content::FindModel("Grass_straw"), at, 0.05f, Vector3(chance_.Between(1, 1.5f)),
                {.From = chance_.Happens(0.4f) ? RenderQuality::Low : RenderQuality::Medium,
                 .Shadows = false,
                 .IsPlant = true});
        }
    }
}

void Furnisher::Plough(const Vector2& middle) {
    const float angle = chance_.Between(0, 3.1416f);
    const Vector2 way(std::cos(angle), std::sin(angle));
    const Vector2 aside(-way.y, way.x);
    const Vector2 half(chance_.Between(14, 20), chance_.Between(9, 13));
    site_.Painter.Furrows(middle, half, way, 0.85f);
    if (chance_.Happens(0.6f)) {
        Sow(middle, half, way);
    }
    // What is left of the wall around it, and what grows along that.
    for (const float side : {-1.0f, 1.0f}) {
        for (float along = -half.x; along < half.x; along += 8) {
            const Vector2 at = middle + way * (along + 4) + aside * side * (half.y + 2.5f);
            if (chance_.Happens(0.55f) && ground_.IsClear(at, 2)) {
                decor_.Add(chance_.Some("WallFoot", 3), {at.x, -0.1f, at.y}, glm::degrees(std::atan2(-way.y, way.x)),
                           Vector3(1));
            }
            for (int tuft = 0; tuft < 4; ++tuft) {
                Tuft(at + Within(3.5f), site_.Look.Blossoms.front(), chance_.Between(1, 2));
            }
        }
    }
    for (float along = -half.x; along <= half.x; along += 5) {
        ground_.TakeDisc(middle + way * along, half.y);
    }
}

void Furnisher::GrowCopse(const Vector2& middle) {
    constexpr float Apart = 2.6f;
    const DecorLayer& kind = SomeTree();
    const DecorLayer& guest = SomeTree();
    const Vector2 stretch(chance_.Between(0.6f, 1), 1);
    const float reach = chance_.Between(7, 11);
    std::vector<Vector2> trees;
    for (int tries = 0; tries < 24; ++tries) {
        const Vector2 off = Within(reach) * stretch;
        const Vector2 at = middle + off;
        const bool isApart =
            std::ranges::all_of(trees, [&](const Vector2& other) { return glm::distance(other, at) > Apart; });
        if (isApart && ground_.IsClear(at, 1.5f)) {
            // The oldest stand in the middle.
            const float old = 1.2f - 0.5f * glm::length(off) / reach;
            Tree(chance_.Happens(0.2f) ? guest : kind, at, old * chance_.Between(0.85f, 1.1f) * kind.MaxScale);
            trees.push_back(at);
        }
    }
    site_.Painter.Disc(GroundLayer::Dirt, middle, 1.15f * reach, 0.5f, 0.9f);
    Undergrow(middle, reach + 3, 16);
    ground_.TakeDisc(middle, reach);
}

void Furnisher::GrowGiant(const Vector2& middle) {
    const DecorLayer& kind = SomeTree();
    Tree(kind, middle, chance_.Between(1.4f, 1.6f) * kind.MaxScale);
    site_.Painter.Disc(GroundLayer::Dirt, middle, 6, 0.6f, 0.9f);
    for (int stone = 0; stone < 3; ++stone) {
        const float large = chance_.Between(0.8f, 2);
        Stone(middle + Within(5), {large, 0.7f * large, large});
    }
    Undergrow(middle, 6, 10);
    ground_.TakeDisc(middle, 7);
}

void Furnisher::Furnish(const Vector2& corner) {
    const OpenSight kind = chance_.OneOf(site_.Look.Sights);
    // People have left these, or would have cut them down.
    const bool isFarFromBases = kind != OpenSight::Blossoms && kind != OpenSight::Slabs;
    const float room = kind == OpenSight::Field ? 17.0f : 9.0f;
    for (int tries = 0; tries < 8; ++tries) {
        const float x = chance_.Between(0, BetweenSights);
        const Vector2 at = corner + Vector2(x, chance_.Between(0, BetweenSights));
        if (!ground_.IsClear(at, room) || !ground_.IsClear(at, room / 2) ||
            (isFarFromBases && !site_.IsFarFromBases(at, BuildZone))) {
            continue;
        }
        switch (kind) {
            case OpenSight::Blossoms:
                return Bloom(at);
            case OpenSight::Slabs:
                return LaySlabs(at);
            case OpenSight::Wrecks:
                return LeaveWrecks(at);
            case OpenSight::Field:
                return Plough(at);
            case OpenSight::Copse:
                return GrowCopse(at);
            case OpenSight::Giant:
                return GrowGiant(at);
        }
    }
}

void Furnisher::GrowBanks() {
    constexpr float Apart = 3.4f;
    constexpr float BridgeClearance = 9;
    const MapTerrain& terrain = site_.Terrain;
    for (float z = 0; z < terrain.Height(); z += Apart) {
        for (float x = 0; x < terrain.Width(); x += Apart) {
            const float across = x + chance_.Between(0, Apart);
            const Vector2 at(across, z + chance_.Between(0, Apart));
            const float shore = terrain.ShoreDistance(at.x, at.y);
            if (shore > 1.3f || !terrain.IsWaterAt(at.x, at.y) || terrain.IsOnBridge(at.x, at.y, BridgeClearance) ||
                IsByCrystal(at)) {
                continue;
            }
            // In groups, with bare banks and open water between them.
            const bool isWild = GroundNoise::Value(at.x / 17, at.y / 17, terrain.Seed() + 131) > 0.42f;
            if (!isWild) {
                if (const float large = chance_.Between(0.8f, 2.6f); chance_.Happens(0.1f)) {
                    Stone(at, {large, 0.8f * large, large});
                }
            } else if (shore > -1.6f) {
                Put(*Content::FindModel("Grass_reed"), at, 0.8f, Vector3(chance_.Between(1.2f, 2.1f)),
                    {.From = chance_.Happens(0.5f) ? RenderQuality::Low : RenderQuality::Medium,
                     .Shadows = false,
                     .IsPlant = true});
            } else if (chance_.Happens(0.55f)) {
                const DecorLayer& kind = SomeTree();
                Tree(kind, at, chance_.Between(0.75f, 1) * kind.MaxScale);
            } else {
                Undergrow(at, 1.5f, 3);
            }
        }
    }
}

}  // namespace

Gradual FurnishOpenLand(MapSite& site, MapDecor& decor, ClearGround& ground) {
    Furnisher furnisher(site, decor, ground);
    int streams = 0;
    for (int tries = 0; streams < Streams && tries < 10 * Streams; ++tries) {
        streams += furnisher.TryDryStream() ? 1 : 0;
    }
    co_yield 0;
    if (site.Terrain.HasWater()) {
        furnisher.GrowBanks();
        co_yield 0;
    }
    for (float z = 0; z < site.Terrain.Height(); z += BetweenSights) {
        for (float x = 0; x < site.Terrain.Width(); x += BetweenSights) {
            furnisher.Furnish({x, z});
        }
        co_yield 0;
    }
}

}  // namespace Ordovan::Presentation
