#include "Bootstrap/BattleScene.h"

#include <algorithm>

namespace Ordovan::Bootstrap {
namespace {

constexpr double CrystalPeriod = 0.5;

}  // namespace

BattleScene::BattleScene(Engine::Application& application, Engine::StoredSettings& stored,
                         const Presentation::SelectionSource& selection,
                         const std::function<std::optional<Core::EntityKey>()>& hovered)
    : application_(application),
      root_(application.Scene.Root().AddChild("Battle")),
      Camera(root_.AddChild("Camera").Add<Presentation::RtsCamera>()),
      Map(root_.AddChild("Map").Add<Presentation::MapView>()),
      Fog(root_.AddChild("Fog").Add<Presentation::FogView>(application.Settings)),
      Environment(root_.AddChild("Environment").Add<Presentation::EnvironmentController>(application.Settings)),
      Quality(root_.AddChild("Quality").Add<Presentation::RenderQualityController>(
          Presentation::GraphicsSetup{.Settings = application.Settings,
                                      .FrameLimit = application.FrameLimit,
                                      .Stored = stored,
                                      .DrawsInSoftware = application.Graphics().DrawsInSoftware()})),
      Entities(root_.AddChild("Entities").Add<Presentation::EntityView>()),
      Effects(root_.AddChild("Effects").Add<Presentation::ImpactEffects>(Entities)),
      Markers(root_.AddChild("Orders").Add<Presentation::OrderMarkersRenderer>()),
      Rings(root_.AddChild("Rings").Add<Presentation::SelectionRingRenderer>()),
      Bars(root_.AddChild("Bars").Add<Presentation::HealthBarRenderer>()) {
    const Presentation::ViewSource view = [this] { return view_; };
    Quality.CameraZoom = [this] { return Camera.Zoom(); };
    Map.Fog = Fog;
    Map.Follow(view);
    Fog.Bind(view);
    Markers.Bind(selection, Entities, view);
    Rings.Bind(selection, Entities);
    Bars.Bind(view, Entities, selection, hovered);
}

void BattleScene::Bind(Hosting::LocalMatchHost& host) {
    const auto blueprint = std::make_shared<const Core::MapBlueprint>(host.Blueprint());
    Camera.SetMapSize(blueprint->MapWidth(), blueprint->MapHeight());
    Fog.SetMapSize(blueprint->MapWidth(), blueprint->MapHeight());
    Fog.ResetMatchLifecycle();
    Effects.ResetMatchLifecycle();
    Markers.ResetMatchLifecycle();
    Bars.ResetMatchLifecycle();
    Environment.SetBiome(blueprint->Biome());
    Map.Bind(host.Stamp(), blueprint);
    Entities.SetAirRenderHeight(Map.RecommendedAirRenderHeight());
    Entities.Bind(host.Stamp());
    CenterCamera(host);
    view_.reset();
    shownFeed_ = -1;
    nextCrystal_ = 0;
    Present(host);
}

void BattleScene::CenterCamera(const Hosting::LocalMatchHost& host) {
    const auto& sites = host.Blueprint().BaseSites();
    const auto own = std::ranges::find(sites, host.HumanTeam(), &Core::BaseSite::TeamId);
    if (own != sites.end()) {
        Camera.SetTarget(own->Position);
    }
}

void BattleScene::Present(Hosting::LocalMatchHost& host) {
    const double now = application_.Scene.Time().UnscaledNow;
    if (now >= nextCrystal_) {
        nextCrystal_ = now + CrystalPeriod;
        Map.UpdateResources(host.Stamp(), host.Own().GetResourceCells());
    }
    if (host.FeedSequence() == shownFeed_) {
        return;
    }
    if (auto view = host.CreateView()) {
        shownFeed_ = host.FeedSequence();
        view_ = std::move(view);
        Entities.Submit(view_);
        Effects.Present(*view_);
    }
}

}  // namespace Ordovan::Bootstrap
