/*
 * Builds a small battlefield for show and keeps it moving. The constructor paints the ground, lays
 * the river, scatters trees, rocks and grass, and sets up a base and seven circling tanks; from
 * then on Update poses the tanks and sets the lights from the time and the darkness it is given.
 * The course of the river and of the road are functions that painting, water and planting share,
 * so that they fit together. Chance comes from fixed seeds, so the field looks the same each time.
 */
#include "Battlefield.h"

#include <numbers>

#include "Base/PerlinNoise.h"
#include "Base/RandomStream.h"
#include "Content/ModelLibrary.h"
#include "Engine/Render/Components/InstancedRenderer.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Render/Components/ParticleEmitter.h"
#include "Terrain.h"

namespace Ordovan::Gallery {

using namespace Engine;

namespace {

// The side of the square ground. Only the middle 0.4 of it, 256 units, is painted.
constexpr float GroundSize = 640;
constexpr float Turn = 2 * std::numbers::pi_v<float>;
constexpr Color Blue = Color::Hex(0x3F74B5);
constexpr Color Red = Color::Hex(0xB4452F);
constexpr Color Khaki = Color::Hex(0x8A8458);

// Rises from 0 at low to 1 at high, level at both ends, and stays there beyond them. Smooth(0.3,
// 0.7, 0.4) has t = 0.25 and gives about 0.16. Low and high must differ.
float Smooth(float low, float high, float value) {
    const float t = std::clamp((value - low) / (high - low), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

// The z of the river's middle, which swings between 33 and 47. Water, banks and trees follow it,
// so a change here moves them all.
float RiverMiddle(float x) {
    return 40 + std::sin(x * 0.045f) * 7;
}

/// 0 off the road, 1 on it.
float Road(const Vector2& at) {
    // The road's middle lies at z = wave - 12, so between -16 and -8. It is full up to 1.8 from
    // there and gone at 4.2.
    const float wave = std::sin(at.x * 0.05f) * 4;
    return 1 - Smooth(1.8f, 4.2f, std::abs(at.y + 12 - wave));
}

// Takes x and z on the field. The numbers added inside the noise shift the patterns against each
// other, so that grass, grain and worn spots don't coincide.
Color GroundAt(const Vector2& at) {
    const float broad = PerlinNoise(at.x / 23, at.y / 23);
    const float fine = PerlinNoise(at.x / 4.1f + 40, at.y / 4.1f);
    const Color grass = Mix(Color::Hex(0x71863F), Color::Hex(0x9AA457), Smooth(0.3f, 0.7f, broad) * 0.7f + fine * 0.3f);
    const Color dirt = Mix(Color::Hex(0x9C8159), Color::Hex(0xBBA074), fine);
    // Fine noise pushes the edge to and fro, so that it looks ragged. Dirt is full up to about 6.5
    // from the middle and fades out round 12, well past the water's edge at 7.5.
    const float bank = 1 - Smooth(6.5f, 12, std::abs(at.y - RiverMiddle(at.x)) + (fine - 0.5f) * 5);
    // The same centre that the trees keep away from; the houses stand round it.
    const float base = 1 - Smooth(13, 19, glm::distance(at, {-22, 8}) + (fine - 0.5f) * 7);
    const float worn = Smooth(0.62f, 0.72f, PerlinNoise(at.x / 11 + 70, at.y / 11));
    // The strongest wins, rather than the sum, so that a road across a bank doesn't go beyond full
    // dirt.
    return Mix(grass, dirt, std::max({Road(at), bank, base * 0.85f, worn * 0.5f}));
}

}  // namespace

Battlefield::Battlefield(Scene& scene) : Page(scene, "Battlefield") {
    ground_.Highlights = false;
    PaintGround();
    DigRiver();
    PlantTrees();
    BuildBase();
    SendTanks();
}

void Battlefield::PaintGround() {
    constexpr int Texels = 1024;
    std::vector<std::uint8_t> pixels;
    pixels.reserve(Texels * Texels * 4);
    for (int row = 0; row < Texels; ++row) {
        for (int column = 0; column < Texels; ++column) {
            // Column 0 lies at x = -0.5 * 640 * 0.4 = -128 and the last one just short of 128,
            // which makes four texels to a unit. Rows run along z in the same way.
            const Color color =
                GroundAt((Vector2(column, row) / static_cast<float>(Texels) - 0.5f) * GroundSize * 0.4f);
            for (const float channel : {color.R, color.G, color.B, 1.0f}) {
                pixels.push_back(static_cast<std::uint8_t>(channel * 255));
            }
        }
    }
    ground_.BaseMap = Assets.Keep(
        "Ground",
        TextureDescription{
            .Width = Texels, .Height = Texels, .Filter = TextureFilter::Trilinear, .Mipmaps = true, .Anisotropy = 4},
        pixels);
    // Fits the picture to the middle 0.4 of the ground: 1 / 0.4 = 2.5, and (1 - 2.5) / 2 = -0.75.
    // A coordinate of 0.3 thus becomes 0 and 0.7 becomes 1. The 0.4 in the loop above and these
    // two must change together.
    ground_.Tiling = Vector2(2.5f);
    ground_.Offset = Vector2(-0.75f);
    RandomStream chance(77);
    std::vector<std::uint8_t> grain;
    for (int i = 0; i < 256 * 256; ++i) {
        const Vector2 at = Vector2(i % 256, i / 256) / 256.0f;
        // Whole waves on all sides, so that it repeats without a seam.
        const float wave = std::sin(at.x * 2 * Turn) * std::sin(at.y * 3 * Turn) * 0.06f;
        // Together with the wave, the grey stays between about 0.37 and 0.63, so it can't overflow
        // its byte.
        const float speck = static_cast<float>(chance.Fraction()) - 0.5f;
        const auto grey = static_cast<std::uint8_t>(255 * (0.5f + wave + speck * 0.14f));
        grain.insert(grain.end(), {grey, grey, grey, 255});
    }
    ground_.DetailMap = Assets.Keep(
        "Grain",
        TextureDescription{
            .Width = 256, .Height = 256, .Filter = TextureFilter::Trilinear, .Mipmaps = true, .Repeat = true},
        grain);
    // One repeat for every 24 units of ground.
    ground_.DetailTiling = Vector2(GroundSize / 24);
    Root.AddChild("Ground").Add<MeshRenderer>(Assets.Keep("Ground", Terrain(GroundSize, 96)), ground_).Shadows =
        ShadowCasting::Off;
}

void Battlefield::DigRiver() {
    constexpr int Width = 256;
    constexpr int Height = 64;
    // The shore map covers 240 by 44 units round z = 40, wide enough for all bends of the river.
    const Vector2 size(240, 44);
    std::vector<std::uint8_t> shore;
    for (int row = 0; row < Height; ++row) {
        for (int column = 0; column < Width; ++column) {
            const Vector2 at = (Vector2(column, row) / Vector2(Width, Height) - 0.5f) * size + Vector2(0, 40);
            // How far inside the water a point lies: 7.5 in the middle, 0 at the edge, negative on
            // land.
            const float inside = 7.5f - std::abs(at.y - RiverMiddle(at.x));
            // Takes -4 to 14 as 0 to 1, so that the map goes on a little over the land. The edge
            // is stored as 56 and the middle of the river as 162.
            shore.push_back(static_cast<std::uint8_t>(std::clamp((inside + 4) / 18, 0.0f, 1.0f) * 255));
            shore.push_back(static_cast<std::uint8_t>(PerlinNoise(at.x / 6, at.y / 6) * 255));
            shore.insert(shore.end(), {0, 255});
        }
    }
    // The channels are measures and not colours, so they must not be converted as colours.
    water_.ShoreMap = Assets.Keep("Shore", TextureDescription{.Width = Width, .Height = Height, .Srgb = false}, shore);
    MeshData river;
    constexpr int Steps = 60;
    // A strip of 61 pairs of points, 4 units apart, one on each bank.
    for (int step = 0; step <= Steps; ++step) {
        const float x = (static_cast<float>(step) / Steps - 0.5f) * size.x;
        for (const float side : {-7.5f, 7.5f}) {
            const float z = RiverMiddle(x) + side;
            // The texture coordinates undo the sum that placed the map's texels, so each point
            // finds its own shore value. Size and the 40 must be the same in both.
            river.Vertices.push_back({{x, 0.06f, z}, {0, 1, 0}, Vector2(x, z - 40) / size + 0.5f});
        }
        if (step > 0) {
            // The first point of this pair. Two triangles join it to the pair before: step 1 gives
            // 0, 1, 2 and 2, 1, 3.
            const auto at = static_cast<std::uint32_t>(step * 2);
            river.Indices.insert(river.Indices.end(), {at - 2, at - 1, at, at, at - 1, at + 1});
        }
    }
    Root.AddChild("River").Add<MeshRenderer>(Assets.Keep("River", std::move(river)), water_);
}

void Battlefield::PlantTrees() {
    // One stream for all kinds, in turn. Another count or order for one kind moves every kind
    // planted after it.
    RandomStream chance(2024);
    const auto between = [&](float low, float high) {
        return glm::mix(low, high, static_cast<float>(chance.Fraction()));
    };
    const auto plant = [&](const std::string& name, int count, float low, float high, bool everywhere) {
        std::vector<Matrix4> poses;
        Bounds box;
        // Tries places until enough of them fit. The conditions must leave room, or this never
        // ends.
        while (static_cast<int>(poses.size()) < count) {
            const float x = between(-115, 115);
            const float z = between(-100, 100);
            const float size = between(low, high);
            const float turn = between(0, 360);
            const bool wood = PerlinNoise(x / 19 + 5, z / 19 + 3) > 0.56f;
            // Keeps 11 from the river's middle, which is 3.5 from the water, and stays off the
            // road and out of the base.
            const bool free = std::abs(z - RiverMiddle(x)) > 11 && Road({x, z}) < 0.05f &&
                              glm::distance(Vector2(x, z), {-22, 8}) > 21;
            // Grass may stand wherever it is free. The others need a wood, which is where the
            // broad noise is high, and leave a clearing of 18 round the middle of the field.
            if (free && (everywhere || (wood && glm::length(Vector2(x, z)) > 18))) {
                poses.push_back(Pose({x, 0, z}, Rotation({0, turn, 0}), Vector3(size)));
                // All plants of a kind share one box, so it must enclose every one of them, with
                // room for its width and height.
                box.Grow(Bounds{{x - 4, 0, z - 4}, {x + 4, 9, z + 4}});
            }
        }
        const Content::Model& model = *Content::FindModel(name);
        auto& renderer = Root.AddChild(name).Add<InstancedRenderer>(model.Shape(), model.Cover());
        renderer.SetPoses(poses, box);
        if (everywhere) {
            renderer.Shadows = ShadowCasting::Off;
        }
    };
    for (const char* kind : {"0", "1", "2"}) {
        plant(std::string("Pine_") + kind, 150, 0.75f, 1.4f, false);
        plant(std::string("Oak_") + kind, 90, 0.8f, 1.35f, false);
        plant(std::string("Rock_temperate_") + kind, 60, 0.7f, 2.6f, false);
    }
    plant("Grass_temperate", 1500, 0.6f, 1.1f, true);
}

// The place is relative to the node, so the lamp goes along when a tank drives. The intensity is
// only noted: Update sets it, and finds it by the lamp's index, so both lists must grow together.
void Battlefield::AddLamp(Node& node, const Vector3& at, const Color& tint, float range, float intensity) {
    Node& holder = node.AddChild("Lamp");
    holder.SetLocalPosition(at);
    auto& lamp = holder.Add<Light>(LightKind::Point);
    lamp.Tint = tint;
    lamp.Range = range;
    lamps_.push_back(&lamp);
    brightness_.push_back(intensity);
}

void Battlefield::BuildBase() {
    // The return type is spelled out because a lambda would otherwise return the node by value.
    const auto build = [&](const char* name, const Vector3& at, float yaw) -> Node& {
        Node& house = Send(name, Blue);
        house.SetLocalPose(at, Rotation({0, yaw, 0}));
        // Kept for Update, which makes it glow at night and doesn't ask whether it was found.
        windows_.push_back(house.FindBelow<MeshRenderer>());
        return house;
    };
    AddLamp(build("Barracks", {-30, 0, 14}, 20), {0, 4.4f, -6.2f}, Color::Hex(0xFFC98A), 17, 9);
    AddLamp(build("PowerPlant", {-12, 0, 18}, -15), {0, 4.4f, -6.2f}, Color::Hex(0xFFC98A), 17, 9);
    AddLamp(build("CommunicationsCenter", {-34, 0, -5}, 75), {0, 4.4f, -6.2f}, Color::Hex(0xFFC98A), 17, 9);
    AddLamp(build("GuardTower", {-14, 0, 3}, 0), {0, 8.6f, 0}, Color::Hex(0xFFB25E), 22, 12);
    for (int man = 0; man < 12; ++man) {
        // Four to a row, in three rows: man 6 is in column 2 of row 1 and stands at x = -0.2, z =
        // -0.9.
        const float column = static_cast<float>(man % 4);
        const float row = static_cast<float>(man / 4);
        Node& soldier = Send("Minigunner", Blue);
        soldier.SetLocalPose({-4 + column * 1.9f, 0, -3 + row * 2.1f}, Rotation({0, 150 + column * 4, 0}));
    }
}

Node& Battlefield::Send(const char* name, const Color& team) {
    // Smaller than in the game, to fit a corner of it.
    constexpr float Size = 0.62f;
    Node& place = Root.AddChild(name);
    // Only the model within is made smaller. The node that is returned keeps its full scale, so
    // places of lamps, dust and rings on it are in units of the field.
    Node& model = Content::FindModel(name)->Place(place);
    model.SetLocalScale(Vector3(Size));
    Content::PaintTeam(model, team);
    return place;
}

void Battlefield::SendTanks() {
    MeshData band;
    // 48 steps make a full turn, so the last pair of points lies on the first and closes the ring.
    // It has a radius of 1 and is scaled where it is used.
    for (int corner = 0; corner <= 48; ++corner) {
        const float angle = static_cast<float>(corner) / 24 * std::numbers::pi_v<float>;
        const Vector3 out(std::cos(angle), 0, std::sin(angle));
        band.Vertices.push_back({out, {0, 1, 0}});
        band.Vertices.push_back({out * 0.88f, {0, 1, 0}});
        if (corner > 0) {
            const auto at = static_cast<std::uint32_t>(corner * 2);
            band.Indices.insert(band.Indices.end(), {at - 2, at - 1, at, at, at - 1, at + 1});
        }
    }
    ring_.SetBlend(BlendMode::Alpha);
    ring_.Queue = 3010;
    Mesh& circle = Assets.Keep("Ring", std::move(band));
    for (int i = 0; i < 7; ++i) {
        // Tanks 2 and 5 are red, 1 and 3 khaki, and 0, 4 and 6 blue.
        const Color team = i % 3 == 2 ? Red : (i % 2 ? Khaki : Blue);
        Node& body = Send("MediumTank", team);
        Node& dust = body.AddChild("Dust");
        // Tanks drive towards their own -z, so this is behind them, and the lamp further down is
        // in front.
        dust.SetLocalPose({0, 0.2f, 2}, Rotation({-90, 0, 0}));
        dust.Add<ParticleEmitter>(ParticleSettings{.PlayOnStart = true,
                                                   .Rate = 14,
                                                   .InWorldSpace = true,
                                                   .Shape = EmitterShape::Sphere,
                                                   .ShapeRadius = 0.9f,
                                                   .Lifetime = {0.8f, 1.6f},
                                                   .Speed = {0.2f, 0.9f},
                                                   .Size = {1.0f, 2.2f},
                                                   .Spin = {0, 360},
                                                   .Tint = Color::Hex(0xB9A27C, 0.28f),
                                                   .Gravity = -0.05f,
                                                   .OverLife = {{{0, {1, 1, 1, 0}}, {0.2f, {}}, {1, {1, 1, 1, 0}}}},
                                                   .EndSize = 2.2f});
        // The first three look selected. They share one mesh.
        if (i < 3) {
            Node& mark = body.AddChild("Ring");
            mark.SetLocalPose({0, 0.06f, 0}, Rotation({}));
            mark.SetLocalScale(Vector3(2.9f));
            auto& shown = mark.Add<MeshRenderer>(circle, ring_);
            shown.SetTint(Color{80 / 255.0f, 1, 120 / 255.0f, 0.65f});
            shown.Shadows = ShadowCasting::Off;
        }
        AddLamp(body, {0, 1.6f, -4.5f}, Color::Hex(0xFFE9BE), 11, 6);
        // Radii from 9 to 36.6, so that each tank has its own track, and starting angles 1.1
        // radians apart. Update uses the turret unchecked, so the path must match the model.
        tanks_.push_back({&body, body.FindChild("MediumTank/Turret"), 9.0f + 4.6f * static_cast<float>(i),
                          static_cast<float>(i) * 1.1f});
    }
}

// Everything follows from the arguments and nothing is added up, so any moment can be shown in any
// order. Night runs from 0, with lamps and windows dark, to 1.
void Battlefield::Update(double now, float night) {
    const auto time = static_cast<float>(now);
    for (const Tank& tank : tanks_) {
        // Divided by the radius, so that all tanks drive equally fast at most, 2.2 units a second.
        // The innermost one needs about 26 seconds for a round.
        const float angle = tank.Phase + time * 2.2f / tank.Radius;
        const Vector3 at(8 + std::cos(angle) * tank.Radius, 0, -14 + std::sin(angle) * tank.Radius * 0.55f);
        // The derivative of the place above without the radius, which doesn't change the
        // direction. The 0.55 that flattens the track must be the same in both, or the tanks would
        // slide sideways.
        const Vector3 way(-std::sin(angle), 0, std::cos(angle) * 0.55f);
        // At yaw 0 a tank looks along -z, hence the signs. At angle 0 it drives along +z, which
        // gives 180 degrees.
        tank.Body->SetLocalPose(at, Rotation({0, glm::degrees(std::atan2(-way.x, -way.z)), 0}));
        // Swings 40 degrees to either side of the hull, each tank at its own point of the swing.
        tank.Turret->SetLocalRotation(Rotation({0, 40 * std::sin(time * 0.5f + tank.Phase * 3), 0}));
    }
    for (std::size_t i = 0; i < lamps_.size(); ++i) {
        lamps_[i]->Intensity = brightness_[i] * night;
    }
    for (MeshRenderer* window : windows_) {
        window->SetGlow(Mix(Color{0, 0, 0}, Color{2.6f, 1.7f, 0.8f}, night));
    }
}

}  // namespace Ordovan::Gallery
