#include "Presentation/Effects/Kit/Puffs.h"

#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Kit/EffectPictures.h"
#include "Presentation/Quality/GraphicsQuality.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr int MaxParticles = 600;
/// Columns of smoke stand for long.
constexpr int MaxPlumes = 1400;

/// In softly, and out again.
Gradient Breath(float full = 0.15f) {
    return {{{0, {1, 1, 1, 0}}, {full, {}}, {1, {1, 1, 1, 0}}}};
}

/// What smoke does in the wind.
const Between<Vector3> Wind{{0.7f, 0, 0.2f}, {1.9f, 0.4f, 0.8f}};

ParticleSettings GlowingSettings(Puff kind) {
    switch (kind) {
        case Puff::Flash:
            return {.Shape = EmitterShape::Point,
                    .Lifetime = {0.05f, 0.11f},
                    .Speed = {2, 11},
                    .Size = {1, 2.2f},
                    .Spin = {0, 360},
                    .OverLife = {{{0, Color::Hex(0xFFF4C8)}, {1, Color::Hex(0xFF9A30, 0.2f)}}}};
        case Puff::Sparks:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 0.1f,
                    .ShapeAngle = 68,
                    .Lifetime = {0.25f, 0.9f},
                    .Speed = {7, 24},
                    .Size = {0.1f, 0.2f},
                    .Tint = {Color::Hex(0xFFC060), Color::Hex(0xFFF0B0)},
                    .Gravity = 1.8f,
                    .Drag = 1.2f,
                    .OverLife = {{{0, {}}, {0.5f, {}}, {1, {1, 0.5f, 0.3f, 0}}}},
                    .Streak = 0.06f};
        case Puff::Fire:
            return {.Shape = EmitterShape::Sphere,
                    .ShapeRadius = 0.5f,
                    .Lifetime = {0.3f, 0.85f},
                    .Speed = {3, 11},
                    .Size = {1.6f, 3.2f},
                    .Spin = {0, 360},
                    .Gravity = -0.25f,
                    .Drag = 4,
                    .OverLife = {{{0, Color::Hex(0xFFF3C4)},
                                  {0.2f, Color::Hex(0xFFB43C, 0.95f)},
                                  {0.5f, Color::Hex(0xF0601A, 0.7f)},
                                  {1, Color::Hex(0x5A1204, 0)}}},
                    .EndSize = 1.7f};
        case Puff::Flame:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 0.1f,
                    .ShapeAngle = 7,
                    .Lifetime = {0.3f, 0.55f},
                    .Speed = {10, 32},
                    .Size = {0.7f, 1.2f},
                    .Spin = {0, 360},
                    .OverLife = {{{0, Color::Hex(0xFFE080, 0.8f)},
                                  {0.5f, Color::Hex(0xFF7A20, 0.6f)},
                                  {1, Color::Hex(0x701804, 0)}}},
                    .EndSize = 3.6f};
        case Puff::Blaze:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 0.9f,
                    .ShapeAngle = 10,
                    .Lifetime = {0.4f, 0.95f},
                    .Speed = {2, 5},
                    .Size = {1.5f, 2.7f},
                    .Spin = {0, 360},
                    .OverLife = {{{0, Color::Hex(0xFFD071, 0)},
                                  {0.15f, Color::Hex(0xFFB84A, 0.8f)},
                                  {0.55f, Color::Hex(0xE8501A, 0.5f)},
                                  {1, Color::Hex(0x701808, 0)}}},
                    .EndSize = 0.35f};
        case Puff::Embers:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 1,
                    .ShapeAngle = 25,
                    .Lifetime = {1.2f, 2.8f},
                    .Speed = {2, 6},
                    .Size = {0.13f, 0.24f},
                    .Tint = Color::Hex(0xFFA04A),
                    .Drag = 0.5f,
                    .Velocity = Wind,
                    .NoiseStrength = 2.5f,
                    .NoiseFrequency = 0.7f,
                    .OverLife = Breath(0.1f)};
        case Puff::Welding:
            return {.Shape = EmitterShape::Sphere,
                    .ShapeRadius = 1.2f,
                    .Lifetime = {0.2f, 0.5f},
                    .Speed = {4, 10},
                    .Size = {0.1f, 0.16f},
                    .Tint = {Color::Hex(0x6AC8FF), Color::Hex(0xE0F6FF)},
                    .Gravity = 1.2f,
                    .Streak = 0.06f};
        case Puff::Healing:
            return {.Shape = EmitterShape::Sphere,
                    .ShapeRadius = 0.9f,
                    .Lifetime = {0.6f, 1.1f},
                    .Speed = 0.2f,
                    .Size = {0.25f, 0.45f},
                    .Tint = Color::Hex(0x6CFF7E),
                    .Gravity = -0.3f,
                    .OverLife = Breath(0.3f)};
        default:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 0.05f,
                    .ShapeAngle = 4,
                    .Lifetime = {0.06f, 0.16f},
                    .Speed = {4, 12},
                    .Size = {0.7f, 1.1f},
                    .Spin = {0, 360},
                    .OverLife = {{{0, Color::Hex(0xFFF0C8)}, {1, Color::Hex(0xFF7A20, 0)}}},
                    .EndSize = 0.4f};
    }
}

ParticleSettings CloudySettings(Puff kind) {
    switch (kind) {
        case Puff::Smoke:
            return {.Shape = EmitterShape::Sphere,
                    .ShapeRadius = 0.6f,
                    .Lifetime = {1.2f, 2.8f},
                    .Speed = {1.5f, 6},
                    .Size = {1.6f, 3},
                    .Spin = {0, 360},
                    .Tint = {Color::Hex(0x2C2927, 0.85f), Color::Hex(0x6E675E, 0.7f)},
                    .Gravity = -0.08f,
                    .Drag = 2.6f,
                    .Velocity = Wind,
                    .OverLife = Breath(0.08f),
                    .EndSize = 2.1f};
        case Puff::Plume:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 0.5f,
                    .ShapeAngle = 7,
                    .Lifetime = {4, 7.5f},
                    .Speed = {3.2f, 5},
                    .Size = {2.2f, 3.4f},
                    .Spin = {0, 360},
                    .Tint = {Color::Hex(0x1C1A19, 0.9f), Color::Hex(0x4A4642, 0.8f)},
                    .Velocity = Wind,
                    .OverLife = Breath(0.1f),
                    .EndSize = 3.2f};
        case Puff::Cloud:
            return {.Shape = EmitterShape::Sphere,
                    .ShapeRadius = 1,
                    .Lifetime = {2.4f, 4.6f},
                    .Speed = {0.5f, 2.5f},
                    .Size = {3, 5},
                    .Spin = {0, 360},
                    .Tint = {Color::Hex(0x6A5C50, 0.9f), Color::Hex(0xB8A894, 0.85f)},
                    .Drag = 1,
                    .OverLife = Breath(0.07f),
                    .EndSize = 1.7f};
        case Puff::Exhaust:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 0.05f,
                    .ShapeAngle = 10,
                    .Lifetime = {0.5f, 1.1f},
                    .Speed = {1, 2},
                    .Size = {0.45f, 0.7f},
                    .Spin = {0, 360},
                    .Tint = {Color::Hex(0x5A5752, 0.3f), Color::Hex(0x8A867E, 0.22f)},
                    .Velocity = Wind,
                    .OverLife = Breath(),
                    .EndSize = 3};
        case Puff::Dust:
            return {.Shape = EmitterShape::Sphere,
                    .ShapeRadius = 0.5f,
                    .Lifetime = {0.8f, 1.9f},
                    .Speed = {0.5f, 2.2f},
                    .Size = {1, 2},
                    .Spin = {0, 360},
                    .Gravity = -0.03f,
                    .Drag = 1.5f,
                    .Velocity = Wind,
                    .OverLife = Breath(),
                    .EndSize = 2.5f};
        case Puff::Gust:
            return {.Shape = EmitterShape::Circle,
                    .ShapeRadius = 1,
                    .Lifetime = {0.9f, 2},
                    .Speed = {6, 12},
                    .Size = {1.3f, 2.4f},
                    .Spin = {0, 360},
                    .Drag = 2.4f,
                    .OverLife = Breath(),
                    .EndSize = 2.2f};
        case Puff::Vapor:
            return {.Shape = EmitterShape::Sphere,
                    .ShapeRadius = 1.2f,
                    .Lifetime = {0.9f, 2},
                    .Speed = {0.3f, 1},
                    .Size = {0.8f, 1.7f},
                    .Spin = {0, 360},
                    .Tint = {Color::Hex(0x4FBF4A, 0.45f), Color::Hex(0x9BE05A, 0.35f)},
                    .Gravity = -0.06f,
                    .OverLife = Breath(0.3f),
                    .EndSize = 1.8f};
        default:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 0.4f,
                    .ShapeAngle = 55,
                    .Lifetime = {0.7f, 1.7f},
                    .Speed = {7, 18},
                    .Size = {0.25f, 0.65f},
                    .Spin = {0, 360},
                    .Tint = {Color::Hex(0x241F1A), Color::Hex(0x5A4C3C)},
                    .Gravity = 2.2f};
    }
}

bool Glows(Puff kind) {
    return kind <= Puff::Jet;
}

/// Small and quick ones need no picture.
bool IsPlain(Puff kind) {
    return kind != Puff::Fire && kind != Puff::Flame && kind != Puff::Blaze && Glows(kind);
}

}  // namespace

Puffs::Puffs(Node& node, AssetSet& assets) {
    Surface cloudy(MaterialRole::Particle);
    cloudy.BaseMap = CloudPictures();
    Surface plain(MaterialRole::Particle);
    plain.SetBlend(BlendMode::Additive);
    plain.Queue = RenderQueue::Transparent + 50;
    // Beyond white, so that it blooms.
    plain.BaseColor = {2.2f, 2.2f, 2.2f};
    // Fire hides what is behind it: added to a blue roof it would be pink.
    Surface fiery(MaterialRole::Unlit);
    fiery.SetBlend(BlendMode::Alpha);
    fiery.TwoSided = true;
    fiery.Queue = RenderQueue::Transparent + 1;
    fiery.BaseColor = {2.1f, 2.1f, 2.1f};
    fiery.BaseMap = cloudy.BaseMap;
    Material& cloud = assets.Keep("Cloud", cloudy);
    Material& light = assets.Keep("Sparks", plain);
    Material& fire = assets.Keep("Fire", fiery);
    for (std::size_t i = 0; i < emitters_.size(); ++i) {
        const auto kind = static_cast<Puff>(i);
        ParticleSettings settings = Glows(kind) ? GlowingSettings(kind) : CloudySettings(kind);
        settings.MaxCount = kind == Puff::Plume ? MaxPlumes : MaxParticles;
        settings.InWorldSpace = true;
        settings.Surface = IsPlain(kind) ? light : Glows(kind) ? fire : cloud;
        settings.Sheet = IsPlain(kind) ? 1 : CloudSheet;
        emitters_[i] = &node.AddChild("Puffs").Add<ParticleEmitter>(std::move(settings));
    }
    SetEarth(Color::Hex(0xA9916C));
}

void Puffs::SetEarth(const Color& earth) {
    // In the air it is brighter than where it lay.
    const Between<Color> tint{Mix(earth, {1, 1, 1}, 0.15f).WithAlpha(0.6f),
                              Mix(earth, {1, 1, 1}, 0.4f).WithAlpha(0.45f)};
    Emitter(Puff::Dust).Tint = tint;
    Emitter(Puff::Gust).Tint = tint;
}

void Puffs::Burst(Puff kind, const Vector3& at, int count, float size, const Vector3& way) {
    ParticleEmitter& emitter = Emitter(kind);
    const Vector3 up = std::abs(way.y) > 0.99f * glm::length(way) ? Vector3(0, 0, 1) : Vector3(0, 1, 0);
    emitter.GetNode().SetLocalPose(at, glm::quatLookAtLH(glm::normalize(way), up));
    emitter.GetNode().SetLocalScale(Vector3(size));
    if (CurrentTier(emitter.GetScene()) == RenderQuality::Low) {
        count = (count + 1) / 2;
    }
    // In the thick of a battle nobody misses every second puff.
    if (emitter.LiveCount() > emitter.MaxCount / 4) {
        isOdd_ = !isOdd_;
        count = (count + (isOdd_ ? 1 : 0)) / 2;
    }
    emitter.Emit(count);
}

void Puffs::Clear() {
    for (ParticleEmitter* emitter : emitters_) {
        emitter->Clear();
    }
}

int Puffs::LiveCount() const {
    int count = 0;
    for (const ParticleEmitter* emitter : emitters_) {
        count += emitter->LiveCount();
    }
    return count;
}

}  // namespace Ordovan::Presentation
