#include "UI/Battle/Map/MapPlot.h"

#include <algorithm>
#include <cmath>

namespace Ordovan::UI {

using Engine::Color;
using Engine::Vector2;

MapPlot::MapPlot(Vector2 world, int width, int height)
    : density_(Vector2(width, height) / world),
      width_(width),
      height_(height),
      pixels_(static_cast<std::size_t>(width) * height * 4) {}

void MapPlot::Fill(Color color) {
    for (int row = 0; row < height_; ++row) {
        for (int column = 0; column < width_; ++column) {
            Set(column, row, color);
        }
    }
}

void MapPlot::Box(Vector2 center, Vector2 size, Color color, int least) {
    const Vector2 pixels = glm::max(glm::round(ToPixels(size)), Vector2(static_cast<float>(least)));
    // What stands at the edge is pushed inside, so that it shows whole.
    const Vector2 most = glm::max(Vector2(width_, height_) - pixels, Vector2(0));
    const Vector2 low = glm::clamp(glm::floor(ToPixels(center) - pixels / 2.0f + 0.5f), Vector2(0), most);
    const int right = std::min(width_, static_cast<int>(low.x + pixels.x));
    const int top = std::min(height_, static_cast<int>(low.y + pixels.y));
    for (int row = static_cast<int>(low.y); row < top; ++row) {
        for (int column = static_cast<int>(low.x); column < right; ++column) {
            Set(column, row, color);
        }
    }
}

void MapPlot::Line(const std::vector<Vector2>& points, Color color) {
    for (std::size_t i = 1; i < points.size(); ++i) {
        const Vector2 from = ToPixels(points[i - 1]);
        const Vector2 to = ToPixels(points[i]);
        const int steps = std::max(1, static_cast<int>(std::ceil(glm::distance(from, to) * 2)));
        for (int step = 0; step <= steps; ++step) {
            const Vector2 at = glm::floor(glm::mix(from, to, static_cast<float>(step) / static_cast<float>(steps)));
            Set(static_cast<int>(at.x), static_cast<int>(at.y), color);
        }
    }
}

void MapPlot::Diamond(Vector2 center, int radius, Color color) {
    const Vector2 at = glm::floor(ToPixels(center));
    for (int y = -radius; y <= radius; ++y) {
        for (int x = std::abs(y) - radius; x <= radius - std::abs(y); ++x) {
            Set(static_cast<int>(at.x) + x, static_cast<int>(at.y) + y, color);
        }
    }
}

Color MapPlot::At(int column, int row) const {
    const std::uint8_t* pixel = &pixels_[(static_cast<std::size_t>(row) * width_ + column) * 4];
    return {pixel[0] / 255.0f, pixel[1] / 255.0f, pixel[2] / 255.0f, pixel[3] / 255.0f};
}

void MapPlot::Set(int column, int row, Color color) {
    if (column < 0 || column >= width_ || row < 0 || row >= height_) {
        return;
    }
    std::uint8_t* pixel = &pixels_[(static_cast<std::size_t>(row) * width_ + column) * 4];
    for (const float channel : {color.R, color.G, color.B, color.A}) {
        *pixel++ = static_cast<std::uint8_t>(std::lround(std::clamp(channel, 0.0f, 1.0f) * 255));
    }
}

}  // namespace Ordovan::UI
