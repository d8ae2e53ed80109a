#include "Presentation/Markers/VeterancyBadges.h"

#include <numbers>

#include "Engine/Render/Components/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Units/EntityView.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr Color Silver{0.85f, 0.9f, 0.98f, 0.95f};
constexpr Color Gold{1, 0.84f, 0.05f, 0.98f};
constexpr Color Outline{0.08f, 0.08f, 0.1f, 0.85f};
constexpr float AboveUnit = 0.9f;
constexpr float FlashSeconds = 0.75f;

}  // namespace

VeterancyBadges::VeterancyBadges(Node& node, const EntityView& entities)
    : Component(node),
      entities_(entities),
      paint_("Badge", MaterialRole::Sprite),
      shown_(node.Add<QuadRenderer>(paint_)) {
    paint_.Queue = RenderQueue::Transparent + 22;
}

void VeterancyBadges::LateUpdate() {
    ++frame_;
    badges_ = 0;
    shown_.Clear();
    const Camera* camera = Camera::Main(GetScene());
    if (!camera) {
        return;
    }
    const Node& eye = camera->GetNode();
    right_ = eye.Right();
    up_ = eye.Up();
    const double now = GetScene().Time().Now;
    entities_.Visit([&](const Core::ViewEntity& unit, const EntityVisual&) {
        if (unit.Key.Kind != Core::EntityKind::Unit) {
            return;
        }
        const auto [known, isNew] = ranks_.try_emplace(unit.Key);
        const Vector3 at = *entities_.TryGetAnchor(unit.Key, Anchor::Top) + Vector3(0, AboveUnit, 0);
        if (!isNew && unit.IsAlive && unit.Rank > known->second.Rank) {
            flashes_.push_back({at, now});
        }
        known->second = {unit.Rank, frame_};
        if (unit.Rank < 1 || !unit.IsAlive || unit.IsGarrisoned || entities_.IsHeld(unit.Key)) {
            return;
        }
        ++badges_;
        // Far away it grows, so that it can still be read.
        const float size = std::clamp(glm::distance(at, eye.Position()) / 80, 0.8f, 2.0f);
        if (unit.Rank == 1) {
            AddChevron(at, size, Silver);
        } else {
            AddChevron(at - up_ * (0.34f * size), size, Gold);
            AddChevron(at + up_ * (0.34f * size), size, Gold);
        }
    });
    std::erase_if(ranks_, [this](const auto& entry) { return entry.second.Seen != frame_; });
    ShowFlashes(now);
}

void VeterancyBadges::AddChevron(const Vector3& middle, float size, const Color& tint) {
    AddArms(middle, 1.9f * size, 0.95f * size, Outline);
    AddArms(middle, 1.6f * size, 0.6f * size, tint);
}

void VeterancyBadges::AddArms(const Vector3& middle, float width, float height, const Color& tint) {
    // Both arms are as thick as half the height, and fall by as much.
    const Vector3 thick = up_ * (height / 4);
    const Vector3 apex = middle + thick;
    for (const float side : {-0.5f, 0.5f}) {
        const Vector3 foot = middle + right_ * (side * width) - thick;
        shown_.Add({{foot - thick, foot + thick, apex + thick, apex - thick}, tint});
    }
}

void VeterancyBadges::ShowFlashes(double now) {
    constexpr int Corners = 20;
    std::erase_if(flashes_, [now](const Flash& flash) { return now - flash.Start >= FlashSeconds; });
    for (const Flash& flash : flashes_) {
        const float share = static_cast<float>(now - flash.Start) / FlashSeconds;
        const float outer = 0.6f + 3 * std::sqrt(share);
        const auto rim = [&](int corner, float radius) {
            const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(corner) / Corners;
            return flash.At + (right_ * std::cos(angle) + up_ * std::sin(angle)) * radius;
        };
        for (int i = 0; i < Corners; ++i) {
            shown_.Add({{rim(i, 0.75f * outer), rim(i, outer), rim(i + 1, outer), rim(i + 1, 0.75f * outer)},
                        Gold.WithAlpha(1 - share * share)});
        }
    }
}

}  // namespace Ordovan::Presentation
