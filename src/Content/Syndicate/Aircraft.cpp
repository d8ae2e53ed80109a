/*
 * Puts together three aircraft that face -z, each from painted shapes added to a builder that is
 * emptied by Take at the end. Loops over Sides build the left and right halves at once: `side`
 * flips x and, where a shape is turned, its roll or yaw. Shapes and marks go to the part begun
 * last, so their order matters around each Begin. The gunship alone has parts besides its hull,
 * for its two rotors.
 */
#include "Content/Syndicate/Salvage.h"
#include "Content/Syndicate/Syndicate.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

constexpr Paint Jet{Color::Hex(0xFF8A3A), ModelFinish::Glow};

/// A wing without a tail: from the middle line at `at` outward, as long there as `root`. Its front edge is swept back.
void AddDelta(ModelBuilder& plane, const Paint& paint, float side, float span, float root, float tip, float sweep,
              const Vector3& at, float thickness) {
    // The wedge is made standing, with the span along y, and then rolled onto its side so that its
    // upper end becomes the wing tip. As shapes are placed by their middle, it moves out by half
    // the span: a span of 3.2 puts the middle 1.6 from the root.
    plane.Wedge(paint, {thickness, span, root}, {0.4f * thickness, tip}, at + Vector3(side * span / 2, 0, 0), sweep,
                {0, 0, side * -90});
}

// Blades are spread evenly, three of them at 0, 120 and 240 degrees. Each is pushed out by half
// its length and turned by the same angle, so its inner end stays on the axis.
void AddPropeller(ModelBuilder& craft, int blades, const Vector3& size, float height) {
    for (int blade = 0; blade < blades; ++blade) {
        const float angle = 360 * static_cast<float>(blade) / static_cast<float>(blades);
        craft.Bar(Iron, size, Rotation({0, angle, 0}) * Vector3(size.x / 2, height, 0), {0, angle, 0});
    }
}

}  // namespace

std::vector<ModelPart> DeltaStriker() {
    ModelBuilder plane;
    plane.Begin("Hull");
    // Pitched by -90 degrees, the upper end points forward and the height becomes the length: 5.6
    // around z 0.7 reaches from 3.5 to the nose at -2.1. The claws start at -1.9, just inside it.
    plane.Wedge(Ochre, {1.5f, 5.6f, 0.9f}, {0.8f, 0.5f}, {0, 0, 0.7f}, 0, {-90, 0, 0});
    // It has a forked nose.
    AddClaws(plane, 0.8f, 2, {0, 0, -1.9f});
    plane.Wedge(Screen, {0.7f, 0.5f, 1.5f}, {0.36f, 0.7f}, {0, 0.5f, -0.7f}, 0.2f);
    for (const float side : Sides) {
        AddDelta(plane, TeamPaint, side, 3.2f, 4.8f, 0.5f, 1.9f, {side * 0.3f, -0.05f, 1.2f}, 0.26f);
        plane.Wedge(TeamShade, {0.14f, 1.1f, 1}, {0.08f, 0.4f}, {side * 3.35f, 0.4f, 3.1f}, 0.3f, {0, 0, side * 16});
        plane.Box(Rust, {0.5f, 0.5f, 1.5f}, {side * 0.85f, 0.1f, -0.6f}, {0, side * -4, 0});
        plane.Cylinder(Tin, {0.24f, 1.9f, 0.24f}, {side * 1.8f, -0.3f, 1.6f}, {-90, 0, 0}, 0.3f, 6);
    }
    AddPatches(plane, 2, {1.7f, 1.2f}, {1.5f, 0.12f, 2.1f}, {}, 3);
    AddClawMark(plane, 1.3f, {-1.6f, 0.11f, 2.1f});
    AddEngineBlock(plane, 1.5f, {0, 0.36f, 1.7f});
    plane.Bar(Iron, {0.1f, 0.56f, 0.12f}, {0, 0.55f, -0.75f});
    for (const float side : Sides) {
        plane.Bar(Iron, {1.5f, 0.3f, 0.36f}, {side * 1.6f, -0.05f, 3.4f}, {0, side * -3, 0});
        plane.Bar(Tin, {0.3f, 0.3f, 2.4f}, {side * 0.5f, 0.3f, 0.6f});
        // Caps the tin tube from the first loop, whose front end is at z 0.65. This tip begins at
        // 0.7, so the two overlap a little and leave no gap.
        plane.Cylinder(Red, {0.26f, 0.4f, 0.26f}, {side * 1.8f, -0.3f, 0.5f}, {-90, 0, 0}, 0.1f, 6);
    }
    plane.Cylinder(Iron, {1.1f, 1, 1.1f}, {0, 0.05f, 3.7f}, {90, 0, 0}, 1.15f, 8);
    // The nozzle ends at z 4.2. The disc is centred there and stands out by 0.05, since two faces
    // in the same plane would flicker.
    plane.Cylinder(Jet, {0.9f, 0.1f, 0.9f}, {0, 0.05f, 4.2f}, {90, 0, 0}, 1, 8);
    plane.Wedge(TeamPaint, {0.16f, 1.4f, 1.5f}, {0.1f, 0.5f}, {0, 1.05f, 2.9f}, 0.7f);
    plane.Mark("Muzzle", {0, -0.2f, -3});
    return plane.Take();
}

std::vector<ModelPart> StingGunship() {
    ModelBuilder heli;
    heli.Begin("Hull");
    // A scorpion: claws before it, the tail raised over its back.
    heli.Wedge(TeamPaint, {1.9f, 3.4f, 1.5f}, {1, 0.8f}, {0, 0, -0.4f}, -0.15f, {-90, 0, 0});
    heli.Wedge(Screen, {1, 0.6f, 1.3f}, {0.6f, 0.6f}, {0, 0.6f, -1.3f}, 0.25f);
    // The tail is a chain of wedges whose pitch falls from 78 over 58 and 24 to -30 degrees, which
    // bends it from backward to upward and then forward again. Each starts about where the one
    // before ends, so moving one means moving those after it.
    heli.Wedge(Ochre, {1.2f, 1.8f, 1.1f}, {0.7f, 0.7f}, {0, 0.25f, 2}, 0.05f, {78, 0, 0});
    heli.Wedge(TeamPaint, {0.7f, 1.7f, 0.7f}, {0.45f, 0.45f}, {0, 0.85f, 3.5f}, 0, {58, 0, 0});
    heli.Wedge(Ochre, {0.45f, 1.3f, 0.45f}, {0.3f, 0.3f}, {0, 1.75f, 4.4f}, 0, {24, 0, 0});
    heli.Wedge(Bone, {0.3f, 1, 0.3f}, {0.04f, 0.04f}, {0, 2.55f, 4.4f}, 0, {-30, 0, 0});
    heli.Box(Rust, {0.9f, 0.5f, 1.6f}, {0, 0.95f, 0.5f});
    AddEngineBlock(heli, 1.2f, {0, 1.1f, 0.75f});
    AddPatches(heli, 2, {1.1f, 0.8f}, {0, 0.86f, 2}, {-12, 0, 0}, 5);
    for (const float side : Sides) {
        heli.Cylinder(Iron, {0.3f, 0.8f, 0.3f}, {side * 0.65f, 1, 1.5f}, {70, side * 24, 0}, 1.4f, 6);
    }
    AddClaws(heli, 1.5f, 2, {0, -0.35f, -1.5f});
    for (const float side : Sides) {
        // Ten degrees more than level, so the stub wings droop towards their tips.
        heli.Wedge(TeamPaint, {0.2f, 1.6f, 1.3f}, {0.14f, 0.7f}, {side * 1.6f, -0.05f, 0.2f}, 0.2f,
                   {0, 0, side * -100});
        for (int tube = 0; tube < 3; ++tube) {
            // Three tubes on a circle of radius 0.2 lie about 0.35 apart, just more than their
            // width of 0.3. The circle is not mirrored: the red tube is at +x on both sides, so
            // outermost on one and innermost on the other.
            const float angle = glm::radians(120.0f * static_cast<float>(tube));
            heli.Cylinder(tube == 0 ? Red : Tin, {0.3f, 1.7f, 0.3f},
                          {side * 2 + 0.2f * std::cos(angle), -0.45f + 0.2f * std::sin(angle), 0}, {-90, 0, 0}, 0.9f,
                          6);
        }
        heli.Bar(Iron, {0.12f, 0.12f, 2.4f}, {side * 0.9f, -1.2f, 0});
        heli.Bar(Iron, {0.1f, 0.7f, 0.1f}, {side * 0.75f, -0.95f, 0.1f}, {0, 0, side * 24});
    }
    // Must come before the rotor begins, or the muzzle would belong to the rotor.
    heli.Mark("Muzzle", {0, -0.35f, -1.4f});
    heli.Begin("Rotor", {}, {0, 1.6f, 0.3f});
    heli.Cylinder(Iron, {0.4f, 0.7f, 0.4f}, {0, -0.15f, 0}, {}, 1, 6);
    AddPropeller(heli, 3, {3.6f, 0.06f, 0.42f}, 0.1f);
    // Placed from the model, as it has no parent. It shares height and depth with the third tail
    // wedge and sits 0.3 to the side, clear of its half width of 0.225.
    heli.Begin("TailRotor", {}, {0.3f, 1.75f, 4.4f});
    // Both bars are centred on the axis, so two of them make four blades.
    for (const float angle : {0.0f, 90.0f}) {
        heli.Bar(Iron, {0.06f, 1.5f, 0.18f}, {0, 0, 0}, {angle, 0, 0});
    }
    return heli.Take();
}

std::vector<ModelPart> AttackDrone() {
    ModelBuilder plane;
    plane.Begin("Hull");
    // Nobody sits in it: all wing, bent like a bow.
    plane.Wedge(Ochre, {2.2f, 3.9f, 1.1f}, {1, 0.5f}, {0, 0.1f, -0.3f}, 0, {-90, 0, 0});
    plane.Ball(Screen, Vector3(0.8f), {0, -0.15f, -2.1f}, 7);
    AddClaws(plane, 1.3f, 1.9f, {0, 0.1f, -1.7f});
    for (const float side : Sides) {
        AddDelta(plane, TeamPaint, side, 3, 3.4f, 2, 1.2f, {side * 0.5f, 0.1f, 0}, 0.5f);
        // Continues the inner wing: that one runs from x 0.5 to 3.5 and ends 2 long, moved back by
        // 1.2, which is where and how long this one starts. Change both together.
        AddDelta(plane, TeamShade, side, 2.6f, 2, 0.4f, 2.1f, {side * 3.5f, 0.1f, 1.2f}, 0.3f);
        AddSpikes(plane, 3, {side * 1.8f, 0.1f, -1}, {side * 3.4f, 0.1f, -0.1f}, 0.8f, {-90, side * -24, 0});
        plane.Cylinder(Iron, {0.8f, 1.4f, 0.8f}, {side * 1.5f, 0.4f, 1.6f}, {90, 0, 0}, 1.2f, 7);
        plane.Cylinder(Jet, {0.78f, 0.1f, 0.78f}, {side * 1.5f, 0.4f, 2.3f}, {90, 0, 0}, 1, 7);
        plane.Wedge(TeamPaint, {0.16f, 1.2f, 1.1f}, {0.1f, 0.5f}, {side * 2.5f, 0.8f, 1.8f}, 0.4f, {0, 0, side * -20});
    }
    AddPatches(plane, 2, {2, 1.4f}, {-0.1f, 0.62f, 0.3f}, {-4, 0, 0}, 5);
    for (const float side : Sides) {
        AddClawMark(plane, 1.2f, {side * 2.3f, 0.36f, 0.8f});
        plane.Bar(Iron, {1.8f, 0.4f, 0.4f}, {side * 2.1f, 0.1f, 2.1f}, {0, side * -22, 0});
        // Covers the front of the engine, which runs from z 0.9 to 2.3, as the glowing disc covers
        // its rear.
        plane.Cylinder(Rubber, {0.66f, 0.04f, 0.66f}, {side * 1.5f, 0.4f, 0.88f}, {90, 0, 0}, 1, 7);
    }
    plane.Cylinder(Tin, {0.5f, 0.3f, 0.5f}, {0, 0.7f, -0.9f}, {}, 0.7f, 7);
    // One bomb, as large as it can lift.
    plane.Cylinder(Rust, {0.95f, 2.2f, 0.95f}, {0, -0.75f, 0.2f}, {-90, 0, 0}, 1, 8);
    // The bomb's body ends at z -0.9, exactly where this nose of the same width begins.
    plane.Cylinder(Yellow, {0.95f, 0.6f, 0.95f}, {0, -0.75f, -1.2f}, {-90, 0, 0}, 0.3f, 8);
    plane.Mark("Muzzle", {0, -1, 0});
    return plane.Take();
}

}  // namespace Ordovan::Content
