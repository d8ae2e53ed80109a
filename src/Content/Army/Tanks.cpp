#include "Content/Army/RunningGear.h"
#include "Content/Army/Vehicles.h"
#include "Content/Paints.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

/// What the heavy tank and its imitation are made of.
struct HeavyLook {
    Paint Hull;
    Paint Turret;
    Paint Skirts;
    Paint Guns;
    Paint Details;
};

void AddHeadlights(ModelBuilder& vehicle, float x, float y, float z) {
    for (const float side : Sides) {
        vehicle.Bar(Lamp, {0.3f, 0.2f, 0.08f}, {side * x, y, z});
    }
}

ModelBuilder HeavyShape(const HeavyLook& look) {
    constexpr Tracks Running{.Gauge = 4.2f, .Width = 1.3f, .Length = 7.2f, .Height = 1.5f};
    ModelBuilder tank;
    tank.Begin("Hull");
    AddTrackBands(tank, Running);
    tank.Wedge(look.Hull, {4.2f, 1.1f, 7}, {3.6f, 5}, {0, 1.6f, 0.1f}, 0.6f);
    for (const float side : Sides) {
        tank.Box(look.Skirts, {1.45f, 0.22f, 6.4f}, {side * 2.1f, 1.72f, 0.2f});
        for (int plate = 0; plate < 3; ++plate) {
            tank.Bar(look.Skirts, {0.16f, 0.8f, 1.8f}, {side * 2.82f, 1.3f, -1.7f + 1.95f * static_cast<float>(plate)});
        }
        tank.Cylinder(look.Details, {0.4f, 1.1f, 0.4f}, {side * 1.2f, 2.2f, 3.2f}, {70, 0, 0});
    }
    for (int grille = 0; grille < 4; ++grille) {
        tank.Bar(look.Details, {2, 0.1f, 0.2f}, {0, 2.2f, 1.9f + 0.35f * static_cast<float>(grille)});
    }
    // Blocks that blow up in place of the armour, and spare links across the bow.
    for (int block = 0; block < 5; ++block) {
        const float x = 0.72f * static_cast<float>(block - 2);
        tank.Box(look.Skirts, {0.62f, 0.16f, 0.8f}, {x, 1.9f, -2.55f}, {-48, 0, 0});
        tank.Bar(look.Details, {0.5f, 0.2f, 0.24f}, {x, 1.2f, -3.5f});
    }
    AddTreads(tank, Running);

    tank.Begin("Turret", {}, {0, 2.15f, -0.2f});
    tank.Wedge(look.Turret, {3.7f, 1.15f, 4.1f}, {2.7f, 3}, {0, 0.58f, 0.3f}, 0.2f);
    tank.Box(look.Skirts, {2.6f, 0.8f, 1}, {0, 0.6f, 2.5f});
    tank.Cylinder(look.Details, {1, 0.3f, 1}, {0.7f, 1.25f, 0.7f});
    tank.Box(look.Details, {0.7f, 0.16f, 0.9f}, {-0.7f, 1.2f, 0.7f});
    for (const float side : Sides) {
        for (int block = 0; block < 3; ++block) {
            tank.Box(look.Skirts, {0.14f, 0.62f, 0.86f},
                     {side * 1.66f, 0.6f, -0.75f + 0.95f * static_cast<float>(block)}, {0, 0, side * 23});
        }
    }
    tank.Begin("Barrel", "Turret", {0, 0.62f, -1.6f});
    for (const float side : Sides) {
        tank.Cylinder(look.Guns, {0.42f, 3.6f, 0.42f}, {side * 0.55f, 0, -1.7f}, {-90, 0, 0}, 0.85f);
        tank.Cylinder(look.Details, {0.56f, 0.6f, 0.56f}, {side * 0.55f, 0, -3.4f}, {-90, 0, 0});
    }
    tank.Box(look.Guns, {2, 0.8f, 0.7f}, {0, 0, 0});
    tank.Mark("Muzzle", {0, 0, -3.8f});
    return tank;
}

}  // namespace

std::vector<ModelPart> MediumTank() {
    constexpr Tracks Running{.Gauge = 3.1f, .Width = 0.95f, .Length = 5.7f, .Height = 1.15f};
    ModelBuilder tank;
    tank.Begin("Hull");
    AddTrackBands(tank, Running);
    tank.Wedge(Armor, {2.6f, 0.95f, 5.5f}, {2.5f, 3.7f}, {0, 1.2f, 0}, 0.45f);
    tank.Box(DarkArmor, {4, 0.16f, 4.4f}, {0, 1.36f, 0.5f});
    tank.Box(DarkSteel, {2, 0.24f, 1.2f}, {0, 1.72f, 1.7f});
    for (int grille = 0; grille < 4; ++grille) {
        tank.Bar(Steel, {1.7f, 0.08f, 0.12f}, {0, 1.86f, 1.3f + 0.27f * static_cast<float>(grille)});
    }
    tank.Box(Canvas, {0.7f, 0.4f, 1.3f}, {-1.5f, 1.6f, 1.6f});
    AddHeadlights(tank, 0.95f, 1.3f, -2.5f);
    for (const float side : Sides) {
        // Boxes on the track guards, with lids, and hooks to tow it by.
        tank.Box(TeamPaint, {0.8f, 0.36f, 1.3f}, {side * 1.52f, 1.6f, -0.4f - 0.25f * side});
        tank.Bar(Seam, {0.82f, 0.05f, 1.32f}, {side * 1.52f, 1.68f, -0.4f - 0.25f * side});
        tank.Bar(DarkSteel, {0.16f, 0.22f, 0.3f}, {side * 0.6f, 0.95f, -2.75f});
        tank.Bar(Seam, {0.06f, 0.05f, 1.5f}, {side * 0.7f, 1.5f, -1.95f}, {-29, 0, 0});
    }
    tank.Bar(Seam, {2.3f, 0.06f, 0.08f}, {0, 1.68f, -1.25f});
    AddTreads(tank, Running);

    tank.Begin("Turret", {}, {0, 1.66f, -0.3f});
    tank.Cylinder(TeamPaint, {2.8f, 0.85f, 3}, {0, 0.42f, 0}, {0, 22.5f, 0}, 0.74f);
    tank.Box(DarkArmor, {1.6f, 0.5f, 0.9f}, {0, 0.42f, 1.5f});
    tank.Cylinder(Steel, {0.85f, 0.25f, 0.85f}, {0.45f, 0.95f, 0.2f}, {}, 0.85f);
    tank.Cylinder(DarkSteel, {0.6f, 0.06f, 0.6f}, {0.45f, 1.1f, 0.2f});
    tank.Box(TeamDark, {0.7f, 0.08f, 0.6f}, {-0.42f, 0.87f, 0.2f});
    tank.Bar(DarkSteel, {0.34f, 0.14f, 0.14f}, {-0.42f, 0.93f, -0.35f});
    for (const float side : Sides) {
        for (int tube = 0; tube < 3; ++tube) {
            tank.Cylinder(DarkSteel, {0.16f, 0.4f, 0.16f},
                          {side * 1.22f, 0.66f, -0.55f + 0.22f * static_cast<float>(tube)}, {-35, side * -50, 0}, 1, 5);
        }
    }
    tank.Bar(DarkSteel, {0.06f, 1.7f, 0.06f}, {-0.8f, 1.3f, 1.2f});
    tank.Begin("Barrel", "Turret", {0, 0.45f, -1.2f});
    tank.Cylinder(Steel, {0.36f, 2.9f, 0.36f}, {0, 0, -1.5f}, {-90, 0, 0}, 0.85f);
    tank.Cylinder(DarkSteel, {0.5f, 0.5f, 0.5f}, {0, 0, -2.9f}, {-90, 0, 0});
    tank.Box(Steel, {0.9f, 0.6f, 0.6f}, {0, 0, 0});
    tank.Mark("Muzzle", {0, 0, -3.2f});
    return tank.Take();
}

std::vector<ModelPart> HeavyTank() {
    return HeavyShape({Armor, TeamPaint, DarkArmor, Steel, DarkSteel}).Take();
}

std::vector<ModelPart> Decoy() {
    ModelBuilder tank = HeavyShape({Canvas, Canvas, Timber, Timber, Timber});
    tank.Begin("Flag", "Turret", {-0.9f, 1.1f, 1.6f});
    tank.Bar(Timber, {0.12f, 2.6f, 0.12f}, {0, 1.3f, 0});
    tank.Bar(TeamPaint, {0.06f, 0.9f, 1.5f}, {0, 2.1f, 0.8f});
    return tank.Take();
}

std::vector<ModelPart> Artillery() {
    constexpr Tracks Running{.Gauge = 3, .Width = 0.9f, .Length = 6, .Height = 1.1f};
    ModelBuilder gun;
    gun.Begin("Hull");
    AddTrackBands(gun, Running);
    gun.Wedge(Armor, {2.5f, 0.8f, 5.8f}, {2.5f, 4.8f}, {0, 1.15f, 0}, 0.3f);
    gun.Wedge(TeamPaint, {2.9f, 0.9f, 1.7f}, {2.4f, 0.9f}, {0, 1.95f, -1.9f}, 0.2f);
    gun.Bar(Screen, {1.8f, 0.4f, 0.1f}, {0, 1.95f, -2.62f}, {-24, 0, 0});
    for (const float side : Sides) {
        gun.Box(Steel, {0.5f, 0.35f, 2}, {side * 1.2f, 1, 3.6f}, {-24, 0, 0});
        gun.Box(DarkSteel, {0.9f, 1, 0.25f}, {side * 1.2f, 0.55f, 4.5f}, {-14, 0, 0});
    }
    AddTreads(gun, Running);

    gun.Begin("Turret", {}, {0, 1.55f, 0.9f});
    gun.Cylinder(DarkSteel, {2.2f, 0.3f, 2.2f}, {0, 0.15f, 0});
    for (const float side : Sides) {
        gun.Wedge(TeamPaint, {0.35f, 1.7f, 2.2f}, {0.35f, 1}, {side * 0.95f, 1, 0}, 0);
    }
    gun.Wedge(Armor, {2.6f, 1.2f, 0.24f}, {2, 0.24f}, {0, 1.2f, -0.95f}, 0.3f);
    gun.Begin("Barrel", "Turret", {0, 1.4f, 0}, {32, 0, 0});
    gun.Box(Steel, {0.9f, 0.9f, 1.8f}, {0, 0, 0.4f});
    gun.Cylinder(Steel, {0.5f, 5.4f, 0.5f}, {0, 0, -2.8f}, {-90, 0, 0}, 0.8f);
    gun.Cylinder(DarkSteel, {0.34f, 2.6f, 0.34f}, {0, 0.42f, -1.3f}, {-90, 0, 0});
    gun.Box(DarkSteel, {0.8f, 0.55f, 0.6f}, {0, 0, -5.4f});
    gun.Mark("Muzzle", {0, 0, -5.8f});
    return gun.Take();
}

}  // namespace Ordovan::Content
