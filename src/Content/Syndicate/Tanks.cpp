/*
 * Builds three armed vehicles as trees of named parts. Each starts with a "Hull", goes on to a
 * "Turret" and hangs a "Barrel" with a "Muzzle" mark on that turret; Take then hands over the
 * parts. Shapes go to the part begun last and are placed from its origin, so the order of calls
 * decides what moves with what. The bow lies at -z. BreacherTank is split over two helpers that
 * pass on one builder, while the other two are built in one go.
 */
#include "Content/Army/RunningGear.h"
#include "Content/Syndicate/Salvage.h"
#include "Content/Syndicate/Syndicate.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

// Returns with "Turret" still begun, and BreacherTank relies on this: what it adds next is placed
// from the turret and turns with it.
ModelBuilder BreacherShape() {
    // Shared by AddTrackBands and AddTreads, which have to agree on where the tracks run.
    constexpr Tracks Running{.Gauge = 4.4f, .Width = 1.3f, .Length = 6.4f, .Height = 1.45f, .Z = 0.5f};
    ModelBuilder tank;
    tank.Begin("Hull");
    AddTrackBands(tank, Running);
    // Seen from above it is an arrow: wide behind, a plough in front.
    tank.Wedge(Ochre, {4, 6.6f, 1.2f}, {2, 0.7f}, {0, 1.5f, 0.3f}, -0.15f, {-90, 0, 0});
    for (const float side : Sides) {
        tank.Wedge(TeamShade, {2.9f, 1.5f, 0.5f}, {2.5f, 0.2f}, {side * 1.3f, 0.95f, -3.4f}, 0.15f, {0, side * -24, 0});
        tank.Bar(Rust, {0.3f, 0.3f, 1.6f}, {side * 1.1f, 1.1f, -2.6f});
        for (int spike = 0; spike < 3; ++spike) {
            // The spikes follow the swept blade: z grows by 0.44 for each unit outward, close to
            // the tangent of its 24 degrees. They stand at 0.45, 1.4 and 2.35, the middle one 0.3
            // higher.
            const float out = 0.45f + 0.95f * static_cast<float>(spike);
            tank.Wedge(Tin, {0.28f, 1.1f, 0.28f}, Vector2(0.02f),
                       {side * out, 0.7f + 0.3f * static_cast<float>(spike % 2), -4.45f + 0.44f * out}, 0,
                       {-90, side * -24, 0});
        }
        tank.Box(TeamShade, {1.5f, 0.2f, 3.2f}, {side * 2.2f, 1.62f, 1.8f}, {0, 0, side * -6});
        tank.Box(Rust, {1.4f, 0.18f, 1.9f}, {side * 2.15f, 1.56f, -0.9f}, {4, 0, side * 3});
        // Exhausts that rise behind like a tail.
        tank.Cylinder(Tin, {0.36f, 1.9f, 0.36f}, {side * 1.3f, 2.6f, 3.2f}, {24, 0, side * -8}, 1.25f, 6);
    }
    // What drives it lies open behind the turret, and its crew's things on the sides.
    AddEngineBlock(tank, 1.4f, {0, 2.05f, 2.7f});
    for (const float side : Sides) {
        AddLoot(tank, 1.9f, {side * 2.2f, 1.7f, 2.2f}, 90);
        for (int link = 0; link < 5; ++link) {
            // Every second link is rolled by 50 degrees, so the row reads as a chain.
            tank.Bar(
                Iron, {0.16f, 0.1f, 0.3f},
                {side * (0.3f + 0.42f * static_cast<float>(link)), 1.62f, -3.35f + 0.2f * static_cast<float>(link)},
                {0, side * 64, link % 2 ? 50.0f : 0.0f});
        }
    }
    // Comes after the hull's own pieces, as the axles do in the other vehicles; only a new Begin
    // follows.
    AddTreads(tank, Running);

    tank.Begin("Turret", {}, {0, 2.05f, 0.5f});
    tank.Cylinder(TeamPaint, {3.9f, 0.95f, 3.7f}, {0, 0.48f, 0}, {0, 30, 0}, 0.68f, 6);
    tank.Wedge(TeamShade, {2.2f, 1.2f, 0.36f}, {1.5f, 0.3f}, {0, 0.62f, -1.55f}, 0.4f);
    tank.Box(Rust, {1.3f, 0.5f, 1}, {-0.7f, 1, 0.9f}, {0, 12, 0});
    tank.Cylinder(Tin, {0.9f, 0.3f, 0.9f}, {0.75f, 1.05f, 0.3f}, {}, 0.8f, 6);
    return tank;
}

// Has to come after everything meant for the turret, since it begins a new part. The barrel's
// origin counts from the turret, which puts the muzzle at z 0.5 - 1.6 - 3.1 = -4.2 on the tank.
void AddHeavyGun(ModelBuilder& tank) {
    tank.Begin("Barrel", "Turret", {0, 0.72f, -1.6f});
    tank.Cylinder(Iron, {0.85f, 1.5f, 0.85f}, {0, 0, -0.7f}, {-90, 0, 0}, 1, 8);
    // Starts 0.1 inside the piece behind it, so no gap shows where the gun begins to widen.
    tank.Cylinder(Tin, {0.95f, 1.5f, 0.95f}, {0, 0, -2.1f}, {-90, 0, 0}, 1.45f, 8);
    tank.Cylinder(Rubber, {1.08f, 0.04f, 1.08f}, {0, 0, -2.85f}, {-90, 0, 0}, 1, 8);
    tank.Mark("Muzzle", {0, 0, -3.1f});
}

}  // namespace

std::vector<ModelPart> SkirmishTank() {
    // The tracks are short and set back by Z, which leaves room at the bow for the wheels of
    // "WheelFront" at z -1.7.
    constexpr Tracks Running{.Gauge = 3.2f, .Width = 0.95f, .Length = 3.9f, .Height = 1.15f, .Z = 1};
    ModelBuilder tank;
    tank.Begin("Hull");
    AddTrackBands(tank, Running);
    tank.Wedge(Ochre, {2.5f, 5.2f, 0.95f}, {1.1f, 0.4f}, {0, 1.1f, 0.2f}, -0.1f, {-90, 0, 0});
    AddClaws(tank, 1.7f, 2, {0, 0.85f, -1.9f});
    for (const float side : Sides) {
        tank.Box(side < 0 ? TeamPaint : TeamShade, {1.15f, 0.12f, 3.7f}, {side * 1.62f, 1.3f, 1.1f}, {0, 0, side * -5});
        tank.Bar(Lamp, {0.26f, 0.2f, 0.1f}, {side * 0.4f, 1.12f, -2.42f});
        tank.Cylinder(Rust, {0.28f, 1.2f, 0.28f}, {side * 0.9f, 1.9f, 2.6f}, {28, 0, side * -10}, 1.3f, 6);
    }
    // The seeds differ so that the two sets of plates do: 4 gives TeamDark and Rust, 8 further
    // down gives Iron and TeamDark.
    AddPatches(tank, 2, {1.6f, 1.2f}, {0, 1.48f, -1.1f}, {-7, 0, 0}, 4);
    AddDrum(tank, Rust, {-0.55f, 1.5f, 2.5f}, 0.5f);
    AddEngineBlock(tank, 1.1f, {0.35f, 1.5f, 2.1f});
    // Rolled by 5 degrees like the plate under it on this side; the patches on the other side take
    // -5 for the same reason.
    AddClawMark(tank, 0.8f, {-1.6f, 1.38f, 0.2f}, {0, 0, 5});
    AddPatches(tank, 2, {1, 1.5f}, {1.62f, 1.37f, 0.2f}, {0, 0, -5}, 8);
    AddLoot(tank, 1.5f, {1.62f, 1.36f, 2}, 90);
    AddAxle(tank, {.Name = "WheelFront", .Z = -1.7f, .Gauge = 2.9f, .Diameter = 1.15f, .Width = 0.6f});
    AddTreads(tank, Running);

    // Open above, behind a shield that was a door once.
    tank.Begin("Turret", {}, {0, 1.58f, 0.4f});
    tank.Cylinder(Iron, {2.3f, 0.22f, 2.3f}, {0, 0.08f, 0}, {}, 1, 8);
    tank.Wedge(TeamPaint, {2.2f, 0.95f, 0.3f}, {1.5f, 0.2f}, {0, 0.62f, -0.85f}, 0.3f);
    for (const float side : Sides) {
        tank.Wedge(side < 0 ? TeamPaint : Tin, {0.22f, 0.8f, 1.7f}, {0.16f, 0.9f}, {side * 1, 0.55f, 0.05f}, -0.2f,
                   {0, side * -9, 0});
    }
    tank.Box(Hide, {1.2f, 0.5f, 0.5f}, {0, 0.45f, 1.05f}, {0, 8, 0});
    tank.Begin("Barrel", "Turret", {0, 0.62f, -0.6f});
    tank.Box(Iron, {0.62f, 0.5f, 1.1f}, {0, 0, 0.2f});
    AddFlaredGun(tank, 0.34f, 2.9f, {0, 0, -0.2f});
    // The gun starts at -0.2 and is 2.9 long, so its mouth is at -3.1 and the mark lies 0.1 before
    // it. Change them together.
    tank.Mark("Muzzle", {0, 0, -3.2f});
    return tank.Take();
}

std::vector<ModelPart> BreacherTank() {
    ModelBuilder tank = BreacherShape();
    // Heights count from the turret, whose roof ends at about 0.96; the claw mark lies a little
    // higher so that it isn't buried in the plates.
    AddPatches(tank, 2, {1.4f, 1}, {0.3f, 0.96f, -0.5f}, {0, 20, 0}, 2);
    AddClawMark(tank, 1, {-0.75f, 1.02f, -0.15f});
    AddSpikes(tank, 5, {-1.2f, 0.9f, 1.5f}, {1.2f, 0.9f, 1.5f}, 0.7f, {50, 0, 0});
    AddTusk(tank, {.Foot = {-1.7f, 0.5f, 0.2f}, .Yaw = 180, .Length = 1.7f, .Lean = 60, .Curl = 8, .Root = Iron});
    AddTusk(tank, {.Foot = {1.7f, 0.5f, 0.2f}, .Yaw = 180, .Length = 1.7f, .Lean = 60, .Curl = 8, .Root = Iron});
    // Last, because from here on shapes would belong to the barrel.
    AddHeavyGun(tank);
    return tank.Take();
}

std::vector<ModelPart> RocketPodTruck() {
    ModelBuilder truck;
    truck.Begin("Hull");
    truck.Box(Iron, {1.9f, 0.36f, 6.2f}, {0, 1.05f, 0.2f});
    // A lorry's bonnet and cab, with a ram before them.
    truck.Wedge(Ochre, {2.2f, 0.8f, 1.7f}, {1.9f, 1.4f}, {0, 1.5f, -2.4f}, 0.1f);
    truck.Wedge(TeamPaint, {2.6f, 1.3f, 1.5f}, {2.2f, 1}, {0, 1.85f, -0.95f}, 0.2f);
    truck.Bar(Screen, {1.9f, 0.3f, 0.1f}, {0, 2.08f, -1.56f}, {-18, 0, 0});
    AddClaws(truck, 2, 1.7f, {0, 0.95f, -2.9f});
    for (const float side : Sides) {
        truck.Bar(Lamp, {0.3f, 0.22f, 0.1f}, {side * 0.7f, 1.42f, -3.27f});
        truck.Cylinder(Rust, {0.26f, 1.6f, 0.26f}, {side * 1.35f, 2.3f, -0.2f}, {10, 0, 0}, 1.3f, 6);
        AddCage(truck, 3, 0.9f, {side * 1.5f, 1.45f, 1.8f}, side * 8);
    }
    truck.Box(Hide, {2.5f, 0.24f, 3.4f}, {0, 1.3f, 1.7f});
    for (int slit = 0; slit < 3; ++slit) {
        // The bonnet ends at 1.9, so these bars lie half sunk in it and only their upper part
        // shows.
        truck.Bar(Iron, {0.9f, 0.06f, 0.12f}, {0, 1.91f, -2.6f + 0.3f * static_cast<float>(slit)});
    }
    AddClawMark(truck, 0.85f, {0.3f, 2.51f, -0.75f});
    AddLoot(truck, 2, {0, 1.42f, 3.1f});
    AddAxle(truck, {.Name = "WheelFront", .Z = -2, .Gauge = 2.4f, .Diameter = 1.3f, .Width = 0.8f});
    AddAxle(truck, {.Name = "WheelMiddle", .Z = 0.9f, .Gauge = 2.4f, .Diameter = 1.3f, .Width = 0.8f});
    // Only 1.5 behind the middle axle, which leaves 0.2 between wheels of diameter 1.3.
    AddAxle(truck, {.Name = "WheelBack", .Z = 2.4f, .Gauge = 2.4f, .Diameter = 1.3f, .Width = 0.8f});

    truck.Begin("Turret", {}, {0, 1.5f, 1.5f});
    truck.Cylinder(Iron, {2, 0.3f, 2}, {0, 0.1f, 0});
    for (const float side : Sides) {
        truck.Wedge(TeamPaint, {0.2f, 1.2f, 1.6f}, {0.2f, 0.7f}, {side * 1.2f, 0.7f, 0});
    }
    // Pipes of a drain, nine together.
    truck.Begin("Barrel", "Turret", {0, 1.2f, 0.2f}, {32, 0, 0});
    for (int pipe = 0; pipe < 9; ++pipe) {
        // Column from the remainder and row from the whole division by three, both centred: pipe 5
        // lies in the right column of the middle row.
        const Vector3 at(0.68f * static_cast<float>(pipe % 3 - 1), 0.62f * static_cast<float>(pipe / 3 - 1), 0);
        truck.Cylinder(pipe % 4 == 1 ? Rust : Tin, {0.62f, 3.9f, 0.62f}, at, {-90, 0, 0}, 1, 6);
        // The pipe ends at -1.95 and the rocket reaches from -1.85 to -2.35, so its tip looks out
        // by 0.4.
        truck.Cylinder(Red, {0.44f, 0.5f, 0.44f}, at - Vector3(0, 0, 2.1f), {-90, 0, 0}, 0.2f, 5);
    }
    for (const float z : {-1.2f, 1.2f}) {
        // Wider and higher than the bundle, which measures 1.98 by 1.86, so the frames show around
        // it and seem to hold the pipes.
        truck.Bar(Iron, {2.3f, 2.05f, 0.3f}, {0, 0, z});
    }
    // Placed along the pipes before the part's own tilt of 32 degrees, so the mark rises with
    // them.
    truck.Mark("Muzzle", {0, 0, -2.6f});
    return truck.Take();
}

}  // namespace Ordovan::Content
