#pragma once

#include <memory>
#include <vector>

#include "Engine/Scene/Component.h"
#include "Presentation/Effects/Solids.h"

namespace Ordovan::Presentation {

class EffectKit;

/// Buildings that fall: blasts tear through them, they come down in a cloud of dust, and their rubble burns, smokes and
/// at last sinks into the ground.
///
///     rubble.Collapse(building.Root(), building.Radius(), seed);      // as it still stands
class Rubble : public Engine::Component {
public:
    static constexpr int Order = 20;

    /// `kit` must outlive it.
    Rubble(Engine::Node& node, EffectKit& kit) : Component(node), kit_(kit) {}

    void Collapse(const Engine::Node& building, float radius, std::uint32_t seed);
    int HeapCount() const { return static_cast<int>(heaps_.size()); }

    void Update() override;

private:
    struct Heap {
        std::unique_ptr<Solids> Parts;
        Engine::Vector3 Place{0};
        float Radius = 0;
        double Start = 0;
        bool Falls = true;
    };

    void Blow(const Heap& heap);
    void RaiseDust(const Heap& heap);

    EffectKit& kit_;
    /// Oldest first.
    std::vector<Heap> heaps_;
    double nextDust_ = 0;
    std::int64_t round_ = 0;
};

}  // namespace Ordovan::Presentation
