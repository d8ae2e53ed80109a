#pragma once

#include <unordered_map>
#include <vector>

#include "Core/Match/Entity.h"
#include "Engine/Render/Components/QuadRenderer.h"
#include "Engine/Scene/Component.h"

namespace Ordovan::Presentation {

class EntityView;

/// Chevrons over those who have proved themselves: a silver one for the first rank, two golden ones above it. A ring
/// flashes where somebody has just gained a rank.
class VeterancyBadges : public Engine::Component {
public:
    static constexpr int Order = 110;

    /// `entities` must outlive them.
    VeterancyBadges(Engine::Node& node, const EntityView& entities);

    int BadgeCount() const { return badges_; }
    int FlashCount() const { return static_cast<int>(flashes_.size()); }

    void LateUpdate() override;

private:
    struct Known {
        int Rank = 0;
        std::int64_t Seen = 0;
    };
    struct Flash {
        Engine::Vector3 At{0};
        double Start = 0;
    };

    void AddChevron(const Engine::Vector3& middle, float size, const Engine::Color& tint);
    void AddArms(const Engine::Vector3& middle, float width, float height, const Engine::Color& tint);
    void ShowFlashes(double now);

    const EntityView& entities_;
    Engine::Material paint_;
    Engine::QuadRenderer& shown_;
    std::unordered_map<Core::EntityKey, Known> ranks_;
    std::vector<Flash> flashes_;
    Engine::Vector3 right_{1, 0, 0};
    Engine::Vector3 up_{0, 1, 0};
    int badges_ = 0;
    std::int64_t frame_ = 0;
};

}  // namespace Ordovan::Presentation
