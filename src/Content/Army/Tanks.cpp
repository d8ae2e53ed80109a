/*
 * Builds two tanks, a self-propelled gun and a flat badge out of simple shapes. The three vehicles
 * follow one order, because pieces join the part begun last: the hull with its bands and fittings,
 * then the treads, then the turret with its fittings, and at last the barrel, which hangs from the
 * turret and turns with it. Places count from the origin of the present part, so a piece moved to
 * another part needs new numbers. Forward is -z.
 */
#include <string_view>

#include "Content/Army/Fittings.h"
#include "Content/Army/RunningGear.h"
#include "Content/Army/Vehicles.h"
#include "Content/Paints.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

// Leaves the turret as the present part and has no guns yet, so that a caller can still add to the
// turret before the barrel begins.
ModelBuilder HeavyShape() {
    constexpr Tracks Running{.Gauge = 4.5f, .Width = 1.4f, .Length = 7.6f, .Height = 1.6f};
    ModelBuilder tank;
    tank.Begin("Hull");
    AddTrackBands(tank, Running);
    tank.Wedge(Armor, {3.5f, 1.2f, 7.2f}, {3.4f, 5}, {0, 1.6f, 0.1f}, 0.6f);
    for (const float side : Sides) {
        // Guards over the tracks, in steps, with plates that hang down before them.
        tank.Box(Armor, {1.5f, 0.24f, 6.9f}, {side * 2.27f, 1.84f, 0.1f});
        tank.Wedge(Armor, {1.5f, 0.5f, 0.9f}, {1.5f, 0.2f}, {side * 2.27f, 1.72f, -3.6f}, 0.35f);
        for (int plate = 0; plate < 4; ++plate) {
            // Plates of 1.62 every 1.75 leave gaps of 0.13. They run from front to back, so plate
            // 1, at z -0.8, is the second and shows the team.
            const float z = -2.55f + 1.75f * static_cast<float>(plate);
            tank.Bar(plate == 1 ? TeamPaint : DarkArmor, {0.18f, 0.95f, 1.62f}, {side * 3.06f, 1.42f, z},
                     {0, 0, side * 5});
        }
        tank.Plate(DarkSteel, {0.95f, 0.34f, 1.5f}, {side * 2.3f, 2.1f, -1.5f});
        tank.Plate(DarkArmor, {1, 0.4f, 2}, {side * 2.3f, 2.12f, 2.2f});
        tank.Cylinder(Steel, {0.46f, 1.3f, 0.46f}, {side * 1.35f, 2.05f, 3.75f}, {78, 0, 0}, 1.15f, 8);
        tank.Bar(DarkSteel, {0.3f, 0.34f, 0.3f}, {side * 1, 1.25f, -3.65f});
    }
    AddHeadlights(tank, 1.55f, {0, 1.55f, -3.72f});
    // Blocks that blow up in place of the armour, in two rows across the bow.
    for (int block = 0; block < 8; ++block) {
        // Block 5 is the second in the upper row: x is 0.82 * (1 - 1.5) = -0.41, y 2.12 and z
        // -2.38. The rows lie 0.69 apart along the slope, just more than the depth of a block,
        // 0.68, so they do not cut into each other. The row must be divided as an integer before
        // the cast, or block 5 would land at row 1.25.
        const float x = 0.82f * (static_cast<float>(block % 4) - 1.5f);
        const float row = static_cast<float>(block / 4);
        tank.Plate(DarkArmor, {0.74f, 0.2f, 0.68f}, {x, 1.82f + 0.3f * row, -3 + 0.62f * row}, {-27, 0, 0});
    }
    for (const float x : {-0.85f, 0.85f}) {
        tank.Cylinder(Steel, {1.5f, 0.18f, 1.5f}, {x, 2.27f, 2.6f}, {}, 0.94f, 12);
        tank.Cylinder(Rubber, {1.2f, 0.04f, 1.2f}, {x, 2.37f, 2.6f}, {}, 1, 12);
        // Each bar runs through the middle, so three of them, 60 degrees apart, make six blades.
        // Housing, dark disc and blades each end a little higher than the one before, or they
        // would be hidden.
        for (const float turn : {20.0f, 80.0f, 140.0f}) {
            tank.Bar(Steel, {1.16f, 0.05f, 0.18f}, {x, 2.4f, 2.6f}, {0, turn, 0});
        }
    }
    // This begins parts of its own, so whatever belongs to the hull has to be added above it.
    AddTreads(tank, Running);

    // The hull is 1.2 high around 1.6, so its deck is at 2.2, and heights in the turret count from
    // there. The ring below starts at -0.02, sunk slightly into the deck so that no gap shows.
    tank.Begin("Turret", {}, {0, 2.2f, -0.3f});
    tank.Cylinder(DarkSteel, {3.5f, 0.2f, 3.5f}, {0, 0.08f, 0.2f}, {}, 1, 12);
    tank.Wedge(TeamPaint, {3.9f, 1.15f, 4}, {2.9f, 2.9f}, {0, 0.7f, 0.3f}, 0.25f);
    for (const float side : Sides) {
        // Cheeks that stand out before it.
        tank.Wedge(TeamPaint, {1.3f, 0.95f, 1.5f}, {0.9f, 0.7f}, {side * 1.35f, 0.66f, -1.75f}, 0.35f,
                   {0, side * 14, 0});
        for (int block = 0; block < 3; ++block) {
            // The turret's wall leans inward by 0.5 over a height of 1.15, about 23 degrees, and
            // the blocks take the same slope to lie flat on it.
            tank.Bar(DarkArmor, {0.16f, 0.68f, 0.9f}, {side * 1.78f, 0.74f, -0.55f + 1 * static_cast<float>(block)},
                     {0, 0, side * 23});
        }
    }
    tank.Box(DarkArmor, {3, 0.75f, 1.1f}, {0, 0.72f, 2.7f});
    tank.Bar(DarkSteel, {2.7f, 0.08f, 0.9f}, {0, 1.12f, 2.7f});
    // A cupola, a periscope, and the lid of the magazine between them.
    tank.Cylinder(DarkArmor, {1.25f, 0.36f, 1.25f}, {0.78f, 1.42f, 0.5f}, {}, 0.86f, 10);
    tank.Cylinder(DarkSteel, {0.85f, 0.1f, 0.85f}, {0.78f, 1.64f, 0.5f}, {}, 1, 10);
    tank.Box(DarkSteel, {0.5f, 0.42f, 0.6f}, {-0.85f, 1.46f, -0.5f});
    tank.Plate(DarkArmor, {1, 0.1f, 1.2f}, {-0.7f, 1.3f, 0.9f});
    return tank;
}

/// Two of them, side by side.
void AddHeavyGuns(ModelBuilder& tank) {
    // Both guns are in one part and so are raised together. The turn by -90 about x points a
    // cylinder's upper end towards -z, so the taper below narrows towards the muzzle.
    tank.Begin("Barrel", "Turret", {0, 0.72f, -1.9f});
    tank.Box(DarkArmor, {1.9f, 0.9f, 0.9f}, {0, 0, 0});
    for (const float side : Sides) {
        const float x = side * 0.52f;
        tank.Cylinder(DarkArmor, {0.68f, 0.8f, 0.68f}, {x, 0, -0.7f}, {-90, 0, 0}, 0.85f, 9);
        tank.Cylinder(Steel, {0.46f, 3.6f, 0.46f}, {x, 0, -2}, {-90, 0, 0}, 0.84f, 9);
        tank.Cylinder(Steel, {0.56f, 0.8f, 0.56f}, {x, 0, -2.2f}, {-90, 0, 0}, 0.94f, 9);
        tank.Box(DarkSteel, {0.74f, 0.5f, 0.62f}, {x, 0, -3.8f});
        // A dark disc for the bore. The box behind it ends at -3.8 - 0.31 = -4.11, where the disc
        // starts, so it stands out by 0.02; farther back the box would hide it.
        tank.Cylinder(Rubber, {0.32f, 0.02f, 0.32f}, {x, 0, -4.12f}, {-90, 0, 0}, 1, 8);
    }
    // One mark serves both guns: it lies midway between them, 0.52 from either, and just ahead of
    // the bores.
    tank.Mark("Muzzle", {0, 0, -4.2f});
}

}  // namespace

std::vector<ModelPart> MediumTank() {
    constexpr Tracks Running{.Gauge = 3.2f, .Width = 1, .Length = 5.9f, .Height = 1.2f};
    ModelBuilder tank;
    tank.Begin("Hull");
    // The guards above the tracks have to clear the cleats: these reach 1.2 + 0.06 = 1.26, and the
    // guards start at 1.4 - 0.08 = 1.32. A greater Height needs higher guards.
    AddTrackBands(tank, Running);
    tank.Wedge(Armor, {2.4f, 0.95f, 5.7f}, {2.4f, 3.7f}, {0, 1.24f, 0}, 0.5f);
    for (const float side : Sides) {
        tank.Box(DarkArmor, {1.1f, 0.16f, 5.1f}, {side * 1.63f, 1.4f, 0.25f});
        tank.Wedge(DarkArmor, {1.1f, 0.4f, 0.7f}, {1.1f, 0.14f}, {side * 1.63f, 1.3f, -2.5f}, 0.28f);
        // Half of each track is covered.
        tank.Bar(TeamShade, {0.12f, 0.5f, 3.6f}, {side * 2.16f, 1.2f, 0.7f}, {0, 0, side * 5});
        // The side shifts these along z, to -0.25 on the left and -0.75 on the right, so that the
        // tank is not a mirror image of itself.
        tank.Plate(TeamPaint, {0.8f, 0.34f, 1.3f}, {side * 1.62f, 1.62f, -0.5f - 0.25f * side});
        tank.Bar(DarkSteel, {0.16f, 0.22f, 0.3f}, {side * 0.7f, 0.95f, -2.85f});
        tank.Cylinder(DarkSteel, {0.3f, 0.7f, 0.3f}, {side * 0.85f, 1.5f, 2.75f}, {80, 0, 0}, 1.15f, 7);
    }
    // Spare links on the bow.
    for (int link = 0; link < 4; ++link) {
        // The links lie at x -0.75, -0.25, 0.25 and 0.75, evenly about the middle, with gaps of
        // 0.06.
        tank.Bar(DarkSteel, {0.44f, 0.14f, 0.36f}, {0.5f * static_cast<float>(link) - 0.75f, 1.44f, -2.15f},
                 {-24, 0, 0});
    }
    AddHeadlights(tank, 0.98f, {0, 1.3f, -2.62f});
    tank.Plate(DarkArmor, {2.1f, 0.2f, 1.5f}, {0, 1.76f, 1.8f});
    AddGrille(tank, {1.7f, 1.2f}, 5, {0, 1.88f, 1.8f});
    AddStowage(tank, 1.9f, {-1.62f, 1.48f, 1.9f}, 90);
    tank.Box(Steel, {0.5f, 0.3f, 1.5f}, {1.62f, 1.62f, 1.8f});
    AddTreads(tank, Running);

    tank.Begin("Turret", {}, {0, 1.72f, -0.35f});
    tank.Cylinder(DarkSteel, {2.5f, 0.14f, 2.5f}, {0, 0.05f, 0}, {}, 1, 12);
    tank.Wedge(TeamPaint, {2.9f, 0.82f, 2.7f}, {2, 1.8f}, {0, 0.5f, 0.1f}, 0.2f);
    for (const float side : Sides) {
        tank.Wedge(TeamPaint, {1, 0.68f, 1.1f}, {0.6f, 0.5f}, {side * 0.92f, 0.45f, -1.25f}, 0.25f, {0, side * 16, 0});
        AddSmokeTubes(tank, side, {side * 1.28f, 0.78f, -0.5f});
    }
    // A bustle with what does not fit inside.
    tank.Box(DarkArmor, {2.2f, 0.5f, 0.9f}, {0, 0.5f, 1.75f});
    AddStowage(tank, 2, {0, 0.72f, 1.8f});
    AddHatch(tank, TeamDark, 0.8f, {0.48f, 0.92f, 0.35f});
    AddHatch(tank, TeamShade, 0.6f, {-0.5f, 0.92f, 0.5f});
    // The roof is at 0.5 + 0.41 = 0.91, and the marking is placed 0.015 above it, since two
    // surfaces in the same plane would flicker.
    AddMarking(tank, 0.5f, {-0.5f, 0.925f, -0.35f});
    tank.Box(DarkSteel, {0.3f, 0.26f, 0.34f}, {0.55f, 1.02f, -0.4f});
    AddAntenna(tank, 1.9f, {-0.95f, 0.75f, 1.5f});
    tank.Begin("Barrel", "Turret", {0, 0.5f, -1.3f});
    tank.Wedge(DarkArmor, {1, 0.72f, 0.7f}, {0.8f, 0.5f}, {0, 0, 0});
    AddGun(tank, 0.38f, 3.1f, {0, 0, -0.2f});
    // This counts from the barrel. With the turret facing forward and the barrel level, it is at y
    // 1.72 + 0.5 = 2.22 and z -0.35 - 1.3 - 3.5 = -5.15 in the tank.
    tank.Mark("Muzzle", {0, 0, -3.5f});
    return tank.Take();
}

std::vector<ModelPart> HeavyTank() {
    // The turret is still the present part here, so marking and antennas turn with it. The guns
    // come last, as they begin the barrel.
    ModelBuilder tank = HeavyShape();
    AddMarking(tank, 0.7f, {0.1f, 1.3f, -0.65f});
    AddAntenna(tank, 2.2f, {-1.2f, 1.1f, 2.6f});
    AddAntenna(tank, 1.7f, {1.25f, 1.1f, 2.8f});
    AddHeavyGuns(tank);
    return tank.Take();
}

std::vector<ModelPart> DecoyBadge() {
    // The dots spell the name of the part, brackets included. Every row must hold 25 characters
    // and there must be 5 rows, as the loops below count on both and [] on a string_view checks no
    // bounds.
    constexpr std::string_view Rows[] = {"##.##..###..##.###.#.#.##",  //
                                         "#..#.#.#...#...#.#.#.#..#",  //
                                         "#..#.#.##..#...#.#..#...#",  //
                                         "#..#.#.#...#...#.#..#...#",  //
                                         "##.##..###..##.###..#..##"};
    constexpr float Dot = 0.3f;
    ModelBuilder badge;
    badge.Begin("[DECOY]");
    for (int row = 0; row < 5; ++row) {
        for (int column = 0; column < 25; ++column) {
            if (Rows[row][static_cast<std::size_t>(column)] == '#') {
                // Dots are as large as their spacing, so neighbours join into strokes. Column 12
                // of row 2 is at the origin and column 0 of row 0 at (-3.6, 0.6), since rows count
                // downwards while y grows upwards. The text reads the right way round from the +z
                // side and mirrored from the other.
                badge.Bar(White, {Dot, Dot, 0.1f},
                          {Dot * static_cast<float>(column - 12), Dot * static_cast<float>(2 - row), 0});
            }
        }
    }
    return badge.Take();
}

std::vector<ModelPart> Artillery() {
    constexpr Tracks Running{.Gauge = 3.1f, .Width = 0.95f, .Length = 6.4f, .Height = 1.15f};
    ModelBuilder gun;
    gun.Begin("Hull");
    AddTrackBands(gun, Running);
    gun.Wedge(Armor, {2.4f, 0.8f, 6.2f}, {2.4f, 5}, {0, 1.2f, 0}, 0.35f);
    for (const float side : Sides) {
        gun.Box(DarkArmor, {1.05f, 0.16f, 5.6f}, {side * 1.58f, 1.36f, 0.2f});
        gun.Bar(TeamShade, {0.12f, 0.46f, 4.4f}, {side * 2.08f, 1.18f, 0.4f}, {0, 0, side * 5});
        // Spades that dig in behind it.
        gun.Box(Yellow, {0.4f, 0.32f, 2}, {side * 1.05f, 1.05f, 3.7f}, {-24, 0, 0});
        gun.Wedge(DarkSteel, {1.1f, 0.9f, 0.2f}, {1.1f, 0.3f}, {side * 1.05f, 0.6f, 4.6f}, 0, {-14, 0, 0});
        // Shells, ready at its side.
        for (int shell = 0; shell < 3; ++shell) {
            // Shell 1 lies at z 1.2. Its tip is centred 0.4 ahead, where it overlaps the case by
            // 0.01, and the strong taper points it forward. With a radius of 0.17 the shells rest
            // on the guard, whose top is at 1.44.
            const Vector3 at(side * 1.6f, 1.62f, 0.3f + 0.9f * static_cast<float>(shell));
            gun.Cylinder(Olive, {0.34f, 0.6f, 0.34f}, at, {-90, 0, 0}, 1, 7);
            gun.Cylinder(Orange, {0.34f, 0.22f, 0.34f}, at - Vector3(0, 0, 0.4f), {-90, 0, 0}, 0.2f, 7);
        }
    }
    gun.Wedge(TeamPaint, {2.7f, 0.95f, 1.9f}, {2.2f, 1.1f}, {0, 2, -1.85f}, 0.2f);
    gun.Bar(Screen, {1.6f, 0.3f, 0.1f}, {0, 2.08f, -2.56f}, {-30, 0, 0});
    AddHatch(gun, TeamDark, 0.7f, {-0.5f, 2.48f, -1.65f});
    AddMarking(gun, 0.42f, {0.45f, 2.49f, -1.65f});
    AddHeadlights(gun, 1, {0, 1.3f, -2.95f});
    AddGrille(gun, {1.9f, 0.7f}, 3, {0, 1.64f, -0.55f});
    AddTreads(gun, Running);

    gun.Begin("Turret", {}, {0, 1.6f, 1});
    gun.Cylinder(DarkSteel, {2.4f, 0.3f, 2.4f}, {0, 0.15f, 0}, {}, 1, 12);
    for (const float side : Sides) {
        gun.Wedge(TeamPaint, {0.4f, 1.8f, 2.3f}, {0.36f, 1}, {side * 0.98f, 1.1f, 0});
        // These pins share their axis, y 1.45 and z 0, with the origin of the barrel, so the gun
        // appears to swing on them. Move both together.
        gun.Cylinder(Steel, {0.7f, 0.3f, 0.7f}, {side * 1.16f, 1.45f, 0}, {0, 0, 90}, 1, 9);
        gun.Wedge(Armor, {1.1f, 1.5f, 0.2f}, {0.7f, 0.2f}, {side * 0.95f, 1.15f, -1.1f}, 0.3f, {0, side * -16, 0});
    }
    gun.Box(DarkArmor, {1.6f, 0.14f, 1.2f}, {0, 0.4f, 1.5f});
    // The barrel rests raised by 32 degrees, and its pieces are laid out as if it were level. The
    // mark at -6 thus ends up 3.18 above the pins and 5.09 ahead of them.
    gun.Begin("Barrel", "Turret", {0, 1.45f, 0}, {32, 0, 0});
    gun.Box(DarkArmor, {1, 0.95f, 2}, {0, 0, 0.5f});
    gun.Box(DarkSteel, {0.74f, 0.74f, 0.5f}, {0, 0, 1.6f});
    gun.Cylinder(Steel, {0.56f, 5.6f, 0.56f}, {0, 0, -2.9f}, {-90, 0, 0}, 0.78f, 10);
    gun.Cylinder(TeamPaint, {0.62f, 0.5f, 0.62f}, {0, 0, -3.6f}, {-90, 0, 0}, 0.96f, 10);
    for (const float side : Sides) {
        gun.Cylinder(DarkSteel, {0.26f, 2.8f, 0.26f}, {side * 0.2f, 0.42f, -1.4f}, {-90, 0, 0}, 1, 7);
    }
    // Two blocks with a gap of 0.15, in which the tube shows. The tube ends at -5.7, inside the
    // front block, which covers its open end.
    gun.Box(DarkSteel, {1, 0.55f, 0.3f}, {0, 0, -5.3f});
    gun.Box(DarkSteel, {0.9f, 0.5f, 0.3f}, {0, 0, -5.75f});
    gun.Mark("Muzzle", {0, 0, -6});
    return gun.Take();
}

}  // namespace Ordovan::Content
