/*
 * Paints small landscapes pixel by pixel on the processor and keeps each as a texture under its
 * name and height. MapPictureOf looks in that store and calls Draw on a miss; Draw gathers one
 * Landscape for a known biome or one for each biome otherwise, and MixAt picks which of them a
 * pixel shows. A Landscape lays water over land and crystal over both, with MapInk for the colors
 * of the land. Places are measured in picture heights, with y up.
 */
#include "UI/Look/Pictures/MapPicture.h"

#include <cmath>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Base/PerlinNoise.h"
#include "Definitions/BiomeDefinitions.h"
#include "UI/Look/Palette.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

float Noise(Vector2 at, float scale) {
    return static_cast<float>(PerlinNoise(at.x * scale + 3.7f, at.y * scale + 8.1f));
}

/// The land of one biome, seen from high above. Places run to (2, 1).
class Landscape {
public:
    // `biome` must be an element of BiomeDefinitions::All() itself, not a copy, since its index
    // comes from its address. The index then shifts the noise and the crystals, so the same biome
    // looks the same in every size.
    Landscape(const BiomeDefinition& biome, float shardSize, float texel)
        : shardSize_(shardSize),
          texel_(texel),
          ink_(Presentation::LookOf(biome.Id)),
          hasRiver_(biome.HasRiver),
          // Each has a land of its own.
          number_(static_cast<float>(&biome - &BiomeDefinitions::All().front())) {
        for (const Vector2 place : {Vector2(0.15f, 0.8f), Vector2(0.85f, 0.15f), Vector2(0.5f, 0.5f)}) {
            // Keeps the middles from 0.3 to 1.7 across and 0.2 to 0.8 up. For index 1 the first
            // place gives x = 0.3 + 1.4 * 0.52, about 1.03, and y = 0.2 + 0.6 * 0.09, about 0.25.
            Vector2 middle(0.3f + 1.4f * glm::fract(place.x + 0.37f * number_),
                           0.2f + 0.6f * glm::fract(place.y + 0.29f * number_));
            if (hasRiver_) {
                const float river = RiverAt(middle.x);
                // Moves the field to the side of the river with more room. The river runs between
                // 0.32 and 0.68, so the middle still stays from 0.2 to 0.8.
                middle.y = river + (river < 0.5f ? 0.3f : -0.3f);
            }
            crystals_.push_back(middle);
        }
    }

    Color At(Vector2 at) const {
        const float grain = 0.7f * Noise(at + 4.3f * number_, 9) + 0.6f * Noise(at, 47) - 0.65f;
        const float height = HeightAt(at);
        // Light from the upper left
        const float slope = height - HeightAt(at + Vector2(-0.02f, 0.02f));
        // One full step of height is 1/14, about 0.07, and so already pure rock.
        Color color = ink_.LandAt(grain, glm::smoothstep(0.01f, 0.05f, height), 2.2f * slope);
        if (hasRiver_) {
            const float bank = 0.075f + 0.02f * Noise(at, 9);
            color = Mix(color, ink_.Water, Cover(bank - std::abs(at.y - RiverAt(at.x))));
        }
        for (const Vector2& middle : crystals_) {
            color = WithShards(color, at - middle);
        }
        return color;
    }

private:
    static float RiverAt(float x) { return 0.5f + 0.18f * std::sin(3.14f * x); }

    /// Of the rocks that rise out of the plain, in steps, but not from water or among crystal.
    float HeightAt(Vector2 at) const {
        const Vector2 land = at + 4.3f * number_;
        float rise = std::max(0.7f * Noise(land, 2.3f) + 0.3f * Noise(land, 7) - 0.54f, 0.0f);
        if (hasRiver_) {
            rise *= glm::smoothstep(0.1f, 0.2f, std::abs(at.y - RiverAt(at.x)));
        }
        for (const Vector2& middle : crystals_) {
            rise *= glm::smoothstep(0.14f, 0.24f, glm::distance(at, middle));
        }
        const float steps = 14 * rise;
        // Each step climbs in its first 35 percent and is flat after that. A rise of 0.18 is 2.52
        // steps; 0.52 is past the climb, so the height is 3/14. The climb ends at the next whole
        // number, so steps join without a gap.
        return (std::floor(steps) + glm::smoothstep(0.0f, 0.35f, glm::fract(steps))) / 14;
    }

    /// How much of a texel lies inside an edge that runs so far from its middle.
    float Cover(float inside) const { return std::clamp(0.5f + inside / texel_, 0.0f, 1.0f); }

    /// A field of crystal has some shards, each with a bright and a dark side.
    Color WithShards(Color color, Vector2 off) const {
        constexpr Vector2 Half(0.034f, 0.075f);
        const Color bright = Mix(Palette::Crystal, Color{}, 0.2f);
        const Color dark = Mix(Palette::Crystal, Color{0, 0, 0}, 0.4f);
        // Shards wind outward by about the golden angle, which spreads them evenly. Counting down
        // paints the middle one last, over its neighbours.
        for (int i = 7; i >= 0; --i) {
            const float turn = 2.4f * static_cast<float>(i);
            const Vector2 foot =
                0.045f * std::sqrt(static_cast<float>(i)) * Vector2(1.2f * std::cos(turn), std::sin(turn));
            const Vector2 away = glm::abs(off / shardSize_ - foot) / Half;
            // The shard is a diamond, where the two shares of its half size add up to 1 at the
            // edge. Dividing by the length of the gradient turns what is left into a true
            // distance, and shardSize_ brings it back to picture heights, as Cover expects.
            const float inside = (1 - away.x - away.y) / glm::length(1.0f / Half) * shardSize_;
            const float side = off.x - shardSize_ * foot.x;
            color = Mix(color, Mix(bright, dark, Cover(side)), Cover(inside));
        }
        return color;
    }

    float shardSize_;
    float texel_;
    MapInk ink_;
    bool hasRiver_;
    float number_;
    std::vector<Vector2> crystals_;
};

/// A slanted strip of each land.
Color MixAt(const std::vector<Landscape>& lands, Vector2 at) {
    constexpr float Slant = 0.3f;
    constexpr float Edge = 0.03f;
    // Stays below the number of lands because x is below 2 and y below 1. With four lands, (1.5,
    // 0.5) gives 1.65 / 2.3 * 4, about 2.87: the third land.
    const float strip = (at.x + Slant * at.y) / (2 + Slant) * static_cast<float>(lands.size());
    const Color color = lands[static_cast<std::size_t>(strip)].At(at);
    return lands.size() > 1 && glm::fract(strip) < Edge ? Palette::Dark : color;
}

/// How dark a picture that fills the screen is there: words stand out from it, and the eye stays in the middle.
float ShadeAt(Vector2 at) {
    // From 0.08 in the middle to about 0.83 in the corners.
    return 0.08f + 0.75f * glm::smoothstep(0.2f, 1.1f, glm::length((at - Vector2(1, 0.5f)) * Vector2(0.8f, 1.4f)));
}

std::unique_ptr<Texture> Draw(const std::string& biomeId, int height) {
    const int width = 2 * height;
    const bool fillsScreen = height > 128;
    std::vector<Landscape> lands;
    for (const BiomeDefinition& biome : BiomeDefinitions::All()) {
        // A name that is no biome lets every land in.
        if (biome.Id == Name(biomeId) || !BiomeDefinitions::TryGet(biomeId)) {
            // In a large picture, crystal needn't be as large to be seen.
            lands.emplace_back(biome, fillsScreen ? 0.45f : 1.0f, 1.0f / static_cast<float>(height));
        }
    }
    std::vector<std::uint8_t> pixels;
    for (int i = 0; i < width * height; ++i) {
        const int x = i % width;
        const int y = i / width;
        // Divides both by the height, so pixels stay square and the first row is the bottom one.
        const Vector2 at = Vector2(x, y) / static_cast<float>(height);
        const Color color = Mix(MixAt(lands, at), Palette::Dark, fillsScreen ? ShadeAt(at) : 0);
        for (const float channel : {color.R, color.G, color.B, 1.0f}) {
            pixels.push_back(static_cast<std::uint8_t>(std::lround(255 * std::clamp(channel, 0.0f, 1.0f))));
        }
    }
    auto texture = std::make_unique<Texture>(
        "[Map " + biomeId + ']',
        TextureDescription{.Width = width, .Height = height, .Filter = TextureFilter::Trilinear, .Mipmaps = true});
    texture->Upload(pixels);
    return texture;
}

}  // namespace

MapInk::MapInk(const Presentation::BiomeLook& look) : Plain(look.Plain), Rock(look.Cliff), Water(look.Water) {}

Color MapInk::LandAt(float grain, float rock, float slope) const {
    // Grain darkens only the plain, as rock is mixed over it; the slope then acts on both.
    const Color color = Mix(Mix(Plain, {0, 0, 0}, 0.08f + 0.16f * grain), Rock, rock);
    return Mix(color, slope > 0 ? Color{} : Color{0, 0, 0}, std::min(0.5f, std::abs(slope)));
}

Sprite MapPictureOf(std::string_view biome, int height) {
    // Never destroyed, so no texture is released while the program shuts down.
    static auto& pictures = *new std::map<std::pair<std::string, int>, std::unique_ptr<Texture>>();
    std::unique_ptr<Texture>& picture = pictures[{std::string(biome), height}];
    if (!picture) {
        picture = Draw(std::string(biome), height);
    }
    return {.Picture = *picture};
}

}  // namespace Ordovan::UI
