#include "Content/Army/Infantry.h"

#include "Content/Army/Soldier.h"

namespace Ordovan::Content {

using namespace Engine;

std::vector<ModelPart> Minigunner() {
    ModelBuilder man = Soldier(Khaki, TeamPaint);
    Helmet(man, TeamShade);
    man.From({0.3f, 0.42f, -0.5f});
    man.Box(DarkSteel, {0.32f, 0.36f, 0.7f}, {0, 0, 0});
    for (const float side : Sides) {
        man.Bar(Steel, {0.08f, 0.24f, 1.2f}, {side * 0.08f, 0, -0.85f});
    }
    man.Cylinder(DarkSteel, {0.34f, 0.14f, 0.34f}, {0, 0, -1.25f}, {90, 0, 0});
    man.From({0, 0.55f, 0.5f});
    man.Box(Olive, {0.72f, 0.74f, 0.42f}, {0, 0, 0});
    man.Mark("Muzzle", {0, 0, -1.5f});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> RocketSoldier() {
    ModelBuilder man = Soldier(Khaki, TeamPaint);
    Helmet(man, TeamShade);
    man.From({0.42f, 1.2f, 0});
    man.Cylinder(Olive, {0.42f, 2.5f, 0.42f}, {0, 0, 0.1f}, {90, 0, 0});
    man.Cylinder(DarkSteel, {0.6f, 0.3f, 0.6f}, {0, 0, 1.3f}, {90, 0, 0}, 0.7f);
    man.Cylinder(Red, {0.5f, 0.6f, 0.5f}, {0, 0, -1.35f}, {-90, 0, 0}, 0.1f);
    man.From({-0.1f, 0.6f, 0.42f});
    for (const float side : Sides) {
        man.Cylinder(Red, {0.26f, 0.9f, 0.26f}, {side * 0.18f, 0.1f, 0.04f}, {0, 0, 0}, 0.4f, 6);
    }
    man.Mark("Muzzle", {0, 0, -1.8f});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> Grenadier() {
    ModelBuilder man = Soldier(Olive, TeamPaint);
    man.From({0, 1.46f, 0});
    man.Cylinder(Canvas, {1.15f, 0.1f, 1.15f}, {0, 0, 0}, {4, 0, 0}, 0.9f, 9);
    man.Cylinder(TeamShade, {0.66f, 0.34f, 0.66f}, {0, 0.18f, 0.02f}, {0, 0, 0}, 0.8f);
    man.From({0, 0.5f, 0});
    for (int grenade = 0; grenade < 4; ++grenade) {
        const float share = static_cast<float>(grenade) / 3 - 0.5f;
        man.Ball(Green, Vector3(0.28f), {share * 0.9f, share * 0.7f + 0.05f, -0.32f}, 6);
    }
    man.Bar(Boots, {1.2f, 0.16f, 0.66f}, {0, -0.42f, 0});
    man.From({0.34f, 0.5f, -0.6f});
    man.Cylinder(DarkSteel, {0.34f, 1.1f, 0.34f}, {0, 0.1f, -0.4f}, {-78, 0, 0});
    man.Cylinder(Steel, {0.58f, 0.4f, 0.58f}, {0, -0.02f, -0.05f}, {-78, 0, 0});
    man.Mark("Muzzle", {0, 0.25f, -1});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> Flamethrower() {
    ModelBuilder man = Soldier(DarkSteel, TeamPaint);
    man.From({0, 1.36f, 0});
    man.Ball(DarkSteel, {0.76f, 0.74f, 0.78f}, {0, 0, 0.02f}, 8);
    man.Bar(Orange, {0.5f, 0.16f, 0.1f}, {0, 0.04f, -0.38f});
    man.From({0, 0.62f, 0.56f});
    for (const float side : Sides) {
        man.Cylinder(Orange, {0.5f, 1.15f, 0.5f}, {side * 0.28f, 0, 0});
        man.Ball(Orange, {0.5f, 0.4f, 0.5f}, {side * 0.28f, 0.58f, 0}, 8);
        man.Cylinder(DarkSteel, {0.53f, 0.12f, 0.53f}, {side * 0.28f, 0.2f, 0});
    }
    man.From({0.3f, 0.42f, -0.5f});
    man.Cylinder(Steel, {0.2f, 1.5f, 0.2f}, {0, 0, -0.4f}, {90, 0, 0});
    man.Cylinder(DarkSteel, {0.34f, 0.34f, 0.34f}, {0, 0, -1.15f}, {-90, 0, 0}, 0.6f);
    man.Ball({Color::Hex(0xFFC05A), ModelFinish::Glow}, Vector3(0.16f), {0, 0, -1.38f}, 5);
    man.Mark("Muzzle", {0, 0, -1.4f});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> Sniper() {
    constexpr Paint Leaf{Color::Hex(0x66753F)};
    constexpr Paint Moss{Color::Hex(0x8A9455)};
    ModelBuilder man = Soldier(Leaf, TeamPaint);
    man.From({0, 0.4f, 0.12f});
    man.Cylinder(Leaf, {1.5f, 1.5f, 1.15f}, {0, 0.1f, 0.16f}, {-8, 0, 0}, 0.42f, 7);
    for (int tuft = 0; tuft < 7; ++tuft) {
        const float angle = 0.5f + static_cast<float>(tuft) * 0.36f;
        man.Wedge(
            Moss, {0.3f, 0.7f, 0.14f}, {0.05f, 0.05f},
            {std::cos(angle) * 0.62f, -0.35f + 0.22f * static_cast<float>(tuft % 3), 0.2f + std::sin(angle) * 0.5f}, 0,
            {24, 90 - glm::degrees(angle), 0});
    }
    man.Ball(Moss, {0.8f, 0.78f, 0.8f}, {0, 0.98f, -0.04f}, 7);
    man.From({0.26f, 0.62f, -0.6f});
    man.Bar(Timber, {0.16f, 0.26f, 0.9f}, {0, -0.03f, 0.2f});
    man.Cylinder(DarkSteel, {0.13f, 2.3f, 0.13f}, {0, 0.06f, -1.1f}, {90, 0, 0}, 1, 6);
    man.Cylinder(DarkSteel, {0.2f, 0.6f, 0.2f}, {0, 0.24f, -0.2f}, {90, 0, 0}, 1, 6);
    man.Mark("Muzzle", {0, 0.06f, -2.3f});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> Medic() {
    ModelBuilder man = Soldier(White, White);
    Helmet(man, White);
    man.From({0, 0.66f, 0.52f});
    man.Box(White, {0.95f, 1, 0.5f}, {0, 0, 0});
    // The sign of help, on his back and on his chest.
    for (const float z : {0.26f, -0.88f}) {
        man.Bar(Green, {0.64f, 0.22f, 0.08f}, {0, 0, z});
        man.Bar(Green, {0.22f, 0.64f, 0.08f}, {0, 0, z});
    }
    man.Bar(TeamPaint, {1, 0.12f, 0.54f}, {0, 0.5f, 0});
    man.From({0, 0.5f, 0});
    man.Bar(TeamPaint, {1.12f, 0.26f, 0.6f}, {0, -0.34f, 0});
    for (const float side : Sides) {
        man.Bar(TeamPaint, {0.34f, 0.34f, 0.2f}, {side * 0.58f, 0.2f, -0.2f}, {-28, side * -14, 0});
    }
    man.Box(Green, {0.5f, 0.34f, 0.3f}, {0.42f, -0.3f, -0.78f});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> Engineer() {
    ModelBuilder man = Soldier(TeamDark, TeamPaint);
    Helmet(man, Yellow);
    man.From({0, 0.5f, 0});
    for (const float side : Sides) {
        man.Bar(Yellow, {0.2f, 0.98f, 0.68f}, {side * 0.28f, 0.02f, 0});
    }
    man.From({0, 0.2f, 0});
    man.Box(Red, {0.36f, 0.44f, 0.78f}, {0.66f, -0.12f, -0.35f});
    man.Bar(Steel, {0.14f, 1.1f, 0.14f}, {-0.5f, 0.5f, -0.72f}, {-20, 0, 10});
    man.Box(Steel, {0.42f, 0.3f, 0.18f}, {-0.6f, 1.05f, -0.9f}, {-20, 0, 10});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> AttackDog() {
    constexpr Paint Fur{Color::Hex(0x7B5636)};
    constexpr Paint Back{Color::Hex(0x33291F)};
    ModelBuilder dog(Grain::Cloth);
    dog.Begin("Torso", {}, {0, 1, 0});
    dog.Box(Fur, {0.58f, 0.62f, 1.5f}, {0, 0, 0.1f});
    dog.Box(Back, {0.5f, 0.2f, 1.3f}, {0, 0.3f, 0.15f});
    dog.Box(TeamPaint, {0.72f, 0.86f, 0.95f}, {0, 0.04f, 0});
    dog.Bar(Fur, {0.3f, 0.5f, 0.36f}, {0, 0.36f, -0.75f}, {-30, 0, 0});
    dog.Box(Fur, {0.48f, 0.46f, 0.52f}, {0, 0.66f, -0.98f});
    dog.Bar(Back, {0.26f, 0.24f, 0.42f}, {0, 0.56f, -1.36f});
    dog.Bar(Back, {0.14f, 0.14f, 0.7f}, {0, 0.42f, 1.1f}, {-38, 0, 0});
    for (const float side : Sides) {
        dog.Wedge(Back, {0.16f, 0.3f, 0.12f}, {0.03f, 0.03f}, {side * 0.16f, 1, -0.86f});
    }
    // Legs that stand across from each other swing together.
    for (const float side : Sides) {
        for (const float end : Sides) {
            dog.Begin(side * end < 0 ? "LeftLeg" : "RightLeg", {}, {side * 0.22f, 0.9f, end * 0.6f + 0.08f});
            dog.Box(Fur, {0.2f, 0.9f, 0.24f}, {0, -0.45f, 0});
        }
    }
    return dog.Take(1.15f * LargerThanLife);
}

}  // namespace Ordovan::Content
