#pragma once

#include <array>

#include "Engine/Math.h"

namespace Ordovan::Presentation {

/// Leads one unit evenly through the places where the match has had it. News of those come late and at uneven times:
/// ten times a second, or only three over a slow line. So it is drawn where it was a little ago, just long enough for
/// the next news to be there when it gets to the end of its way.
class Glide {
public:
    /// Where a new picture of the match has it, also when it stands still.
    void MoveTo(const Engine::Vector3& place, double matchTime);

    /// Once a frame: where it is drawn.
    Engine::Vector3 Advance(float seconds);
    /// Units a second in this frame; 0 once it stands.
    const Engine::Vector3& Velocity() const { return velocity_; }

private:
    struct Step {
        double Time = 0;
        Engine::Vector3 Place{0};
    };

    void PutTo(const Engine::Vector3& place);
    void Add(double time, const Engine::Vector3& place);
    Engine::Vector3 PlaceAt(double time) const;

    /// Newest first.
    std::array<Step, 12> way_{};
    bool isPlaced_ = false;
    /// Match time of the newest picture, and the seconds since it came.
    double heardAt_ = 0;
    float silence_ = 0;
    /// Match time of the newest picture that had it elsewhere than before.
    double movedAt_ = 0;
    /// As it marches: seconds from one step to the news of the next, and units a second.
    float interval_ = 0.1f;
    float pace_ = 0;
    /// Match time until which some news may come much later than others.
    double bumpyUntil_ = 0;
    /// The moment of the match that is drawn.
    double shownAt_ = 0;
    Engine::Vector3 place_{0};
    Engine::Vector3 velocity_{0};
};

}  // namespace Ordovan::Presentation
