/*
 * Furnishes the map with what people built and left: walls around bases, trenches along roads,
 * runways, village streets and gardens, heaps and litter by ruins, and growth beside rocks.
 * PlaceFieldworks runs it in steps through one Builder, whose methods put models into MapDecor,
 * paint the soil and ask ClearGround for room. Order matters: what an earlier step takes there is
 * no longer free for a later one, and the steps share one random stream, so that one more or one
 * fewer draw changes whatever is drawn after it.
 */
#include "Presentation/World/Fieldworks.h"

#include <map>
#include <optional>

#include "Content/ModelLibrary.h"
#include "Engine/Geometry.h"
#include "Match/Map/MapFeatureLayout.h"
#include "Presentation/World/Chance.h"
#include "Presentation/World/Ground/MapRoadNetwork.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::MapFeatureLayout::TryParseLandmark;

namespace {

/// From the concrete of a base to the walls around it.
constexpr float WallDistance = 34;
constexpr float WallLength = 8;
constexpr float TrenchLength = 9;
/// Along a road.
constexpr float TrenchStep = 85;
/// Where players build nothing lies that tells of another war.
constexpr float BuildZone = 114;

class Builder {
public:
    Builder(MapSite& site, MapDecor& decor, ClearGround& ground)
        : site_(site), decor_(decor), ground_(ground), chance_(site.Terrain.Seed() ^ 0xF1E1Du) {}

    void Surround(const Match::BaseSite& base);
    void Entrench(const std::vector<Vector2>& road);
    /// People went from each house of a village to its street.
    void TreadLanes();
    void FurnishRuin(const Match::ObstacleGeometry& ruin);
    /// Beside each airfield, where there is room.
    std::vector<Lot> LayRunways();
    void Overgrow(const Match::ObstacleGeometry& rock);

private:
    std::optional<Lot> TryLayRunway(const Vector2& middle, const Vector2& way);
    /// Pieces in a row, without those that have no room.
    void LineUp(const std::string& name, int forms, const Vector2& middle, const Vector2& way, float half,
                const DecorHabit& habit = {});
    void DigTrench(const Vector2& middle, const Vector2& way, int pieces);
    /// It winds between the houses, however straight their rows are.
    RoadLine LayStreet(const std::vector<Vector2>& houses);
    /// Beds behind what is left of a wall, on one side of a house.
    void LayGarden(const Match::ObstacleGeometry& house);
    /// Old trees of one kind between two houses.
    void GrowOrchard(const Match::ObstacleGeometry& house);
    /// Whether something solid may stand here: no unit can come near, and nothing else stands here.
    bool IsSpare(const Vector2& at, float radius) const;
    bool IsObstructed(const Vector2& at, float radius) const;
    /// Beside an obstacle, up to `reach` from its edge.
    Vector2 Beside(const Match::ObstacleGeometry& obstacle, float reach);
    void Put(const Content::Model& model, const Vector2& at, float yaw, float size = 1, const DecorHabit& habit = {}) {
        decor_.Add(model, {at.x, 0, at.y}, yaw, Vector3(size), habit);
    }
    // The y of a way is the z of the world: (1, 0) gives 0 degrees and (0, 1) gives -90.
    static float YawAlong(const Vector2& way) { return glm::degrees(std::atan2(-way.y, way.x)); }

    MapSite& site_;
    MapDecor& decor_;
    ClearGround& ground_;
    Chance chance_;
    /// Where a trench was dug or could have been.
    int sites_ = 0;
};

bool Builder::IsSpare(const Vector2& at, float radius) const {
    const MapTerrain& terrain = site_.Terrain;
    // The middle and eight points around it, one radius away on each axis. A point off the map is
    // turned down before the terrain is asked about it.
    for (int corner = 0; corner < 9; ++corner) {
        const Vector2 point = at + Vector2(corner % 3 - 1, corner / 3 - 1) * radius;
        const bool isOnMap = point.x > 0 && point.y > 0 && point.x < terrain.Width() && point.y < terrain.Height();
        if (!isOnMap || terrain.IsOpen(point.x, point.y) || terrain.ShoreDistance(point.x, point.y) > -1.5f ||
            std::abs(terrain.HeightAt(point.x, point.y)) > 0.3f) {
            return false;
        }
    }
    return !IsObstructed(at, radius);
}

bool Builder::IsObstructed(const Vector2& at, float radius) const {
    // Both are taken as rectangles along the axes: an obstacle 10 wide and deep keeps a place of
    // radius 1 at least 6 away on one axis or the other. Things put down through decor_ are not
    // seen.
    return std::ranges::any_of(site_.Blueprint().Obstacles(), [&](const Match::ObstacleGeometry& obstacle) {
        return std::abs(at.x - obstacle.CenterX) < obstacle.SizeX / 2 + radius &&
               std::abs(at.y - obstacle.CenterZ) < obstacle.SizeZ / 2 + radius;
    });
}

Vector2 Builder::Beside(const Match::ObstacleGeometry& obstacle, float reach) {
    const float angle = chance_.Between(0, FullTurn);
    return PlaceBeside(obstacle, angle, chance_.Between(0, reach));
}

void Builder::LineUp(const std::string& name, int forms, const Vector2& middle, const Vector2& way, float half,
                     const DecorHabit& habit) {
    // Rounded, and the pieces then spread to fill the row: a half of 59 gives 118 / 8 = 14.75, so
    // 15 pieces, 7.87 apart, the first at -55.07.
    const float count = std::nearbyint(2 * half / WallLength);
    for (float piece = 0.5f; piece < count; ++piece) {
        const Vector2 at = middle + way * (half * (2 * piece / count - 1));
        if (ground_.IsClear(at, WallLength / 2)) {
            Put(chance_.Some(name, forms), at, YawAlong(way), 1, habit);
            const Vector2 reach = glm::abs(way) * (WallLength / 2) + 2.5f;
            site_.Painter.Rect(GroundLayer::Dirt, at - reach, at + reach, 0.35f, 2);
        }
    }
}

void Builder::Surround(const Match::BaseSite& base) {
    const Vector2 center(base.Position.X, base.Position.Z);
    const float half = WallDistanceOf(base);
    // The longer axis of this decides the front: a base at (100, 60) on a map of 400 by 400 has
    // (100, 140), and so its front at (0, 1). On a tie, y decides.
    const Vector2 toMiddle = Vector2(site_.Terrain.Width(), site_.Terrain.Height()) / 2.0f - center;
    // The enemy comes from there.
    const Vector2 front = std::abs(toMiddle.x) > std::abs(toMiddle.y) ? Vector2(toMiddle.x > 0 ? 1 : -1, 0)
                                                                      : Vector2(0, toMiddle.y > 0 ? 1 : -1);
    for (const Vector2& out : {Vector2(0, -1), Vector2(1, 0), Vector2(0, 1), Vector2(-1, 0)}) {
        const Vector2 way(-out.y, out.x);
        const Vector2 middle = center + out * half;
        LineUp("WallFoot", 3, middle, way, half);
        if (out == front) {
            LineUp("RazorWire", 1, middle + out * 2.5f, way, half, {.From = RenderQuality::High, .Shadows = false});
            for (const float side : {-0.5f, 0.5f}) {
                // Halfway from the middle of the wall to each corner, 5 outside it and so beyond
                // the wire.
                const Vector2 sacks = middle + way * (side * half) + out * 5.0f;
                if (ground_.IsClear(sacks, 2.5f)) {
                    Put(*Content::FindModel("Sandbags"), sacks, YawAlong(way), 1, {.From = RenderQuality::Medium});
                }
            }
        }
        const Vector2 lamp = middle - out * 3.0f;
        if (ground_.IsClear(lamp, 1)) {
            Put(*Content::FindModel("LampPost"), lamp, glm::degrees(std::atan2(out.x, out.y)), 1,
                {.From = RenderQuality::High});
        }
    }
}

void Builder::DigTrench(const Vector2& middle, const Vector2& way, int pieces) {
    const float half = TrenchLength * static_cast<float>(pieces) / 2;
    // The whole length is tested first, every half piece, so a trench is dug whole or not at all.
    // Three pieces have a half of 13.5, tested at seven points.
    for (float along = -half; along <= half; along += TrenchLength / 2) {
        if (!ground_.IsClear(middle + way * along, 4)) {
            return;
        }
    }
    for (int piece = 0; piece < pieces; ++piece) {
        const Vector2 at = middle + way * (TrenchLength * (static_cast<float>(piece) + 0.5f) - half);
        // Never straight, so that nobody could shoot along it.
        const float bend = (piece % 2 ? 17.0f : -17.0f) + chance_.Between(-4, 4);
        // The pieces of one trench share the number of their site, which Entrench raises before
        // each call.
        Put(chance_.Some("OldTrench_" + site_.Blueprint().Biome(), 2), at, YawAlong(way) + bend, 1, {.Whole = sites_});
        site_.Painter.Disc(GroundLayer::Dirt, at, 6.5f, 0.7f, 0.5f);
    }
    ground_.TakeLine(middle - way * half, middle + way * half, 3);
}

void Builder::Entrench(const std::vector<Vector2>& road) {
    Walk(road, TrenchStep / 2, [&](const Vector2& at, const Vector2& way) {
        if (site_.IsFarFromBases(at, BuildZone)) {
            // Now on one side, now on the other.
            const float side = ++sites_ % 2 ? 1.0f : -1.0f;
            DigTrench(at + side * Vector2(-way.y, way.x) * chance_.Between(11, 15), way, 3 + chance_.Below(2));
        }
        return TrenchStep;
    });
}

std::vector<Lot> Builder::LayRunways() {
    std::vector<Lot> runways;
    std::map<int, Bounds> fields;
    for (const Match::ObstacleGeometry& obstacle : site_.Blueprint().Obstacles()) {
        const auto landmark = TryParseLandmark(obstacle.Name);
        if (landmark && landmark->Archetype == Match::LandmarkArchetype::AirfieldRadar) {
            const Vector3 half(obstacle.SizeX / 2, 0, obstacle.SizeZ / 2);
            const Vector3 at(obstacle.CenterX, 0, obstacle.CenterZ);
            fields[landmark->Cluster].Grow(Bounds{at - half, at + half});
        }
    }
    for (const auto& [cluster, box] : fields) {
        const Vector2 middle(box.Center().x, box.Center().z);
        const Vector2 half = Vector2(box.Size().x, box.Size().z) / 2.0f;
        // The number of the try holds four choices: its parity the direction, then the side, then
        // a shift of 12 back or forth, and by eights a distance of 12, 19 or 26 from the box. Try
        // 13 runs along y, on the low side of x, shifted by 12 and 19 out. An airfield where all
        // 24 fail gets no runway.
        for (int tries = 0; tries < 24; ++tries) {
            const Vector2 way = tries % 2 ? Vector2(0, 1) : Vector2(1, 0);
            const Vector2 aside = Vector2(way.y, way.x) * (tries / 2 % 2 ? 1.0f : -1.0f);
            const float out = glm::dot(glm::abs(aside), half) + 12 + static_cast<float>(tries / 8) * 7;
            const Vector2 along = way * (static_cast<float>(tries / 4 % 2) * 24 - 12);
            if (const auto runway = TryLayRunway(middle + aside * out + along, way)) {
                runways.push_back(*runway);
                break;
            }
        }
    }
    return runways;
}

std::optional<Lot> Builder::TryLayRunway(const Vector2& middle, const Vector2& way) {
    constexpr float Half = 32;
    const Vector2 aside(-way.y, way.x);
    // 17 points over the length of 64, all of them before anything is put or taken, so a failed
    // try leaves no trace.
    for (float along = -Half; along <= Half; along += 4) {
        if (!ground_.IsClear(middle + way * along, 6)) {
            return {};
        }
    }
    Put(*Content::FindModel("Runway"), middle, YawAlong(way));
    const Vector2 size = glm::abs(way) * (Half + 2) + glm::abs(aside) * 8.0f;
    site_.Painter.Rect(GroundLayer::Dirt, middle - size, middle + size, 0.8f, 5);
    ground_.TakeLine(middle - way * Half, middle + way * Half, 8);
    return Lot{middle, size};
}

void Builder::TreadLanes() {
    std::map<int, std::vector<Vector2>> villages;
    for (const Match::ObstacleGeometry& obstacle : site_.Blueprint().Obstacles()) {
        const auto landmark = TryParseLandmark(obstacle.Name);
        if (landmark && landmark->Role == Match::LandmarkRole::CivilianBuilding) {
            villages[landmark->Cluster].emplace_back(obstacle.CenterX, obstacle.CenterZ);
        }
    }
    // A village enters the map with its first house, so LayStreet never gets an empty list.
    for (const auto& [cluster, houses] : villages) {
        const RoadLine street = LayStreet(houses);
        for (const Vector2& house : houses) {
            const Vector2 gate = *std::ranges::min_element(
                street, {}, [&](const Vector2& point) { return glm::distance(point, house); });
            // At right angles to the lane and as long as it, then cut to a fifth at most: in a
            // lane of 20, the middle point moves aside by up to 4.
            const Vector2 aside = 0.2f * chance_.Between(-1, 1) * Vector2(house.y - gate.y, gate.x - house.x);
            site_.Painter.Road({house, glm::mix(house, gate, 0.5f) + aside, gate}, 2.8f, 0.65f);
        }
    }
}

RoadLine Builder::LayStreet(const std::vector<Vector2>& houses) {
    // Houses of a village are in rows. Whoever walks from corner to corner passes between four of them.
    constexpr float AcrossLow = 34;
    constexpr float AcrossHigh = 46;
    RoadLine street;
    Vector2 first = houses.front();
    Vector2 last = first;
    for (std::size_t i = 0; i < houses.size(); ++i) {
        for (std::size_t k = 0; k < i; ++k) {
            const float away = glm::distance(houses[i], houses[k]);
            const Vector2 between = (houses[i] + houses[k]) / 2.0f;
            // Neighbours across a corner: houses at (0, 0) and (28, 28) are 39.6 apart and give
            // (14, 14), while two in one row, 28 apart, give nothing.
            if (away > AcrossLow && away < AcrossHigh) {
                const auto slant = [](const Vector2& at) { return at.x - at.y; };
                // Until the first find, street is empty and the house in first and last is
                // replaced whatever its slant. So the push has to come after both.
                first = street.empty() || slant(between) < slant(first) ? between : first;
                last = street.empty() || slant(between) > slant(last) ? between : last;
                street.push_back(between);
            }
        }
    }
    // Without such a pair, first and last are the same house and half is zero, so that all six
    // points below fall together.
    const Vector2 middle = (first + last) / 2.0f;
    const Vector2 half = last - middle;
    // It bends where houses stand in its way.
    const Vector2 bend = std::abs(half.x) > std::abs(half.y) ? Vector2(0.1f, 0.8f) : Vector2(0.8f, 0.1f);
    const Vector2 beyond = 1.1f * Vector2(half.y, half.x) * chance_.Between(-0.3f, 0.3f);
    // Up to here street held the places between houses; now it becomes the line itself, reaching
    // 2.3 times half from the middle at either end, apart from the shift by beyond.
    street = Bent({first - 1.3f * half + beyond, first, middle - half * bend, middle + half * bend, last,
                   last + 1.3f * half + beyond});
    site_.Painter.Road(street, 6, 0.9f, {street.front(), street.back()});
    return street;
}

void Builder::LayGarden(const Match::ObstacleGeometry& house) {
    constexpr Vector2 Half(5.5f, 3.6f);
    const Vector2 out = Vector2(chance_.Below(2) * 2 - 1, 0);
    const Vector2 way = chance_.Happens(0.5f) ? out : Vector2(0, out.x);
    const Vector2 along(-way.y, way.x);
    // Half the longer side, so that the beds clear the house on either axis: for a house of 10 by
    // 8 this is 5 + 3.6 + 1.5 = 10.1.
    const float reach = static_cast<float>(std::max(house.SizeX, house.SizeZ)) / 2 + Half.y + 1.5f;
    const Vector2 middle = Vector2(house.CenterX, house.CenterZ) + way * reach + along * chance_.Between(-3, 3);
    if (IsObstructed(middle, Half.y + 1)) {
        return;
    }
    site_.Painter.Furrows(middle, Half, along, 0.9f);
    Put(chance_.Some("WallFoot", 3), middle + way * (Half.y + 0.8f), YawAlong(along) + chance_.Between(-4, 4), 1.2f);
    Put(chance_.Some("WallFoot", 3), middle + along * (Half.x + 0.8f), YawAlong(way) + chance_.Between(-4, 4), 0.8f);
    // The litter of FurnishRuin, which comes later, keeps off the beds.
    ground_.TakeDisc(middle, Half.x);
}

void Builder::GrowOrchard(const Match::ObstacleGeometry& house) {
    std::vector<const DecorLayer*> trees;
    for (const DecorLayer& layer : site_.Look.Decor) {
        if (layer.Grows == DecorLayer::Place::Wood) {
            trees.push_back(&layer);
        }
    }
    // The look must have a layer that grows as Wood, since OneOf cannot pick from an empty list.
    const DecorLayer& kind = *chance_.OneOf(trees);
    int left = chance_.Below(5);
    for (int tries = 0; tries < 12 && left > 0; ++tries) {
        const Vector2 at = Beside(house, 7);
        if (IsSpare(at, 1.2f)) {
            const Content::Model& model = *Content::FindModel(chance_.OneOf(kind.Models));
            Put(model, at, chance_.Between(0, 360), chance_.Between(0.8f, 1.1f) * kind.MinScale, {.IsPlant = true});
            --left;
        }
    }
}

void Builder::FurnishRuin(const Match::ObstacleGeometry& ruin) {
    const float size = std::max(ruin.SizeX, ruin.SizeZ);
    // Only for names that parse; PlaceFieldworks tests this before the call.
    const bool isHome = TryParseLandmark(ruin.Name)->Role == Match::LandmarkRole::CivilianBuilding;
    site_.Painter.Disc(GroundLayer::Dirt, Vector2(ruin.CenterX, ruin.CenterZ), 0.7f * size + (isHome ? 2.0f : 9.0f),
                       0.6f, 0.7f);
    constexpr const char* Household[] = {"Woodpile", "Cart", "Woodpile", "Well"};
    if (isHome && chance_.Happens(0.6f)) {
        LayGarden(ruin);
    }
    if (isHome) {
        GrowOrchard(ruin);
    }
    const int most = 1 + chance_.Below(3);
    const int first = chance_.Below(4);
    std::vector<Vector2> heaps;
    for (int tries = 0; tries < 24 && std::ssize(heaps) < most; ++tries) {
        const Vector2 at = Beside(ruin, 9);
        // Of solid things, IsSpare sees only the obstacles of the blueprint, so the heaps have to
        // keep apart by themselves.
        const bool isApart =
            std::ranges::all_of(heaps, [&](const Vector2& heap) { return glm::distance(heap, at) > 5; });
        if (isApart && IsSpare(at, 1.6f)) {
            // Goes around the list from a random start. At most three heaps are put, so the cart
            // and the well come once at most: a start of 3 gives a well, a woodpile and a cart.
            const Content::Model& model =
                isHome ? *Content::FindModel(Household[(first + heaps.size()) % 4]) : chance_.Some("Stores", 3);
            Put(model, at, chance_.Between(0, 360), chance_.Between(1, 1.3f));
            heaps.push_back(at);
        }
    }
    for (int piece = 0; piece < 8; ++piece) {
        const Vector2 at = Beside(ruin, 16);
        if (ground_.IsClear(at, 1)) {
            Put(chance_.Some("Litter", 4), at, chance_.Between(0, 360), chance_.Between(1, 1.8f),
                {.From = piece % 2 ? RenderQuality::Medium : RenderQuality::Low});
            site_.Painter.Disc(GroundLayer::Dirt, at, 3, 0.5f, 0.8f);
        }
    }
}

/// Units keep off a wider place than a rock fills. Something should grow there.
void Builder::Overgrow(const Match::ObstacleGeometry& rock) {
    // Each failed try counts, also one that draws a layer for banks, so a rock with no spare
    // ground around it stays bare.
    for (int tries = 0; tries < 12; ++tries) {
        const Vector2 at = Beside(rock, 8);
        const DecorLayer& layer = chance_.OneOf(site_.Look.Decor);
        if (layer.Grows != DecorLayer::Place::Bank && IsSpare(at, 1)) {
            const Content::Model& model = *Content::FindModel(chance_.OneOf(layer.Models));
            Put(model, at, chance_.Between(0, 360), chance_.Between(layer.MinScale, layer.MaxScale),
                {.From = layer.From, .Shadows = layer.Shadows, .IsPlant = layer.IsPlant});
        }
    }
}

}  // namespace

// An apron of 50 gives 25 + 34 = 59 from the middle of the base to the walls.
float WallDistanceOf(const Match::BaseSite& base) {
    return static_cast<float>(base.ApronSize) / 2 + WallDistance;
}

GradualOf<std::vector<Lot>> PlaceFieldworks(MapSite& site, MapDecor& decor, ClearGround& ground,
                                            const std::vector<std::vector<Vector2>>& roads) {
    // Lives in the frame of the coroutine, so the random stream and the count of sites go on after
    // each pause. The arguments are references and must last until the end.
    Builder builder(site, decor, ground);
    for (const Match::BaseSite& base : site.Blueprint().BaseSites()) {
        builder.Surround(base);
        co_yield 0;
    }
    // Runways come before trenches because they need 64 of clear length and would find less once
    // trenches are dug.
    std::vector<Lot> runways = builder.LayRunways();
    builder.TreadLanes();
    for (const auto& road : roads) {
        builder.Entrench(road);
    }
    co_yield 0;
    for (const Match::ObstacleGeometry& obstacle : site.Blueprint().Obstacles()) {
        // Landmarks first, as FurnishRuin relies on a name that parses. Other obstacles without
        // height, or that do not block navigation, get nothing.
        if (TryParseLandmark(obstacle.Name)) {
            builder.FurnishRuin(obstacle);
        } else if (obstacle.Height > 0 && obstacle.BlocksNavigation) {
            builder.Overgrow(obstacle);
        }
    }
    co_return runways;
}

}  // namespace Ordovan::Presentation
