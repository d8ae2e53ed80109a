#include "Presentation/World/BaseGround.h"

#include "Content/ModelLibrary.h"
#include "Presentation/Effects/Kit/EffectPictures.h"
#include "Presentation/World/Ground/GroundLevels.h"
#include "Presentation/World/Ground/GroundNoise.h"
#include "Presentation/World/Ground/GroundSurface.h"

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
/// They go on at dusk.
constexpr float FirstLight = 0.15f;
constexpr float FullLight = 0.6f;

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
                       std::vector<Handle<Node>> aprons)
    : terrain_(terrain),
      aprons_(std::move(aprons)),
      wear_(Vector2(0), Step, static_cast<int>(terrain.Width() / Step) + 1,
            static_cast<int>(terrain.Height() / Step) + 1),
      ground_(assets.Keep("Base ground", MeshData{})),
      shown_(root.AddChild("Base ground")
                 .Add<MeshRenderer>(ground_, assets.Keep("Base ground", EarthSurface(assets, land)))),
      lamps_(root.AddChild("Lamps").Add<InstancedRenderer>(*Content::FindModel("LampPost")->Pieces()[0].Shape, 0,
                                                           Content::MaterialOf(Content::ModelFinish::Solid))),
      glow_(assets.Keep("Lamplight", GlowSurface())),
      glows_(root.AddChild("Lamplight").Add<InstancedRenderer>(Mesh::Plane(), 0, glow_)) {
    shown_.Shadows = glows_.Shadows = ShadowCasting::Off;
    glows_.SetEnabled(false);
}

void BaseGround::Show(const std::vector<Lot>& lots) {
    const std::size_t before = lots_.size();
    for (const Lot& lot : lots) {
        const bool isLarge = std::min(lot.Half.x, lot.Half.y) > SmallestYard;
        if (isLarge && lots_.size() < MostLots && std::ranges::find(lots_, lot.Center, &Lot::Center) == lots_.end()) {
            Settle(lot);
        }
    }
    if (lots_.size() != before) {
        Lay();
        PlaceLamps();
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
    Wear(lot.Center - lot.Half, lot.Center + lot.Half, YardWidth,
         [&](const Vector2& at) { return DistanceTo(lot, at); });
    // To the nearest of its team's that stood before it.
    const Lot* nearest = nullptr;
    float least = LongestPath;
    for (const Lot& other : lots_) {
        const float away = glm::distance(lot.Center, other.Center);
        if (other.Team == lot.Team && away < least) {
            least = away;
            nearest = &other;
        }
    }
    if (nearest) {
        const Path path{nearest->Center, lot.Center};
        const Vector2 way = path.To - path.From;
        Wear(glm::min(path.From, path.To), glm::max(path.From, path.To), PathWidth, [&](const Vector2& at) {
            const float along = std::clamp(glm::dot(at - path.From, way) / glm::dot(way, way), 0.0f, 1.0f);
            return glm::distance(at, path.From + way * along);
        });
        paths_.push_back(path);
    }
    lots_.push_back(lot);
}

template <typename Function>
void BaseGround::Wear(const Vector2& low, const Vector2& high, float width, const Function& distanceAt) {
    const Vector2 from = glm::max(glm::floor((low - width) / Step), Vector2(0));
    const Vector2 to = glm::min(glm::ceil((high + width) / Step), Vector2(wear_.Width() - 1, wear_.Height() - 1));
    for (int row = static_cast<int>(from.y); row <= static_cast<int>(to.y); ++row) {
        for (int column = static_cast<int>(from.x); column <= static_cast<int>(to.x); ++column) {
            const Vector2 at = wear_.PointAt(column, row);
            const float fray = (Value(at.x / 7, at.y / 7, 3) + 0.7f * Value(at.x / 2.6f, at.y / 2.6f, 4) - 0.6f) * 0.7f;
            const float worn = Smooth(1, 0.72f, distanceAt(at) / width + fray);
            wear_(column, row) = std::max(wear_(column, row), worn);
        }
    }
}

void BaseGround::Shine(float darkness) {
    const float share = GroundNoise::Smooth(FirstLight, FullLight, darkness);
    glows_.SetEnabled(share > 0);
    glow_.BaseColor = {1.1f * share, 0.72f * share, 0.34f * share};
}

void BaseGround::LightPath(const Path& path, std::vector<Matrix4>& poses) const {
    const float length = glm::distance(path.From, path.To);
    const Vector2 way = (path.To - path.From) / length;
    const Vector2 aside(-way.y, way.x);
    for (float along = 0.5f * BetweenLamps; along < length; along += BetweenLamps) {
        const Vector2 at = path.From + way * along + aside * (PathWidth + 0.5f);
        const bool isFree = std::ranges::none_of(lots_, [&](const Lot& lot) {
            const Vector2 off = glm::abs(at - lot.Center) - lot.Half;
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
        LightPath(path, lamps);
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

}  // namespace Ordovan::Presentation
