#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "Content/Landscape/Crystal.h"
#include "Presentation/Units/Gait.h"

namespace Ordovan::Presentation {

/// Brings a model to life by the names of its parts: "Turret" and "Barrel" aim and kick back, legs
/// run under a "Torso" (see Gait), "Wheel" and "Tread" roll, "Rotor" and "TailRotor" spin, "Drill" cuts, "Dish" and
/// "Crane" turn, "PumpArm" rocks.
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
    /// What a harvester has on board; null for all others.
    Engine::Node* Cargo(Content::CrystalKind kind) const {
        return kind == Content::CrystalKind::Blue ? blueCargo_ : cargo_;
    }
    /// Where steam leaves it.
    const std::vector<Engine::Node*>& Chimneys() const { return chimneys_; }
    const std::vector<Joint>& Gates() const { return gates_; }
    void OpenGates(bool open) { opensGates_ = open; }

private:
    struct Spinner {
        Joint Of;
        /// Degrees a second about x, and about y.
        float Pitch;
        float Yaw;
    };

    void Take(Engine::Node& node);
    void Learn(const Joint& part);
    void Aim(const Activity& activity);
    /// How far up the target lies; none when there is nothing to aim at.
    std::optional<float> PitchTo(const std::optional<Engine::Vector3>& target, const Engine::Vector3& from) const;
    float Kick(double now) const;
    void Roll(const Activity& activity);
    void Work(const Activity& activity);
    void MoveGates(float seconds);

    Engine::Node& model_;
    std::int64_t seed_;
    Joint turret_;
    float turretYaw_ = 0;
    /// Has parts that only buildings, workers and aircraft have.
    bool works_ = false;
    Engine::Node* muzzle_ = nullptr;
    std::vector<Joint> wheels_;
    std::vector<Joint> treads_;
    Gait gait_;

    Joint barrel_;
    float barrelPitch_ = 0;
    std::vector<Joint> steered_;
    float rolled_ = 0;
    float turned_ = 0;
    /// Degrees of the front wheels.
    float steering_ = 0;

    std::vector<Spinner> spinners_;
    std::vector<Engine::Node*> beacons_;
    std::vector<Joint> banners_;
    std::vector<Joint> gates_;
    bool opensGates_ = false;
    /// From 0 to 1.
    float gatesOpen_ = 0;
    Joint drill_;
    Joint crane_;
    Joint pumpArm_;

    std::vector<Joint> all_;
    std::vector<Engine::Node*> chimneys_;
    Engine::Node* cargo_ = nullptr;
    Engine::Node* blueCargo_ = nullptr;
    double shotAt_ = -100;
};

}  // namespace Ordovan::Presentation
