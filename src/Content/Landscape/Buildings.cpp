#include "Base/RandomStream.h"
#include "Content/Landscape/Ruins.h"
#include "Content/Shaping.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

constexpr Color Stone = Color::Hex(0x8E8B86);
constexpr Color Timber = Color::Hex(0x75573B);
constexpr Color Pane = Color::Hex(0x2E353B);
constexpr Color Soot = Color::Hex(0x4B4641);
constexpr Color Plasters[] = {Color::Hex(0xD3C4A6), Color::Hex(0xC9AF8F), Color::Hex(0xBDBBAF), Color::Hex(0xC59F80)};
constexpr Color Roofs[] = {Color::Hex(0xA6553A), Color::Hex(0x8C4A3A), Color::Hex(0x6C6A72), Color::Hex(0xB06A41)};
constexpr Color Military = Color::Hex(0x8C9080);

class Builder {
public:
    explicit Builder(std::uint32_t seed) : chance_(seed * 31 + 7) {}

    float Between(float low, float high) { return low + (high - low) * static_cast<float>(chance_.Fraction()); }

    void Add(const Vector3& size, const Vector3& at, const Color& color, const Vector3& angles = Vector3(0)) {
        Mesh.Append(Box(size, std::min({size.x, size.y, size.z}) * 0.12f), Pose(at, Rotation(angles)), color);
    }

    /// Along x through `z`, or along z through `x` when `turned`; broken off at the top when `ruined`.
    void Wall(float length, float height, float off, bool turned, const Color& color, bool ruined) {
        constexpr float Width = 1.5f;
        const int parts = static_cast<int>(std::lround(length / Width));
        const float step = length / static_cast<float>(parts);
        float tall = height * (ruined ? Between(0.4f, 0.95f) : 1);
        for (int part = 0; part < parts; ++part) {
            const float along = -length / 2 + step * (static_cast<float>(part) + 0.5f);
            const auto place = [&](float y) { return turned ? Vector3(off, y, along) : Vector3(along, y, off); };
            const auto size = [&](float thick, float up, float wide) {
                return turned ? Vector3(thick, up, wide) : Vector3(wide, up, thick);
            };
            if (ruined) {
                tall = std::clamp(tall + Between(-0.3f, 0.28f) * height, 0.15f * height, height);
            }
            Add(size(0.6f, tall, step + 0.02f), place(tall / 2), Mix(color, Soot, ruined ? Between(0, 0.35f) : 0));
            for (float sill = 1.3f; part % 2 == 1 && sill + 1.8f < tall; sill += 3.4f) {
                Add(size(0.75f, 1.5f, step * 0.62f), place(sill + 0.75f), Pane);
                Add(size(0.95f, 0.18f, step * 0.8f), place(sill - 0.05f), Stone);
            }
        }
    }

    void Rubble(int count, const Vector2& half) {
        for (int stone = 0; stone < count; ++stone) {
            const float size = Between(0.5f, 1.7f);
            Add({size, size * 0.7f, size * 0.8f}, {Between(-half.x, half.x), size * 0.2f, Between(-half.y, half.y)},
                Mix(Stone, Soot, Between(0, 0.6f)), {Between(-25, 25), Between(0, 90), Between(-25, 25)});
        }
    }

    MeshData Mesh;

private:
    RandomStream chance_;
};

void AddGable(Builder& builder, float length, float width, float eaves, float pitch, const Color& tiles,
              const Color& plaster) {
    const float half = width / 2;
    const float slope = half / std::cos(glm::radians(pitch));
    const float rise = half * std::tan(glm::radians(pitch));
    for (const float side : {-1.0f, 1.0f}) {
        builder.Add({length + 1, 0.35f, slope + 0.7f}, {0, eaves + rise / 2 - 0.05f, side * (half / 2 + 0.15f)}, tiles,
                    {side * pitch, 0, 0});
        // The gable, in steps that the roof hides.
        for (int step = 0; step < 4; ++step) {
            const float share = (static_cast<float>(step) + 0.5f) / 4;
            builder.Add({0.5f, rise / 4 + 0.02f, width * (1 - share) - 0.3f},
                        {side * (length / 2 - 0.3f), eaves + rise * share - 0.25f, 0}, plaster);
        }
    }
    builder.Add({length + 1.1f, 0.4f, 0.6f}, {0, eaves + rise + 0.1f, 0}, Mix(tiles, Soot, 0.35f));
    // Courses of tiles, mended here and there.
    constexpr int Courses = 5;
    for (int patch = 0; patch < 2 * Courses * 4; ++patch) {
        const float side = patch % 2 ? 1.0f : -1.0f;
        const float up = (static_cast<float>(patch / 2 % Courses) + 0.5f) / Courses;
        const float wide = (length + 0.9f) / 4;
        const float x = (static_cast<float>(patch / (2 * Courses)) - 1.5f) * wide;
        const Color tone = Mix(tiles, patch % 3 ? Soot : Stone, builder.Between(0.02f, 0.34f));
        builder.Add({wide - 0.06f, 0.16f, slope / Courses - 0.12f},
                    {x, eaves + rise * (1 - up) + 0.22f, side * (half * up + 0.16f)}, tone, {side * (pitch + 3), 0, 0});
    }
}

/// One with a barn at its side, one with a gable over its door, and one with a porch all along the front.
MeshData Dwelling(std::uint32_t seed, const Color& plaster, const Color& tiles) {
    Builder house(seed);
    const std::uint32_t form = seed % 3;
    const float tall = form == 0 ? 4.6f : form == 1 ? 6.4f : 5.4f;
    const float length = form == 0 ? 9.5f : 13.0f;
    for (const float side : {-1.0f, 1.0f}) {
        house.Wall(length, tall, side * 5.2f, false, plaster, false);
        house.Wall(10.4f, tall, side * (length / 2 - 0.3f), true, plaster, false);
    }
    AddGable(house, length, 11.2f, tall, form == 1 ? 44.0f : 36.0f, tiles, plaster);
    house.Add({1.3f, 3.4f, 1.3f}, {2.6f, tall + 3.1f, 1.8f}, Color::Hex(0x9A7A66));
    house.Add({1.6f, 0.3f, 1.6f}, {2.6f, tall + 4.8f, 1.8f}, Stone);
    house.Add({2, 2.9f, 0.4f}, {-2, 1.6f, -5.6f}, Timber);
    if (form == 0) {
        for (MeshVertex& vertex : house.Mesh.Vertices) {
            vertex.Position.x -= 1.7f;
        }
        // Of planks, with a roof that leans on the house.
        house.Add({4.6f, 3, 8.4f}, {4.9f, 1.7f, 0}, Timber);
        for (float z = -3.8f; z < 4; z += 1.1f) {
            house.Add({4.8f, 2.9f, 0.14f}, {4.9f, 1.7f, z}, Mix(Timber, Soot, 0.4f));
        }
        house.Add({5.8f, 0.3f, 9.4f}, {5, 3.7f, 0}, Mix(tiles, Stone, 0.45f), {0, 0, -14});
    } else if (form == 1) {
        house.Add({3.4f, 3, 3}, {2.4f, tall + 1.6f, -3.6f}, plaster);
        house.Add({1.4f, 1.5f, 0.2f}, {2.4f, tall + 1.8f, -5.12f}, Pane);
        for (const float side : {-1.0f, 1.0f}) {
            house.Add({2.5f, 0.3f, 4}, {2.4f + side, tall + 3.6f, -3.6f}, Mix(tiles, Soot, 0.15f), {0, 0, -side * 36});
        }
        house.Add({4, 0.25f, 2.4f}, {-2, 3.4f, -6.4f}, Timber, {-12, 0, 0});
    } else {
        house.Add({12.6f, 0.25f, 2.6f}, {0, 3.5f, -6.5f}, Mix(tiles, Timber, 0.5f), {-14, 0, 0});
        for (float x = -6; x <= 6; x += 3) {
            house.Add({0.3f, 3.1f, 0.3f}, {x, 1.7f, -7.2f}, Timber);
        }
        house.Add({12.4f, 0.35f, 2.2f}, {0, 0.45f, -6.4f}, Mix(Timber, Stone, 0.4f));
    }
    house.Add({13.8f, 0.5f, 11.8f}, {0, 0.15f, 0}, Stone);
    return std::move(house.Mesh);
}

/// What has come down inside of walls: a heap, and beams that lie across it.
void AddDebris(Builder& house, const Vector2& half, float height) {
    for (int heap = 0; heap < 3; ++heap) {
        MeshData mound = MeshData::Sphere(7, 4);
        Roughen(mound, static_cast<std::uint32_t>(house.Between(0, 900)), 0.35f);
        const Vector3 at(house.Between(-0.5f, 0.5f) * half.x, 0, house.Between(-0.5f, 0.5f) * half.y);
        const float size = house.Between(0.7f, 1.2f);
        house.Mesh.Append(mound,
                          Pose(at, Rotation({0, house.Between(0, 360), 0}),
                               Vector3(1.1f * half.x, 1.6f * height, 1.1f * half.y) * size),
                          Mix(Stone, Soot, house.Between(0.2f, 0.7f)));
    }
    for (int beam = 0; beam < 5; ++beam) {
        house.Add(
            {0.35f, 0.35f, house.Between(4, 8)},
            {house.Between(-0.6f, 0.6f) * half.x, height + house.Between(0, 1.2f), house.Between(-0.6f, 0.6f) * half.y},
            Mix(Timber, Soot, 0.5f), {house.Between(8, 40), house.Between(0, 180), 0});
    }
    house.Rubble(12, half);
}

/// All four walls stand, without a roof.
void AddShell(Builder& house, const Color& plaster) {
    house.Add({12.6f, 0.4f, 11.6f}, {0, 0.12f, 0}, Mix(Stone, Soot, 0.3f));
    for (const float side : {-1.0f, 1.0f}) {
        house.Wall(12.4f, 8.5f, side * 5.6f, false, plaster, true);
        house.Wall(11, 8.5f, side * 6, true, plaster, true);
    }
    house.Wall(11, 6, house.Between(-2, 2), true, Mix(plaster, Soot, 0.3f), true);
    house.Add({5.5f, 0.3f, 5}, {house.Between(-3, 3), 3.8f, -2.5f}, Timber, {house.Between(-9, 9), 0, 6});
    AddDebris(house, {5, 4.6f}, 0.6f);
}

/// Two gables, with what is left of the roof between them.
void AddGables(Builder& house, const Color& plaster) {
    constexpr float Width = 9.4f;
    for (const float side : {-1.0f, 1.0f}) {
        house.Wall(Width, 5, side * 6.2f, true, plaster, false);
        house.Wall(12, 4.4f, side * (Width / 2 - 0.3f), false, plaster, true);
        const int steps = side < 0 ? 5 : 3;
        for (int step = 0; step < steps; ++step) {
            const float share = (static_cast<float>(step) + 0.4f) / 5;
            house.Add({0.6f, 0.96f, Width * (1 - share)}, {side * 6.2f, 5.45f + 0.94f * static_cast<float>(step), 0},
                      Mix(plaster, Soot, house.Between(0, 0.3f)));
        }
    }
    house.Add({1.5f, 10.4f, 1.5f}, {-5.4f, 5.2f, 0.4f}, Mix(Color::Hex(0x9A7A66), Soot, 0.25f));
    // Rafters still lean on the higher gable, and a few tiles on them.
    for (const float x : {-5.2f, -3.6f, -2.0f}) {
        for (const float side : {-1.0f, 1.0f}) {
            house.Add({0.3f, 0.3f, 6.4f}, {x, 7.2f, side * 2.4f}, Mix(Timber, Soot, 0.45f), {side * 44, 0, 0});
        }
    }
    house.Add({4.4f, 0.3f, 4}, {-3.7f, 6.7f, -3}, Mix(Roofs[0], Soot, 0.4f), {-44, 0, 0});
    house.Add({5, 0.3f, 4.6f}, {2.6f, 2, 1}, Mix(Roofs[0], Soot, 0.5f), {16, 25, -12});
    AddDebris(house, {5.4f, 3.8f}, 1.1f);
}

/// One corner of a high house; the rest lies around it.
void AddCorner(Builder& house, const Color& plaster) {
    constexpr float Storey = 3.4f;
    for (int part = 0; part < 7; ++part) {
        const float off = 1.5f * static_cast<float>(part);
        const float tall = std::max(10.6f - 1.25f * static_cast<float>(part) - house.Between(0, 1.6f), 1.2f);
        const Color color = Mix(plaster, Soot, house.Between(0, 0.35f));
        house.Add({1.52f, tall, 0.6f}, {-5.2f + off, tall / 2, 5}, color);
        house.Add({0.6f, tall * 0.9f, 1.52f}, {-5.7f, tall * 0.45f, 4.6f - off}, color);
        for (float sill = 1.3f; part % 2 == 1 && sill + 1.8f < 0.9f * tall; sill += Storey) {
            house.Add({0.95f, 1.5f, 0.75f}, {-5.2f + off, sill + 0.75f, 5}, Pane);
            house.Add({0.75f, 1.5f, 0.95f}, {-5.7f, sill + 0.75f, 4.6f - off}, Pane);
        }
    }
    for (const float floor : {Storey, 2 * Storey}) {
        const float reach = floor > Storey ? 3.2f : 5.4f;
        house.Add({reach, 0.35f, reach}, {-5.5f + reach / 2, floor, 4.8f - reach / 2}, Mix(Timber, Stone, 0.3f));
    }
    house.Wall(6, 2.6f, -5, false, plaster, true);
    house.Wall(5, 2.6f, 5.6f, true, plaster, true);
    AddDebris(house, {5.6f, 4.8f}, 1.3f);
}

/// Burnt down around its chimney.
void AddHearth(Builder& house, const Color& plaster) {
    const Color brick = Mix(Color::Hex(0x9A7A66), Soot, 0.3f);
    house.Add({3.4f, 3, 1.8f}, {0.6f, 1.5f, 0.4f}, brick);
    house.Add({1.9f, 10, 1.6f}, {0.6f, 5, 0.4f}, brick);
    house.Add({2.2f, 0.4f, 1.9f}, {0.6f, 9.4f, 0.4f}, Mix(brick, Soot, 0.5f));
    house.Add({1.6f, 1.6f, 0.3f}, {0.6f, 1, -0.5f}, Soot);
    const Color sooty = Mix(plaster, Soot, 0.35f);
    for (const float side : {-1.0f, 1.0f}) {
        house.Wall(11.6f, 3.4f, side * 4.6f, false, sooty, true);
        house.Wall(9, 4.6f, side * 5.8f, true, sooty, true);
    }
    // Charred posts, where the frame was.
    for (int post = 0; post < 6; ++post) {
        const float tall = house.Between(2.5f, 6.5f);
        house.Add({0.45f, tall, 0.45f}, {-5 + 2 * static_cast<float>(post), tall / 2, post % 2 ? 3.9f : -3.9f}, Soot,
                  {house.Between(-9, 9), 0, house.Between(-9, 9)});
    }
    AddDebris(house, {5, 3.8f}, 0.8f);
}

}  // namespace

MeshData House(std::uint32_t seed) {
    return Dwelling(seed, Plasters[seed % 4], Roofs[(seed / 2 + 1) % 4]);
}

MeshData SnowHouse(std::uint32_t seed) {
    return Dwelling(seed, Mix(Timber, Stone, 0.2f + 0.2f * static_cast<float>(seed % 3)), Color::Hex(0xE6EDF4));
}

MeshData BurntHouse(std::uint32_t seed) {
    return Dwelling(seed, Mix(Plasters[seed % 4], Soot, 0.5f), Mix(Soot, Roofs[2], 0.2f));
}

MeshData Adobe(std::uint32_t seed) {
    constexpr Color Mud = Color::Hex(0xC49A6C);
    constexpr Color Pale = Color::Hex(0xDDBE92);
    Builder house(seed + 600);
    const auto block = [&](const Vector2& size, const Vector2& at, float height) {
        const Color mud = Mix(Mud, Pale, house.Between(0, 1));
        house.Add({size.x, height, size.y}, {at.x, height / 2, at.y}, mud);
        for (const float side : {-1.0f, 1.0f}) {
            house.Add({size.x + 0.2f, 0.9f, 0.6f}, {at.x, height + 0.3f, at.y + side * (size.y / 2 - 0.2f)}, mud);
            house.Add({0.6f, 0.9f, size.y + 0.2f}, {at.x + side * (size.x / 2 - 0.2f), height + 0.3f, at.y}, mud);
            // Beams carry the roof, and stick out of the wall.
            for (float x = 1.2f - size.x / 2; x < size.x / 2; x += 1.7f) {
                house.Add({0.3f, 0.3f, 0.7f}, {at.x + x, height - 0.5f, at.y + side * (size.y / 2 + 0.2f)}, Timber);
            }
            for (float x = 2 - size.x / 2; x < size.x / 2 - 1; x += 3.4f) {
                house.Add({0.9f, 1.2f, 0.2f}, {at.x + x, 0.55f * height, at.y + side * (size.y / 2 + 0.02f)}, Pane);
            }
            for (float z = 1.8f - size.y / 2; z < size.y / 2 - 1; z += 3.4f) {
                house.Add({0.2f, 1.2f, 0.9f}, {at.x + side * (size.x / 2 + 0.02f), 0.55f * height, at.y + z}, Pane);
            }
        }
    };
    const float side = seed % 2 ? 1.0f : -1.0f;
    block({9.5f, 11}, {side * 2.4f, 0.5f}, 5.2f);
    block({6, 7.5f}, {side * -4.2f, 2.5f}, 3.8f);
    block({5, 5}, {side * 4, 2.6f}, seed % 3 == 1 ? 9.0f : 7.6f);
    // A walled yard with an awning.
    house.Add({6.4f, 1.7f, 0.5f}, {side * -4, 0.85f, -5.4f}, Mud);
    house.Add({0.5f, 1.7f, 4.4f}, {side * -7, 0.85f, -3.4f}, Mud);
    house.Add({3.6f, 0.15f, 3}, {side * -3.8f, 2.8f, -2.8f}, seed % 3 ? Color::Hex(0xA85F3F) : Color::Hex(0x5F7F86),
              {-9, 0, 0});
    house.Add({1.5f, 2.5f, 0.3f}, {side * 2.4f, 1.3f, -5.05f}, Timber);
    return std::move(house.Mesh);
}

MeshData RuinedHouse(std::uint32_t seed) {
    constexpr void (*Forms[])(Builder&, const Color&) = {AddShell, AddGables, AddCorner, AddHearth};
    Builder house(seed + 100);
    Forms[seed % std::size(Forms)](house, Plasters[(seed + seed / 4) % 4]);
    return std::move(house.Mesh);
}

MeshData Garrison(std::uint32_t seed) {
    Builder house(seed + 200);
    house.Add({18, 0.5f, 18}, {0, 0.15f, 0}, Stone);
    for (const float side : {-1.0f, 1.0f}) {
        house.Wall(16, 8, side * 7.4f, false, Military, false);
        house.Wall(15, 8, side * 7.7f, true, Military, false);
        house.Add({17, 1.1f, 0.7f}, {0, 8.9f, side * 7.9f}, Stone);
        house.Add({0.7f, 1.1f, 16}, {side * 8.2f, 8.9f, 0}, Stone);
    }
    house.Add({16, 0.6f, 15.6f}, {0, 8.1f, 0}, Color::Hex(0x6F6D68));
    house.Add({4.5f, 2.6f, 4.5f}, {-4, 9.6f, 3.5f}, Military);
    house.Add({2.5f, 1.4f, 2.5f}, {4, 9, -3}, Color::Hex(0x5C6066));
    house.Add({3.6f, 3.6f, 0.5f}, {0, 1.9f, -7.7f}, Color::Hex(0x4A4F49));
    house.Add({0.15f, 3, 0.15f}, {5.5f, 10, 5.5f}, Soot);
    return std::move(house.Mesh);
}

MeshData RuinedGarrison(std::uint32_t seed) {
    Builder house(seed + 300);
    house.Add({18, 0.4f, 18}, {0, 0.12f, 0}, Mix(Stone, Soot, 0.3f));
    for (const float side : {-1.0f, 1.0f}) {
        house.Wall(16, 11, side * 7.4f, false, Military, true);
        house.Wall(15, 11, side * 7.7f, true, Military, true);
    }
    house.Wall(14, 8, -1.5f, true, Mix(Military, Soot, 0.25f), true);
    house.Add({8, 0.6f, 8}, {3.6f, 4.6f, 3.2f}, Stone, {0, 0, -7});
    house.Add({7, 0.5f, 6}, {-3.8f, 1.7f, -2.5f}, Stone, {14, 20, 18});
    house.Rubble(26, {8.5f, 8.5f});
    return std::move(house.Mesh);
}

MeshData Hangar(bool ruined) {
    Builder hangar(ruined ? 401 : 400);
    const Color sheet = ruined ? Color::Hex(0x86796A) : Color::Hex(0x8C979B);
    constexpr int Strips = 9;
    hangar.Add({18, 0.4f, 14}, {0, 0.1f, 0}, Stone);
    for (int strip = 0; strip < Strips; ++strip) {
        const float angle = (static_cast<float>(strip) + 0.5f) * 180 / Strips;
        const Vector2 at(std::cos(glm::radians(angle)) * 6.4f, std::sin(glm::radians(angle)) * 9);
        const float steep =
            glm::degrees(std::atan2(std::cos(glm::radians(angle)) * 9, std::sin(glm::radians(angle)) * 6.4f));
        for (int bay = 0; bay < 4; ++bay) {
            if (ruined && hangar.Between(0, 1) < 0.34f) {
                continue;
            }
            hangar.Add({4.3f, 0.3f, 3.4f}, {-6.5f + 4.33f * static_cast<float>(bay), at.y, at.x},
                       Mix(sheet, ruined ? Color::Hex(0x7A4B33) : Stone, hangar.Between(0, 0.35f)), {steep, 0, 0});
        }
    }
    if (ruined) {
        hangar.Rubble(14, {8, 6});
    } else {
        hangar.Add({0.4f, 6.4f, 9}, {-8.3f, 3.4f, 0}, Color::Hex(0x5F6A6E));
        hangar.Add({0.4f, 6.8f, 11}, {8.3f, 3.4f, 0}, Mix(sheet, Stone, 0.5f));
    }
    return std::move(hangar.Mesh);
}

MeshData ControlTower(bool ruined) {
    Builder tower(500);
    tower.Add({10, 3.4f, 10}, {0, 1.6f, 0}, Color::Hex(0xB5B2A6));
    tower.Add({10.4f, 0.4f, 10.4f}, {0, 3.4f, 0}, Stone);
    Matrix4 cab = Pose({1, 11, 1}, Rotation({0, 22.5f, 0}));
    if (ruined) {
        for (const float side : {-2.0f, 2.0f}) {
            tower.Wall(4.4f, 10, side, false, Color::Hex(0xC2BEB0), true);
            tower.Wall(4.4f, 10, side, true, Color::Hex(0xC2BEB0), true);
        }
        // It has fallen beside its shaft.
        cab = Pose({3.4f, 5.2f, -2.8f}, Rotation({-70, 0, 25}));
        tower.Rubble(14, {6, 6});
    } else {
        tower.Add({4.4f, 6.4f, 4.4f}, {1, 6.4f, 1}, Color::Hex(0xC2BEB0));
        tower.Add({0.15f, 2, 0.15f}, {2, 13.4f, 2}, Soot);
    }
    tower.Mesh.Append(MeshData::Cylinder(8, 1.25f), cab * Pose({}, Rotation({}), {6.4f, 1.2f, 6.4f}), Pane);
    tower.Mesh.Append(MeshData::Cylinder(8), cab * Pose({0, -1.2f, 0}, Rotation({}), {7, 0.25f, 7}), Stone);
    tower.Mesh.Append(MeshData::Cylinder(8, 0.6f), cab * Pose({0, 1.5f, 0}, Rotation({}), {8.8f, 0.35f, 8.8f}),
                      Color::Hex(0xA6553A));
    tower.Add({2, 2.4f, 0.3f}, {-2, 1.4f, -5.05f}, Timber);
    return std::move(tower.Mesh);
}

}  // namespace Ordovan::Content
