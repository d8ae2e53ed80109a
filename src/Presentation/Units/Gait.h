#pragma once

#include <vector>

#include "Presentation/Units/Activity.h"
#include "Presentation/Units/Joint.h"

namespace Ordovan::Presentation {

/// How somebody on legs moves: they run, stop to aim, and every other one goes down on a knee for it; who has nothing
/// to do looks around. Those without knees, such as dogs, only run.
class Gait {
public:
    /// `seed` keeps the members of a squad out of step.
    explicit Gait(std::int64_t seed);

    /// Takes a part by its name; false when it is none of a body.
    bool Take(const Joint& part);
    bool HasLegs() const { return !legs_.empty(); }

    /// `aimPitch` is how far up the target lies, in degrees; none without a target. `kick` goes from 0 to 1 with each
    /// shot.
    void Move(const Activity& activity, const std::optional<float>& aimPitch, float kick);

private:
    struct Leg {
        Joint Thigh;
        bool IsLeft;
    };

    void Step(const Leg& leg) const;
    /// `glance` is how far to one side they look.
    void Hold(float glance, float kick) const;

    std::int64_t seed_;
    std::vector<Leg> legs_;
    std::vector<Joint> shins_;
    Joint torso_;
    /// Radians through one left and one right step.
    float phase_;
    // How much each shows, from 0 to 1.
    float runs_ = 0;
    float aims_ = 0;
    float kneels_ = 0;
    float pitch_ = 0;
    /// Stands as it stood in the last frame, so that nothing has to be turned.
    bool isStill_ = false;
};

}  // namespace Ordovan::Presentation
