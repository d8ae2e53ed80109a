#pragma once

#include <functional>
#include <optional>
#include <unordered_map>
#include <vector>

#include "Engine/Render/MeshRenderer.h"
#include "Engine/Scene/Component.h"
#include "Presentation/Markers/PlayerSelection.h"
#include "Presentation/ViewSource.h"

namespace Ordovan::Presentation {

class EntityView;

/// Small bars over what is selected, under the pointer or was hit a moment ago.
///
///     auto& bars = node.Add<HealthBarRenderer>();
///     bars.Bind(currentView, entityView, selection, [&] { return actions.Hovered(); });
class HealthBarRenderer : public Engine::Component {
public:
    static constexpr int Order = 110;

    explicit HealthBarRenderer(Engine::Node& node);

    /// `entities` must outlive the bars.
    void Bind(ViewSource view, const EntityView& entities, SelectionSource selection,
              std::function<std::optional<Core::EntityKey>()> hovered);
    /// Another match begins.
    void ResetMatchLifecycle();

    int ActiveBarCount() const;

    void LateUpdate() override;
};

}  // namespace Ordovan::Presentation
