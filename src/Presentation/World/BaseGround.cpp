#include "Presentation/World/BaseGround.h"

#include "Content/ModelLibrary.h"
#include "Presentation/Effects/Kit/EffectPictures.h"
#include "Presentation/World/Chance.h"
#include "Presentation/World/Ground/GroundLevels.h"
#include "Presentation/World/Ground/GroundNoise.h"
#include "Presentation/World/Ground/GroundSurface.h"
#include "Presentation/World/Sky/Daylight.h"

namespace Ordovan::Presentation {

using namespace Engine;
using GroundNoise::Smooth;
using GroundNoise::Value;

namespace {

constexpr std::size_t MostLots = 240;
/// Walls and mines have none.
constexpr float SmallestYard = 5;
/// Around each foundation.
constexpr float YardWidth = 8;
constexpr float PathWidth = 4;
/// Buildings farther apart belong to different places.
constexpr float LongestPath = 75;
constexpr float BetweenLamps = 19;
/// What a lamp lights on the ground.
constexpr float PoolSize = 21;

/// The land takes back what nobody builds on.
constexpr double SecondsToOvergrow = 300;
constexpr float AgeSteps = 10;

/// Between the points at which the ground is worn more or less.
constexpr float Step = 1.5f;

/// The land's own dirt, wherever the mesh is not transparent.
Surface EarthSurface(AssetSet& assets, const Surface& land) {
    Surface surface = land;
    surface.BaseMap = assets.Keep("Worn ground", {.Width = 1, .Height = 1, .Srgb = false}, {255, 0, 0, 128});
    surface.SetBlend(BlendMode::Alpha);
    // Below craters and tracks.
    surface.Queue = RenderQueue::Decal - 1;
    return surface;
}

InstancedRenderer& Strew(Node& root, const Content::Model& model) {
    return root.AddChild(model.Name()).Add<InstancedRenderer>(model.Shape(), 0, model.Cover());
}

Surface GlowSurface() {
    Surface surface(MaterialRole::Unlit);
    surface.SetBlend(BlendMode::Additive);
    surface.BaseMap = GlowPicture();
    return surface;
}

float DistanceTo(const Lot& lot, const Vector2& at) {
    const Vector2 off = glm::abs(at - lot.Center) - lot.Half;
    return glm::length(glm::max(off, Vector2(0))) + std::min(std::max(off.x, off.y), 0.0f);
}

}  // namespace

BaseGround::BaseGround(Node& root, AssetSet& assets, const MapTerrain& terrain, const Surface& land,
                       std::vector<Handle<Node>> aprons, const Content::Model& weed)
    : terrain_(terrain),
      aprons_(std::move(aprons)),
      wear_(Vector2(0), Step, static_cast<int>(terrain.Width() / Step) + 1,
            static_cast<int>(terrain.Height() / Step) + 1),
      ground_(assets.Keep("Base ground", MeshData{})),
      shown_(root.AddChild("Base ground")
                 .Add<MeshRenderer>(ground_, assets.Keep("Base ground", EarthSurface(assets, land)))),
      lamps_(Strew(root, *Content::FindModel("LampPost"))),
      glow_(assets.Keep("Lamplight", GlowSurface())),
      glows_(root.AddChild("Lamplight").Add<InstancedRenderer>(Mesh::Plane(), 0, glow_)),
      floors_(Strew(root, *Content::FindModel("OldFloor_1"))),
      bricks_(Strew(root, *Content::FindModel("Litter_1"))),
      weeds_(Strew(root, weed)) {
    shown_.Shadows = glows_.Shadows = ShadowCasting::Off;
    glows_.SetEnabled(false);
}

void BaseGround::Show(const std::vector<Lot>& lots, double now) {
    const auto isAt = [](const Vector2& center) { return [=](const Lot& lot) { return lot.Center == center; }; };
    bool isNew = false;
    for (const Lot& lot : lots) {
        const bool isLarge = std::min(lot.Half.x, lot.Half.y) > SmallestYard;
        if (isLarge && yards_.size() < MostLots && std::ranges::none_of(yards_, isAt(lot.Center), &Yard::Ground)) {
            Settle(lot);
            isNew = true;
        }
    }
    for (Yard& yard : yards_) {
        if (Age(yard, std::ranges::any_of(lots, isAt(yard.Ground.Center)), now)) {
            Wear(AreaAround(yard.Ground));
            isNew = true;
        }
    }
    if (isNew) {
        Lay();
        PlaceLamps();
        StrewRuins();
    }
}

bool BaseGround::Age(Yard& yard, bool isBuiltOn, double now) {
    const bool wasBuiltOn = !yard.LeftAt;
    if (isBuiltOn) {
        yard.LeftAt.reset();
    } else if (wasBuiltOn) {
        yard.LeftAt = now;
    }
    const double age = yard.LeftAt ? std::clamp((now - *yard.LeftAt) / SecondsToOvergrow, 0.0, 1.0) : 0;
    const float before = std::exchange(yard.Overgrown, std::floor(static_cast<float>(age) * AgeSteps) / AgeSteps);
    return wasBuiltOn != isBuiltOn || yard.Overgrown != before;
}

void BaseGround::AddOldLots(std::vector<Lot>& lots) const {
    for (const Yard& yard : yards_) {
        if (yard.LeftAt && yard.Overgrown < 1) {
            lots.push_back(yard.Ground);
        }
    }
}

void BaseGround::Settle(const Lot& lot) {
    for (const Handle<Node>& apron : aprons_) {
        const Bounds box = BoundsOf(*apron, Among::All);
        const Vector2 off = glm::abs(Vector2(box.Center().x, box.Center().z) - lot.Center) - lot.Half;
        if (2 * off.x < box.Size().x && 2 * off.y < box.Size().z) {
            apron->SetActive(false);
        }
    }
    Area area = AreaAround(lot);
    // To the nearest of its team's that stood before it.
    std::optional<std::size_t> nearest;
    float least = LongestPath;
    for (std::size_t i = 0; i < yards_.size(); ++i) {
        const Lot& other = yards_[i].Ground;
        const float away = glm::distance(lot.Center, other.Center);
        if (!yards_[i].LeftAt && other.Team == lot.Team && away < least) {
            least = away;
            nearest = i;
        }
    }
    if (nearest) {
        const Vector2& other = yards_[*nearest].Ground.Center;
        paths_.push_back({*nearest, yards_.size()});
        area = {glm::min(area.Low, other - PathWidth), glm::max(area.High, other + PathWidth)};
    }
    yards_.push_back({lot});
    Wear(area);
}

BaseGround::Area BaseGround::AreaAround(const Lot& lot) {
    return {lot.Center - lot.Half - YardWidth, lot.Center + lot.Half + YardWidth};
}

template <typename Function>
void BaseGround::Wear(const Area& area, const Function& wornAt) {
    const Vector2 from = glm::max(glm::floor(area.Low / Step), Vector2(0));
    const Vector2 to = glm::min(glm::ceil(area.High / Step), Vector2(wear_.Width() - 1, wear_.Height() - 1));
    for (int row = static_cast<int>(from.y); row <= static_cast<int>(to.y); ++row) {
        for (int column = static_cast<int>(from.x); column <= static_cast<int>(to.x); ++column) {
            wear_(column, row) = wornAt(wear_.PointAt(column, row), wear_(column, row));
        }
    }
}

void BaseGround::Wear(const Area& area) {
    Wear(area, [](const Vector2&, float) { return 0.0f; });
    const auto touches = [&](const Area& other) {
        return glm::all(glm::lessThan(glm::max(area.Low, other.Low), glm::min(area.High, other.High)));
    };
    const auto worn = [](const Vector2& at, float away) {
        const float fray = (Value(at.x / 7, at.y / 7, 3) + 0.7f * Value(at.x / 2.6f, at.y / 2.6f, 4) - 0.6f) * 0.7f;
        return Smooth(1, 0.72f, away + fray);
    };
    for (const Yard& yard : yards_) {
        if (touches(AreaAround(yard.Ground))) {
            Wear(area, [&](const Vector2& at, float before) {
                const float away = DistanceTo(yard.Ground, at) / YardWidth;
                return away > 1.5f ? before : std::max(before, (1 - yard.Overgrown) * worn(at, away));
            });
        }
    }
    for (const Path& path : paths_) {
        const Yard& start = yards_[path.From];
        const Yard& end = yards_[path.To];
        const Vector2 from = start.Ground.Center;
        const Vector2 to = end.Ground.Center;
        const Vector2 way = to - from;
        if (touches({glm::min(from, to) - PathWidth, glm::max(from, to) + PathWidth})) {
            const float strength = 1 - std::max(start.Overgrown, end.Overgrown);
            Wear(area, [&](const Vector2& at, float before) {
                const float along = std::clamp(glm::dot(at - from, way) / glm::dot(way, way), 0.0f, 1.0f);
                const float away = glm::distance(at, from + way * along) / PathWidth;
                return away > 1.5f ? before : std::max(before, strength * worn(at, away));
            });
        }
    }
}

void BaseGround::Shine(float darkness) {
    const float share = Nightfall::Lamplight(darkness);
    glows_.SetEnabled(share > 0);
    glow_.BaseColor = {1.1f * share, 0.72f * share, 0.34f * share};
}

void BaseGround::LightPath(const Path& path, std::vector<Matrix4>& poses) const {
    const Vector2 from = yards_[path.From].Ground.Center;
    const Vector2 to = yards_[path.To].Ground.Center;
    const float length = glm::distance(from, to);
    const Vector2 way = (to - from) / length;
    const Vector2 aside(-way.y, way.x);
    for (float along = 0.5f * BetweenLamps; along < length; along += BetweenLamps) {
        const Vector2 at = from + way * along + aside * (PathWidth + 0.5f);
        const bool isFree = std::ranges::none_of(yards_, [&](const Yard& yard) {
            const Vector2 off = glm::abs(at - yard.Ground.Center) - yard.Ground.Half;
            return std::max(off.x, off.y) < 0.8f;
        });
        if (isFree && terrain_.IsOpen(at.x, at.y)) {
            const float yaw = glm::degrees(std::atan2(aside.x, aside.y));
            poses.push_back(Pose({at.x, 0, at.y}, Rotation({0, yaw, 0})));
        }
    }
}

void BaseGround::Lay() {
    MeshData ground;
    const Rectangle painted = PaintedArea(terrain_);
    constexpr std::uint32_t None = UINT32_MAX;
    std::vector<std::uint32_t> corners(static_cast<std::size_t>(wear_.Width()) * wear_.Height(), None);
    const auto corner = [&](int column, int row) {
        std::uint32_t& known = corners[static_cast<std::size_t>(row) * wear_.Width() + column];
        if (known == None) {
            known = static_cast<std::uint32_t>(ground.Vertices.size());
            const Vector2 at = wear_.PointAt(column, row);
            const Color tint = Color{}.WithAlpha(wear_(column, row));
            const Vector2 uv = (at - Vector2(painted.X, painted.Y)) / Vector2(painted.Width, painted.Height);
            ground.Vertices.push_back({{at.x, GroundLevels::Apron + 0.02f, at.y}, {0, 1, 0}, uv, tint.Packed()});
        }
        return known;
    };
    for (int row = 0; row + 1 < wear_.Height(); ++row) {
        for (int column = 0; column + 1 < wear_.Width(); ++column) {
            if (wear_(column, row) + wear_(column + 1, row) + wear_(column, row + 1) + wear_(column + 1, row + 1) > 0) {
                const std::uint32_t near = corner(column, row);
                const std::uint32_t far = corner(column, row + 1);
                const std::uint32_t right = corner(column + 1, row);
                ground.Indices.insert(ground.Indices.end(),
                                      {near, far, right, right, far, corner(column + 1, row + 1)});
            }
        }
    }
    ground_.Upload(std::move(ground));
}

void BaseGround::PlaceLamps() {
    std::vector<Matrix4> lamps;
    for (const Path& path : paths_) {
        if (!yards_[path.From].LeftAt && !yards_[path.To].LeftAt) {
            LightPath(path, lamps);
        }
    }
    std::vector<Matrix4> glows;
    Bounds around;
    for (const Matrix4& lamp : lamps) {
        const Vector3 head(lamp * Vector4(0, 6.1f, -1.6f, 1));
        glows.push_back(Pose({head.x, GroundLevels::Decals + 0.02f, head.z}, Rotation({}), Vector3(PoolSize / 10)));
        around.Grow(Bounds{Vector3(lamp[3]) - PoolSize, Vector3(lamp[3]) + PoolSize});
    }
    lamps_.SetPoses(lamps, around);
    glows_.SetPoses(glows, around);
}

void BaseGround::StrewRuins() {
    // It lies on the worn ground, and sinks in as that turns green.
    constexpr float Lift = 0.14f;
    constexpr float FloorSize = 12;
    constexpr int MostWeeds = 26;
    std::vector<Matrix4> floors;
    std::vector<Matrix4> bricks;
    std::vector<Matrix4> weeds;
    Bounds around;
    for (const Yard& yard : yards_) {
        const Lot& lot = yard.Ground;
        const bool isCovered = std::ranges::any_of(
            yards_, [&](const Yard& other) { return !other.LeftAt && DistanceTo(other.Ground, lot.Center) < 0; });
        if (!yard.LeftAt || isCovered) {
            continue;
        }
        const float height = Lift * (1 - yard.Overgrown);
        const Vector2 size = 2.0f * lot.Half / FloorSize;
        floors.push_back(Pose({lot.Center.x, height, lot.Center.y}, Rotation({}), {size.x, 1, size.y}));
        Chance chance(GroundNoise::Mix(static_cast<int>(lot.Center.x), static_cast<int>(lot.Center.y), 3));
        const auto strew = [&](std::vector<Matrix4>& things, int count, float low, float high) {
            for (int i = 0; i < count; ++i) {
                const float x = chance.Between(-1, 1) * lot.Half.x;
                const float z = chance.Between(-1, 1) * lot.Half.y;
                const float yaw = chance.Between(0, 360);
                things.push_back(Pose({lot.Center.x + x, height, lot.Center.y + z}, Rotation({0, yaw, 0}),
                                      Vector3(chance.Between(low, high))));
            }
        };
        strew(bricks, 7, 0.8f, 1.6f);
        strew(weeds, static_cast<int>(yard.Overgrown * MostWeeds), 0.6f, 1.3f);
        around.Grow(Bounds{Vector3(lot.Center.x - lot.Half.x, 0, lot.Center.y - lot.Half.y),
                           Vector3(lot.Center.x + lot.Half.x, 2, lot.Center.y + lot.Half.y)});
    }
    floors_.SetPoses(floors, around);
    bricks_.SetPoses(bricks, around);
    weeds_.SetPoses(weeds, around);
}

}  // namespace Ordovan::Presentation
