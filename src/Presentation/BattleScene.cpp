#include "Presentation/BattleScene.h"

#include <algorithm>
#include <utility>

#include "Engine/Scene/Scene.h"
#include "Match/Map/BlueCrystal.h"
#include "Presentation/Effects/DamageEffects.h"
#include "Presentation/Effects/ImpactEffects.h"
#include "Presentation/Effects/Kit/EffectKit.h"
#include "Presentation/Effects/LightRehearsal.h"
#include "Presentation/Effects/NightLights.h"
#include "Presentation/Effects/Poison.h"
#include "Presentation/Effects/Strikes/StrikeEffects.h"
#include "Presentation/Effects/TravelEffects.h"
#include "Presentation/Field/BaseFlags.h"
#include "Presentation/Field/Casualties.h"
#include "Presentation/Field/ControlPointView.h"
#include "Presentation/Field/CrateView.h"
#include "Presentation/Field/Dismantling.h"
#include "Presentation/Field/MissileSilos.h"
#include "Presentation/Field/StructureView.h"
#include "Presentation/Field/SupplyTruckView.h"
#include "Presentation/Field/WreckView.h"
#include "Presentation/Markers/HealthBarRenderer.h"
#include "Presentation/Markers/RallyFlag.h"
#include "Presentation/Markers/SelectionRingRenderer.h"
#include "Presentation/Markers/VeterancyBadges.h"

namespace Ordovan::Presentation {

namespace {

/// What wheels and blasts stir up.
Engine::Color EarthOf(const BiomeLook& look) {
    return Engine::Mix(look.Ground.Base, look.Ground.Dirt, 0.65f);
}

}  // namespace

template <typename View, typename... Arguments>
View& BattleScene::Follow(std::string_view name, Arguments&&... arguments) {
    View& view = node_.AddChild(std::string(name)).Add<View>(std::forward<Arguments>(arguments)...);
    if constexpr (requires(const Match::PlayerPicture& picture) { view.Present(picture); }) {
        followers_.push_back([&view](const Match::PlayerPicture& picture) { view.Present(picture); });
    } else if constexpr (requires { view.Present(*view_); }) {
        followers_.push_back([&view](const Match::PlayerPicture& picture) { view.Present(*picture.View); });
    }
    return view;
}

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
      Markers(node.AddChild("Orders").Add<OrderMarkersRenderer>()),
      Cursor(node.AddChild("Cursor").Add<GroundCursor>(map->GridSize())),
      Beacon(node.AddChild("Beacon").Add<TrainingBeacon>()),
      node_(node),
      kit_(node.AddChild("Effect kit").Add<EffectKit>()),
      alerts_(player.Owner) {
    Camera.SetMapSize(map->MapWidth(), map->MapHeight());
    Camera.Land = &graphics.Settings;
    Map.Fog = Fog;
    Map.Hills = Hills;
    Markers.Bind(selection, Entities);
    AddEffects(graphics, *map);
    AddBattlefield(map);
    AddMarks(selection, hovered);
}

void BattleScene::AddEffects(const GraphicsSetup& graphics, const Match::MapBlueprint& map) {
    kit_.SetEarth(EarthOf(LookOf(map.Biome())));
    kit_.Shake = [this](const Engine::Vector3& at, float amount) { Shake.AddTrauma(amount, at); };
    kit_.Marks.StaysClean = [this](float x, float z) { return Map.IsWaterAt(x, z) || Map.IsOnBridge(x, z); };
    Follow<ImpactEffects>("Effects", Entities, kit_);
    Follow<StrikeEffects>("Strikes", kit_, graphics.Settings).Fell = [this](const Engine::Vector3& at, float radius) {
        Map.Fell(at, radius);
    };
    Follow<DamageEffects>("Damage", Entities, kit_);
    Follow<TravelEffects>("Travel", Entities, kit_).Trample =
        [this](const Engine::Vector3& at, const Engine::Vector3& way) { Map.Trample(at, way); };
    Follow<Poison>("Hazards", Entities, kit_, map);
    Follow<NightLights>("Night lights", Entities);
    node_.AddChild("Light rehearsal").Add<LightRehearsal>();
}

void BattleScene::AddBattlefield(const std::shared_ptr<const Match::MapBlueprint>& map) {
    Follow<WreckView>("Wrecks", Entities, kit_);
    Follow<Casualties>("Fallen", Entities);
    Follow<CrateView>("Crates");
    Follow<ControlPointView>("Control points", Fog);
    Follow<StructureView>("Structures", Map, kit_);
    Follow<BaseFlags>("Base flags", map, Map, Fog);
    Follow<Dismantling>("Sold", kit_);
    Follow<MissileSilos>("Silos", Entities);
    Follow<SupplyTruckView>("Supply trucks", Entities);
}

void BattleScene::AddMarks(const SelectionSource& selection,
                           const std::function<std::optional<Match::EntityKey>()>& hovered) {
    Follow<RallyFlag>("Rally", selection);
    auto& rings = Follow<SelectionRingRenderer>("Rings");
    const auto framed = [this, selection] {
        std::optional<PlayerSelection> marked = selection ? selection() : std::nullopt;
        if (marked && Cursor.HoldsBuilding()) {
            // Its frame would shine through the one that is placed.
            marked->Building.reset();
        }
        return marked;
    };
    rings.Bind(framed, Entities);
    rings.SupplyRadius = [this](const Match::EntityKey& key) {
        const auto truck = std::ranges::find(*view_->SupplyTrucks, key, &Match::SupplyTruckSnapshot::Truck);
        return truck == view_->SupplyTrucks->end() ? 0 : truck->Radius;
    };
    rings.HouseOf = [this](const Match::EntityKey& soldier) -> std::optional<Engine::Bounds> {
        for (const Match::GarrisonStructureSnapshot& house : *view_->Garrisons) {
            if (std::ranges::count(house.Occupants, soldier) > 0) {
                const Engine::Vector3 half(house.SizeX / 2, 0, house.SizeZ / 2);
                const Engine::Vector3 center(house.Center.X, 0, house.Center.Z);
                return Engine::Bounds{center - half, center + half};
            }
        }
        return {};
    };
    Follow<HealthBarRenderer>("Bars").Bind(Entities, selection, hovered);
    Follow<VeterancyBadges>("Badges", Entities);
}

float BattleScene::SmokeAt(const Engine::Vector3& place) const {
    return kit_.Smoke.ThicknessAt(place);
}

double BattleScene::Now() const {
    return Entities.GetScene().Time().UnscaledNow;
}

void BattleScene::Present(const Match::PlayerPicture& picture) {
    view_ = picture.View;
    Map.Present(view_);
    Map.ShowCrystal(picture.Crystal);
    Fog.Present(*view_);
    Entities.Present(view_);
    Entities.ShowHarvesters(*picture.Harvesters);
    Environment.Present(*view_);
    Markers.Present(*view_);
    for (const Follower& show : followers_) {
        show(picture);
    }
    for (const BaseAlert& alert : alerts_.Process(view_, Now())) {
        Markers.NotifyAlert(alert.Place);
        Alerted.Raise(alert);
    }
}

}  // namespace Ordovan::Presentation
