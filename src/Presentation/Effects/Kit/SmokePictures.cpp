/*
 * Computes the sheet of smoke pictures when it is first asked for. Each picture begins as a field
 * of heights, on which ever smaller balls are heaped and then smoothed. Write turns the heights
 * into four channels: the lean of the surface across and down, how far it stands out, and how
 * thick the smoke is. Paint sets the pictures side by side in one texture.
 */
#include "Presentation/Effects/Kit/SmokePictures.h"

#include "Base/PerlinNoise.h"
#include "Base/RandomStream.h"
#include "Engine/Geometry.h"
#include "Engine/Math.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// Texels of one picture's side.
constexpr int Side = 128;

/// A cauliflower seen from above: balls on balls on a ball. Its middle is at 0, its cell reaches from -1 to 1.
class Billow {
public:
    // The number alone decides the seed and the part of the noise used, so each picture is the
    // same in every run.
    explicit Billow(int number) : chance_(static_cast<std::uint32_t>(number) * 7919 + 17), shift_(19.7f * number) {
        Heap(1, 0, 0.58f, 0.62f);
        // The order counts, as each heap rests on the ones before it. No ball gets further out
        // than 0.58 + 0.34 = 0.92, which leaves the border of the cell empty.
        Heap(14, 0.58f, 0.2f, 0.34f);
        Heap(34, 0.72f, 0.11f, 0.19f);
        Heap(40, 0.78f, 0.06f, 0.1f);
        Soften();
        Soften();
    }

    // `pixels` is the first texel of this picture, while `width` is that of the whole sheet, in
    // texels.
    void Write(std::uint8_t* pixels, int width) const {
        for (int row = 0; row < Side; ++row) {
            for (int column = 0; column < Side; ++column) {
                const Vector2 slope(Height(column - 1, row) - Height(column + 1, row),
                                    Height(column, row - 1) - Height(column, row + 1));
                // Keeps the length below 1 however steep the slope. A slope of 1/32 leans by 0.5,
                // which is stored as 0.75, or 191.
                const Vector2 lean = slope * (0.25f * Side) / (1 + 0.25f * Side * glm::length(slope));
                std::uint8_t* pixel = pixels + 4 * (row * width + column);
                const auto put = [&pixel](float value) {
                    *pixel++ = static_cast<std::uint8_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f);
                };
                put(lean.x * 0.5f + 0.5f);
                put(lean.y * 0.5f + 0.5f);
                put(Standing(column, row));
                put(Thickness(column, row));
            }
        }
    }

private:
    static Vector2 PlaceOf(int column, int row) { return (Vector2(column, row) + 0.5f) * (2.0f / Side) - 1.0f; }

    // Places outside count as the nearest texel of the border, so callers may ask beyond it.
    float Height(int column, int row) const {
        return heights_[std::clamp(row, 0, Side - 1) * Side + std::clamp(column, 0, Side - 1)];
    }

    float Chance(float low, float high) { return glm::mix(low, high, static_cast<float>(chance_.Fraction())); }

    /// So many balls within `reach`, half sunk into what is there already.
    void Heap(int balls, float reach, float smallest, float largest) {
        // A copy, so that balls of one heap rest on earlier heaps and not on each other.
        const std::vector<float> below = heights_;
        for (int ball = 0; ball < balls; ++ball) {
            const float angle = Chance(0, FullTurn);
            // The root spreads them evenly over the disc; without it they would crowd in the
            // middle.
            const float out = reach * std::sqrt(Chance(0, 1));
            const float radius = Chance(smallest, largest);
            const Vector2 middle(out * std::cos(angle), out * std::sin(angle));
            const auto texel = [](float at) { return static_cast<int>((at + 1) * 0.5f * Side); };
            const float foot =
                below[std::clamp(texel(middle.y), 0, Side - 1) * Side + std::clamp(texel(middle.x), 0, Side - 1)];
            for (int row = std::max(texel(middle.y - radius), 0); row <= std::min(texel(middle.y + radius), Side - 1);
                 ++row) {
                for (int column = std::max(texel(middle.x - radius), 0);
                     column <= std::min(texel(middle.x + radius), Side - 1); ++column) {
                    const Vector2 way = PlaceOf(column, row) - middle;
                    const float rest = radius * radius - glm::dot(way, way);
                    if (rest > 0) {
                        float& height = heights_[row * Side + column];
                        // The higher surface wins. On a foot of 0.4, a ball of radius 0.1 has its
                        // top at 0.372 - 0.03 + 0.1 = 0.442.
                        height = std::max(height, 0.93f * foot - 0.3f * radius + std::sqrt(rest));
                    }
                }
            }
        }
    }

    void Soften() {
        // Reads from a copy, or texels already smoothed would flow into the next ones.
        const std::vector<float> sharp = heights_;
        for (int row = 1; row < Side - 1; ++row) {
            for (int column = 1; column < Side - 1; ++column) {
                const float* middle = &sharp[row * Side + column];
                heights_[row * Side + column] =
                    (2 * *middle + middle[-1] + middle[1] + middle[-Side] + middle[Side]) / 6;
            }
        }
    }

    /// 1 on the heads, 0 in the folds between them.
    float Standing(int column, int row) const {
        constexpr int Reach = 7;
        float around = 0;
        for (const auto& [x, y] : {std::pair(-1, 0), {1, 0}, {0, -1}, {0, 1}, {-1, -1}, {1, 1}, {-1, 1}, {1, -1}}) {
            // Sixteen heights: eight directions, each at 7 texels and, by whole-number division,
            // at 3.
            around += Height(column + x * Reach, row + y * Reach) + Height(column + x * Reach / 2, row + y * Reach / 2);
        }
        // Level ground gives 0.55. What stands 0.1 above its surroundings reaches 1, and Write
        // cuts off the rest.
        return 0.55f + 4.5f * (Height(column, row) - around / 16);
    }

    float Thickness(int column, int row) const {
        const Vector2 at = PlaceOf(column, row);
        const Vector2 place = at * 2.3f + shift_;
        const float wisps = 0.6f * PerlinNoise(place.x, place.y) + 0.4f * PerlinNoise(place.x * 2.7f, place.y * 2.7f);
        const float body = Smooth(0, 0.6f, Height(column, row));
        // Fades to nothing before the edge of the cell, so that no picture shows a border or runs
        // into its neighbour.
        return body * std::clamp(0.1f + 1.6f * wisps, 0.0f, 1.0f) * (1 - Smooth(0.75f, 0.98f, glm::length(at)));
    }

    RandomStream chance_;
    float shift_;
    std::vector<float> heights_ = std::vector<float>(Side * Side);
};

std::vector<std::uint8_t> Paint() {
    constexpr int Width = Side * SmokeSheet;
    std::vector<std::uint8_t> pixels(Width * Width * 4);
    for (int number = 0; number < SmokeSheet * SmokeSheet; ++number) {
        // Number 5 is in row 1 and column 2: 1 * 128 * 384 + 2 * 128 = texel 49408.
        const int first = number / SmokeSheet * Side * Width + number % SmokeSheet * Side;
        Billow(number).Write(&pixels[static_cast<std::size_t>(first) * 4], Width);
    }
    return pixels;
}

}  // namespace

Texture& SmokePictures() {
    // Made once and never freed, so the reference stays valid to the end of the program. The
    // channels hold measures and not colours, hence no sRGB.
    static Texture& pictures = *new Texture("Smoke",
                                            {.Width = Side * SmokeSheet,
                                             .Height = Side * SmokeSheet,
                                             .Filter = TextureFilter::Trilinear,
                                             .Srgb = false,
                                             .Mipmaps = true},
                                            Paint());
    return pictures;
}

}  // namespace Ordovan::Presentation
