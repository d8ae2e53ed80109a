#pragma once

#include <vector>

#include "Engine/Render/Components/LooseDrawable.h"

namespace Ordovan::Presentation {

/// What stands over the place of a nuclear blast: a ball of fire that rises on its stem and rolls up into a cap, while
/// a wall of dust runs over the ground. Its billows don't fly by themselves: each has its way through the cloud.
///
///     auto& clouds = node.Add<MushroomCloud>(kit.Smoke.Billows());
///     clouds.Rise(target, kit.Smoke.Earth());
class MushroomCloud : public Engine::LooseDrawable {
public:
    MushroomCloud(Engine::Node& node, const Engine::Handle<Engine::Material>& billows)
        : LooseDrawable(node), billows_(billows) {}

    /// The wall of dust is made of `earth`.
    void Rise(const Engine::Vector3& at, const Engine::Color& earth);

    Engine::Bounds WorldBounds() const override;
    bool Advance(float seconds) override;
    void AppendTriangles(Engine::RenderFrame& frame) const override;
    const Engine::Material* Paint() const override { return billows_.Get(); }

private:
    struct Cloud {
        Engine::Vector3 Foot{0};
        Engine::Color Earth{};
        float Age = 0;
    };

    Engine::Handle<Engine::Material> billows_;
    std::vector<Cloud> clouds_;
};

}  // namespace Ordovan::Presentation
