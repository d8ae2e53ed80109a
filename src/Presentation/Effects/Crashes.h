#pragma once

#include <vector>

#include "Engine/Scene/Component.h"
#include "Engine/Scene/Node.h"

namespace Ordovan::Presentation {

class EffectKit;

/// Aircraft that were shot down: burning, they spiral to the ground and burst there. What is left of them burns out
/// and sinks into the ground.
class Crashes : public Engine::Component {
public:
    static constexpr int Order = 20;
    /// From the hit to the ground.
    static constexpr float FallSeconds = 2.2f;

    /// `kit` must outlive it.
    Crashes(Engine::Node& node, EffectKit& kit) : Component(node), kit_(kit) {}

    /// As it is shown now. When too many fall already, or the machine is too slow for it, the wreck lies there at once.
    void Fall(const Engine::Node& aircraft, std::int64_t seed);
    int FallingCount() const { return static_cast<int>(falling_.size()); }

    void Update() override;

private:
    struct Wreck {
        Engine::Handle<Engine::Node> Body;
        Engine::Vector3 From{0};
        Engine::Quaternion Turn{1, 0, 0, 0};
        float Spin = 1;
        double Start = 0;
        double NextPuff = 0;
    };

    struct Remains {
        Engine::Handle<Engine::Node> Body;
        double Start = 0;
    };

    /// Where it flew when it was hit, level.
    static Engine::Vector3 AheadOf(const Wreck& wreck);
    void Move(Wreck& wreck, float share);
    void Land(Wreck& wreck);
    void Sink();

    EffectKit& kit_;
    std::vector<Wreck> falling_;
    /// Oldest first.
    std::vector<Remains> lying_;
};

}  // namespace Ordovan::Presentation
