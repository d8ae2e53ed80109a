/*
 * Puts together three gun positions, a wall and a mine. The gun positions start from the builder
 * that Yard returns and stand on Floor; then comes a Turret, and a Barrel that hangs on it, so
 * that the gun follows the turret's turns. Each part counts from its own place, so heights start
 * again at zero after Begin. The muzzle is marked last, while Barrel is still the current part,
 * and so moves with it. The wall and the mine have a single Body.
 */
#include "Content/Buildings/Masonry.h"
#include "Content/Syndicate/Salvage.h"
#include "Content/Syndicate/Syndicate.h"

namespace Ordovan::Content {

using namespace Engine;

std::vector<ModelPart> SniperNest() {
    ModelBuilder nest = Yard(2, 2);
    // A platform on stilts, with a ladder and a sail over it.
    AddMound(nest, DarkEarth, {9, 1.6f, 9}, {0, Floor - 0.1f, 0});
    AddLattice(nest, Timber, 5.6f, 3.6f, 8, {0, Floor, 0});
    nest.Box(Rust, {5.6f, 0.4f, 5.6f}, {0, 8.5f, 0}, {0, 4, 0});
    AddPatches(nest, 3, {5.4f, 1.7f}, {0, 9.3f, -2.9f}, {-80, 0, 0}, 2);
    for (const float side : Sides) {
        nest.Wedge(side < 0 ? TeamPaint : Tin, {0.3f, 1.6f, 5.4f}, {0.2f, 4.6f}, {side * 2.9f, 9.3f, 0}, 0,
                   {0, 0, side * -10});
        nest.Bar(Timber, {0.24f, 9, 0.24f}, {side * 0.7f, 4.4f, -3.9f}, {8, 0, 0});
    }
    for (int rung = 0; rung < 6; ++rung) {
        // Rungs rise from 1.4 to 7.65. They move back by 0.14 for each unit of height, which is
        // the slope of rails tilted by 8 degrees; a new tilt needs a new factor. The alternating
        // roll makes them look nailed on by hand.
        const float up = 1.4f + 1.25f * static_cast<float>(rung);
        nest.Bar(Timber, {1.5f, 0.16f, 0.16f}, {0, up, -4.4f + 0.14f * up}, {0, 0, rung % 2 ? 4.0f : -5.0f});
    }
    nest.Wedge(TeamPaint, {5.4f, 1.5f, 0.3f}, {4.4f, 0.2f}, {0, 9.3f, 2.9f}, 0, {10, 0, 0});
    AddSpikes(nest, 4, {-2.4f, 8.4f, 3}, {2.4f, 8.4f, 3}, 1.5f, {110, 0, 0});
    AddSpikes(nest, 4, {-2.4f, 8.4f, -3}, {2.4f, 8.4f, -3}, 1.5f, {-110, 0, 0});
    nest.Bar(Lamp, {0.5f, 0.5f, 0.5f}, {2.6f, 7.9f, -2.6f});

    // The platform is 0.4 thick around 8.5, so its upper side, and the turret's zero, is at 8.7.
    nest.Begin("Turret", {}, {0, 8.7f, 0});
    nest.Cylinder(Iron, {0.7f, 1.5f, 0.7f}, {0, 0.7f, 0}, {}, 0.6f, 6);
    nest.Wedge(TeamPaint, {2.6f, 1.5f, 0.24f}, {1.8f, 0.24f}, {0, 1.9f, -0.6f}, 0.2f);
    // The roof turns along with who aims under it.
    for (const float side : Sides) {
        nest.Bar(Timber, {0.2f, 3.2f, 0.2f}, {side * 1.5f, 2.2f, 1.1f});
    }
    nest.Wedge(TeamPaint, {4.6f, 1.2f, 4.4f}, {0.6f, 1.2f}, {0, 4.2f, 0.4f}, 0.6f);
    // Given from the turret, which puts the barrel's pivot at a height of 10.7.
    nest.Begin("Barrel", "Turret", {0, 2, -0.4f});
    nest.Box(Iron, {0.7f, 0.6f, 1.8f}, {0, 0, 0.3f});
    AddFlaredGun(nest, 0.34f, 4.6f, {0, 0, -0.4f});
    nest.Cylinder(Tin, {0.36f, 1.2f, 0.36f}, {0, 0.5f, 0}, {-90, 0, 0}, 1.3f, 6);
    nest.Mark("Muzzle", {0, 0, -5.1f});
    return nest.Take();
}

std::vector<ModelPart> CamouflagedBunker() {
    ModelBuilder bunker = Yard(2, 2);
    // Half under the ground, half under nets.
    AddMound(bunker, DarkEarth, {14, 2.6f, 14}, {0, Floor - 0.1f, 0}, 0.7f, 11);
    AddMound(bunker, Olive, {11, 0.8f, 11}, {0, Floor + 2.3f, 0}, 0.8f, 9);
    for (int branch = 0; branch < 9; ++branch) {
        // Nine steps of 40 degrees close the circle. The same angle turns both the place and the
        // wedge itself, so the branches stand alike around the middle. Every third one is green.
        const float angle = 40 * static_cast<float>(branch) + 13;
        bunker.Wedge(branch % 3 ? Olive : Green, {1.3f, 2.2f, 1.3f}, Vector2(0.1f),
                     Rotation({0, angle, 0}) * Vector3(0, 2.6f, 5.2f), 0, {34, angle, 0});
    }
    for (int log = 0; log < 5; ++log) {
        // Five logs side by side, at x from -4 to 4 in steps of 2.
        bunker.Cylinder(Timber, {0.8f, 5.4f, 0.8f}, {2 * static_cast<float>(log) - 4, 1.6f, -5.5f}, {28, 0, 0}, 0.9f,
                        6);
    }
    bunker.Begin("Turret", {}, {0, 3.3f, 0});
    bunker.Cylinder(Iron, {6.4f, 0.5f, 6.4f}, {0, 0.2f, 0}, {}, 1, 9);
    // Laid down by the pitch of -90 degrees, with the narrow end in front: it reaches from z 2.8
    // to -2.8. The barrel's block, around -2.3, is sunk into that front and covers the joint.
    bunker.Wedge(TeamPaint, {5.6f, 5.6f, 1.9f}, {3.4f, 0.9f}, {0, 1.2f, 0}, -0.3f, {-90, 0, 0});
    AddPatches(bunker, 3, {4, 2.4f}, {0, 2.18f, 1.2f}, {-6, 0, 0}, 6);
    AddSpikes(bunker, 4, {-2, 1, 2.8f}, {2, 1, 2.8f}, 1.6f, {60, 0, 0});
    for (const float side : Sides) {
        bunker.Wedge(Rust, {0.4f, 1.7f, 4}, {0.3f, 2.8f}, {side * 2.8f, 1.1f, 0.4f}, 0, {0, side * 10, side * -8});
    }
    bunker.Begin("Barrel", "Turret", {0, 1.2f, -2.3f});
    bunker.Box(Iron, {1.9f, 1.2f, 1.2f}, {0, 0, 0});
    AddFlaredGun(bunker, 0.85f, 6.2f, {0, 0, -0.3f});
    bunker.Mark("Muzzle", {0, 0, -6.8f});
    return bunker.Take();
}

std::vector<ModelPart> FlakEmplacement() {
    ModelBuilder pit = Yard(2, 2);
    AddMound(pit, DarkEarth, {12.6f, 1.4f, 12.6f}, {0, Floor - 0.1f, 0}, 0.84f, 10);
    for (int plate = 0; plate < 8; ++plate) {
        const float angle = 45 * static_cast<float>(plate) + 22;
        // The foot of one plate, which its spike shares. Eight steps of 45 degrees close the ring,
        // and odd plates are rust and 0.3 higher, for an uneven rim.
        const Vector3 out = Rotation({0, angle, 0}) * Vector3(0, 0, 4.9f);
        pit.Wedge(plate % 2 ? Rust : TeamPaint, {3.4f, 2.2f + 0.3f * static_cast<float>(plate % 2), 0.4f}, {2.9f, 0.2f},
                  out + Vector3(0, 2.4f, 0), 0, {14, angle, 0});
        AddSpikes(pit, 1, out + Vector3(0, 2.2f, 0), out, 1.9f, {62, angle, 0});
    }
    AddDrum(pit, Red, {-5.9f, Floor, -5.2f}, 0.8f);
    pit.Box(Olive, {1.8f, 1, 1.2f}, {5.4f, Floor + 0.5f, -5.6f}, {0, 24, 0});

    pit.Begin("Turret", {}, {0, 1.8f, 0});
    pit.Cylinder(Iron, {4.4f, 0.5f, 4.4f}, {0, 0.2f, 0}, {}, 1, 8);
    for (const float side : Sides) {
        pit.Wedge(TeamPaint, {0.4f, 3.2f, 2.8f}, {0.4f, 1.4f}, {side * 1.7f, 1.9f, 0.2f});
    }
    pit.Box(Hide, {1, 0.4f, 1.2f}, {0, 1.2f, 1.9f});
    // Four long barrels, spread like fingers.
    pit.Begin("Barrel", "Turret", {0, 3, 0}, {30, 0, 0});
    pit.Box(Iron, {3, 1.5f, 2}, {0, 0, 0.3f});
    pit.Wedge(TeamPaint, {4.6f, 2.4f, 0.3f}, {3.6f, 0.3f}, {0, 0.3f, -0.9f}, 0.2f);
    for (const float side : Sides) {
        // Crossing left and right with below and above gives the four barrels, at x 0.8 and y 0.45
        // to either side of the middle.
        for (const float up : Sides) {
            AddFlaredGun(pit, 0.42f, 5.4f, {side * 0.8f, up * 0.45f, -0.8f});
        }
        pit.Cylinder(Rust, {1.4f, 0.6f, 1.4f}, {side * 2, 0, 0.3f}, {0, 0, 90}, 1, 8);
    }
    // One place for all four barrels, on the middle line between them. It is given in the barrel's
    // own place, so the pitch of 30 degrees applies to it too.
    pit.Mark("Muzzle", {0, 0, -6.3f});
    return pit.Take();
}

std::vector<ModelPart> SpikedWall() {
    // A heap with stakes, which joins its neighbours on all four sides.
    ModelBuilder wall;
    wall.Begin("Body");
    // The same bank is built twice, along x and along z, and makes a cross. It is 8 long below and
    // above, so its ends are upright at 4 from the middle and meet those of a neighbour 8 away
    // without a gap.
    for (const float yaw : {0.0f, 90.0f}) {
        wall.From(Vector3(0), {0, yaw, 0});
        wall.Wedge(DarkEarth, {8, 1.6f, 3}, {8, 1.7f}, {0, 0.7f, 0});
        wall.Bar(Rust, {3.6f, 2.7f, 0.34f}, {-2.1f, 1.9f, 0.2f}, {6, 0, 2});
        wall.Bar(Tin, {3.4f, 2.3f, 0.34f}, {2.1f, 1.8f, -0.2f}, {-5, 0, -2});
        for (const float side : Sides) {
            AddSpikes(wall, 3, {side * 1.9f, 1.2f, 0.6f}, {side * 3.7f, 1.2f, 0.6f}, 2, {38, 0, 0});
        }
    }
    // Back to the unturned place; otherwise the post and the tusk would keep the quarter turn of
    // the last round.
    wall.From(Vector3(0));
    // Stands over the crossing of the two banks and hides it. Its upper side is at 3.65, so the
    // tusk's foot at 3.4 is sunk into it.
    wall.Wedge(TeamPaint, {2.8f, 3.7f, 2.8f}, {2, 2}, {0, 1.8f, 0}, 0, {0, 45, 0});
    AddTusk(wall, {.Foot = {0, 3.4f, 0}, .Yaw = 150, .Length = 2.2f, .Lean = -8, .Curl = 22, .Root = Iron});
    return wall.Take();
}

std::vector<ModelPart> ScrapMine() {
    ModelBuilder mine;
    mine.Begin("Body");
    AddMound(mine, DarkEarth, {3.6f, 0.4f, 3.6f}, {0, 0, 0}, 0.8f, 7);
    mine.Cylinder(Rust, {2.2f, 0.6f, 2.2f}, {0, 0.6f, 0}, {}, 0.9f, 6);
    mine.Bar(TeamPaint, {2.1f, 0.2f, 0.6f}, {0, 0.9f, 0}, {0, 30, 0});
    // Three prongs a third of a circle apart. Each foot is 1.2 from the middle, and the added 180
    // degrees turn the prong half round from the direction in which its foot lies.
    for (int prong = 0; prong < 3; ++prong) {
        AddTusk(mine, {.Foot = Rotation({0, 120 * static_cast<float>(prong), 0}) * Vector3(0, 0.3f, 1.2f),
                       .Yaw = 120 * static_cast<float>(prong) + 180,
                       .Length = 1.6f,
                       .Lean = -30,
                       .Curl = 40,
                       .Root = Iron});
    }
    // Reaches from 0.7 to 1.3, so its lower part sits in the drum, whose upper side is at 0.9.
    mine.Ball({Color::Hex(0xFF4A32), ModelFinish::Glow}, Vector3(0.6f), {0, 1, 0}, 7);
    return mine.Take();
}

}  // namespace Ordovan::Content
