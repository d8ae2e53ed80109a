#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "Match/Picture/PlayerPicture.h"
#include "Presentation/Camera/CameraShake.h"
#include "Presentation/Camera/RtsCamera.h"
#include "Presentation/Effects/DamageEffects.h"
#include "Presentation/Effects/ImpactEffects.h"
#include "Presentation/Effects/Kit/EffectKit.h"
#include "Presentation/Effects/NightLights.h"
#include "Presentation/Effects/Poison.h"
#include "Presentation/Effects/Strikes/StrikeEffects.h"
#include "Presentation/Effects/TravelEffects.h"
#include "Presentation/Field/BaseFlags.h"
#include "Presentation/Field/Casualties.h"
#include "Presentation/Field/ControlPointView.h"
#include "Presentation/Field/CrateView.h"
#include "Presentation/Field/Dismantling.h"
#include "Presentation/Field/StructureView.h"
#include "Presentation/Field/SupplyTruckView.h"
#include "Presentation/Field/WreckView.h"
#include "Presentation/Markers/AlertMonitor.h"
#include "Presentation/Markers/GroundCursor.h"
#include "Presentation/Markers/HealthBarRenderer.h"
#include "Presentation/Markers/OrderMarkersRenderer.h"
#include "Presentation/Markers/RallyFlag.h"
#include "Presentation/Markers/SelectionRingRenderer.h"
#include "Presentation/Markers/VeterancyBadges.h"
#include "Presentation/Quality/RenderQualityController.h"
#include "Presentation/Units/EntityView.h"
#include "Presentation/World/Fog/FogView.h"
#include "Presentation/World/Ground/SoftHills.h"
#include "Presentation/World/MapView.h"
#include "Presentation/World/Sky/EnvironmentController.h"

namespace Ordovan::Presentation {

/// All that shows a battle: the ground, the fog, the armies and the marks on them. It lives as long as its node.
///
///     BattleScene scene(node, graphics, match.Map(), match.Picture()->Player);
///     scene.Build().Finish();                     // or a piece each frame
///     scene.Present(*match.Picture());            // each new picture once
class BattleScene {
public:
    BattleScene(Engine::Node& node, const GraphicsSetup& graphics, std::shared_ptr<const Match::MapBlueprint> map,
                const Match::PlayerSeat& player, const SelectionSource& selection = {},
                const std::function<std::optional<Match::EntityKey>()>& hovered = {});
    BattleScene(const BattleScene&) = delete;
    BattleScene& operator=(const BattleScene&) = delete;

    /// Before the first picture.
    Gradual Build() { return Map.Build(); }
    void Present(const Match::PlayerPicture& picture);
    /// Null until the first one.
    const std::shared_ptr<const Match::ViewProjection>& CurrentView() const { return view_; }
    Event<const BaseAlert&> Alerted;
    /// Where the player was hit last.
    std::optional<Match::WorldPosition> LastAlert() const { return alerts_.LastAlertPosition(Now()); }

    RtsCamera& Camera;
    MapView& Map;
    FogView& Fog;
    SoftHills& Hills;
    EnvironmentController& Environment;
    EntityView& Entities;
    CameraShake& Shake;
    EffectKit& Kit;
    ImpactEffects& Effects;
    StrikeEffects& Strikes;
    DamageEffects& Damage;
    TravelEffects& Travel;
    Poison& Hazards;
    NightLights& Lights;
    WreckView& Wrecks;
    Casualties& Fallen;
    CrateView& Crates;
    ControlPointView& ControlPoints;
    StructureView& Structures;
    BaseFlags& Flags;
    Dismantling& Sold;
    SupplyTruckView& SupplyTrucks;
    OrderMarkersRenderer& Markers;
    RallyFlag& Rally;
    SelectionRingRenderer& Rings;
    HealthBarRenderer& Bars;
    VeterancyBadges& Badges;
    GroundCursor& Cursor;

private:
    /// Seconds on the clock that never pauses.
    double Now() const;

    AlertMonitor alerts_;
    std::shared_ptr<const Match::ViewProjection> view_;
    SharedList<Match::MatchPlayer> players_;
};

}  // namespace Ordovan::Presentation
