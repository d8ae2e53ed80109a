#include "Content/Army/Soldier.h"

namespace Ordovan::Content {

using namespace Engine;

ModelBuilder Soldier(const Paint& trousers, const Paint& chest) {
    ModelBuilder man(Grain::Cloth);
    for (const float side : Sides) {
        man.Begin(side < 0 ? "LeftLeg" : "RightLeg", {}, {side * 0.24f, 1.2f, 0});
        man.Box(trousers, {0.38f, 0.95f, 0.42f}, {0, -0.5f, 0});
        man.Bar(Boots, {0.4f, 0.3f, 0.58f}, {0, -1.05f, -0.08f});
        man.Bar(Boots, {0.3f, 0.24f, 0.08f}, {0, -0.48f, -0.22f});
    }
    man.Begin("Torso", {}, {0, 1.15f, 0});
    man.Wedge(chest, {0.82f, 0.95f, 0.52f}, {1.08f, 0.62f}, {0, 0.5f, 0});
    man.Ball(Skin, {0.56f, 0.6f, 0.56f}, {0, 1.28f, -0.02f}, 7);
    for (const float side : Sides) {
        man.Bar(Boots, {0.08f, 0.1f, 0.05f}, {side * 0.11f, 1.3f, -0.28f});
        man.Box(Boots, {0.26f, 0.24f, 0.16f}, {side * 0.24f, 0.04f, -0.3f});
    }
    man.Bar(Boots, {0.88f, 0.13f, 0.58f}, {0, 0.06f, 0});
    // Both hands hold what points forward.
    for (const float side : Sides) {
        man.Bar(chest, {0.28f, 0.28f, 0.72f}, {side * 0.56f, 0.66f, -0.22f}, {-28, side * -14, 0});
        man.Bar(Skin, {0.22f, 0.22f, 0.24f}, {side * 0.44f, 0.46f, -0.66f});
    }
    return man;
}

void Helmet(ModelBuilder& man, const Paint& paint) {
    man.From({0, 1.4f, 0});
    man.Ball(paint, {0.78f, 0.62f, 0.82f}, {0, 0.04f, 0.02f}, 8);
    man.Bar(paint, {0.6f, 0.07f, 0.3f}, {0, -0.04f, -0.38f}, {-12, 0, 0});
}

}  // namespace Ordovan::Content
