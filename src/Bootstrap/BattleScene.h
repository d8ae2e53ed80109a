#pragma once

#include <memory>

#include "Engine/System/Application.h"
#include "Hosting/LocalMatchHost.h"
#include "Presentation/Camera/RtsCamera.h"
#include "Presentation/Effects/ImpactEffects.h"
#include "Presentation/Markers/HealthBarRenderer.h"
#include "Presentation/Markers/OrderMarkersRenderer.h"
#include "Presentation/Markers/PlayerSelection.h"
#include "Presentation/Markers/SelectionRingRenderer.h"
#include "Presentation/Quality/RenderQualityController.h"
#include "Presentation/Units/EntityView.h"
#include "Presentation/World/EnvironmentController.h"
#include "Presentation/World/FogView.h"
#include "Presentation/World/MapView.h"

namespace Ordovan::Bootstrap {

/// All that shows a battle: the ground, the fog, the armies and the marks on them. It stays for the life of the
/// application and is bound to one match after another.
///
///     BattleScene battle(application, selection, hovered);
///     battle.Bind(host);
///     battle.Present(host);                       // each frame, after the match has moved on
class BattleScene {
public:
    BattleScene(Engine::Application& application, Engine::StoredSettings& stored,
                const Presentation::SelectionSource& selection,
                const std::function<std::optional<Core::EntityKey>()>& hovered);

    void Bind(Hosting::LocalMatchHost& host);
    void Present(Hosting::LocalMatchHost& host);

    const std::shared_ptr<const Core::ViewProjection>& CurrentView() const { return view_; }

private:
    /// Looks at the player's base.
    void CenterCamera(const Hosting::LocalMatchHost& host);

    Engine::Application& application_;
    Engine::Node& root_;

public:
    Presentation::RtsCamera& Camera;
    Presentation::MapView& Map;
    Presentation::FogView& Fog;
    Presentation::EnvironmentController& Environment;
    Presentation::RenderQualityController& Quality;
    Presentation::EntityView& Entities;
    Presentation::ImpactEffects& Effects;
    Presentation::OrderMarkersRenderer& Markers;
    Presentation::SelectionRingRenderer& Rings;
    Presentation::HealthBarRenderer& Bars;

private:
    std::shared_ptr<const Core::ViewProjection> view_;
    std::int64_t shownFeed_ = -1;
    /// On the clock that never pauses.
    double nextCrystal_ = 0;
};

}  // namespace Ordovan::Bootstrap
