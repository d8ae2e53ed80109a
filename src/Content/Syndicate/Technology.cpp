#include "Content/Buildings/Masonry.h"
#include "Content/Syndicate/Salvage.h"
#include "Content/Syndicate/Syndicate.h"

namespace Ordovan::Content {

using namespace Engine;

std::vector<ModelPart> RadioOutpost() {
    ModelBuilder post = Yard(3, 3);
    // A lorry that will never drive again carries the antenna.
    AddMound(post, DarkEarth, {15, 1.6f, 13}, {1.4f, Floor - 0.1f, 2.4f}, 0.8f, 10);
    post.Box(Rust, {10.6f, 3.4f, 6.4f}, {1.4f, 3.6f, 2.4f});
    post.Wedge(Ochre, {11.2f, 0.9f, 7}, {9.6f, 5}, {1.4f, 5.7f, 2.4f});
    post.Wedge(TeamPaint, {3.2f, 2.6f, 5.4f}, {2, 5}, {-5.3f, 3.1f, 2.4f});
    AddWindows(post, 3, 3, {1.8f, 0.9f}, {1.8f, 4.1f, -0.86f});
    AddPatches(post, 3, {5.6f, 2.4f}, {3.4f, 6.2f, 3}, {}, 4);
    AddClawMark(post, 1.9f, {-2.2f, 6.18f, 2.4f});
    post.Cylinder(Iron, {4, 1.8f, 4}, {1.5f, 6.8f, 2}, {}, 0.8f, 7);
    for (int mast = 0; mast < 3; ++mast) {
        const Vector3 foot(-8.4f + 1.9f * static_cast<float>(mast % 2), Floor, 7.6f - 5.6f * static_cast<float>(mast));
        const float tall = 14 - 2.6f * static_cast<float>(mast);
        post.Bar(Rust, {0.4f, tall, 0.4f}, foot + Vector3(0, tall / 2, 0), {0, 0, 3.0f * static_cast<float>(mast - 1)});
        for (int rod = 0; rod < 4; ++rod) {
            post.Bar(Tin, {3.4f - 0.6f * static_cast<float>(rod), 0.16f, 0.16f},
                     foot + Vector3(0, tall - 0.6f - 1.1f * static_cast<float>(rod), 0), {0, 30, 0});
        }
        post.Ball({Color::Hex(0xFF5A3C), ModelFinish::Glow}, Vector3(0.6f), foot + Vector3(0, tall + 0.2f, 0), 6);
    }
    AddSail(post, TeamPaint, {7, 1.4f, 6}, {5.4f, 4.6f, -7}, 10);
    post.Box(Olive, {2.4f, 1.4f, 1.6f}, {5, Floor + 0.7f, -7}, {0, 14, 0});
    post.Bar(Pane, {1.4f, 0.8f, 0.1f}, {4.8f, Floor + 0.9f, -7.84f}, {0, 14, 0});

    // A net of wire, bent to a bowl.
    post.Begin("Dish", {}, {1.5f, 7.6f, 2});
    post.Cylinder(Iron, {1.5f, 1.6f, 1.5f}, {0, 0.6f, 0}, {}, 0.7f, 7);
    post.From({0, 3.9f, 0}, {14, 0, 0});
    for (int wing = -2; wing <= 2; ++wing) {
        const float turn = 17 * static_cast<float>(wing);
        const Vector3 at(2.3f * static_cast<float>(wing), 0, -0.34f * static_cast<float>(wing * wing));
        post.Bar(wing % 2 ? Tin : TeamPaint, {2.3f, 4.6f - 0.5f * static_cast<float>(std::abs(wing)), 0.16f}, at,
                 {0, turn, 0});
        post.Bar(Rust, {0.24f, 5.2f - 0.5f * static_cast<float>(std::abs(wing)), 0.4f}, at + Vector3(0, 0, 0.2f),
                 {0, turn, 0});
    }
    post.Bar(Iron, {10.4f, 0.3f, 0.3f}, {0, 0, 0.3f});
    for (const float side : Sides) {
        post.Bar(Iron, {0.16f, 0.16f, 4}, {side * 1, -1, -2}, {-14, side * 24, 0});
    }
    post.Ball(Red, Vector3(0.9f), {0, -0.4f, -4}, 6);
    return post.Take();
}

std::vector<ModelPart> MissileLauncher() {
    constexpr Paint Warning{Color::Hex(0xFF7A3C), ModelFinish::Glow};
    ModelBuilder ramp = Yard(4, 4);
    AddMound(ramp, DarkEarth, {23, 2, 21}, {0, Floor - 0.1f, 1.5f}, 0.86f, 11);
    ramp.Cylinder(Iron, {13, 1.2f, 13}, {0, 2.8f, 1.5f}, {0, 22.5f, 0}, 0.92f, 8);
    ramp.Cylinder(TeamPaint, {14, 0.7f, 14}, {0, 2.5f, 1.5f}, {0, 22.5f, 0}, 0.98f, 8);
    // Five claws hold what stands in the open here.
    for (int claw = 0; claw < 5; ++claw) {
        const float angle = 72 * static_cast<float>(claw) + 36;
        AddTusk(ramp, {.Foot = Vector3(0, 2.4f, 1.5f) + Rotation({0, angle, 0}) * Vector3(0, 0, 6.6f),
                       .Yaw = angle + 180,
                       .Length = 9,
                       .Lean = -14,
                       .Curl = 26});
        ramp.Ball(Warning, Vector3(0.8f), Vector3(0, 3.6f, 1.5f) + Rotation({0, angle + 36, 0}) * Vector3(0, 0, 5.6f),
                  6);
    }
    // The mast that set it upright.
    AddLattice(ramp, Rust, 2.4f, 1.6f, 12, {0, 2, 7});
    for (const float up : {6.5f, 11.0f}) {
        ramp.Bar(Yellow, {1.6f, 0.4f, 3.4f}, {0, up, 4.8f});
    }
    ramp.Box(Tin, {6.4f, 2.9f, 3.4f}, {-8.8f, Floor + 1.45f, -11}, {0, 5, 0});
    AddWindows(ramp, 2, 2.4f, {1.5f, 0.8f}, {-8.9f, Floor + 1.8f, -12.8f});
    AddSail(ramp, TeamPaint, {8.4f, 1.4f, 6}, {-8.6f, 5, -10.6f}, 5);
    for (int drum = 0; drum < 6; ++drum) {
        AddDrum(ramp, drum % 3 == 1 ? Yellow : Rust,
                {6 + 1.9f * static_cast<float>(drum % 3), Floor, -12 + 1.9f * static_cast<float>(drum / 3)}, 1.4f);
    }
    AddWarning(ramp, 8, 0.9f, {0, Floor + 0.06f, -12.6f});

    ramp.Begin("Missile", {}, {0, 3.9f, 1.5f});
    ramp.Cylinder(White, {4.4f, 5, 4.4f}, {0, 2.5f, 0}, {}, 1, 12);
    ramp.Cylinder(Rust, {4.5f, 2, 4.5f}, {0, 5.9f, 0}, {}, 1, 12);
    ramp.Cylinder(Red, {4.5f, 1, 4.5f}, {0, 7.3f, 0}, {}, 1, 12);
    ramp.Cylinder(Red, {4.4f, 4.4f, 4.4f}, {0, 10, 0}, {}, 0.06f, 12);
    for (const float turn : {30.0f, 120.0f}) {
        ramp.Bar(Red, {7.2f, 2.2f, 0.3f}, {0, 0.7f, 0}, {0, turn, 0});
    }
    return ramp.Take();
}

}  // namespace Ordovan::Content
