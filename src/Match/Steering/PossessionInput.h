#pragma once

#include "Match/Entities/Entity.h"

namespace Ordovan::Match {

/// What a player who steers a unit does at this moment. A yaw of 0 looks along +z and grows toward +x; a positive pitch
/// looks up.
struct PossessionInput {
    EntityKey Unit{};
    /// Numbers the inputs for one unit; each is higher than the last.
    std::int64_t Seq = 0;
    /// Over the ground, in world directions, for infantry and helicopters; for all others MoveZ is the throttle and
    /// MoveX steers.
    double MoveX = 0;
    double MoveZ = 0;
    double YawRadians = 0;
    double PitchRadians = 0;
    /// The trigger is held.
    bool Fire = false;
    /// The weapon fires once each time the trigger is pulled.
    bool SemiAuto = false;
};

}  // namespace Ordovan::Match
