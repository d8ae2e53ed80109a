/*
 * Assembles the buildings that turn out or repair units: barracks, vehicle factory, airfield and
 * service depot. Each lays its foundation, adds everything that stands still, and only then what
 * moves, because a new part takes over the shapes that follow it. Huts and sandbags have helpers
 * here that place their shapes relative to a given point on the ground. Markings on the ground are
 * raised by small, differing amounts so that overlapping faces don't fight over the same plane.
 */
#include "Content/Buildings/Buildings.h"
#include "Content/Buildings/Masonry.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

/// A long hut across x, its door in front.
void AddHut(ModelBuilder& camp, const Vector3& at, float length) {
    // `at` is the middle of the hut at ground level, so each height here counts from the ground
    // up, and the front is toward -z.
    AddWalls(camp, Plaster, {length, 3.2f, 6}, at + Vector3(0, 1.6f, 0));
    camp.Wedge(Zinc, {length + 1, 2.6f, 7.4f}, {length + 0.6f, 0.4f}, at + Vector3(0, 4.4f, 0));
    // The same roof a trifle larger, over the middle 30 percent of the length: it shows as a
    // painted stripe without cutting the zinc below.
    camp.Wedge(TeamPaint, {0.3f * length, 2.66f, 7.5f}, {0.3f * length, 0.5f}, at + Vector3(0, 4.42f, 0));
    camp.Bar(DarkZinc, {length + 1, 0.3f, 0.7f}, at + Vector3(0, 5.75f, 0));
    // The seams of its roof, and a step before the door.
    const int seams = static_cast<int>(length / 2.4f);
    // Both ends get a seam, so there is one more than the count: a length of 19 gives 7 spaces and
    // 8 seams. The length must be at least 2.4, or the count is 0 and the division below has
    // nothing to divide by.
    for (int seam = 0; seam <= seams; ++seam) {
        const float x = length * (static_cast<float>(seam) / static_cast<float>(seams) - 0.5f);
        for (const float side : Sides) {
            // The roof falls from 0.2 to 3.7 in z over a height of 2.6: a pitch of 36.6 degrees
            // with its middle at 1.95. The seam lies 0.06 above that middle.
            camp.Bar(DarkZinc, {0.14f, 0.12f, 4.3f}, at + Vector3(x, 4.46f, side * 1.95f), {side * 36.6f, 0, 0});
        }
    }
    for (const float side : Sides) {
        AddSkylight(camp, {1.6f, 1.5f}, at + Vector3(side * 0.34f * length, 4.62f, -2), {-36.6f, 0, 0});
        camp.Cylinder(Steel, {0.5f, 1.2f, 0.5f}, at + Vector3(side * 0.42f * length, 5.8f, 1), {}, 1, 7);
    }
    camp.Box(DarkConcrete, {2.2f, 0.24f, 1}, at + Vector3(0, 0.12f, -3.6f));
    camp.Bar(Timber, {1.6f, 2.4f, 0.2f}, at + Vector3(0, 1.2f, -3.05f));
    for (const float side : Sides) {
        // Tied to the length, the pairs stay clear of the door: in the hut of 9.5 the inner window
        // begins at 1.15, while the door ends at 0.8.
        AddWindows(camp, 2, 2.2f, {1.2f, 1.2f}, at + Vector3(side * length * 0.3f, 1.9f, -3.02f));
    }
}

// Two rows of sacks centred on `at`, along x before the yaw turns them.
void AddSandbags(ModelBuilder& camp, const Vector3& at, int sacks, float yaw = 0) {
    const Quaternion turn = Rotation({0, yaw, 0});
    for (int row = 0; row < 2; ++row) {
        // Starting at the row's own number leaves one sack out of the upper row.
        for (int sack = row; sack < sacks; ++sack) {
            // Adding the row to the count shifts the centre by half a sack, so the upper ones
            // cover the joints. With 4 sacks the lower row runs from -1.875 to 1.875 and the upper
            // one from -1.25 to 1.25.
            const Vector3 place(1.25f * (static_cast<float>(sack) - static_cast<float>(sacks + row - 1) / 2),
                                0.3f + 0.5f * static_cast<float>(row), 0);
            // The yaw is needed twice: once to swing the place around `at`, once to turn the sack
            // itself.
            camp.Box(Sand, {1.3f, 0.55f, 0.9f}, at + turn * place, {0, yaw, 0});
        }
    }
}

}  // namespace

std::vector<ModelPart> Barracks() {
    ModelBuilder camp = Foundation(3, 3);
    AddHut(camp, {0, Floor, 7}, 19);
    AddHut(camp, {-5, Floor, -1.6f}, 9.5f);
    // The yard, where they drill.
    camp.Box(Sand, {9.6f, 0.16f, 11}, {5.6f, Floor, -4.4f});
    camp.Cylinder(Steel, {0.3f, 10, 0.3f}, {9.2f, 5.4f, 0.6f});
    for (int target = 0; target < 2; ++target) {
        const float x = 3.4f + 3.4f * static_cast<float>(target);
        camp.Bar(Timber, {0.24f, 2.2f, 0.24f}, {x, 1.5f, -1.6f});
        camp.Cylinder(White, {1.7f, 0.16f, 1.7f}, {x, 2.5f, -1.8f}, {90, 0, 0}, 1, 10);
        camp.Cylinder(Red, {0.8f, 0.2f, 0.8f}, {x, 2.5f, -1.84f}, {90, 0, 0});
    }
    AddSandbags(camp, {-6, Floor, -9.6f}, 6);
    AddSandbags(camp, {7.6f, Floor, -9.6f}, 4);
    camp.Box(Olive, {2.2f, 1.2f, 1.4f}, {-8, 1.1f, -7.4f});
    camp.Box(Olive, {1.6f, 1, 1.4f}, {-5.6f, 1, -7.4f}, {0, 14, 0});
    // Last, since shapes added later would join the banner. Its origin is at the flagpole, and the
    // folds run from there toward -x.
    camp.Begin("Banner", {}, {9.1f, 9, 0.6f});
    for (int fold = 0; fold < 3; ++fold) {
        camp.Bar(fold == 1 ? White : TeamPaint, {1.46f, 2.3f, 0.12f}, {-0.75f - 1.4f * static_cast<float>(fold), 0, 0},
                 {0, fold == 1 ? 12.0f : -12.0f, 0});
    }
    return camp.Take();
}

std::vector<ModelPart> VehicleFactory() {
    ModelBuilder factory = Foundation(5, 4);
    AddWalls(factory, Plaster, {30, 8, 18}, {-2.4f, 4.4f, 4.4f});
    // A roof of saw teeth: light falls in from the north.
    for (int tooth = 0; tooth < 4; ++tooth) {
        const float x = -13.4f + 7.4f * static_cast<float>(tooth);
        MeshData shape = MeshData::Cube();
        // Pushing the upper corners of the cube to one side makes a wedge: upright toward -x,
        // sloping down toward +x. The scale comes later with the pose, hence -0.5 and not a real
        // size.
        for (MeshVertex& vertex : shape.Vertices) {
            if (vertex.Position.y > 0) {
                vertex.Position.x = -0.5f;
            }
        }
        factory.Add(tooth == 1 ? TeamPaint : Zinc, shape, Pose({x, 10.36f, 4.4f}, Rotation({}), {7.4f, 3.8f, 18.4f}));
        // Covers the upright face, which is at x - 3.7, and juts out by 0.02.
        factory.Bar(Pane, {0.2f, 2.6f, 16}, {x - 3.62f, 10.36f, 4.4f});
        for (int seam = 0; seam < 4; ++seam) {
            factory.Bar(tooth == 1 ? TeamShade : DarkZinc, {8.2f, 0.12f, 0.2f},
                        {x, 10.4f, -1.6f + 4 * static_cast<float>(seam)}, {0, 0, -27.2f});
        }
        const Vector3 slope(0, 0, -27.2f);
        // A point just above the slope, `along` being the distance in x from its middle. The tooth
        // falls 3.8 over 7.4, which is 0.514 per unit or 27.2 degrees: at 0.4 the height is about
        // 10.21. Both numbers depend on the size of the tooth.
        const auto onSlope = [&](float along, float z) { return Vector3(x + along, 10.42f - 0.514f * along, z); };
        if (tooth == 1) {
            // The number of the works, for those who fly.
            for (const float z : {1.4f, 3.4f}) {
                factory.Bar(White, {4.6f, 0.2f, 0.9f}, onSlope(0, z), slope);
            }
        } else {
            AddSkylight(factory, {2.6f, 3}, onSlope(0.4f, 0.4f), slope);
            AddSkylight(factory, {2.6f, 3}, onSlope(0.4f, 8.4f), slope);
            factory.Cylinder(Steel, {0.9f, 1.4f, 0.9f}, onSlope(-0.8f, 4.4f) + Vector3(0, 0.6f, 0), {}, 1, 8);
            factory.Cylinder(DarkSteel, {1.3f, 0.3f, 1.3f}, onSlope(-0.8f, 4.4f) + Vector3(0, 1.4f, 0), {}, 0.4f, 8);
        }
    }
    // The same x as the gates at the end of this function: lintel, apron and markings must move
    // with them.
    for (const float x : {-10.0f, 2.0f}) {
        factory.Box(TeamShade, {10.4f, 1, 1}, {x, 7.5f, -4.9f});
        factory.Bar(Asphalt, {9, 0.2f, 9}, {x, Floor, -9.4f});
        AddWarning(factory, 9, 0.8f, {x, Floor + 0.12f, -5.6f});
        // Lines that lead out, and an arrow.
        for (const float side : Sides) {
            factory.Bar(Yellow, {0.24f, 0.06f, 7.4f}, {x + side * 3.6f, Floor + 0.12f, -9.8f});
            // The two strokes meet at the -z end of the shaft, so the arrow points away from the
            // gate.
            factory.Bar(White, {0.4f, 0.06f, 1.8f}, {x + side * 0.55f, Floor + 0.12f, -11.5f}, {0, side * 45, 0});
        }
        factory.Bar(White, {0.4f, 0.06f, 3}, {x, Floor + 0.12f, -10.6f});
    }
    AddWalls(factory, DarkPlaster, {5, 11, 9}, {15, 6, 8});
    AddWindows(factory, 1, 1, {2, 1.4f}, {15, 8, 3.46f});
    AddFlatRoof(factory, {5.5f, 0.8f, 9.5f}, {15, 11.8f, 8});
    AddWindows(factory, 2, 2, {1.2f, 1.2f}, {15, 4.4f, 3.46f});
    factory.Cylinder(Steel, {1, 12, 1}, {11.9f, 6.5f, 11.6f}, {}, 1, 8);
    for (const float z : {6.0f, 10.0f}) {
        factory.Cylinder(DarkPlaster, {2, 7, 2}, {15, 15, z}, {}, 0.8f);
        factory.Cylinder(Red, {1.8f, 0.9f, 1.8f}, {15, 17.6f, z});
    }
    for (int crate = 0; crate < 4; ++crate) {
        // Three crates in a row and the fourth on top of the first: whole division puts number 3
        // at a height of 3.5, exactly 2 above number 0.
        factory.Box(crate % 2 ? Olive : Orange, {2.6f, 2, 2.2f},
                    {14.6f + 0.3f * static_cast<float>(crate % 3), 1.5f + 2 * static_cast<float>(crate / 3),
                     -2 - 2.8f * static_cast<float>(crate % 3)},
                    {0, 6 * static_cast<float>(crate), 0});
    }
    // The chimneys end at 15 + 3.5 = 18.5, and the marks are 0.2 above them. The z values repeat
    // those of the cylinders.
    for (const float z : {6.0f, 10.0f}) {
        factory.Mark("Chimney", {15, 18.7f, z});
    }
    // Two gates, for what is built behind them.
    AddGates(factory, {9, 6.4f}, {{-10, 6.9f, -4.65f}, {2, 6.9f, -4.65f}});
    return factory.Take();
}

std::vector<ModelPart> Airfield() {
    ModelBuilder field = Foundation(5, 4);
    field.Box(Asphalt, {37, 0.2f, 13}, {0, Floor, -7});
    for (int dash = 0; dash < 7; ++dash) {
        field.Bar(White, {2.8f, 0.1f, 0.5f}, {-15 + 5 * static_cast<float>(dash), Floor + 0.12f, -7});
    }
    for (const float side : Sides) {
        for (int key = 0; key < 5; ++key) {
            // The middle key, at z -7, overlaps the outermost dash of the centre line; 0.01 more
            // height keeps it on top.
            field.Bar(White, {2.6f, 0.1f, 0.9f},
                      {side * 16.6f, Floor + 0.13f, -11.4f + 2.2f * static_cast<float>(key)});
        }
        for (int lamp = 0; lamp < 8; ++lamp) {
            field.Bar(Lamp, Vector3(0.4f), {-16 + 4.6f * static_cast<float>(lamp), Floor + 0.3f, -7 + side * 6.3f});
        }
    }
    // A hangar under a vault, open in front.
    field.Cylinder(Zinc, {13, 12, 13}, {-10.5f, Floor, 7.6f}, {90, 0, 0}, 1, 16);
    // The opening is a dark disc, not a hollow: it reaches to 1.45 and so covers the front of the
    // vault at 1.6.
    field.Cylinder(Rubber, {11, 0.2f, 11}, {-10.5f, Floor, 1.55f}, {90, 0, 0}, 1, 16);
    for (const float x : {-2.6f, 0.0f, 2.6f}) {
        field.Bar(Lamp, {1.2f, 0.2f, 0.1f}, {-10.5f + x, 4.6f - 0.2f * std::abs(x), 1.4f});
    }
    for (const float side : Sides) {
        // Its doors stand open to both sides.
        field.Bar(DarkZinc, {0.4f, 4, 3}, {-10.5f + side * 5.9f, 2.5f, 0.4f}, {0, side * 14, 0});
        field.Bar(Yellow, {0.24f, 0.06f, 6}, {-10.5f + side * 2.6f, Floor + 0.12f, -1.6f});
    }
    for (const float z : {2.9f, 7.6f, 12.3f}) {
        AddHoop(field, TeamPaint, {13.5f, 1.5f, 13.5f}, {-10.5f, Floor, z}, {90, 0, 0}, 16);
    }
    // The tower sees over it.
    AddWalls(field, Plaster, {7, 4, 7}, {15, 2.4f, 8.5f});
    AddWindows(field, 2, 2.6f, {1.5f, 1.2f}, {15, 2.8f, 4.96f});
    field.Wedge(Plaster, {4, 9, 4}, {3, 3}, {15, 8, 8.5f});
    // Wider above than below, so the glass leans outward. It begins at 12.4, slightly within the
    // shaft that ends at 12.5, and stops at 14.8, where the roof begins.
    field.Wedge(Pane, {4.2f, 2.4f, 4.2f}, {5.4f, 5.4f}, {15, 13.6f, 8.5f});
    field.Box(TeamPaint, {6, 0.8f, 6}, {15, 15.2f, 8.5f});
    field.Bar(Steel, {0.2f, 3, 0.2f}, {16.8f, 16.8f, 10.3f});
    field.Cylinder(Steel, {0.5f, 1.2f, 0.5f}, {15, 16, 8.5f});
    // Two landing pads, each with three bars that form an H.
    for (const float x : {0.6f, 7.6f}) {
        field.Cylinder(Asphalt, {6.4f, 0.24f, 6.4f}, {x, Floor, 7.6f}, {}, 1, 16);
        field.Bar(Yellow, {0.6f, 0.1f, 3}, {x - 1, Floor + 0.16f, 7.6f});
        field.Bar(Yellow, {0.6f, 0.1f, 3}, {x + 1, Floor + 0.16f, 7.6f});
        field.Bar(Yellow, {2, 0.1f, 0.6f}, {x, Floor + 0.16f, 7.6f});
    }
    // A sleeve that shows the wind, and what fuels the machines.
    field.Bar(Steel, {0.2f, 4.6f, 0.2f}, {17.4f, 2.7f, 1});
    field.Cylinder(Orange, {0.9f, 2.4f, 0.9f}, {16.2f, 4.7f, 1}, {0, 0, 84}, 0.5f, 7);
    field.Cylinder(White, {2, 4.2f, 2}, {4, 1.7f, 13.4f}, {0, 0, 90}, 1, 10);
    field.Cylinder(TeamPaint, {2.1f, 0.6f, 2.1f}, {4, 1.7f, 13.4f}, {0, 0, 90}, 1, 10);
    AddBeacon(field, {16.8f, 18.4f, 10.3f});
    // A part of its own after the beacon. The origin is on the axis of the short mast, which ends
    // 0.1 below it, so the dish can turn in place.
    field.Begin("Radar", {}, {15, 16.7f, 8.5f});
    field.Wedge(White, {4, 1.2f, 0.5f}, {3.4f, 0.2f}, {0, 0.5f, 0}, 0, {12, 0, 0});
    field.Bar(DarkSteel, {0.2f, 0.2f, 1.4f}, {0, 0.3f, -0.6f});
    return field.Take();
}

std::vector<ModelPart> ServiceDepot() {
    ModelBuilder depot = Foundation(3, 3);
    // Three plates, each topping the one before: 0.55, 0.63 and 0.66 above the floor. Of the
    // yellow one only a rim 0.6 wide remains visible.
    depot.Cylinder(DarkSteel, {17, 0.7f, 17}, {0, Floor + 0.2f, -1}, {0, 22.5f, 0}, 0.94f, 8);
    depot.Cylinder(Yellow, {11, 0.1f, 11}, {0, Floor + 0.58f, -1}, {0, 22.5f, 0}, 1, 8);
    depot.Cylinder(Asphalt, {9.8f, 0.12f, 9.8f}, {0, Floor + 0.6f, -1}, {0, 22.5f, 0}, 1, 8);
    // A cross of service: seen from far above.
    depot.Bar(White, {5.4f, 0.1f, 1.5f}, {0, Floor + 0.72f, -1}, {0, 45, 0});
    // Thicker by 0.01 than the other bar, so that their upper faces differ where they cross.
    depot.Bar(White, {1.5f, 0.11f, 5.4f}, {0, Floor + 0.72f, -1}, {0, 45, 0});
    for (const float x : Sides) {
        depot.Box(TeamPaint, {2, 5, 2}, {x * 8.8f, 2.9f, 4.6f});
        // Turned inward, the arm leads from its post at z 4.6 to about x 6.7 and z -1.5, where the
        // lamp hangs over the platform.
        depot.Bar(Yellow, {0.7f, 0.7f, 7}, {x * 7.8f, 5.8f, 1.8f}, {6, x * 18, 0});
        depot.Bar(DarkSteel, {0.3f, 2, 0.3f}, {x * 6.9f, 4.9f, -1.2f});
        depot.Ball(Lamp, Vector3(0.6f), {x * 6.9f, 3.8f, -1.2f}, 6);
        depot.Box(TeamPaint, {1.6f, 1.8f, 1.6f}, {x * 8.8f, 1.4f, -8.6f});
    }
    AddWalls(depot, Plaster, {14, 4, 4}, {0, 2.4f, 9});
    depot.Wedge(Zinc, {14.8f, 1.2f, 4.8f}, {14, 2}, {0, 5, 9});
    depot.Wedge(TeamPaint, {4.6f, 1.26f, 4.9f}, {4.6f, 2.1f}, {0, 5.02f, 9});
    AddWindows(depot, 4, 3, {1.9f, 1.6f}, {0, 2.6f, 6.95f});
    for (const float side : Sides) {
        AddSkylight(depot, {2.6f, 1}, {side * 4.6f, 5.2f, 7.6f}, {-40, 0, 0});
        // Parts in racks, and barrels of oil.
        depot.Box(Timber, {3, 1.4f, 1.6f}, {side * 4.6f, 1.2f, -10});
        depot.Bar(side < 0 ? Steel : Orange, {2.6f, 0.5f, 1.2f}, {side * 4.6f, 2.1f, -10});
        for (int barrel = 0; barrel < 3; ++barrel) {
            depot.Cylinder(
                barrel == 1 ? Red : TeamShade, {0.9f, 1.3f, 0.9f},
                {side * (9.6f - 1 * static_cast<float>(barrel % 2)), 1.1f, -5.4f + 1 * static_cast<float>(barrel)}, {},
                1, 8);
        }
    }
    // Above the two tall posts, which end at 5.4. Each call begins a part, so nothing that stands
    // still may follow.
    AddBeacon(depot, {-8.8f, 5.8f, 4.6f});
    AddBeacon(depot, {8.8f, 5.8f, 4.6f});
    return depot.Take();
}

}  // namespace Ordovan::Content
