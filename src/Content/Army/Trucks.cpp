#include "Content/Army/RunningGear.h"
#include "Content/Army/Vehicles.h"
#include "Content/Paints.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

/// A driver's cab, its middle at `z`, with the windscreen in front.
void AddCab(ModelBuilder& truck, const Paint& paint, float width, float floor, float height, float z) {
    truck.Wedge(paint, {width, height, 1.9f}, {width * 0.9f, 1.35f}, {0, floor + height / 2, z}, 0.26f);
    truck.Bar(Screen, {width * 0.8f, height * 0.42f, 0.12f}, {0, floor + height * 0.64f, z - 0.76f},
              {-glm::degrees(std::atan(0.54f / height)), 0, 0});
    for (const float side : Sides) {
        truck.Bar(Screen, {0.1f, height * 0.36f, 0.8f}, {side * width * 0.475f, floor + height * 0.64f, z + 0.14f});
        truck.Bar(Lamp, {0.34f, 0.24f, 0.08f}, {side * width * 0.34f, floor + 0.3f, z - 0.94f});
        // A door's edge and handle, and a mirror.
        truck.Bar(DarkSteel, {0.04f, 0.46f * height, 0.05f},
                  {side * width * 0.497f, floor + 0.24f * height, z + 0.56f});
        truck.Bar(DarkSteel, {0.06f, 0.07f, 0.24f}, {side * width * 0.49f, floor + 0.36f * height, z + 0.3f});
        truck.Bar(DarkSteel, {0.24f, 0.34f, 0.08f}, {side * (width * 0.47f + 0.1f), floor + 0.6f * height, z - 0.62f});
    }
    truck.Bar(DarkSteel, {0.36f * width, 0.26f, 0.06f}, {0, floor + 0.32f, z - 0.95f});
    truck.Box(Steel, {0.98f * width, 0.2f, 0.26f}, {0, floor + 0.02f, z - 1});
}

void AddStripes(ModelBuilder& truck, float width, const Vector3& at) {
    constexpr int Count = 6;
    for (int stripe = 0; stripe < Count; ++stripe) {
        const float step = width / Count;
        truck.Bar(stripe % 2 ? DarkSteel : Yellow, {step, 0.34f, 0.16f},
                  at + Vector3((static_cast<float>(stripe) + 0.5f) * step - width / 2, 0, 0));
    }
}

}  // namespace

std::vector<ModelPart> Buggy() {
    ModelBuilder buggy;
    buggy.Begin("Hull");
    buggy.Wedge(TeamPaint, {1.9f, 0.6f, 4.4f}, {1.7f, 3.4f}, {0, 1.05f, 0}, 0.3f);
    buggy.Wedge(Armor, {1.6f, 0.36f, 1.5f}, {1.3f, 0.9f}, {0, 1.5f, -1.2f}, 0.25f);
    for (const float side : Sides) {
        for (const float z : {-0.55f, 1.2f}) {
            buggy.Bar(DarkSteel, {0.14f, 1.1f, 0.14f}, {side * 0.82f, 1.9f, z}, {z < 0 ? 22.0f : -12.0f, 0, 0});
        }
        buggy.Bar(DarkSteel, {0.14f, 0.14f, 1.6f}, {side * 0.82f, 2.42f, 0.4f});
        buggy.Box(DarkSteel, {0.6f, 0.6f, 0.5f}, {side * 0.42f, 1.55f, 0.35f});
        buggy.Bar(Lamp, {0.3f, 0.26f, 0.1f}, {side * 0.6f, 1.2f, -2.12f});
    }
    buggy.Bar(DarkSteel, {1.7f, 0.14f, 0.14f}, {0, 2.42f, -0.35f});
    buggy.Cylinder(Rubber, {1, 0.36f, 1}, {0, 1.6f, 2.05f}, {76, 0, 0});
    AddAxle(buggy, {.Name = "WheelFront", .Z = -1.45f, .Gauge = 2.5f, .Diameter = 1.3f, .Width = 0.6f});
    AddAxle(buggy, {.Name = "WheelBack", .Z = 1.45f, .Gauge = 2.5f, .Diameter = 1.45f, .Width = 0.7f});

    buggy.Begin("Turret", {}, {0, 2.45f, 0.6f});
    buggy.Cylinder(DarkSteel, {1.1f, 0.2f, 1.1f}, {0, 0.08f, 0});
    buggy.Wedge(TeamPaint, {1.3f, 0.7f, 0.14f}, {1, 0.14f}, {0, 0.6f, -0.35f}, 0.1f);
    buggy.Begin("Barrel", "Turret", {0, 0.6f, -0.2f});
    for (const float side : Sides) {
        buggy.Bar(Steel, {0.14f, 0.14f, 1.9f}, {side * 0.16f, 0, -0.7f});
    }
    buggy.Box(DarkSteel, {0.56f, 0.4f, 0.7f}, {0, 0, 0.2f});
    buggy.Mark("Muzzle", {0, 0, -1.8f});
    return buggy.Take();
}

std::vector<ModelPart> AntiAir() {
    ModelBuilder truck;
    truck.Begin("Hull");
    truck.Box(DarkSteel, {2.2f, 0.4f, 5.4f}, {0, 1, 0});
    truck.Box(TeamShade, {2.7f, 0.4f, 3.3f}, {0, 1.35f, 1});
    AddCab(truck, TeamPaint, 2.5f, 1.05f, 1.35f, -1.75f);
    AddAxle(truck, {.Name = "WheelFront", .Z = -1.75f, .Gauge = 2.5f, .Diameter = 1.2f});
    AddAxle(truck, {.Name = "WheelMiddle", .Z = 0.6f, .Gauge = 2.5f, .Diameter = 1.2f});
    AddAxle(truck, {.Name = "WheelBack", .Z = 1.95f, .Gauge = 2.5f, .Diameter = 1.2f});

    truck.Begin("Turret", {}, {0, 1.6f, 1});
    truck.Cylinder(DarkSteel, {1.7f, 0.3f, 1.7f}, {0, 0.1f, 0});
    truck.Box(Armor, {0.8f, 1.2f, 1}, {0, 0.8f, 0});
    truck.Begin("Barrel", "Turret", {0, 1.2f, 0}, {28, 0, 0});
    for (const float side : Sides) {
        truck.Box(White, {0.95f, 1.1f, 2.2f}, {side * 0.95f, 0, -0.1f});
        for (const float up : Sides) {
            for (const float x : {0.72f, 1.18f}) {
                truck.Cylinder(Red, {0.3f, 0.5f, 0.3f}, {side * x, up * 0.25f, -1.35f}, {-90, 0, 0}, 0.2f, 6);
            }
        }
    }
    truck.Mark("Muzzle", {0, 0, -1.6f});
    return truck.Take();
}

std::vector<ModelPart> TroopCarrier() {
    ModelBuilder carrier;
    carrier.Begin("Hull");
    carrier.Wedge(DarkArmor, {2.7f, 0.7f, 5.9f}, {3.1f, 6.3f}, {0, 1.05f, 0}, 0);
    carrier.Wedge(Armor, {3.1f, 1.1f, 6.3f}, {2.2f, 4.3f}, {0, 1.95f, 0}, 0.6f);
    carrier.Box(TeamPaint, {2.1f, 0.12f, 4.1f}, {0, 2.5f, 0.6f});
    for (const float side : Sides) {
        for (int window = 0; window < 3; ++window) {
            carrier.Bar(Screen, {0.1f, 0.26f, 0.5f}, {side * 1.37f, 1.95f, -0.5f + 1.1f * static_cast<float>(window)},
                        {0, 0, side * 22});
        }
        carrier.Bar(Lamp, {0.34f, 0.24f, 0.1f}, {side * 1.05f, 1.3f, -3.1f});
        carrier.Box(DarkSteel, {0.9f, 0.14f, 1.2f}, {side * 0.52f, 2.52f, 1.6f});
        // Guards over its wheels, and a door between them.
        for (int axle = 0; axle < 3; ++axle) {
            carrier.Box(DarkArmor, {0.5f, 0.12f, 1.5f}, {side * 1.52f, 1.44f, -2 + 2 * static_cast<float>(axle)});
        }
        for (const float z : {-0.2f, 0.9f}) {
            carrier.Bar(Seam, {0.05f, 0.95f, 0.06f}, {side * 1.36f, 1.95f, z}, {0, 0, side * 22});
        }
        carrier.Bar(TeamPaint, {0.06f, 0.3f, 5.2f}, {side * 1.47f, 1.62f, 0.1f}, {0, 0, side * 22});
    }
    carrier.Box(DarkArmor, {2.2f, 0.16f, 0.7f}, {0, 1.2f, -3.15f}, {20, 0, 0});
    carrier.Bar(Screen, {1.5f, 0.1f, 0.4f}, {0, 2.1f, -2.1f}, {-36, 0, 0});
    carrier.Bar(DarkSteel, {1.6f, 1.2f, 0.12f}, {0, 1.5f, 3.16f});
    for (int axle = 0; axle < 3; ++axle) {
        constexpr const char* Names[] = {"WheelFront", "WheelMiddle", "WheelBack"};
        AddAxle(carrier,
                {.Name = Names[axle], .Z = -2 + 2 * static_cast<float>(axle), .Gauge = 2.8f, .Diameter = 1.35f});
    }
    carrier.Begin("Turret", {}, {0, 2.5f, -0.3f});
    carrier.Cylinder(TeamPaint, {1.4f, 0.55f, 1.4f}, {0, 0.25f, 0}, {}, 0.7f);
    carrier.Begin("Barrel", "Turret", {0, 0.3f, -0.5f});
    carrier.Cylinder(DarkSteel, {0.2f, 1.5f, 0.2f}, {0, 0, -0.7f}, {-90, 0, 0}, 1, 6);
    carrier.Mark("Muzzle", {0, 0, -1.5f});
    return carrier.Take();
}

std::vector<ModelPart> SupplyTruck() {
    ModelBuilder truck;
    truck.Begin("Hull");
    truck.Box(DarkSteel, {2.1f, 0.36f, 6}, {0, 1, 0});
    AddCab(truck, TeamPaint, 2.5f, 1, 1.7f, -2.1f);
    truck.Box(Timber, {2.8f, 0.6f, 3.9f}, {0, 1.5f, 1});
    // A canvas tilt over hoops.
    truck.Cylinder(Canvas, {2.8f, 3.7f, 2.6f}, {0, 1.9f, 1}, {90, 0, 0}, 1, 10);
    for (int hoop = 0; hoop < 3; ++hoop) {
        truck.Cylinder(TeamPaint, {2.94f, 0.4f, 2.74f}, {0, 1.9f, -0.5f + 1.5f * static_cast<float>(hoop)}, {90, 0, 0},
                       1, 10);
    }
    AddAxle(truck, {.Name = "WheelFront", .Z = -2, .Gauge = 2.4f, .Diameter = 1.25f});
    AddAxle(truck, {.Name = "WheelMiddle", .Z = 0.8f, .Gauge = 2.4f, .Diameter = 1.25f});
    AddAxle(truck, {.Name = "WheelBack", .Z = 2.2f, .Gauge = 2.4f, .Diameter = 1.25f});
    return truck.Take();
}

std::vector<ModelPart> SupplyStand() {
    ModelBuilder stand;
    stand.Begin("Legs");
    for (const float x : {-1.9f, 1.9f}) {
        for (const float z : {-2.2f, 2.6f}) {
            stand.Box(Yellow, {1, 0.24f, 1}, {x, 0.14f, z});
            stand.Bar(DarkSteel, {0.3f, 1, 0.3f}, {x * 0.85f, 0.6f, z}, {0, 0, x * 9});
        }
    }
    stand.Begin("Beacon", {}, {0, 3.5f, 1});
    stand.Ball({Color::Hex(0xFFB326), ModelFinish::Glow}, Vector3(0.6f), {0, 0, 0}, 8);
    return stand.Take();
}

std::vector<ModelPart> RepairVehicle() {
    ModelBuilder truck;
    truck.Begin("Hull");
    truck.Box(DarkSteel, {2.1f, 0.36f, 5.8f}, {0, 1, 0});
    AddCab(truck, TeamPaint, 2.5f, 1, 1.5f, -2);
    truck.Box(Yellow, {2.7f, 0.9f, 3.6f}, {0, 1.6f, 1});
    truck.Box(TeamPaint, {2.76f, 0.34f, 3.66f}, {0, 1.5f, 1});
    AddStripes(truck, 2.6f, {0, 1.3f, 2.86f});
    for (const float side : Sides) {
        truck.Cylinder(Red, {0.5f, 1.3f, 0.5f}, {side * 0.9f, 2.3f, 2}, {90, 0, 0});
    }
    truck.Ball({Color::Hex(0xFFA32E), ModelFinish::Glow}, Vector3(0.4f), {0, 2.62f, -1.9f}, 6);
    AddAxle(truck, {.Name = "WheelFront", .Z = -1.9f, .Gauge = 2.4f, .Diameter = 1.25f});
    AddAxle(truck, {.Name = "WheelBack", .Z = 1.5f, .Gauge = 2.4f, .Diameter = 1.25f});

    truck.Begin("Jib", {}, {0, 2.05f, 0.6f});
    truck.Cylinder(DarkSteel, {1.3f, 0.4f, 1.3f}, {0, 0.15f, 0});
    truck.Bar(Yellow, {0.5f, 0.5f, 2.9f}, {0, 1.1f, 0.9f}, {-32, 0, 0});
    truck.Bar(Yellow, {0.4f, 0.4f, 2.6f}, {0, 1.75f, -0.55f + 1.5f}, {20, 0, 0});
    truck.Bar(DarkSteel, {0.08f, 1, 0.08f}, {0, 1.7f, -0.3f});
    truck.Box(Steel, {0.5f, 0.4f, 0.3f}, {0, 1.1f, -0.3f});
    return truck.Take();
}

std::vector<ModelPart> ConstructionVehicle() {
    constexpr Tracks Running{.Gauge = 4.4f, .Width = 1.4f, .Length = 8.4f, .Height = 1.4f};
    ModelBuilder yard;
    yard.Begin("Hull");
    AddTrackBands(yard, Running);
    yard.Box(DarkSteel, {4.2f, 0.7f, 8.6f}, {0, 1.6f, 0});
    yard.Box(DarkArmor, {5.6f, 0.4f, 8.2f}, {0, 2, 0});
    AddCab(yard, TeamPaint, 3.4f, 2.1f, 1.9f, -3.2f);
    // The folded hall.
    yard.Wedge(White, {5, 1.6f, 4.6f}, {4.6f, 4.2f}, {0, 3, 1.4f});
    for (const float side : Sides) {
        yard.Box(DarkArmor, {2.4f, 0.35f, 4.8f}, {side * 1.25f, 4.1f, 1.4f}, {0, 0, side * -16});
        yard.Box(TeamPaint, {2.44f, 0.4f, 2}, {side * 1.25f, 4.11f, 1.4f}, {0, 0, side * -16});
        yard.Bar(Screen, {0.1f, 0.6f, 3.2f}, {side * 2.5f, 3.1f, 1.4f}, {0, 0, side * 7});
        yard.Bar(Yellow, {0.16f, 0.3f, 7.8f}, {side * 2.8f, 2, 0});
    }
    yard.Box(Orange, {1.2f, 0.9f, 0.9f}, {1.6f, 2.6f, -1.6f});
    AddStripes(yard, 4.4f, {0, 1.5f, -4.34f});
    AddTreads(yard, Running);
    yard.Begin("Jib", {}, {-1.6f, 2.2f, -1.5f});
    yard.Cylinder(DarkSteel, {1.2f, 1.6f, 1.2f}, {0, 0.8f, 0});
    yard.Bar(Yellow, {0.5f, 0.6f, 5.8f}, {0, 2.6f, 2.3f}, {-10, 0, 0});
    yard.Bar(DarkSteel, {0.1f, 0.9f, 0.1f}, {0, 2.7f, 5});
    return yard.Take();
}

std::vector<ModelPart> Harvester() {
    constexpr Tracks Running{.Gauge = 3.6f, .Width = 1.1f, .Length = 6.6f, .Height = 1.3f};
    ModelBuilder harvester;
    harvester.Begin("Hull");
    AddTrackBands(harvester, Running);
    harvester.Box(DarkSteel, {3, 0.9f, 6.6f}, {0, 1.5f, 0});
    // An open hopper, wider above.
    for (const float side : Sides) {
        harvester.Box(TeamPaint, {0.3f, 1.9f, 4.4f}, {side * 1.95f, 2.7f, 1.3f}, {0, 0, side * -12});
        harvester.Box(Armor, {4, 1.9f, 0.3f}, {0, 2.7f, 1.3f + side * 2.1f}, {side * 12, 0, 0});
        harvester.Box(Yellow, {0.4f, 0.3f, 2.2f}, {side * 1.5f, 1.9f, -3.6f}, {18, 0, 0});
    }
    harvester.Box(Seam, {3.6f, 0.2f, 4}, {0, 2, 1.3f});
    AddCab(harvester, Yellow, 2.6f, 1.8f, 1.7f, -1.95f);
    AddTreads(harvester, Running);

    AddCargo(harvester, {0, 2.4f, 1.3f});
    harvester.Begin("Drill", {}, {0, 1.1f, -4.5f});
    harvester.Cylinder(Steel, {1.2f, 4, 1.2f}, {0, 0, 0}, {0, 0, 90}, 1, 8);
    for (int tooth = 0; tooth < 16; ++tooth) {
        const float angle = static_cast<float>(tooth % 4) * 90 + static_cast<float>(tooth / 4) * 30;
        const Quaternion turn = Rotation({angle, 0, 0});
        harvester.Wedge(Yellow, {0.5f, 0.6f, 0.4f}, {0.3f, 0.05f},
                        turn * Vector3(0, 0.75f, 0) + Vector3(static_cast<float>(tooth / 4) * 1.1f - 1.65f, 0, 0), 0,
                        {angle, 0, 0});
    }
    return harvester.Take();
}

}  // namespace Ordovan::Content
