#include "Content/Army/Aircraft.h"

#include "Content/Paints.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

constexpr Paint Jet{Color::Hex(0xFFB45A), ModelFinish::Glow};

/// A flat wing from the fuselage outward: `root` and `tip` are its lengths along the hull, `sweep` how far the tip lies
/// back.
void AddWing(ModelBuilder& plane, const Paint& paint, float side, float span, float root, float tip, float sweep,
             const Vector3& at, float thickness = 0.22f) {
    // A wedge on its side: its upper end is the tip.
    plane.Wedge(paint, {thickness, span, root}, {thickness * 0.5f, tip}, at + Vector3(side * span / 2, 0, 0), sweep,
                {0, 0, side * -90});
}

void AddEngine(ModelBuilder& plane, float width, const Vector3& at) {
    plane.Cylinder(DarkSteel, {width, 0.9f, width}, at, {90, 0, 0}, 0.8f);
    plane.Cylinder(Jet, {width * 0.62f, 0.1f, width * 0.62f}, at + Vector3(0, 0, 0.45f), {90, 0, 0});
}

}  // namespace

std::vector<ModelPart> Fighter() {
    ModelBuilder plane;
    plane.Begin("Hull");
    plane.Wedge(Armor, {1.3f, 5, 1.1f}, {0.9f, 0.9f}, {0, 0, 0.9f}, 0, {-90, 0, 0});
    plane.Wedge(White, {0.9f, 2.4f, 0.9f}, {0.1f, 0.1f}, {0, 0, -2.8f}, 0.1f, {-90, 0, 0});
    plane.Ball(Screen, {0.7f, 0.7f, 1.7f}, {0, 0.5f, -0.9f}, 8);
    for (const float side : Sides) {
        AddWing(plane, TeamPaint, side, 2.9f, 3.4f, 0.9f, 1.5f, {side * 0.5f, -0.05f, 1.2f});
        AddWing(plane, DarkArmor, side, 1, 0.9f, 0.4f, 0.4f, {side * 0.5f, 0.15f, -1.4f}, 0.14f);
        plane.Wedge(TeamShade, {0.14f, 1.5f, 1.3f}, {0.1f, 0.6f}, {side * 0.75f, 0.95f, 2.7f}, 0.5f,
                    {0, 0, side * -14});
        AddEngine(plane, 0.8f, {side * 0.42f, 0, 3.6f});
        // Air for its engines, a band round each wing, and the gaps of its flaps.
        plane.Wedge(DarkArmor, {0.5f, 2.2f, 0.7f}, {0.42f, 0.6f}, {side * 0.78f, -0.05f, 0}, 0, {-90, 0, 0});
        plane.Bar(DarkSteel, {0.36f, 0.5f, 0.06f}, {side * 0.78f, -0.05f, -1.11f});
        plane.Bar(White, {0.3f, 0.18f, 1.8f}, {side * 2.2f, -0.05f, 2.08f});
        plane.Bar(Seam, {1.2f, 0.2f, 0.06f}, {side * 1.3f, -0.05f, 2.55f}, {0, side * -8, 0});
        plane.Cylinder(White, {0.2f, 1.7f, 0.2f}, {side * 2.4f, -0.3f, 1.5f}, {-90, 0, 0}, 0.4f, 6);
        plane.Cylinder(Red, {0.22f, 0.3f, 0.22f}, {side * 2.4f, -0.3f, 0.6f}, {-90, 0, 0}, 0.2f, 6);
    }
    plane.Mark("Muzzle", {0, -0.2f, -3});
    return plane.Take();
}

std::vector<ModelPart> Gunship() {
    ModelBuilder heli;
    heli.Begin("Hull");
    heli.Wedge(TeamPaint, {1.6f, 3.8f, 1.9f}, {1.1f, 1.2f}, {0, 0, -0.3f}, 0.2f, {-90, 0, 0});
    heli.Ball(Screen, {1.1f, 1.1f, 2}, {0, 0.25f, -1.8f}, 8);
    heli.Wedge(Armor, {1, 3.6f, 0.9f}, {0.4f, 0.4f}, {0, 0.35f, 3.2f}, -0.2f, {90, 0, 0});
    heli.Wedge(TeamPaint, {0.16f, 1.7f, 1.1f}, {0.1f, 0.6f}, {0, 1.1f, 4.9f}, 0.4f);
    heli.Box(DarkSteel, {1.1f, 0.6f, 1.8f}, {0, 1, 0.3f});
    heli.Bar(White, {0.86f, 0.82f, 0.3f}, {0, 0.4f, 3.1f});
    for (const float side : Sides) {
        heli.Box(DarkArmor, {1.7f, 0.16f, 0.9f}, {side * 1.4f, 0, 0.2f}, {0, 0, side * -6});
        heli.Cylinder(DarkSteel, {0.6f, 1.7f, 0.6f}, {side * 1.7f, -0.35f, 0}, {90, 0, 0});
        heli.Cylinder(Red, {0.5f, 0.1f, 0.5f}, {side * 1.7f, -0.35f, -0.88f}, {90, 0, 0});
        heli.Cylinder(Steel, {0.44f, 0.9f, 0.44f}, {side * 0.62f, 0.95f, 1}, {78, side * 12, 0}, 1.2f, 7);
        heli.Bar(Seam, {0.05f, 0.9f, 0.06f}, {side * 0.8f, 0.05f, -0.5f});
        heli.Bar(Seam, {0.05f, 0.9f, 0.06f}, {side * 0.84f, 0.05f, 0.5f});
        heli.Bar(DarkSteel, {0.12f, 0.12f, 3}, {side * 0.8f, -1.3f, -0.2f});
        heli.Bar(DarkSteel, {0.1f, 0.6f, 0.1f}, {side * 0.72f, -1.05f, -0.9f}, {0, 0, side * 16});
        heli.Bar(DarkSteel, {0.1f, 0.6f, 0.1f}, {side * 0.72f, -1.05f, 0.6f}, {0, 0, side * 16});
    }
    heli.Bar(DarkSteel, {0.2f, 0.2f, 1.2f}, {0, -0.7f, -2.1f});
    heli.Mark("Muzzle", {0, -0.35f, -1.2f});
    heli.Begin("Rotor", {}, {0, 1.6f, 0.2f});
    heli.Cylinder(DarkSteel, {0.4f, 0.5f, 0.4f}, {0, -0.1f, 0});
    for (const float angle : {0.0f, 90.0f}) {
        heli.Bar(DarkSteel, {7.2f, 0.06f, 0.36f}, {0, 0.1f, 0}, {0, angle, 0});
    }
    heli.Begin("TailRotor", {}, {0.2f, 1.3f, 5});
    for (const float angle : {0.0f, 90.0f}) {
        heli.Bar(DarkSteel, {0.06f, 1.6f, 0.18f}, {0, 0, 0}, {angle, 0, 0});
    }
    return heli.Take();
}

std::vector<ModelPart> Bomber() {
    ModelBuilder plane;
    plane.Begin("Hull");
    plane.Wedge(Armor, {1.9f, 5.6f, 1.3f}, {1.5f, 1}, {0, 0.1f, 0.6f}, 0, {-90, 0, 0});
    plane.Wedge(DarkArmor, {1.5f, 1.6f, 1}, {0.5f, 0.4f}, {0, 0.1f, -3}, 0, {-90, 0, 0});
    plane.Wedge(Screen, {1, 0.5f, 1.2f}, {0.7f, 0.5f}, {0, 0.85f, -2}, 0.2f);
    for (const float side : Sides) {
        AddWing(plane, TeamPaint, side, 5, 3.6f, 1.3f, 2, {side * 0.6f, 0.1f, 0.2f}, 0.4f);
        AddWing(plane, Armor, side, 1.9f, 1.3f, 0.7f, 0.6f, {side * 0.3f, 0.4f, 3.6f}, 0.16f);
        plane.Bar(White, {0.4f, 0.32f, 1.7f}, {side * 4.4f, 0.1f, 1.72f});
        plane.Bar(Seam, {2.6f, 0.3f, 0.07f}, {side * 2.8f, 0.1f, 2.05f}, {0, side * -12, 0});
        for (const float x : {2.0f, 3.5f}) {
            plane.Box(Steel, {0.8f, 0.6f, 1.8f}, {side * x, -0.2f, 0.1f + x * 0.4f});
            AddEngine(plane, 0.66f, {side * x, -0.2f, 1.2f + x * 0.4f});
        }
    }
    plane.Wedge(TeamPaint, {0.2f, 1.9f, 1.7f}, {0.12f, 0.8f}, {0, 1.4f, 3.3f}, 0.7f);
    for (int bomb = 0; bomb < 3; ++bomb) {
        plane.Cylinder(Orange, {0.44f, 1, 0.44f}, {0, -0.7f, -1 + 1.3f * static_cast<float>(bomb)}, {-90, 0, 0}, 0.4f,
                       6);
    }
    plane.Mark("Muzzle", {0, -1, 0});
    return plane.Take();
}

std::vector<ModelPart> Missile() {
    ModelBuilder missile;
    missile.Begin("Hull");
    missile.Cylinder(White, {4.4f, 7, 4.4f}, {0, 3.5f, 0}, {}, 1, 12);
    missile.Cylinder(Red, {4.5f, 1, 4.5f}, {0, 6.5f, 0}, {}, 1, 12);
    missile.Cylinder(Red, {4.4f, 4.4f, 4.4f}, {0, 9.2f, 0}, {}, 0.06f, 12);
    missile.Cylinder(DarkSteel, {3, 1, 3}, {0, -0.4f, 0}, {}, 0.7f, 12);
    for (const float turn : {0.0f, 90.0f}) {
        missile.Bar(Red, {7.6f, 2.4f, 0.3f}, {0, 1.2f, 0}, {0, turn, 0});
    }
    return missile.Take();
}

std::vector<ModelPart> Parachute() {
    ModelBuilder chute;
    chute.Begin("Canopy");
    chute.Cylinder(White, {6.4f, 1.1f, 6.4f}, {0, 6.6f, 0}, {}, 0.55f, 10);
    chute.Cylinder(Orange, {3.6f, 0.5f, 3.6f}, {0, 7.2f, 0}, {}, 0.3f, 10);
    for (int line = 0; line < 4; ++line) {
        const float angle = 90 * static_cast<float>(line) + 45;
        chute.From({0, 2.2f, 0}, {0, angle, 0});
        chute.Bar(White, {0.06f, 4.6f, 0.06f}, {1.3f, 2, 0}, {0, 0, -32});
    }
    return chute.Take();
}

}  // namespace Ordovan::Content
