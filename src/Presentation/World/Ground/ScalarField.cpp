#include "Presentation/World/Ground/ScalarField.h"

namespace Ordovan::Presentation {

namespace {

/// Along `count` values that lie `stride` apart; beyond the ends they go on as they are there.
void BlurLine(float* line, int count, int stride, int reach, std::vector<float>& copy) {
    copy.resize(count);
    for (int i = 0; i < count; ++i) {
        copy[i] = line[static_cast<std::size_t>(i) * stride];
    }
    const auto at = [&](int i) { return copy[std::clamp(i, 0, count - 1)]; };
    float sum = 0;
    for (int i = -reach; i <= reach; ++i) {
        sum += at(i);
    }
    const float share = 1 / static_cast<float>(2 * reach + 1);
    for (int i = 0; i < count; ++i) {
        line[static_cast<std::size_t>(i) * stride] = sum * share;
        sum += at(i + reach + 1) - at(i - reach);
    }
}

}  // namespace

void ScalarField::Blur(int reach) {
    std::vector<float> copy;
    for (int row = 0; row < height_; ++row) {
        BlurLine(&values_[static_cast<std::size_t>(row) * width_], width_, 1, reach, copy);
    }
    for (int column = 0; column < width_; ++column) {
        BlurLine(&values_[column], height_, width_, reach, copy);
    }
}

}  // namespace Ordovan::Presentation
