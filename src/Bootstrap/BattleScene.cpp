#include "Bootstrap/BattleScene.h"

#include <algorithm>

namespace Ordovan::Bootstrap {

using namespace Presentation;

namespace {

/// What wheels and blasts stir up.
Engine::Color EarthOf(const BiomeLook& look) {
    return Engine::Mix(look.Ground.Base, look.Ground.Dirt, 0.65f);
}

}  // namespace

BattleScene::BattleScene(Engine::Node& node, const GraphicsSetup& graphics, const SelectionSource& selection,
                         const std::function<std::optional<Core::EntityKey>()>& hovered)
    : Camera(node.AddChild("Camera").Add<RtsCamera>()),
      Map(node.AddChild("Map").Add<MapView>()),
      Fog(node.AddChild("Fog").Add<FogView>(graphics.Settings)),
      Environment(node.AddChild("Environment").Add<EnvironmentController>(graphics.Settings)),
      Quality(node.AddChild("Quality").Add<RenderQualityController>(graphics)),
      Entities(node.AddChild("Entities").Add<EntityView>()),
      Shake(node.AddChild("Shake").Add<CameraShake>(Camera, graphics.Stored)),
      Kit(node.AddChild("Effect kit").Add<EffectKit>()),
      Effects(node.AddChild("Effects").Add<ImpactEffects>(Entities, Kit)),
      Strikes(node.AddChild("Strikes").Add<StrikeEffects>(Kit, graphics.Settings)),
      Damage(node.AddChild("Damage").Add<DamageEffects>(Entities, Kit)),
      Travel(node.AddChild("Travel").Add<TravelEffects>(Entities, Kit)),
      Lights(node.AddChild("Night lights").Add<NightLights>(Entities)),
      Wrecks(node.AddChild("Wrecks").Add<WreckView>(Kit)),
      Crates(node.AddChild("Crates").Add<CrateView>()),
      ControlPoints(node.AddChild("Control points").Add<ControlPointView>()),
      Structures(node.AddChild("Structures").Add<StructureView>(Map, Kit)),
      SupplyTrucks(node.AddChild("Supply trucks").Add<SupplyTruckView>(Entities)),
      Markers(node.AddChild("Orders").Add<OrderMarkersRenderer>()),
      Rings(node.AddChild("Rings").Add<SelectionRingRenderer>()),
      Bars(node.AddChild("Bars").Add<HealthBarRenderer>()),
      Badges(node.AddChild("Badges").Add<VeterancyBadges>(Entities)) {
    const ViewSource view = [this] { return view_; };
    Quality.CameraZoom = [this] { return Camera.Zoom(); };
    Kit.Shake = [this](const Engine::Vector3& at, float amount) { Shake.Add(amount, at); };
    Kit.Marks.IsWater = [this](float x, float z) { return Map.IsWaterAt(x, z); };
    Map.Fog = Fog;
    Map.Follow(view);
    Fog.Bind(view);
    Markers.Bind(selection, Entities, view);
    Rings.Bind(selection, Entities);
    Rings.SupplyRadius = [this](const Core::EntityKey& key) {
        const auto truck = std::ranges::find(*view_->SupplyTrucks, key, &Core::SupplyTruckSnapshot::Truck);
        return truck == view_->SupplyTrucks->end() ? 0 : truck->Radius;
    };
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
    Kit.SetEarth(EarthOf(LookOf(blueprint->Biome())));
    Entities.SetAirRenderHeight(Map.RecommendedAirRenderHeight());
    Entities.Bind(stamp);
    view_.reset();
}

void BattleScene::Present(std::shared_ptr<const Core::ViewProjection> view) {
    view_ = std::move(view);
    Entities.Submit(view_);
    Effects.Present(*view_);
    Strikes.Present(*view_);
    Damage.Present(*view_);
    Environment.Present(*view_);
    Wrecks.Present(*view_);
    Crates.Present(*view_);
    ControlPoints.Present(*view_);
    Structures.Present(*view_);
    SupplyTrucks.Present(*view_);
}

}  // namespace Ordovan::Bootstrap
