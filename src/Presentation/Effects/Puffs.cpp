/*
 * Keeps one particle emitter for each kind of puff and reuses it for all bursts of that kind. The
 * constructor turns the table in SettingsOf into emitters, placed in the array by the number of
 * their kind. Burst then moves, turns and scales the right emitter and lets it emit at once. This
 * works because particles live in world space: those already flying don't follow the emitter to
 * its next place.
 */
#include "Presentation/Effects/Puffs.h"

#include "Engine/Scene/Scene.h"
#include "Presentation/Quality/GraphicsQuality.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// In softly, and out again.
Gradient Breath() {
    // Alpha climbs from zero within the first 0.15 of a life and falls back to zero at its end:
    // for smoke that lives 2 seconds, it is fully in after 0.3. The end keys stay white, so only
    // the opacity changes and the tint keeps its hue.
    return {{{0, {1, 1, 1, 0}}, {0.15f, {}}, {1, {1, 1, 1, 0}}}};
}

// Only what sets the kinds apart. Limit, space and glowing surface are added by the constructor.
// Sizes and speeds hold for a burst of size 1.
ParticleSettings SettingsOf(Puff kind) {
    switch (kind) {
        case Puff::Flash:
            return {.Shape = EmitterShape::Point,
                    .Lifetime = {0.05f, 0.1f},
                    .Speed = {2, 9},
                    .Size = {0.9f, 1.8f},
                    .Spin = {0, 360},
                    .OverLife = {{{0, Color::Hex(0xFFF0B0)}, {1, Color::Hex(0xFF9A30, 0.2f)}}}};
        case Puff::Sparks:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 0.1f,
                    .ShapeAngle = 60,
                    .Lifetime = {0.15f, 0.5f},
                    .Speed = {5, 14},
                    .Size = {0.12f, 0.26f},
                    .Tint = Color::Hex(0xFFC060),
                    .Gravity = 1.5f};
        // Each particle grows as it cools from pale yellow to a dark red that has faded out.
        case Puff::Fire:
            return {.Shape = EmitterShape::Sphere,
                    .ShapeRadius = 0.6f,
                    .Lifetime = {0.25f, 0.6f},
                    .Speed = {1, 6},
                    .Size = {1.2f, 2.6f},
                    .Spin = {0, 360},
                    .OverLife = {{{0, Color::Hex(0xFFF0C0)},
                                  {0.4f, Color::Hex(0xFF8A2A, 0.7f)},
                                  {1, Color::Hex(0x801804, 0)}}},
                    .EndSize = 1.6f};
        // A narrow jet: the fastest and longest lived fly about 32 * 0.55 = 17.6 along the way of
        // the burst, while they swell to 3.4 times their size.
        case Puff::Flame:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 0.1f,
                    .ShapeAngle = 7,
                    .Lifetime = {0.3f, 0.55f},
                    .Speed = {10, 32},
                    .Size = {0.6f, 1.1f},
                    .Spin = {0, 360},
                    .OverLife = {{{0, Color::Hex(0xFFE080, 0.8f)},
                                  {0.5f, Color::Hex(0xFF7A20, 0.6f)},
                                  {1, Color::Hex(0x701804, 0)}}},
                    .EndSize = 3.4f};
        // Negative gravity lets it drift upward, although it leaves on all sides.
        case Puff::Smoke:
            return {.Shape = EmitterShape::Sphere,
                    .ShapeRadius = 0.7f,
                    .Lifetime = {0.9f, 2.2f},
                    .Speed = {0.4f, 2.2f},
                    .Size = {1.2f, 2.4f},
                    .Spin = {0, 360},
                    .Tint = {Color::Hex(0x3A3631, 0.5f), Color::Hex(0x7A7064, 0.4f)},
                    .Gravity = -0.08f,
                    .OverLife = Breath(),
                    .EndSize = 2.2f};
        // Its climb comes from the speed of the cone alone, so it goes wherever the burst points.
        case Puff::Plume:
            // Rises for long from what burns.
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 0.5f,
                    .ShapeAngle = 9,
                    .Lifetime = {2.2f, 4},
                    .Speed = {1.8f, 3.2f},
                    .Size = {2.2f, 3.4f},
                    .Spin = {0, 360},
                    .Tint = {Color::Hex(0x1E1C1A, 0.9f), Color::Hex(0x45413C, 0.75f)},
                    .OverLife = Breath(),
                    .EndSize = 2.4f};
        case Puff::Dust:
            return {.Shape = EmitterShape::Sphere,
                    .ShapeRadius = 0.4f,
                    .Lifetime = {0.4f, 1},
                    .Speed = {0.5f, 2.5f},
                    .Size = {0.7f, 1.5f},
                    .Spin = {0, 360},
                    .Tint = {Color::Hex(0xA9916C, 0.45f), Color::Hex(0xC4AF8A, 0.35f)},
                    .OverLife = Breath(),
                    .EndSize = 2};
        // Debris has no case of its own and lands here. A new kind without a case would look like
        // debris, too.
        default:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 0.5f,
                    .ShapeAngle = 50,
                    .Lifetime = {0.6f, 1.4f},
                    .Speed = {6, 15},
                    .Size = {0.2f, 0.5f},
                    .Spin = {0, 360},
                    .Tint = {Color::Hex(0x2E2A26), Color::Hex(0x5A5148)},
                    .Gravity = 2};
    }
}

// Rests on the order of the enum: Flash, Sparks, Fire and Flame come first. A kind that glows must
// be put before Smoke, and one that doesn't after Flame.
bool Glows(Puff kind) {
    return kind <= Puff::Flame;
}

}  // namespace

Puffs::Puffs(Node& node) : glow_("Glowing puff", MaterialRole::Particle) {
    glow_.SetBlend(BlendMode::Additive);
    glow_.Queue = RenderQueue::Transparent + 50;
    // Beyond white, so that it blooms.
    glow_.BaseColor = {1.5f, 1.5f, 1.5f};
    // The array has Count places, so this makes a Puff of each kind, and the index is what Burst
    // looks it up by.
    for (std::size_t i = 0; i < emitters_.size(); ++i) {
        const auto kind = static_cast<Puff>(i);
        ParticleSettings settings = SettingsOf(kind);
        settings.MaxCount = 600;
        // Without this, the next burst would carry along the particles of the last, since they
        // share a node.
        settings.InWorldSpace = true;
        // The others keep the surface that the settings bring by default.
        if (Glows(kind)) {
            settings.Surface = glow_;
        }
        emitters_[i] = &node.AddChild("Puffs").Add<ParticleEmitter>(std::move(settings));
    }
}

// `way` must not be zero, since it is normalized. Place, direction and scale are set anew before
// emitting, so nothing of an earlier burst carries over.
void Puffs::Burst(Puff kind, const Vector3& at, int count, float size, const Vector3& way) {
    ParticleEmitter& emitter = *emitters_[static_cast<std::size_t>(kind)];
    // The look rotation needs an up that isn't parallel to the way. For the default, straight up,
    // 1 is above 0.99 and Z serves instead; for (0, 1, 1), 1 is below 1.4 and Y stays.
    const Vector3 up = std::abs(way.y) > 0.99f * glm::length(way) ? Vector3(0, 0, 1) : Vector3(0, 1, 0);
    emitter.GetNode().SetLocalPose(at, glm::quatLookAtLH(glm::normalize(way), up));
    emitter.GetNode().SetLocalScale(Vector3(size));
    const bool isThrifty = CurrentTier(emitter.GetScene()) == RenderQuality::Low;
    // Half as many, rounded up, so that a burst of 5 gives 3 and one of 1 still shows.
    emitter.Emit(isThrifty ? (count + 1) / 2 : count);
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
