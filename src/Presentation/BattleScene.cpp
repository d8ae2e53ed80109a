#include "Presentation/BattleScene.h"

#include <algorithm>
#include <utility>

#include "Engine/Scene/Scene.h"
#include "Match/Map/BlueCrystal.h"

namespace Ordovan::Presentation {

namespace {

/// What wheels and blasts stir up.
Engine::Color EarthOf(const BiomeLook& look) {
    return Engine::Mix(look.Ground.Base, look.Ground.Dirt, 0.65f);
}

}  // namespace

BattleScene::BattleScene(Engine::Node& node, const GraphicsSetup& graphics,
                         std::shared_ptr<const Match::MapBlueprint> map, const Match::PlayerSeat& player,
                         const SelectionSource& selection,
                         const std::function<std::optional<Match::EntityKey>()>& hovered)
    : Camera(node.AddChild("Camera").Add<RtsCamera>()),
      Map(node.AddChild("Map").Add<MapView>(map)),
      Fog(node.AddChild("Fog").Add<FogView>(graphics.Settings, *map)),
      Hills(node.AddChild("Hills").Add<SoftHills>(graphics.Settings)),
      Environment(node.AddChild("Environment").Add<EnvironmentController>(graphics.Settings, LookOf(map->Biome()))),
      Entities(node.AddChild("Entities").Add<EntityView>(map->FlightHeight(), Match::SelectBlueCrystal(*map))),
      Shake(node.AddChild("Shake").Add<CameraShake>(Camera, graphics.Stored)),
      Kit(node.AddChild("Effect kit").Add<EffectKit>()),
      Effects(node.AddChild("Effects").Add<ImpactEffects>(Entities, Kit)),
      Strikes(node.AddChild("Strikes").Add<StrikeEffects>(Kit, graphics.Settings)),
      Damage(node.AddChild("Damage").Add<DamageEffects>(Entities, Kit)),
      Travel(node.AddChild("Travel").Add<TravelEffects>(Entities, Kit)),
      Hazards(node.AddChild("Hazards").Add<Poison>(Entities, Kit, *map)),
      Lights(node.AddChild("Night lights").Add<NightLights>(Entities)),
      Wrecks(node.AddChild("Wrecks").Add<WreckView>(Entities, Kit)),
      Fallen(node.AddChild("Fallen").Add<Casualties>(Entities)),
      Crates(node.AddChild("Crates").Add<CrateView>()),
      ControlPoints(node.AddChild("Control points").Add<ControlPointView>()),
      Structures(node.AddChild("Structures").Add<StructureView>(Map, Kit)),
      Flags(node.AddChild("Base flags").Add<BaseFlags>(map)),
      Sold(node.AddChild("Sold").Add<Dismantling>(Kit)),
      SupplyTrucks(node.AddChild("Supply trucks").Add<SupplyTruckView>(Entities)),
      Markers(node.AddChild("Orders").Add<OrderMarkersRenderer>()),
      Rally(node.AddChild("Rally").Add<RallyFlag>(selection)),
      Rings(node.AddChild("Rings").Add<SelectionRingRenderer>()),
      Bars(node.AddChild("Bars").Add<HealthBarRenderer>()),
      Badges(node.AddChild("Badges").Add<VeterancyBadges>(Entities)),
      Cursor(node.AddChild("Cursor").Add<GroundCursor>(map->GridSize())),
      alerts_(player.Owner) {
    Camera.SetMapSize(map->MapWidth(), map->MapHeight());
    Kit.SetEarth(EarthOf(LookOf(map->Biome())));
    Kit.Shake = [this](const Engine::Vector3& at, float amount) { Shake.Add(amount, at); };
    Strikes.Fell = [this](const Engine::Vector3& at, float radius) { Map.Fell(at, radius); };
    Kit.Marks.StaysClean = [this](float x, float z) { return Map.IsWaterAt(x, z) || Map.IsOnBridge(x, z); };
    Map.Fog = Fog;
    Map.Hills = Hills;
    Camera.Land = &graphics.Settings;
    ControlPoints.Fog = Fog;
    Markers.Bind(selection, Entities);
    Rings.Bind(selection, Entities);
    Rings.SupplyRadius = [this](const Match::EntityKey& key) {
        const auto truck = std::ranges::find(*view_->SupplyTrucks, key, &Match::SupplyTruckSnapshot::Truck);
        return truck == view_->SupplyTrucks->end() ? 0 : truck->Radius;
    };
    Rings.HouseOf = [this](const Match::EntityKey& soldier) -> std::optional<Engine::Bounds> {
        for (const Match::GarrisonStructureSnapshot& house : *view_->Garrisons) {
            if (std::ranges::count(house.Occupants, soldier) > 0) {
                const Engine::Vector3 half(house.SizeX / 2, 0, house.SizeZ / 2);
                const Engine::Vector3 center(house.Center.X, 0, house.Center.Z);
                return Engine::Bounds{center - half, center + half};
            }
        }
        return {};
    };
    Bars.Bind(Entities, selection, hovered);
}

double BattleScene::Now() const {
    return Entities.GetScene().Time().UnscaledNow;
}

void BattleScene::Present(const Match::PlayerPicture& picture) {
    view_ = picture.View;
    Map.Present(view_);
    Map.ShowCrystal(picture.Crystal);
    Fog.Present(*view_);
    if (std::exchange(players_, picture.Players) != picture.Players) {
        const PlayerColors colors(picture.Player, *players_);
        Entities.ShowPlayers(colors);
        Sold.ShowPlayers(colors);
    }
    Entities.Present(view_);
    Entities.ShowHarvesters(*picture.Harvesters);
    Effects.Present(*view_);
    Strikes.Present(*view_);
    Damage.Present(*view_);
    Hazards.Present(*view_, picture.Crystal);
    Environment.Present(*view_);
    Wrecks.Present(*view_);
    Fallen.Present(*view_);
    Crates.Present(*view_);
    ControlPoints.Present(*view_);
    Structures.Present(*view_);
    Flags.Present(*view_);
    Sold.Present(*view_);
    SupplyTrucks.Present(*view_);
    Markers.Present(*view_);
    Rally.Present(picture);
    Bars.Present(*view_);
    for (const BaseAlert& alert : alerts_.Process(view_, Now())) {
        // Rings around the fallen would look like the aim of a missile.
        if (alert.Of != BaseAlert::Victim::Army) {
            Markers.NotifyAlert(alert.Place);
        }
        Alerted.Raise(alert);
    }
}

}  // namespace Ordovan::Presentation
