#include "Content/Buildings/Masonry.h"

#include <array>

#include "Base/RandomStream.h"
#include "Content/Landscape/Crystal.h"
#include "Content/Shaping.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

constexpr Paint YardConcrete{Color::Hex(0x918D82)};
constexpr Paint DustyConcrete{Color::Hex(0x9D9480), ModelFinish::Solid, true};
constexpr Paint OilyConcrete{Color::Hex(0x76736B), ModelFinish::Solid, true};
constexpr Paint KerbStone{Color::Hex(0xBDB8AA)};

}  // namespace

ModelBuilder Foundation(int cellsX, int cellsZ) {
    constexpr float Cell = 8;
    constexpr float Gap = 1.2f;
    constexpr float Corner = 1.3f;
    constexpr float Stone = 2.3f;
    const Vector2 half = (Vector2(cellsX, cellsZ) * Cell - Gap) / 2.0f;
    ModelBuilder house(Grain::Panels);
    house.Begin("Body");
    const std::vector<Vector2> outline{{half.x, -half.y + Corner},  {half.x, half.y - Corner},
                                       {half.x - Corner, half.y},   {-half.x + Corner, half.y},
                                       {-half.x, half.y - Corner},  {-half.x, -half.y + Corner},
                                       {-half.x + Corner, -half.y}, {half.x - Corner, -half.y}};
    house.Add(YardConcrete, Prism(outline, Floor, 0.99f), Pose({0, 0, 0}));

    RandomStream chance(static_cast<std::uint32_t>(17 * cellsX + cellsZ));
    const auto between = [&](float low, float high) {
        return glm::mix(low, high, static_cast<float>(chance.Fraction()));
    };
    // Oil, dust and mended places.
    for (int spot = 0; spot < 2 * cellsX * cellsZ; ++spot) {
        const float x = between(-1, 1) * (half.x - 2.5f);
        const float z = between(-1, 1) * (half.y - 2.5f);
        const float size = between(1.2f, 3.8f);
        const float turn = between(0, 90);
        if (spot % 3 == 0) {
            house.Bar(DarkConcrete, {size, 0.03f, 0.7f * size}, {x, Floor, z});
        } else {
            house.Cylinder(spot % 3 == 1 ? DustyConcrete : OilyConcrete, {size, 0.02f, 0.6f * size}, {x, Floor, z},
                           {0, turn, 0}, 1, 9);
        }
    }
    // Kerbs at its sides and behind, where nobody has driven over them; the front stays open.
    const auto kerb = [&](const Vector3& at, float length, float yaw) {
        const int stones = static_cast<int>(length / Stone);
        house.From(at, {0, yaw, 0});
        for (int stone = 0; stone < stones; ++stone) {
            const float x = Stone * (static_cast<float>(stone) - static_cast<float>(stones - 1) / 2);
            if (between(0, 1) > 0.14f) {
                house.Plate(KerbStone, {Stone - 0.12f, 0.3f, 0.5f}, {x, 0.08f, 0}, {0, between(-1.5f, 1.5f), 0});
            }
        }
    };
    for (const float side : Sides) {
        kerb({side * (half.x - 0.2f), Floor, 0}, 2 * (half.y - Corner), 90);
    }
    kerb({0, Floor, half.y - 0.2f}, 2 * (half.x - Corner), 0);
    house.From(Vector3(0));
    return house;
}

void AddWalls(ModelBuilder& house, const Paint& paint, const Vector3& size, const Vector3& at) {
    house.Box(paint, size, at);
    const float foot = at.y - size.y / 2;
    house.Bar(DarkConcrete, {size.x + 0.3f, 0.8f, size.z + 0.3f}, {at.x, foot + 0.4f, at.z});
    for (const float side : Sides) {
        house.Bar(DarkPlaster, {0.7f, size.y, 0.3f}, at + Vector3(side * (size.x - 0.7f) / 2, 0, -size.z / 2));
    }
}

void AddHoop(ModelBuilder& house, const Paint& paint, const Vector3& size, const Vector3& at, const Vector3& angles,
             int sides) {
    const float half = size.y / 2;
    const float inner = 1 - 0.6f / size.x;
    const std::array<Ring, 5> rings{
        {{-half, inner, inner}, {-half, 1, 1}, {half, 1, 1}, {half, inner, inner}, {-half, inner, inner}}};
    MeshData hoop = Turned(rings, sides);
    // It is open: nothing closes its ends.
    hoop.Indices.resize((rings.size() - 1) * static_cast<std::size_t>(sides) * 6);
    // Its corners lie where those of a cylinder do.
    const Quaternion turn = Rotation({0, 180 / static_cast<float>(sides), 0});
    house.Add(paint, hoop, Pose(at, Rotation(angles), {size.x, 1, size.z}) * glm::mat4_cast(turn));
}

void AddFlatRoof(ModelBuilder& house, const Vector3& size, const Vector3& at) {
    house.Box(TeamPaint, size, at);
    const float top = at.y + size.y / 2;
    house.Bar(Asphalt, {size.x - 1, 0.06f, size.z - 1}, {at.x, top, at.z});
    house.Box(Steel, {0.9f, 0.5f, 0.9f}, {at.x + 0.22f * size.x, top + 0.2f, at.z + 0.2f * size.z});
}

void AddWindows(ModelBuilder& house, int count, float step, const Vector2& size, const Vector3& at) {
    for (int window = 0; window < count; ++window) {
        const float x = (static_cast<float>(window) - static_cast<float>(count - 1) / 2) * step;
        house.Bar(Pane, {size.x, size.y, 0.16f}, at + Vector3(x, 0, 0));
        house.Bar(DarkConcrete, {size.x + 0.4f, 0.16f, 0.4f}, at + Vector3(x, -size.y / 2 - 0.06f, -0.1f));
        house.Bar(DarkConcrete, {size.x + 0.2f, 0.14f, 0.24f}, at + Vector3(x, size.y / 2 + 0.05f, -0.04f));
        house.Bar(DarkConcrete, {0.08f, size.y, 0.2f}, at + Vector3(x, 0, 0));
    }
}

void AddSkylight(ModelBuilder& house, const Vector2& size, const Vector3& at, const Vector3& angles) {
    const Quaternion turn = Rotation(angles);
    house.Bar(DarkZinc, {size.x + 0.5f, 0.24f, size.y + 0.5f}, at, angles);
    house.Bar(Pane, {size.x, 0.1f, size.y}, at + turn * Vector3(0, 0.14f, 0), angles);
    const int panes = std::max(1, static_cast<int>(std::max(size.x, size.y) / 1.6f));
    for (int bar = 1; bar < panes; ++bar) {
        const float share = static_cast<float>(bar) / static_cast<float>(panes) - 0.5f;
        const bool isLong = size.x > size.y;
        house.Bar(DarkZinc, isLong ? Vector3(0.12f, 0.06f, size.y) : Vector3(size.x, 0.06f, 0.12f),
                  at + turn * (isLong ? Vector3(share * size.x, 0.2f, 0) : Vector3(0, 0.2f, share * size.y)), angles);
    }
}

void AddGates(ModelBuilder& house, const Vector2& size, std::initializer_list<Vector3> places) {
    for (const Vector3& at : places) {
        // The hall behind it, as one sees it from outside: dark above, lamps, and a floor in their light.
        house.Bar(Rubber, {size.x, size.y, 0.2f}, at - Vector3(0, size.y / 2, 0));
        for (const float x : {-0.28f, 0.0f, 0.28f}) {
            house.Bar(Lamp, {0.16f * size.x, 0.14f, 0.06f}, at + Vector3(x * size.x, -0.22f * size.y, -0.12f));
        }
        house.Bar(DarkSteel, {0.8f * size.x, 0.3f * size.y, 0.06f}, at - Vector3(0, 0.84f * size.y, 0.12f));
        for (const float side : Sides) {
            house.Bar(Yellow, {0.3f, size.y, 0.5f}, at + Vector3(side * (size.x / 2 + 0.1f), -size.y / 2, -0.2f));
        }
    }
    const int slats = static_cast<int>(size.y / 0.9f);
    for (const Vector3& at : places) {
        house.Begin("Gate", {}, at - Vector3(0, 0, 0.25f));
        house.Bar(Steel, {size.x, size.y, 0.12f}, {0, -size.y / 2, 0});
        for (int slat = 0; slat < slats; ++slat) {
            house.Bar(DarkArmor, {size.x, 0.2f, 0.1f},
                      {0, -size.y * (static_cast<float>(slat) + 0.5f) / static_cast<float>(slats), -0.09f});
        }
        house.Bar(Yellow, {size.x, 0.3f, 0.16f}, {0, 0.15f - size.y, -0.06f});
    }
}

void AddFans(ModelBuilder& house, std::initializer_list<Vector3> places) {
    for (const Vector3& at : places) {
        house.Cylinder(Steel, {2.5f, 0.4f, 2.5f}, at, {}, 0.94f, 12);
        house.Cylinder(Rubber, {2.1f, 0.06f, 2.1f}, at + Vector3(0, 0.2f, 0), {}, 1, 12);
    }
    for (const Vector3& at : places) {
        house.Begin("Fan", {}, at + Vector3(0, 0.3f, 0));
        for (const float turn : {0.0f, 60.0f, 120.0f}) {
            house.Bar(Zinc, {2, 0.06f, 0.34f}, {0, 0, 0}, {0, turn, 0});
        }
        // It covers where the blades cross: there, they would flicker through each other.
        house.Cylinder(DarkSteel, {0.8f, 0.16f, 0.8f}, {0, 0.03f, 0}, {}, 1, 8);
    }
}

void AddBeacon(ModelBuilder& house, const Vector3& at) {
    house.Begin("Beacon", {}, at);
    house.Ball({Color::Hex(0xFF5A3C), ModelFinish::Glow}, Vector3(0.7f), {0, 0, 0}, 7);
}

void AddWarning(ModelBuilder& house, float length, float width, const Vector3& at) {
    const int count = std::max(2, static_cast<int>(length / 1.2f));
    const float step = length / static_cast<float>(count);
    for (int stripe = 0; stripe < count; ++stripe) {
        house.Bar(stripe % 2 ? DarkSteel : Yellow, {step, 0.1f, width},
                  at + Vector3((static_cast<float>(stripe) + 0.5f) * step - length / 2, 0, 0));
    }
}

void AddUnloadingEdge(ModelBuilder& house, float length, float distance) {
    for (const float yaw : {0.0f, 90.0f, 180.0f, 270.0f}) {
        house.From(Vector3(0), {0, yaw, 0});
        AddWarning(house, length, 1, {0, Floor + 0.07f, -distance});
    }
    house.From(Vector3(0));
}

void AddCrystalHeap(ModelBuilder& house, const Vector3& size, const Vector3& foot) {
    RandomStream chance(5);
    const auto between = [&](float low, float high) {
        return glm::mix(low, high, static_cast<float>(chance.Fraction()));
    };
    const Vector2 half = Vector2(size.x, size.z) / 2.0f;
    const int pieces = static_cast<int>(14 * size.x * size.z / (size.y * size.y));
    for (int piece = 0; piece < pieces; ++piece) {
        // Evenly, as the seeds of a sunflower lie, and each leans away from the middle.
        const float out = std::sqrt((static_cast<float>(piece) + 0.5f) / static_cast<float>(pieces));
        const float angle = 2.4f * static_cast<float>(piece);
        const float width = between(0.2f, 0.36f) * size.y;
        const float tall = (between(0.55f, 0.8f) + 0.3f * (1 - out)) * size.y;
        const Vector2 room = half - 0.6f * width;
        const Vector2 place = glm::clamp(1.15f * out * half * Vector2(std::cos(angle), std::sin(angle)), -room, room);
        const float way = 90 - glm::degrees(angle) + between(-50, 50);
        const float lean = out * between(10, 62);
        house.Inlay(CrystalSpike(CrystalKind::Toxic, piece, tall, width),
                    Pose(foot + Vector3(place.x, 0, place.y),
                         Rotation({0, way, 0}) * Rotation({lean, 0, 0}) * Rotation({0, between(0, 60), 0})));
    }
}

void AddLattice(ModelBuilder& house, const Paint& paint, float foot, float top, float height, const Vector3& at) {
    const float lean = glm::degrees(std::atan((foot - top) / 2 / height));
    const float middle = (foot + top) / 4;
    for (const float x : Sides) {
        for (const float z : Sides) {
            house.Bar(paint, {0.36f, height, 0.36f}, at + Vector3(x * middle, height / 2, z * middle),
                      {-z * lean, 0, x * lean});
        }
    }
    constexpr int Levels = 3;
    for (int level = 0; level < Levels; ++level) {
        const float share = (static_cast<float>(level) + 0.5f) / Levels;
        const float side = glm::mix(foot, top, share);
        const float slope = glm::degrees(std::atan(height / Levels / side));
        for (const float way : Sides) {
            const float up = height * share;
            const float length = side / std::cos(glm::radians(slope));
            house.Bar(paint, {length, 0.2f, 0.2f}, at + Vector3(0, up, way * side / 2), {0, 0, way * slope});
            house.Bar(paint, {0.2f, 0.2f, length}, at + Vector3(way * side / 2, up, 0), {way * slope, 0, 0});
        }
    }
}

}  // namespace Ordovan::Content
