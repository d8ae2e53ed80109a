#include "Content/Buildings/Masonry.h"
#include "Content/Syndicate/Salvage.h"
#include "Content/Syndicate/Syndicate.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

/// A tent with a pole through its top and its door toward -z.
void AddTent(ModelBuilder& camp, const Paint& cloth, const Vector3& size, const Vector3& foot, float yaw) {
    camp.From(foot, {0, yaw, 0});
    camp.Wedge(Hide, {size.x, 0.35f * size.y, size.z}, {0.94f * size.x, 0.94f * size.z}, {0, 0.17f * size.y, 0});
    // Old cloth below, new cloth on top.
    camp.Wedge(Canvas, {1.12f * size.x, 0.32f * size.y, 1.12f * size.z}, {0.6f * size.x, 0.6f * size.z},
               {0, 0.5f * size.y, 0});
    camp.Wedge(cloth, {0.66f * size.x, 0.34f * size.y, 0.66f * size.z}, {0.24f, 0.24f}, {0, 0.81f * size.y, 0});
    camp.Bar(Timber, {0.2f, 1.6f, 0.2f}, {0, size.y + 0.5f, 0}, {0, 0, 5});
    camp.Wedge(Iron, {0.3f * size.x, 0.42f * size.y, 0.3f}, {0.1f, 0.2f}, {0, 0.21f * size.y, -0.5f * size.z});
    camp.From(Vector3(0));
}

void AddTyres(ModelBuilder& camp, int count, const Vector3& foot) {
    for (int tyre = 0; tyre < count; ++tyre) {
        const Vector3 at =
            foot + Vector3(0.14f * static_cast<float>(tyre % 2), 0.3f + 0.56f * static_cast<float>(tyre), 0);
        camp.Cylinder(Rubber, {1.9f, 0.54f, 1.9f}, at, {}, 1, 8);
    }
    camp.Cylinder(Iron, {1, 0.04f, 1}, foot + Vector3(0, 0.6f * static_cast<float>(count), 0), {}, 1, 8);
}

/// A vault of sheet iron over a row of hoops, open in front.
void AddVault(ModelBuilder& works, const Paint& paint, float width, float length, const Vector3& foot) {
    constexpr int Sides = 10;
    works.Cylinder(paint, {width, length, 1.1f * width}, foot, {90, 0, 0}, 1, Sides);
    works.Cylinder(DarkSteel, {0.88f * width, 0.1f, 0.96f * width}, foot - Vector3(0, 0, 0.5f * length), {90, 0, 0}, 1,
                   Sides);
    for (const float end : {-0.42f, 0.0f, 0.42f}) {
        AddHoop(works, TeamPaint, {1.05f * width, 1.7f, 1.15f * width}, foot + Vector3(0, 0, end * length), {90, 0, 0},
                Sides);
    }
    works.Cylinder(DarkSteel, {0.88f * width, 0.1f, 0.96f * width}, foot - Vector3(0, 0, 0.51f * length), {90, 0, 0}, 1,
                   Sides);
}

}  // namespace

std::vector<ModelPart> RecruitCamp() {
    ModelBuilder camp = Yard(3, 3);
    AddTent(camp, TeamPaint, {9, 6.4f, 7.6f}, {-4.6f, Floor, 5.8f}, 8);
    AddTent(camp, TeamPaint, {6.6f, 4.8f, 6}, {5.4f, Floor, 6.4f}, -14);
    AddTent(camp, TeamShade, {5.6f, 4.2f, 5}, {-7, Floor, -3.6f}, 68);
    // A fire in the middle, and logs to sit on.
    AddMound(camp, DarkEarth, {4.4f, 0.3f, 4.4f}, {0.4f, Floor + 0.05f, -3.4f}, 0.8f, 8);
    camp.Cylinder(Ember, {1.3f, 1.5f, 1.3f}, {0.4f, Floor + 0.8f, -3.4f}, {}, 0.1f, 5);
    for (int log = 0; log < 3; ++log) {
        const float angle = 120 * static_cast<float>(log) + 20;
        const Vector3 out = Rotation({0, angle, 0}) * Vector3(0, 0, 3);
        camp.Cylinder(Timber, {0.7f, 2.8f, 0.7f}, Vector3(0.4f, Floor + 0.35f, -3.4f) + out, {0, angle, 90}, 1, 6);
        camp.Bar(Timber, {0.26f, 1.9f, 0.26f}, {0.4f, Floor + 0.5f, -3.4f}, {50, angle, 0});
    }
    // Where they practise: dolls on posts.
    for (int doll = 0; doll < 3; ++doll) {
        const Vector3 at(8.6f, Floor, -6.8f + 2.8f * static_cast<float>(doll));
        camp.Bar(Timber, {0.22f, 2.8f, 0.22f}, at + Vector3(0, 1.4f, 0), {0, 0, 4.0f * static_cast<float>(doll - 1)});
        camp.Bar(Canvas, {0.7f, 1.1f, 1.1f}, at + Vector3(0, 1.9f, 0));
        camp.Cylinder(Red, {0.5f, 0.8f, 0.5f}, at + Vector3(0, 1.9f, 0), {0, 0, 90}, 1, 6);
        camp.Ball(Canvas, Vector3(0.7f), at + Vector3(0, 2.9f, 0), 6);
    }
    camp.Bar(Timber, {0.3f, 11, 0.3f}, {-1, 5.8f, 9.6f}, {0, 0, 3});
    camp.Box(Olive, {2, 1.1f, 1.3f}, {-4.4f, Floor + 0.55f, -9}, {0, 20, 0});
    camp.Box(Rust, {1.5f, 0.9f, 1.2f}, {-6.4f, Floor + 0.45f, -8.6f}, {0, -16, 0});
    camp.Begin("Banner", {}, {-1.2f, 9.8f, 9.6f});
    camp.Wedge(TeamPaint, {0.12f, 4.2f, 2.8f}, {0.12f, 0.2f}, {2.1f, 0, 0}, 0, {0, 0, -90});
    AddClawMark(camp, 1.5f, {1.2f, 0, -0.08f}, {-90, 0, 0});
    return camp.Take();
}

std::vector<ModelPart> ModWorkshop() {
    ModelBuilder works = Yard(5, 4);
    AddVault(works, Tin, 11.4f, 16, {-10.4f, Floor, 4.6f});
    AddVault(works, Ochre, 11.4f, 13.6f, {1.8f, Floor, 5.6f});
    AddPatches(works, 4, {12, 3.4f}, {-10.4f, 6.9f, 5}, {0, 90, 0}, 5);
    AddPatches(works, 3, {9, 3}, {1.8f, 6.9f, 6}, {0, 90, 0}, 8);
    // Work goes on within.
    for (const float x : {-10.4f, 1.8f}) {
        works.Bar(Ember, {3.4f, 0.5f, 0.1f}, {x, 3.9f, x < 0 ? -3.6f : -1.4f});
        works.Box(DarkEarth, {9, 0.2f, 9}, {x, Floor + 0.02f, -8.8f});
        AddWarning(works, 8, 0.8f, {x, Floor + 0.16f, -5});
        for (const float side : Sides) {
            AddTusk(works, {.Foot = {x + side * 5.4f, Floor - 0.2f, x < 0 ? -4.4f : -2.4f},
                            .Yaw = side * -90,
                            .Length = 5,
                            .Lean = -14,
                            .Curl = 26,
                            .Root = TeamShade});
        }
    }
    // A gantry over wrecks that wait to be used again.
    works.Box(Rust, {6.4f, 4.4f, 5}, {13.4f, Floor + 2.2f, 10}, {0, 5, 0});
    works.Cylinder(Iron, {1.6f, 8, 1.6f}, {15, 7, 11}, {}, 0.9f, 8);
    works.Cylinder(TeamPaint, {1.9f, 0.8f, 1.9f}, {15, 10, 11}, {}, 1, 8);
    works.Mark("Chimney", {15, 11.2f, 11});
    AddClawMark(works, 3, {-10.4f, 7.42f, -2});
    for (const float z : {-6.4f, 4.6f}) {
        for (const float side : Sides) {
            works.Bar(Yellow, {0.5f, 8.4f, 0.5f}, {13.4f + side * 3.4f, 4.4f, z}, {0, 0, side * 9});
        }
        works.Bar(Yellow, {6, 0.6f, 0.6f}, {13.4f, 8.5f, z});
    }
    works.Bar(Yellow, {0.8f, 0.7f, 12.4f}, {13.4f, 9, -0.9f});
    works.Bar(Iron, {0.14f, 3.6f, 0.14f}, {13.4f, 7, -2});
    for (const float side : Sides) {
        AddTusk(works, {.Foot = {13.4f + side * 0.3f, 5.4f, -2},
                        .Yaw = side * 90,
                        .Length = 2.6f,
                        .Lean = 130,
                        .Curl = 36,
                        .Root = Iron});
    }
    AddMound(works, Iron, {6, 1.6f, 9}, {13.4f, Floor - 0.05f, -1}, 0.5f, 8);
    for (int piece = 0; piece < 7; ++piece) {
        constexpr Paint Scrap[] = {Rust, Tin, TeamDark, Orange};
        const float turn = 51 * static_cast<float>(piece);
        works.Box(Scrap[piece % 4], {2.2f, 0.4f, 1.5f},
                  Vector3(13.4f, 1.7f, -1) + Rotation({0, turn, 0}) * Vector3(0, 0, 1.9f), {24, turn, 14});
    }
    AddTyres(works, 4, {16.8f, Floor, -9.6f});
    AddTyres(works, 2, {14.6f, Floor, -10.4f});
    AddDrum(works, Red, {-17.4f, Floor, -7}, 1.2f);
    return works.Take();
}

std::vector<ModelPart> Airstrip() {
    ModelBuilder field = Yard(5, 4);
    // A street that ends here: its slabs were laid by hand.
    for (int slab = 0; slab < 9; ++slab) {
        const float x = -16 + 4 * static_cast<float>(slab);
        field.Box(slab % 3 == 1 ? DarkConcrete : Asphalt, {3.9f, 0.24f, 11.4f + 0.5f * static_cast<float>(slab % 2)},
                  {x, Floor + 0.06f, -7 + 0.2f * static_cast<float>(slab % 3)}, {0, slab % 2 ? 1.4f : -1, 0});
        field.Bar(White, {2.2f, 0.1f, 0.4f}, {x, Floor + 0.2f, -7}, {0, slab % 2 ? 2.0f : -3, 0});
    }
    for (const float side : Sides) {
        for (int fire = 0; fire < 5; ++fire) {
            const Vector3 at(-15 + 7.4f * static_cast<float>(fire), Floor, -7 + side * 6.4f);
            field.Cylinder(Rust, {0.9f, 0.9f, 0.9f}, at + Vector3(0, 0.45f, 0), {}, 1, 6);
            field.Cylinder(Ember, {0.7f, 0.7f, 0.7f}, at + Vector3(0, 1.1f, 0), {}, 0.1f, 5);
        }
    }
    // Hangars of cloth, one over the other.
    AddSail(field, TeamPaint, {13, 2.6f, 12}, {-11, 6.6f, 7}, 0);
    AddSail(field, TeamShade, {9, 2, 9}, {-3.4f, 5, 8}, 24);
    field.Box(Tin, {5, 2.6f, 3}, {-13.6f, Floor + 1.3f, 10.6f}, {0, 5, 0});
    AddDrum(field, Red, {-8.6f, Floor, 10.6f}, 1.2f);
    AddDrum(field, Rust, {-7, Floor, 11}, 1.2f);
    // Where helicopters land: a ring of tyres.
    field.Cylinder(DarkEarth, {8.6f, 0.16f, 8.6f}, {5.8f, Floor + 0.06f, 6.6f}, {}, 1, 12);
    for (int tyre = 0; tyre < 10; ++tyre) {
        field.Cylinder(
            tyre % 2 ? White : Red, {1.2f, 0.4f, 1.2f},
            Vector3(5.8f, Floor + 0.2f, 6.6f) + Rotation({0, 36 * static_cast<float>(tyre), 0}) * Vector3(0, 0, 4.2f),
            {}, 1, 6);
    }
    for (const float x : Sides) {
        field.Bar(Yellow, {0.6f, 0.1f, 3.4f}, {5.8f + 1.1f * x, Floor + 0.18f, 6.6f});
    }
    field.Bar(Yellow, {2, 0.1f, 0.6f}, {5.8f, Floor + 0.18f, 6.6f});
    // The tower: a cockpit on stilts.
    AddLattice(field, Timber, 4.6f, 2.8f, 9.6f, {14.4f, Floor, 8});
    field.Box(Rust, {4.6f, 0.4f, 4.6f}, {14.4f, 10.2f, 8}, {0, 5, 0});
    field.Wedge(TeamPaint, {3.6f, 1.4f, 3.8f}, {3.9f, 4.2f}, {14.4f, 11, 8});
    field.Wedge(Pane, {3.9f, 1.3f, 4.2f}, {2.6f, 2.6f}, {14.4f, 12.3f, 8});
    field.Wedge(TeamPaint, {3.6f, 0.7f, 3.6f}, {0.6f, 0.6f}, {14.4f, 13.2f, 8});
    AddSpikes(field, 3, {12.4f, 10.2f, 5.6f}, {16.4f, 10.2f, 5.6f}, 1.7f, {-110, 0, 0});
    field.Bar(Iron, {0.14f, 3, 0.14f}, {15, 14.8f, 8.4f});
    field.Cylinder(Orange, {0.5f, 2.2f, 0.5f}, {16, 15.6f, 8.4f}, {0, 0, -80}, 1.7f, 6);
    return field.Take();
}

std::vector<ModelPart> ChopShop() {
    ModelBuilder shop = Yard(3, 3);
    // Planks over a pit, with a cross of service on them: seen from far above.
    shop.Cylinder(DarkEarth, {17, 0.5f, 17}, {0, Floor + 0.1f, -1}, {0, 15, 0}, 0.95f, 7);
    shop.Cylinder(Yellow, {11.4f, 0.1f, 11.4f}, {0, Floor + 0.4f, -1}, {0, 15, 0}, 1, 7);
    shop.Cylinder(Iron, {10.2f, 0.12f, 10.2f}, {0, Floor + 0.42f, -1}, {0, 15, 0}, 1, 7);
    for (const float turn : {45.0f, -45.0f}) {
        shop.Bar(White, {5.6f, 0.1f, 1.4f}, {0, Floor + (turn > 0 ? 0.53f : 0.54f), -1}, {0, turn, 0});
    }
    // Two claws reach over it.
    for (const float side : Sides) {
        AddTyres(shop, 3, {side * 8.6f, Floor, 4});
        shop.Cylinder(TeamPaint, {1.7f, 3.4f, 1.7f}, {side * 8.6f, 3.6f, 4}, {}, 0.8f, 7);
        shop.Bar(Yellow, {0.7f, 4, 0.7f}, {side * 7.8f, 6.6f, 3.2f}, {-24, 0, side * 22});
        shop.Bar(Yellow, {0.6f, 0.6f, 4.6f}, {side * 6.4f, 7.4f, 0.6f}, {-14, side * 20, 0});
        for (const float way : Sides) {
            AddTusk(shop, {.Foot = {side * 5.6f + 0.25f * way, 6.8f, -1.4f},
                           .Yaw = way * 90,
                           .Length = 2.6f,
                           .Lean = 130,
                           .Curl = 36,
                           .Root = Iron});
        }
    }
    shop.Box(Tin, {7, 3.2f, 3.6f}, {-3.6f, Floor + 1.6f, 9}, {0, 3, 0});
    shop.Box(Rust, {5, 2.6f, 3.4f}, {3.6f, Floor + 1.3f, 9.2f}, {0, -5, 0});
    AddWindows(shop, 2, 2.6f, {1.7f, 1.1f}, {-3.6f, Floor + 1.8f, 7.1f});
    AddSail(shop, TeamPaint, {15, 1.6f, 6.4f}, {0, 5.4f, 8}, -2);
    AddTyres(shop, 3, {8.4f, Floor, -8});
    AddTyres(shop, 1, {6.4f, Floor, -9});
    shop.Box(Red, {1.7f, 1.5f, 1.2f}, {-8.4f, Floor + 0.75f, -7.6f}, {0, 20, 0});
    AddDrum(shop, Orange, {-8.8f, Floor, -5.4f}, 1.1f);
    return shop.Take();
}

}  // namespace Ordovan::Content
