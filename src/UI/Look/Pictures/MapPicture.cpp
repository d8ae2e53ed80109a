#include "UI/Look/Pictures/MapPicture.h"

#include <map>
#include <memory>
#include <string>

#include "Base/PerlinNoise.h"
#include "Definitions/BiomeDefinitions.h"
#include "UI/Look/Palette.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr int Width = 256;
constexpr int Height = 128;

Color Of(Rgb24 color) {
    return {static_cast<float>(color.R) / 255, static_cast<float>(color.G) / 255, static_cast<float>(color.B) / 255};
}

float Noise(Vector2 at, float scale) {
    return static_cast<float>(PerlinNoise(at.x * scale + 3.7f, at.y * scale + 8.1f));
}

/// `at` runs to (2, 1).
Color GroundAt(const BiomeDefinition& biome, Vector2 at) {
    // Each has a land of its own.
    const auto number = static_cast<float>(&biome - &BiomeDefinitions::All().front());
    const auto field = [&](float x, float y) {
        return Vector2(0.3f + 1.4f * glm::fract(x + 0.37f * number), 0.2f + 0.6f * glm::fract(y + 0.29f * number));
    };
    const Vector2 land = at + 4.3f * number;
    const float height = 0.75f * Noise(land, 2.3f) + 0.25f * Noise(land, 6);
    Color color = Mix(Of(biome.GroundColor), Of(biome.CliffColor), glm::smoothstep(0.52f, 0.6f, height));
    if (biome.HasRiver && biome.WaterColor) {
        const float away = std::abs(at.y - 0.5f - 0.18f * std::sin(3.14f * at.x)) - 0.03f * height;
        color = Mix(Of(*biome.WaterColor), color, glm::smoothstep(0.05f, 0.08f, away));
    }
    for (const Vector2 crystal : {field(0.15f, 0.8f), field(0.85f, 0.15f), field(0.5f, 0.5f)}) {
        const float away = glm::distance(at, crystal) + 0.1f * Noise(at, 14);
        color = Mix(Palette::Crystal, color, glm::smoothstep(0.10f, 0.17f, away));
    }
    // Light from the upper left.
    const float slope = Noise(land + Vector2(-0.02f, 0.02f), 3) - Noise(land, 3);
    return Mix(color, slope < 0 ? Color{} : Color{0, 0, 0}, std::min(0.25f, std::abs(slope) * 3));
}

Color GridAt(int x, int y) {
    constexpr int Cell = 32;
    const bool line = x % Cell == 0 || y % Cell == 0;
    return Mix(Palette::Raised, Palette::Crystal, line ? 0.35f : 0.04f);
}

std::unique_ptr<Texture> Draw(const std::string& biomeId) {
    const BiomeDefinition* biome = BiomeDefinitions::TryGet(biomeId);
    std::vector<std::uint8_t> pixels;
    for (int i = 0; i < Width * Height; ++i) {
        const int x = i % Width;
        const int y = i / Width;
        const Color color = biome ? GroundAt(*biome, Vector2(x, y) / static_cast<float>(Height)) : GridAt(x, y);
        for (const float channel : {color.R, color.G, color.B, 1.0f}) {
            pixels.push_back(static_cast<std::uint8_t>(std::lround(255 * std::clamp(channel, 0.0f, 1.0f))));
        }
    }
    auto texture = std::make_unique<Texture>(
        "[Map " + biomeId + ']',
        TextureDescription{.Width = Width, .Height = Height, .Filter = TextureFilter::Trilinear, .Mipmaps = true});
    texture->Upload(pixels);
    return texture;
}

}  // namespace

Sprite MapPictureOf(std::string_view biome) {
    static auto& pictures = *new std::map<std::string, std::unique_ptr<Texture>, std::less<>>();
    auto known = pictures.find(biome);
    if (known == pictures.end()) {
        const std::string name(biome);
        known = pictures.emplace(name, Draw(name)).first;
    }
    return {.Picture = *known->second};
}

}  // namespace Ordovan::UI
