#pragma once

#include <vector>

#include "Engine/Render/Components/LooseDrawable.h"
#include "Match/Picture/Snapshots.h"

namespace Ordovan::Presentation {

/// Heavy gas over poisoned ground. It lies low, rolls about and drifts with the wind, in shreds at its rim.
///
///     auto& gas = node.Add<GasCloud>(kit.Smoke.Billows());
///     gas.Cover(*view.ToxicZones);
class GasCloud : public Engine::LooseDrawable {
public:
    GasCloud(Engine::Node& node, const Engine::Handle<Engine::Material>& billows)
        : LooseDrawable(node), billows_(billows) {}

    /// Gas spreads over what is new among these, and leaves what is no longer.
    void Cover(const std::vector<Match::ToxicZoneSnapshot>& zones);

    Engine::Bounds WorldBounds() const override;
    bool Advance(float seconds) override;
    void AppendTriangles(Engine::RenderFrame& frame) const override;
    const Engine::Material* Paint() const override { return billows_.Get(); }

private:
    struct Bank {
        Match::ToxicZoneSnapshot Ground;
        bool Stays = true;
        /// From 0, when there is none yet or no more, to 1.
        float Density = 0;
    };

    Engine::Handle<Engine::Material> billows_;
    std::vector<Bank> banks_;
    float age_ = 0;
};

}  // namespace Ordovan::Presentation
