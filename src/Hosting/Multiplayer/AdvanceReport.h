#pragma once

#include <cstdint>

namespace Ordovan::Hosting {

enum class FrameStatus : std::int32_t { Advanced, InvalidElapsedTime, Reentrant };

/// How a frame went.
struct AdvanceReport {
    FrameStatus Status{};
    double RequestedSeconds = 0;
    /// What the match was advanced by: long frames are cut.
    double AcceptedSeconds = 0;

    bool operator==(const AdvanceReport&) const = default;
};

}  // namespace Ordovan::Hosting
