#pragma once

#include <cstdint>

#include "Engine/Math.h"

namespace Ordovan::Presentation {

/// A place to look from, and which way.
struct ViewPose {
    Engine::Vector3 Position{0};
    Engine::Quaternion Rotation{1, 0, 0, 0};
};

enum class FpsTransitionKind : std::uint8_t { None, Enter, Exit, Death };

/// Times the moments between two ways of seeing the battle: into a unit, out of it, and its end.
///
///     transitions.Begin(FpsTransitionKind::Enter);
///     if (transitions.Tick(seconds) == FpsTransitionKind::Exit) ...     // it is over
class FpsTransitions {
public:
    static double Seconds(FpsTransitionKind kind);

    /// In place of whatever runs.
    void Begin(FpsTransitionKind kind);
    /// What came to its end in this frame.
    FpsTransitionKind Tick(double seconds);

    FpsTransitionKind Kind() const { return kind_; }
    bool IsActive() const { return kind_ != FpsTransitionKind::None; }
    /// From 0 to 1, softly at both ends; 1 while nothing runs.
    float Eased() const;

private:
    FpsTransitionKind kind_ = FpsTransitionKind::None;
    double elapsed_ = 0;
};

ViewPose Blend(const ViewPose& from, const ViewPose& to, float share);

}  // namespace Ordovan::Presentation
