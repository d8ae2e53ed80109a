/*
 * Builds the models of soldiers and of a dog. A soldier starts as the figure that Soldier makes in
 * two paints, gets something on the head and then the gear; From sets the place that the following
 * pieces are measured from, so a pack or a weapon can be moved as one. Those with a gun, launcher
 * or lance mark a Muzzle, the dog marks its Brow, and the medic and the engineer mark nothing.
 * Begin opens a new part, so the pieces of the part before have to be added by then. Take comes
 * last, with the scale.
 */
#include "Content/Army/Infantry.h"

#include "Content/Army/Soldier.h"

namespace Ordovan::Content {

using namespace Engine;

std::vector<ModelPart> Minigunner() {
    ModelBuilder man = Soldier(Khaki, TeamPaint);
    Helmet(man, TeamPaint);
    Backpack(man, Olive);
    // Three barrels, fed by a belt from a box at its side.
    man.From({0.27f, 0.5f, -0.56f}, {}, 1.25f);
    man.Box(DarkSteel, {0.26f, 0.3f, 0.78f}, {0, 0, 0.1f});
    man.Bar(Steel, {0.08f, 0.1f, 0.5f}, {0, 0.2f, 0.1f});
    man.Box(Olive, {0.24f, 0.34f, 0.36f}, {0.22f, -0.16f, 0.1f});
    man.Bar(Yellow, {0.2f, 0.07f, 0.12f}, {0.14f, 0.04f, 0.1f}, {0, 0, -20});
    for (int barrel = 0; barrel < 3; ++barrel) {
        // The barrels lie at 90, 210 and 330 degrees on a circle of 0.08 around the axis, the
        // first on top. They reach 0.125 from the axis, so the collars, 0.15 in radius, enclose
        // all three.
        const float angle = glm::radians(90 + 120 * static_cast<float>(barrel));
        man.Cylinder(Steel, {0.09f, 1.1f, 0.09f}, {0.08f * std::cos(angle), 0.08f * std::sin(angle), -0.75f},
                     {-90, 0, 0}, 1, 5);
    }
    for (const float z : {-0.6f, -1.16f}) {
        man.Cylinder(DarkSteel, {0.3f, 0.1f, 0.3f}, {0, 0, z}, {-90, 0, 0}, 1, 7);
    }
    man.Mark("Muzzle", {0, 0, -1.35f});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> RocketSoldier() {
    ModelBuilder man = Soldier(Khaki, TeamPaint, {{0.42f, 0.98f, -0.32f}, {0.2f, 0.92f, -0.78f}});
    Helmet(man, TeamPaint);
    // Two rockets, upright on the back.
    man.From({-0.08f, 0.66f, 0.5f}, {}, 1.15f);
    man.Box(Olive, {0.7f, 0.5f, 0.26f}, {0, -0.16f, -0.02f});
    for (const float side : Sides) {
        man.Cylinder(Khaki, {0.24f, 0.8f, 0.24f}, {side * 0.18f, 0.06f, 0.06f}, {}, 1, 7);
        man.Cylinder(Red, {0.24f, 0.3f, 0.24f}, {side * 0.18f, 0.6f, 0.06f}, {}, 0.15f, 7);
    }
    // The launcher is a part of its own that hangs on the torso. It has to come after the rockets
    // on the back, which would otherwise become pieces of it.
    man.Begin("Weapon", "Torso", {0.46f, 1.27f, 0});
    man.From({0, 0, 0}, {}, 1.18f);
    man.Cylinder(Khaki, {0.36f, 2.3f, 0.36f}, {0, 0, 0.1f}, {90, 0, 0}, 1, 9);
    man.Cylinder(DarkSteel, {0.54f, 0.34f, 0.54f}, {0, 0, 1.3f}, {90, 0, 0}, 0.68f, 9);
    man.Cylinder(TeamPaint, {0.41f, 0.2f, 0.41f}, {0, 0, 0.7f}, {90, 0, 0}, 1, 9);
    man.Cylinder(DarkSteel, {0.41f, 0.12f, 0.41f}, {0, 0, -0.95f}, {90, 0, 0}, 1, 9);
    man.Cylinder(Red, {0.46f, 0.5f, 0.46f}, {0, 0, -1.3f}, {-90, 0, 0}, 0.1f, 8);
    man.Bar(DarkSteel, {0.1f, 0.3f, 0.12f}, {0, -0.24f, -0.3f}, {12, 0, 0});
    man.Bar(DarkSteel, {0.1f, 0.3f, 0.12f}, {-0.1f, -0.24f, -0.72f}, {0, 0, -24});
    man.Box(Screen, {0.16f, 0.2f, 0.3f}, {-0.26f, 0.08f, -0.4f});
    man.Mark("Muzzle", {0, 0, -1.2f});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> Grenadier() {
    ModelBuilder man = Soldier(Khaki, TeamPaint);
    man.From({0, 1.46f, 0});
    man.Turned(Canvas, {{-0.08f, 1.24f, 1.3f}, {-0.02f, 1.2f, 1.26f}, {0.08f, 0.66f, 0.7f}}, {0, 0, 0}, {4, 0, 0}, 11);
    // The crown climbs to 0.36, and its last ring goes back down to 0.3, which dents the top.
    man.Turned(TeamPaint, {{0.04f, 0.64f, 0.68f}, {0.26f, 0.6f, 0.64f}, {0.36f, 0.4f, 0.5f}, {0.3f, 0.2f, 0.36f}},
               {0, 0, 0.02f}, {4, 0, 0}, 9);
    man.Cylinder(Boots, {0.65f, 0.08f, 0.69f}, {0, 0.07f, 0.01f}, {4, 0, 0}, 1, 9);
    // A bandolier across the chest.
    man.From({0, 0.56f, 0});
    man.Bar(Boots, {0.16f, 1.06f, 0.72f}, {0, 0, 0}, {0, 0, 42});
    for (int grenade = 0; grenade < 4; ++grenade) {
        // Runs from -0.5 to 0.5 over the four grenades; the 3 is their number less one and has to
        // change with it. They go from x = 0.33, y = -0.36 up to x = -0.33, y = 0.36, along the
        // strap that is turned by 42 degrees.
        const float share = static_cast<float>(grenade) / 3 - 0.5f;
        man.Ball(Green, {0.22f, 0.26f, 0.22f}, {-share * 0.66f, share * 0.72f, -0.4f}, 6);
        man.Bar(Steel, {0.07f, 0.08f, 0.07f}, {-share * 0.66f, share * 0.72f + 0.14f, -0.4f});
    }
    man.Box(Olive, {0.7f, 0.5f, 0.36f}, {0, -0.1f, 0.46f});
    man.Wedge(Webbing, {0.74f, 0.14f, 0.42f}, {0.6f, 0.3f}, {0, 0.2f, 0.46f});
    // A launcher with a drum.
    man.From({0.26f, 0.5f, -0.62f}, {}, 1.25f);
    man.Bar(Timber, {0.13f, 0.22f, 0.5f}, {0, -0.04f, 0.42f}, {-10, 0, 0});
    man.Cylinder(Steel, {0.46f, 0.34f, 0.46f}, {0, 0, -0.02f}, {-90, 0, 0}, 1, 8);
    man.Cylinder(DarkSteel, {0.26f, 0.8f, 0.26f}, {0, 0.04f, -0.56f}, {-90, 0, 0}, 1.1f, 8);
    man.Mark("Muzzle", {0, 0.04f, -1.05f});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> Flamethrower() {
    constexpr Paint Asbestos{Color::Hex(0x55575A)};
    ModelBuilder man = Soldier(Khaki, TeamPaint);
    man.From({0, 1.34f, 0});
    man.Ball(Asbestos, {0.7f, 0.74f, 0.74f}, {0, 0, 0.02f}, 8);
    man.Box(DarkSteel, {0.56f, 0.34f, 0.2f}, {0, 0.02f, -0.3f});
    man.Bar({Color::Hex(0xFFB45A), ModelFinish::Glow}, {0.42f, 0.12f, 0.06f}, {0, 0.05f, -0.4f});
    man.Cylinder(DarkSteel, {0.2f, 0.18f, 0.2f}, {0, -0.2f, -0.36f}, {-70, 0, 0}, 0.8f, 6);
    man.From({0, 0.7f, 0.6f}, {}, 1.2f);
    for (const float side : Sides) {
        // With a width of 0.42 and middles 0.5 apart, the tanks leave a gap of 0.08. The ball sunk
        // into the upper end rounds it off, and the bands are 0.03 wider than the tank so that
        // they show.
        man.Cylinder(Orange, {0.42f, 0.95f, 0.42f}, {side * 0.25f, 0, 0}, {}, 1, 9);
        man.Ball(Orange, {0.42f, 0.36f, 0.42f}, {side * 0.25f, 0.48f, 0}, 8);
        man.Cylinder(DarkSteel, {0.45f, 0.09f, 0.45f}, {side * 0.25f, 0.24f, 0}, {}, 1, 9);
        man.Cylinder(DarkSteel, {0.45f, 0.09f, 0.45f}, {side * 0.25f, -0.3f, 0}, {}, 1, 9);
    }
    man.Cylinder(Steel, {0.14f, 0.3f, 0.14f}, {0, 0.66f, 0}, {0, 0, 90}, 1, 6);
    man.Cylinder(Red, {0.2f, 0.07f, 0.2f}, {0, 0.78f, 0}, {}, 1, 7);
    // The hose runs round to the lance.
    man.Bar(Rubber, {0.1f, 0.1f, 0.7f}, {0.56f, -0.3f, -0.42f}, {8, 24, 0});
    man.From({0.28f, 0.44f, -0.55f}, {}, 1.2f);
    man.Box(DarkSteel, {0.2f, 0.22f, 0.5f}, {0, 0, 0.1f});
    man.Cylinder(Steel, {0.14f, 1.1f, 0.14f}, {0, 0.02f, -0.6f}, {90, 0, 0}, 1, 7);
    man.Cylinder(DarkSteel, {0.3f, 0.3f, 0.3f}, {0, 0.02f, -1.16f}, {-90, 0, 0}, 0.6f, 8);
    man.Ball({Color::Hex(0xFFC05A), ModelFinish::Glow}, Vector3(0.15f), {0, 0.02f, -1.36f}, 5);
    man.Mark("Muzzle", {0, 0, -1.4f});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> Sniper() {
    constexpr Paint Leaf{Color::Hex(0x66753F)};
    constexpr Paint Moss{Color::Hex(0x8A9455)};
    ModelBuilder man = Soldier(Khaki, TeamPaint, {{0.28f, 0.56f, -0.4f}, {0.2f, 0.6f, -0.98f}});
    // Leaves over the shoulders, down to the knees behind.
    man.From({0, 0.45f, 0.16f});
    man.Wedge(Leaf, {1.2f, 1.5f, 0.3f}, {0.9f, 0.3f}, {0, -0.05f, 0.3f}, -0.12f);
    for (int tuft = 0; tuft < 12; ++tuft) {
        // The integer division comes before the cast: tufts 0 to 3 make the upper row, 4 to 7 the
        // middle one, 8 to 11 the lowest. Columns are 0.34 apart, and each row is shifted by 0.1
        // against the one above, so the tufts don't line up. Tuft 5 gets x = -0.17 and y = 0.42 -
        // 0.46 = -0.04.
        const auto row = static_cast<float>(tuft / 4);
        const float x = 0.34f * (static_cast<float>(tuft % 4) - 1.5f) + 0.1f * (row - 1);
        // Wide above and thin below, the tufts hang down. The turn by 14 * x spreads their lower
        // ends outward, the more the farther they are from the middle.
        man.Wedge(tuft % 3 == 1 ? Khaki : Moss, {0.05f, 0.5f, 0.05f}, {0.32f, 0.12f},
                  {x, 0.42f - 0.46f * row, 0.42f + 0.05f * row}, 0, {-14, 0, 14 * x});
    }
    man.From({0, 1.36f, 0.02f});
    man.Ball(Leaf, {0.74f, 0.72f, 0.78f}, {0, 0.02f, 0.06f}, 8);
    for (int tuft = 0; tuft < 5; ++tuft) {
        // Five tufts stand in a circle with a radius of 0.2. The offset is turned with each tuft
        // and only then moved back by 0.08, so the circle stays round while its middle lies
        // farther back.
        const float turn = 72 * static_cast<float>(tuft);
        man.Wedge(Moss, {0.2f, 0.34f, 0.1f}, {0.04f, 0.04f},
                  Rotation({0, turn, 0}) * Vector3(0, 0.3f, 0.2f) + Vector3(0, 0, 0.08f), 0, {40, turn, 0});
    }
    man.Begin("Weapon", "Torso", {0.26f, 0.66f, -0.6f});
    man.From({0, 0, 0}, {}, 1.2f);
    man.Wedge(Timber, {0.14f, 0.2f, 0.8f}, {0.12f, 0.7f}, {0, -0.03f, 0.2f});
    man.Cylinder(DarkSteel, {0.1f, 1.8f, 0.1f}, {0, 0.06f, -0.95f}, {90, 0, 0}, 1, 6);
    man.Cylinder(DarkSteel, {0.18f, 0.24f, 0.18f}, {0, 0.06f, -1.9f}, {90, 0, 0}, 1, 6);
    man.Cylinder(DarkSteel, {0.16f, 0.56f, 0.16f}, {0, 0.23f, -0.1f}, {-90, 0, 0}, 1.3f, 7);
    man.Cylinder(Screen, {0.18f, 0.03f, 0.18f}, {0, 0.23f, -0.39f}, {-90, 0, 0}, 1, 7);
    for (const float side : Sides) {
        man.Bar(Steel, {0.04f, 0.4f, 0.04f}, {side * 0.09f, -0.12f, -1.2f}, {0, 0, side * 24});
    }
    man.Mark("Muzzle", {0, 0.06f, -2.05f});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> Medic() {
    // The first of the two points lies right above the case that is added at the end, at x = 0.52
    // and z = -0.34, so both should be moved together.
    ModelBuilder man = Soldier(Khaki, White, {{0.5f, 0.1f, -0.3f}, {-0.34f, 0.34f, -0.6f}});
    Helmet(man, White);
    man.From({0, 0.66f, 0.5f});
    man.Box(White, {0.86f, 0.92f, 0.44f}, {0, 0, 0});
    man.Bar(TeamPaint, {0.9f, 0.12f, 0.48f}, {0, 0.4f, 0});
    // The sign of help: on the back, on the chest, and on the helmet, where players see it.
    for (const float z : {0.22f, -0.87f}) {
        // Both depths count from z = 0.5: 0.22 is the rear face of the pack, and -0.87 comes out
        // at z = -0.37 on the chest. Being 0.06 deep, the bars stand half out of the pack.
        man.Bar(Green, {0.54f, 0.18f, 0.06f}, {0, -0.04f, z});
        man.Bar(Green, {0.18f, 0.54f, 0.06f}, {0, -0.04f, z});
    }
    man.From({0, 1.76f, 0.02f});
    man.Bar(Green, {0.44f, 0.06f, 0.15f}, {0, 0, 0});
    man.Bar(Green, {0.15f, 0.06f, 0.44f}, {0, 0, 0});
    man.From({0, 0.5f, 0});
    for (const float side : Sides) {
        man.Box(TeamPaint, {0.44f, 0.14f, 0.54f}, {side * 0.6f, 0.5f, 0.02f}, {0, 0, side * -20});
    }
    man.From({0.52f, -0.12f, -0.34f});
    man.Box(White, {0.3f, 0.36f, 0.6f}, {0, 0, 0});
    // These bars are 0.02 wider than the case, so the sign shows on both of its sides.
    man.Bar(Green, {0.32f, 0.1f, 0.3f}, {0, 0, 0});
    man.Bar(Green, {0.32f, 0.26f, 0.1f}, {0, 0, 0});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> Engineer() {
    constexpr Paint Vest{Color::Hex(0xE88A2A)};
    ModelBuilder man = Soldier(Khaki, TeamPaint, {{0.56f, 0.1f, -0.26f}, {-0.44f, 0.44f, -0.66f}});
    Helmet(man, Yellow);
    man.From({0, 0.58f, 0});
    man.Turned(Vest, {{-0.3f, 0.98f, 0.7f}, {-0.06f, 0.92f, 0.64f}, {0.24f, 1.14f, 0.74f}, {0.38f, 0.84f, 0.58f}},
               {0, 0, 0});
    for (const float side : Sides) {
        // Sides gives the signs for front and back here too, which makes four bands, two in front
        // and two behind.
        for (const float front : Sides) {
            man.Bar(White, {0.1f, 0.6f, 0.08f}, {side * 0.24f, 0, front * 0.33f}, {front * 6, 0, 0});
        }
    }
    // This band lies over the vest, which is about 0.955 wide at a height of -0.2. With 0.98 it
    // stands out; if the vest grows wider, the band has to grow with it.
    man.Turned(White, {{-0.2f, 0.98f, 0.7f}, {-0.1f, 0.96f, 0.68f}}, {0, 0, 0});
    // A tank of gas with its torch, a box of tools and a wrench.
    man.Cylinder(Steel, {0.4f, 0.8f, 0.4f}, {0, 0.06f, 0.5f}, {}, 1, 9);
    man.Ball(Steel, {0.4f, 0.3f, 0.4f}, {0, 0.46f, 0.5f}, 8);
    man.Cylinder(Yellow, {0.42f, 0.12f, 0.42f}, {0, 0.2f, 0.5f}, {}, 1, 9);
    man.From({0.58f, -0.14f, -0.3f});
    man.Box(Red, {0.32f, 0.32f, 0.72f}, {0, 0, 0});
    man.Bar(Steel, {0.06f, 0.12f, 0.4f}, {0, 0.2f, 0});
    // The frame itself is turned, so the pieces of the wrench can be stacked straight along y and
    // still lean together.
    man.From({-0.46f, 0.62f, -0.74f}, {-24, 0, 10});
    man.Bar(Steel, {0.1f, 0.9f, 0.12f}, {0, 0, 0});
    man.Box(Steel, {0.34f, 0.24f, 0.14f}, {0, 0.48f, 0});
    man.Bar(Steel, {0.1f, 0.2f, 0.14f}, {-0.12f, 0.66f, 0});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> AttackDog() {
    constexpr Paint Fur{Color::Hex(0x7B5636)};
    constexpr Paint Back{Color::Hex(0x33291F)};
    ModelBuilder dog(Grain::Cloth);
    dog.Begin("Torso", {}, {0, 1, 0});
    // A deep chest, a slim waist, and a coat with handles over them.
    dog.Wedge(Fur, {0.46f, 1.7f, 0.5f}, {0.6f, 0.74f}, {0, 0.02f, 0.1f}, 0.06f, {-90, 0, 0});
    dog.Wedge(Back, {0.4f, 0.16f, 1.5f}, {0.24f, 1.3f}, {0, 0.36f, 0.1f});
    dog.Box(TeamPaint, {0.74f, 0.78f, 0.9f}, {0, 0.06f, -0.16f});
    dog.Bar(Boots, {0.76f, 0.8f, 0.1f}, {0, 0.06f, 0.12f});
    dog.Bar(Boots, {0.76f, 0.8f, 0.1f}, {0, 0.06f, -0.42f});
    dog.Plate(Webbing, {0.4f, 0.18f, 0.44f}, {0, 0.5f, -0.15f});
    dog.Wedge(Fur, {0.4f, 0.66f, 0.46f}, {0.32f, 0.36f}, {0, 0.42f, -0.78f}, -0.1f, {-32, 0, 0});
    dog.Bar(TeamShade, {0.44f, 0.12f, 0.48f}, {0, 0.46f, -0.82f}, {-32, 0, 0});
    dog.Wedge(Fur, {0.46f, 0.5f, 0.5f}, {0.4f, 0.36f}, {0, 0.76f, -1.08f}, 0, {-8, 0, 0});
    dog.Wedge(Back, {0.3f, 0.5f, 0.3f}, {0.2f, 0.2f}, {0, 0.66f, -1.5f}, 0, {-84, 0, 0});
    dog.Bar(Boots, {0.14f, 0.1f, 0.08f}, {0, 0.74f, -1.76f});
    dog.Wedge(Back, {0.16f, 0.5f, 0.16f}, {0.1f, 0.1f}, {0, 0.36f, 1.08f}, 0, {62, 0, 0});
    dog.Wedge(Back, {0.12f, 0.5f, 0.12f}, {0.03f, 0.03f}, {0, 0.58f, 1.44f}, 0, {34, 0, 0});
    for (const float side : Sides) {
        dog.Wedge(Back, {0.18f, 0.36f, 0.1f}, {0.04f, 0.04f}, {side * 0.15f, 1.14f, -0.98f}, 0, {0, 0, side * -10});
        dog.Bar(Yellow, {0.07f, 0.07f, 0.05f}, {side * 0.13f, 0.84f, -1.32f});
    }
    // Midway between the eyes and a bit in front of them. It has to be set before the legs begin,
    // while the torso is still the open part.
    dog.Mark("Brow", {0, 0.84f, -1.35f});
    // Legs that stand across from each other swing together.
    for (const float side : Sides) {
        for (const float end : Sides) {
            // Each name is begun twice: LeftLeg where the signs of side and end differ, RightLeg
            // where they agree. The hip is 0.95 up, and the paw reaches down by 0.9 + 0.05, so its
            // sole stands at y = 0.
            dog.Begin(side * end < 0 ? "LeftLeg" : "RightLeg", {}, {side * 0.23f, 0.95f, end * 0.62f + 0.08f});
            dog.Wedge(Fur, {0.16f, 0.55f, 0.2f}, {0.26f, 0.42f}, {0, -0.24f, 0.02f});
            dog.Wedge(Fur, {0.15f, 0.45f, 0.17f}, {0.16f, 0.2f}, {0, -0.68f, 0});
            dog.Bar(Back, {0.2f, 0.1f, 0.3f}, {0, -0.9f, -0.06f});
        }
    }
    return dog.Take(1.15f * LargerThanLife);
}

}  // namespace Ordovan::Content
