/*
 * Assembles the communications center and the missile silo. Both stack eight-sided drums around
 * one axis, add side buildings and a lattice mast, and finish with a beacon and then a part of
 * their own: the dish or the missile. That order matters, because shapes go into the part begun
 * last. The moving part has its origin on the axis of the drums, so a change of their centre has
 * to be repeated there.
 */
#include "Content/Buildings/Buildings.h"
#include "Content/Buildings/Masonry.h"

namespace Ordovan::Content {

using namespace Engine;

std::vector<ModelPart> CommunicationsCenter() {
    ModelBuilder center = Foundation(3, 3);
    center.Cylinder(Plaster, {15, 5, 15}, {1.5f, 3, 2}, {0, 22.5f, 0}, 0.94f, 8);
    // The band of glass narrows nearly as the wall behind it does, about 0.2 over its height, so
    // it stands out evenly all round.
    center.Cylinder(Pane, {14.7f, 1.3f, 14.7f}, {1.5f, 3.6f, 2}, {0, 22.5f, 0}, 0.985f, 8);
    center.Cylinder(TeamPaint, {15.4f, 0.9f, 15.4f}, {1.5f, 5.9f, 2}, {0, 22.5f, 0}, 0.9f, 8);
    center.Cylinder(Zinc, {12.6f, 0.2f, 12.6f}, {1.5f, 6.34f, 2}, {0, 22.5f, 0}, 0.96f, 8);
    center.Cylinder(DarkPlaster, {5, 3, 5}, {1.5f, 7.8f, 2}, {0, 22.5f, 0}, 0.8f, 8);
    AddLattice(center, Red, 2.6f, 0.9f, 15, {-8, Floor, -6});
    // Skylights on the diagonals, at 45, 135, 225 and 315 degrees. The first is about 3.46 from
    // the axis in both x and z, and each is turned by the angle that placed it.
    for (int ray = 0; ray < 4; ++ray) {
        const float angle = 90 * static_cast<float>(ray) + 45;
        const Vector3 out = Rotation({0, angle, 0}) * Vector3(0, 0, 4.9f);
        AddSkylight(center, {2.2f, 1.2f}, Vector3(1.5f, 6.5f, 2) + out, {0, angle, 0});
    }
    center.Box(Steel, {2, 1, 1.6f}, {-2.6f, 6.9f, 2.2f});
    center.Cylinder(White, {1.9f, 0.5f, 1.9f}, {-8, 10.4f, -7.4f}, {70, 0, 0}, 0.5f, 9);
    center.Cylinder(White, {1.5f, 0.4f, 1.5f}, {-6.8f, 8, -6}, {70, -70, 0}, 0.5f, 9);
    center.Bar(Steel, {3.6f, 0.2f, 0.2f}, {-8, 12, -6});
    AddWalls(center, DarkPlaster, {6, 3, 4}, {5, 2, -8});
    AddWindows(center, 2, 2, {1.2f, 1}, {5, 2.3f, -10.04f});
    AddFlatRoof(center, {6.4f, 0.5f, 4.4f}, {5, 3.7f, -8});

    AddBeacon(center, {-8, 15.9f, -6});
    // The origin is just below the top of the small drum, at 9.3, so the foot of the dish grows
    // out of the roof.
    center.Begin("Dish", {}, {1.5f, 9.2f, 2});
    center.Cylinder(Steel, {2.4f, 1.2f, 2.4f}, {0, 0.5f, 0});
    center.Bar(Steel, {0.8f, 2.4f, 0.8f}, {0, 1.8f, 0.4f});
    // From here on places are relative to the tilted bowl, whose open side is toward -z. No reset
    // is needed, as nothing else follows in this part.
    center.From({0, 3.6f, 0}, {34, 0, 0});
    // A bowl that looks up and forward.
    center.Cylinder(White, {10, 1.6f, 10}, {0, 0, 0}, {90, 0, 0}, 0.3f, 14);
    center.Cylinder(TeamShade, {9.4f, 0.1f, 9.4f}, {0, 0, -0.82f}, {90, 0, 0}, 1, 14);
    // Its face is 0.03 before the shaded disc, which leaves a ring 1.2 wide of that one.
    center.Cylinder(White, {7, 0.12f, 7}, {0, 0, -0.84f}, {90, 0, 0}, 1, 14);
    for (const float side : Sides) {
        // The struts start near the bowl at x 2.5 and close in on the middle at z -3.9, where the
        // red ball hides their ends.
        center.Bar(DarkSteel, {0.16f, 0.16f, 3.8f}, {side * 1.3f, 0, -2.4f}, {0, side * 38, 0});
    }
    center.Ball(Red, Vector3(0.9f), {0, 0, -3.8f}, 7);
    return center.Take();
}

std::vector<ModelPart> NuclearSilo() {
    constexpr Paint Warning{Color::Hex(0xFF7A3C), ModelFinish::Glow};
    ModelBuilder silo = Foundation(4, 4);
    silo.Cylinder(DarkConcrete, {23, 3.4f, 23}, {0, 2.1f, 1.5f}, {0, 22.5f, 0}, 0.74f, 8);
    silo.Cylinder(TeamPaint, {17.4f, 0.6f, 17.4f}, {0, 4, 1.5f}, {0, 22.5f, 0}, 0.96f, 8);
    silo.Cylinder(Concrete, {15, 0.6f, 15}, {0, 4.2f, 1.5f}, {0, 22.5f, 0}, 0.98f, 8);
    silo.Cylinder(Asphalt, {9, 0.2f, 9}, {0, 4.5f, 1.5f}, {}, 1, 16);
    // Doors that stand open around the missile.
    for (const float side : Sides) {
        // The opposite signs of tilt lean both doors outward; their lower edges stay just outside
        // the shaft, whose radius is 4.5.
        silo.Box(Yellow, {0.8f, 5.6f, 8.4f}, {side * 5.9f, 6.6f, 1.5f}, {0, 0, side * -24});
        silo.Bar(DarkSteel, {0.3f, 4.4f, 7}, {side * 5.45f, 6.6f, 1.5f}, {0, 0, side * -24});
        silo.Ball(Warning, Vector3(0.9f), {side * 6.4f, 5, -4.6f}, 6);
    }
    AddWalls(silo, Plaster, {8, 4, 5}, {-8.6f, 2.4f, -11});
    AddFlatRoof(silo, {8.5f, 0.7f, 5.5f}, {-8.6f, 4.6f, -11});
    AddWindows(silo, 3, 2.2f, {1.4f, 1.3f}, {-8.6f, 2.8f, -13.55f});
    for (const float x : {4.0f, 8.4f}) {
        silo.Cylinder(Steel, {3.4f, 3.6f, 3.4f}, {x, 2.3f, -11.4f}, {}, 1, 10);
        // Centred on the upper end of the tank, so half of the ball shows as a dome.
        silo.Ball(Steel, {3.4f, 1.8f, 3.4f}, {x, 4.1f, -11.4f}, 10);
        silo.Cylinder(Yellow, {3.5f, 0.6f, 3.5f}, {x, 2.6f, -11.4f}, {}, 1, 10);
    }
    // Warning all round the shaft, a gantry beside the missile, and hoses to it.
    for (int mark = 0; mark < 16; ++mark) {
        const float angle = 22.5f * static_cast<float>(mark);
        silo.Bar(mark % 2 ? DarkSteel : Yellow, {2.1f, 0.1f, 0.8f},
                 Vector3(0, 4.56f, 1.5f) + Rotation({0, angle, 0}) * Vector3(0, 0, 5.3f), {0, angle, 0});
    }
    AddLattice(silo, Red, 1.8f, 1.5f, 10.6f, {0, 4.4f, 6.4f});
    for (const float up : {7.0f, 10.0f, 13.0f}) {
        // Each bridge reaches from the gantry to z 3.7, the back of the missile: 1.5 plus its
        // radius of 2.2. They belong to the building and stay when the missile moves.
        silo.Bar(Steel, {1.2f, 0.2f, 2.2f}, {0, up, 4.8f});
        silo.Bar(Yellow, {1.4f, 0.5f, 0.3f}, {0, up + 0.2f, 3.8f});
    }
    for (const float side : Sides) {
        for (const float z : {-6.5f, 9.5f}) {
            silo.Box(DarkConcrete, {1.8f, 2.4f, 1.8f}, {side * 12.8f, 1.6f, z});
            silo.Plate(TeamPaint, {2, 0.4f, 2}, {side * 12.8f, 2.9f, z});
        }
    }
    AddBeacon(silo, {0, 15.6f, 6.4f});
    // The origin is the middle of the missile's foot, 0.7 below the rim of the shaft at 4.6. The
    // body goes up to 7 and the nose from there to 11.4.
    silo.Begin("Missile", {}, {0, 3.9f, 1.5f});
    silo.Cylinder(White, {4.4f, 7, 4.4f}, {0, 3.5f, 0}, {}, 1, 12);
    silo.Cylinder(Red, {4.5f, 1, 4.5f}, {0, 6.5f, 0}, {}, 1, 12);
    silo.Cylinder(Red, {4.4f, 4.4f, 4.4f}, {0, 9.2f, 0}, {}, 0.06f, 12);
    return silo.Take();
}

}  // namespace Ordovan::Content
