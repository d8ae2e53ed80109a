/*
 * Assembles the small models: tower, depot, hospital, flags, crates and a training marker.
 * Buildings start from a foundation, the rest from an empty builder that must begin a named part
 * itself before it gets any shape. Shapes then go in by centre, size and angles in degrees, and
 * Take hands the finished parts to the caller. Nothing is kept between calls, so numbers that
 * belong together, such as a roof and what lies on it, agree only because they are written to
 * match.
 */
#include "Content/Buildings/Buildings.h"
#include "Content/Buildings/Masonry.h"

namespace Ordovan::Content {

using namespace Engine;

std::vector<ModelPart> RadioTower() {
    constexpr Paint Beacon{Color::Hex(0xFF5A3C), ModelFinish::Glow};
    ModelBuilder tower = Foundation(2, 2);
    AddLattice(tower, Steel, 5, 1, 17, {0, Floor, 0});
    for (const float up : {6.5f, 12.0f}) {
        // Platforms with their rails, and a ladder between them.
        const float side = 5.4f - 0.22f * up;
        // The side shrinks with height as the lattice does, which goes from 5 to 1 over 17. At 6.5
        // it is 3.97 and at 12 it is 2.76, so each platform juts a little beyond the legs; a new
        // taper needs a new 0.22.
        tower.Bar(DarkSteel, {side, 0.2f, side}, {0, up, 0});
        for (const float way : Sides) {
            tower.Bar(Yellow, {side, 0.12f, 0.12f}, {0, up + 1, way * side / 2});
            tower.Bar(Yellow, {0.12f, 0.12f, side}, {way * side / 2, up + 1, 0});
        }
    }
    // Each rung is 1 higher and 0.115 further in, about half of what the lattice loses in width
    // per unit, since only one face is followed. The last one is at 12, level with the upper
    // platform.
    for (int rung = 0; rung < 12; ++rung) {
        tower.Bar(Steel, {0.8f, 0.1f, 0.1f},
                  {0, 1 + static_cast<float>(rung), -2.4f + 0.115f * static_cast<float>(rung)});
    }
    tower.Bar(Steel, {0.3f, 5, 0.3f}, {0, 19.5f, 0});
    for (const float up : {18.4f, 19.6f, 20.8f}) {
        // The angle comes from the height: steps of 1.2 turn each crossbar 36 degrees further than
        // the one below, so they fan out.
        tower.Bar(Steel, {2.2f, 0.14f, 0.14f}, {0, up, 0}, {0, 30 * up, 0});
    }
    // The mast is 5 long around 19.5, so it ends at 22, in the centre of the lamp.
    tower.Ball(Beacon, Vector3(0.9f), {0, 22, 0}, 6);
    for (const float side : Sides) {
        tower.Cylinder(White, {3.4f, 0.5f, 3.4f}, {side * 1.4f, 13.6f, -1}, {90, side * 40, 0}, 0.5f, 12);
        tower.Cylinder(Red, {0.4f, 0.9f, 0.4f}, {side * 1.9f, 13.6f, -1.6f}, {90, side * 40, 0}, 0.4f, 6);
        tower.Box(TeamPaint, {0.3f, 2.6f, 1.8f}, {side * 1.1f, 16, 0});
    }
    AddWalls(tower, Plaster, {4, 2.6f, 3}, {-4.4f, 1.8f, 4.4f});
    tower.Box(TeamPaint, {4.5f, 0.5f, 3.5f}, {-4.4f, 3.3f, 4.4f});
    // The wall's front is at 4.4 - 1.5 = 2.9; the window lies 0.04 before it so that the two faces
    // don't coincide.
    AddWindows(tower, 1, 1, {1.6f, 0.9f}, {-4.4f, 2.1f, 2.86f});
    tower.Box(Steel, {1.4f, 0.8f, 1.2f}, {-4.8f, 3.9f, 4.6f});
    tower.Box(Olive, {2.2f, 1.6f, 1.6f}, {4.6f, 1.3f, 4.8f});
    tower.Cylinder(DarkSteel, {0.4f, 1.2f, 0.4f}, {5.2f, 2.5f, 4.8f}, {}, 1, 6);
    return tower.Take();
}

std::vector<ModelPart> FuelDepot() {
    ModelBuilder depot = Foundation(2, 2);
    for (const float side : Sides) {
        // For sides of -1 and 1 the tanks stand at -3.7 and 2.5. Being 5.2 wide, they leave a gap
        // of 1, which is why the ladders go on the outer sides.
        const float x = side * 3.1f - 0.6f;
        depot.Cylinder(DarkConcrete, {5.8f, 0.4f, 5.8f}, {x, 0.7f, 1.6f}, {}, 1, 12);
        depot.Cylinder(White, {5.2f, 5, 5.2f}, {x, 3, 1.6f}, {}, 1, 14);
        depot.Cylinder(TeamPaint, {5.34f, 1, 5.34f}, {x, 4.6f, 1.6f}, {}, 1, 14);
        depot.Cylinder(Steel, {5.2f, 0.8f, 5.2f}, {x, 5.9f, 1.6f}, {}, 0.3f, 14);
        depot.Cylinder(DarkSteel, {0.9f, 0.5f, 0.9f}, {x, 6.4f, 1.6f}, {}, 1, 8);
        // What it holds, and how one gets up.
        depot.Wedge(Orange, {1.2f, 1.2f, 0.1f}, {0.06f, 0.1f}, {x, 2.6f, -1.05f});
        depot.Bar(DarkSteel, {0.6f, 5, 0.12f}, {x + side * 2.75f, 3, 1.6f}, {0, 90, 0});
        for (int rung = 0; rung < 6; ++rung) {
            depot.Bar(Yellow, {0.6f, 0.08f, 0.16f}, {x + side * 2.85f, 1 + 0.8f * static_cast<float>(rung), 1.6f},
                      {0, 90, 0});
        }
        depot.Cylinder(Yellow, {0.4f, 2.4f, 0.4f}, {x, 1.2f, -2}, {90, 0, 0}, 1, 7);
        depot.Cylinder(Red, {0.9f, 0.12f, 0.9f}, {x, 1.7f, -2.2f}, {}, 1, 8);
    }
    // Joins the outlets of both tanks: it shares their shift of -0.6 and reaches from -4.8 to 3.6,
    // past each outlet. Those run from -3.2 to -0.8 in z, through this pipe and just into the
    // tank.
    depot.Cylinder(Yellow, {0.5f, 8.4f, 0.5f}, {-0.6f, 1.2f, -3}, {0, 0, 90}, 1, 7);
    // Three drums to a row, by remainder and whole division: drum 4 is in column 1 of row 1, at x
    // -3.65 and z -3.9.
    for (int drum = 0; drum < 5; ++drum) {
        const Vector3 at(-5 + 1.35f * static_cast<float>(drum % 3), 1.35f, -5.2f + 1.3f * static_cast<float>(drum / 3));
        depot.Cylinder(drum == 3 ? TeamPaint : Red, {1.2f, 1.7f, 1.2f}, at, {}, 1, 9);
        depot.Cylinder(DarkSteel, {1.26f, 0.12f, 1.26f}, at + Vector3(0, 0.3f, 0), {}, 1, 9);
    }
    // Where vehicles fill up.
    depot.Box(TeamShade, {1.4f, 2.4f, 1}, {3.6f, 1.7f, -4.6f});
    depot.Bar(Lamp, {1, 0.5f, 0.06f}, {3.6f, 2.4f, -5.13f});
    depot.Bar(Rubber, {0.14f, 1.4f, 0.14f}, {4.4f, 1.5f, -4.8f}, {0, 0, 12});
    AddWarning(depot, 6, 0.6f, {1, Floor + 0.03f, -6.3f});
    return depot.Take();
}

std::vector<ModelPart> FieldHospital() {
    ModelBuilder hospital = Foundation(2, 2);
    constexpr Paint Cloth{Color::Hex(0xE4E0D4), ModelFinish::Solid, true};
    hospital.Box(Cloth, {9, 2.6f, 11}, {0, 1.7f, 0.6f});
    hospital.Wedge(Cloth, {9.8f, 2.8f, 11.6f}, {0.6f, 11.6f}, {0, 4.3f, 0.6f});
    hospital.Wedge(Rubber, {2.6f, 2.3f, 0.1f}, {1.6f, 0.1f}, {0, 1.6f, -4.95f});
    hospital.Bar(Lamp, {0.8f, 0.2f, 0.1f}, {0, 2.9f, -5});
    // The frame sits over the middle of a slope: the roof goes from 4.9 to 0.3 in x while it rises
    // 2.8, so its middle is at 2.6 and its pitch about 31 degrees. Change the roof and these must
    // follow.
    for (const float side : Sides) {
        // The sign of help on each slope of the roof, and the poles and ropes that hold it.
        hospital.From({side * 2.6f, 4.45f, 0.6f}, {0, 0, side * -31});
        hospital.Bar(Green, {3.6f, 0.12f, 1.2f}, {0, 0.05f, 0});
        hospital.Bar(Green, {1.2f, 0.12f, 3.6f}, {0, 0.05f, 0});
        for (const float z : {-5.2f, 5.2f}) {
            hospital.Bar(TeamPaint, {6, 0.1f, 0.9f}, {0, 0.05f, z});
        }
        // Back to the frame of the building, or the poles, windows and beds below would be tilted
        // with the roof.
        hospital.From({0, 0, 0});
        for (const float z : {-3.6f, 0.6f, 4.8f}) {
            hospital.Bar(Timber, {0.16f, 2.8f, 0.16f}, {side * 4.62f, 1.8f, z});
            hospital.Bar(Canvas, {0.07f, 3.2f, 0.07f}, {side * 5.6f, 1.8f, z}, {0, 0, side * 34});
        }
        hospital.Bar(Pane, {0.1f, 0.9f, 1.4f}, {side * 4.54f, 2, -1.5f});
        hospital.Bar(Pane, {0.1f, 0.9f, 1.4f}, {side * 4.54f, 2, 2.7f});
        // Beds in the open, and boxes.
        hospital.Bar(Steel, {1.2f, 0.5f, 2.4f}, {side * 3.6f, 0.8f, -6});
        hospital.Plate(White, {1.1f, 0.24f, 2.3f}, {side * 3.6f, 1.15f, -6});
        hospital.Bar(Green, {1.12f, 0.06f, 0.9f}, {side * 3.6f, 1.28f, -5.5f});
    }
    hospital.Cylinder(Steel, {0.5f, 1.6f, 0.5f}, {2.4f, 5.6f, 3.4f}, {}, 1, 7);
    hospital.Bar(Steel, {0.25f, 8, 0.25f}, {-6, 4.4f, -6});
    hospital.Bar(TeamPaint, {3, 1.8f, 0.12f}, {-4.4f, 7.4f, -6});
    return hospital.Take();
}

// The banner is a part of its own with its origin on the pole, so it can move while the pole
// stands still. Its folds start right beside that origin.
std::vector<ModelPart> BaseFlag() {
    ModelBuilder flag;
    flag.Begin("Pole");
    flag.Bar(Concrete, {1.1f, 0.3f, 1.1f}, {0, 0.15f, 0});
    flag.Bar(Steel, {0.24f, 9, 0.24f}, {0, 4.5f, 0});
    flag.Bar(Yellow, {0.45f, 0.45f, 0.45f}, {0, 9.1f, 0});
    flag.Begin("Banner", {}, {0, 7.6f, 0});
    // Folds turn 12 degrees to and fro and get shorter outward: 2.3, 2.1, 1.9. Each still covers
    // about 1.21 of x at a spacing of 1.2, so no gap opens.
    for (int fold = 0; fold < 3; ++fold) {
        const float x = 0.7f + 1.2f * static_cast<float>(fold);
        flag.Bar(fold % 2 ? White : TeamPaint, {1.24f, 2.3f - 0.2f * static_cast<float>(fold), 0.1f}, {x, 0, 0},
                 {38, fold % 2 ? 12.0f : -12.0f, 0});
    }
    return flag.Take();
}

// One rigid part, with its origin below the middle of the cloth and not at the foot: the pole
// reaches from -2.7 to 1.5.
std::vector<ModelPart> Flag() {
    ModelBuilder flag;
    flag.Begin("Flag");
    flag.Bar(Steel, {0.25f, 4.2f, 0.25f}, {-1.5f, -0.6f, 0});
    flag.Bar(TeamPaint, {3, 1.8f, 0.12f}, {0, 0.6f, 0});
    return flag.Take();
}

namespace {

// The body both crates share; paint and the sign on the lid tell them apart. A single stroke is
// laid first, and isCross adds a second one across it.
std::vector<ModelPart> Crate(const Paint& body, const Paint& sign, bool isCross) {
    ModelBuilder crate;
    crate.Begin("Crate");
    crate.Box(body, {2.7f, 2.1f, 2.7f}, {0, 1.2f, 0});
    for (const float x : Sides) {
        for (const float z : Sides) {
            crate.Box(DarkSteel, {0.5f, 2.4f, 0.5f}, {x * 1.2f, 1.2f, z * 1.2f});
        }
        // The outer loop serves both axes: x is an offset along z in every second bar, which gives
        // all four sides their edge and sign.
        crate.Bar(DarkSteel, {0.26f, 0.2f, 2.8f}, {x * 1.2f, 2.2f, 0});
        crate.Bar(DarkSteel, {2.8f, 0.2f, 0.26f}, {0, 2.2f, x * 1.2f});
        crate.Bar(sign, {0.08f, 0.3f, 1.2f}, {x * 1.38f, 1.2f, 0});
        crate.Bar(sign, {1.2f, 0.3f, 0.08f}, {0, 1.2f, x * 1.38f});
    }
    crate.Bar(sign, {1.5f, 0.15f, 0.46f}, {0, 2.27f, 0});
    if (isCross) {
        crate.Bar(sign, {0.46f, 0.15f, 1.5f}, {0, 2.27f, 0});
    }
    // The corner posts go from 0 to 2.4, so 1.2 is half the height of the crate.
    return crate.Take(1.2f);
}

}  // namespace

std::vector<ModelPart> CreditsCrate() {
    return Crate(Yellow, Lamp, false);
}

std::vector<ModelPart> RepairCrate() {
    constexpr Paint Blue{Color::Hex(0x4DC4F0)};
    return Crate(Blue, Lamp, true);
}

std::vector<ModelPart> TrainingBeacon() {
    constexpr Paint Light{Color::Hex(0xFFCC33), ModelFinish::Glow};
    ModelBuilder arrow;
    arrow.Begin("Arrow");
    // Seen above a soldier as well as above a power plant.
    arrow.Cylinder(Light, {3.6f, 4, 3.6f}, {0, 6, 0}, {180, 0, 0}, 0);
    arrow.Cylinder(Light, {1.2f, 14, 1.2f}, {0, 15, 0});
    return arrow.Take();
}

}  // namespace Ordovan::Content
