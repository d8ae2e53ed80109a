#include "Presentation/Units/EntityView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Definitions/UnitDefinitions.h"
#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/Frustum.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Units/EntityVisual.h"
#include "Presentation/Units/TeamColors.h"
#include "Presentation/World/Sky/Daylight.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::EntityKey;
using Match::EntityKind;
using Match::ViewEntity;
using Match::ViewProjection;

namespace {

constexpr int MaxCreatesPerFrame = 48;
constexpr double FarthestPlace = 1e6;
/// A unit that holds a building of the landscape shoots from its windows.
constexpr float WindowHeight = 6;
constexpr float AboveWindow = 1.1f;
/// Who moves so near to a building's walls makes its gates open. Those whom it trained come out there.
constexpr float GateReach = 12;
constexpr float SlowestGuest = 1;

/// Crystal is part of the landscape.
bool IsShown(const ViewEntity& entity) {
    const auto& [x, y, z] = entity.Position;
    return entity.Key.Kind != EntityKind::Resource && std::abs(x) <= FarthestPlace && std::abs(y) <= FarthestPlace &&
           std::abs(z) <= FarthestPlace;
}

/// Soldiers are larger than life for an eye far above, and have their true size beside it.
float ScaleOfSoldiers(const Camera* eye) {
    constexpr float Nearest = 16;
    constexpr float Farthest = 70;
    constexpr float Largest = 1.45f;
    const float height = eye ? eye->GetNode().Position().y : 0;
    return glm::mix(1.0f, Largest, std::clamp((height - Nearest) / (Farthest - Nearest), 0.0f, 1.0f));
}

/// Who is drawn, and whose shadow or lamps may be. The main camera may still move in this frame.
class Sight {
public:
    explicit Sight(const Camera* camera) {
        if (camera) {
            seen_.emplace(camera->Projection() * camera->View());
        }
    }
    bool Reaches(const EntityVisual& visual) const {
        constexpr float Margin = 30;
        const float reach = visual.Radius() + visual.Height() + Margin;
        return !seen_ || seen_->Intersects({visual.Place() - reach, visual.Place() + reach});
    }

private:
    std::optional<Frustum> seen_;
};

}  // namespace

EntityView::EntityView(Node& node, double flightHeight, std::vector<Match::CellCoordinate> blueCrystal)
    : Component(node), flightHeight_(static_cast<float>(flightHeight)), blueCrystal_(std::move(blueCrystal)) {}

EntityView::~EntityView() = default;

void EntityView::Update() {
    if (const auto view = std::exchange(next_, nullptr)) {
        Apply(*view);
        OpenGates();
    }
    CreateWaiting();
    Animate();
    visibleIsOld_ = true;
}

void EntityView::Apply(const ViewProjection& view) {
    viewerTeam_ = view.ViewerTeam;
    matchTime_ = view.ServerTime;
    ++applied_;
    for (const auto& now : *view.Entities) {
        if (!IsShown(*now)) {
            continue;
        }
        auto [place, isNew] = entities_.try_emplace(now->Key);
        Entity& entity = place->second;
        if (isNew) {
            waiting_.push_back(now->Key);
        } else if (entity.Visual &&
                   (entity.Now->DefinitionId != now->DefinitionId || entity.Now->Faction != now->Faction)) {
            // It looks like something else now, as a decoy that is seen through, or a pump that was taken.
            entity.Visual.reset();
            std::erase(order_, &entity);
            waiting_.push_back(now->Key);
        }
        entity.Seen = applied_;
        const bool isChanged = std::exchange(entity.Now, now) != now;
        if (entity.Visual) {
            entity.Visual->MoveTo(PlaceOf(*now), matchTime_);
            if (isChanged) {
                Show(entity);
            }
        }
    }
    const auto isGone = [this](const Entity& entity) { return entity.Seen != applied_; };
    std::erase_if(order_, [&](const Entity* entity) { return isGone(*entity); });
    std::erase_if(waiting_, [&](const EntityKey& key) { return isGone(entities_.at(key)); });
    std::erase_if(entities_, [&](const auto& entry) { return isGone(entry.second); });
}

Vector3 EntityView::PlaceOf(const ViewEntity& entity) const {
    Vector3 place(entity.Position.X, entity.Position.Y, entity.Position.Z);
    if (const UnitDefinition* unit = UnitDefinitions::TryGet(entity.DefinitionId); unit && unit->IsAir) {
        place.y = std::max(place.y, flightHeight_);
    }
    return place;
}

void EntityView::Show(Entity& entity) {
    entity.Visual->Show(*entity.Now, PaintOfTeam(entity.Now->Team, viewerTeam_));
}

void EntityView::CreateWaiting() {
    const auto count = std::min<std::size_t>(waiting_.size(), MaxCreatesPerFrame);
    for (std::size_t i = 0; i < count; ++i) {
        Entity& entity = entities_.at(waiting_[i]);
        entity.Visual = std::make_unique<EntityVisual>(GetNode(), *entity.Now, PlaceOf(*entity.Now), matchTime_);
        Show(entity);
        order_.push_back(&entity);
    }
    waiting_.erase(waiting_.begin(), waiting_.begin() + static_cast<std::ptrdiff_t>(count));
}

void EntityView::OpenGates() {
    for (const Entity* building : order_) {
        if (building->Visual->Gates().empty()) {
            continue;
        }
        const Vector3& at = building->Visual->Place();
        const float reach = building->Visual->Radius() + GateReach;
        building->Visual->OpenGates(std::ranges::any_of(order_, [&](const Entity* guest) {
            const UnitDefinition* unit = guest->Visual->Unit();
            return unit && !unit->IsAir && guest->Now->Team == building->Now->Team &&
                   guest->Visual->Speed() > SlowestGuest && glm::distance(guest->Visual->Place(), at) < reach;
        }));
    }
}

void EntityView::Animate() {
    const float darkness = GetScene().Shared<Nightfall>().Darkness;
    const Camera* eye = Camera::Main(GetScene());
    const float soldiers = ScaleOfSoldiers(eye);
    const Sight sight(eye);
    for (const Entity* entity : order_) {
        const auto& [now, visual, seen] = *entity;
        const HeldUnit* held = IsHeld(now->Key) ? &*held_ : nullptr;
        if (!held && !sight.Reaches(*visual)) {
            visual->Pass(*now, GetScene().Time());
            continue;
        }
        visual->Enlarge(soldiers);
        visual->Animate(*now, GetScene().Time(), held ? held->Aim : AimOf(*now), held);
        visual->ShowNight(*now, darkness);
    }
}

void EntityView::ShowHarvesters(const std::vector<Match::HarvesterSnapshot>& harvesters) {
    for (const Match::HarvesterSnapshot& harvester : harvesters) {
        const auto found = entities_.find(harvester.Key);
        if (found == entities_.end() || !found->second.Visual) {
            continue;
        }
        std::optional<Content::CrystalKind> digs;
        if (harvester.IsHarvesting()) {
            const bool isBlue = harvester.TargetCell && std::ranges::count(blueCrystal_, *harvester.TargetCell) > 0;
            digs = isBlue ? Content::CrystalKind::Blue : Content::CrystalKind::Toxic;
        }
        found->second.Visual->ShowHarvest(digs, harvester.Cargo > 0.01 * harvester.Capacity);
    }
}

std::optional<Vector3> EntityView::AimOf(const ViewEntity& entity) const {
    if (const EntityVisual* target = entity.TargetKey ? Find(*entity.TargetKey) : nullptr) {
        return target->Middle();
    }
    if (entity.AimPosition) {
        return Vector3(entity.AimPosition->X, entity.AimPosition->Y + 1, entity.AimPosition->Z);
    }
    return std::nullopt;
}

const EntityVisual* EntityView::Find(const EntityKey& key) const {
    const auto found = entities_.find(key);
    return found == entities_.end() ? nullptr : found->second.Visual.get();
}

const std::vector<Input::VisibleEntity>& EntityView::GetVisibleEntities() const {
    if (std::exchange(visibleIsOld_, false)) {
        visible_.clear();
        for (const Entity* entity : order_) {
            const auto& [now, visual, seen] = *entity;
            const Vector3& place = visual->Place();
            visible_.push_back({.Key = now->Key,
                                .Owner = now->Owner,
                                .Team = now->Team,
                                .Position = {place.x, place.y, place.z},
                                .SelectionRadius = std::max<double>(now->SelectionRadius, visual->Radius()),
                                .IsAlive = now->IsAlive,
                                .DefinitionId = now->DefinitionId,
                                .Height = visual->Height(),
                                .IsGarrisoned = now->IsGarrisoned,
                                .IsRemembered = now->IsRemembered});
        }
    }
    return visible_;
}

void EntityView::Visit(const std::function<void(const ViewEntity&, const EntityVisual&)>& visit) const {
    for (const Entity* entity : order_) {
        visit(*entity->Now, *entity->Visual);
    }
}

std::shared_ptr<const ViewEntity> EntityView::LastSeen(const EntityKey& key) const {
    const auto found = entities_.find(key);
    return found == entities_.end() || !found->second.Visual ? nullptr : found->second.Now;
}

std::optional<Vector3> EntityView::TryGetAnchor(const EntityKey& key, Anchor anchor) const {
    const auto found = entities_.find(key);
    const EntityVisual* visual = found == entities_.end() ? nullptr : found->second.Visual.get();
    if (!visual) {
        return std::nullopt;
    }
    if (found->second.Now->IsGarrisoned) {
        return visual->Place() + Vector3(0, WindowHeight + (anchor == Anchor::Top ? AboveWindow : 0), 0);
    }
    switch (anchor) {
        case Anchor::Muzzle:
            if (IsSeenFromWithin(key)) {
                return held_->Muzzle;
            }
            return visual->Muzzle();
        case Anchor::Top:
            return visual->Top();
        default:
            return visual->Middle();
    }
}

float EntityView::RadiusOf(const EntityKey& key) const {
    const EntityVisual* visual = Find(key);
    return visual ? visual->Radius() : 0;
}

Node* EntityView::VisualRoot(const EntityKey& key) const {
    const EntityVisual* visual = Find(key);
    return visual ? &visual->Root() : nullptr;
}

Node* EntityView::Turret(const EntityKey& key) const {
    const EntityVisual* visual = Find(key);
    return visual ? visual->Turret() : nullptr;
}

bool EntityView::NotifyShot(const EntityKey& key) {
    const auto found = entities_.find(key);
    if (found == entities_.end() || !found->second.Visual) {
        return false;
    }
    found->second.Visual->Fire(GetScene().Time().Now);
    return true;
}

}  // namespace Ordovan::Presentation
