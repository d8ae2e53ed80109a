/*
 * Paints the textures for marks, fires, embers and lights texel by texel, from formulas and noise.
 * The picture functions take a place that runs from -1 to 1 both ways, and return a colour, or a
 * brightness that becomes alpha. Pixels lays four such pictures into one texture, KeepLarge gives
 * one picture a whole texture, and KeepGrain shades the tile from Cakes. The bytes then go to
 * Keep, which makes the texture and uploads them. Each public function holds its texture in a
 * local static, so the painting runs on the first call only.
 */
#include "Presentation/Effects/Kit/EffectPictures.h"

#include <array>

#include "Base/PerlinNoise.h"
#include "Base/RandomStream.h"
#include "Engine/Geometry.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

// Two by two pictures of 128 texels share this side; the rectangles in the header cut them out
// again.
constexpr int Side = 256;

/// Hills of half the size on top of the large ones, and again.
float Rough(const Vector2& at) {
    float sum = 0;
    float strength = 0.5f;
    Vector2 place = at;
    for (int octave = 0; octave < 4; ++octave) {
        sum += PerlinNoise(place.x, place.y) * strength;
        // A factor a little off 2 and a shift keep the grids of the octaves from lining up.
        place = place * 2.03f + 11.7f;
        strength /= 2;
    }
    // The strengths add up to 0.5 + 0.25 + 0.125 + 0.0625 = 0.9375, so this brings the sum back to
    // the range of a single noise.
    return sum / 0.9375f;
}

/// Torn earth: a bowl without a clear edge, clods around it, and rays of soot.
Color Crater(const Vector2& at) {
    const float clods = Rough(at * 8.0f + 50.0f);
    // Noise moves the edge itself: where Rough gives 0.5 the divisor is 0.875, so distance 1 is
    // reached at 0.875 from the middle, and further out where the noise is higher.
    const float distance = glm::length(at) / (0.6f + 0.55f * Rough(at * 2.2f + 31.0f));
    const float ray = PerlinNoise(std::atan2(at.y, at.x) * 4 + 60, 3.3f);
    const float bowl = 1 - Smooth(0.12f, 0.52f, distance);
    const float rim = Smooth(0.34f, 0.5f, distance) * (1 - Smooth(0.56f, 0.84f, distance)) * Smooth(0.4f, 0.62f, clods);
    // A ray shifts the edge of the soot by up to a quarter: with noise at 0 it runs out at a
    // distance of 1.23, with noise at 1 already at 0.73.
    const float soot = (1 - Smooth(0.3f, 0.98f, distance + 0.5f * (ray - 0.5f))) * (0.45f + 0.35f * clods);
    // The far wall of the bowl catches the light.
    const float lit = 0.05f * clods + bowl * Smooth(-0.25f, 0.4f, at.y) * 0.09f;
    const Color earth{0.075f + 0.13f * rim + lit, 0.062f + 0.105f * rim + lit, 0.052f + 0.08f * rim + lit};
    return earth.WithAlpha(std::max({soot, rim * 0.8f, bowl * 0.85f}));
}

/// Soot in tongues that the heat has sent outward, thin in places, with pale ash where it burnt longest.
Color Scorch(const Vector2& at) {
    const float ray = PerlinNoise(std::atan2(at.y, at.x) * 3.5f + 70, glm::length(at) * 1.5f);
    const float distance = glm::length(at) / (0.5f + 0.45f * Rough(at * 2.6f + 7.0f) + 0.4f * ray);
    const float grain = Rough(at * 14.0f + 13.0f);
    const float patch = Smooth(0.36f, 0.64f, Rough(at * 4.5f + 21.0f));
    const float ash = (1 - Smooth(0.2f, 0.7f, distance)) * Smooth(0.45f, 0.7f, grain);
    const float soot = 0.05f + 0.05f * grain + 0.16f * ash;
    const float thickness = 0.45f + 0.35f * patch + 0.1f * grain;
    return {1.1f * soot, soot, 0.92f * soot, (1 - Smooth(0.35f, 1, distance)) * thickness};
}

// White, so that the tint of the quad gives the colour. The cosine makes six whole turns from y =
// -1 to 1 and peaks at both ends, so one piece runs into the next without a step.
Color Track(const Vector2& at) {
    // Six cleats in each piece.
    const float cleat = 0.5f + 0.5f * std::cos((at.y + 1) * 3 * 2 * 3.14159265f);
    // Folding x twice gives both bands at once: each is centred on 0.72 and gone at 0.93, short of
    // the picture's side.
    const float across = std::abs(std::abs(at.x) - 0.72f);
    const float band = 1 - Smooth(0.13f, 0.21f, across);
    return {1, 1, 1, band * (0.45f + 0.5f * cleat)};
}

Color Ring(const Vector2& at) {
    const float distance = glm::length(at);
    const float noise = Rough(at * 3.0f + 3.0f);
    // A sharp front, and a thin wake behind it.
    const float front = std::pow(Smooth(0.6f, 0.93f, distance), 9.0f);
    const float wake = 0.16f * Smooth(0.45f, 0.9f, distance);
    // Noise breaks up the ring, and all of it is gone at 0.99, so that nothing shows along the
    // edge of the picture.
    return {1, 1, 1, std::max(front, wake) * (1 - Smooth(0.92f, 0.99f, distance)) * (0.3f + 1.3f * noise)};
}

// Brightness falls off to both sides of the x axis, by a width that is greatest a third of the way
// along. The 0.16 keeps that width above zero at both ends, where the other term vanishes and the
// division would fail.
float Tongue(const Vector2& at) {
    const float along = (at.x + 1) / 2;
    const float licks = 0.6f + 0.8f * PerlinNoise(along * 5 + 40, at.y * 4);
    const float width = (0.16f + 0.5f * std::sqrt(along) * (1 - along)) * licks;
    const float aside = at.y / width;
    return std::exp(-2.2f * aside * aside) * Smooth(0, 0.06f, along) * (1 - Smooth(0.35f, 0.95f, along));
}

// Squaring makes a long faint tail: half way along it has a quarter of the strength. A thin core
// lies in a wider glow, and their sum can pass 1 slightly near the head, which Write clamps.
float Streak(const Vector2& at) {
    const float along = (at.x + 1) / 2;
    const float tail = along * along * (1 - Smooth(0.9f, 1, along));
    return tail * (std::exp(-50 * at.y * at.y) + 0.25f * std::exp(-6 * at.y * at.y)) *
           (1 - Smooth(0.7f, 1, std::abs(at.y)));
}

float Star(const Vector2& at) {
    const float distance = glm::length(at);
    // The absolute cosine repeats every half turn, so 2.5 times the angle gives five rays, a whole
    // number that closes without a seam.
    const float ray = std::pow(std::abs(std::cos(2.5f * std::atan2(at.y, at.x) + 0.4f)), 6.0f);
    const float reach = 0.35f + 0.6f * ray;
    // Beyond its reach a ray is held at zero, because the square of a negative rest would grow
    // bright again. In the middle the terms make 1.4, hence the cap.
    return std::min(
        0.9f * std::exp(-22 * distance * distance) + 0.5f * std::pow(std::max(1 - distance / reach, 0.0f), 2.0f), 1.0f);
}

/// Burnt to the ground in its middle, in tongues toward its rim.
Color Char(const Vector2& at) {
    // The divisor below can reach 0.55 + 0.3 + 0.35 = 1.2, so a long tongue could run past the
    // circle; this ends it there.
    if (glm::length(at) > 1) {
        return {0, 0, 0, 0};
    }
    // The direction goes into the noise in place of its angle, which would jump where a full turn
    // closes.
    const Vector2 way = glm::normalize(at);
    const float ray = PerlinNoise(5 * way.x + 70, 5 * way.y + 40);
    const float ash = Rough(at * 22.0f + 13.0f);
    const float patch = Rough(at * 4.0f + 7.0f);
    const float distance = glm::length(at) / (0.55f + 0.3f * patch + 0.35f * ray) + 0.25f * (ash - 0.5f);
    const float withered = Smooth(0.55f, 0.95f, distance);
    const float pale = Smooth(0.5f, 0.75f, patch);
    const Color burnt{0.05f + 0.1f * ash + 0.07f * pale, 0.045f + 0.09f * ash + 0.065f * pale,
                      0.042f + 0.08f * ash + 0.06f * pale};
    // The land still shows below: by night, it would be a hole in the world.
    const float thickness = 0.88f - 0.3f * pale;
    return Mix(burnt, {0.2f, 0.14f, 0.07f}, withered).WithAlpha((1 - Smooth(0.5f, 1, distance)) * thickness);
}

/// Ground that has burst open, glowing from below.
float Embers(const Vector2& at) {
    const float alive = Smooth(0.36f, 0.62f, Rough(at * 5.0f + 23.0f)) * (1 - Smooth(0.3f, 0.95f, glm::length(at)));
    // Most of the noise below is spared where nothing glows.
    if (alive == 0) {
        return 0;
    }
    const Vector2 bent = at * 8.0f + 2.5f * Rough(at * 4.0f + 5.0f);
    // Veins run where the noise crosses 0.5, and the high power thins them: noise of 0.55 gives
    // 0.9, of which the 34th power leaves about 0.03.
    const float vein = 1 - std::abs(2 * PerlinNoise(bent.x, bent.y) - 1);
    const float fine = 1 - std::abs(2 * PerlinNoise(2.3f * bent.x + 9, 2.3f * bent.y) - 1);
    return (std::pow(vein, 34.0f) + 0.5f * std::pow(fine, 26.0f)) * alive;
}

/// Cakes of ash as a tile that repeats: how far each place is from the nearest crack, from 0 to about 1.
std::vector<float> Cakes(int width) {
    constexpr int Across = 9;
    // The seed is fixed because the tile is built once for the ash and once for the cracks, and
    // both need the same middles to fit each other.
    RandomStream chance(41);
    std::array<Vector2, Across * Across> middles;
    for (Vector2& middle : middles) {
        middle.x = static_cast<float>(chance.Fraction());
        middle.y = static_cast<float>(chance.Fraction());
    }
    std::vector<float> depths;
    depths.reserve(static_cast<std::size_t>(width) * width);
    for (int i = 0; i < width * width; ++i) {
        // The bend below makes whole turns across the tile (7, 2, 8 and 3), so it is equal on
        // opposite edges and the tile still joins itself.
        const Vector2 place = Vector2(i % width, i / width) / static_cast<float>(width);
        // Bent, so that no crack is straight.
        const Vector2 at =
            place * static_cast<float>(Across) + 0.2f * Vector2(std::sin(FullTurn * (7 * place.y + 2 * place.x)),
                                                                std::sin(FullTurn * (8 * place.x - 3 * place.y)));
        // The bend can push a place below zero, where a bare cast would round toward zero: -0.1
        // belongs to cell -1, not 0.
        const int column = static_cast<int>(std::floor(at.x));
        const int row = static_cast<int>(std::floor(at.y));
        // More than any distance within three by three cells, which stays below 2.9.
        float nearest = 9;
        float next = 9;
        for (int y = row - 1; y <= row + 1; ++y) {
            for (int x = column - 1; x <= column + 1; ++x) {
                // Cells wrap around for the choice of the middle only: row -1 takes the middle of
                // row 8, but is measured at -1, where the repeated tile would have it.
                const int cell = (y + Across) % Across * Across + (x + Across) % Across;
                const float away = glm::distance(at, Vector2(x, y) + middles[static_cast<std::size_t>(cell)]);
                // This has to come before nearest changes. With nearest 0.4 and next 0.9, a
                // distance of 0.3 first moves 0.4 into next and then becomes nearest; the other
                // way round, 0.4 would be lost.
                next = std::min(next, std::max(away, nearest));
                nearest = std::min(nearest, away);
            }
        }
        // Two middles are equally far on a crack, so the difference is 0 there and grows into the
        // cake.
        depths.push_back(next - nearest);
    }
    return depths;
}

void Write(const Color& color, std::vector<std::uint8_t>& pixels) {
    for (const float channel : {color.R, color.G, color.B, color.A}) {
        // Painters may go beyond 1, and a float outside the range of a byte has no defined
        // conversion.
        pixels.push_back(static_cast<std::uint8_t>(std::clamp(channel, 0.0f, 1.0f) * 255));
    }
}

std::vector<std::uint8_t> Pixels(Color (*paint)(const Vector2&, int)) {
    std::vector<std::uint8_t> pixels;
    pixels.reserve(Side * Side * 4);
    constexpr int Half = Side / 2;
    for (int row = 0; row < Side; ++row) {
        for (int column = 0; column < Side; ++column) {
            const Vector2 at = (Vector2(column % Half, row % Half) + 0.5f) * (2.0f / Half) - 1.0f;
            // Quarters count along the row first: column 130 in row 5 is column 2 of picture 1,
            // and row 128 begins picture 2.
            Write(paint(at, row / Half * 2 + column / Half), pixels);
        }
    }
    return pixels;
}

Texture& Keep(const char* name, const TextureDescription& description, const std::vector<std::uint8_t>& pixels) {
    // It is never deleted, so the references handed out hold even while statics are destroyed at
    // exit.
    auto& texture = *new Texture(name, description);
    texture.Upload(pixels);
    return texture;
}

/// One that fills its texture, and is seen from near.
Texture& KeepLarge(const char* name, Color (*paint)(const Vector2&)) {
    // An even width puts no texel centre on the exact middle, where Char would have no direction
    // to normalize.
    constexpr int Width = 384;
    std::vector<std::uint8_t> pixels;
    pixels.reserve(Width * Width * 4);
    for (int i = 0; i < Width * Width; ++i) {
        Write(paint((Vector2(i % Width, i / Width) + 0.5f) * (2.0f / Width) - 1.0f), pixels);
    }
    return Keep(name,
                {.Width = Width, .Height = Width, .Filter = TextureFilter::Trilinear, .Mipmaps = true, .Anisotropy = 4},
                pixels);
}

/// Grain that repeats, of `shade` by the distance from the nearest crack.
Texture& KeepGrain(const char* name, float (*shade)(float depth)) {
    constexpr int Width = 256;
    std::vector<std::uint8_t> pixels;
    pixels.reserve(Width * Width * 4);
    for (const float depth : Cakes(Width)) {
        const float light = shade(depth);
        Write({light, light, light}, pixels);
    }
    return Keep(name,
                {.Width = Width,
                 .Height = Width,
                 .Filter = TextureFilter::Trilinear,
                 .Mipmaps = true,
                 .Repeat = true,
                 .Anisotropy = 4},
                pixels);
}

// Mipmaps blend texels across the borders of the quarters, so what a picture shows at its edge can
// leak into its neighbour.
Texture& Keep(const char* name, Color (*paint)(const Vector2&, int)) {
    return Keep(name, {.Width = Side, .Height = Side, .Filter = TextureFilter::Trilinear, .Mipmaps = true},
                Pixels(paint));
}

/// Light by its distance from the middle, over a square of texels.
std::vector<std::uint8_t> Lights(int width) {
    std::vector<std::uint8_t> pixels;
    for (int i = 0; i < width * width; ++i) {
        const Vector2 at = (Vector2(i % width, i / width) + 0.5f) * (2 / static_cast<float>(width)) - 1.0f;
        // Capped, so that the corners get a rest of 0 and stay clear.
        const float distance = std::min(glm::length(at), 1.0f);
        const float rest = 1 - distance;
        // Half way out this is about 0.006 + 0.075, a byte of 20; the middle would reach 1.15 and
        // is capped.
        const float light = 0.55f * std::exp(-18 * distance * distance) + 0.6f * rest * rest * rest;
        pixels.insert(pixels.end(), {255, 255, 255, static_cast<std::uint8_t>(std::min(light, 1.0f) * 255)});
    }
    return pixels;
}

std::vector<std::uint8_t> Beam(int width) {
    std::vector<std::uint8_t> pixels;
    for (int i = 0; i < width * width; ++i) {
        const Vector2 at = (Vector2(i % width, i / width) + 0.5f) / static_cast<float>(width);
        // It opens on its way.
        const float aside = std::abs(at.x - 0.5f) * 2 / (0.25f + 0.75f * at.y);
        // Here places run from 0 to 1. The beam is a quarter of the width at y = 0 and all of it
        // at y = 1, and fades out before either end.
        const float light = (1 - Smooth(0.25f, 1, aside)) * Smooth(0, 0.1f, at.y) * (1 - Smooth(0.3f, 1, at.y));
        pixels.insert(pixels.end(), {255, 255, 255, static_cast<std::uint8_t>(light * 255)});
    }
    return pixels;
}

std::vector<std::uint8_t> Sweeps(int width) {
    std::vector<std::uint8_t> pixels;
    for (int i = 0; i < width * width; ++i) {
        const Vector2 at = (Vector2(i % width, i / width) + 0.5f) * (2 / static_cast<float>(width)) - 1.0f;
        const float distance = glm::length(at);
        // Twice the angle gives two sweeps, opposite each other, and the cube narrows them.
        const float sweep = std::pow(0.5f + 0.5f * std::cos(2 * std::atan2(at.y, at.x)), 3.0f);
        const float veil = Smooth(0.05f, 0.2f, distance) * (1 - Smooth(0.93f, 1, distance)) * (0.14f + 0.3f * sweep);
        pixels.insert(pixels.end(), {255, 255, 255, static_cast<std::uint8_t>(veil * 255)});
    }
    return pixels;
}

}  // namespace

Texture& MarkPictures() {
    static Texture& marks = Keep("Marks", [](const Vector2& at, int number) {
        // The order is that of the quarters, and has to match the rectangles in the header.
        constexpr Color (*Pictures[])(const Vector2&) = {Crater, Scorch, Track, Ring};
        return Pictures[number](at);
    });
    return marks;
}

Texture& FirePictures() {
    static Texture& fires = Keep("Fires", [](const Vector2& at, int number) {
        constexpr float (*Pictures[])(const Vector2&) = {Tongue, Streak, Star};
        // The fourth quarter has no picture and stays clear; without the test it would read past
        // the array.
        return Color(1, 1, 1, number < 3 ? Pictures[number](at) : 0);
    });
    return fires;
}

Texture& CharPicture() {
    static Texture& burnt = KeepLarge("Char", Char);
    return burnt;
}

Texture& EmbersPicture() {
    static Texture& embers = KeepLarge("Embers", [](const Vector2& at) { return Color(1, 1, 1, Embers(at)); });
    return embers;
}

Texture& AshPicture() {
    // From 0.28 on a crack to 0.56 at a depth of 0.25 and beyond.
    static Texture& ash = KeepGrain("Ash", [](float depth) { return 0.28f + 0.28f * Smooth(0, 0.25f, depth); });
    return ash;
}

Texture& CracksPicture() {
    static Texture& cracks = KeepGrain("Cracks", [](float depth) { return 1 - Smooth(0.01f, 0.12f, depth); });
    return cracks;
}

Texture& GlowPicture() {
    // Both sizes must agree, since the description tells how the uploaded bytes are laid out.
    static Texture& glow = Keep("Glow", {.Width = 64, .Height = 64}, Lights(64));
    return glow;
}

Texture& RotorPicture() {
    static Texture& rotor = Keep("Rotor", {.Width = 128, .Height = 128}, Sweeps(128));
    return rotor;
}

Texture& BeamPicture() {
    static Texture& beam = Keep("Beam", {.Width = 64, .Height = 64}, Beam(64));
    return beam;
}

}  // namespace Ordovan::Presentation
