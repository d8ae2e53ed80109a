#include "Presentation/World/MapView.h"

#include "Definitions/BuildingDefinitions.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Quality/GraphicsQuality.h"
#include "Presentation/World/Fog/FogReveal.h"
#include "Presentation/World/Ground/GroundLevels.h"
#include "Presentation/World/Ground/SoftHills.h"
#include "Presentation/World/MapWorld.h"
#include "Presentation/World/Sky/Daylight.h"

namespace Ordovan::Presentation {

using namespace Match;

namespace {

constexpr double SecondsBetweenLooks = 0.5;
/// Half of what a vehicle presses down.
constexpr float TrackWidth = 1.9f;
constexpr float ControlPointSize = 17;

}  // namespace

MapView::MapView(Engine::Node& node, std::shared_ptr<const MapBlueprint> blueprint)
    : Component(node), world_(std::make_unique<MapWorld>(node, std::move(blueprint))) {}

MapView::~MapView() = default;

Gradual MapView::Build() {
    for (Gradual building = world_->Build(); !building.Advance();) {
        co_yield building.Share();
    }
    reveal_ = std::make_unique<FogReveal>(*world_);
    if (Hills) {
        Hills->Raise(world_->Terrain(), world_->Runways());
    }
}

void MapView::ShowCrystal(const SharedList<ResourceCellSnapshot>& cells) {
    world_->Crystal().Update(cells);
}

float MapView::HeightAt(float x, float z) const {
    return world_->Terrain().IsOnApron(x, z) ? GroundLevels::Apron : world_->Terrain().HeightAt(x, z);
}

bool MapView::IsWaterAt(float x, float z) const {
    return world_->Terrain().IsWaterAt(x, z);
}

float MapView::ShoreDistance(float x, float z) const {
    return world_->Terrain().ShoreDistance(x, z);
}

bool MapView::IsOnBridge(float x, float z) const {
    return world_->Terrain().IsOnBridge(x, z);
}

bool MapView::IsBuiltOn(float x, float z) const {
    return std::ranges::any_of(buildings_, [&](const Lot& lot) { return lot.DistanceTo({x, z}) < PavedMargin; });
}

const std::vector<std::vector<Engine::Vector2>>& MapView::Roads() const {
    return world_->Roads();
}

namespace {

const Structure* Find(const Structures& structures, int obstacle) {
    const auto found = structures.find(obstacle);
    return found == structures.end() ? nullptr : &found->second;
}

}  // namespace

const Structure* MapView::BridgeObject(int obstacle) const {
    return Find(world_->Bridges(), obstacle);
}

const Structure* MapView::LandmarkObject(int obstacle) const {
    return Find(world_->Landmarks(), obstacle);
}

void MapView::KeepClear(const std::optional<MapDecor::Sight>& sight) {
    world_->Decor().KeepClear(sight);
    // Whoever flies sees none of it.
    constexpr float Highest = 9;
    const bool hasGrass = sight && sight->From.y < Highest;
    world_->Grass().Follow(hasGrass ? std::optional(Engine::Vector2(sight->To.x, sight->To.z)) : std::nullopt,
                           CurrentTier(GetScene()) == Engine::RenderQuality::Low ? 11.0f : 24.0f, buildings_);
}

void MapView::Fell(const Engine::Vector3& center, float radius) {
    world_->Decor().Fell({center.x, center.z}, radius);
    // Trees fall farther out than grass burns.
    world_->Grass().Burn({center.x, center.z}, 0.65f * radius);
}

void MapView::Trample(const Engine::Vector3& at, const Engine::Vector3& way) {
    world_->Decor().Trample({at.x, at.z}, TrackWidth, {way.x, way.z});
}

void MapView::LateUpdate() {
    if (reveal_) {
        reveal_->Follow(Fog.Get());
        LookAtBuildings();
        const float darkness = GetScene().Shared<Nightfall>().Darkness;
        world_->Bases().Shine(darkness);
        world_->Crystal().Shine(darkness);
    }
}

void MapView::LookAtBuildings() {
    const double now = GetScene().Time().UnscaledNow;
    if (!view_ || now < nextLook_) {
        return;
    }
    nextLook_ = now + SecondsBetweenLooks;
    const auto cell = static_cast<float>(world_->Terrain().Blueprint().GridSize());
    std::vector<Lot>& buildings = buildings_;
    buildings.clear();
    for (const auto& entity : *view_->Entities) {
        if (entity->Key.Kind == EntityKind::Building && entity->IsAlive) {
            const BuildingDefinition* building = BuildingDefinitions::TryGet(entity->DefinitionId);
            const Engine::Vector2 cells =
                building ? Engine::Vector2(building->FootprintX, building->FootprintZ) : Engine::Vector2(1);
            buildings.push_back({{entity->Position.X, entity->Position.Z},
                                 cells * cell / 2.0f,
                                 entity->Team,
                                 entity->Faction == Faction::Vanguard});
        }
    }
    world_->Bases().Show(buildings, now);
    world_->Bases().AddOldLots(buildings);
    for (const ControlPointSnapshot& point : *view_->ControlPoints) {
        buildings.push_back({{point.Center.X, point.Center.Z}, Engine::Vector2(ControlPointSize / 2)});
    }
    for (const Match::BaseSite& site : world_->Terrain().Blueprint().BaseSites()) {
        if (site.ApronSize > 0) {
            buildings.push_back({{site.Position.X, site.Position.Z}, Engine::Vector2(site.ApronSize / 2)});
        }
    }
    if (Hills) {
        Hills->Level(buildings);
    }
    world_->Bases().AddRoads(buildings);
    world_->Decor().SetOccupied(buildings);
}

}  // namespace Ordovan::Presentation
