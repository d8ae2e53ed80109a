/*
 * Fills one page with a table of samples: a row of shapes, two rows of spheres with rising
 * smoothness, glowing cubes, and one object for each way a surface can treat light. The
 * constructor builds everything once through Show, which hangs a node under Root and keeps its
 * surface in Assets. Nodes that should spin are also noted in turning_, and Update does nothing
 * but turn those. Textures are computed pixel by pixel by the free function Paint.
 */
#include "Materials.h"

#include "Base/PerlinNoise.h"
#include "Engine/Render/Components/MeshRenderer.h"

namespace Ordovan::Gallery {

using namespace Engine;

namespace {

Surface Solid(const Color& color, float smoothness = 0.3f, float metallic = 0) {
    Surface surface(MaterialRole::Lit);
    surface.BaseColor = color;
    surface.Smoothness = smoothness;
    surface.Metallic = metallic;
    return surface;
}

// Fills a square image row by row with four bytes a pixel. colorAt gets the middle of the pixel as
// a share of the size: with size 64, pixel 65 is column 1 of row 1 and is asked at 1.5 / 64, about
// 0.023. Channels are clamped before the conversion, because a float outside the range of a byte
// has no defined result there; 0.5 becomes 127, as the fraction is cut off.
std::vector<std::uint8_t> Paint(int size, const auto& colorAt) {
    std::vector<std::uint8_t> pixels;
    for (int i = 0; i < size * size; ++i) {
        const Color color = colorAt((Vector2(i % size, i / size) + 0.5f) / static_cast<float>(size));
        for (const float channel : {color.R, color.G, color.B, color.A}) {
            pixels.push_back(static_cast<std::uint8_t>(std::clamp(channel, 0.0f, 1.0f) * 255));
        }
    }
    return pixels;
}

}  // namespace

Materials::Materials(Scene& scene) : Page(scene, "Shapes and materials") {
    Distance = 25;
    // The slab is 1 high and its middle lies at -0.5, which puts its top at height 0. The heights
    // of the other samples count from there.
    Node& table = Show({0, -0.5f, 0}, Assets.Keep("Table", MeshData::BeveledCube({26, 1, 19}, 0.15f)),
                       Solid(Color::Hex(0xB9AD98), 0.2f));
    table.SetLocalScale(Vector3(1));
    ShowShapes();
    ShowFinishes();
    ShowRoles();
}

// Size scales the shape evenly about its own origin, so callers have to raise it themselves to
// make it rest on the table.
Node& Materials::Show(const Vector3& at, Mesh& shape, const Surface& surface, float size) {
    Node& node = Root.AddChild(shape.Name());
    node.SetLocalPosition(at);
    node.SetLocalScale(Vector3(size));
    node.Add<MeshRenderer>(shape, Assets.Keep("Sample", surface));
    return node;
}

void Materials::ShowShapes() {
    const Surface clay = Solid(Color::Hex(0xC96B4A));
    Mesh* shapes[] = {&Mesh::Cube(),
                      &Mesh::Sphere(),
                      &Mesh::Cylinder(),
                      &Mesh::Capsule(),
                      &Assets.Keep("Beveled", MeshData::BeveledCube(Vector3(1), 0.14f)),
                      &Assets.Keep("Cone", MeshData::Cylinder(18, 0))};
    float x = -10;
    for (Mesh* shape : shapes) {
        // Lifts the shape by its scaled depth below the origin, so that it stands on the table
        // wherever its origin lies: a lowest point of -0.5 gives 0.9.
        const float lift = -shape->LocalBounds().Min.y * 1.8f;
        turning_.push_back(&Show({x, lift, 6.2f}, *shape, clay, 1.8f));
        x += 4;
    }
}

void Materials::ShowFinishes() {
    for (int step = 0; step < 7; ++step) {
        // Runs from 0 to 1 over the seven steps, both ends included, while x goes from -10.5 to
        // 2.1. The two rows differ in colour and in being metallic or not.
        const float share = static_cast<float>(step) / 6;
        const float x = -10.5f + 2.1f * static_cast<float>(step);
        Show({x, 0.8f, 2.4f}, Mesh::Sphere(), Solid(Color::Hex(0x3E7CB8), share), 1.6f);
        Show({x, 0.8f, -0.2f}, Mesh::Sphere(), Solid(Color::Hex(0xE0B76A), share, 1), 1.6f);
    }
    Surface glowing = Solid(Color::Hex(0x2B2B2B));
    for (const Color& glow : {Color{3.2f, 0.7f, 0.2f}, Color{0.3f, 2.4f, 0.9f}, Color{0.4f, 1.1f, 3.4f}}) {
        glowing.Emission = glow;
        // The place comes from the glow itself: blue pushes a cube along x, green along z. The
        // first, with blue 0.2 and green 0.7, lands at x 5.8 and z 0.85. Changing a colour
        // therefore also moves its cube.
        turning_.push_back(&Show({5.5f + glow.B * 1.5f, 0.8f, 1.2f - glow.G * 0.5f}, Mesh::Cube(), glowing, 1));
    }
}

void Materials::ShowRoles() {
    // A mark that lies on the table and takes its light.
    Surface scorch(MaterialRole::Decal);
    // The noise shifts the rim, so the spot gets a ragged edge. Where noise is 0.5 the rim lies at
    // 0.8 of the half width; a point at 0.4 then has a rim value of 0.5 and an alpha of 0.65.
    // Alpha reaches 0 at the rim and stops at 0.9 towards the middle.
    scorch.BaseMap = Assets.Keep("Scorch", TextureDescription{.Width = 128, .Height = 128, .Mipmaps = true},
                                 Paint(128, [](const Vector2& at) {
                                     const float noise = PerlinNoise(at.x * 7, at.y * 7);
                                     const float rim = glm::length(at * 2.0f - 1.0f) / (0.55f + 0.5f * noise);
                                     return Color{0.05f, 0.045f, 0.04f, std::clamp(1.3f - rim * 1.3f, 0.0f, 0.9f)};
                                 }));
    // Lies 0.02 above the table, since two surfaces at the same height would flicker. The quad
    // stands upright by itself and is turned to lie flat.
    Node& mark = Show({-9, 0.02f, -5}, Mesh::Quad(), scorch, 5);
    mark.SetLocalRotation(Rotation({90, 0, 0}));

    Node& pond = Show({-2.4f, 0.05f, -5}, Mesh::Plane(), Surface(MaterialRole::Water), 0.52f);
    Surface& water = *pond.Find<MeshRenderer>()->Surface;
    // Red grows from the nearest border inwards, from almost 0 to about 0.57 in the middle, and
    // green holds noise. These are measures and not colours, hence no sRGB conversion.
    water.ShoreMap = Assets.Keep("Pond", TextureDescription{.Width = 64, .Height = 64, .Srgb = false},
                                 Paint(64, [](const Vector2& at) {
                                     const Vector2 edge = glm::min(at, 1.0f - at) * 16.0f / 14.0f;
                                     return Color{std::min(edge.x, edge.y), PerlinNoise(at.x * 5, at.y * 5), 0};
                                 }));

    // A bent band, cut out by alpha alone. In the middle column it covers off.y from 0.13 to 0.57,
    // and towards the sides it slides by 0.8 for each unit of off.x. The next two samples share
    // it, to compare a sprite with a cutout.
    const Handle<Texture> leaf = Assets.Keep("Badge", TextureDescription{.Width = 64, .Height = 64, .Mipmaps = true},
                                             Paint(64, [](const Vector2& at) {
                                                 const Vector2 off = at * 2.0f - 1.0f;
                                                 const float chevron = std::abs(off.y + std::abs(off.x) * 0.8f - 0.35f);
                                                 return Color{1, 0.82f, 0.25f, chevron < 0.22f ? 1.0f : 0.0f};
                                             }));
    Surface sprite(MaterialRole::Sprite);
    sprite.BaseMap = leaf;
    turning_.push_back(&Show({3.2f, 1.4f, -5}, Mesh::Quad(), sprite, 2));

    Surface cutout = Solid({});
    cutout.BaseMap = leaf;
    cutout.AlphaCutoff = 0.5f;
    // The quad spins, and with only one side drawn it would vanish for half of each turn.
    cutout.TwoSided = true;
    turning_.push_back(&Show({6.4f, 1.4f, -5}, Mesh::Quad(), cutout, 2));

    Surface ghost(MaterialRole::Lit);
    ghost.SetBlend(BlendMode::Alpha);
    ghost.BaseColor = Color::Hex(0x59E07A, 0.45f);
    turning_.push_back(&Show({9.8f, 1, -5}, Mesh::Cube(), ghost, 2));

    Surface marker(MaterialRole::Unlit);
    marker.BaseColor = Color::Hex(0x4FD6FF);
    Show({11.3f, 0.6f, 1}, Mesh::Sphere(), marker, 1);
}

// The angle follows from the time itself and not from the last frame, so skipped frames do no
// harm: at 20 it is 500, which wraps to 140. Wrapping happens in double, before the cast, so that
// the motion stays smooth when the time grows large. The whole local rotation is replaced, so a
// node that needs a tilt of its own can't be in turning_.
void Materials::Update(double now, float) {
    for (Node* node : turning_) {
        node->SetLocalRotation(Rotation({0, static_cast<float>(std::fmod(now * 25, 360)), 0}));
    }
}

}  // namespace Ordovan::Gallery
