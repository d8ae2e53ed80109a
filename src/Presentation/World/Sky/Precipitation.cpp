#include "Presentation/World/Sky/Precipitation.h"

#include <cmath>

#include "Base/RandomStream.h"
#include "Presentation/Quality/GraphicsQuality.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// What one square of the sky holds repeats over all of it.
constexpr Vector3 Square(100, 60, 100);
/// They are as large as the camera needs them: so high above the ground, as they are.
constexpr float UsualHeight = 62;
constexpr float SmallestScale = 0.12f;
/// The middle of it all lies so far before the camera, so that nothing falls right before the lens.
constexpr float Ahead = 70;

Quaternion TurnOf(const DropLook& look, float about, float over) {
    switch (look.Flies) {
        case Flight::Tumbling:
            return Rotation({over, about, about});
        case Flight::Flat:
            return Rotation({90, about, 0});
        case Flight::Straight:
            break;
    }
    // They show their flat sides to all directions, so that some are seen from everywhere.
    return Quaternion(Vector3(0, 1, 0), -glm::normalize(look.Way)) * Rotation({0, about, 0});
}

/// As Quad, in small squares: it bends with the ground below it, where that goes up and down.
MeshData Veil() {
    constexpr int Steps = 6;
    MeshData veil;
    for (std::uint32_t i = 0; i < Steps * Steps; ++i) {
        const Vector2 corner = Vector2(i % Steps, i / Steps) / static_cast<float>(Steps);
        const std::uint32_t first = 4 * i;
        for (const Vector2 off : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
            const Vector2 at = corner + off / static_cast<float>(Steps);
            veil.Vertices.push_back({.Position = Vector3(at - 0.5f, 0), .Normal = {0, 0, -1}, .Uv = at});
        }
        veil.Indices.insert(veil.Indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
    return veil;
}

MeshData FillSquare(const DropLook& look) {
    const MeshData drop = look.Flies == Flight::Flat ? Veil() : MeshData::Quad();
    RandomStream random(0x0DD5EA5);
    const auto draw = [&](float most) { return most * static_cast<float>(random.Fraction()); };
    MeshData drops;
    for (int i = 0; i < look.Count; ++i) {
        const float x = draw(Square.x);
        const float y = draw(Square.y);
        const float z = draw(Square.z);
        const float size = 0.7f + draw(0.6f);
        const float about = draw(360);
        const float over = draw(90);
        drops.Append(drop, Pose({x, y, z}, TurnOf(look, about, over), Vector3(look.Size * size, 1)));
    }
    return drops;
}

/// Enough squares for the picture to stay full wherever the sky has moved to.
MeshData FillSky(const DropLook& look) {
    const MeshData square = FillSquare(look);
    MeshData sky;
    for (int corner = 0; corner < 8; ++corner) {
        sky.Append(square, Pose(-Vector3(corner & 1, corner >> 1 & 1, corner >> 2) * Square));
    }
    return sky;
}

}  // namespace

Precipitation::Precipitation(Node& node, std::vector<DropLook> sorts) : node_(node), sorts_(std::move(sorts)) {}

void Precipitation::Begin() {
    for (const DropLook& look : sorts_) {
        Surface surface(MaterialRole::Unlit);
        surface.SetBlend(BlendMode::Alpha);
        surface.TwoSided = true;
        surface.FadesNear = true;
        surface.Queue = RenderQueue::Transparent + 40;
        surface.BaseMap = look.Picture;
        auto& renderer = node_.AddChild("Precipitation")
                             .Add<MeshRenderer>(assets_.Keep("Precipitation", FillSky(look)),
                                                assets_.Keep("Precipitation", surface));
        renderer.Shadows = ShadowCasting::Off;
        sheets_.push_back({renderer, look});
    }
}

void Precipitation::Fall(const Node& eye, float strength, float light, float seconds) {
    if (strength > 0 && sheets_.empty()) {
        Begin();
    }
    const float scale = std::max(eye.Position().y / UsualHeight, SmallestScale);
    const Vector3 center = eye.Position() + eye.Forward() * (Ahead * scale);
    const Vector3 step = (center_ - center) / scale;
    center_ = center;
    const bool isLow = CurrentTier(node_.GetScene()) == RenderQuality::Low;
    for (Sheet& sheet : sheets_) {
        const bool isShown = strength > 0 && (!isLow || &sheet == &sheets_.front());
        sheet.Renderer.SetEnabled(isShown);
        if (isShown) {
            // It stays where it is when the camera moves on.
            sheet.Moved += sheet.Look.Way * seconds + step;
            sheet.Moved -= glm::floor(sheet.Moved / Square + 0.5f) * Square;
            sheet.Renderer.GetNode().SetLocalPose(center + sheet.Moved * scale, Quaternion(1, 0, 0, 0));
            sheet.Renderer.GetNode().SetLocalScale(Vector3(scale));
            const Color& tint = sheet.Look.Tint;
            sheet.Renderer.SetTint(Color{tint.R * light, tint.G * light, tint.B * light, tint.A * strength});
        }
    }
}

}  // namespace Ordovan::Presentation
