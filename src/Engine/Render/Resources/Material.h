#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "Engine/Math.h"
#include "Engine/Object.h"
#include "Engine/Render/Resources/Texture.h"

namespace Ordovan::Engine {

/// What a material is for decides how it takes the light. All roles always exist.
enum class MaterialRole : std::uint8_t {
    /// Solid things under sun, lamps and sky.
    Lit,
    /// Its own colour whatever the light: markers, rings, beams, glowing parts.
    Unlit,
    /// Soft quads of emitters and trails. Smoke and dust darken with the night, additive ones glow.
    Particle,
    /// Billows that may burn: smoke, dust and balls of fire. All that are seen are sorted and drawn together. BaseMap
    /// holds pictures in Tiling rows and columns: red and green are how their heads slope, blue is how far those stand
    /// out, and alpha how thick the billow is.
    Smoke,
    /// Pictures that face the player; seen from both sides.
    Sprite,
    /// A river or lake: reads ShoreMap, DeepColor and ShallowColor.
    Water,
    /// Marks that lie on the ground and take its light.
    Decal,
    /// Land on which several soils lie: reads Soils and what goes with them.
    Ground
};

enum class BlendMode : std::uint8_t { Opaque, Alpha, Premultiplied, Additive };

/// Materials are drawn by rising queue; within one, opaque ones by material and the others from far to near.
namespace RenderQueue {
inline constexpr int Opaque = 2000;
inline constexpr int Cutout = 2450;
inline constexpr int Decal = 2990;
inline constexpr int Transparent = 3000;
}  // namespace RenderQueue

/// One of the things that ground is made of, such as grass or gravel.
struct Soil {
    /// A tile from above: red and green are how it slopes, blue is how high it stands, alpha how bright it is.
    Handle<Texture> Grain;
    /// Where its grain is dark, and where it is bright.
    Color Deep;
    Color Bright;
};

/// Everything that a material says about a surface.
struct Surface {
    Surface() = default;
    /// What the role usually needs: a sprite blends, a decal lies on the ground, and so on.
    explicit Surface(MaterialRole role);

    /// Blends as told, with the depth writing and queue that go with it.
    void SetBlend(BlendMode blend);

    MaterialRole Role = MaterialRole::Lit;
    Color BaseColor;
    Handle<Texture> BaseMap;
    Vector2 Tiling{1};
    Vector2 Offset{0};
    /// Grain over the base map: middle grey leaves it as it is. Low quality does without.
    Handle<Texture> DetailMap;
    Vector2 DetailTiling{1};
    /// Light of its own; above 1 it blooms. Black is none.
    Color Emission{0, 0, 0};
    /// 0 chalk, 1 mirror.
    float Smoothness = 0.25f;
    float Metallic = 0;
    /// The gleam of sun and lamps.
    bool Highlights = true;
    BlendMode Blend = BlendMode::Opaque;
    bool WritesDepth = true;
    bool TwoSided = false;
    /// The camera carries it: it rises as one with the land below the eye. See GroundSwell.
    bool IsCarried = false;
    /// It thins out right before the eye, where it would cover the picture: the higher the eye is, the sooner.
    bool FadesNear = false;
    /// Texels with less alpha are left out; 0 keeps all.
    float AlphaCutoff = 0;
    int Queue = RenderQueue::Opaque;
    /// Water: red is how far it is from the shore, from 4 units on land to 14 off it; green is noise. BaseMap holds the
    /// slopes of its ripples.
    Handle<Texture> ShoreMap;
    Color DeepColor{0.10f, 0.29f, 0.50f, 0.9f};
    Color ShallowColor{0.26f, 0.49f, 0.62f, 0.6f};
    /// Ground: the first lies everywhere. BaseMap says where the second and the third lie (red, green), where it is
    /// burnt (blue), and in alpha which tone the first has, from DarkTone over 0.5 to LightTone; both are multiplied in
    /// as light. DetailMap holds slopes too fine for the mesh, as Soil::Grain does.
    std::array<Soil, 3> Soils{};
    Vector3 DarkTone{1};
    Vector3 LightTone{1};
    Color Burnt{0.1f, 0.1f, 0.1f};
};

/// A surface that renderers share. Change a field and everything made of it changes; a single renderer is coloured
/// with MeshRenderer::SetTint and SetGlow, without a copy.
///
///     auto ring = std::make_unique<Material>("Ring", MaterialRole::Unlit);
///     ring->SetBlend(BlendMode::Alpha);
///     ring->Queue = 3010;
///     auto copy = std::make_unique<Material>("Ring 2", *ring);
class Material : public Object, public Surface {
public:
    Material(std::string name, MaterialRole role) : Surface(role), Name(std::move(name)) {}
    Material(std::string name, const Surface& surface) : Surface(surface), Name(std::move(name)) {}

    /// A plain white one of each role, shared by everybody: draw with it, don't change it.
    static Material& Default(MaterialRole role);

    std::string Name;
};

}  // namespace Ordovan::Engine
