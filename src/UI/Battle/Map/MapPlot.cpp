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

void MapPlot::Line(const std::vector<Vector2>& points, float width, Color color) {
    const float reach = width / 2 + 0.5f;
    const Vector2 last(width_ - 1, height_ - 1);
    for (std::size_t i = 1; i < points.size(); ++i) {
        const Vector2 from = ToPixels(points[i - 1]);
        const Vector2 way = ToPixels(points[i]) - from;
        const Vector2 low = glm::max(glm::floor(glm::min(from, from + way) - reach), Vector2(0));
        const Vector2 high = glm::min(glm::max(from, from + way) + reach, last);
        for (int row = static_cast<int>(low.y); row <= static_cast<int>(high.y); ++row) {
            for (int column = static_cast<int>(low.x); column <= static_cast<int>(high.x); ++column) {
                const Vector2 off = Vector2(column, row) + 0.5f - from;
                const float along = glm::dot(off, way) / std::max(glm::dot(way, way), 1e-6f);
                const float away = glm::distance(off, std::clamp(along, 0.0f, 1.0f) * way);
                if (away < reach) {
                    Set(column, row, Mix(At(column, row), color, std::min(reach - away, 1.0f)));
                }
            }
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

void MapPlot::Outline(Color color) {
    const std::vector<std::uint8_t> drawn = pixels_;
    const auto isDrawn = [&](int column, int row) {
        return column >= 0 && column < width_ && row >= 0 && row < height_ &&
               drawn[(static_cast<std::size_t>(row) * width_ + column) * 4 + 3] > 0;
    };
    for (int row = 0; row < height_; ++row) {
        for (int column = 0; column < width_; ++column) {
            if (!isDrawn(column, row) && (isDrawn(column - 1, row) || isDrawn(column + 1, row) ||
                                          isDrawn(column, row - 1) || isDrawn(column, row + 1))) {
                Set(column, row, color);
            }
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
