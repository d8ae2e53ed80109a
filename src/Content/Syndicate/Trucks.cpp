#include "Content/Army/Fittings.h"
#include "Content/Army/RunningGear.h"
#include "Content/Syndicate/Salvage.h"
#include "Content/Syndicate/Syndicate.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

/// A cab that was plated over: slits for windows, and a bonnet before it. Its rear wall stands at `back`.
void AddPlatedCab(ModelBuilder& truck, const Paint& paint, float width, float floor, float back) {
    truck.Wedge(Ochre, {0.84f * width, 0.75f, 1.5f}, {0.7f * width, 1.2f}, {0, floor + 0.38f, back - 2.1f}, 0.12f);
    truck.Wedge(paint, {width, 1.35f, 1.5f}, {0.8f * width, 1.05f}, {0, floor + 0.68f, back - 0.75f}, 0.2f);
    truck.Bar(Screen, {0.66f * width, 0.28f, 0.1f}, {0, floor + 0.92f, back - 1.32f}, {-17, 0, 0});
    truck.Bar(Iron, {0.6f * width, 0.42f, 0.1f}, {0, floor + 0.3f, back - 2.84f});
    for (const float side : Sides) {
        truck.Bar(Screen, {0.1f, 0.26f, 0.6f}, {side * 0.45f * width, floor + 0.9f, back - 0.7f}, {0, 0, side * 8});
        truck.Bar(Lamp, {0.24f, 0.22f, 0.1f}, {side * 0.35f * width, floor + 0.45f, back - 2.86f});
        // Bolted on: a plate over half of each door, and a fender cut from a drum.
        truck.Bar(side < 0 ? Rust : Tin, {0.06f, 0.5f, 0.8f}, {side * 0.51f * width, floor + 0.4f, back - 0.9f},
                  {0, 0, side * 7});
        truck.Wedge(Iron, {0.6f, 0.2f, 1.4f}, {0.5f, 0.8f}, {side * 0.52f * width, floor + 0.42f, back - 2}, 0,
                    {0, 0, side * -6});
    }
    // A bonnet with slits, held by a strap; on the roof, whose they are.
    for (int slit = 0; slit < 3; ++slit) {
        truck.Bar(Iron, {0.4f * width, 0.06f, 0.1f},
                  {0, floor + 0.77f, back - 2.3f + 0.26f * static_cast<float>(slit)});
    }
    truck.Bar(Iron, {0.78f * width, 0.05f, 0.1f}, {0, floor + 0.76f, back - 1.55f});
    const float roof = floor + 1.36f;
    AddClawMark(truck, 0.34f * width, {0.14f * width, roof, back - 0.5f});
    truck.Bar(Iron, {0.56f * width, 0.08f, 0.1f}, {0, roof + 0.06f, back - 1});
    for (const float x : {-0.2f, 0.04f, 0.24f}) {
        truck.Cylinder(Lamp, {0.2f, 0.08f, 0.2f}, {x * width, roof + 0.16f, back - 1.04f}, {90, 0, 0}, 1, 6);
    }
}

void AddExhaust(ModelBuilder& truck, const Vector3& foot, float height) {
    truck.Cylinder(Rust, {0.26f, height, 0.26f}, foot + Vector3(0, height / 2, 0), {}, 1, 6);
    truck.Cylinder(Iron, {0.28f, 0.5f, 0.28f}, foot + Vector3(0, height + 0.15f, 0.12f), {35, 0, 0}, 1.25f, 6);
}

}  // namespace

std::vector<ModelPart> Raider() {
    ModelBuilder car;
    car.Begin("Hull");
    car.Box(Iron, {1.7f, 0.3f, 4.5f}, {0, 0.95f, 0});
    AddPlatedCab(car, TeamPaint, 2.1f, 0.95f, 0.3f);
    AddClaws(car, 1.5f, 1.3f, {0, 0.85f, -2.2f});
    // The bed, from which they shoot.
    for (const float side : Sides) {
        car.Box(side < 0 ? TeamShade : Rust, {0.14f, 0.6f, 2.1f}, {side * 1, 1.35f, 1.4f}, {0, 0, side * -8});
    }
    car.Box(TeamShade, {2, 0.5f, 0.14f}, {0, 1.3f, 2.5f}, {10, 0, 0});
    AddSpikes(car, 3, {-0.6f, 2.26f, -0.7f}, {0.6f, 2.26f, -0.7f}, 0.5f, {-40, 0, 0});
    AddDrum(car, Red, {-0.6f, 1.1f, 0.75f}, 0.45f);
    AddLoot(car, 1.6f, {0, 1.1f, 2.2f});
    for (const float side : Sides) {
        car.Bar(Iron, {0.1f, 0.1f, 2.6f}, {side * 0.85f, 2.1f, 1.3f}, {4, 0, 0});
        car.Bar(Iron, {0.1f, 1, 0.1f}, {side * 0.9f, 1.65f, 2.5f});
    }
    AddAxle(car, {.Name = "WheelFront", .Z = -1.45f, .Gauge = 2.2f, .Diameter = 1.2f, .Width = 0.5f});
    AddAxle(car, {.Name = "WheelBack", .Z = 1.45f, .Gauge = 2.5f, .Diameter = 1.6f, .Width = 0.75f});

    car.Begin("Turret", {}, {0, 1.3f, 1.4f});
    car.Cylinder(Iron, {0.3f, 1.6f, 0.3f}, {0, 0.7f, 0}, {}, 0.7f, 6);
    car.Wedge(TeamPaint, {1.5f, 0.8f, 0.12f}, {1, 0.12f}, {0, 1.7f, -0.35f}, 0.12f);
    car.Begin("Barrel", "Turret", {0, 1.65f, -0.2f});
    car.Box(Iron, {0.4f, 0.36f, 0.9f}, {0, 0, 0.2f});
    AddFlaredGun(car, 0.22f, 1.7f, {0, 0, -0.1f});
    car.Mark("Muzzle", {0, 0, -1.9f});
    return car.Take();
}

std::vector<ModelPart> MissileCarrier() {
    constexpr Tracks Running{.Gauge = 2.7f, .Width = 0.8f, .Length = 3.3f, .Height = 1.1f, .Z = 1.2f};
    ModelBuilder truck;
    truck.Begin("Hull");
    AddTrackBands(truck, Running);
    truck.Box(Iron, {2, 0.4f, 5.2f}, {0, 1.1f, 0.1f});
    AddPlatedCab(truck, TeamPaint, 2.3f, 1.1f, -0.4f);
    truck.Wedge(TeamShade, {2.9f, 0.5f, 3.2f}, {2.2f, 2.9f}, {0, 1.5f, 1.3f});
    AddPatches(truck, 2, {1.9f, 0.8f}, {0, 1.76f, 2.6f}, {}, 6);
    AddLoot(truck, 1.5f, {-1.1f, 1.7f, 1.2f}, 90);
    AddClaws(truck, 1.6f, 1.4f, {0, 0.95f, -3});
    AddExhaust(truck, {1.1f, 1.3f, -0.4f}, 1.1f);
    AddAxle(truck, {.Name = "WheelFront", .Z = -1.9f, .Gauge = 2.4f, .Diameter = 1.2f});
    AddTreads(truck, Running);

    truck.Begin("Turret", {}, {0, 1.75f, 1.3f});
    truck.Cylinder(Iron, {1.7f, 0.3f, 1.7f}, {0, 0.1f, 0}, {}, 1, 7);
    truck.Wedge(TeamPaint, {1, 1.1f, 1.2f}, {0.6f, 0.8f}, {0, 0.7f, 0.1f});
    // Two large ones on bare rails, where others have boxes full of small ones.
    truck.Begin("Barrel", "Turret", {0, 1.25f, 0}, {28, 0, 0});
    for (const float side : Sides) {
        truck.Bar(Rust, {0.24f, 0.2f, 3.2f}, {side * 0.72f, 0, -0.1f});
        truck.Cylinder(White, {0.52f, 2.7f, 0.52f}, {side * 0.72f, 0.36f, -0.1f}, {-90, 0, 0}, 1, 7);
        truck.Cylinder(Red, {0.52f, 1, 0.52f}, {side * 0.72f, 0.36f, -1.9f}, {-90, 0, 0}, 0.08f, 7);
        truck.Bar(Red, {1.2f, 0.06f, 0.6f}, {side * 0.72f, 0.36f, 1}, {0, 0, 45});
        truck.Bar(Red, {1.2f, 0.06f, 0.6f}, {side * 0.72f, 0.36f, 1}, {0, 0, -45});
    }
    truck.Mark("Muzzle", {0, 0.36f, -2.5f});
    return truck.Take();
}

std::vector<ModelPart> AssaultCarrier() {
    ModelBuilder carrier;
    carrier.Begin("Hull");
    // A bus under plates: high behind, its nose on the ground.
    carrier.Wedge(Ochre, {2.9f, 6.4f, 1.9f}, {2.3f, 0.7f}, {0, 1.75f, 0.2f}, -0.5f, {-90, 0, 0});
    carrier.Box(TeamPaint, {2.3f, 0.14f, 3.6f}, {0, 2.36f, 0.1f}, {-10, 0, 0});
    AddClawMark(carrier, 1, {0.62f, 2.68f, 1}, {-10, 0, 0});
    AddPatches(carrier, 2, {1.6f, 0.9f}, {0, 1.72f, -2.2f}, {-14, 0, 0}, 9);
    AddSpikes(carrier, 4, {-1, 1.95f, -1.85f}, {1, 1.95f, -1.85f}, 0.5f, {-50, 0, 0});
    AddLoot(carrier, 2, {0, 2.78f, 2.75f});
    carrier.Box(Iron, {2.5f, 0.5f, 5.8f}, {0, 0.95f, 0.3f});
    AddClaws(carrier, 2.2f, 1.9f, {0, 0.95f, -2.8f});
    carrier.Bar(Screen, {1.7f, 0.1f, 0.3f}, {0, 2.04f, -1.5f}, {-15, 0, 0});
    for (const float side : Sides) {
        AddCage(carrier, 4.4f, 1.2f, {side * 1.85f, 1.75f, 0.9f}, side * 6);
        carrier.Bar(Lamp, {0.3f, 0.2f, 0.1f}, {side * 0.8f, 1.25f, -3.02f});
        carrier.Bar(Iron, {0.5f, 0.08f, 0.3f}, {side * 1.62f, 2.2f, 2.4f});
        AddExhaust(carrier, {side * 1.1f, 2.4f, 3}, 0.6f);
    }
    AddPatches(carrier, 3, {2.3f, 1.3f}, {0, 2.62f, 1.9f}, {-9, 0, 0}, 3);
    carrier.Bar(Rust, {1.5f, 1.3f, 0.12f}, {0, 1.7f, 3.42f});
    constexpr const char* Names[] = {"WheelFront", "WheelMiddle", "WheelBack"};
    for (int axle = 0; axle < 3; ++axle) {
        AddAxle(carrier,
                {.Name = Names[axle], .Z = -1.8f + 2.1f * static_cast<float>(axle), .Gauge = 2.7f, .Diameter = 1.35f});
    }
    carrier.Begin("Turret", {}, {0, 2.3f, 0});
    carrier.Cylinder(TeamShade, {1.5f, 0.5f, 1.5f}, {0, 0.2f, 0}, {}, 0.8f, 6);
    carrier.Wedge(Tin, {1.2f, 0.7f, 0.12f}, {0.8f, 0.12f}, {0, 0.7f, -0.4f}, 0.1f);
    carrier.Begin("Barrel", "Turret", {0, 0.6f, -0.4f});
    AddFlaredGun(carrier, 0.22f, 1.4f, {0, 0, 0});
    carrier.Mark("Muzzle", {0, 0, -1.5f});
    return carrier.Take();
}

std::vector<ModelPart> LogisticsTanker() {
    ModelBuilder truck;
    truck.Begin("Hull");
    truck.Box(Iron, {1.9f, 0.36f, 6.2f}, {0, 1, 0.2f});
    AddPlatedCab(truck, TeamPaint, 2.3f, 1, -0.9f);
    AddClaws(truck, 1.7f, 1.4f, {0, 0.9f, -3.3f});
    // Its tank, and what was hung on it.
    truck.Cylinder(Tin, {2.2f, 4, 1.9f}, {0, 2.05f, 1.25f}, {90, 0, 0}, 1, 10);
    for (const float z : {-0.3f, 1.25f, 2.8f}) {
        truck.Cylinder(TeamPaint, {2.36f, 0.5f, 2.06f}, {0, 2.05f, z}, {90, 0, 0}, 1, 10);
    }
    truck.Cylinder(Rust, {0.8f, 0.35f, 0.8f}, {0, 3.1f, 0.5f}, {}, 1, 7);
    truck.Cylinder(Iron, {0.24f, 0.3f, 0.24f}, {0, 3.2f, 2}, {}, 1, 6);
    // A plank to walk on, and a ladder up to it.
    truck.Bar(Timber, {0.5f, 0.08f, 3.6f}, {0.55f, 2.98f, 1.25f}, {0, 0, -16});
    AddClawMark(truck, 0.8f, {-0.42f, 3.02f, 1.3f}, {0, 0, 14});
    for (const float z : {2.95f, 3.35f}) {
        truck.Bar(Iron, {0.07f, 2, 0.07f}, {0.1f + z - 3.15f, 2.1f, 3.32f});
    }
    for (int rung = 0; rung < 5; ++rung) {
        truck.Bar(Iron, {0.44f, 0.06f, 0.06f}, {0.1f, 1.3f + 0.4f * static_cast<float>(rung), 3.32f});
    }
    for (const float side : Sides) {
        for (int can = 0; can < 3; ++can) {
            truck.Box(can == 1 ? Red : Olive, {0.32f, 0.62f, 0.5f},
                      {side * 1.3f, 1.3f, 0.2f + 0.75f * static_cast<float>(can)});
        }
        truck.Bar(Rust, {0.3f, 0.1f, 3.4f}, {side * 1.2f, 0.98f, 1.2f});
    }
    AddExhaust(truck, {1, 1.2f, -0.9f}, 1.4f);
    AddAxle(truck, {.Name = "WheelFront", .Z = -2.3f, .Gauge = 2.4f, .Diameter = 1.2f, .Width = 0.7f});
    AddAxle(truck, {.Name = "WheelMiddle", .Z = 0.9f, .Gauge = 2.4f, .Diameter = 1.2f, .Width = 0.7f});
    AddAxle(truck, {.Name = "WheelBack", .Z = 2.3f, .Gauge = 2.4f, .Diameter = 1.2f, .Width = 0.7f});
    return truck.Take();
}

std::vector<ModelPart> FieldMechanic() {
    ModelBuilder truck;
    truck.Begin("Hull");
    truck.Box(Iron, {1.9f, 0.36f, 5.8f}, {0, 1, 0.1f});
    AddPlatedCab(truck, TeamPaint, 2.3f, 1, -0.5f);
    truck.Box(Yellow, {2.5f, 0.4f, 3.2f}, {0, 1.35f, 1.3f});
    for (const float side : Sides) {
        truck.Box(side < 0 ? TeamPaint : Orange, {0.6f, 0.7f, 2.9f}, {side * 1, 1.85f, 1.3f});
        truck.Cylinder(Red, {0.4f, 1.1f, 0.4f}, {side * 0.75f, 2.3f, -0.2f}, {}, 1, 6);
    }
    // A wrench over the cab: that is what they are called for.
    truck.Bar(White, {0.22f, 0.1f, 1.3f}, {0, 2.44f, -1.1f}, {0, 35, 0});
    for (const float side : Sides) {
        truck.Bar(White, {0.18f, 0.12f, 0.5f}, {0.37f + side * 0.17f, 2.44f, -0.5f + side * -0.12f}, {0, 35, 0});
    }
    truck.Cylinder(Rubber, {1, 0.34f, 1}, {0, 1.75f, 2.6f}, {70, 0, 0}, 1, 9);
    AddEngineBlock(truck, 1.3f, {0, 1.55f, 1.9f});
    AddAxle(truck, {.Name = "WheelFront", .Z = -2, .Gauge = 2.3f, .Diameter = 1.2f});
    AddAxle(truck, {.Name = "WheelBack", .Z = 1.6f, .Gauge = 2.5f, .Diameter = 1.45f, .Width = 0.7f});

    // A gallows over its rear.
    truck.Begin("Jib", {}, {0, 1.6f, 0.9f});
    for (const float side : Sides) {
        truck.Bar(Yellow, {0.22f, 2.9f, 0.22f}, {side * 0.45f, 1.1f, 0.7f}, {38, 0, side * 14});
    }
    truck.Bar(Rust, {0.16f, 2.3f, 0.16f}, {0, 0.95f, -0.1f}, {-14, 0, 0});
    truck.Bar(Iron, {0.08f, 1.2f, 0.08f}, {0, 1.5f, 1.62f});
    AddTusk(truck, {.Foot = {0, 1, 1.62f}, .Yaw = 180, .Length = 0.9f, .Lean = 165, .Curl = 45, .Root = Iron});
    AddWarningLamp(truck, {-0.8f, 2.5f, -1.2f});
    return truck.Take();
}

std::vector<ModelPart> FieldHeadquarters() {
    ModelBuilder yard;
    yard.Begin("Hull");
    yard.Box(Iron, {3, 0.8f, 8.6f}, {0, 1.7f, 0});
    yard.Box(Rust, {4.8f, 0.3f, 7.6f}, {0, 2.2f, 0.4f});
    AddClaws(yard, 3.2f, 2.6f, {0, 1.6f, -3.9f});
    AddPlatedCab(yard, TeamPaint, 3, 2.2f, -1.4f);
    // Containers that become a bunker, with a lookout on top.
    yard.Box(Ochre, {4.6f, 1.9f, 2.4f}, {0, 3.3f, 2.6f});
    yard.Box(Tin, {2.2f, 1.6f, 2.6f}, {-1.2f, 3.1f, 0});
    yard.Box(TeamPaint, {2, 1.4f, 2.3f}, {1.25f, 3.05f, 0.1f}, {0, 4, 0});
    yard.Wedge(TeamPaint, {2.4f, 1.2f, 2}, {1.8f, 1.5f}, {0.7f, 4.8f, 2.6f});
    yard.Bar(Screen, {1.7f, 0.34f, 0.1f}, {0.7f, 4.95f, 1.66f}, {-12, 0, 0});
    for (int rib = 0; rib < 5; ++rib) {
        yard.Bar(Rust, {0.16f, 1.7f, 0.12f}, {-1.8f + 0.9f * static_cast<float>(rib), 3.3f, 3.84f});
    }
    AddPatches(yard, 3, {2.6f, 1.8f}, {-1, 4.27f, 2.6f}, {}, 7);
    AddClawMark(yard, 1.1f, {0.7f, 5.42f, 2.7f});
    AddPatches(yard, 2, {1.7f, 1.9f}, {-1.2f, 3.92f, 0}, {}, 4);
    AddLoot(yard, 2, {1.3f, 3.76f, 0.2f}, 4);
    AddEngineBlock(yard, 1.2f, {0, 2.35f, 4.2f});
    AddSpikes(yard, 4, {-2.4f, 4.2f, 1.6f}, {-2.4f, 4.2f, 3.6f}, 0.9f, {0, 0, 30});
    yard.Cylinder(Canvas, {0.8f, 4.4f, 0.8f}, {0, 4.4f, 0}, {0, 0, 90}, 1, 7);
    AddExhaust(yard, {2.1f, 2.4f, -1.4f}, 2.2f);
    AddExhaust(yard, {-2.1f, 2.4f, -1.4f}, 1.8f);
    constexpr const char* Names[] = {"WheelFront", "WheelMiddle", "WheelBack"};
    for (int axle = 0; axle < 3; ++axle) {
        AddAxle(yard, {.Name = Names[axle],
                       .Z = -2.9f + 2.9f * static_cast<float>(axle),
                       .Gauge = 4.6f,
                       .Diameter = 2.2f,
                       .Width = 1.2f});
    }
    yard.Begin("Jib", {}, {-1.5f, 4.2f, 2.9f});
    yard.Bar(Yellow, {0.36f, 0.4f, 5.4f}, {0, 0.9f, -1.8f}, {8, 0, 0});
    yard.Bar(Yellow, {0.4f, 1.4f, 0.4f}, {0, 0.4f, 0});
    yard.Bar(Iron, {0.08f, 1.2f, 0.08f}, {0, 0.6f, -4.3f});
    return yard.Take();
}

std::vector<ModelPart> ScavengerRig() {
    constexpr Tracks Running{.Gauge = 3.5f, .Width = 1, .Length = 4.3f, .Height = 1.3f, .Z = 1.2f};
    ModelBuilder rig;
    rig.Begin("Hull");
    AddTrackBands(rig, Running);
    rig.Box(Iron, {2.5f, 0.8f, 6.4f}, {0, 1.4f, 0});
    // A hopper of doors and road signs, no two alike.
    for (const float side : Sides) {
        rig.Wedge(TeamPaint, {0.24f, 1.5f, 2.3f}, {0.24f, 2.5f}, {side * 1.85f, 2.5f, 0.3f}, 0, {0, 0, side * -20});
        rig.Wedge(side < 0 ? Rust : Tin, {0.24f, 1.9f, 1.9f}, {0.24f, 2.1f}, {side * 1.85f, 2.55f, 2.35f}, 0,
                  {0, 0, side * -24});
        rig.Box(TeamShade, {3.7f, 1.5f, 0.24f}, {0, 2.5f, 1.3f + side * 2.1f}, {side * 18, 0, 0});
        AddSpikes(rig, 3, {side * 2.15f, 3.2f, -0.3f}, {side * 2.15f, 3.2f, 3}, 0.7f, {0, 0, side * -40});
        rig.Bar(Lamp, {0.34f, 0.26f, 0.1f}, {side * 1.9f, 3.3f, -1.2f});
        rig.Bar(Yellow, {0.3f, 0.36f, 2.3f}, {side * 1.3f, 1.6f, -3.5f}, {20, 0, 0});
    }
    rig.Box(TeamDark, {3.4f, 0.2f, 4}, {0, 1.9f, 1.3f});
    // The driver sits beside the conveyor.
    rig.Wedge(Yellow, {1.6f, 1.7f, 1.7f}, {1.3f, 1.2f}, {-0.75f, 2.6f, -2}, 0.2f);
    rig.Bar(Screen, {1.1f, 0.6f, 0.1f}, {-0.75f, 2.8f, -2.7f}, {-15, 0, 0});
    rig.Bar(Screen, {0.1f, 0.5f, 0.8f}, {-1.5f, 2.8f, -1.9f}, {0, 0, -5});
    rig.Bar(Rust, {1.1f, 0.3f, 3.2f}, {0.8f, 2.4f, -2.1f}, {24, 0, 0});
    rig.Bar(Iron, {0.8f, 0.34f, 3.1f}, {0.8f, 2.42f, -2.1f}, {24, 0, 0});
    rig.Bar(Lamp, {0.3f, 0.24f, 0.1f}, {-1.2f, 2, -2.92f});
    AddClawMark(rig, 0.8f, {-0.75f, 3.46f, -1.85f});
    AddEngineBlock(rig, 1.1f, {0.85f, 2.3f, -1.35f});
    rig.Bar(Tin, {4.4f, 0.14f, 0.3f}, {0, 3.28f, -1}, {0, 0, 3});
    rig.Bar(Rust, {4.6f, 0.14f, 0.3f}, {0, 3.3f, 3.62f}, {0, 0, -2});
    AddExhaust(rig, {-1.5f, 2.2f, -1}, 1.8f);
    AddAxle(rig, {.Name = "WheelFront", .Z = -2.2f, .Gauge = 3.3f, .Diameter = 1.4f, .Width = 0.7f});
    AddTreads(rig, Running);

    AddCargo(rig, {0, 2.2f, 1.3f});
    // Saw blades on a shaft.
    rig.Begin("Drill", {}, {0, 1.15f, -4.5f});
    rig.Cylinder(Iron, {0.6f, 4, 0.6f}, {0, 0, 0}, {0, 0, 90}, 1, 6);
    for (int blade = 0; blade < 4; ++blade) {
        const float x = 1.2f * static_cast<float>(blade) - 1.8f;
        rig.Cylinder(Tin, {1.5f, 0.2f, 1.5f}, {x, 0, 0}, {static_cast<float>(blade) * 15, 0, 90}, 1, 8);
        for (int tooth = 0; tooth < 4; ++tooth) {
            const float angle = 90 * static_cast<float>(tooth) + 22 * static_cast<float>(blade);
            rig.Wedge(Yellow, {0.2f, 0.55f, 0.5f}, {0.1f, 0.04f},
                      Rotation({angle, 0, 0}) * Vector3(0, 0.9f, 0) + Vector3(x, 0, 0), -0.25f, {angle, 0, 0});
        }
    }
    return rig.Take();
}

}  // namespace Ordovan::Content
