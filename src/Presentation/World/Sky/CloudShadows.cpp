/*
 * Computes one repeating picture of clouds and slides it over the land as the sun's cookie. The
 * picture is made at the first Drift above low quality and shared from then on; the only thing
 * that moves is the offset, which is kept in the light itself.
 */
#include "Presentation/World/Sky/CloudShadows.h"

#include "Presentation/Quality/GraphicsQuality.h"
#include "Presentation/World/Ground/GroundNoise.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr int Texels = 128;
/// Units that one picture of the clouds covers, and how it moves over them in a second.
constexpr float Reach = 420;
constexpr Vector2 Wind(3.4f, 1.5f);
/// What is left of the sun below the thickest of them.
constexpr float Shade = 0.55f;

std::vector<std::uint8_t> Clouds() {
    using namespace GroundNoise;
    std::vector<std::uint8_t> pixels;
    for (int i = 0; i < Texels * Texels; ++i) {
        const float u = static_cast<float>(i % Texels) / Texels;
        const float v = static_cast<float>(i / Texels) / Texels;
        const float body =
            0.56f * Tiled(u, v, 4, 4, 11) + 0.27f * Tiled(u, v, 9, 9, 23) + 0.17f * Tiled(u, v, 19, 19, 37);
        // Where Smooth gives 0, the sun keeps its full 255; where it gives 1, 255 * 0.55 leaves
        // 140.
        pixels.push_back(static_cast<std::uint8_t>(255 * (1 - (1 - Shade) * Smooth(0.56f, 0.72f, body))));
    }
    return pixels;
}

Texture& CloudMap() {
    // Never deleted, so no destructor runs for it at exit.
    static Texture& map = *new Texture("Cloud shadows",
                                       {.Width = Texels,
                                        .Height = Texels,
                                        .Format = TextureFormat::R8,
                                        .Filter = TextureFilter::Trilinear,
                                        .Srgb = false,
                                        .Mipmaps = true,
                                        .Repeat = true},
                                       Clouds());
    return map;
}

}  // namespace

void CloudShadows::Drift(float seconds) {
    // Asked in each call, so a new tier shows at the next one. The offset stays, and the clouds
    // later go on from there.
    if (CurrentTier(sun_.GetScene()) == RenderQuality::Low) {
        sun_.Cookie = {};
        return;
    }
    sun_.Cookie = CloudMap();
    sun_.CookieSize = Vector2(Reach);
    // Wrapping after one whole picture shows no jump, as the texture repeats, and keeps the offset
    // small enough for a float to add tiny steps.
    sun_.CookieOffset = glm::mod(sun_.CookieOffset + Wind * seconds, Reach);
}

}  // namespace Ordovan::Presentation
