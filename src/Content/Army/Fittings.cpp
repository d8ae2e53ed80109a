/*
 * Adds small groups of pieces to a model that is being built: lids, fans, lamps, guns and a whole
 * cab. Many sizes scale with the given width or length, while thicknesses tend to be fixed. Where
 * a function takes angles or a yaw, it turns both the pieces and their offsets from `at`, as a
 * piece's own angles don't move its middle. But for AddWarningLamp, which begins a new part, these
 * functions add to the part that is open.
 */
#include "Content/Army/Fittings.h"

namespace Ordovan::Content {

using namespace Engine;

void AddHatch(ModelBuilder& vehicle, const Paint& paint, float width, const Vector3& at) {
    vehicle.Cylinder(DarkSteel, {1.16f * width, 0.1f, 1.16f * width}, at + Vector3(0, 0.03f, 0), {}, 1, 10);
    vehicle.Cylinder(paint, {width, 0.14f, width}, at + Vector3(0, 0.1f, 0), {}, 0.9f, 10);
    vehicle.Bar(DarkSteel, {0.5f * width, 0.08f, 0.14f * width}, at + Vector3(0, 0.17f, 0.46f * width));
    vehicle.Bar(Steel, {0.4f * width, 0.06f, 0.07f * width}, at + Vector3(0, 0.2f, -0.12f * width));
}

void AddGrille(ModelBuilder& vehicle, const Vector2& size, int slats, const Vector3& at, const Vector3& angles) {
    const Quaternion turn = Rotation(angles);
    vehicle.Bar(DarkSteel, {size.x, 0.08f, size.y}, at, angles);
    const float step = size.y / static_cast<float>(slats);
    // Slats stand at the middles of equal steps. With size.y = 1.2 and four slats a step is 0.3,
    // so they lie at -0.45, -0.15, 0.15 and 0.45, each 0.135 deep, and the dark plate shows
    // between them. With no slats only that plate is left.
    for (int slat = 0; slat < slats; ++slat) {
        const float z = step * (static_cast<float>(slat) + 0.5f) - size.y / 2;
        vehicle.Bar(Steel, {0.92f * size.x, 0.07f, 0.45f * step}, at + turn * Vector3(0, 0.06f, z), angles);
    }
}

void AddFan(ModelBuilder& vehicle, float width, const Vector3& at) {
    vehicle.Cylinder(Steel, {width, 0.16f, width}, at + Vector3(0, 0.06f, 0), {}, 0.94f, 12);
    vehicle.Cylinder(Rubber, {0.82f * width, 0.04f, 0.82f * width}, at + Vector3(0, 0.15f, 0), {}, 1, 12);
    // Three bars across the middle, 60 degrees apart, make six blades. Each layer of the fan lies
    // higher than the one before, so that it shows from above.
    for (const float turn : {20.0f, 80.0f, 140.0f}) {
        vehicle.Bar(Steel, {0.8f * width, 0.05f, 0.12f * width}, at + Vector3(0, 0.18f, 0), {0, turn, 0});
    }
    vehicle.Cylinder(DarkSteel, {0.24f * width, 0.08f, 0.24f * width}, at + Vector3(0, 0.2f, 0), {}, 1, 6);
}

void AddAntenna(ModelBuilder& vehicle, float height, const Vector3& foot) {
    vehicle.Cylinder(DarkSteel, {0.18f, 0.24f, 0.18f}, foot + Vector3(0, 0.12f, 0), {}, 0.7f, 5);
    // The rod is turned about its middle. A tilt of 7 degrees moves each end by 0.06 of the
    // height, so shifting the rod back by as much keeps its lower end over the spring. Its top
    // comes to 0.12 of the height, where the pennant begins.
    vehicle.Bar(DarkSteel, {0.05f, height, 0.05f}, foot + Vector3(0, height / 2, 0.06f * height), {7, 0, 0});
    vehicle.Bar(Orange, {0.03f, 0.16f, 0.3f}, foot + Vector3(0, 0.96f * height, 0.12f * height + 0.14f));
}

void AddHeadlights(ModelBuilder& vehicle, float x, const Vector3& at) {
    for (const float side : Sides) {
        const Vector3 place = at + Vector3(side * x, 0, 0);
        vehicle.Bar(DarkSteel, {0.44f, 0.32f, 0.2f}, place);
        vehicle.Bar(Lamp, {0.3f, 0.2f, 0.08f}, place - Vector3(0, 0, 0.11f));
    }
}

void AddStowage(ModelBuilder& vehicle, float width, const Vector3& at, float yaw) {
    const Quaternion turn = Rotation({0, yaw, 0});
    // Turns a share of the width into a place in the row. The pieces reach from -0.48 to 0.49 of
    // the width, so a wider row has longer pieces and not more of them.
    const auto place = [&](float share, float up) { return at + turn * Vector3(share * width, up, 0); };
    vehicle.Plate(Olive, {0.16f * width, 0.42f, 0.3f}, place(-0.4f, 0.21f), {0, yaw, 0});
    vehicle.Plate(Sand, {0.16f * width, 0.42f, 0.3f}, place(-0.21f, 0.21f), {0, yaw + 5, 0});
    vehicle.Cylinder(Canvas, {0.34f, 0.36f * width, 0.34f}, place(0.08f, 0.17f), {0, yaw, 90}, 1, 7);
    vehicle.Plate(Timber, {0.2f * width, 0.34f, 0.38f}, place(0.39f, 0.17f), {0, yaw - 6, 0});
}

void AddMarking(ModelBuilder& vehicle, float size, const Vector3& at, const Vector3& angles) {
    const Quaternion turn = Rotation(angles);
    for (const float side : Sides) {
        vehicle.Bar(White, {0.16f * size, 0.02f, size}, at + turn * Vector3(side * 0.2f * size, 0, 0), angles);
    }
    vehicle.Bar(White, {0.2f * size, 0.02f, 0.2f * size}, at + turn * Vector3(0.56f * size, 0, 0.4f * size), angles);
}

void AddSmokeTubes(ModelBuilder& vehicle, float side, const Vector3& at) {
    for (int tube = 0; tube < 4; ++tube) {
        vehicle.Cylinder(DarkSteel, {0.17f, 0.44f, 0.17f}, at + Vector3(0, 0, 0.23f * static_cast<float>(tube)),
                         {-38, side * -52, 0}, 1.1f, 6);
    }
}

void AddGun(ModelBuilder& vehicle, float width, float length, const Vector3& at) {
    // Measures from `at` toward the mouth, 1 being the end of the barrel. The brake is centred at
    // 0.97 and ends at 1.035, so the black disc of the bore has to lie at 1.04 to be seen in front
    // of it.
    const auto along = [&](float share) { return at - Vector3(0, 0, share * length); };
    vehicle.Cylinder(Steel, {width, length, width}, along(0.5f), {-90, 0, 0}, 0.8f, 9);
    vehicle.Cylinder(DarkArmor, {1.45f * width, 0.16f * length, 1.45f * width}, along(0.1f), {-90, 0, 0}, 0.85f, 9);
    vehicle.Cylinder(Steel, {1.3f * width, 0.2f * length, 1.3f * width}, along(0.55f), {-90, 0, 0}, 0.94f, 9);
    vehicle.Box(DarkSteel, {1.9f * width, 1.15f * width, 0.13f * length}, along(0.97f));
    vehicle.Cylinder(Rubber, {0.7f * width, 0.02f, 0.7f * width}, along(1.04f), {-90, 0, 0}, 1, 8);
}

void AddCab(ModelBuilder& truck, const Paint& paint, float width, float floor, float height, float z) {
    truck.Wedge(paint, {width, height, 1.9f}, {width * 0.9f, 1.35f}, {0, floor + height / 2, z}, 0.26f);
    const float lean = -glm::degrees(std::atan(0.54f / height));
    truck.Bar(Screen, {width * 0.8f, height * 0.42f, 0.12f}, {0, floor + height * 0.64f, z - 0.76f}, {lean, 0, 0});
    truck.Bar(paint, {0.1f, height * 0.44f, 0.16f}, {0, floor + height * 0.64f, z - 0.77f}, {lean, 0, 0});
    for (const float side : Sides) {
        // The cab narrows to 0.9 of its width at the roof. At 0.64 of the height its wall is 0.468
        // of the width from the middle, so a pane at 0.475 stands a little out of it.
        truck.Bar(Screen, {0.1f, height * 0.36f, 0.8f}, {side * width * 0.475f, floor + height * 0.64f, z + 0.14f});
        // A door's edge and handle, a step below it, and a mirror.
        truck.Bar(DarkSteel, {0.04f, 0.46f * height, 0.05f},
                  {side * width * 0.497f, floor + 0.24f * height, z + 0.56f});
        truck.Bar(DarkSteel, {0.06f, 0.07f, 0.24f}, {side * width * 0.49f, floor + 0.36f * height, z + 0.3f});
        truck.Bar(Steel, {0.3f, 0.07f, 0.6f}, {side * width * 0.5f, floor - 0.1f, z + 0.2f});
        truck.Bar(DarkSteel, {0.24f, 0.34f, 0.08f}, {side * (width * 0.47f + 0.1f), floor + 0.6f * height, z - 0.62f});
    }
    AddHeadlights(truck, width * 0.34f, {0, floor + 0.3f, z - 0.94f});
    truck.Bar(DarkSteel, {0.36f * width, 0.26f, 0.06f}, {0, floor + 0.32f, z - 0.95f});
    truck.Box(Steel, {0.98f * width, 0.24f, 0.26f}, {0, floor + 0.02f, z - 1});
    // Above: a lid, lamps over the screen, and an air horn.
    const float roof = floor + height;
    truck.Plate(DarkArmor, {0.32f * width, 0.1f, 0.6f}, {0.18f * width, roof + 0.04f, z + 0.4f});
    truck.Bar(DarkSteel, {0.6f * width, 0.1f, 0.14f}, {0, roof + 0.05f, z - 0.32f});
    for (const float x : {-0.22f, 0.0f, 0.22f}) {
        truck.Bar(Lamp, {0.16f, 0.14f, 0.08f}, {x * width, roof + 0.1f, z - 0.4f});
    }
    truck.Cylinder(Steel, {0.14f, 0.6f, 0.14f}, {-0.2f * width, roof + 0.1f, z + 0.4f}, {-90, 0, 0}, 1.5f, 6);
}

void AddWarningLamp(ModelBuilder& vehicle, const Vector3& at) {
    vehicle.Begin("Beacon", {}, at);
    vehicle.Ball({Color::Hex(0xFFA32E), ModelFinish::Glow}, Vector3(0.4f), {0, 0, 0}, 7);
}

void AddStripes(ModelBuilder& truck, float width, const Vector3& at) {
    constexpr int Count = 6;
    // Stripes fill the width from -x on, beginning with yellow. For a width of 3 each is 0.5 wide,
    // with middles from -1.25 to 1.25, and as their count is even the last one is dark.
    for (int stripe = 0; stripe < Count; ++stripe) {
        const float step = width / Count;
        truck.Bar(stripe % 2 ? DarkSteel : Yellow, {step, 0.34f, 0.16f},
                  at + Vector3((static_cast<float>(stripe) + 0.5f) * step - width / 2, 0, 0));
    }
}

}  // namespace Ordovan::Content
