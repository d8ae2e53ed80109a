#pragma once

#include <cstdint>
#include <vector>

#include "Engine/Math.h"

namespace Ordovan::UI {

/// A small map as a picture: whoever draws on it names places as the match does.
///
///     MapPlot plot({768, 768}, 256, 256);
///     plot.Box({120, 80}, {16, 16}, Blue);
///     texture.Upload(plot.Pixels());
class MapPlot {
public:
    /// `world` is the size of the battlefield, x and z.
    MapPlot(Engine::Vector2 world, int width, int height);

    int Width() const { return width_; }
    int Height() const { return height_; }

    void Fill(Engine::Color color);
    /// `colorAt` tells the colour of each place.
    template <typename Function>
    void Paint(const Function& colorAt);
    /// Never smaller than `least` pixels each way.
    void Box(Engine::Vector2 center, Engine::Vector2 size, Engine::Color color, int least = 1);
    /// With soft edges; `width` in pixels.
    void Line(const std::vector<Engine::Vector2>& points, float width, Engine::Color color);
    /// `radius` in pixels.
    void Diamond(Engine::Vector2 center, int radius, Engine::Color color);
    /// Around all that is drawn so far on an empty plot.
    void Outline(Engine::Color color);

    /// Rgba8, rows going up.
    const std::vector<std::uint8_t>& Pixels() const { return pixels_; }
    Engine::Color At(int column, int row) const;

private:
    Engine::Vector2 ToPixels(Engine::Vector2 place) const { return place * density_; }
    void Set(int column, int row, Engine::Color color);

    Engine::Vector2 density_;
    int width_;
    int height_;
    std::vector<std::uint8_t> pixels_;
};

template <typename Function>
void MapPlot::Paint(const Function& colorAt) {
    for (int row = 0; row < height_; ++row) {
        for (int column = 0; column < width_; ++column) {
            Set(column, row, colorAt((Engine::Vector2(column, row) + 0.5f) / density_));
        }
    }
}

}  // namespace Ordovan::UI
