#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "Base/Gradual.h"
#include "Engine/Math.h"
#include "Presentation/World/Ground/GroundColors.h"
#include "Presentation/World/Ground/ScalarField.h"

namespace Ordovan::Presentation {

enum class GroundLayer : std::uint8_t {
    Dirt,
    Rock,
    Scorch,
    /// Wheel marks.
    Rut,
    /// Earth thrown up around a crater.
    Rim,
    Count
};

/// The finished pictures, as Engine::MaterialRole::Ground wants them; rows go up.
struct PaintedGround {
    std::vector<std::uint8_t> Cover;
    std::vector<std::uint8_t> Relief;
    bool operator==(const PaintedGround&) const = default;
};

/// Paints the ground of a map once, while it is built: stages stamp soft, rough-edged marks into layers, and all layers
/// together say what lies where and how it rises and falls.
///
///     MapGroundPainter painter({-128, -128, 1024, 1024}, 2048);
///     painter.Road(points, 7, 1);
///     painter.Disc(GroundLayer::Scorch, {120, 80}, 5, 0.9f, 0.5f);
///     texture.Upload(painter.Compose(colors, seed).Finish().Cover);
class MapGroundPainter {
public:
    /// `texels` along the longer side of `area`.
    MapGroundPainter(const Engine::Rectangle& area, int texels);

    int Width() const { return width_; }
    int Height() const { return height_; }
    /// 0 to 1.
    float Weight(GroundLayer layer, int column, int row) const;
    /// The same at a place within the area.
    float WeightAt(GroundLayer layer, const Engine::Vector2& at) const;

    // A mark replaces what is weaker. `feather` is the share of the radius that fades out, or units beyond a rectangle.
    void Disc(GroundLayer layer, const Engine::Vector2& center, float radius, float strength, float feather);
    void Ring(GroundLayer layer, const Engine::Vector2& center, float inner, float outer, float strength,
              float feather);
    void Rect(GroundLayer layer, const Engine::Vector2& low, const Engine::Vector2& high, float strength,
              float feather);
    /// Dirt with two wheel marks, which peter out toward each of `ends`.
    void Road(const std::vector<Engine::Vector2>& points, float width, float strength,
              const std::vector<Engine::Vector2>& ends = {});
    /// A field that was ploughed once, along `way`.
    void Furrows(const Engine::Vector2& center, const Engine::Vector2& half, const Engine::Vector2& way,
                 float strength);
    /// `weightAt` says how strong it is at each place.
    template <typename Function>
    Gradual Everywhere(GroundLayer layer, Function weightAt);

    GradualOf<PaintedGround> Compose(const GroundColors& colors, std::uint32_t seed) const;

private:
    static constexpr int RowsAtOnce = 64;

    struct Texels {
        int Left;
        int Near;
        int Right;
        int Far;
    };

    Engine::Vector2 PointAt(int column, int row) const {
        return Engine::Vector2(area_.X, area_.Y) + (Engine::Vector2(column, row) + 0.5f) / density_;
    }
    /// Those that a mark touches; none when it lies outside, is no number or would be more work than a map may ask for.
    bool Grant(const Engine::Vector2& low, const Engine::Vector2& high, Texels& texels);
    template <typename Function>
    void Stamp(GroundLayer layer, const Engine::Vector2& low, const Engine::Vector2& high, const Function& weightAt);
    void Raise(GroundLayer layer, int column, int row, float weight);
    /// How far marks raise and sink the ground along a row.
    std::vector<float> HeightsOf(int row) const;
    /// Roughens every edge.
    static float EdgeNoise(const Engine::Vector2& point);

    Engine::Rectangle area_;
    /// Texels a unit.
    float density_;
    int width_;
    int height_;
    std::int64_t work_ = 0;
    std::array<std::vector<std::uint8_t>, static_cast<std::size_t>(GroundLayer::Count)> layers_;
};

template <typename Function>
Gradual MapGroundPainter::Everywhere(GroundLayer layer, Function weightAt) {
    for (int row = 0; row < height_; ++row) {
        for (int column = 0; column < width_; ++column) {
            Raise(layer, column, row, weightAt(PointAt(column, row)));
        }
        if (row % RowsAtOnce == 0) {
            co_yield 0;
        }
    }
}

}  // namespace Ordovan::Presentation
