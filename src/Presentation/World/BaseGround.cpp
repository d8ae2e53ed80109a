#include "Presentation/World/BaseGround.h"

#include "Content/ModelLibrary.h"
#include "Presentation/Effects/Kit/EffectPictures.h"
#include "Presentation/World/Ground/GroundLevels.h"
#include "Presentation/World/Ground/GroundNoise.h"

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
constexpr float PathStep = 5;
constexpr float BetweenLamps = 19;
/// What a lamp lights on the ground.
constexpr float PoolSize = 21;
/// They go on at dusk.
constexpr float FirstLight = 0.15f;
constexpr float FullLight = 0.6f;

// The picture has yards in its left half and paths, which run up, in its right one.

constexpr int Side = 256;

float YardAt(const Vector2& at) {
    const Vector2 off = glm::abs(at);
    const float out = std::pow(std::pow(off.x, 6.0f) + std::pow(off.y, 6.0f), 1 / 6.0f);
    const float fray = Value(at.x * 5 + 9, at.y * 5 + 9, 3) * 0.6f + Value(at.x * 13 + 30, at.y * 13 + 30, 4) * 0.4f;
    return Smooth(1, 0.72f, out + 0.3f * (fray - 0.3f)) * Smooth(1, 0.93f, out);
}

float PathAt(const Vector2& at) {
    // Around a circle, so that one piece joins the next.
    const Vector2 turn = Vector2(std::cos(at.y * 3.14159f), std::sin(at.y * 3.14159f)) * 1.3f + 5.0f;
    const float fray = Value(turn.x * 1.7f + at.x, turn.y * 1.7f, 5);
    return Smooth(1, 0.45f, std::abs(at.x) + 0.5f * (fray - 0.4f)) * Smooth(1, 0.9f, std::abs(at.x));
}

std::vector<std::uint8_t> Pixels() {
    std::vector<std::uint8_t> pixels;
    for (int i = 0; i < Side * Side; ++i) {
        const int column = i % Side;
        const bool isPath = column >= Side / 2;
        const Vector2 at(static_cast<float>(column % (Side / 2)) * 4 / Side - 1 + 2.0f / Side,
                         static_cast<float>(i / Side) * 2 / Side - 1 + 1.0f / Side);
        const float rut = isPath ? 0.2f * Smooth(0.16f, 0.05f, std::abs(std::abs(at.x) - 0.38f)) : 0;
        const float grain = Value(static_cast<float>(column) / 5, static_cast<float>(i / Side) / 5, 9);
        const auto tone = static_cast<std::uint8_t>(255 * (0.74f + 0.26f * grain - rut));
        const float alpha = 0.92f * (isPath ? PathAt(at) : YardAt(at));
        pixels.insert(pixels.end(), {tone, tone, tone, static_cast<std::uint8_t>(255 * alpha)});
    }
    return pixels;
}

Surface EarthSurface(AssetSet& assets, const Color& earth) {
    Surface surface(MaterialRole::Decal);
    surface.BaseMap = assets.Keep(
        "Yard", {.Width = Side, .Height = Side, .Filter = TextureFilter::Trilinear, .Mipmaps = true}, Pixels());
    surface.BaseColor = earth;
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

/// Corners as a quad has them: near left, far left, far right, near right.
void AddQuad(MeshData& mesh, const std::array<Vector2, 4>& corners, const Rectangle& part) {
    const auto first = static_cast<std::uint32_t>(mesh.Vertices.size());
    const Vector2 uvs[] = {{part.X, part.Y},
                           {part.X, part.Y + part.Height},
                           {part.X + part.Width, part.Y + part.Height},
                           {part.X + part.Width, part.Y}};
    for (std::size_t i = 0; i < corners.size(); ++i) {
        mesh.Vertices.push_back({{corners[i].x, GroundLevels::Apron + 0.02f, corners[i].y}, {0, 1, 0}, uvs[i]});
    }
    mesh.Indices.insert(mesh.Indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void AddYard(MeshData& mesh, const Lot& lot) {
    const Vector2 low = lot.Center - lot.Half - YardWidth;
    const Vector2 high = lot.Center + lot.Half + YardWidth;
    AddQuad(mesh, {low, Vector2(low.x, high.y), high, Vector2(high.x, low.y)}, {0.004f, 0, 0.492f, 1});
}

void AddPath(MeshData& mesh, const Vector2& from, const Vector2& to, std::uint32_t seed) {
    const float length = glm::distance(from, to);
    const Vector2 way = (to - from) / length;
    const Vector2 aside(-way.y, way.x);
    const int count = std::max(2, static_cast<int>(length / PathStep));
    // Nobody walks quite straight.
    const auto at = [&](int step) {
        const float share = static_cast<float>(step) / static_cast<float>(count);
        const float wander = std::sin(share * 3.14159f) * (GroundNoise::Hash(static_cast<int>(seed), 1, 5) - 0.5f) * 9;
        return glm::mix(from, to, share) + aside * wander;
    };
    for (int step = 0; step < count; ++step) {
        const Vector2 near = at(step);
        const Vector2 far = at(step + 1);
        const Vector2 half = aside * PathWidth;
        const float start = static_cast<float>(step % 2) / 2;
        AddQuad(mesh, {near + half, far + half, far - half, near - half}, {0.504f, start, 0.492f, 0.5f});
    }
}

}  // namespace

BaseGround::BaseGround(Node& root, AssetSet& assets, const MapTerrain& terrain, const Color& earth)
    : terrain_(terrain),
      ground_(assets.Keep("Base ground", MeshData{})),
      shown_(root.AddChild("Base ground")
                 .Add<MeshRenderer>(ground_, assets.Keep("Base ground", EarthSurface(assets, earth)))),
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
            lots_.push_back(lot);
        }
    }
    if (lots_.size() != before) {
        Lay();
    }
}

void BaseGround::Shine(float darkness) {
    const float share = GroundNoise::Smooth(FirstLight, FullLight, darkness);
    glows_.SetEnabled(share > 0);
    glow_.BaseColor = {1.1f * share, 0.72f * share, 0.34f * share};
}

std::vector<BaseGround::Path> BaseGround::FindPaths() const {
    // Each building is joined to the nearest of those that stood before it.
    std::vector<Path> paths;
    for (std::size_t i = 1; i < lots_.size(); ++i) {
        const Lot* nearest = nullptr;
        float least = LongestPath;
        for (std::size_t other = 0; other < i; ++other) {
            const float away = glm::distance(lots_[i].Center, lots_[other].Center);
            if (lots_[other].Team == lots_[i].Team && away < least && away > 1) {
                least = away;
                nearest = &lots_[other];
            }
        }
        if (nearest) {
            paths.push_back({nearest->Center, lots_[i].Center});
        }
    }
    return paths;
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
    for (const Lot& lot : lots_) {
        AddYard(ground, lot);
    }
    std::vector<Matrix4> lamps;
    Bounds around;
    std::uint32_t number = 0;
    for (const Path& path : FindPaths()) {
        AddPath(ground, path.From, path.To, ++number);
        LightPath(path, lamps);
    }
    for (const Matrix4& lamp : lamps) {
        around.Grow(Vector3(lamp[3]) - 3.0f);
        around.Grow(Vector3(lamp[3]) + 8.0f);
    }
    std::vector<Matrix4> glows;
    for (const Matrix4& lamp : lamps) {
        const Vector3 head(lamp * Vector4(0, 6.1f, -1.6f, 1));
        glows.push_back(Pose({head.x, GroundLevels::Decals + 0.02f, head.z}, Rotation({}), Vector3(PoolSize / 10)));
    }
    glows_.SetPoses(glows, around);
    ground_.Upload(std::move(ground));
    lamps_.SetPoses(lamps, around);
}

}  // namespace Ordovan::Presentation
