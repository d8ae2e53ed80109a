#pragma once

#include "Engine/Math.h"

namespace Ordovan::Presentation {

/// Leads one unit evenly through the places where the match has it, though the match moves it only a few times a
/// second. It arrives a little late, so that it never has to stop and wait for the next place.
class Glide {
public:
    /// `now` is the player's clock; `matchTime` tells how long the unit took.
    void MoveTo(const Engine::Vector3& place, double now, double matchTime);
    void JumpTo(const Engine::Vector3& place);

    Engine::Vector3 At(double now) const;
    /// Units a second; 0 once it has arrived.
    Engine::Vector3 Velocity(double now) const;

private:
    Engine::Vector3 from_{0};
    Engine::Vector3 to_{0};
    double start_ = 0;
    double movedAt_ = 0;
    /// Between two places.
    float interval_ = 0;
    float duration_ = 0;
    bool placed_ = false;
};

}  // namespace Ordovan::Presentation
