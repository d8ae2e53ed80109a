#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "Core/Map/MapBlueprint.h"
#include "Presentation/Camera/CameraShake.h"
#include "Presentation/Camera/RtsCamera.h"
#include "Presentation/Effects/DamageEffects.h"
#include "Presentation/Effects/ImpactEffects.h"
#include "Presentation/Effects/Kit/EffectKit.h"
#include "Presentation/Effects/NightLights.h"
#include "Presentation/Effects/StrikeEffects.h"
#include "Presentation/Effects/TravelEffects.h"
#include "Presentation/Field/ControlPointView.h"
#include "Presentation/Field/CrateView.h"
#include "Presentation/Field/StructureView.h"
#include "Presentation/Field/SupplyTruckView.h"
#include "Presentation/Field/WreckView.h"
#include "Presentation/Markers/HealthBarRenderer.h"
#include "Presentation/Markers/OrderMarkersRenderer.h"
#include "Presentation/Markers/SelectionRingRenderer.h"
#include "Presentation/Markers/VeterancyBadges.h"
#include "Presentation/Quality/RenderQualityController.h"
#include "Presentation/Units/EntityView.h"
#include "Presentation/World/Fog/FogView.h"
#include "Presentation/World/MapView.h"
#include "Presentation/World/Sky/EnvironmentController.h"

namespace Ordovan::Bootstrap {

/// All that shows a battle: the ground, the fog, the armies and the marks on them. It stays for the life of the
/// application and is bound to one match after another.
///
///     BattleScene battle(node, graphics, selection, hovered);
///     battle.Bind(match.Stamp(), blueprint);
///     battle.Present(view);                       // for each new picture of the match
class BattleScene {
public:
    BattleScene(Engine::Node& node, const Presentation::GraphicsSetup& graphics,
                const Presentation::SelectionSource& selection = {},
                const std::function<std::optional<Core::EntityKey>()>& hovered = {});

    void Bind(const Core::MatchStamp& stamp, const std::shared_ptr<const Core::MapBlueprint>& blueprint);
    void Present(std::shared_ptr<const Core::ViewProjection> view);
    /// The last one; null right after Bind.
    const std::shared_ptr<const Core::ViewProjection>& CurrentView() const { return view_; }

    Presentation::RtsCamera& Camera;
    Presentation::MapView& Map;
    Presentation::FogView& Fog;
    Presentation::EnvironmentController& Environment;
    Presentation::RenderQualityController& Quality;
    Presentation::EntityView& Entities;
    Presentation::CameraShake& Shake;
    Presentation::EffectKit& Kit;
    Presentation::ImpactEffects& Effects;
    Presentation::StrikeEffects& Strikes;
    Presentation::DamageEffects& Damage;
    Presentation::TravelEffects& Travel;
    Presentation::NightLights& Lights;
    Presentation::WreckView& Wrecks;
    Presentation::CrateView& Crates;
    Presentation::ControlPointView& ControlPoints;
    Presentation::StructureView& Structures;
    Presentation::SupplyTruckView& SupplyTrucks;
    Presentation::OrderMarkersRenderer& Markers;
    Presentation::SelectionRingRenderer& Rings;
    Presentation::HealthBarRenderer& Bars;
    Presentation::VeterancyBadges& Badges;

private:
    std::shared_ptr<const Core::ViewProjection> view_;
};

}  // namespace Ordovan::Bootstrap
