#pragma once

#include <cmath>

#include "Definitions/UnitDefinitions.h"
#include "Presentation/Units/MovingParts.h"

namespace Ordovan::Presentation {

/// What gives a unit weight: vehicles rock on their springs when they pull away, brake, turn and fire; aircraft bank
/// and pitch. Soldiers and buildings stand straight.
///
///     Lean lean(unitDefinition);
///     lean.Advance(activity);
///     node.SetLocalRotation(Rotation({lean.Pitch(), heading, lean.Roll()}));
class Lean {
public:
    /// Null is a building.
    explicit Lean(const UnitDefinition* unit);

    void Advance(const Activity& activity);
    /// Degrees from its nose to where the gun points.
    void Fire(float gunYaw);

    /// Degrees: the nose goes up, the right side of who looks along z goes up.
    float Pitch() const { return pitch_.Angle; }
    float Roll() const { return roll_.Angle; }
    /// Above the place where it is.
    float Rise() const { return rise_; }

private:
    enum class Kind { Stiff, Sprung, Jet, Helicopter };

    struct Spring {
        float Angle = 0;
        /// Degrees a second.
        float Speed = 0;

        void Pull(float target, float stiffness, float damping, float seconds);
        bool IsStill(float target) const { return std::abs(Angle - target) < 0.02f && std::abs(Speed) < 0.1f; }
    };

    void Rock(const Activity& activity);
    void Fly(const Activity& activity);

    Kind kind_;
    /// How hard its shots push.
    float kick_ = 0;
    Spring pitch_;
    Spring roll_;
    float speed_ = 0;
    float turnRate_ = 0;
    float height_ = 0;
    float climb_ = 0;
    float driven_ = 0;
    float rise_ = 0;
};

}  // namespace Ordovan::Presentation
