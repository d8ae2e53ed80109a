/*
 * Mixes the two keys around a time; outside them the end colours hold.
 */
#include "Engine/Render/Resources/Gradient.h"

namespace Ordovan::Engine {

Color Gradient::At(float time) const {
    if (Keys.empty()) {
        return {};
    }
    const auto next = std::ranges::find_if(Keys, [&](const ColorKey& key) { return key.At >= time; });
    if (next == Keys.begin()) {
        return next->Tint;
    }
    if (next == Keys.end()) {
        return Keys.back().Tint;
    }
    const ColorKey& last = next[-1];
    // Never divides by zero, as last.At < time <= next->At. Keys at 0.2 and 0.6 mix by 0.25 at
    // 0.3.
    return Mix(last.Tint, next->Tint, (time - last.At) / (next->At - last.At));
}

}  // namespace Ordovan::Engine
