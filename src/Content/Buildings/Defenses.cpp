#include "Content/Buildings/Buildings.h"
#include "Content/Buildings/Masonry.h"

namespace Ordovan::Content {

using namespace Engine;

std::vector<ModelPart> GuardTower() {
    ModelBuilder tower = Foundation(2, 2);
    tower.Wedge(Concrete, {8, 8.4f, 8}, {5.4f, 5.4f}, {0, 4.6f, 0});
    tower.Box(TeamPaint, {7.4f, 1.1f, 7.4f}, {0, 8.8f, 0});
    tower.Box(DarkConcrete, {6.4f, 0.4f, 6.4f}, {0, 9.4f, 0});
    for (const float side : Sides) {
        tower.Bar(Pane, {2.6f, 0.6f, 0.2f}, {0, 6.6f, side * 3.2f}, {side * -9, 0, 0});
        tower.Bar(Pane, {0.2f, 0.6f, 2.6f}, {side * 3.2f, 6.6f, 0}, {0, 0, side * 9});
        tower.Bar(TeamPaint, {1.2f, 7, 0.3f}, {side * 2, 4.4f, -3.5f}, {9, 0, 0});
    }
    tower.Bar(DarkSteel, {2, 2.8f, 0.3f}, {0, 2, -3.9f}, {9, 0, 0});
    // Sandbags on its rim, steps at its back, and a searchlight.
    for (const float side : Sides) {
        for (int sack = 0; sack < 4; ++sack) {
            const float along = 1.5f * (static_cast<float>(sack) - 1.5f);
            tower.Plate(Sand, {1.4f, 0.5f, 0.8f}, {along, 9.6f, side * 3.1f});
            tower.Plate(Sand, {0.8f, 0.5f, 1.3f}, {side * 3.1f, 9.6f, along});
        }
        tower.Bar(Steel, {0.14f, 8.6f, 0.14f}, {side * 0.5f + 2, 4.8f, 3.75f}, {-9, 0, 0});
        tower.Wedge(DarkConcrete, {1.6f, 2.6f, 1.6f}, {1, 1}, {side * 5.6f, 1.7f, -5.6f});
        tower.Wedge(DarkConcrete, {1.6f, 2.6f, 1.6f}, {1, 1}, {side * 5.6f, 1.7f, 5.6f});
    }
    for (int rung = 0; rung < 8; ++rung) {
        tower.Bar(Steel, {1, 0.1f, 0.1f},
                  {2, 1.2f + static_cast<float>(rung), 4.3f - 0.158f * static_cast<float>(rung)});
    }
    tower.Cylinder(DarkSteel, {0.9f, 0.7f, 0.9f}, {-2.6f, 10.4f, -2.6f}, {-70, 45, 0}, 1.2f, 8);
    tower.Cylinder(Lamp, {0.9f, 0.06f, 0.9f}, {-2.86f, 10.27f, -2.86f}, {-70, 45, 0}, 1, 8);
    tower.Begin("Turret", {}, {0, 9.6f, 0});
    tower.Cylinder(DarkSteel, {3.4f, 0.4f, 3.4f}, {0, 0.1f, 0});
    tower.Wedge(TeamPaint, {3.6f, 1.9f, 0.4f}, {2.8f, 0.4f}, {0, 1.2f, -1.2f}, 0.3f);
    tower.Box(DarkArmor, {1.8f, 1.2f, 1.8f}, {0, 0.9f, 0.2f});
    tower.Begin("Barrel", "Turret", {0, 1.4f, -0.6f});
    for (const float side : Sides) {
        tower.Cylinder(DarkSteel, {0.42f, 3.6f, 0.42f}, {side * 0.5f, 0, -1.8f}, {-90, 0, 0});
        tower.Cylinder(Steel, {0.6f, 0.7f, 0.6f}, {side * 0.5f, 0, -1.4f}, {-90, 0, 0});
    }
    tower.Mark("Muzzle", {0, 0, -3.7f});
    return tower.Take();
}

std::vector<ModelPart> AntiTankBunker() {
    ModelBuilder bunker = Foundation(2, 2);
    bunker.Cylinder(DarkConcrete, {14, 3.2f, 14}, {0, 2, 0}, {0, 22.5f, 0}, 0.72f, 8);
    bunker.Cylinder(TeamPaint, {10.4f, 0.5f, 10.4f}, {0, 3.8f, 0}, {0, 22.5f, 0}, 0.96f, 8);
    for (int slit = 0; slit < 4; ++slit) {
        const float angle = static_cast<float>(slit) * 90;
        bunker.Bar(DarkSteel, {3, 0.6f, 0.6f}, Rotation({0, angle, 0}) * Vector3(0, 2.6f, -5.3f), {0, angle, 0});
    }
    for (int ray = 0; ray < 8; ++ray) {
        const float angle = 45 * static_cast<float>(ray) + 22.5f;
        const Quaternion turn = Rotation({0, angle, 0});
        bunker.Wedge(Concrete, {1.3f, 3.4f, 0.9f}, {0.8f, 0.5f}, turn * Vector3(0, 2, 6.4f), -1.1f, {0, angle, 0});
        bunker.Plate(Sand, {1.9f, 0.5f, 0.8f}, turn * Vector3(0.9f, 4.2f, 4.4f), {0, angle + 12, 0});
    }
    AddWarning(bunker, 6, 0.5f, {0, Floor + 0.05f, -7});
    bunker.Begin("Turret", {}, {0, 4, 0});
    bunker.Cylinder(DarkSteel, {6.6f, 0.4f, 6.6f}, {0, 0.1f, 0}, {}, 1, 10);
    bunker.Cylinder(TeamPaint, {6.2f, 2, 6.6f}, {0, 1.2f, 0}, {0, 22.5f, 0}, 0.66f, 8);
    bunker.Box(DarkArmor, {3, 1.2f, 1.8f}, {0, 1.1f, 2.8f});
    bunker.Cylinder(DarkSteel, {1.5f, 0.3f, 1.5f}, {0.9f, 2.3f, 0.8f}, {}, 0.9f, 9);
    bunker.Cylinder(TeamDark, {1.1f, 0.12f, 1.1f}, {0.9f, 2.48f, 0.8f}, {}, 1, 9);
    bunker.Box(DarkSteel, {0.8f, 0.6f, 0.9f}, {-1, 2.4f, -0.3f});
    bunker.Bar(White, {0.3f, 0.04f, 1.3f}, {-0.9f, 2.22f, 1.2f});
    bunker.Bar(White, {0.3f, 0.04f, 1.3f}, {-0.4f, 2.22f, 1.2f});
    bunker.Begin("Barrel", "Turret", {0, 1.2f, -2.2f});
    bunker.Box(Steel, {1.8f, 1.3f, 1.4f}, {0, 0, -0.1f});
    bunker.Cylinder(Steel, {0.9f, 6.4f, 0.9f}, {0, 0, -3.4f}, {-90, 0, 0}, 0.8f);
    bunker.Cylinder(DarkSteel, {1.2f, 1.1f, 1.2f}, {0, 0, -6.4f}, {-90, 0, 0});
    bunker.Mark("Muzzle", {0, 0, -7});
    return bunker.Take();
}

std::vector<ModelPart> AntiAirTower() {
    ModelBuilder tower = Foundation(2, 2);
    tower.Box(DarkConcrete, {9, 1.6f, 9}, {0, 1.2f, 0});
    AddLattice(tower, Steel, 6.6f, 4.4f, 5.6f, {0, 1.8f, 0});
    tower.Box(Steel, {1.4f, 5.6f, 1.4f}, {0, 4.6f, 0});
    tower.Cylinder(TeamPaint, {8, 0.9f, 8}, {0, 7.6f, 0}, {0, 22.5f, 0}, 1, 8);
    tower.Cylinder(Zinc, {6.8f, 0.1f, 6.8f}, {0, 8.04f, 0}, {0, 22.5f, 0}, 1, 8);
    for (int post = 0; post < 8; ++post) {
        const float angle = 45 * static_cast<float>(post);
        const Quaternion turn = Rotation({0, angle, 0});
        tower.Bar(Steel, {0.12f, 1.1f, 0.12f}, turn * Vector3(0, 8.6f, 3.75f), {0, angle, 0});
        tower.Bar(Yellow, {3, 0.12f, 0.12f}, turn * Vector3(0, 9.1f, 3.6f), {0, angle, 0});
    }
    for (const float side : Sides) {
        tower.Box(Olive, {2, 1.2f, 1.4f}, {side * 5.4f, 1.1f, 5}, {0, side * 8, 0});
        tower.Box(DarkConcrete, {1.8f, 1.5f, 1.8f}, {side * 5.6f, 1.2f, -5.6f});
        tower.Plate(TeamPaint, {1.9f, 0.3f, 1.9f}, {side * 5.6f, 2, -5.6f});
    }
    tower.Begin("Turret", {}, {0, 8, 0});
    tower.Cylinder(DarkSteel, {3.6f, 0.5f, 3.6f}, {0, 0.2f, 0});
    tower.Box(TeamPaint, {1.7f, 2.6f, 2}, {0, 1.6f, 0});
    tower.Begin("Barrel", "Turret", {0, 2.6f, 0}, {30, 0, 0});
    for (const float side : Sides) {
        tower.Box(White, {1.9f, 2.2f, 4.4f}, {side * 1.9f, 0, -0.2f});
        tower.Bar(TeamPaint, {2, 2.3f, 0.6f}, {side * 1.9f, 0, 1});
        for (const float up : Sides) {
            for (const float x : {1.45f, 2.35f}) {
                tower.Cylinder(Red, {0.66f, 1.1f, 0.66f}, {side * x, up * 0.52f, -2.7f}, {-90, 0, 0}, 0.15f, 7);
            }
        }
    }
    tower.Mark("Muzzle", {0, 0, -3});
    return tower.Take();
}

std::vector<ModelPart> Wall() {
    // Arms to all four sides, so that walls in neighbouring cells join.
    ModelBuilder wall;
    wall.Begin("Body");
    wall.Wedge(Concrete, {8, 3.4f, 2.8f}, {8, 1.9f}, {0, 1.6f, 0});
    wall.Wedge(Concrete, {2.8f, 3.4f, 8}, {1.9f, 8}, {0, 1.6f, 0});
    wall.Wedge(DarkConcrete, {4, 4.2f, 4}, {3.2f, 3.2f}, {0, 2, 0});
    wall.Box(TeamPaint, {3.5f, 0.6f, 3.5f}, {0, 4.3f, 0});
    wall.Plate(DarkConcrete, {2, 0.4f, 2}, {0, 4.75f, 0});
    for (const float yaw : {0.0f, 90.0f}) {
        // Wire along its top.
        wall.From(Vector3(0), {0, yaw, 0});
        for (const float side : Sides) {
            wall.Bar(DarkConcrete, {2.2f, 0.3f, 2.1f}, {side * 2.9f, 3.4f, 0});
            wall.Bar(Steel, {0.12f, 1.2f, 0.12f}, {side * 3.2f, 4, 0});
            for (const float up : {3.9f, 4.4f}) {
                wall.Bar(Steel, {2.1f, 0.07f, 0.07f}, {side * 2.9f, up, 0});
            }
        }
    }
    return wall.Take();
}

std::vector<ModelPart> Mine() {
    ModelBuilder mine;
    mine.Begin("Body");
    mine.Cylinder(DarkSteel, {3.2f, 0.6f, 3.2f}, {0, 0.4f, 0}, {}, 0.84f, 10);
    mine.Cylinder(TeamPaint, {2.2f, 0.3f, 2.2f}, {0, 0.8f, 0}, {}, 0.9f, 10);
    for (int horn = 0; horn < 5; ++horn) {
        const Vector3 out = Rotation({0, 72 * static_cast<float>(horn), 0}) * Vector3(0, 0.8f, 1.2f);
        mine.Cylinder(Steel, {0.24f, 0.5f, 0.24f}, out, {}, 0.6f, 5);
    }
    mine.Ball({Color::Hex(0xFF4A32), ModelFinish::Glow}, Vector3(0.7f), {0, 1, 0}, 7);
    return mine.Take();
}

}  // namespace Ordovan::Content
