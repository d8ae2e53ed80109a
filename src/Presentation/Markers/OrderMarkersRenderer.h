#pragma once

#include <array>
#include <vector>

#include "Core/Match/Entity.h"
#include "Engine/Render/LineRenderer.h"
#include "Engine/Scene/Component.h"
#include "Input/Contracts.h"
#include "Presentation/Markers/PlayerSelection.h"
#include "Presentation/ViewSource.h"

namespace Ordovan::Presentation {

/// Shows on the ground what the selected units were told to do, where the player has just clicked, and where his base
/// is under attack.
///
///     auto& markers = node.Add<OrderMarkersRenderer>();
///     markers.Bind(selection, entityView, currentView);
///     markers.NotifyOrder(point, attacks);                // for each order on the ground
class OrderMarkersRenderer : public Engine::Component {
public:
    static constexpr int Order = 120;

    explicit OrderMarkersRenderer(Engine::Node& node);

    /// `entities` must outlive the markers.
    void Bind(SelectionSource selection, const Input::IVisibleEntityProvider& entities, ViewSource view);
    void NotifyOrder(const Core::WorldPosition& point, bool attacks);
    void NotifyAlert(const Core::WorldPosition& point);
    void ResetMatchLifecycle();

    int ActiveLines() const;
    int ActiveRings() const;
    int ActiveAlertPulses() const;

    void LateUpdate() override;
};

}  // namespace Ordovan::Presentation
