#pragma once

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
    int FlashCount() const { return flashes_; }

    void LateUpdate() override;

private:
    void AddChevron(const Engine::Vector3& middle, float size, const Engine::Color& tint);
    void AddArms(const Engine::Vector3& middle, float width, float height, const Engine::Color& tint);
    /// `age` goes from 0 to 1.
    void AddFlash(const Engine::Vector3& middle, float age);

    const EntityView& entities_;
    Engine::Material paint_;
    Engine::QuadRenderer& shown_;
    Engine::Vector3 right_{1, 0, 0};
    Engine::Vector3 up_{0, 1, 0};
    int badges_ = 0;
    int flashes_ = 0;
};

}  // namespace Ordovan::Presentation
