/*
 * Builds the models of aircraft, a missile and a parachute out of simple solids. Each public
 * function sets up a ModelBuilder, opens a part with Begin, adds pieces and hands the finished
 * parts over with Take; the helpers add groups of pieces to whichever part is open. The nose of an
 * aircraft points to -z, so a cylinder turned by -90 about x has its upper end in front, and one
 * turned by 90 has it behind. Pairs are made in a loop over Sides, whose sign mirrors x and the
 * turns about y and z.
 */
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

/// A white ring with a spot in it, on the upper side of a wing.
void AddRoundel(ModelBuilder& plane, float width, const Vector3& at, float lean = 0) {
    // All three discs share one middle. Each is smaller but 0.01 thicker than the one before, so
    // it stands 0.005 above it and their surfaces don't coincide.
    plane.Cylinder(White, {width, 0.02f, width}, at, {0, 0, lean}, 1, 12);
    plane.Cylinder(TeamDark, {0.7f * width, 0.03f, 0.7f * width}, at, {0, 0, lean}, 1, 10);
    plane.Cylinder(White, {0.3f * width, 0.04f, 0.3f * width}, at, {0, 0, lean}, 1, 8);
}

/// Glass over a seat, in its frame.
void AddCanopy(ModelBuilder& plane, const Vector3& size, const Vector3& at) {
    plane.Ball(Screen, size, at, 9);
    // At 0.16 of the length from the middle, the ball has only about 0.95 of its full width, the
    // root of 1 - 0.32 * 0.32. Hoops of 0.98 therefore stand a little out of the glass.
    for (const float share : {-0.16f, 0.16f}) {
        plane.Cylinder(DarkArmor, {0.98f * size.x, 0.07f, 0.98f * size.y}, at + Vector3(0, 0, share * size.z),
                       {90, 0, 0}, 1, 9);
    }
}

}  // namespace

std::vector<ModelPart> Fighter() {
    ModelBuilder plane;
    plane.Begin("Hull");
    plane.Wedge(Armor, {1.7f, 4.6f, 0.95f}, {1, 0.95f}, {0, 0, 1}, 0, {-90, 0, 0});
    plane.Wedge(Armor, {1, 1.8f, 0.95f}, {0.7f, 0.7f}, {0, 0, -2.1f}, 0.04f, {-90, 0, 0});
    plane.Wedge(White, {0.7f, 1.4f, 0.7f}, {0.08f, 0.08f}, {0, -0.04f, -3.6f}, 0.06f, {-90, 0, 0});
    plane.Wedge(TeamPaint, {0.66f, 4, 0.34f}, {0.4f, 0.16f}, {0, 0.56f, 1.6f}, 0, {90, 0, 0});
    AddCanopy(plane, {0.66f, 0.8f, 1.9f}, {0, 0.46f, -1.3f});
    for (const float side : Sides) {
        // The front edge of this wing runs from z = 1.2 - 1.75 = -0.55 at the root to 1.2 + 1.5 -
        // 0.45 = 2.25 at the tip: 2.8 back over a span of 3, about 43 degrees. The steel bar is
        // turned by nearly as much and has to follow when these numbers change.
        AddWing(plane, TeamPaint, side, 3, 3.5f, 0.9f, 1.5f, {side * 0.6f, -0.05f, 1.2f});
        // The front edge of the wing is bare, and its flaps are set off.
        plane.Bar(Steel, {3.3f, 0.14f, 0.2f}, {side * 2.05f, -0.04f, 0.84f}, {0, side * -42.5f, 0});
        plane.Bar(TeamDark, {1.5f, 0.2f, 0.4f}, {side * 1.6f, -0.05f, 2.9f}, {0, side * -4, 0});
        plane.Bar(TeamShade, {0.9f, 0.2f, 0.36f}, {side * 2.85f, -0.05f, 2.98f}, {0, side * -4, 0});
        AddRoundel(plane, 0.9f, {side * 1.9f, 0.08f, 2.05f});
        // The wing ends at x = 0.6 + 3 = 3.6, so this missile sits at its tip. The body reaches
        // forward to z = 1.65, where the red nose begins with a slight overlap.
        plane.Cylinder(White, {0.18f, 2.1f, 0.18f}, {side * 3.62f, -0.03f, 2.7f}, {-90, 0, 0}, 1, 6);
        plane.Cylinder(Red, {0.18f, 0.34f, 0.18f}, {side * 3.62f, -0.03f, 1.5f}, {-90, 0, 0}, 0.1f, 6);
        plane.Bar(White, {0.5f, 0.04f, 0.3f}, {side * 3.62f, -0.03f, 3.6f});
        AddWing(plane, DarkArmor, side, 1.1f, 0.9f, 0.4f, 0.4f, {side * 0.45f, 0.15f, -1.5f}, 0.14f);
        plane.Wedge(TeamPaint, {0.14f, 1.6f, 1.4f}, {0.1f, 0.6f}, {side * 0.78f, 1, 2.8f}, 0.5f, {0, 0, side * -16});
        plane.Bar(White, {0.16f, 0.22f, 0.9f}, {side * 1, 1.55f, 3.1f}, {0, 0, side * -16});
        AddEngine(plane, 0.84f, {side * 0.44f, 0, 3.7f});
        // Air for its engines.
        plane.Wedge(DarkArmor, {0.56f, 2.3f, 0.76f}, {0.46f, 0.62f}, {side * 0.82f, -0.05f, 0}, 0, {-90, 0, 0});
        plane.Bar(Rubber, {0.38f, 0.52f, 0.06f}, {side * 0.82f, -0.05f, -1.15f});
        plane.Cylinder(White, {0.2f, 1.7f, 0.2f}, {side * 1.7f, -0.32f, 1.4f}, {-90, 0, 0}, 0.4f, 6);
    }
    plane.Mark("Muzzle", {0, -0.2f, -3});
    return plane.Take();
}

std::vector<ModelPart> Gunship() {
    ModelBuilder heli;
    heli.Begin("Hull");
    heli.Wedge(TeamPaint, {1.8f, 3.8f, 1.8f}, {1.1f, 1.1f}, {0, 0, -0.3f}, 0.2f, {-90, 0, 0});
    // Two sit one behind the other.
    AddCanopy(heli, {0.95f, 0.95f, 1.5f}, {0, 0.25f, -2});
    AddCanopy(heli, {1, 1, 1.5f}, {0, 0.65f, -1});
    heli.Wedge(TeamPaint, {1.1f, 3.8f, 1}, {0.42f, 0.42f}, {0, 0.35f, 3.2f}, -0.2f, {90, 0, 0});
    heli.Wedge(TeamPaint, {0.16f, 1.8f, 1.2f}, {0.1f, 0.6f}, {0, 1.1f, 4.9f}, 0.4f);
    heli.Bar(TeamPaint, {1.9f, 0.1f, 0.6f}, {0, 0.45f, 4.5f});
    heli.Wedge(TeamShade, {1.2f, 0.7f, 2.3f}, {0.8f, 1.6f}, {0, 1.05f, 0.5f});
    heli.Bar(White, {0.92f, 0.88f, 0.3f}, {0, 0.4f, 2.6f});
    heli.Bar(White, {0.82f, 0.78f, 0.14f}, {0, 0.4f, 3.05f});
    for (const float side : Sides) {
        // Short wings, with rockets and missiles below.
        heli.Wedge(TeamPaint, {0.2f, 1.7f, 1.1f}, {0.14f, 0.7f}, {side * 1.6f, 0.05f, 0.2f}, 0.1f, {0, 0, side * -95});
        // The wing is turned by 95 degrees and not by 90, so it droops by 5. The roundel leans by
        // the same 5 to lie flat on it.
        AddRoundel(heli, 0.6f, {side * 1.35f, 0.19f, 0.25f}, side * -5);
        heli.Cylinder(DarkSteel, {0.62f, 1.7f, 0.62f}, {side * 1.55f, -0.38f, 0}, {90, 0, 0}, 1, 9);
        heli.Cylinder(Red, {0.5f, 0.1f, 0.5f}, {side * 1.55f, -0.38f, -0.88f}, {90, 0, 0}, 1, 8);
        for (const float up : {0.18f, -0.18f}) {
            heli.Cylinder(White, {0.2f, 1.4f, 0.2f}, {side * 2.34f, up - 0.1f, 0}, {-90, 0, 0}, 1, 6);
            heli.Cylinder(Orange, {0.2f, 0.26f, 0.2f}, {side * 2.34f, up - 0.1f, -0.82f}, {-90, 0, 0}, 0.1f, 6);
        }
        // An engine on each shoulder.
        heli.Cylinder(Armor, {0.62f, 1.9f, 0.62f}, {side * 0.72f, 1.02f, 0.6f}, {90, 0, 0}, 0.86f, 8);
        heli.Cylinder(Rubber, {0.5f, 0.04f, 0.5f}, {side * 0.72f, 1.02f, -0.36f}, {90, 0, 0}, 1, 8);
        heli.Cylinder(DarkSteel, {0.4f, 0.5f, 0.4f}, {side * 0.8f, 1.06f, 1.65f}, {78, side * 22, 0}, 1.15f, 7);
        heli.Bar(DarkSteel, {0.12f, 0.12f, 3}, {side * 0.8f, -1.3f, -0.2f});
        heli.Bar(DarkSteel, {0.1f, 0.6f, 0.1f}, {side * 0.72f, -1.05f, -0.9f}, {0, 0, side * 16});
        heli.Bar(DarkSteel, {0.1f, 0.6f, 0.1f}, {side * 0.72f, -1.05f, 0.6f}, {0, 0, side * 16});
    }
    heli.Ball(DarkSteel, Vector3(0.5f), {0, -0.55f, -2.2f}, 7);
    heli.Cylinder(Steel, {0.18f, 1.1f, 0.18f}, {0, -0.62f, -2.7f}, {-86, 0, 0}, 1, 6);
    heli.Mark("Muzzle", {0, -0.35f, -1.2f});
    // Positions count from the hub from here on. What spins has to be laid out around this point,
    // or it would wobble.
    heli.Begin("Rotor", {}, {0, 1.65f, 0.2f});
    heli.Cylinder(DarkSteel, {0.5f, 0.5f, 0.5f}, {0, -0.1f, 0}, {}, 0.7f, 7);
    for (const float angle : {0.0f, 90.0f}) {
        heli.Bar(DarkSteel, {7.2f, 0.06f, 0.38f}, {0, 0.1f, 0}, {0, angle, 0});
        // A bar's own angles turn it only about its middle, so its offset along the blade must be
        // turned as well. Without that, the tips meant for the blades at 90 degrees would stay on
        // those at 0.
        const Quaternion turn = Rotation({0, angle, 0});
        for (const float side : Sides) {
            heli.Bar(Yellow, {0.4f, 0.07f, 0.39f}, turn * Vector3(side * 3.3f, 0.1f, 0), {0, angle, 0});
            heli.Bar(Steel, {0.7f, 0.12f, 0.2f}, turn * Vector3(side * 0.45f, 0.1f, 0), {0, angle, 0});
        }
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
    plane.Wedge(Armor, {2.1f, 5.8f, 1.4f}, {1.5f, 1}, {0, 0.1f, 0.6f}, 0, {90, 0, 0});
    plane.Wedge(Armor, {2.05f, 1.4f, 1.35f}, {1.5f, 1}, {0, 0.08f, -2.9f}, 0, {-90, 0, 0});
    plane.Wedge(DarkArmor, {1.45f, 0.8f, 0.95f}, {0.5f, 0.4f}, {0, 0.04f, -3.95f}, 0, {-90, 0, 0});
    plane.Wedge(Screen, {1.3f, 0.5f, 1.3f}, {0.8f, 0.6f}, {0, 0.9f, -2.5f}, 0.2f);
    plane.Bar(Armor, {0.1f, 0.52f, 1}, {0, 0.92f, -2.6f});
    // A gunner looks out of its back.
    plane.Ball(Screen, {0.9f, 0.8f, 0.9f}, {0, 0.8f, 1}, 8);
    plane.Bar(DarkSteel, {0.3f, 0.08f, 1}, {0, 1.02f, 1.6f}, {10, 0, 0});
    plane.Wedge(TeamShade, {0.7f, 2.6f, 0.3f}, {0.4f, 0.2f}, {0, 0.7f, 2.7f}, 0, {90, 0, 0});
    for (const float side : Sides) {
        AddWing(plane, TeamPaint, side, 5.2f, 3.7f, 1.3f, 2, {side * 0.6f, 0.1f, 0.2f}, 0.42f);
        plane.Bar(Steel, {5.5f, 0.24f, 0.24f}, {side * 3.2f, 0.1f, -0.08f}, {0, side * -32, 0});
        plane.Bar(TeamDark, {2.3f, 0.3f, 0.5f}, {side * 2.2f, 0.1f, 2.12f}, {0, side * -9, 0});
        plane.Bar(TeamShade, {1.9f, 0.22f, 0.46f}, {side * 4.45f, 0.1f, 2.52f}, {0, side * -9, 0});
        plane.Bar(White, {0.32f, 0.28f, 1.6f}, {side * 5.3f, 0.1f, 2.1f});
        AddRoundel(plane, 1.2f, {side * 4.35f, 0.25f, 1.6f}, side * -1.5f);
        AddWing(plane, TeamPaint, side, 2.1f, 1.4f, 0.7f, 0.6f, {side * 0.3f, 0.4f, 3.7f}, 0.16f);
        for (const float x : {1.9f, 3.3f}) {
            // The outer engine sits farther back, as the swept wing does: z is 0.455 at x = 1.9
            // and 1.085 at x = 3.3.
            const float z = 0.45f * x - 0.4f;
            plane.Cylinder(Armor, {0.9f, 2.2f, 0.9f}, {side * x, 0.24f, z}, {90, 0, 0}, 0.85f, 9);
            plane.Cylinder(DarkSteel, {0.94f, 0.3f, 0.94f}, {side * x, 0.24f, z - 1.05f}, {90, 0, 0}, 1, 9);
            plane.Cylinder(Rubber, {0.7f, 0.04f, 0.7f}, {side * x, 0.24f, z - 1.21f}, {90, 0, 0}, 1, 9);
            AddEngine(plane, 0.7f, {side * x, 0.24f, z + 1.2f});
        }
    }
    plane.Wedge(TeamPaint, {0.22f, 2, 1.8f}, {0.12f, 0.8f}, {0, 1.45f, 3.4f}, 0.7f);
    plane.Bar(White, {0.26f, 0.3f, 1.1f}, {0, 2.1f, 3.8f});
    for (int bomb = 0; bomb < 3; ++bomb) {
        plane.Cylinder(Orange, {0.44f, 1, 0.44f}, {0, -0.75f, -1 + 1.3f * static_cast<float>(bomb)}, {-90, 0, 0}, 0.4f,
                       6);
    }
    plane.Mark("Muzzle", {0, -1, 0});
    return plane.Take();
}

// The body goes from y = 0 to 7, and the nose carries on to 11.4; only the nozzle reaches below
// zero, to -0.9. Two crossed bars make four fins, each standing out by (7.6 - 4.4) / 2 = 1.6.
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
    constexpr int Gores = 10;
    // Radius and height, from the rim up. The last ring keeps a radius of 0.3, so a small hole
    // stays open at the top.
    constexpr Vector2 Rings[] = {{3.3f, 6.2f}, {2.9f, 7.2f}, {1.8f, 8.1f}, {0.3f, 8.5f}};
    ModelBuilder chute(Grain::Cloth);
    chute.Begin("Canopy");
    // Sewn from strips of two colours, each a little puffed up, with shadow below.
    for (int gore = 0; gore < Gores; ++gore) {
        MeshData strip;
        for (const Vector2& ring : Rings) {
            for (const float edge : {0.0f, 0.5f, 1.0f}) {
                // The last edge of a strip has the same angle as the first edge of the next, so
                // they meet though they share no vertices. Only the middle is pushed out, by 6
                // percent: for gore 3 it lies at 36 * 3.5 = 126 degrees.
                const float angle = glm::radians(360.0f / Gores * (static_cast<float>(gore) + edge));
                const float reach = ring.x * (edge == 0.5f ? 1.06f : 1);
                strip.Vertices.push_back({{std::sin(angle) * reach, ring.y, std::cos(angle) * reach}});
            }
        }
        // A ring has three vertices, the strip twelve. `at` takes the values 0, 1, 3, 4, 6 and 7:
        // the step of 2 skips the last vertex of a ring, which has no next one beside it, and the
        // limit leaves out the top ring, which has none above.
        for (std::uint32_t at = 0; at + 4 < strip.Vertices.size(); at += at % 3 == 1 ? 2 : 1) {
            strip.Indices.insert(strip.Indices.end(), {at, at + 1, at + 3, at + 1, at + 4, at + 3});
        }
        chute.Add(gore % 2 ? TeamPaint : White, strip, Matrix4(1));
        // Swapping two corners of each triangle turns its face inward. The outer cloth has to be
        // added before this, while the indices still face outward; the second copy then lies 0.05
        // lower as a lining.
        for (std::size_t i = 0; i < strip.Indices.size(); i += 3) {
            std::swap(strip.Indices[i], strip.Indices[i + 1]);
        }
        chute.Add(gore % 2 ? TeamDark : DarkConcrete, strip, Pose({0, -0.05f, 0}));
    }
    for (int line = 0; line < Gores; line += 2) {
        const float angle = 360.0f / Gores * static_cast<float>(line);
        // Every second strip gets a line, and all of them start on the axis at a height of 2.6.
        // Tilted by 42 degrees, a length of 4.9 rises by 3.64 and reaches out by 3.28, which
        // brings it to the rim with its radius of 3.3 and height of 6.2.
        chute.From({0, 2.6f, 0}, {0, angle, 0});
        chute.Bar(White, {0.05f, 4.9f, 0.05f}, {0, 1.85f, 1.65f}, {42, 0, 0});
    }
    return chute.Take();
}

}  // namespace Ordovan::Content
