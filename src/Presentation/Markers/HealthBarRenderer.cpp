#include "Presentation/Markers/HealthBarRenderer.h"

#include <algorithm>
#include <cmath>

#include "Engine/Render/Components/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Units/EntityView.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Core::EntityKey;
using Core::EntityKind;
using Core::ViewEntity;
using Core::ViewProjection;

namespace {

constexpr double ShownSeconds = 4;
/// Less is no hit, only rounding.
constexpr float SmallestHit = 0.0005f;
constexpr float Border = 0.1f;
constexpr float NearDistance = 30;
constexpr float BridgeBarHeight = 5;

Color ColorOf(float share) {
    if (share > 0.66f) {
        return {0.25f, 0.9f, 0.3f};
    }
    return share >= 0.33f ? Color{1, 0.85f, 0.15f} : Color{0.95f, 0.2f, 0.15f};
}

void Prepare(Material& material, int queue) {
    material.SetBlend(BlendMode::Alpha);
    material.Queue = queue;
}

}  // namespace

HealthBarRenderer::HealthBarRenderer(Node& node)
    : Component(node), frame_("Health bar", MaterialRole::Unlit), paint_("Health", MaterialRole::Unlit) {
    Prepare(frame_, RenderQueue::Transparent + 20);
    Prepare(paint_, RenderQueue::Transparent + 21);
    frame_.BaseColor = {0.05f, 0.05f, 0.06f, 0.85f};
}

void HealthBarRenderer::Bind(const EntityView& entities, SelectionSource selection,
                             std::function<std::optional<EntityKey>()> hovered) {
    entities_ = &entities;
    selection_ = std::move(selection);
    hovered_ = std::move(hovered);
}

void HealthBarRenderer::Present(std::shared_ptr<const ViewProjection> view) {
    view_ = std::move(view);
    NoticeDamage(*view_);
}

void HealthBarRenderer::LateUpdate() {
    used_ = 0;
    if (view_) {
        ShowBars();
    }
    for (std::size_t i = static_cast<std::size_t>(used_); i < bars_.size(); ++i) {
        bars_[i].Root->SetActive(false);
    }
}

void HealthBarRenderer::NoticeDamage(const ViewProjection& view) {
    ++looks_;
    shown_.clear();
    for (const auto& entity : *view.Entities) {
        const auto share = static_cast<float>(entity->HealthFraction);
        const auto [place, isNew] = health_.try_emplace(entity->Key);
        Health& health = place->second;
        if (!isNew && health.Share - share > SmallestHit) {
            health.HitAt = GetScene().Time().Now;
        }
        health.Share = share;
        health.Seen = looks_;
        shown_.push_back(&health);
    }
    if (health_.size() > 2 * view.Entities->size()) {
        std::erase_if(health_, [&](const auto& entry) { return entry.second.Seen != looks_; });
    }
}

void HealthBarRenderer::ShowBars() {
    const Camera* camera = Camera::Main(GetScene());
    if (!camera) {
        return;
    }
    const auto selection = selection_ ? selection_() : std::nullopt;
    const auto hovered = hovered_ ? hovered_() : std::nullopt;
    const double hitSince = GetScene().Time().Now - ShownSeconds;
    const auto isChosen = [&](const EntityKey& key) {
        return key == hovered || (selection && (key == selection->Building ||
                                                std::ranges::find(selection->Units, key) != selection->Units.end()));
    };
    for (std::size_t i = 0; i < shown_.size(); ++i) {
        const ViewEntity& entity = *(*view_->Entities)[i];
        // Whoever steers a unit reads its health elsewhere.
        if (entity.IsAlive && entity.IsBuilt && !entity.IsGarrisoned && !entities_->IsHeld(entity.Key) &&
            (shown_[i]->HitAt >= hitSince || isChosen(entity.Key))) {
            ShowHealth(entity, shown_[i]->Share, camera->GetNode());
        }
    }
    for (const Core::BridgeSnapshot& bridge : *view_->Bridges) {
        if (!bridge.Destroyed && bridge.HitPoints < bridge.MaxHitPoints - 0.5) {
            const Vector3 top(bridge.Center.X, BridgeBarHeight, bridge.Center.Z);
            const Vector2 size(std::min(bridge.SizeX, bridge.SizeZ), 0.9f);
            Place(top, size, static_cast<float>(bridge.HitPoints / bridge.MaxHitPoints), camera->GetNode());
        }
    }
}

void HealthBarRenderer::ShowHealth(const ViewEntity& entity, float share, const Node& camera) {
    const auto top = entities_->TryGetAnchor(entity.Key, Anchor::Top);
    if (!top) {
        return;
    }
    const bool isUnit = entity.Key.Kind == EntityKind::Unit;
    const float width = std::clamp(entities_->RadiusOf(entity.Key) * (isUnit ? 1.2f : 0.7f), 2.2f, 9.0f);
    Place(*top, {width, isUnit ? 0.42f : 0.6f}, share, camera);
}

void HealthBarRenderer::Place(const Vector3& at, const Vector2& size, float health, const Node& camera) {
    const float share = std::clamp(health, 0.0f, 1.0f);
    const Bar& bar = Next();
    bar.Root->SetLocalPose(at, camera.Rotation());
    // Far away it grows, so that it can still be read; before a soldier's eyes it must not fill the view.
    const float distance = glm::distance(at, camera.Position());
    bar.Root->SetLocalScale(Vector3(std::min(std::clamp(distance / 90, 0.8f, 2.0f), distance / NearDistance)));
    bar.Root->Children()[0]->SetLocalScale({size.x + Border, size.y + Border, 1});
    bar.Fill->GetNode().SetLocalPosition({(share - 1) * size.x / 2, 0, -0.01f});
    bar.Fill->GetNode().SetLocalScale({size.x * share, size.y - Border, 1});
    bar.Fill->SetTint(ColorOf(share));
}

HealthBarRenderer::Bar& HealthBarRenderer::Next() {
    if (static_cast<std::size_t>(used_) == bars_.size()) {
        Node& root = GetNode().AddChild("HealthBar");
        root.AddChild("Frame").Add<MeshRenderer>(Mesh::Quad(), frame_).Shadows = ShadowCasting::Off;
        auto& fill = root.AddChild("Fill").Add<MeshRenderer>(Mesh::Quad(), paint_);
        fill.Shadows = ShadowCasting::Off;
        bars_.push_back({&root, &fill});
    }
    Bar& bar = bars_[static_cast<std::size_t>(used_++)];
    bar.Root->SetActive(true);
    return bar;
}

}  // namespace Ordovan::Presentation
