/*
 * Holds the numbers by which each kind of puff is emitted, moves, grows and fades. SettingsOf
 * sends a kind to one of three tables, for light, for what burns and for other billows, and then
 * adds what does not depend on the table. The choice rests on the order of the Puff values. In
 * each table the last kind of its group has no case of its own and is served by the default.
 */
#include "Presentation/Effects/Kit/PuffSettings.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

// The limit for one kind, not for all together. Puffs::Burst starts to spare puffs at a quarter of
// it: above 150 living ones here, above 350 with the larger limit.
constexpr int MaxParticles = 600;
/// Columns of smoke stand for long, and gaps in a line are seen.
constexpr int MaxTrails = 1400;

/// In softly, and out again.
Gradient Breath(float full = 0.15f) {
    // Each key is a share of the life and a colour, where {} is the full one. `full` must lie
    // between 0 and 1: at 0.15, a puff that lives 2 seconds is fully there after 0.3.
    return {{{0, {1, 1, 1, 0}}, {full, {}}, {1, {1, 1, 1, 0}}}};
}

/// In softly; what wears away needs no more.
Gradient Rise(float full = 0.06f) {
    // Stays full up to 0.6 of its life, so `full` must be less than that. Smoke that lives 3
    // seconds is in after 0.18 and begins to fade at 1.8.
    return {{{0, {1, 1, 1, 0}}, {full, {}}, {0.6f, {}}, {1, {1, 1, 1, 0}}}};
}

/// There at once.
Gradient Burst() {
    return {{{0, {}}, {0.6f, {}}, {1, {1, 1, 1, 0}}}};
}

/// What smoke does in the wind.
const Between<Vector3> Wind{{0.7f, 0, 0.2f}, {1.9f, 0.4f, 0.8f}};
// Shared by all that burns. The glow does not come from this tint but from Heat and Cooling, which
// only the table of flames sets.
const Between<Color> Soot{Color::Hex(0x27221F), Color::Hex(0x4A423B)};

// The default is Healing. Puffs makes all of these shine beyond white, so the colours here are not
// yet what is seen.
ParticleSettings Light(Puff kind) {
    switch (kind) {
        // Has no tint: its colour is in OverLife, from pale yellow to a faint orange. At 11 units
        // a second for 0.13 seconds it gets no further than about 1.4.
        case Puff::Flash:
            return {.Shape = EmitterShape::Point,
                    .Lifetime = {0.06f, 0.13f},
                    .Speed = {2, 11},
                    .Size = {1.4f, 3},
                    .OverLife = {{{0, Color::Hex(0xFFF4C8)}, {1, Color::Hex(0xFF9A30, 0.2f)}}}};
        // Gravity above 0 pulls them back down. They keep their colour for half their life and
        // redden as they go out.
        case Puff::Sparks:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 0.1f,
                    .ShapeAngle = 68,
                    .Lifetime = {0.3f, 1.1f},
                    .Speed = {7, 25},
                    .Size = {0.13f, 0.26f},
                    .Tint = {Color::Hex(0xFFA040), Color::Hex(0xFFE8A0)},
                    .Gravity = 1.8f,
                    .Drag = 1.2f,
                    .OverLife = {{{0, {}}, {0.5f, {}}, {1, {1, 0.5f, 0.3f, 0}}}},
                    .Streak = 0.07f};
        // No gravity is set for them: their own speed carries them up when they are sent that way,
        // while wind and noise lead them astray.
        case Puff::Embers:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 1,
                    .ShapeAngle = 25,
                    .Lifetime = {1.4f, 3.2f},
                    .Speed = {2, 6},
                    .Size = {0.16f, 0.3f},
                    .Tint = {Color::Hex(0xFF7A28), Color::Hex(0xFFB860)},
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
        // Hardly moves by itself; gravity below 0 lets it float upwards.
        default:
            return {.Shape = EmitterShape::Sphere,
                    .ShapeRadius = 0.9f,
                    .Lifetime = {0.6f, 1.1f},
                    .Speed = 0.2f,
                    .Size = {0.25f, 0.45f},
                    .Tint = Color::Hex(0x6CFF7E),
                    .Gravity = -0.3f,
                    .OverLife = Breath(0.3f)};
    }
}

// The default is Blaze. Every kind here needs Heat and Cooling, or only its soot would be left to
// see.
ParticleSettings Flames(Puff kind) {
    switch (kind) {
        // Strong drag stops the burst soon after it starts, so the ball swells in its place
        // instead of flying apart.
        case Puff::Fire:
            return {.Shape = EmitterShape::Sphere,
                    .ShapeRadius = 0.5f,
                    .Lifetime = {0.55f, 1.5f},
                    .Speed = {3, 10},
                    .Size = {1.8f, 3.6f},
                    .Roll = 50,
                    .Tint = Soot,
                    .Gravity = -0.2f,
                    .Drag = 4,
                    .OverLife = Burst(),
                    .EndSize = 1.9f,
                    .Heat = {0.75f, 1.1f},
                    .Cooling = 0.66f};
        // Speed times lifetime is the reach: from 17 * 0.4 = 6.8 to 27 * 0.65 = 17.5 units at size
        // 1. Whoever changes one of them changes how far the flamethrower seems to carry.
        case Puff::Flame:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 0.1f,
                    .ShapeAngle = 6,
                    .Lifetime = {0.4f, 0.65f},
                    .Speed = {17, 27},
                    .Size = {0.7f, 1.2f},
                    .Roll = 90,
                    .Tint = Soot,
                    .OverLife = Burst(),
                    .EndSize = 4,
                    .Heat = {0.8f, 1.1f},
                    .Cooling = 0.9f};
        // Nearly without speed of its own, so that it stays where the piece has passed and only
        // the wind moves it. It thins out from the start, which lets the line end softly.
        case Puff::Trail:
            return {.Shape = EmitterShape::Sphere,
                    .ShapeRadius = 0.2f,
                    .Lifetime = {0.6f, 1.2f},
                    .Speed = {0.2f, 1},
                    .Size = {2.8f, 4},
                    .Roll = 60,
                    .Tint = Soot,
                    .Velocity = Wind,
                    .OverLife = {{{0, {}}, {0.3f, {1, 1, 1, 0.75f}}, {1, {1, 1, 1, 0}}}},
                    .EndSize = 2,
                    .Heat = {0.9f, 1.2f},
                    .Cooling = 0.35f};
        // The only one of the flames that shrinks, to tongues that taper as they rise; an EndSize
        // above 1 makes the others grow.
        default:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 0.9f,
                    .ShapeAngle = 10,
                    .Lifetime = {0.45f, 1.05f},
                    .Speed = {2.5f, 5.5f},
                    .Size = {1.5f, 2.9f},
                    .Roll = 60,
                    .Tint = Soot,
                    .OverLife = Rise(0.12f),
                    .EndSize = 0.5f,
                    .Heat = {0.75f, 1.05f},
                    .Cooling = 1.1f};
    }
}

// The default is Debris. Dust and Gust have no tint here because Puffs::SetEarth gives them the
// colour of the ground.
ParticleSettings Billows(Puff kind) {
    switch (kind) {
        case Puff::Smoke:
            return {.Shape = EmitterShape::Sphere,
                    .ShapeRadius = 0.6f,
                    .Lifetime = {1.4f, 3.2f},
                    .Speed = {1.5f, 6},
                    .Size = {1.8f, 3.2f},
                    .Roll = 25,
                    .Tint = {Color::Hex(0x3A3633, 0.95f), Color::Hex(0x7A7268, 0.8f)},
                    .Gravity = -0.08f,
                    .Drag = 2.2f,
                    .Velocity = Wind,
                    .OverLife = Rise(),
                    .EndSize = 2.3f};
        // Climbs by its own speed between 3.2 * 4 = 12.8 and 5 * 7.5 = 37.5 units. Its wind is
        // stronger than the common one, hence the lean.
        case Puff::Plume:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 0.5f,
                    .ShapeAngle = 7,
                    .Lifetime = {4, 7.5f},
                    .Speed = {3.2f, 5},
                    .Size = {2.2f, 3.4f},
                    .Roll = 18,
                    .Tint = {Color::Hex(0x2E2B29, 0.9f), Color::Hex(0x5E5852, 0.75f)},
                    .Velocity = {{1, 0, 0.3f}, {2.4f, 0.4f, 1}},
                    .OverLife = Rise(0.08f),
                    .EndSize = 3.4f};
        // Does not take the common wind, so it spreads slowly about its place.
        case Puff::Cloud:
            return {.Shape = EmitterShape::Sphere,
                    .ShapeRadius = 1,
                    .Lifetime = {2.4f, 4.6f},
                    .Speed = {0.5f, 2.5f},
                    .Size = {3, 5},
                    .Roll = 15,
                    .Tint = {Color::Hex(0x9A8E82), Color::Hex(0xD8CCBC, 0.9f)},
                    .Drag = 1,
                    .OverLife = Rise(),
                    .EndSize = 1.7f};
        case Puff::Exhaust:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 0.05f,
                    .ShapeAngle = 10,
                    .Lifetime = {0.5f, 1.1f},
                    .Speed = {1, 2},
                    .Size = {0.45f, 0.7f},
                    .Tint = {Color::Hex(0x6A6762, 0.5f), Color::Hex(0x9A968E, 0.4f)},
                    .Velocity = Wind,
                    .OverLife = Rise(0.15f),
                    .EndSize = 3};
        case Puff::Steam:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 0.4f,
                    .ShapeAngle = 6,
                    .Lifetime = {3.5f, 5.5f},
                    .Speed = {1.8f, 2.8f},
                    .Size = {1.5f, 2.2f},
                    .Roll = 14,
                    .Tint = {Color::Hex(0xE8ECEE, 0.34f), Color::Hex(0xFFFFFF, 0.22f)},
                    .Velocity = {{0.8f, 0, 0.2f}, {1.8f, 0.3f, 0.8f}},
                    .OverLife = Rise(0.15f),
                    .EndSize = 3};
        case Puff::Dust:
            return {.Shape = EmitterShape::Sphere,
                    .ShapeRadius = 0.5f,
                    .Lifetime = {0.8f, 1.9f},
                    .Speed = {0.5f, 2.2f},
                    .Size = {1, 2},
                    .Gravity = -0.03f,
                    .Drag = 1.5f,
                    .Velocity = Wind,
                    .OverLife = Rise(0.15f),
                    .EndSize = 2.5f};
        // Leaves fast and is braked by drag, so it is quickest near its source.
        case Puff::Gust:
            return {.Shape = EmitterShape::Circle,
                    .ShapeRadius = 1,
                    .Lifetime = {0.9f, 2},
                    .Speed = {6, 12},
                    .Size = {1.3f, 2.4f},
                    .Roll = 40,
                    .Drag = 2.4f,
                    .OverLife = Rise(0.15f),
                    .EndSize = 2.2f};
        case Puff::Vapor:
            return {.Shape = EmitterShape::Sphere,
                    .ShapeRadius = 1.2f,
                    .Lifetime = {1.2f, 2.8f},
                    .Speed = {0.3f, 1},
                    .Size = {1.2f, 2.4f},
                    .Roll = 20,
                    .Tint = {Color::Hex(0x9A9820, 0.3f), Color::Hex(0xDED64E, 0.24f)},
                    .Gravity = -0.06f,
                    .OverLife = Rise(0.3f),
                    .EndSize = 1.8f};
        // Gravity brings the pieces down again, and the high roll makes them tumble.
        default:
            return {.Shape = EmitterShape::Cone,
                    .ShapeRadius = 0.4f,
                    .ShapeAngle = 55,
                    .Lifetime = {0.7f, 1.7f},
                    .Speed = {7, 18},
                    .Size = {0.35f, 0.85f},
                    .Roll = 400,
                    .Tint = {Color::Hex(0x241F1A), Color::Hex(0x5A4C3C)},
                    .Gravity = 2.2f};
    }
}

}  // namespace

// Light must be asked for first, since its kinds also come before Trail. So Welding goes to Light,
// Blaze to Flames and Steam to Billows. A new kind has to stand within its group in the enum and
// needs a case, or it gets the settings of that table's default.
ParticleSettings SettingsOf(Puff kind) {
    ParticleSettings settings = IsLight(kind) ? Light(kind) : kind <= Puff::Trail ? Flames(kind) : Billows(kind);
    // A puff of a plume lives for up to 7.5 seconds: 1400 allow some 186 new ones a second at that
    // age, 600 only 80.
    settings.MaxCount = kind == Puff::Plume || kind == Puff::Trail ? MaxTrails : MaxParticles;
    // Any angle to start with, so that neighbours with the same picture do not look alike.
    settings.Spin = {0, 360};
    return settings;
}

}  // namespace Ordovan::Presentation
