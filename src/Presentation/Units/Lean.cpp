/*
 * Turns a unit's motion in each frame into pitch, roll and rise for drawing. The constructor picks
 * one of four kinds, and stiff ones skip everything else. Advance smooths the turn rate, then
 * hands over to Rock on the ground or to Fly in the air; both work out target angles that two
 * damped springs chase. Fire adds speed to those springs rather than an angle, so a shot shows
 * from the next Advance on.
 */
#include "Presentation/Units/Lean.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

// Degrees for each unit a second squared, and for each unit a second times each degree a second.
constexpr float PitchByPull = 0.16f;
constexpr float RollByTurn = 0.0032f;
constexpr float SteepestRock = 5;

constexpr float KickOfCannon = 34;
constexpr float KickOfOthers = 5;

constexpr float JetBank = 42;
constexpr float HelicopterBank = 20;

// Gets equally far in the same time at any frame rate: at a rate of 5, a fifth of a second closes
// about 63 percent of the gap.
float Follow(float value, float target, float rate, float seconds) {
    return value + (target - value) * (1 - std::exp(-rate * seconds));
}

}  // namespace

void Lean::Spring::Pull(float target, float stiffness, float damping, float seconds) {
    // Small steps, so that a slow frame doesn't throw it over.
    const int steps = std::max(static_cast<int>(seconds / 0.02f), 1);
    const float step = seconds / static_cast<float>(steps);
    for (int i = 0; i < steps; ++i) {
        // The angle uses the speed just changed; the other way round, the steps would tend to feed
        // the swing.
        Speed += ((target - Angle) * stiffness - Speed * damping) * step;
        Angle += Speed * step;
    }
}

Lean::Lean(const UnitDefinition* unit) : kind_(Kind::Stiff) {
    if (!unit || unit->Category != UnitCategory::Vehicle) {
        return;
    }
    kind_ = !unit->IsAir ? Kind::Sprung : unit->Hovers ? Kind::Helicopter : Kind::Jet;
    kick_ = unit->WeaponType == WeaponType::Cannon ? KickOfCannon : KickOfOthers;
}

void Lean::Fire(float gunYaw) {
    if (kind_ == Kind::Sprung) {
        const float yaw = glm::radians(gunYaw);
        // A gun at 0 degrees puts the whole kick into pitch, one at 90 degrees all of it into
        // roll.
        pitch_.Speed += kick_ * std::cos(yaw);
        roll_.Speed += kick_ * std::sin(yaw);
    }
}

void Lean::Advance(const Activity& activity) {
    if (kind_ == Kind::Stiff || activity.Seconds <= 0) {
        return;
    }
    turnRate_ = Follow(turnRate_, activity.Turn / activity.Seconds, 8, activity.Seconds);
    if (kind_ == Kind::Sprung) {
        Rock(activity);
    } else {
        Fly(activity);
    }
}

void Lean::Rock(const Activity& activity) {
    const float seconds = activity.Seconds;
    const bool isStill = activity.Travel == 0 && activity.Turn == 0 && speed_ == 0;
    // A shot leaves speed in the springs, so a standing vehicle rocks on until both have settled.
    if (isStill && pitch_.IsStill(0) && roll_.IsStill(0)) {
        return;
    }
    const float before = speed_;
    const float speed = activity.Travel < 0 ? -activity.Speed : activity.Speed;
    speed_ = Follow(speed_, speed, 5, seconds);
    // Follow only creeps toward zero, which would keep the test for stillness above failing for
    // long.
    speed_ = std::abs(speed_) < 0.05f && speed == 0 ? 0 : speed_;
    const float pull = (speed_ - before) / seconds;
    driven_ += activity.Travel;
    const float drives = std::min(std::abs(speed_) / 8, 1.0f);
    // Ground is never quite even.
    const float bump = std::sin(driven_ * 0.9f) * 0.5f * drives;
    const float sway = std::sin(driven_ * 0.53f) * 0.7f * drives;
    pitch_.Pull(std::clamp(pull * PitchByPull, -SteepestRock, SteepestRock) + bump, 130, 7, seconds);
    // 10 units and 90 degrees a second lean it by 2.88 degrees.
    roll_.Pull(std::clamp(-turnRate_ * speed_ * RollByTurn, -SteepestRock, SteepestRock) + sway, 110, 7, seconds);
    rise_ = 0.05f * drives * std::sin(driven_ * 1.8f);
}

void Lean::Fly(const Activity& activity) {
    const float seconds = activity.Seconds;
    speed_ = Follow(speed_, activity.Speed, 3, seconds);
    climb_ = Follow(climb_, (activity.Height - height_) / seconds, 4, seconds);
    height_ = activity.Height;
    const bool isJet = kind_ == Kind::Jet;
    const float bank = isJet ? JetBank : HelicopterBank;
    const float moves = std::min(speed_ / 12, 1.0f);
    // Counting at least 6 units a second forward keeps a slow climb from looking vertical; while
    // it hovers, moves takes the angle out altogether.
    const float climbs = glm::degrees(std::atan2(climb_, std::max(speed_, 6.0f)));
    // A helicopter hangs below its rotor and flies nose down.
    const float pitch = std::clamp(climbs, -25.0f, 25.0f) * moves - (isJet ? 0 : 0.45f * std::min(speed_, 26.0f));
    pitch_.Pull(pitch, 16, 7, seconds);
    // From 12 units a second on, a jet reaches its full 42 degrees when it turns by 120 degrees a
    // second.
    roll_.Pull(std::clamp(turnRate_ * 0.35f * moves, -bank, bank), 22, 8, seconds);
    rise_ = isJet ? 0 : 0.25f * static_cast<float>(std::sin(2.1 * activity.Now));
}

}  // namespace Ordovan::Presentation
