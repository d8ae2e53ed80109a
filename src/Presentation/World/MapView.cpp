#include "Presentation/World/MapView.h"

#include "Base/Errors.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/World/Fog/FogReveal.h"
#include "Presentation/World/Ground/GroundLevels.h"
#include "Presentation/World/MapWorld.h"

namespace Ordovan::Presentation {

using namespace Core;

namespace {

constexpr double SecondsBetweenLooks = 0.5;
/// To the corners of what stands there.
constexpr float ControlPointRadius = 11;

}  // namespace

MapView::MapView(Engine::Node& node) : Component(node) {}

MapView::~MapView() = default;

void MapView::Bind(const MatchStamp& stamp, std::shared_ptr<const MapBlueprint> blueprint) {
    if (!stamp.IsValid()) {
        throw ArgumentError("Invalid match stamp: UID, Epoch, and Generation must be valid.", "stamp");
    }
    Unbind();
    world_ = std::make_unique<MapWorld>(GetNode(), stamp, std::move(blueprint));
    reveal_ = std::make_unique<FogReveal>(*world_);
    stamp_ = stamp;
    nextLook_ = 0;
}

void MapView::Unbind() {
    reveal_.reset();
    world_.reset();
    stamp_ = {};
}

void MapView::Destroyed() {
    Unbind();
}

bool MapView::Matches(const MatchStamp& stamp, const std::string& blueprintHash) const {
    return world_ && stamp == stamp_ && blueprintHash == world_->Terrain().Blueprint().BlueprintHash();
}

const MapBlueprint* MapView::Blueprint() const {
    return world_ ? &world_->Terrain().Blueprint() : nullptr;
}

bool MapView::UpdateResources(const MatchStamp& stamp, const SharedList<ResourceCellSnapshot>& cells) {
    if (!world_ || stamp != stamp_) {
        return false;
    }
    world_->Crystal().Update(cells);
    return true;
}

double MapView::RecommendedAirRenderHeight() const {
    return world_ ? world_->Terrain().Blueprint().FlightHeight() : 0;
}

float MapView::HeightAt(float x, float z) const {
    if (!world_) {
        return 0;
    }
    return world_->Terrain().IsOnApron(x, z) ? GroundLevels::Apron : world_->Terrain().HeightAt(x, z);
}

bool MapView::IsWaterAt(float x, float z) const {
    return world_ && world_->Terrain().IsWaterAt(x, z);
}

const std::vector<std::vector<Engine::Vector2>>& MapView::Roads() const {
    static const std::vector<std::vector<Engine::Vector2>> none;
    return world_ ? world_->Roads() : none;
}

namespace {

Engine::Node* Find(const ObstacleNodes& nodes, int obstacle) {
    const auto found = nodes.find(obstacle);
    return found == nodes.end() ? nullptr : found->second.Get();
}

}  // namespace

Engine::Node* MapView::BridgeObject(int obstacle) const {
    return world_ ? Find(world_->Bridges(), obstacle) : nullptr;
}

Engine::Node* MapView::FeatureHolder(int obstacle) const {
    return world_ ? Find(world_->Holders(), obstacle) : nullptr;
}

void MapView::LateUpdate() {
    if (reveal_) {
        reveal_->Follow(Fog.Get());
        ClearBuildings();
    }
}

void MapView::ClearBuildings() {
    const double now = GetScene().Time().UnscaledNow;
    if (!source_ || now < nextLook_) {
        return;
    }
    nextLook_ = now + SecondsBetweenLooks;
    std::vector<MapDecor::Disc> buildings;
    if (const auto view = source_()) {
        for (const auto& entity : *view->Entities) {
            if (entity->Key.Kind == EntityKind::Building && entity->IsAlive) {
                buildings.push_back({{entity->Position.X, entity->Position.Z},
                                     std::max(2.0f, static_cast<float>(entity->SelectionRadius))});
            }
        }
        for (const ControlPointSnapshot& point : *view->ControlPoints) {
            buildings.push_back({{point.Center.X, point.Center.Z}, ControlPointRadius});
        }
    }
    world_->Decor().SetOccupied(std::move(buildings));
}

}  // namespace Ordovan::Presentation
