#include "Content/Landscape/Blight.h"

#include "Content/Landscape/Heap.h"
#include "Engine/Geometry.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

constexpr Color Rust = Color::Hex(0x8A4E30);
constexpr Color DarkRust = Color::Hex(0x5A3A2C);
constexpr Color Soot = Color::Hex(0x2A2625);
constexpr Color Galvanised = Color::Hex(0x77767A);
constexpr Color Crust = Color::Hex(0x83756A);
constexpr Color Sulphur = Color::Hex(0x837A50);
constexpr Color Deep = Color::Hex(0x585E3A);

void AddWheel(Heap& wreck, const Vector3& at, float size) {
    wreck.Drum({size, 0.36f, size}, at, Soot, {90, 0, 0});
}

}  // namespace

MeshData CarWreck(std::uint32_t seed) {
    Heap car(seed);
    const bool isLorry = seed % 3 == 2;
    const float length = isLorry ? 7.4f : 5.2f;
    const float cabin = seed % 3 == 0 ? 2.4f : isLorry ? 1.9f : 3.8f;
    const float roof = isLorry ? 2.7f : seed % 3 == 1 ? 2.5f : 1.9f;
    const float back = isLorry ? -length / 2 + 1.1f : seed % 3 == 1 ? 0.5f : 0.1f;
    const Color paint = Mix(Rust, DarkRust, car.Between(0, 0.6f));
    car.Box({length, 0.75f, 2.3f}, {0, 0.75f, 0}, paint);
    car.Box({cabin, 0.22f, 2.05f}, {back, roof, 0}, Mix(paint, Soot, 0.3f),
            {car.Between(-3, 3), 0, car.Between(-4, 4)});
    for (const float end : {-1.0f, 1.0f}) {
        for (const float side : {-1.0f, 1.0f}) {
            car.Bar({back + end * cabin * 0.5f, 1, side * 0.98f}, {back + end * cabin * 0.44f, roof, side * 0.9f}, 0.2f,
                    paint);
            if (car.Between(0, 1) < 0.7f) {
                AddWheel(car, {end * length * 0.32f, 0.4f, side * 1.1f}, 0.95f);
            }
        }
    }
    // What has burnt inside.
    car.Box({cabin * 0.9f, 0.5f, 1.8f}, {back, 1.15f, 0}, Soot);
    if (isLorry) {
        car.Box({length * 0.6f, 0.25f, 2.5f}, {1.3f, 1.25f, 0}, DarkRust);
        for (const float side : {-1.0f, 1.0f}) {
            car.Box({length * 0.58f, 0.9f, 0.12f}, {1.3f, 1.75f, side * 1.2f}, Rust, {side * car.Between(0, 14), 0, 0});
        }
    } else {
        car.Box({1.5f, 0.14f, 2}, {length * 0.36f, 1.45f, 0}, Mix(paint, Soot, 0.4f), {0, 0, 28});
    }
    return car.Take();
}

MeshData CrushedCar(std::uint32_t seed) {
    Heap car(seed + 11);
    const Color paint = Mix(Rust, DarkRust, car.Between(0, 0.8f));
    for (int piece = 0; piece < 5; ++piece) {
        const float x = 1.05f * static_cast<float>(piece) - 2.1f;
        car.Box({1.2f, car.Between(0.3f, 0.6f), car.Between(2, 2.6f)}, {x, car.Between(0.15f, 0.3f), 0},
                piece % 2 ? paint : Mix(paint, Soot, 0.45f),
                {car.Between(-7, 7), car.Between(-9, 9), car.Between(-12, 12)});
    }
    AddWheel(car, {car.Between(-2, 2), 0.15f, 1.9f}, 0.9f);
    car.Box({1.3f, 0.1f, 0.9f}, {car.Between(-2, 2), 0.08f, -1.9f}, paint, {0, car.Between(0, 90), 0});
    return car.Take();
}

MeshData Pylon(bool broken) {
    Heap pylon(broken ? 2 : 1);
    constexpr float Levels[] = {0, 6.5f, 12, 16.5f, 22};
    constexpr float Widths[] = {2.7f, 1.9f, 1.2f, 0.8f, 0.35f};
    const int last = broken ? 2 : 4;
    const auto corner = [&](int level, int side) {
        const Vector2 way(side == 0 || side == 3 ? -1 : 1, side < 2 ? -1 : 1);
        return Vector3(way.x * Widths[level], Levels[level], way.y * Widths[level]);
    };
    for (int level = 0; level < last; ++level) {
        const Color steel = Mix(Galvanised, Rust, pylon.Between(0.15f, 0.6f));
        for (int side = 0; side < 4; ++side) {
            const int next = (side + 1) % 4;
            pylon.Bar(corner(level, side), corner(level + 1, side), 0.3f, steel);
            pylon.Bar(corner(level, side), corner(level + 1, next), 0.17f, steel);
            pylon.Bar(corner(level + 1, side), corner(level + 1, next), 0.17f, steel);
        }
    }
    if (broken) {
        // Its upper half hangs down on one side.
        const Vector3 bend(1.2f, Levels[2], 0);
        for (const float side : {-0.9f, 0.9f}) {
            pylon.Bar(bend + Vector3(0, 0, side), {5.4f, 4.5f, 0.4f * side}, 0.26f, Rust);
            pylon.Bar(bend + Vector3(0, 0, side), {4, 7.4f, -0.5f * side}, 0.16f, Rust);
        }
        pylon.Bar({2.6f, 4.4f, -2.6f}, {5.6f, 5.6f, 3}, 0.26f, Galvanised);
        return pylon.Take();
    }
    for (const float level : {13.5f, 18.0f}) {
        const float reach = level < 15 ? 5.6f : 4.2f;
        for (const float side : {-1.0f, 1.0f}) {
            pylon.Bar({0, level, side * 0.6f}, {0, level + 0.4f, side * reach}, 0.26f, Galvanised);
            pylon.Bar({0, level + 1.8f, side * 0.5f}, {0, level + 0.4f, side * reach}, 0.17f, Galvanised);
            pylon.Bar({0, level + 0.3f, side * reach}, {0, level - 1.1f, side * reach}, 0.26f, Soot);
        }
    }
    return pylon.Take();
}

MeshData SulphurPool(std::uint32_t seed) {
    RandomStream chance(seed * 31 + 5);
    constexpr int Corners = 22;
    constexpr struct {
        float Out;
        float Height;
        Color Tint;
    } Rings[] = {{1, 0.01f, Color::Hex(0x7A6A62)}, {0.88f, 0.1f, Crust}, {0.72f, 0.09f, Sulphur}, {0.5f, 0.08f, Deep}};
    std::array<float, Corners> reach{};
    const auto start = static_cast<float>(chance.Fraction() * 6.28);
    for (int i = 0; i < Corners; ++i) {
        const float angle = static_cast<float>(i) * FullTurn / Corners;
        reach[i] = 4.4f * (1 + 0.24f * std::sin(2 * angle + start) + 0.16f * std::sin(3 * angle + 2 * start) +
                           0.12f * static_cast<float>(chance.Fraction() - 0.5));
    }
    MeshData pool;
    for (const auto& ring : Rings) {
        for (int i = 0; i < Corners; ++i) {
            const float angle = static_cast<float>(i) * FullTurn / Corners;
            pool.Vertices.push_back(
                {{std::cos(angle) * reach[i] * ring.Out, ring.Height, std::sin(angle) * reach[i] * ring.Out},
                 {0, 1, 0},
                 {},
                 ring.Tint.Packed()});
        }
    }
    pool.Vertices.push_back({{0, 0.08f, 0}, {0, 1, 0}, {}, Mix(Deep, Soot, 0.35f).Packed()});
    const auto middle = static_cast<std::uint32_t>(pool.Vertices.size() - 1);
    for (std::uint32_t i = 0; i < Corners; ++i) {
        const std::uint32_t next = (i + 1) % Corners;
        for (std::uint32_t ring = 0; ring + 1 < std::size(Rings); ++ring) {
            const std::uint32_t out = ring * Corners;
            const std::uint32_t in = out + Corners;
            pool.Indices.insert(pool.Indices.end(), {out + i, in + i, out + next, out + next, in + i, in + next});
        }
        const std::uint32_t rim = (std::size(Rings) - 1) * Corners;
        pool.Indices.insert(pool.Indices.end(), {rim + i, middle, rim + next});
    }
    return pool;
}

}  // namespace Ordovan::Content
