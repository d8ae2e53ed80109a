#include "Content/Army/Soldier.h"
#include "Content/Syndicate/Salvage.h"
#include "Content/Syndicate/Syndicate.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

constexpr Paint Fur{Color::Hex(0x5B5147)};
constexpr Paint Mane{Color::Hex(0x2B2521)};

/// One of theirs: hooded and masked, under a cloak that widens toward the knees.
ModelBuilder Rebel(const Paint& trousers, const Paint& cloak, const Paint& hood) {
    ModelBuilder man = Soldier(trousers, cloak);
    man.Turned(hood,
               {{0.92f, 1.06f, 0.84f, -0.06f},
                {1.1f, 0.84f, 0.84f, -0.02f},
                {1.36f, 0.8f, 0.88f, -0.04f},
                {1.54f, 0.6f, 0.66f, -0.08f},
                {1.7f, 0.3f, 0.32f, -0.22f},
                {1.74f, 0.1f, 0.1f, -0.4f}},
               {0, 0, 0});
    // A mask of bone with iron teeth.
    man.From({0, 1.26f, -0.38f});
    man.Wedge(Bone, {0.34f, 0.5f, 0.16f}, {0.52f, 0.2f}, {0, 0, 0}, 0.03f);
    for (const float x : {-0.08f, 0.0f, 0.08f}) {
        man.Bar(Iron, {0.035f, 0.14f, 0.06f}, {x, -0.16f, -0.07f});
    }
    // One slit for both eyes: it is seen from afar.
    man.Bar(Iron, {0.44f, 0.14f, 0.06f}, {0, 0.07f, -0.06f});
    for (const float side : Sides) {
        man.Bar(Ember, {0.09f, 0.06f, 0.04f}, {side * 0.12f, 0.07f, -0.09f}, {0, 0, side * 16});
    }
    // The cloak falls in folds, and its ends are torn.
    for (int fold = 0; fold < 5; ++fold) {
        const float turn = 38 * static_cast<float>(fold - 2);
        const float length = fold % 2 ? 1.5f : 1.7f;
        man.From(Vector3(0, 0.96f, 0.06f) + Rotation({0, turn, 0}) * Vector3(0, 0, 0.34f), {-13, turn, 0});
        man.Wedge(cloak, {0.5f, length, 0.09f}, {0.3f, 0.12f}, {0, -length / 2, fold % 2 ? 0.0f : 0.05f});
        man.Wedge(cloak, {0.46f, 0.3f, 0.08f}, {0.06f, 0.06f}, {0, -length - 0.12f, 0.02f}, 0, {180, 0, 0});
    }
    return man;
}

void AddPauldron(ModelBuilder& man, const Paint& paint, float side) {
    man.From({side * 0.62f, 0.96f, 0}, {0, 0, side * -24});
    man.Box(paint, {0.46f, 0.18f, 0.62f}, {0, 0, 0});
    AddSpikes(man, 2, {0, 0.05f, -0.16f}, {0, 0.05f, 0.18f}, 0.42f);
}

}  // namespace

std::vector<ModelPart> StrikeTrooper() {
    ModelBuilder man = Rebel(Hide, TeamPaint, TeamPaint);
    AddPauldron(man, Rust, 1);
    man.From({0, 0.5f, 0});
    man.Bar(Boots, {0.16f, 1.2f, 0.7f}, {0, 0.02f, 0}, {0, 0, 42});
    // Fed from a drum.
    man.From({0.28f, 0.46f, -0.5f}, {}, 1.2f);
    man.Box(Iron, {0.24f, 0.3f, 1}, {0, 0, -0.1f});
    man.Cylinder(Rust, {0.52f, 0.26f, 0.52f}, {0, -0.24f, -0.25f}, {0, 0, 90}, 1, 8);
    man.Cylinder(Tin, {0.16f, 0.8f, 0.16f}, {0, 0.04f, -0.9f}, {-90, 0, 0}, 1.5f, 6);
    man.Bar(Timber, {0.16f, 0.26f, 0.5f}, {0, -0.05f, 0.5f}, {-12, 0, 0});
    man.Mark("Muzzle", {0, 0.04f, -1.4f});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> RocketTrooper() {
    ModelBuilder man = Rebel(Hide, TeamPaint, TeamPaint);
    man.From({-0.2f, 0.75f, 0.62f}, {0, 0, 18});
    for (int spare = 0; spare < 3; ++spare) {
        const float x = 0.24f * static_cast<float>(spare - 1);
        man.Bar(Timber, {0.08f, 1, 0.08f}, {x, 0, 0});
        man.Cylinder(Red, {0.26f, 0.5f, 0.26f}, {x, 0.7f, 0}, {}, 0.2f, 6);
    }
    // A pipe, and a grenade as large as its owner's head.
    man.Begin("Weapon", "Torso", {0.48f, 1.24f, 0});
    man.From({0, 0, 0}, {}, 1.15f);
    man.Cylinder(Iron, {0.26f, 2.2f, 0.26f}, {0, 0, 0.2f}, {-90, 0, 0}, 1, 7);
    man.Cylinder(Timber, {0.36f, 0.7f, 0.36f}, {0, 0, 0.1f}, {-90, 0, 0}, 1, 7);
    man.Cylinder(Tin, {0.28f, 0.5f, 0.28f}, {0, 0, 1.4f}, {90, 0, 0}, 1.9f, 7);
    man.Cylinder(Red, {0.34f, 0.5f, 0.34f}, {0, 0, -1.1f}, {-90, 0, 0}, 1.7f, 7);
    man.Cylinder(Red, {0.58f, 0.6f, 0.58f}, {0, 0, -1.62f}, {-90, 0, 0}, 0.06f, 7);
    man.Mark("Muzzle", {0, 0, -1.9f});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> DemolitionSapper() {
    ModelBuilder man = Rebel(Olive, TeamPaint, Hide);
    AddPauldron(man, Iron, -1);
    // Carries a keg of powder, and wears what else explodes.
    man.From({0, 0.7f, 0.72f});
    man.Cylinder(Timber, {0.8f, 1, 0.8f}, {0, 0, 0}, {0, 0, 90}, 1, 8);
    for (const float side : Sides) {
        man.Cylinder(Iron, {0.86f, 0.12f, 0.86f}, {side * 0.28f, 0, 0}, {0, 0, 90}, 1, 8);
    }
    man.Bar(White, {0.06f, 0.5f, 0.06f}, {0.2f, 0.55f, 0}, {0, 0, -20});
    man.From({0, 0.5f, 0});
    for (int stick = 0; stick < 4; ++stick) {
        const float x = 0.24f * static_cast<float>(stick) - 0.36f;
        man.Cylinder(Green, {0.18f, 0.5f, 0.18f}, {x, -0.02f + 0.4f * x, -0.36f}, {}, 1, 6);
    }
    man.From({0.34f, 0.5f, -0.6f}, {}, 1.2f);
    man.Cylinder(Rust, {0.3f, 1.1f, 0.3f}, {0, 0.1f, -0.3f}, {-74, 0, 0}, 1.6f, 7);
    man.Ball(Green, Vector3(0.4f), {0, 0.28f, -0.86f}, 6);
    man.Mark("Muzzle", {0, 0.3f, -1});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> Scorcher() {
    ModelBuilder man = Rebel(Iron, TeamPaint, Iron);
    man.From({0, 1.3f, 0});
    man.Wedge(Rust, {0.66f, 0.62f, 0.12f}, {0.58f, 0.1f}, {0, 0.02f, -0.42f}, 0.06f);
    man.Bar(Orange, {0.4f, 0.14f, 0.06f}, {0, 0.1f, -0.5f});
    // One fat bottle, lying across.
    man.From({0, 0.72f, 0.72f}, {0, 0, 68});
    man.Cylinder(Orange, {0.76f, 1.3f, 0.76f}, {0, 0, 0}, {}, 1, 8);
    man.Cylinder(Orange, {0.76f, 0.3f, 0.76f}, {0, 0.8f, 0}, {}, 0.4f, 8);
    man.Cylinder(Iron, {0.8f, 0.14f, 0.8f}, {0, 0.2f, 0}, {}, 1, 8);
    man.From({0.3f, 0.42f, -0.5f}, {}, 1.2f);
    man.Cylinder(Tin, {0.18f, 1.2f, 0.18f}, {0, 0, -0.3f}, {-90, 0, 0}, 1, 6);
    man.Cylinder(Iron, {0.2f, 0.5f, 0.2f}, {0, 0, -1.1f}, {-90, 0, 0}, 2.4f, 7);
    man.Ball(Ember, Vector3(0.2f), {0, 0, -1.36f}, 5);
    man.Mark("Muzzle", {0, 0, -1.4f});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> CovertAssassin() {
    ModelBuilder man = Rebel(Hide, TeamDark, TeamShade);
    // Under a cape of rags and nets.
    man.From({0, 0.72f, 0.05f});
    man.Cylinder(Hide, {1.5f, 0.8f, 1.2f}, {0, 0, 0.12f}, {-6, 0, 0}, 0.46f, 7);
    for (int rag = 0; rag < 6; ++rag) {
        const float angle = 0.3f + 0.5f * static_cast<float>(rag);
        man.Wedge(rag % 2 ? Khaki : TeamPaint, {0.34f, 0.7f, 0.08f}, {0.05f, 0.04f},
                  {std::cos(angle) * 0.68f, -0.5f, 0.14f + std::sin(angle) * 0.52f}, 0,
                  {190, 90 - glm::degrees(angle), 0});
    }
    man.Begin("Weapon", "Torso", {0.26f, 0.62f, -0.6f});
    man.From({0, 0, 0}, {}, 1.15f);
    man.Bar(Iron, {0.16f, 0.2f, 1.1f}, {0, 0, 0.1f});
    man.Bar(Iron, {0.1f, 0.1f, 2.4f}, {0, 0.05f, -1.3f});
    man.Cylinder(Rust, {0.22f, 0.7f, 0.22f}, {0, 0.05f, -2.3f}, {-90, 0, 0}, 1, 6);
    man.Cylinder(Tin, {0.2f, 0.7f, 0.2f}, {0, 0.26f, -0.1f}, {-90, 0, 0}, 1.3f, 6);
    man.Mark("Muzzle", {0, 0.05f, -2.7f});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> FieldHealer() {
    ModelBuilder man = Rebel(Hide, White, White);
    // A sash, and the sign of help where it is seen.
    man.From({0, 0.5f, 0});
    man.Bar(TeamPaint, {0.3f, 1.25f, 0.72f}, {0, 0, 0}, {0, 0, 40});
    man.From({0, 0.62f, 0.66f});
    man.Wedge(Hide, {0.9f, 0.9f, 0.5f}, {0.7f, 0.4f}, {0, 0, 0});
    for (const float z : {0.28f, -1.02f}) {
        man.Bar(Green, {0.62f, 0.2f, 0.08f}, {0, 0, z});
        man.Bar(Green, {0.2f, 0.62f, 0.08f}, {0, 0, z});
    }
    man.Cylinder(TeamPaint, {0.36f, 1.1f, 0.36f}, {0, 0.56f, 0}, {0, 0, 90}, 1, 7);
    man.From({0.44f, 0.4f, -0.72f});
    man.Bar(Timber, {0.1f, 2.6f, 0.1f}, {0, 0.1f, 0});
    man.Bar(Green, {0.5f, 0.14f, 0.1f}, {0, 1.3f, 0});
    man.Bar(Green, {0.14f, 0.5f, 0.12f}, {0, 1.3f, 0});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> Saboteur() {
    ModelBuilder man = Rebel(TeamDark, TeamPaint, Yellow);
    man.From({0, 0.5f, 0});
    man.Bar(Yellow, {1.14f, 0.16f, 0.7f}, {0, 0.2f, 0});
    man.Bar(Boots, {1.16f, 0.2f, 0.7f}, {0, -0.3f, 0});
    // A pipe wrench over the shoulder, and a box with a plunger.
    man.From({-0.5f, 0.95f, -0.35f}, {38, 0, 12});
    man.Bar(Red, {0.15f, 1.7f, 0.15f}, {0, 0, 0});
    man.Box(Tin, {0.5f, 0.26f, 0.2f}, {0.08f, 0.9f, 0});
    man.Bar(Tin, {0.16f, 0.34f, 0.18f}, {0.26f, 1.1f, 0});
    man.From({0.62f, 0.05f, -0.45f});
    man.Box(Timber, {0.5f, 0.46f, 0.56f}, {0, 0, 0});
    man.Bar(Iron, {0.08f, 0.4f, 0.08f}, {0, 0.4f, 0});
    man.Bar(Red, {0.46f, 0.1f, 0.1f}, {0, 0.6f, 0});
    return man.Take(LargerThanLife);
}

std::vector<ModelPart> AttackHound() {
    ModelBuilder dog(Grain::Cloth);
    // High shoulders and a low rump, under a plate.
    dog.Begin("Torso", {}, {0, 1, 0});
    dog.Wedge(Fur, {0.62f, 1.7f, 0.8f}, {0.46f, 0.5f}, {0, 0, 0.12f}, -0.04f, {90, 0, 0});
    dog.Box(TeamPaint, {0.78f, 0.5f, 0.8f}, {0, 0.2f, -0.32f}, {8, 0, 0});
    dog.Box(TeamShade, {0.66f, 0.34f, 0.6f}, {0, 0.14f, 0.42f}, {12, 0, 0});
    AddSpikes(dog, 4, {0, 0.42f, -0.6f}, {0, 0.24f, 0.6f}, 0.44f, {24, 0, 0});
    dog.Wedge(Mane, {0.5f, 0.5f, 0.5f}, {0.4f, 0.4f}, {0, 0.36f, -0.82f}, -0.1f, {-34, 0, 0});
    dog.Wedge(Fur, {0.5f, 0.6f, 0.44f}, {0.34f, 0.34f}, {0, 0.5f, -1.16f}, 0, {-82, 0, 0});
    dog.Bar(Iron, {0.32f, 0.26f, 0.4f}, {0, 0.42f, -1.52f});
    dog.Bar(Mane, {0.14f, 0.14f, 0.6f}, {0, 0.1f, 1.2f}, {34, 0, 0});
    for (const float side : Sides) {
        dog.Wedge(Mane, {0.16f, 0.4f, 0.1f}, {0.03f, 0.03f}, {side * 0.2f, 0.86f, -0.98f}, 0.1f, {0, 0, side * -14});
        dog.Bar(Orange, {0.08f, 0.08f, 0.06f}, {side * 0.13f, 0.62f, -1.44f});
    }
    dog.Mark("Brow", {0, 0.62f, -1.47f});
    for (const float side : Sides) {
        for (const float end : Sides) {
            dog.Begin(side * end < 0 ? "LeftLeg" : "RightLeg", {}, {side * 0.26f, 0.95f, end * 0.58f + 0.1f});
            dog.Wedge(Fur, {0.18f, 0.95f, 0.22f}, {0.26f, 0.36f}, {0, -0.47f, 0});
        }
    }
    return dog.Take(1.15f * LargerThanLife);
}

}  // namespace Ordovan::Content
