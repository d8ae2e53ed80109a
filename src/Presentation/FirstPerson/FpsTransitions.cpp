#include "Presentation/FirstPerson/FpsTransitions.h"

#include <utility>

namespace Ordovan::Presentation {

double FpsTransitions::Seconds(FpsTransitionKind kind) {
    switch (kind) {
        case FpsTransitionKind::Enter:
            return 0.4;
        case FpsTransitionKind::Exit:
            return 0.3;
        case FpsTransitionKind::Death:
            return 1.2;
        default:
            return 0;
    }
}

void FpsTransitions::Begin(FpsTransitionKind kind) {
    kind_ = kind;
    elapsed_ = 0;
}

FpsTransitionKind FpsTransitions::Tick(double seconds) {
    elapsed_ += seconds;
    return elapsed_ < Seconds(kind_) ? FpsTransitionKind::None : std::exchange(kind_, FpsTransitionKind::None);
}

float FpsTransitions::Eased() const {
    return IsActive() ? glm::smoothstep(0.0f, 1.0f, static_cast<float>(elapsed_ / Seconds(kind_))) : 1;
}

ViewPose Blend(const ViewPose& from, const ViewPose& to, float share) {
    return {glm::mix(from.Position, to.Position, share), glm::slerp(from.Rotation, to.Rotation, share)};
}

}  // namespace Ordovan::Presentation
