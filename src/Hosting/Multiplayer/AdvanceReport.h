#pragma once

#include "Core/Match/SimulationScheduler.h"

namespace Ordovan::Hosting {

/// How a frame went.
struct AdvanceReport {
    Core::FrameStatus Status{};
    double RequestedSeconds = 0;
    /// What the match was advanced by: long frames are cut.
    double AcceptedSeconds = 0;

    bool operator==(const AdvanceReport&) const = default;
};

}  // namespace Ordovan::Hosting
