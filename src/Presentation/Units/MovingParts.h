#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "Engine/Scene/Node.h"

namespace Ordovan::Presentation {

/// What a unit or a building does in this frame.
struct Activity {
    double Now = 0;
    float Seconds = 0;
    /// Units forward since the last frame; backwards is negative.
    float Travel = 0;
    /// Degrees turned since then.
    float Turn = 0;
    float Speed = 0;
    /// Above the ground plane.
    float Height = 0;
    /// What it aims at, in the world.
    std::optional<Engine::Vector3> Aim{};
    bool Harvests = false;
};

/// Brings a model to life by the names of its parts: "Turret" and "Barrel" aim and kick back, "LeftLeg" and "RightLeg"
/// walk under a "Torso", "Wheel" and "Tread" roll, "Rotor" and "TailRotor" spin, "Drill" cuts, "Dish" and "Crane" turn,
/// "PumpArm" rocks.
class MovingParts {
public:
    /// `seed` keeps the members of a squad out of step.
    MovingParts(Engine::Node& model, std::int64_t seed);

    void Animate(const Activity& activity);
    void Fire(double now) { shotAt_ = now; }
    /// As it was built: what is dead or unfinished doesn't move.
    void Rest();

    Engine::Node* Turret() const { return turret_.Node; }
    /// Degrees from the nose to where the gun points.
    float TurretYaw() const { return turretYaw_; }
    Engine::Node* Muzzle() const { return muzzle_; }
    Engine::Node* Cargo() const { return cargo_; }

private:
    /// A node, and how it rests.
    struct Part {
        Engine::Node* Node = nullptr;
        Engine::Vector3 Position{0};
        Engine::Quaternion Rotation{1, 0, 0, 0};

        // Degrees from how it rests
        void TurnAboutX(float degrees) const;
        void TurnAboutY(float degrees) const;
        void Shift(const Engine::Vector3& by) const;
    };
    struct Spinner {
        Part Of;
        /// Degrees a second about x, and about y.
        float Pitch;
        float Yaw;
    };

    void Take(Engine::Node& node);
    void Learn(const Part& part);
    void Aim(const Activity& activity);
    void Walk(const Activity& activity);
    void Roll(const Activity& activity);

    Engine::Node& model_;
    std::int64_t seed_;
    std::vector<Part> all_;
    Part turret_;
    Part barrel_;
    Part torso_;
    Part drill_;
    Part pumpArm_;
    Part crane_;
    std::vector<Part> legs_;
    std::vector<Part> wheels_;
    std::vector<Part> treads_;
    std::vector<Spinner> spinners_;
    Engine::Node* muzzle_ = nullptr;
    Engine::Node* cargo_ = nullptr;

    float turretYaw_ = 0;
    float barrelPitch_ = 0;
    float stride_ = 0;
    float gait_ = 0;
    float rolled_ = 0;
    float turned_ = 0;
    double shotAt_ = -100;
};

}  // namespace Ordovan::Presentation
