#include "Presentation/Markers/VeterancyBadges.h"

#include "Engine/Geometry.h"
#include "Engine/Render/Components/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Units/EntityView.h"
#include "Presentation/Units/EntityVisual.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr Color Silver{0.85f, 0.9f, 0.98f, 0.95f};
constexpr Color Gold{1, 0.84f, 0.05f, 0.98f};
constexpr Color Outline{0.08f, 0.08f, 0.1f, 0.85f};
/// Clear of the health bar.
constexpr float AboveUnit = 1.05f;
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
    badges_ = flashes_ = 0;
    shown_.Clear();
    const Camera* camera = Camera::Main(GetScene());
    if (!camera) {
        return;
    }
    const Node& eye = camera->GetNode();
    right_ = eye.Right();
    up_ = eye.Up();
    const double now = GetScene().Time().Now;
    entities_.Visit([&](const Match::ViewEntity& unit, const EntityVisual& visual) {
        if (unit.Rank < 1 || !visual.IsInSight() || !unit.IsAlive || entities_.IsHeld(unit.Key)) {
            return;
        }
        // As large on the screen from everywhere, so that it can be read, but never larger than whoever wears it.
        const Vector3 top = *entities_.TryGetAnchor(unit.Key, Anchor::Top);
        const float size = std::clamp(glm::distance(top, eye.Position()) / 80, 0.32f, 2.0f);
        const Vector3 at = top + up_ * (AboveUnit * size);
        if (const double age = now - visual.PromotedAt(); age < FlashSeconds) {
            AddFlash(at, static_cast<float>(age) / FlashSeconds);
        }
        ++badges_;
        if (unit.Rank == 1) {
            AddChevron(at, size, Silver);
        } else {
            AddChevron(at, size, Gold);
            AddChevron(at + up_ * (0.68f * size), size, Gold);
        }
    });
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
        shown_.Add(
            {.Corners = {foot - thick, foot + thick, apex + thick, apex - thick}, .Tint = tint, .HeldAt = middle});
    }
}

void VeterancyBadges::AddFlash(const Vector3& middle, float age) {
    constexpr int Corners = 20;
    ++flashes_;
    const float outer = 0.6f + 3 * std::sqrt(age);
    const auto rim = [&](int corner, float radius) {
        const float angle = FullTurn * static_cast<float>(corner) / Corners;
        return middle + (right_ * std::cos(angle) + up_ * std::sin(angle)) * radius;
    };
    for (int i = 0; i < Corners; ++i) {
        shown_.Add({{rim(i, 0.75f * outer), rim(i, outer), rim(i + 1, outer), rim(i + 1, 0.75f * outer)},
                    Gold.WithAlpha(1 - age * age)});
    }
}

}  // namespace Ordovan::Presentation
