#pragma once

#include <vector>

#include "Presentation/Effects/Kit/Puffs.h"

namespace Ordovan::Presentation {

/// Burning pieces that an explosion throws about. Each draws a line of fire and smoke through the air until it lies on
/// the ground.
///
///     cinders.Throw(blast, 6, 1.5f, {});
class Cinders {
public:
    explicit Cinders(Puffs& smoke) : smoke_(smoke) {}

    /// What was moving when it burst takes its pieces along with this `drift`.
    void Throw(const Engine::Vector3& at, int count, float size, const Engine::Vector3& drift);
    /// Once a frame.
    void Fly(float seconds);

private:
    struct Piece {
        Engine::Vector3 Place;
        Engine::Vector3 Velocity;
        float Size;
        float Age = 0;
        float NextPuff = 0;
    };

    Puffs& smoke_;
    std::vector<Piece> pieces_;
    /// Gives each piece another way.
    int thrown_ = 0;
};

}  // namespace Ordovan::Presentation
