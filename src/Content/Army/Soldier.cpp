#include "Content/Army/Soldier.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

/// From one joint to the next.
void AddLimb(ModelBuilder& man, const Paint& paint, const Vector3& from, const Vector3& to, float width) {
    const Vector3 way = to - from;
    const float length = glm::length(way);
    const Vector3 angles(-glm::degrees(std::asin(way.y / length)), glm::degrees(std::atan2(way.x, way.z)), 0);
    man.Box(paint, {width, width, length + 0.6f * width}, (from + to) * 0.5f, angles);
}

void AddLeg(ModelBuilder& man, const Paint& trousers, bool isLeft) {
    man.Begin(isLeft ? "LeftLeg" : "RightLeg", {}, {isLeft ? -0.23f : 0.23f, 1.2f, 0});
    man.Wedge(trousers, {0.33f, 0.66f, 0.38f}, {0.42f, 0.5f}, {0, -0.27f, 0});
    man.Begin(isLeft ? "LeftShin" : "RightShin", isLeft ? "LeftLeg" : "RightLeg", {0, -0.57f, 0});
    man.Wedge(trousers, {0.29f, 0.42f, 0.32f}, {0.34f, 0.38f}, {0, -0.18f, 0.01f});
    man.Bar(Webbing, {0.3f, 0.24f, 0.12f}, {0, 0, -0.2f}, {8, 0, 0});
    man.Wedge(Boots, {0.36f, 0.3f, 0.66f}, {0.32f, 0.4f}, {0, -0.48f, -0.1f}, 0.1f);
    man.Bar(Rubber, {0.38f, 0.08f, 0.68f}, {0, -0.59f, -0.1f});
}

}  // namespace

ModelBuilder Soldier(const Paint& trousers, const Paint& chest, const Grip& grip) {
    ModelBuilder man(Grain::Cloth);
    AddLeg(man, trousers, true);
    AddLeg(man, trousers, false);
    man.Begin("Torso", {}, {0, 1.15f, 0});
    man.Box(trousers, {0.76f, 0.34f, 0.48f}, {0, 0.06f, 0});
    man.Wedge(chest, {0.74f, 0.78f, 0.48f}, {1.0f, 0.6f}, {0, 0.6f, 0});
    man.Bar(Boots, {0.82f, 0.11f, 0.54f}, {0, 0.22f, 0});
    // Pouches on the belt, and a vest above them.
    for (const float x : {-0.27f, 0.0f, 0.27f}) {
        man.Bar(Webbing, {0.22f, 0.24f, 0.14f}, {x, 0.2f, -0.32f});
    }
    man.Box(Webbing, {0.56f, 0.4f, 0.1f}, {0, 0.66f, -0.3f}, {-6, 0, 0});
    man.Cylinder(Skin, {0.28f, 0.22f, 0.28f}, {0, 1.04f, 0}, {}, 1, 6);
    man.Ball(Skin, {0.5f, 0.56f, 0.52f}, {0, 1.27f, -0.03f}, 7);
    man.Bar(Skin, {0.1f, 0.14f, 0.1f}, {0, 1.21f, -0.29f});
    for (const float side : Sides) {
        man.Bar(Boots, {0.09f, 0.08f, 0.05f}, {side * 0.1f, 1.3f, -0.27f});
        const Vector3 shoulder(side * 0.56f, 0.84f, 0.02f);
        const Vector3& hand = side > 0 ? grip.Right : grip.Left;
        // The elbow hangs out and down.
        const Vector3 elbow = (shoulder + hand) * 0.5f + Vector3(side * 0.16f, -0.16f, 0.08f);
        AddLimb(man, chest, shoulder, elbow, 0.27f);
        AddLimb(man, chest, elbow, hand, 0.22f);
        man.Bar(Boots, {0.2f, 0.22f, 0.24f}, hand);
        man.Box(chest, {0.4f, 0.2f, 0.5f}, {side * 0.57f, 0.96f, 0.02f}, {0, 0, side * -20});
    }
    return man;
}

void Helmet(ModelBuilder& man, const Paint& paint) {
    man.From({0, 1.4f, 0});
    man.Ball(paint, {0.7f, 0.6f, 0.76f}, {0, 0.02f, 0.02f}, 8);
    man.Cylinder(paint, {0.82f, 0.08f, 0.9f}, {0, -0.06f, 0}, {-5, 0, 0}, 0.88f, 8);
    // Goggles, pushed up.
    man.Bar(Boots, {0.73f, 0.09f, 0.78f}, {0, 0.05f, 0.01f});
    man.Box(Screen, {0.42f, 0.16f, 0.14f}, {0, 0.08f, -0.36f}, {-20, 0, 0});
}

void Backpack(ModelBuilder& man, const Paint& paint) {
    man.From({0, 0.62f, 0.46f});
    man.Box(paint, {0.66f, 0.7f, 0.34f}, {0, 0, 0});
    man.Box(Webbing, {0.5f, 0.24f, 0.12f}, {0, -0.12f, 0.2f});
    // A rolled blanket.
    man.Cylinder(Canvas, {0.24f, 0.78f, 0.24f}, {0, 0.44f, 0.02f}, {0, 0, 90}, 1, 7);
    for (const float side : Sides) {
        man.Bar(Boots, {0.07f, 0.28f, 0.28f}, {side * 0.22f, 0.44f, 0.02f});
    }
}

}  // namespace Ordovan::Content
