#pragma once

#include <algorithm>
#include <vector>

#include "Engine/Math.h"

namespace Ordovan::Presentation {

/// One number for each point of a square lattice over the map, and whatever lies between them.
///
///     ScalarField heights({-128, -128}, 4, 257, 257);
///     heights.Fill([](float x, float z) { return Hill(x, z); });
///     heights.At(12.5f, 40);
class ScalarField {
public:
    ScalarField() = default;
    ScalarField(const Engine::Vector2& origin, float step, int width, int height)
        : origin_(origin),
          step_(step),
          width_(width),
          height_(height),
          values_(static_cast<std::size_t>(width) * height) {}

    int Width() const { return width_; }
    int Height() const { return height_; }
    float Step() const { return step_; }
    const Engine::Vector2& Origin() const { return origin_; }
    Engine::Vector2 PointAt(int column, int row) const { return origin_ + Engine::Vector2(column, row) * step_; }

    float& operator()(int column, int row) { return values_[static_cast<std::size_t>(row) * width_ + column]; }
    float operator()(int column, int row) const { return values_[static_cast<std::size_t>(row) * width_ + column]; }

    /// Beyond the edge it stays as it is there.
    float At(float x, float z) const {
        const float column = std::clamp((x - origin_.x) / step_, 0.0f, static_cast<float>(width_ - 1));
        const float row = std::clamp((z - origin_.y) / step_, 0.0f, static_cast<float>(height_ - 1));
        const int left = std::min(static_cast<int>(column), width_ - 2);
        const int near = std::min(static_cast<int>(row), height_ - 2);
        const float u = column - static_cast<float>(left);
        const float v = row - static_cast<float>(near);
        const float* at = &values_[static_cast<std::size_t>(near) * width_ + left];
        const float low = at[0] + (at[1] - at[0]) * u;
        const float high = at[width_] + (at[width_ + 1] - at[width_]) * u;
        return low + (high - low) * v;
    }

    template <typename Function>
    void Fill(const Function& valueAt) {
        for (int row = 0; row < height_; ++row) {
            for (int column = 0; column < width_; ++column) {
                const Engine::Vector2 point = PointAt(column, row);
                (*this)(column, row) = valueAt(point.x, point.y);
            }
        }
    }

    /// Each point becomes the mean of those up to `reach` steps away along both axes.
    void Blur(int reach);

private:
    Engine::Vector2 origin_{0};
    float step_ = 1;
    int width_ = 0;
    int height_ = 0;
    std::vector<float> values_;
};

}  // namespace Ordovan::Presentation
