#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "Engine/Render/Components/QuadRenderer.h"
#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewProjection.h"
#include "Presentation/Markers/PlayerSelection.h"

namespace Ordovan::Presentation {

class EntityView;
class EntityVisual;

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
              std::function<std::optional<Match::EntityKey>()> hovered);
    void Present(const Match::ViewProjection& view) { bridges_ = view.Bridges; }

    int ActiveBarCount() const { return static_cast<int>(fills_.size()); }

    void LateUpdate() override;

private:
    void ShowBars();
    void ShowHealth(const Match::ViewEntity& entity, const EntityVisual& visual);
    void Place(const Engine::Vector3& at, const Engine::Vector2& size, float health);

    const EntityView* entities_ = nullptr;
    SelectionSource selection_;
    std::function<std::optional<Match::EntityKey>()> hovered_;

    SharedList<Match::BridgeSnapshot> bridges_ = EmptyList<Match::BridgeSnapshot>();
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
