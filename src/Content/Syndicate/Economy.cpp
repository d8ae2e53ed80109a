#include "Content/Buildings/Masonry.h"
#include "Content/Syndicate/Salvage.h"
#include "Content/Syndicate/Syndicate.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

constexpr Paint Spark{Color::Hex(0xBFE8FF), ModelFinish::Glow};

/// A chimney of two pipes that don't quite fit.
void AddChimney(ModelBuilder& camp, float width, float height, const Vector3& foot, float lean) {
    camp.Cylinder(Rust, {width, 0.6f * height, width}, foot + Vector3(0, 0.3f * height, 0), {}, 0.92f, 8);
    const Quaternion turn = Rotation({0, 0, lean});
    camp.Cylinder(Iron, {0.84f * width, 0.46f * height, 0.84f * width},
                  foot + Vector3(0, 0.58f * height, 0) + turn * Vector3(0, 0.2f * height, 0), {0, 0, lean}, 1.1f, 8);
    camp.Cylinder(TeamPaint, {1.1f * width, 0.08f * height, 1.1f * width}, foot + Vector3(0, 0.56f * height, 0), {}, 1,
                  8);
    camp.Mark("Chimney", foot + Vector3(0, 0.58f * height, 0) + turn * Vector3(0, 0.45f * height, 0));
}

/// An open tub of crystal that melts.
void AddVat(ModelBuilder& camp, float width, float height, const Vector3& foot) {
    camp.Cylinder(Rust, {width, height, width}, foot + Vector3(0, height / 2, 0), {}, 1.12f, 9);
    camp.Cylinder(TeamPaint, {1.16f * width, 0.7f, 1.16f * width}, foot + Vector3(0, height - 0.2f, 0), {}, 1, 9);
    camp.Cylinder(Melt, {0.96f * width, 0.1f, 0.96f * width}, foot + Vector3(0, height + 0.16f, 0), {}, 1, 9);
    AddCrystalHeap(camp, {0.6f * width, 0.5f * width, 0.6f * width}, foot + Vector3(0, height - 0.1f * width, 0));
    AddSpikes(camp, 2, foot + Vector3(-0.5f * width, 0.4f * height, 0), foot + Vector3(-0.5f * width, 0.8f * height, 0),
              0.9f, {0, 0, 70});
}

}  // namespace

std::vector<ModelPart> CommandBunker() {
    ModelBuilder base = Yard(4, 4);
    // A low keep of hull plates, its gate between two great tusks.
    AddMound(base, DarkEarth, {24, 2.4f, 20}, {-2, Floor - 0.1f, 4}, 0.86f, 11);
    base.Cylinder(Rust, {18, 4.6f, 16}, {-3.6f, 4.2f, 4.4f}, {0, 22.5f, 0}, 0.82f, 8);
    base.Cylinder(Ochre, {16.4f, 2.6f, 14.6f}, {-3.6f, 7.6f, 4.4f}, {0, 22.5f, 0}, 0.5f, 8);
    base.Cylinder(TeamPaint, {12, 1.3f, 10.6f}, {-3.6f, 8.4f, 4.4f}, {0, 22.5f, 0}, 0.68f, 8);
    base.Cylinder(Iron, {6, 1.6f, 6}, {-3.6f, 9.3f, 4.4f}, {0, 22.5f, 0}, 0.8f, 8);
    base.Cylinder(Pane, {5.7f, 0.6f, 5.7f}, {-3.6f, 9.4f, 4.4f}, {0, 22.5f, 0}, 0.95f, 8);
    base.Cylinder(Iron, {1.6f, 0.8f, 1.6f}, {-3.6f, 10.4f, 4.4f}, {}, 1.2f, 8);
    base.Mark("Searchlight", {-3.6f, 10.9f, 4.4f});
    for (int rib = 0; rib < 8; ++rib) {
        const float angle = 45 * static_cast<float>(rib) + 22.5f;
        const Vector3 out = Rotation({0, angle, 0}) * Vector3(0, 0, 7.3f);
        AddTusk(base, {.Foot = Vector3(-3.6f, 5.6f, 4.4f) + out * Vector3(1, 0, 0.9f),
                       .Yaw = angle + 180,
                       .Length = 4.6f,
                       .Lean = 6,
                       .Curl = 20,
                       .Root = Iron});
    }
    base.Wedge(Iron, {8.6f, 5.4f, 3}, {7, 2}, {-3.6f, 3.1f, -4.2f}, 0.3f);
    base.Bar(Rubber, {5.6f, 4, 0.3f}, {-3.6f, 2.6f, -5.6f}, {5, 0, 0});
    base.Bar(Ember, {3.6f, 0.3f, 0.1f}, {-3.6f, 3.9f, -5.7f}, {5, 0, 0});
    for (const float side : Sides) {
        AddTusk(base, {.Foot = {-3.6f + side * 5, Floor - 0.2f, -6.6f},
                       .Yaw = side * -90,
                       .Length = 8.4f,
                       .Lean = -12,
                       .Curl = 28});
        base.Ball(Ember, Vector3(0.8f), {-3.6f + side * 3, 5, -5.2f}, 6);
    }
    AddWarning(base, 6, 1, {-3.6f, Floor + 0.05f, -7.6f});
    AddClawMark(base, 2, {-3.6f, 8.5f, 0.22f}, {-39.6f, 0, 0});
    // Where they plan, under cloth.
    base.Box(Tin, {6.4f, 3.2f, 3.4f}, {9.6f, Floor + 1.6f, 9}, {0, -6, 0});
    base.Box(TeamShade, {3.2f, 2.8f, 6}, {11.6f, Floor + 1.4f, 3.4f}, {0, 3, 0});
    AddWindows(base, 2, 2.2f, {1.2f, 0.9f}, {9.4f, Floor + 2, 7.2f});
    AddSail(base, TeamPaint, {9, 1.8f, 9}, {9.4f, 6, 5.4f}, 8);
    for (int layer = 0; layer < 3; ++layer) {
        const auto up = static_cast<float>(layer);
        base.Bar(Rust, {5.4f, 0.4f, 0.5f}, {0.4f * up - 11, 0.8f + 0.45f * up, -10 + 0.4f * up}, {0, 9 * up, 0});
    }
    AddDrum(base, Red, {-6.4f, Floor, -11.6f}, 1.1f);
    AddDrum(base, Rust, {-4.9f, Floor, -12}, 1.1f);

    // What is left of a tower crane stands on a heap.
    AddMound(base, DarkEarth, {6, 1.2f, 6}, {9, Floor - 0.1f, -7.6f}, 0.6f, 7);
    AddLattice(base, Rust, 2.6f, 1.4f, 10, {9, Floor + 0.6f, -7.6f});
    base.Begin("Gate", {}, {-3.6f, 4.5f, -5.65f}, {5, 0, 0});
    for (const float side : Sides) {
        base.Bar(side < 0 ? TeamPaint : TeamShade, {2.7f, 3.9f, 0.2f}, {side * 1.4f, -1.95f, 0});
        base.Bar(Iron, {2.5f, 0.3f, 0.3f}, {side * 1.4f, -1.2f, 0}, {0, 0, side * 24});
        base.Bar(Iron, {2.5f, 0.3f, 0.3f}, {side * 1.4f, -2.8f, 0}, {0, 0, side * -24});
    }
    base.Begin("Crane", {}, {9, 11.2f, -7.6f});
    base.Box(Yellow, {2.2f, 1.4f, 2.4f}, {0, 0.6f, 0});
    base.Bar(Pane, {1.4f, 0.7f, 0.1f}, {0, 0.8f, -1.24f});
    for (const float side : Sides) {
        base.Bar(Yellow, {0.3f, 0.3f, 11}, {side * 0.6f, 2.4f, -4.4f}, {12, side * 3, 0});
    }
    for (int strut = 0; strut < 4; ++strut) {
        const float out = 1.6f + 2.4f * static_cast<float>(strut);
        base.Bar(Rust, {1.3f, 0.2f, 0.2f}, {0, 1.5f + 0.21f * out, -out}, {0, strut % 2 ? 24.0f : -24.0f, 0});
    }
    base.Box(Iron, {1.8f, 1.8f, 1.6f}, {0, 0.9f, 2.2f}, {0, 0, 8});
    base.Bar(Iron, {0.12f, 5, 0.12f}, {0, 1.1f, -9.6f});
    for (const float side : Sides) {
        AddTusk(base, {.Foot = {side * 0.3f, -1.3f, -9.6f},
                       .Yaw = side * 90,
                       .Length = 2.2f,
                       .Lean = 140,
                       .Curl = 30,
                       .Root = Iron});
    }
    return base.Take();
}

std::vector<ModelPart> BioFuelGenerator() {
    ModelBuilder plant = Yard(3, 3);
    // Three bellies in which something ferments, and a motor that burns it.
    struct Belly {
        Vector3 At;
        float Width;
    };
    for (const auto& [at, width] : {Belly{{-5.4f, Floor, 4.6f}, 9}, Belly{{4.6f, Floor, 5.6f}, 7.6f}}) {
        plant.Cylinder(Iron, {1.02f * width, 1.4f, 1.02f * width}, at + Vector3(0, 0.7f, 0), {}, 1, 10);
        plant.Ball(Ochre, {width, 1.05f * width, width}, at + Vector3(0, 1.4f, 0), 10);
        plant.Cylinder(TeamPaint, {0.98f * width, 0.22f * width, 0.98f * width},
                       at + Vector3(0, 1.4f + 0.3f * width, 0), {}, 0.66f, 10);
        plant.Cylinder(Rust, {1.03f * width, 0.6f, 1.03f * width}, at + Vector3(0, 1.7f, 0), {}, 1, 10);
        plant.Cylinder(Iron, {1.6f, 1.2f, 1.6f}, at + Vector3(0, 0.53f * width + 1.4f, 0), {}, 0.7f, 7);
        plant.Cylinder(Ember, {1, 0.1f, 1}, at + Vector3(0, 0.53f * width + 2.03f, 0), {}, 1, 7);
        for (int rib = 0; rib < 3; ++rib) {
            AddTusk(plant,
                    {.Foot = at + Rotation({0, 120 * static_cast<float>(rib) + 60, 0}) * Vector3(0, 1, 0.53f * width),
                     .Yaw = 120 * static_cast<float>(rib) + 240,
                     .Length = 0.62f * width,
                     .Lean = -6,
                     .Curl = 24,
                     .Root = Iron});
        }
    }
    plant.Cylinder(Tin, {1, 6, 1}, {-0.4f, 3.2f, 5}, {0, 0, 86}, 1, 7);
    plant.Box(Rust, {9, 3.6f, 4.6f}, {-3.4f, 2.2f, -5});
    plant.Wedge(Tin, {9.6f, 1.2f, 5.4f}, {8.6f, 2}, {-3.4f, 4.5f, -5}, 0.8f);
    AddWindows(plant, 3, 2.6f, {1.5f, 1}, {-3.4f, 2.6f, -7.36f});
    AddPatches(plant, 3, {5, 2.6f}, {-3.4f, 4.95f, -6.1f}, {-27, 0, 0}, 9);
    AddChimney(plant, 1.3f, 8, {-7, Floor, -1.6f}, 14);
    AddChimney(plant, 1.1f, 6.6f, {0.2f, Floor, -1.6f}, -10);
    // Coils that hum, as in every power plant.
    for (int coil = 0; coil < 3; ++coil) {
        const Vector3 foot(6.6f + 0.5f * static_cast<float>(coil % 2), Floor, -8 + 3 * static_cast<float>(coil));
        AddDrum(plant, coil == 1 ? Tin : Orange, foot, 1.2f);
        plant.Cylinder(Iron, {0.5f, 1.3f, 0.5f}, foot + Vector3(0, 2.4f, 0), {}, 0.7f, 6);
        plant.Ball(Spark, Vector3(0.9f), foot + Vector3(0, 3.3f, 0), 7);
    }
    // What wind there is helps, too.
    plant.Bar(Timber, {0.5f, 13, 0.5f}, {8.4f, 7, 8.6f}, {0, 0, 2});
    plant.Bar(Timber, {0.3f, 5, 0.3f}, {7.5f, 2.8f, 8.6f}, {0, 0, -22});
    plant.Begin("Mill", {}, {8.2f, 13, 7.9f}, {0, 90, 0});
    plant.Cylinder(Iron, {0.9f, 1.4f, 0.9f}, {0, 0, 0}, {0, 0, 90}, 1, 7);
    for (int wing = 0; wing < 5; ++wing) {
        const float angle = 72 * static_cast<float>(wing);
        const Quaternion turn = Rotation({angle, 0, 0});
        plant.Bar(Timber, {0.16f, 4.6f, 0.16f}, turn * Vector3(0, 2.4f, 0), {angle, 0, 0});
        plant.Bar(wing % 2 ? TeamPaint : Canvas, {0.08f, 3.2f, 1.1f}, turn * Vector3(0.1f, 2.9f, 0.6f), {angle, 14, 0});
    }
    return plant.Take();
}

std::vector<ModelPart> SmugglerRefinery() {
    ModelBuilder refinery = Yard(4, 4);
    AddVat(refinery, 6.6f, 4.4f, {-9.4f, Floor, 9});
    AddVat(refinery, 5.4f, 5.6f, {-2.4f, Floor, 10.4f});
    AddVat(refinery, 4.4f, 3.4f, {-3.4f, Floor, 3.6f});
    for (const float x : {-6, 0}) {
        refinery.Cylinder(Tin, {0.8f, 5, 0.8f}, {x, 2.6f, 7}, {0, 60, 90}, 1, 6);
    }
    // Half a ship: a hull on its side is the hall.
    refinery.Wedge(Rust, {10.4f, 13.5f, 5.6f}, {5, 3.6f}, {7.6f, 3.2f, 4}, 0, {-90, 0, 0});
    refinery.Wedge(Ochre, {10.6f, 10.4f, 1.8f}, {6.4f, 1.2f}, {7.6f, 6.6f, 5}, -0.9f, {-90, 0, 0});
    refinery.Box(TeamPaint, {3.4f, 0.5f, 9.4f}, {7.6f, 7.3f, 5.2f}, {-6, 0, 0});
    AddClawMark(refinery, 2.8f, {7.4f, 7.4f, 2.6f}, {-6, 0, 0});
    AddPatches(refinery, 4, {8, 3}, {7.6f, 7.55f, 7.6f}, {-7, 0, 0}, 3);
    AddChimney(refinery, 2, 12, {10.4f, Floor + 2, 8.6f}, 9);
    AddChimney(refinery, 1.6f, 9.4f, {5, Floor + 2, 9.4f}, -12);
    for (const float side : Sides) {
        for (int port = 0; port < 3; ++port) {
            refinery.Cylinder(
                Pane, {1, 0.3f, 1},
                {7.6f + side * (4.4f - 0.55f * static_cast<float>(port)), 4.2f, 4.6f - 2.6f * static_cast<float>(port)},
                {0, side * 11, 90}, 1, 7);
        }
    }
    // What harvesters have brought.
    AddUnloadingEdge(refinery, 20, 13.8f);
    refinery.Box(DarkEarth, {12, 0.2f, 8.4f}, {-6.5f, Floor + 0.02f, -8});
    for (const float side : Sides) {
        refinery.Wedge(side < 0 ? TeamPaint : TeamShade, {1.1f, 2.1f, 9}, {0.4f, 8}, {-6.5f + side * 6, 1.5f, -8});
        AddSpikes(refinery, 5, {-6.5f + side * 6.3f, 1.4f, -11.6f}, {-6.5f + side * 6.3f, 1.4f, -4.4f}, 1.3f,
                  {0, 0, side * -60});
    }
    refinery.Wedge(Rust, {11, 1.8f, 0.9f}, {10, 0.4f}, {-6.5f, 1.4f, -12.2f});
    AddCrystalHeap(refinery, {10.8f, 4.8f, 7.4f}, {-6.5f, Floor, -8});
    refinery.Wedge(Iron, {7.4f, 1.8f, 4}, {8.4f, 4.6f}, {-6.5f, 1.4f, -1.7f});
    AddCrystalHeap(refinery, {7, 2.4f, 3.4f}, {-6.5f, 1.9f, -1.7f});
    refinery.Bar(Iron, {1.8f, 0.5f, 8.6f}, {-1, 3.6f, 0.4f}, {-24, 62, 0});
    AddSail(refinery, TeamPaint, {9, 1.6f, 8}, {9, 5.2f, -9}, 4);
    for (int drum = 0; drum < 5; ++drum) {
        AddDrum(refinery, drum % 2 ? Green : Rust,
                {7.2f + 1.5f * static_cast<float>(drum % 3), Floor, -9.6f + 1.5f * static_cast<float>(drum / 3)}, 1.1f);
    }
    return refinery.Take();
}

std::vector<ModelPart> CrystalCache() {
    ModelBuilder cache = Yard(2, 2);
    // Ribs over a heap that shines through.
    AddMound(cache, DarkEarth, {11.4f, 1.2f, 11.4f}, {0, Floor - 0.1f, 0}, 0.8f, 9);
    AddCrystalHeap(cache, {7.4f, 5.8f, 7.4f}, {0, 1, 0});
    for (int rib = 0; rib < 7; ++rib) {
        const float angle = 360.0f / 7 * static_cast<float>(rib);
        AddTusk(cache, {.Foot = Rotation({0, angle, 0}) * Vector3(0, 0.9f, 4.9f),
                        .Yaw = angle + 180,
                        .Length = 7,
                        .Lean = -10,
                        .Curl = 33});
    }
    cache.Cylinder(TeamShade, {9.6f, 0.8f, 9.6f}, {0, 2.2f, 0}, {0, 12, 0}, 0.98f, 9);
    AddPatches(cache, 2, {4.4f, 2.6f}, {0.4f, 3.6f, -3.5f}, {-62, 0, 0}, 4);
    cache.Box(Tin, {2.6f, 1.8f, 2}, {-4.9f, Floor + 0.9f, -5.1f}, {0, 14, 0});
    AddDrum(cache, Green, {4.8f, Floor, -5.2f}, 1);
    return cache.Take();
}

std::vector<ModelPart> OilPump() {
    ModelBuilder pump = Yard(2, 2);
    // Three poles tied together, over the hole.
    for (int pole = 0; pole < 3; ++pole) {
        const float angle = 120 * static_cast<float>(pole) + 30;
        pump.Cylinder(Timber, {0.6f, 12, 0.6f},
                      Vector3(-2.6f, 6.2f, 2.6f) + Rotation({0, angle, 0}) * Vector3(0, 0, 1.7f), {-16, angle, 0}, 0.7f,
                      6);
    }
    pump.Cylinder(TeamPaint, {1.6f, 1.2f, 1.6f}, {-2.6f, 11.4f, 2.6f}, {}, 0.7f, 6);
    pump.Cylinder(Iron, {0.5f, 10, 0.5f}, {-2.6f, 5.6f, 2.6f}, {}, 1, 6);
    AddMound(pump, Iron, {5, 0.4f, 5}, {-2.6f, Floor, 2.6f}, 0.8f, 8);
    for (int drum = 0; drum < 5; ++drum) {
        AddDrum(pump, drum % 2 ? TeamPaint : Rust,
                {3.6f + 1.4f * static_cast<float>(drum % 2), Floor, 1.6f + 1.5f * static_cast<float>(drum / 2)}, 1.1f);
    }
    pump.Box(Rust, {8, 0.5f, 2}, {1, 0.8f, -3.6f}, {0, 2, 0});
    for (const float side : Sides) {
        pump.Bar(Iron, {0.5f, 4.6f, 0.4f}, {1, 3, -3.6f + side * 0.7f}, {side * 10, 0, 0});
    }
    pump.Box(Tin, {2, 1.5f, 1.8f}, {4.2f, 1.7f, -3.6f}, {0, 6, 0});
    // The head of a beast nods.
    pump.Begin("PumpArm", {}, {1, 5.2f, -3.6f}, {0, 90, 0});
    pump.Bar(Rust, {0.6f, 0.7f, 7.6f}, {0, 0.2f, 0});
    pump.Bar(Yellow, {0.7f, 0.2f, 5}, {0, 0.65f, 0.4f});
    pump.Wedge(TeamPaint, {1.1f, 1.4f, 2.2f}, {0.8f, 1.4f}, {0, 0.1f, -4});
    for (const float side : Sides) {
        AddTusk(
            pump,
            {.Foot = {side * 0.4f, -0.2f, -4.6f}, .Yaw = 0, .Length = 2.2f, .Lean = 190, .Curl = -22, .Root = Iron});
    }
    pump.Box(Iron, {1.5f, 1.5f, 1.3f}, {0, 0, 3.6f}, {0, 0, 10});
    return pump.Take();
}

}  // namespace Ordovan::Content
