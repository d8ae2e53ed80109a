/*
 * Builds the models of the vehicles that work rather than fight, and the stand for a supply truck,
 * from boxes, bars, wedges and cylinders in a ModelBuilder. Each function opens its main part
 * first, adds what is fixed to it, and then opens the parts with an origin of their own, such as a
 * jib or a drill. Tracked vehicles describe their running gear once and pass it both to the bands
 * and to the treads. Many tilts and offsets follow from the size of a neighbouring shape, so a
 * changed size often asks for changes in the lines after it.
 */
#include "Content/Army/Fittings.h"
#include "Content/Army/RunningGear.h"
#include "Content/Army/Vehicles.h"
#include "Content/Paints.h"

namespace Ordovan::Content {

using namespace Engine;

std::vector<ModelPart> SupplyTruck() {
    ModelBuilder truck;
    truck.Begin("Hull");
    truck.Box(DarkSteel, {2.1f, 0.36f, 6.2f}, {0, 1, 0});
    AddCab(truck, TeamPaint, 2.5f, 1, 1.7f, -2.2f);
    truck.Box(Timber, {2.8f, 0.6f, 4}, {0, 1.5f, 1.1f});
    for (const float side : Sides) {
        for (int board = 0; board < 4; ++board) {
            // Four posts along each side of the bed, at z -0.5, 0.57, 1.64 and 2.71.
            truck.Bar(Steel, {0.08f, 0.6f, 0.14f}, {side * 1.43f, 1.5f, -0.5f + 1.07f * static_cast<float>(board)});
        }
        truck.Cylinder(Steel, {0.6f, 0.9f, 0.6f}, {side * 1.05f, 0.95f, -0.55f}, {90, 0, 0}, 1, 8);
    }
    // Open in front, where the crates stand; a canvas over hoops behind.
    truck.Box(Olive, {1.2f, 0.9f, 0.9f}, {-0.65f, 2.2f, -0.4f}, {0, 4, 0});
    truck.Box(Orange, {1, 0.7f, 0.9f}, {0.7f, 2.1f, -0.4f}, {0, -6, 0});
    // The strip takes the crate's turn of -6 degrees and lies right on its lid, which is at 2.1
    // plus half of 0.7, or 2.45.
    truck.Bar(White, {0.5f, 0.02f, 0.16f}, {0.7f, 2.46f, -0.4f}, {0, -6, 0});
    // Laid along z by the 90 degrees, the cylinder's second size is its length and the third its
    // height. The canvas so spans z 0.15 to 3.05 and reaches up to 3.15.
    truck.Cylinder(Canvas, {2.8f, 2.9f, 2.5f}, {0, 1.9f, 1.6f}, {90, 0, 0}, 1, 10);
    // The middle hoop is a broad band in the team's colour, the outer two are narrow. All are a
    // little larger than the canvas and so stand out from it.
    for (int hoop = 0; hoop < 3; ++hoop) {
        truck.Cylinder(hoop == 1 ? TeamPaint : TeamShade, {2.92f, hoop == 1 ? 0.9f : 0.16f, 2.62f},
                       {0, 1.9f, 0.25f + 1.35f * static_cast<float>(hoop)}, {90, 0, 0}, 1, 10);
    }
    // An arrow up, as on every crate of supplies.
    truck.Bar(White, {0.2f, 0.03f, 0.5f}, {0, 3.24f, 1.75f});
    for (const float side : Sides) {
        // The two barbs are turned against each other so that their front ends meet near x 0 and z
        // 1.44: the arrow points toward -z. Its height of 3.24 keeps it just above the broad hoop,
        // which ends at 3.21.
        truck.Bar(White, {0.16f, 0.03f, 0.5f}, {side * 0.15f, 3.24f, 1.62f}, {0, side * 45, 0});
    }
    AddAxle(truck, {.Name = "WheelFront", .Z = -2.1f, .Gauge = 2.4f, .Diameter = 1.25f});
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
            // Multiplying by x mirrors both place and lean: at x 1.9 the leg stands at 1.62 and
            // leans inward by 17 degrees. Its lower end comes to height 0.12, inside the pad, so
            // no gap shows.
            stand.Bar(DarkSteel, {0.3f, 1, 0.3f}, {x * 0.85f, 0.6f, z}, {0, 0, x * 9});
        }
    }
    // The origin lies above the truck's canvas, which ends near 3.2, so the lamp can be seen over
    // it.
    stand.Begin("Beacon", {}, {0, 3.5f, 1});
    stand.Ball(Pane, Vector3(0.6f), {0, 0, 0}, 8);
    return stand.Take();
}

std::vector<ModelPart> RepairVehicle() {
    ModelBuilder truck;
    truck.Begin("Hull");
    truck.Box(DarkSteel, {2.1f, 0.36f, 6}, {0, 1, 0});
    AddCab(truck, TeamPaint, 2.5f, 1, 1.5f, -2.1f);
    truck.Box(Yellow, {2.7f, 0.9f, 3.7f}, {0, 1.6f, 1});
    // Slightly larger than the body in x and z, so that the band lies around it and not in its
    // faces.
    truck.Bar(TeamPaint, {2.76f, 0.34f, 3.74f}, {0, 1.5f, 1});
    AddStripes(truck, 2.6f, {0, 1.3f, 2.88f});
    // Lockers for tools, bottles of gas, and a wheel to spare.
    for (const float side : Sides) {
        truck.Plate(Steel, {0.5f, 0.3f, 1.6f}, {side * 1.05f, 2.15f, 0.2f});
        truck.Bar(DarkSteel, {0.3f, 0.03f, 0.08f}, {side * 1.05f, 2.31f, 0.2f});
    }
    for (int bottle = 0; bottle < 3; ++bottle) {
        // The bottles stand 0.42 apart with a width of 0.38, at x 0.25, 0.67 and 1.09, which
        // leaves the other half of the roof to the spare wheel.
        const float x = 0.42f * static_cast<float>(bottle) + 0.25f;
        truck.Cylinder(bottle == 1 ? Green : Red, {0.38f, 1.2f, 0.38f}, {x, 2.24f, 2}, {90, 0, 0}, 1, 8);
        // The valve reaches 0.02 into the bottle's front end at z 1.4.
        truck.Cylinder(Steel, {0.16f, 0.2f, 0.16f}, {x, 2.24f, 1.32f}, {90, 0, 0}, 1, 5);
    }
    truck.Cylinder(Rubber, {1.1f, 0.36f, 1.1f}, {-0.72f, 2.24f, 2.1f}, {}, 1, 10);
    truck.Cylinder(Steel, {0.5f, 0.38f, 0.5f}, {-0.72f, 2.24f, 2.1f}, {}, 1, 8);
    AddAxle(truck, {.Name = "WheelFront", .Z = -2, .Gauge = 2.4f, .Diameter = 1.25f});
    AddAxle(truck, {.Name = "WheelBack", .Z = 1.5f, .Gauge = 2.4f, .Diameter = 1.25f});

    // The jib is a part of its own with its origin over the turntable; the shapes below count from
    // there.
    truck.Begin("Jib", {}, {0, 2.05f, 0.2f});
    truck.Cylinder(DarkSteel, {1.3f, 0.4f, 1.3f}, {0, 0.15f, 0}, {}, 1, 10);
    truck.Bar(Yellow, {0.5f, 0.5f, 2.9f}, {0, 1.1f, 0.9f}, {-32, 0, 0});
    truck.Cylinder(Steel, {0.2f, 1.6f, 0.2f}, {0, 0.75f, 1}, {40, 0, 0}, 1, 6);
    // The upper arm falls toward the back, and its front end lies at height 2.19 and z -0.27. The
    // rope at z -0.3 begins there, with the hook at its lower end.
    truck.Bar(Yellow, {0.4f, 0.4f, 2.6f}, {0, 1.75f, 0.95f}, {20, 0, 0});
    truck.Bar(DarkSteel, {0.44f, 0.44f, 0.3f}, {0, 1.45f, 0.1f}, {20, 0, 0});
    truck.Bar(DarkSteel, {0.08f, 1, 0.08f}, {0, 1.7f, -0.3f});
    truck.Box(Steel, {0.5f, 0.4f, 0.3f}, {0, 1.1f, -0.3f});
    AddWarningLamp(truck, {0.6f, 2.68f, -2.1f});
    return truck.Take();
}

std::vector<ModelPart> ConstructionVehicle() {
    // One description for bands and treads: were they given different numbers, the moving treads
    // would not lie on the bands.
    constexpr Tracks Running{.Gauge = 4.5f, .Width = 1.45f, .Length = 8.6f, .Height = 1.5f};
    ModelBuilder yard;
    yard.Begin("Hull");
    AddTrackBands(yard, Running);
    yard.Box(DarkSteel, {4.2f, 0.7f, 8.6f}, {0, 1.6f, 0});
    yard.Box(DarkArmor, {5.8f, 0.4f, 8.3f}, {0, 2, 0});
    AddCab(yard, TeamPaint, 3.4f, 2.1f, 1.9f, -3.2f);
    // The folded hall, its roof in two halves, with the beams of its frame on top.
    yard.Wedge(White, {5, 1.6f, 4.6f}, {4.6f, 4.2f}, {0, 3, 1.4f});
    for (const float side : Sides) {
        // Each half falls outward by 16 degrees, from about 4.43 at the ridge to 3.77 at the
        // eaves. Band and ribs use the same centre line and tilt but are thicker, 0.36 and 0.42
        // against 0.3, and so stand out of the roof.
        yard.Box(DarkArmor, {2.4f, 0.3f, 4.8f}, {side * 1.25f, 4.1f, 1.4f}, {0, 0, side * -16});
        yard.Bar(TeamPaint, {2.44f, 0.36f, 1.7f}, {side * 1.25f, 4.11f, 1.6f}, {0, 0, side * -16});
        for (int rib = 0; rib < 5; ++rib) {
            yard.Bar(Steel, {2.42f, 0.42f, 0.12f}, {side * 1.25f, 4.11f, -0.7f + 1.05f * static_cast<float>(rib)},
                     {0, 0, side * -16});
        }
        // The hall's wall draws in by 0.2 over 1.6, which is 7 degrees, and the window follows it.
        yard.Bar(Screen, {0.1f, 0.6f, 3.2f}, {side * 2.5f, 3.1f, 1.4f}, {0, 0, side * 7});
        yard.Bar(Yellow, {0.16f, 0.3f, 7.8f}, {side * 2.92f, 2, 0});
        for (int beam = 0; beam < 2; ++beam) {
            yard.Bar(Orange, {0.2f, 0.24f, 4.4f}, {side * (0.3f + 0.32f * static_cast<float>(beam)), 4.62f, 1.4f});
        }
        yard.Cylinder(DarkSteel, {0.4f, 1.7f, 0.4f}, {side * 2.1f, 3.2f, -1.45f}, {}, 1.1f, 8);
        yard.Wedge(DarkArmor, {1.5f, 0.5f, 1}, {1.5f, 0.3f}, {side * 2.2f, 1.9f, -4.2f}, 0.4f);
    }
    yard.Box(Orange, {1.2f, 0.9f, 0.9f}, {0.9f, 2.6f, -1.6f});
    AddFan(yard, 1.3f, {0.2f, 2.25f, 4});
    AddFan(yard, 1.3f, {-1.5f, 2.2f, 4});
    AddStripes(yard, 4.4f, {0, 1.5f, -4.36f});
    AddStripes(yard, 4.4f, {0, 1.5f, 4.36f});
    // The treads come after the last shape of the hull, since they are parts of their own.
    AddTreads(yard, Running);
    yard.Begin("Jib", {}, {-1, 2.2f, -1.5f});
    yard.Cylinder(DarkSteel, {1.2f, 1.6f, 1.2f}, {0, 0.8f, 0}, {}, 1, 9);
    // The boom rises toward the back by 10 degrees. Its low front end, at height 2.4, carries the
    // counterweight, and the rope hangs from the high end near z 5, over the folded hall.
    yard.Bar(Yellow, {0.5f, 0.6f, 5.8f}, {0, 2.9f, 2.3f}, {-10, 0, 0});
    yard.Bar(DarkSteel, {0.54f, 0.3f, 0.5f}, {0, 3.2f, 3.6f}, {-10, 0, 0});
    yard.Box(DarkConcrete, {1, 0.9f, 0.7f}, {0, 2.4f, -0.7f});
    yard.Bar(DarkSteel, {0.1f, 0.9f, 0.1f}, {0, 3, 5});
    AddWarningLamp(yard, {1.3f, 4.15f, -3});
    return yard.Take();
}

std::vector<ModelPart> Harvester() {
    constexpr Tracks Running{.Gauge = 3.8f, .Width = 1.2f, .Length = 6.9f, .Height = 1.45f};
    ModelBuilder harvester;
    harvester.Begin("Hull");
    AddTrackBands(harvester, Running);
    harvester.Box(DarkSteel, {2.9f, 0.9f, 6.8f}, {0, 1.55f, 0});
    // An open hopper, wider above, held by ribs, with a rim that others see.
    for (const float side : Sides) {
        // One loop makes two pairs of walls: side moves this one in x and the next in z, around
        // the hopper's middle at z 1.35. Both lean outward by 12 degrees, and their tops reach
        // 3.68, where the rim covers them.
        harvester.Box(TeamPaint, {0.3f, 1.9f, 4.5f}, {side * 1.98f, 2.75f, 1.35f}, {0, 0, side * -12});
        harvester.Box(Armor, {4, 1.9f, 0.3f}, {0, 2.75f, 1.35f + side * 2.1f}, {side * 12, 0, 0});
        harvester.Bar(TeamPaint, {0.5f, 0.18f, 4.9f}, {side * 2.2f, 3.72f, 1.35f});
        harvester.Bar(TeamPaint, {4.6f, 0.18f, 0.5f}, {0, 3.72f, 1.35f + side * 2.32f});
        for (const float z : Sides) {
            // Both signs combined give the four corners, where blocks hide the crossing of the
            // rim's bars.
            harvester.Bar(Yellow, {0.66f, 0.24f, 0.66f}, {side * 2.2f, 3.72f, 1.35f + z * 2.3f});
        }
        // Ribs and the clasps on the rim share their z, from -0.4 in steps of 1.15, so each clasp
        // sits over its rib.
        for (int rib = 0; rib < 4; ++rib) {
            harvester.Bar(DarkArmor, {0.26f, 1.8f, 0.24f},
                          {side * 2.12f, 2.7f, -0.4f + 1.15f * static_cast<float>(rib)}, {0, 0, side * -12});
            harvester.Bar(DarkSteel, {0.44f, 0.18f, 0.3f},
                          {side * 2.2f, 3.72f, -0.4f + 1.15f * static_cast<float>(rib)});
        }
        harvester.Box(Yellow, {0.42f, 0.36f, 2.4f}, {side * 1.6f, 1.95f, -3.6f}, {18, 0, 0});
        harvester.Cylinder(Steel, {0.2f, 1.6f, 0.2f}, {side * 1.15f, 2, -3.1f}, {-62, 0, 0}, 1, 6);
        harvester.Cylinder(DarkSteel, {0.36f, 1.6f, 0.36f}, {side * 1.6f, 3.1f, -1.1f}, {}, 1.1f, 8);
    }
    harvester.Bar(Seam, {3.6f, 0.2f, 4}, {0, 2.05f, 1.35f});
    AddCab(harvester, Yellow, 2.5f, 1.85f, 1.75f, -2);
    // A hood behind the drum, with its warning.
    harvester.Wedge(Yellow, {3.9f, 0.6f, 1}, {3.7f, 0.3f}, {0, 2, -4.3f}, 0.3f);
    AddStripes(harvester, 3.6f, {0, 1.85f, -4.75f});
    AddTreads(harvester, Running);

    AddCargo(harvester, {0, 2.4f, 1.3f});
    // The origin lies on the drum's axis, so that it can spin about x without wobbling.
    harvester.Begin("Drill", {}, {0, 1.1f, -4.6f});
    harvester.Cylinder(Steel, {1.2f, 4.2f, 1.2f}, {0, 0, 0}, {0, 0, 90}, 1, 9);
    for (int tooth = 0; tooth < 20; ++tooth) {
        // The division of integers is meant: teeth 0 to 3 are row 0, teeth 16 to 19 row 4.
        const auto row = static_cast<float>(tooth / 4);
        // Four teeth go around the drum, and each row is turned by 36 degrees against the one
        // before, which winds them like a screw. Tooth 7 is in row 1 at 270 + 36 = 306 degrees.
        const float angle = static_cast<float>(tooth % 4) * 90 + row * 36;
        const Quaternion turn = Rotation({angle, 0, 0});
        // The middle of a tooth is 0.78 from the axis and the tooth 0.6 high, so it reaches from
        // 0.48, inside the drum's radius of 0.6, to 1.08. At the axis height of 1.1 the tips just
        // clear the ground. Rows lie at x -1.84 to 1.84.
        harvester.Wedge(tooth % 2 ? Yellow : Steel, {0.46f, 0.6f, 0.42f}, {0.3f, 0.05f},
                        turn * Vector3(0, 0.78f, 0) + Vector3(row * 0.92f - 1.84f, 0, 0), 0, {angle, 0, 0});
    }
    AddWarningLamp(harvester, {-0.6f, 3.8f, -1.6f});
    return harvester.Take();
}

}  // namespace Ordovan::Content
