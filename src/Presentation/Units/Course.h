#pragma once

#include "Match/Picture/ViewRecords.h"
#include "Presentation/Units/Activity.h"
#include "Presentation/Units/Glide.h"
#include "Presentation/Units/HeldUnit.h"

namespace Ordovan::Presentation {

/// How something gets about on the battlefield: where it is drawn, which way it looks and how fast it goes. Buildings
/// stand as they were put.
class Course {
public:
    /// Ground vehicles also drive backwards, and turn on the spot. Others look where they go.
    Course(const Match::ViewEntity& entity, const Engine::Vector3& place, bool isGroundVehicle);

    /// Where each new picture has it.
    void MoveTo(const Engine::Vector3& place, double matchTime) { glide_.MoveTo(place, matchTime); }
    /// One frame further. Where it stands, it turns to `target`; `held` is null unless the player steers it.
    Activity Advance(const Match::ViewEntity& entity, float seconds, const std::optional<Engine::Vector3>& target,
                     const HeldUnit* held);
    /// The same where nobody looks: nothing about it needs to be soft.
    void Pass(const Match::ViewEntity& entity, float seconds);

    const Engine::Vector3& Place() const { return place_; }
    /// Degrees; 0 looks along -z.
    float Heading() const { return heading_; }
    /// Units a second over the ground.
    float Speed() const { return speed_; }

private:
    float WantedHeading(const Match::ViewEntity& entity, const Engine::Vector3& velocity,
                        const std::optional<Engine::Vector3>& target) const;

    bool isGroundVehicle_;
    Glide glide_;
    /// From where the match has it to where the player steers it; it comes back softly when they leave.
    Engine::Vector3 ahead_{0};
    Engine::Vector3 place_;
    float heading_;
    float speed_ = 0;
};

}  // namespace Ordovan::Presentation
