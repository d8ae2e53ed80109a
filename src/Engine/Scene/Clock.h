#pragma once

#include <cstdint>

namespace Ordovan::Engine {

/// The time of the frame, the same for everyone who reads it. The game's own time follows `Scale` and stands still at
/// 0; the unscaled one always goes on, so menus use that.
///
///     node.SetLocalPosition(start + speed * static_cast<float>(scene.Time().Delta));
struct Clock {
    double Now = 0;
    double Delta = 0;
    double UnscaledNow = 0;
    double UnscaledDelta = 0;
    double Scale = 1;
    std::int64_t Frame = 0;

    void Advance(double seconds) {
        ++Frame;
        UnscaledDelta = seconds;
        UnscaledNow += seconds;
        Delta = seconds * Scale;
        Now += Delta;
    }
};

}  // namespace Ordovan::Engine
