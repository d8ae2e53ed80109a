#include "Engine/System/ScreenSizes.h"

#include <algorithm>

namespace Ordovan::Engine {

namespace {

constexpr WindowSize Smallest{960, 540};

std::int64_t Area(const WindowSize& size) {
    return std::int64_t{size.Width} * size.Height;
}

}  // namespace

ScreenSizes::ScreenSizes(const std::vector<WindowSize>& supported, WindowSize current) : current_(current) {
    for (const WindowSize& size : supported) {
        if (size.Width >= Smallest.Width && size.Height >= Smallest.Height &&
            std::ranges::find(sizes_, size) == sizes_.end()) {
            sizes_.push_back(size);
        }
    }
    if (sizes_.empty()) {
        sizes_.push_back(current);
    }
    std::ranges::stable_sort(sizes_, {}, Area);
}

WindowSize ScreenSizes::Next(int steps) const {
    const auto distance = [this](const WindowSize& size) {
        const std::int64_t width = size.Width - current_.Width;
        const std::int64_t height = size.Height - current_.Height;
        return width * width + height * height;
    };
    const auto count = static_cast<int>(sizes_.size());
    const auto nearest = static_cast<int>(std::ranges::min_element(sizes_, {}, distance) - sizes_.begin());
    return sizes_[static_cast<std::size_t>(((nearest + steps) % count + count) % count)];
}

}  // namespace Ordovan::Engine
