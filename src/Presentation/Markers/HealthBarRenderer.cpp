#include "Presentation/Markers/HealthBarRenderer.h"

#include <algorithm>
#include <cmath>

#include "Engine/Render/Components/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Units/EntityView.h"
#include "Presentation/Units/EntityVisual.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::EntityKey;
using Match::EntityKind;
using Match::ViewEntity;
using Match::ViewProjection;

namespace {

constexpr double ShownSeconds = 4;
constexpr Color FrameColor{0.05f, 0.05f, 0.06f, 0.85f};
constexpr float Border = 0.1f;
constexpr float NearDistance = 30;
constexpr float BridgeBarHeight = 5;
/// As that of a large building: some bridges are wider than a phone's view.
constexpr Vector2 BridgeBar{9, 0.7f};

Color ColorOf(float share) {
    if (share > 0.66f) {
        return {0.25f, 0.9f, 0.3f};
    }
    return share >= 0.33f ? Color{1, 0.85f, 0.15f} : Color{0.95f, 0.2f, 0.15f};
}

}  // namespace

HealthBarRenderer::HealthBarRenderer(Node& node)
    : Component(node), paint_("Health bar", MaterialRole::Unlit), bars_(node.Add<QuadRenderer>(paint_)) {
    paint_.SetBlend(BlendMode::Alpha);
    paint_.Queue = RenderQueue::Transparent + 20;
}

void HealthBarRenderer::Bind(const EntityView& entities, SelectionSource selection,
                             std::function<std::optional<EntityKey>()> hovered) {
    entities_ = &entities;
    selection_ = std::move(selection);
    hovered_ = std::move(hovered);
}

void HealthBarRenderer::LateUpdate() {
    bars_.Clear();
    fills_.clear();
    ShowBars();
    for (const Quad& fill : fills_) {
        bars_.Add(fill);
    }
}

void HealthBarRenderer::ShowBars() {
    const Camera* camera = Camera::Main(GetScene());
    if (!camera || !entities_) {
        return;
    }
    eye_ = camera->GetNode().Position();
    right_ = camera->GetNode().Right();
    up_ = camera->GetNode().Up();
    const double hitSince = GetScene().Time().Now - ShownSeconds;
    entities_->Visit([&](const ViewEntity& entity, const EntityVisual& visual) {
        if (visual.HitAt() >= hitSince) {
            ShowHealth(entity, visual);
        }
    });
    std::vector<EntityKey> chosen;
    if (const auto selection = selection_ ? selection_() : std::nullopt) {
        chosen = selection->Units;
        if (selection->Building) {
            chosen.push_back(*selection->Building);
        }
    }
    const auto hovered = hovered_ ? hovered_() : std::nullopt;
    if (hovered && std::ranges::find(chosen, *hovered) == chosen.end()) {
        chosen.push_back(*hovered);
    }
    for (const EntityKey& key : chosen) {
        const EntityVisual* visual = entities_->Find(key);
        if (visual && visual->HitAt() < hitSince) {
            ShowHealth(*entities_->LastSeen(key), *visual);
        }
    }
    for (const Match::BridgeSnapshot& bridge : *bridges_) {
        if (!bridge.Destroyed && bridge.HitPoints < bridge.MaxHitPoints - 0.5) {
            const Vector3 top(bridge.Center.X, BridgeBarHeight, bridge.Center.Z);
            Place(top, BridgeBar, static_cast<float>(bridge.HitPoints / bridge.MaxHitPoints));
        }
    }
}

void HealthBarRenderer::ShowHealth(const ViewEntity& entity, const EntityVisual& visual) {
    // Nobody knows the health of what they don't see. Whoever steers a unit reads its health elsewhere.
    if (!visual.IsInSight() || entity.IsRemembered || !entity.IsAlive || !entity.IsBuilt ||
        entities_->IsHeld(entity.Key)) {
        return;
    }
    const bool isUnit = entity.Key.Kind == EntityKind::Unit;
    const float width = std::clamp(visual.Radius() * (isUnit ? 1.2f : 0.7f), 2.2f, 9.0f);
    Place(*entities_->TryGetAnchor(entity.Key, Anchor::Top), {width, isUnit ? 0.42f : 0.6f},
          static_cast<float>(entity.HealthFraction));
}

void HealthBarRenderer::Place(const Vector3& at, const Vector2& size, float health) {
    const float share = std::clamp(health, 0.0f, 1.0f);
    // Far away it grows, so that it can still be read; before a soldier's eyes it must not fill the view.
    const float distance = glm::distance(at, eye_);
    const float scale = std::min(std::clamp(distance / 90, 0.8f, 2.0f), distance / NearDistance) / 2;
    const Vector3 right = right_ * scale;
    const Vector3 up = up_ * scale;
    const auto boxAround = [&](const Vector3& middle, const Vector3& x, const Vector3& y, const Color& tint) {
        Quad box = Quad::Around(middle, x, y, tint);
        box.HeldAt = at;
        return box;
    };
    bars_.Add(boxAround(at, right * (size.x + Border), up * (size.y + Border), FrameColor));
    fills_.push_back(boxAround(at + right * ((share - 1) * size.x), right * (size.x * share), up * (size.y - Border),
                               ColorOf(share)));
}

}  // namespace Ordovan::Presentation
