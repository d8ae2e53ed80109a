#pragma once

#include <array>

#include "Engine/Math.h"

namespace Ordovan::Presentation {

/// Leads one unit evenly through the places where the match has it. The match moves it a few times a second, and the
/// news of that come now early, now late, as frames have it. So it stays about one place behind, and walks its way at
/// the pace at which places come on the whole.
class Glide {
public:
    /// `matchTime` tells how long the unit took.
    void MoveTo(const Engine::Vector3& place, double matchTime);

    /// Once a frame: where it is drawn.
    Engine::Vector3 Advance(float seconds);
    /// Units a second on the last stretch; 0 once it stands.
    const Engine::Vector3& Velocity() const { return velocity_; }

private:
    Engine::Vector3 Place() const;

    /// Newest first.
    std::array<Engine::Vector3, 3> places_{};
    /// How many places it is behind the newest.
    float behind_ = 0;
    /// Places a second.
    float pace_ = 0;
    /// Seconds from one place to the next.
    float interval_ = 0;
    double movedAt_ = 0;
    Engine::Vector3 velocity_{0};
    bool isPlaced_ = false;
};

}  // namespace Ordovan::Presentation
