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

    /// Ends the transition that runs, if any.
    void Begin(FpsTransitionKind kind);
    /// What came to its end in this frame.
    FpsTransitionKind Tick(double seconds);

    FpsTransitionKind Kind() const { return kind_; }
    bool IsActive() const { return kind_ != FpsTransitionKind::None; }
    /// How far the transition is, from 0 to 1, softly at both ends; 1 while none runs.
    float Eased() const;

private:
    FpsTransitionKind kind_ = FpsTransitionKind::None;
    double elapsed_ = 0;
};

ViewPose Blend(const ViewPose& from, const ViewPose& to, float share);

}  // namespace Ordovan::Presentation
