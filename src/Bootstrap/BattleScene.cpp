#include "Bootstrap/BattleScene.h"

namespace Ordovan::Bootstrap {

using namespace Presentation;

BattleScene::BattleScene(Engine::Node& node, const GraphicsSetup& graphics, const SelectionSource& selection,
                         const std::function<std::optional<Core::EntityKey>()>& hovered)
    : Camera(node.AddChild("Camera").Add<RtsCamera>()),
      Map(node.AddChild("Map").Add<MapView>()),
      Fog(node.AddChild("Fog").Add<FogView>(graphics.Settings)),
      Environment(node.AddChild("Environment").Add<EnvironmentController>(graphics.Settings)),
      Quality(node.AddChild("Quality").Add<RenderQualityController>(graphics)),
      Entities(node.AddChild("Entities").Add<EntityView>()),
      Effects(node.AddChild("Effects").Add<ImpactEffects>(Entities)),
      Wrecks(node.AddChild("Wrecks").Add<WreckView>(Effects.Smoke())),
      Crates(node.AddChild("Crates").Add<CrateView>()),
      ControlPoints(node.AddChild("Control points").Add<ControlPointView>()),
      Structures(node.AddChild("Structures").Add<StructureView>(Map, Effects.Smoke())),
      Markers(node.AddChild("Orders").Add<OrderMarkersRenderer>()),
      Rings(node.AddChild("Rings").Add<SelectionRingRenderer>()),
      Bars(node.AddChild("Bars").Add<HealthBarRenderer>()) {
    const ViewSource view = [this] { return view_; };
    Quality.CameraZoom = [this] { return Camera.Zoom(); };
    Map.Fog = Fog;
    Map.Follow(view);
    Fog.Bind(view);
    Markers.Bind(selection, Entities, view);
    Rings.Bind(selection, Entities);
    Bars.Bind(view, Entities, selection, hovered);
}

void BattleScene::Bind(const Core::MatchStamp& stamp, const std::shared_ptr<const Core::MapBlueprint>& blueprint) {
    Camera.SetMapSize(blueprint->MapWidth(), blueprint->MapHeight());
    Fog.SetMapSize(blueprint->MapWidth(), blueprint->MapHeight());
    Fog.ResetMatchLifecycle();
    Effects.ResetMatchLifecycle();
    Wrecks.ResetMatchLifecycle();
    Crates.ResetMatchLifecycle();
    ControlPoints.ResetMatchLifecycle();
    Structures.ResetMatchLifecycle();
    Markers.ResetMatchLifecycle();
    Bars.ResetMatchLifecycle();
    Environment.SetBiome(blueprint->Biome());
    Map.Bind(stamp, blueprint);
    Entities.SetAirRenderHeight(Map.RecommendedAirRenderHeight());
    Entities.Bind(stamp);
    view_.reset();
}

void BattleScene::Present(std::shared_ptr<const Core::ViewProjection> view) {
    view_ = std::move(view);
    Entities.Submit(view_);
    Effects.Present(*view_);
    Environment.Present(*view_);
    Wrecks.Present(*view_);
    Crates.Present(*view_);
    ControlPoints.Present(*view_);
    Structures.Present(*view_);
}

}  // namespace Ordovan::Bootstrap
