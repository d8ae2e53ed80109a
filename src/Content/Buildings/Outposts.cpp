#include "Content/Buildings/Buildings.h"
#include "Content/Buildings/Masonry.h"

namespace Ordovan::Content {

using namespace Engine;

std::vector<ModelPart> RadioTower() {
    constexpr Paint Beacon{Color::Hex(0xFF5A3C), ModelFinish::Glow};
    ModelBuilder tower = Foundation(2, 2);
    AddLattice(tower, Steel, 5, 1, 17, {0, Floor, 0});
    tower.Bar(Steel, {0.3f, 5, 0.3f}, {0, 19.5f, 0});
    tower.Ball(Beacon, Vector3(0.9f), {0, 22, 0}, 6);
    for (const float side : Sides) {
        tower.Cylinder(White, {3.4f, 0.5f, 3.4f}, {side * 1.4f, 13, -1}, {90, side * 40, 0}, 0.5f, 10);
        tower.Box(TeamPaint, {0.3f, 2.6f, 1.8f}, {side * 1.1f, 16, 0});
    }
    tower.Box(Plaster, {4, 2.6f, 3}, {-4.4f, 1.8f, 4.4f});
    tower.Box(TeamPaint, {4.5f, 0.5f, 3.5f}, {-4.4f, 3.3f, 4.4f});
    return tower.Take();
}

std::vector<ModelPart> FuelDepot() {
    ModelBuilder depot = Foundation(2, 2);
    for (const float side : Sides) {
        const float x = side * 3.1f - 0.6f;
        depot.Cylinder(White, {5.2f, 5, 5.2f}, {x, 3, 1.6f}, {}, 1, 12);
        depot.Cylinder(TeamPaint, {5.4f, 1, 5.4f}, {x, 4.6f, 1.6f}, {}, 1, 12);
        depot.Cylinder(Steel, {5.2f, 0.8f, 5.2f}, {x, 5.9f, 1.6f}, {}, 0.3f, 12);
    }
    depot.Bar(Yellow, {7, 0.4f, 0.4f}, {-0.6f, 1.6f, -1.8f});
    for (const float x : {-4.6f, -3.2f, -1.8f}) {
        depot.Cylinder(Red, {1.2f, 1.7f, 1.2f}, {x, 1.35f, -4.8f}, {}, 1, 8);
    }
    depot.Box(TeamShade, {1.4f, 2.4f, 1}, {3.6f, 1.7f, -4.6f});
    AddWarning(depot, 6, 0.6f, {1, Floor + 0.03f, -6.3f});
    return depot.Take();
}

std::vector<ModelPart> FieldHospital() {
    ModelBuilder hospital = Foundation(2, 2);
    hospital.Box(White, {9, 2.6f, 11}, {0, 1.7f, 0.6f});
    hospital.Wedge(White, {9.8f, 2.8f, 11.6f}, {0.6f, 11.6f}, {0, 4.3f, 0.6f});
    hospital.Bar(DarkSteel, {2.6f, 2.2f, 0.1f}, {0, 1.6f, -4.95f});
    for (const float side : Sides) {
        // A red cross on each slope of the roof.
        hospital.From({side * 2.6f, 4.45f, 0.6f}, {0, 0, side * -31});
        hospital.Bar(Red, {3.6f, 0.12f, 1.2f}, {0, 0.05f, 0});
        hospital.Bar(Red, {1.2f, 0.12f, 3.6f}, {0, 0.05f, 0});
    }
    hospital.From({0, 0, 0});
    hospital.Bar(Steel, {0.25f, 8, 0.25f}, {-6, 4.4f, -6});
    hospital.Bar(TeamPaint, {3, 1.8f, 0.12f}, {-4.4f, 7.4f, -6});
    return hospital.Take();
}

std::vector<ModelPart> BaseFlag() {
    ModelBuilder flag;
    flag.Begin("Pole");
    flag.Bar(Concrete, {1.1f, 0.3f, 1.1f}, {0, 0.15f, 0});
    flag.Bar(Steel, {0.24f, 9, 0.24f}, {0, 4.5f, 0});
    flag.Bar(Yellow, {0.45f, 0.45f, 0.45f}, {0, 9.1f, 0});
    flag.Begin("Banner", {}, {0, 7.6f, 0});
    for (int fold = 0; fold < 3; ++fold) {
        const float x = 0.7f + 1.2f * static_cast<float>(fold);
        flag.Bar(fold % 2 ? White : TeamPaint, {1.24f, 2.3f - 0.2f * static_cast<float>(fold), 0.1f}, {x, 0, 0},
                 {38, fold % 2 ? 12.0f : -12.0f, 0});
    }
    return flag.Take();
}

std::vector<ModelPart> Flag() {
    ModelBuilder flag;
    flag.Begin("Flag");
    flag.Bar(Steel, {0.25f, 4.2f, 0.25f}, {-1.5f, -0.6f, 0});
    flag.Bar(TeamPaint, {3, 1.8f, 0.12f}, {0, 0.6f, 0});
    return flag.Take();
}

namespace {

std::vector<ModelPart> Crate(const Paint& body, const Paint& sign, bool isCross) {
    ModelBuilder crate;
    crate.Begin("Crate");
    crate.Box(body, {2.8f, 2.2f, 2.8f}, {0, 1.2f, 0});
    for (const float side : Sides) {
        crate.Bar(DarkSteel, {0.3f, 2.4f, 3}, {side * 1.1f, 1.2f, 0});
    }
    crate.Bar(sign, {1.6f, 0.15f, 0.5f}, {0, 2.36f, 0});
    if (isCross) {
        crate.Bar(sign, {0.5f, 0.15f, 1.6f}, {0, 2.36f, 0});
    }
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

}  // namespace Ordovan::Content
