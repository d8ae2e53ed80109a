#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "Match/Picture/PlayerPicture.h"
#include "Presentation/Camera/CameraShake.h"
#include "Presentation/Camera/RtsCamera.h"
#include "Presentation/Markers/AlertMonitor.h"
#include "Presentation/Markers/GroundCursor.h"
#include "Presentation/Markers/OrderMarkersRenderer.h"
#include "Presentation/Markers/TrainingBeacon.h"
#include "Presentation/Quality/RenderQualityController.h"
#include "Presentation/Units/EntityView.h"
#include "Presentation/World/Fog/FogView.h"
#include "Presentation/World/Ground/SoftHills.h"
#include "Presentation/World/MapView.h"
#include "Presentation/World/Sky/EnvironmentController.h"

namespace Ordovan::Presentation {

class EffectKit;

/// All that shows a battle: the ground, the fog, the armies and the marks on them. It lives as long as its node.
///
///     BattleScene scene(node, graphics, match.Map(), match.Picture()->Player);
///     scene.Build().Finish();                     // or a piece each frame
///     scene.Present(*match.Picture());            // each new picture once
///
/// Members are for those who look around, point or aim. Whatever only follows the pictures is added in BattleScene.cpp,
/// with a line.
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
    /// From 0, clear air, to 1.
    float SmokeAt(const Engine::Vector3& place) const;

    RtsCamera& Camera;
    MapView& Map;
    FogView& Fog;
    SoftHills& Hills;
    EnvironmentController& Environment;
    EntityView& Entities;
    CameraShake& Shake;
    OrderMarkersRenderer& Markers;
    GroundCursor& Cursor;
    TrainingBeacon& Beacon;

private:
    using Follower = std::function<void(const Match::PlayerPicture&)>;

    /// Adds something to the node that is shown each new picture, if it wants to see any.
    template <typename View, typename... Arguments>
    View& Follow(std::string_view name, Arguments&&... arguments);
    void AddEffects(const GraphicsSetup& graphics, const Match::MapBlueprint& map);
    void AddBattlefield(const std::shared_ptr<const Match::MapBlueprint>& map);
    void AddMarks(const SelectionSource& selection, const std::function<std::optional<Match::EntityKey>()>& hovered);

    /// Seconds on the clock that never pauses.
    double Now() const;

    Engine::Node& node_;
    EffectKit& kit_;
    std::vector<Follower> followers_;
    AlertMonitor alerts_;
    std::shared_ptr<const Match::ViewProjection> view_;
};

}  // namespace Ordovan::Presentation
