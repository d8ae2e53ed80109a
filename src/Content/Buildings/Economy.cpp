#include "Content/Buildings/Buildings.h"
#include "Content/Buildings/Masonry.h"
#include "Content/Landscape/Crystal.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

void AddCoolingTower(ModelBuilder& plant, const Vector3& at) {
    plant.Cylinder(Plaster, {8, 6, 8}, at + Vector3(0, 3, 0), {}, 0.68f, 14);
    plant.Cylinder(Plaster, {5.44f, 3.4f, 5.44f}, at + Vector3(0, 7.7f, 0), {}, 1.12f, 14);
    plant.Cylinder(TeamPaint, {6.3f, 0.9f, 6.3f}, at + Vector3(0, 9.5f, 0), {}, 1.02f, 14);
    plant.Cylinder(Asphalt, {5.4f, 0.1f, 5.4f}, at + Vector3(0, 9.96f, 0), {}, 1, 14);
}

}  // namespace

std::vector<ModelPart> ConstructionYard() {
    ModelBuilder yard = Foundation(4, 4);
    // The great hall under a vault.
    yard.Box(Plaster, {17, 6, 15}, {-4.6f, 3.4f, 5}, {});
    yard.Cylinder(Zinc, {17, 15.4f, 10}, {-4.6f, 6.2f, 5}, {90, 0, 0}, 1, 16);
    for (int rib = 0; rib < 4; ++rib) {
        const bool isPanel = rib == 1;
        AddHoop(yard, isPanel ? TeamPaint : DarkZinc, {17.5f, isPanel ? 3.4f : 0.8f, 10.5f},
                {-4.6f, 6.2f, -1.9f + 4.6f * static_cast<float>(rib)}, {90, 0, 0}, 16);
    }
    yard.Bar(Steel, {10.6f, 0.6f, 0.6f}, {-4.6f, 6.8f, -2.7f});
    AddWarning(yard, 10, 1.6f, {-4.6f, Floor + 0.02f, -4.2f});
    AddSkylight(yard, {2.4f, 1.7f}, {-4.6f, 11.18f, -0.2f});
    AddSkylight(yard, {2.4f, 1.7f}, {-4.6f, 11.18f, 5.6f});
    AddSkylight(yard, {2.4f, 3}, {-4.6f, 11.18f, 9.6f});
    // The office, with its masts.
    AddWalls(yard, DarkPlaster, {8, 8.5f, 9}, {9.4f, 4.6f, 8});
    AddFlatRoof(yard, {8.5f, 0.7f, 9.5f}, {9.4f, 9.1f, 8});
    yard.Box(Steel, {2.2f, 1, 1.8f}, {7.6f, 9.9f, 9});
    yard.Cylinder(DarkSteel, {1.4f, 0.3f, 1.4f}, {7.6f, 10.5f, 9});
    yard.Mark("Searchlight", {7.6f, 10.8f, 9});
    yard.Box(Steel, {1.6f, 0.8f, 1.6f}, {10.6f, 9.8f, 6});
    for (const float up : {3.4f, 6.6f}) {
        AddWindows(yard, 3, 2.3f, {1.5f, 1.3f}, {9.4f, up, 3.45f});
    }
    yard.Bar(Steel, {0.25f, 5, 0.25f}, {11.6f, 12, 10});
    AddSkylight(yard, {2, 2.4f}, {10.6f, 9.5f, 9});
    // What is to be built with.
    for (int layer = 0; layer < 3; ++layer) {
        const auto up = static_cast<float>(layer);
        yard.Bar(Orange, {6, 0.5f, 0.5f}, {-9, 0.8f + 0.55f * up, -9 + 0.3f * up});
        yard.Bar(Orange, {6, 0.5f, 0.5f}, {-9, 0.8f + 0.55f * up, -10.2f + 0.3f * up});
        yard.Box(Timber, {3.4f, 0.9f, 3.4f}, {-2.5f, 1 + 0.95f * up, -10}, {0, 7 * up, 0});
    }
    yard.Cylinder(DarkConcrete, {5, 0.8f, 5}, {8.8f, 0.8f, -7.5f}, {}, 0.9f);
    AddLattice(yard, Yellow, 2, 2, 13, {8.8f, 1, -7.5f});

    AddGates(yard, {10, 6}, {{-4.6f, 6.5f, -2.5f}});
    AddBeacon(yard, {11.6f, 14.6f, 10});
    yard.Begin("Crane", {}, {8.8f, 14, -7.5f});
    yard.Box(Yellow, {2.6f, 1.6f, 2.6f}, {0, 0.8f, 0});
    yard.Bar(Pane, {1.6f, 0.9f, 0.1f}, {0, 0.9f, -1.34f});
    for (const float side : Sides) {
        yard.Bar(Yellow, {0.3f, 0.3f, 16}, {side * 0.7f, 1.9f, -3.4f});
    }
    yard.Bar(Yellow, {0.3f, 0.3f, 14}, {0, 3, -3.4f}, {-3, 0, 0});
    for (int strut = 0; strut < 6; ++strut) {
        yard.Bar(Yellow, {1.5f, 0.2f, 0.2f}, {0, 1.9f, 3.5f - 2.6f * static_cast<float>(strut)});
    }
    yard.Box(DarkConcrete, {2, 1.6f, 1.8f}, {0, 1.4f, 3.8f});
    yard.Bar(DarkSteel, {0.12f, 6, 0.12f}, {0, -1.1f, -9.5f});
    yard.Box(Steel, {1.2f, 0.7f, 1.2f}, {0, -4, -9.5f});
    return yard.Take();
}

std::vector<ModelPart> PowerPlant() {
    ModelBuilder plant = Foundation(3, 3);
    AddCoolingTower(plant, {-5.6f, Floor, 5});
    AddCoolingTower(plant, {5, Floor, 5.6f});
    AddWalls(plant, DarkPlaster, {13, 4.6f, 6}, {-3, 2.7f, -5.6f});
    plant.Wedge(Zinc, {13.6f, 1.6f, 6.6f}, {12, 1.4f}, {-3, 5.7f, -5.6f});
    plant.Wedge(TeamPaint, {4, 1.66f, 6.7f}, {4, 1.5f}, {-3, 5.72f, -5.6f});
    AddWindows(plant, 5, 2.4f, {1.5f, 1.8f}, {-3, 3, -8.62f});
    // Coils that hum.
    for (int coil = 0; coil < 3; ++coil) {
        const float z = -8.4f + 3 * static_cast<float>(coil);
        plant.Box(Steel, {2.4f, 1.2f, 2}, {7.6f, 1.1f, z});
        plant.Cylinder(Orange, {0.9f, 2.2f, 0.9f}, {7.6f, 2.7f, z});
        plant.Cylinder(DarkSteel, {1.3f, 0.2f, 1.3f}, {7.6f, 2.5f, z});
        plant.Cylinder(DarkSteel, {1.3f, 0.2f, 1.3f}, {7.6f, 3.2f, z});
        plant.Ball({Color::Hex(0xBFE8FF), ModelFinish::Glow}, Vector3(0.9f), {7.6f, 4, z}, 7);
    }
    for (const float side : Sides) {
        plant.Cylinder(Steel, {0.9f, 5, 0.9f}, {side * 4.6f - 0.5f, 1.6f, -1}, {90, 0, 0});
    }
    // Rungs and a walk round each tower, and light from the turbines through the roof.
    for (const Vector3& tower : {Vector3(-5.6f, Floor, 5), Vector3(5, Floor, 5.6f)}) {
        plant.Cylinder(Steel, {6.1f, 0.16f, 6.1f}, tower + Vector3(0, 7, 0), {}, 1, 14);
        plant.Bar(DarkSteel, {0.5f, 9.4f, 0.2f}, tower + Vector3(0, 4.8f, -3.25f), {11, 0, 0});
        plant.Mark("Chimney", tower + Vector3(0, 10, 0));
    }
    AddSkylight(plant, {2.6f, 1.6f}, {-7.4f, 5.9f, -7}, {-32, 0, 0});
    AddSkylight(plant, {2.6f, 1.6f}, {1.4f, 5.9f, -7}, {-32, 0, 0});
    plant.Bar(Yellow, {3.4f, 0.06f, 0.3f}, {7.6f, Floor + 0.05f, -10.2f});
    AddFans(plant, {{8, 1.2f, 0.4f}});
    return plant.Take();
}

std::vector<ModelPart> Refinery() {
    ModelBuilder refinery = Foundation(4, 4);
    AddWalls(refinery, Plaster, {14, 8, 11}, {4.5f, 4.4f, 6});
    refinery.Wedge(Zinc, {14.8f, 2.4f, 11.8f}, {9, 7}, {4.5f, 9.5f, 6});
    refinery.Wedge(TeamPaint, {4.2f, 2.46f, 11.9f}, {4.2f, 7.1f}, {4.5f, 9.52f, 6});
    refinery.Box(Steel, {7.4f, 0.7f, 3}, {4.5f, 10.8f, 6});
    AddWindows(refinery, 5, 2.6f, {1.4f, 2}, {4.5f, 5.4f, 0.45f});
    // Columns in which the crystal melts.
    for (int column = 0; column < 3; ++column) {
        const float x = -11 + 4.4f * static_cast<float>(column);
        const float tall = 13 - 2 * static_cast<float>(column);
        refinery.Cylinder(Steel, {3.4f, tall, 3.4f}, {x, Floor + tall / 2, 9.5f}, {}, 1, 10);
        refinery.Cylinder(Melt, {3.5f, 0.9f, 3.5f}, {x, tall * 0.45f, 9.5f}, {}, 1, 10);
        refinery.Cylinder(Melt, {3.5f, 0.9f, 3.5f}, {x, tall * 0.72f, 9.5f}, {}, 1, 10);
        refinery.Ball(TeamPaint, {3.4f, 2.4f, 3.4f}, {x, Floor + tall, 9.5f}, 10);
        refinery.Cylinder(DarkSteel, {0.7f, 6, 0.7f}, {x, 1.4f, 5.5f}, {90, 0, 0});
    }
    // What harvesters have brought, and a belt up into the hall.
    AddUnloadingEdge(refinery, 24, 14.2f);
    refinery.Box(Asphalt, {12, 0.2f, 8.4f}, {-6.5f, Floor, -8});
    for (const float side : Sides) {
        refinery.Box(DarkConcrete, {0.9f, 1.8f, 9.2f}, {-6.5f + side * 6, 1.3f, -8});
        refinery.Box(DarkConcrete, {11.2f, 1.8f, 0.9f}, {-6.5f, 1.3f, -8 + side * 4.2f});
    }
    AddCrystalHeap(refinery, {10.8f, 4.8f, 7.4f}, {-6.5f, Floor, -8});
    refinery.Box(DarkSteel, {7, 1.4f, 4}, {-6.5f, 1.2f, -1.6f});
    AddCrystalHeap(refinery, {6, 2.4f, 3}, {-6.5f, 1.5f, -1.6f});
    refinery.Bar(DarkSteel, {2.2f, 0.7f, 10}, {-0.7f, 4.2f, -0.6f}, {-31, 67, 0});
    refinery.Cylinder(DarkPlaster, {2.6f, 16, 2.6f}, {10.5f, 8, 10.5f}, {}, 0.7f, 10);
    refinery.Cylinder(Red, {2.2f, 1.2f, 2.2f}, {10.5f, 14.4f, 10.5f}, {}, 0.95f, 10);
    refinery.Cylinder(White, {5.4f, 4.4f, 5.4f}, {9.5f, 2.6f, -8.5f}, {}, 1, 12);
    refinery.Cylinder(TeamPaint, {5.6f, 0.8f, 5.6f}, {9.5f, 4.9f, -8.5f}, {}, 0.5f, 12);
    refinery.Cylinder(Steel, {1.2f, 0.4f, 1.2f}, {9.5f, 5.4f, -8.5f}, {}, 1, 8);
    refinery.Bar(DarkSteel, {0.5f, 4.4f, 0.2f}, {9.5f, 2.7f, -11.3f});
    // Walks between the columns, and pipes from the tank to the hall.
    refinery.Bar(Yellow, {12, 0.2f, 0.9f}, {-6.6f, 8.6f, 7.6f});
    refinery.Bar(DarkSteel, {12, 0.1f, 0.1f}, {-6.6f, 9.4f, 7.2f});
    for (const float x : {8.4f, 9.6f}) {
        refinery.Cylinder(x < 9 ? Orange : Steel, {0.5f, 6.4f, 0.5f}, {x, 3.2f, -3}, {90, 0, 0}, 1, 7);
    }
    for (const float side : Sides) {
        AddSkylight(refinery, {2.4f, 2}, {4.5f + side * 3.9f, 9.5f, 1.6f}, {-45, 0, 0});
    }
    refinery.Mark("Chimney", {10.5f, 16.2f, 10.5f});
    AddFans(refinery, {{2.6f, 11.25f, 6}, {6.4f, 11.25f, 6}});
    AddBeacon(refinery, {-11, 15, 9.5f});
    return refinery.Take();
}

std::vector<ModelPart> CrystalSilo() {
    ModelBuilder silo = Foundation(2, 2);
    silo.Cylinder(DarkConcrete, {11, 1, 11}, {0, 1, 0}, {}, 0.94f, 12);
    silo.Cylinder(Melt, {6.4f, 5, 6.4f}, {0, 4, 0}, {}, 1, 12);
    for (int stave = 0; stave < 12; ++stave) {
        const float angle = 30 * static_cast<float>(stave);
        silo.Inlay(CrystalSpike(CrystalKind::Toxic, stave, 6.6f, 2),
                   Pose(Rotation({0, angle + 15, 0}) * Vector3(0, 1.4f, 3.2f), Rotation({0, angle, 0})));
        silo.Bar(Steel, {1.3f, 5.4f, 0.7f}, Rotation({0, angle, 0}) * Vector3(0, 4.2f, 4.15f), {0, angle, 0});
    }
    silo.Cylinder(TeamPaint, {9.6f, 0.8f, 9.6f}, {0, 4.2f, 0}, {}, 1, 12);
    silo.Cylinder(Zinc, {10, 2.4f, 10}, {0, 8, 0}, {}, 0.3f, 12);
    silo.Cylinder(TeamPaint, {7.2f, 1.3f, 7.2f}, {0, 8.7f, 0}, {}, 0.42f, 12);
    silo.Cylinder(Steel, {1.8f, 1, 1.8f}, {0, 9.4f, 0});
    silo.Bar(Steel, {1, 7, 0.3f}, {0, 4.2f, -5.1f}, {8, 0, 0});
    silo.Box(Plaster, {3, 2.6f, 2.6f}, {-4.8f, 1.6f, -4.8f});
    silo.Bar(Pane, {1.2f, 0.9f, 0.1f}, {-4.8f, 1.9f, -6.14f});
    silo.Plate(TeamPaint, {3.4f, 0.4f, 3}, {-4.8f, 3.1f, -4.8f});
    for (int rib = 0; rib < 6; ++rib) {
        silo.Bar(DarkZinc, {0.24f, 0.2f, 4.2f},
                 Rotation({0, 60 * static_cast<float>(rib), 0}) * Vector3(0, 8.06f, 3.3f),
                 {34.5f, 60 * static_cast<float>(rib), 0});
    }
    silo.Cylinder(Steel, {0.7f, 5, 0.7f}, {5.2f, 3, 4}, {}, 1, 7);
    silo.Cylinder(Steel, {0.7f, 3, 0.7f}, {4.2f, 5.4f, 3}, {0, -38, 90}, 1, 7);
    return silo.Take();
}

std::vector<ModelPart> OilDerrick() {
    ModelBuilder derrick = Foundation(2, 2);
    AddLattice(derrick, Steel, 6, 1.6f, 13, {-2.6f, Floor, 2.4f});
    derrick.Box(TeamPaint, {2.6f, 0.7f, 2.6f}, {-2.6f, 13.6f, 2.4f});
    derrick.Cylinder(DarkSteel, {0.4f, 13, 0.4f}, {-2.6f, 7, 2.4f});
    derrick.Cylinder(Orange, {3.6f, 3.4f, 3.6f}, {4.4f, 2.2f, 4.2f}, {}, 1, 10);
    derrick.Cylinder(TeamPaint, {3.7f, 0.5f, 3.7f}, {4.4f, 3.2f, 4.2f}, {}, 1, 10);
    derrick.Box(DarkConcrete, {8.6f, 0.6f, 2.6f}, {1, 0.8f, -3.6f});
    for (const float side : Sides) {
        derrick.Bar(Yellow, {0.4f, 4.6f, 0.4f}, {1, 3, -3.6f + side * 0.7f}, {side * 9, 0, 0});
    }
    derrick.Box(Steel, {2, 1.6f, 1.8f}, {4, 1.8f, -3.6f});
    derrick.Begin("PumpArm", {}, {1, 5.2f, -3.6f}, {0, 90, 0});
    derrick.Box(Yellow, {0.8f, 0.8f, 8}, {0, 0.2f, 0});
    derrick.Wedge(Orange, {1, 2.6f, 1.2f}, {1, 1.6f}, {0, -0.1f, -4});
    derrick.Box(DarkSteel, {1.4f, 1.4f, 1.2f}, {0, 0, 3.6f});
    return derrick.Take();
}

}  // namespace Ordovan::Content
