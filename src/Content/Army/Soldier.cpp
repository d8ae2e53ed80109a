/*
 * Builds a person out of legs, shins and a torso, and dresses them. Soldier begins the legs first
 * and the torso last; head, arms and hands begin no part, so they move with the torso. Helmet and
 * Backpack rely on that order too: they place their pieces in the torso's space and have to be
 * called before another part is begun. Forward is -z, and the person's right is +x.
 */
#include "Content/Army/Soldier.h"

#include <array>

namespace Ordovan::Content {

using namespace Engine;

namespace {

constexpr Paint Lips{Color::Hex(0xA9684F), ModelFinish::Solid, true};
constexpr Paint Hair{Color::Hex(0x4A3423), ModelFinish::Solid, true};

/// A sleeve from one joint to the next, with folds where it bends.
void AddSleeve(ModelBuilder& man, const Paint& paint, const Vector3& from, const Vector3& to, float width, float end) {
    // The two joints must differ, since the length is a divisor below. The turn by 90 about x lays
    // the upright axis of the rings along +z, and pitch and yaw then aim +z at the next joint.
    const Vector3 way = to - from;
    const float length = glm::length(way);
    const Vector3 along(-glm::degrees(std::asin(way.y / length)), glm::degrees(std::atan2(way.x, way.z)), 0);
    // The first ring lies before the joint, so that two sleeves overlap at the elbow. An upper arm
    // that goes from 0.36 to 0.27 shrinks to 0.29, swells to 0.31 and ends at 0.27, which makes
    // the fold.
    const std::array rings{Ring{-0.2f * width, 0.8f * width, 0.8f * width}, Ring{0.3f * length, width, width},
                           Ring{0.62f * length, 0.8f * width, 0.8f * width},
                           Ring{0.8f * length, 1.14f * end, 1.14f * end}, Ring{length, end, end}};
    man.Turned(paint, rings, Pose(from, Rotation(along) * Rotation({90, 0, 0})), 6);
}

/// A fist in a glove without fingertips.
void AddHand(ModelBuilder& man, const Vector3& at) {
    man.Bar(Boots, {0.21f, 0.24f, 0.2f}, at + Vector3(0, 0, 0.03f));
    for (const float up : {-0.08f, 0.0f, 0.08f}) {
        // The fingers are 0.02 wider than the glove and reach 0.09 farther forward; otherwise it
        // would swallow them.
        man.Bar(Skin, {0.23f, 0.065f, 0.12f}, at + Vector3(0, up, -0.1f));
    }
    man.Bar(Skin, {0.08f, 0.1f, 0.2f}, at + Vector3(0, 0.14f, -0.02f), {18, 0, 0});
}

void AddLeg(ModelBuilder& man, const Paint& trousers, bool isLeft) {
    man.Begin(isLeft ? "LeftLeg" : "RightLeg", {}, {isLeft ? -0.23f : 0.23f, 1.2f, 0});
    man.Turned(trousers, {{-0.62f, 0.34f, 0.38f}, {-0.46f, 0.4f, 0.46f}, {-0.36f, 0.36f, 0.41f}, {0.06f, 0.45f, 0.54f}},
               {0, 0, 0}, {}, 7);
    man.Plate(Webbing, {0.12f, 0.28f, 0.3f}, {isLeft ? -0.22f : 0.22f, -0.28f, 0.02f});
    // The shin hangs from the leg, so its place counts from the hip. From the hip at 1.2 it is
    // 0.57 down to the knee, 0.47 to the boot and 0.16 to the sole, which ends at 0, on the
    // ground; changing one of these means changing another. The trousers of both parts overlap by
    // 0.11 around the knee, where they bend.
    man.Begin(isLeft ? "LeftShin" : "RightShin", isLeft ? "LeftLeg" : "RightLeg", {0, -0.57f, 0});
    // They hang over the boots.
    man.Turned(trousers, {{-0.42f, 0.32f, 0.34f}, {-0.34f, 0.42f, 0.46f}, {-0.2f, 0.33f, 0.37f}, {0.06f, 0.34f, 0.38f}},
               {0, 0, 0.01f}, {}, 7);
    man.Bar(Webbing, {0.3f, 0.24f, 0.12f}, {0, 0, -0.18f}, {8, 0, 0});
    man.Turned(Boots, {{-0.16f, 0.38f, 0.68f, 0.12f}, {0, 0.36f, 0.62f, 0.1f}, {0.18f, 0.31f, 0.34f}}, {0, -0.47f, 0},
               {}, 7);
}

void AddHead(ModelBuilder& man) {
    man.Cylinder(Skin, {0.28f, 0.24f, 0.28f}, {0, 1.02f, 0}, {}, 1, 6);
    man.Turned(Skin,
               {{1.04f, 0.2f, 0.24f, 0.12f},
                {1.13f, 0.38f, 0.42f, 0.05f},
                {1.28f, 0.49f, 0.52f, 0.02f},
                {1.42f, 0.5f, 0.54f},
                {1.54f, 0.3f, 0.34f}},
               {0, 0, 0});
    man.Wedge(Skin, {0.13f, 0.18f, 0.12f}, {0.06f, 0.06f}, {0, 1.25f, -0.29f}, 0.03f);
    man.Bar(Hair, {0.32f, 0.045f, 0.06f}, {0, 1.375f, -0.25f});
    man.Bar(Lips, {0.15f, 0.035f, 0.04f}, {0, 1.13f, -0.245f});
    for (const float side : Sides) {
        man.Bar(White, {0.1f, 0.07f, 0.04f}, {side * 0.11f, 1.32f, -0.25f}, {0, side * -12, 0});
        // These lie 0.012 in front of the whites, which would hide them at the same depth.
        man.Bar(Boots, {0.05f, 0.07f, 0.04f}, {side * 0.1f, 1.32f, -0.262f}, {0, side * -12, 0});
        man.Bar(Skin, {0.06f, 0.14f, 0.1f}, {side * 0.26f, 1.28f, 0.02f});
    }
}

}  // namespace

ModelBuilder Soldier(const Paint& trousers, const Paint& chest, const Grip& grip) {
    ModelBuilder man(Grain::Cloth);
    AddLeg(man, trousers, true);
    AddLeg(man, trousers, false);
    man.Begin("Torso", {}, {0, 1.15f, 0});
    man.Turned(trousers, {{-0.14f, 0.66f, 0.46f}, {0.2f, 0.8f, 0.52f}}, {0, 0, 0});
    // The jacket bulges over the belt and ends in a hem below it.
    man.Turned(chest,
               {{0.06f, 0.94f, 0.64f},
                {0.2f, 0.78f, 0.52f},
                {0.34f, 0.92f, 0.64f},
                {0.5f, 0.86f, 0.58f},
                {0.8f, 1.1f, 0.66f},
                {0.98f, 0.86f, 0.52f},
                {1.08f, 0.4f, 0.4f}},
               {0, 0, 0});
    // The belt is 0.86 wide, while the jacket measures about 0.83 at its lower edge and 0.84 at
    // its upper one. A taller belt of the same width would vanish into the cloth.
    man.Turned(Boots, {{0.16f, 0.86f, 0.6f}, {0.26f, 0.86f, 0.6f}}, {0, 0, 0});
    // Pouches on the belt, and a vest with its straps above them.
    for (const float x : {-0.26f, 0.0f, 0.26f}) {
        man.Plate(Webbing, {0.22f, 0.26f, 0.16f}, {x, 0.2f, -0.33f});
    }
    man.Plate(Webbing, {0.6f, 0.42f, 0.14f}, {0, 0.62f, -0.3f}, {-6, 0, 0});
    AddHead(man);
    for (const float side : Sides) {
        man.Bar(Webbing, {0.12f, 0.08f, 0.7f}, {side * 0.26f, 0.97f, 0}, {0, 0, side * -14});
        const Vector3 shoulder(side * 0.54f, 0.86f, 0.02f);
        // The grip is taken as it is, with no limit on reach: sleeves stretch to any hand. By
        // default the right shoulder (0.54, 0.86, 0.02) and hand (0.3, 0.4, -0.46) have their
        // middle at (0.42, 0.63, -0.22), which puts the elbow at (0.58, 0.47, -0.14).
        const Vector3& hand = side > 0 ? grip.Right : grip.Left;
        // The elbow hangs out and down.
        const Vector3 elbow = (shoulder + hand) * 0.5f + Vector3(side * 0.16f, -0.16f, 0.08f);
        AddSleeve(man, chest, shoulder, elbow, 0.36f, 0.27f);
        AddSleeve(man, chest, elbow, hand, 0.28f, 0.2f);
        AddHand(man, hand);
        man.Turned(chest, {{-0.1f, 0.44f, 0.54f}, {0.06f, 0.36f, 0.44f}, {0.12f, 0.12f, 0.2f}},
                   {side * 0.56f, 0.92f, 0.02f}, {0, 0, side * -22}, 7);
    }
    // In front of whatever they wear.
    man.Mark("Brow", {0, 1.53f, -0.5f});
    return man;
}

void Helmet(ModelBuilder& man, const Paint& paint) {
    // Places below count from here, not from the hip: the rim at -0.12 is at 1.30 in the torso and
    // the top at 1.73, clear of the skull, which ends at 1.54.
    man.From({0, 1.42f, 0});
    // It comes down over ears and neck.
    man.Turned(paint,
               {{-0.12f, 0.8f, 0.88f, -0.04f},
                {0.02f, 0.74f, 0.82f, -0.02f},
                {0.2f, 0.62f, 0.68f, -0.02f},
                {0.31f, 0.32f, 0.36f, -0.02f}},
               {0, 0, 0}, {}, 9);
    man.Bar(paint, {0.54f, 0.05f, 0.22f}, {0, -0.02f, -0.42f}, {14, 0, 0});
    // Goggles, pushed up.
    man.Turned(Boots, {{0.03f, 0.77f, 0.85f, -0.02f}, {0.11f, 0.73f, 0.8f, -0.02f}}, {0, 0, 0}, {}, 9);
    man.Plate(Pane, {0.4f, 0.12f, 0.16f}, {0, 0.11f, -0.36f}, {-62, 0, 0});
    for (const float side : Sides) {
        man.Bar(Boots, {0.03f, 0.36f, 0.06f}, {side * 0.235f, -0.24f, -0.06f}, {-14, 0, side * 8});
    }
}

void Backpack(ModelBuilder& man, const Paint& paint) {
    // At its deepest the pack measures 0.46, so its front is at z 0.5 - 0.23 = 0.27, a little
    // inside the back of the jacket at about 0.32. Farther back it would float.
    man.From({0, 0.62f, 0.5f});
    man.Turned(paint, {{-0.36f, 0.74f, 0.38f}, {0.1f, 0.8f, 0.46f}, {0.34f, 0.6f, 0.3f}}, {0, 0, 0});
    man.Plate(Webbing, {0.5f, 0.16f, 0.28f}, {0, -0.12f, 0.24f}, {90, 0, 0});
    // A rolled blanket.
    man.Cylinder(Canvas, {0.26f, 0.9f, 0.26f}, {0, 0.44f, 0.02f}, {0, 0, 90}, 1, 7);
    for (const float side : Sides) {
        // Straps 0.3 high and deep around a roll of 0.26 stand out by 0.02 on every side of it.
        man.Bar(Boots, {0.07f, 0.3f, 0.3f}, {side * 0.24f, 0.44f, 0.02f});
    }
}

}  // namespace Ordovan::Content
