#pragma once

#include <functional>
#include <optional>
#include <unordered_map>
#include <vector>

#include "Core/View/ViewProjection.h"
#include "Engine/Render/Components/QuadRenderer.h"
#include "Engine/Scene/Component.h"
#include "Presentation/Markers/PlayerSelection.h"

namespace Ordovan::Presentation {

class EntityView;

/// Small bars over what is selected, under the pointer or was hit a moment ago, and over damaged bridges.
///
///     auto& bars = node.Add<HealthBarRenderer>();
///     bars.Bind(entityView, selection, [&] { return controls.PointedAt(); });
///     bars.Present(view);                 // each new one
class HealthBarRenderer : public Engine::Component {
public:
    static constexpr int Order = 110;

    explicit HealthBarRenderer(Engine::Node& node);

    /// `entities` must outlive the bars.
    void Bind(const EntityView& entities, SelectionSource selection,
              std::function<std::optional<Core::EntityKey>()> hovered);
    void Present(std::shared_ptr<const Core::ViewProjection> view);

    int ActiveBarCount() const { return static_cast<int>(fills_.size()); }

    void LateUpdate() override;

private:
    /// What was last seen of an entity.
    struct Health {
        float Share = 1;
        double HitAt = -100;
        std::int64_t Seen = 0;
    };

    void NoticeDamage(const Core::ViewProjection& view);
    void ShowBars();
    void ShowHealth(const Core::ViewEntity& entity, float share);
    void Place(const Engine::Vector3& at, const Engine::Vector2& size, float health);

    const EntityView* entities_ = nullptr;
    SelectionSource selection_;
    std::function<std::optional<Core::EntityKey>()> hovered_;

    std::shared_ptr<const Core::ViewProjection> view_;
    std::int64_t looks_ = 0;
    std::unordered_map<Core::EntityKey, Health> health_;
    /// Of the entities in the last view, one for each in the same order.
    std::vector<const Health*> shown_;
    Engine::Material paint_;
    Engine::QuadRenderer& bars_;
    /// They lie above all frames.
    std::vector<Engine::Quad> fills_;
    // The camera's.
    Engine::Vector3 eye_{0};
    Engine::Vector3 right_{0};
    Engine::Vector3 up_{0};
};

}  // namespace Ordovan::Presentation
