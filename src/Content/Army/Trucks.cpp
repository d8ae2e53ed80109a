/*
 * Builds the models of three wheeled vehicles out of simple solids, each function filling its own
 * ModelBuilder and handing out the parts with Take. Begin opens a named part and the shapes after
 * it go into that part, so the hull's shapes come first, then the axles, then turret and barrel.
 * Sizes are whole extents around a centre, the front is toward -z, and loops over Sides mirror a
 * shape across the middle. A barrel is placed relative to the turret it names, and its muzzle mark
 * sits 0.05 ahead of its foremost shape.
 */
#include "Content/Army/Fittings.h"
#include "Content/Army/RunningGear.h"
#include "Content/Army/Vehicles.h"
#include "Content/Paints.h"

namespace Ordovan::Content {

using namespace Engine;

std::vector<ModelPart> Buggy() {
    ModelBuilder buggy;
    // Everything up to the first axle belongs to this part and is given in the vehicle's own
    // coordinates; a shape added further down would land in another part and move with it.
    buggy.Begin("Hull");
    buggy.Box(DarkSteel, {1.7f, 0.3f, 4.5f}, {0, 0.85f, 0});
    buggy.Wedge(TeamPaint, {2, 0.62f, 4.3f}, {1.8f, 3.6f}, {0, 1.2f, 0}, 0.2f);
    // A short bonnet with its vents, and guards over the wheels.
    buggy.Wedge(Armor, {1.7f, 0.34f, 1.5f}, {1.4f, 1}, {0, 1.62f, -1.25f}, 0.2f);
    AddGrille(buggy, {0.8f, 0.6f}, 3, {0, 1.79f, -1.15f});
    buggy.Bar(Screen, {1.5f, 0.5f, 0.06f}, {0, 1.98f, -0.5f}, {-24, 0, 0});
    for (const float side : Sides) {
        for (const float z : {-1.45f, 1.45f}) {
            buggy.Wedge(TeamPaint, {0.75f, 0.26f, 1.5f}, {0.66f, 0.9f}, {side * 1.2f, 1.6f, z});
        }
        // The front post leans back by 22 degrees and the rear one forward by 12, so both end
        // under the rail. Half of 1.1 at 22 degrees puts the front post's top at height 2.46 and z
        // -0.34, where the crossbar at 2.48 and -0.35 joins the two sides.
        for (const float z : {-0.55f, 1.2f}) {
            buggy.Bar(DarkSteel, {0.13f, 1.1f, 0.13f}, {side * 0.82f, 1.95f, z}, {z < 0 ? 22.0f : -12.0f, 0, 0});
        }
        buggy.Bar(DarkSteel, {0.13f, 0.13f, 1.7f}, {side * 0.82f, 2.48f, 0.4f});
        buggy.Box(DarkSteel, {0.58f, 0.2f, 0.5f}, {side * 0.42f, 1.6f, 0.2f});
        buggy.Bar(DarkSteel, {0.58f, 0.6f, 0.16f}, {side * 0.42f, 1.9f, 0.5f}, {10, 0, 0});
        buggy.Plate(side < 0 ? Olive : Sand, {0.3f, 0.5f, 0.7f}, {side * 1.12f, 1.5f, 0});
    }
    AddHeadlights(buggy, 0.6f, {0, 1.28f, -2.2f});
    buggy.Bar(Steel, {1.9f, 0.16f, 0.16f}, {0, 0.95f, -2.4f});
    buggy.Bar(Steel, {1.3f, 0.12f, 0.12f}, {0, 1.55f, -2.34f});
    buggy.Bar(DarkSteel, {1.7f, 0.13f, 0.13f}, {0, 2.48f, -0.35f});
    // A spare wheel, tipped by 76 degrees so that it almost stands. The hub is 0.02 thicker than
    // the tyre and so shows on both faces.
    buggy.Cylinder(Rubber, {1, 0.36f, 1}, {0, 1.65f, 2.15f}, {76, 0, 0}, 1, 10);
    buggy.Cylinder(Steel, {0.5f, 0.38f, 0.5f}, {0, 1.65f, 2.15f}, {76, 0, 0}, 1, 8);
    AddAntenna(buggy, 2.2f, {-0.85f, 1.5f, 1.9f});
    AddAxle(buggy, {.Name = "WheelFront", .Z = -1.45f, .Gauge = 2.5f, .Diameter = 1.35f, .Width = 0.6f});
    AddAxle(buggy, {.Name = "WheelBack", .Z = 1.45f, .Gauge = 2.5f, .Diameter = 1.45f, .Width = 0.7f});

    // From here on positions count from this origin, about which the turret turns. It lies just
    // above the rails at 2.48.
    buggy.Begin("Turret", {}, {0, 2.5f, 0.6f});
    buggy.Cylinder(DarkSteel, {1.2f, 0.2f, 1.2f}, {0, 0.08f, 0}, {}, 1, 10);
    for (const float side : Sides) {
        // The outer edge of each shield is swept back by 18 degrees; the sign of side mirrors the
        // turn as well as the place.
        buggy.Wedge(TeamPaint, {0.7f, 0.8f, 0.12f}, {0.5f, 0.12f}, {side * 0.42f, 0.62f, -0.35f}, 0.1f,
                    {0, side * -18, 0});
    }
    buggy.Plate(Olive, {0.4f, 0.4f, 0.5f}, {0.5f, 0.5f, 0.25f});
    // The barrel tilts about this point, so it has the height of the shields' middles, 0.62 above
    // the turret's origin or 3.12 above the hull's.
    buggy.Begin("Barrel", "Turret", {0, 0.62f, -0.2f});
    for (const float side : Sides) {
        // A cylinder stands along y; -90 degrees about x lays it down with its top toward -z, so
        // 1.9 is the length of the gun.
        buggy.Cylinder(Steel, {0.13f, 1.9f, 0.13f}, {side * 0.15f, 0, -0.8f}, {-90, 0, 0}, 1, 6);
        buggy.Cylinder(DarkSteel, {0.2f, 0.3f, 0.2f}, {side * 0.15f, 0, -1.7f}, {-90, 0, 0}, 1, 6);
    }
    buggy.Box(DarkSteel, {0.54f, 0.36f, 0.8f}, {0, 0, 0.2f});
    // The flash hiders reach from -1.55 to -1.85, so the mark lies just in front of them. Move it
    // along when the guns change length.
    buggy.Mark("Muzzle", {0, 0, -1.9f});
    return buggy.Take();
}

std::vector<ModelPart> AntiAir() {
    ModelBuilder truck;
    truck.Begin("Hull");
    truck.Box(DarkSteel, {2.1f, 0.4f, 5.6f}, {0, 1, 0});
    truck.Box(TeamShade, {2.7f, 0.4f, 3.5f}, {0, 1.35f, 1});
    AddCab(truck, TeamPaint, 2.5f, 1.05f, 1.35f, -1.85f);
    // What the launcher is fed with: current, and air for its engine.
    truck.Box(DarkArmor, {2.3f, 0.8f, 0.7f}, {0, 1.9f, -0.45f});
    AddGrille(truck, {1.9f, 0.4f}, 2, {0, 2.32f, -0.45f});
    for (const float side : Sides) {
        truck.Plate(Armor, {0.5f, 0.4f, 1.1f}, {side * 1.15f, 1.72f, 0.5f});
        truck.Plate(Armor, {0.5f, 0.4f, 1.1f}, {side * 1.15f, 1.72f, 1.9f});
        truck.Bar(Yellow, {0.08f, 0.14f, 3.3f}, {side * 1.36f, 1.36f, 1});
        // Legs against the recoil, drawn in.
        truck.Bar(Yellow, {0.3f, 0.6f, 0.3f}, {side * 1.3f, 1, -0.55f});
    }
    // Width is left out for these axles and takes the default of its struct. The fields that are
    // given must keep the order of their declaration, as the language asks of designated
    // initializers.
    AddAxle(truck, {.Name = "WheelFront", .Z = -1.8f, .Gauge = 2.5f, .Diameter = 1.25f});
    AddAxle(truck, {.Name = "WheelMiddle", .Z = 0.6f, .Gauge = 2.5f, .Diameter = 1.25f});
    AddAxle(truck, {.Name = "WheelBack", .Z = 2, .Gauge = 2.5f, .Diameter = 1.25f});

    truck.Begin("Turret", {}, {0, 1.6f, 1.1f});
    truck.Cylinder(DarkSteel, {1.8f, 0.3f, 1.8f}, {0, 0.1f, 0}, {}, 1, 12);
    truck.Wedge(Armor, {0.9f, 1.3f, 1.2f}, {0.7f, 0.7f}, {0, 0.85f, 0.1f});
    // It sees for itself.
    truck.Cylinder(DarkSteel, {0.2f, 0.5f, 0.2f}, {0, 1.8f, 0.4f}, {}, 1, 6);
    truck.Begin("Radar", "Turret", {0, 2.1f, 0.4f});
    truck.Wedge(White, {1.3f, 0.14f, 0.7f}, {0.9f, 0.08f}, {0, 0.2f, -0.1f}, 0, {64, 0, 0});
    // At rest the launcher already points up: 28 degrees about x lift the -z end.
    truck.Begin("Barrel", "Turret", {0, 1.25f, 0}, {28, 0, 0});
    for (const float side : Sides) {
        const float x = side * 0.98f;
        truck.Box(White, {1, 1.15f, 2.3f}, {x, 0, -0.1f});
        // The band is 0.04 wider and higher than the box it goes around. With equal sizes both
        // faces would lie in one plane and flicker.
        truck.Bar(TeamPaint, {1.04f, 1.19f, 0.34f}, {x, 0, 0.5f});
        truck.Bar(DarkSteel, {0.9f, 1.05f, 0.06f}, {x, 0, -1.26f});
        truck.Bar(DarkArmor, {1.04f, 1.19f, 0.12f}, {x, 0, -0.75f});
        // Here Sides serves for up and down. With the two offsets in x each box shows its rockets
        // in two rows of two, 0.54 apart in height and 0.48 across.
        for (const float up : Sides) {
            for (const float at : {-0.24f, 0.24f}) {
                // Turned by -90 degrees the narrow top, a fifth of the base, points forward as the
                // rocket's nose.
                truck.Cylinder(Red, {0.32f, 0.5f, 0.32f}, {x + at, up * 0.27f, -1.4f}, {-90, 0, 0}, 0.2f, 6);
            }
        }
    }
    truck.Mark("Muzzle", {0, 0, -1.7f});
    return truck.Take();
}

std::vector<ModelPart> TroopCarrier() {
    ModelBuilder carrier;
    carrier.Begin("Hull");
    // The lower half widens upward and the upper half narrows. They meet at height 1.4 with the
    // same outline of 3.1 by 6.3, so change both together. The roof comes to lie at 2.5.
    carrier.Wedge(DarkArmor, {2.6f, 0.7f, 5.9f}, {3.1f, 6.3f}, {0, 1.05f, 0}, 0);
    carrier.Wedge(Armor, {3.1f, 1.1f, 6.3f}, {2.3f, 4.4f}, {0, 1.95f, 0}, 0.6f);
    for (const float side : Sides) {
        for (int window = 0; window < 3; ++window) {
            // The wall draws in by 0.4 over a height of 1.1, which is 20 degrees; the windows and
            // the stripe below them take the same tilt to lie flat on it. The windows sit at z
            // -0.5, 0.6 and 1.7.
            carrier.Bar(Screen, {0.1f, 0.24f, 0.5f}, {side * 1.35f, 2.02f, -0.5f + 1.1f * static_cast<float>(window)},
                        {0, 0, side * 20});
        }
        // Guards over its wheels, and a door between them.
        for (int axle = 0; axle < 3; ++axle) {
            // The guards use the same formula in z as the axles below, -2, 0 and 2, and must stay
            // with them.
            carrier.Wedge(DarkArmor, {0.6f, 0.2f, 1.5f}, {0.5f, 1},
                          {side * 1.52f, 1.46f, -2 + 2 * static_cast<float>(axle)});
        }
        carrier.Bar(TeamPaint, {0.06f, 0.3f, 5.2f}, {side * 1.45f, 1.66f, 0.1f}, {0, 0, side * 20});
        // Lids through which the squad looks out, and its packs along the roof's edge.
        carrier.Plate(TeamPaint, {0.86f, 0.14f, 1.3f}, {side * 0.52f, 2.55f, 1.75f});
        carrier.Bar(DarkSteel, {0.5f, 0.06f, 0.1f}, {side * 0.52f, 2.64f, 1.4f});
        carrier.Bar(Steel, {0.06f, 0.2f, 2.6f}, {side * 1.08f, 2.6f, 1.5f});
        carrier.Cylinder(Canvas, {0.3f, 0.8f, 0.3f}, {side * 1.25f, 2.42f, 0.6f}, {90, 0, 0}, 1, 7);
        carrier.Plate(Olive, {0.3f, 0.36f, 0.7f}, {side * 1.25f, 2.4f, 2.1f});
    }
    // Along its back, and a mark on the bow.
    carrier.Plate(TeamShade, {0.34f, 0.08f, 4}, {0, 2.53f, 0.6f});
    // The bow rises 1.1 between z -3.15 and -1.6, about 35 degrees. Plate and marking share one
    // tilt so that the marking lies flat on the plate.
    carrier.Plate(TeamPaint, {2, 0.1f, 1.2f}, {0, 2.2f, -2.2f}, {-36, 0, 0});
    AddMarking(carrier, 0.6f, {0.05f, 2.28f, -2.2f}, {-36, 0, 0});
    AddHeadlights(carrier, 1.05f, {0, 1.4f, -3.15f});
    carrier.Wedge(Steel, {2.3f, 0.7f, 0.3f}, {2.5f, 0.2f}, {0, 1, -3.15f}, -0.3f);
    AddGrille(carrier, {0.8f, 0.6f}, 3, {-0.6f, 2.52f, -0.95f});
    carrier.Bar(DarkSteel, {1.7f, 1.2f, 0.12f}, {0, 1.5f, 3.16f});
    AddAntenna(carrier, 2, {0.95f, 2.5f, 2.6f});
    for (int axle = 0; axle < 3; ++axle) {
        // The table holds pointers to string literals, which outlive the loop, so a name may be
        // kept after the round is over.
        constexpr const char* Names[] = {"WheelFront", "WheelMiddle", "WheelBack"};
        AddAxle(carrier,
                {.Name = Names[axle], .Z = -2 + 2 * static_cast<float>(axle), .Gauge = 2.8f, .Diameter = 1.4f});
    }
    carrier.Begin("Turret", {}, {0, 2.5f, -0.2f});
    carrier.Wedge(TeamPaint, {1.5f, 0.6f, 1.5f}, {1, 0.9f}, {0, 0.34f, 0}, 0.1f);
    AddHatch(carrier, TeamDark, 0.55f, {0, 0.63f, 0.12f});
    carrier.Begin("Barrel", "Turret", {0, 0.36f, -0.6f});
    carrier.Box(DarkArmor, {0.5f, 0.36f, 0.4f}, {0, 0, 0});
    carrier.Cylinder(Steel, {0.18f, 1.6f, 0.18f}, {0, 0, -0.9f}, {-90, 0, 0}, 1, 7);
    carrier.Cylinder(DarkSteel, {0.28f, 0.3f, 0.28f}, {0, 0, -1.6f}, {-90, 0, 0}, 1, 7);
    carrier.Mark("Muzzle", {0, 0, -1.8f});
    return carrier.Take();
}

}  // namespace Ordovan::Content
