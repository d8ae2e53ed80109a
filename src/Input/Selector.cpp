#include "Input/Selector.h"

#include <algorithm>
#include <limits>
#include <unordered_set>

namespace Ordovan::Input {

using Core::EntityKey;
using Core::EntityKind;
using Engine::Vector2;

namespace {

constexpr float MinPickPixels = 32;
constexpr float MinPickInches = 0.25f;
constexpr float MaxPickPixels = 4096;

}  // namespace

float PickRadius(const VisibleEntity& entity, const IRtsCamera& camera, const Vector2& middle, float dpi) {
    float radius = std::isfinite(dpi) ? std::max(MinPickPixels, MinPickInches * dpi) : MinPickPixels;
    if (entity.SelectionRadius > 0) {
        const auto& at = entity.Position;
        if (const auto edge = camera.TryWorldToScreen({at.X + entity.SelectionRadius, at.Y, at.Z})) {
            const float distance = glm::distance(*edge, middle);
            if (std::isfinite(distance)) {
                radius = std::max(radius, std::min(distance, MaxPickPixels));
            }
        }
    }
    return radius;
}

void Selector::Bind(const PlayerBinding* player) {
    player_ = player;
    ForgetLastClick();
    selection_.Clear();
    selection_.ClearGroups();
}

bool Selector::Counts(const VisibleEntity& entity) const {
    return entity.IsAlive && entity.Key.IsValid() && entity.Key.MatchUid == player_->MatchUid;
}

bool Selector::IsOwn(const VisibleEntity& entity) const {
    return entity.Owner == player_->Identity.Owner;
}

const VisibleEntity* Selector::PickAt(const Vector2& pointer, const Filter& filter) const {
    const VisibleEntity* nearest = nullptr;
    float smallest = std::numeric_limits<float>::max();
    for (const VisibleEntity& entity : player_->Entities.GetVisibleEntities()) {
        if (!Counts(entity) || (filter && !filter(entity))) {
            continue;
        }
        const auto middle = player_->Camera.TryWorldToScreen(entity.Position);
        if (!middle) {
            continue;
        }
        const float distance = glm::distance(*middle, pointer);
        if (distance < smallest && distance <= PickRadius(entity, player_->Camera, *middle, Dpi)) {
            nearest = &entity;
            smallest = distance;
        }
    }
    return nearest;
}

void Selector::Click(const Vector2& pointer, double now, bool additive, bool fromTouch) {
    const VisibleEntity* picked = PickAt(pointer);
    if (picked && IsOwn(*picked) && picked->Key.Kind == EntityKind::Unit) {
        const Name type = picked->DefinitionId;
        if (!additive && !fromTouch && type == lastType_ && now - lastClick_ < DoubleClickSeconds) {
            ForgetLastClick();
            SelectAllOwnOfType(type);
            return;
        }
        lastType_ = type;
        lastClick_ = now;
        selection_.SelectUnit(picked->Key, additive);
        return;
    }
    ForgetLastClick();
    if (picked && IsOwn(*picked) && picked->Key.Kind == EntityKind::Building) {
        selection_.SelectBuilding(picked->Key);
    } else if (!additive) {
        selection_.Clear();
    }
}

void Selector::Box(const Vector2& from, const Vector2& to, bool additive) {
    const Vector2 low = glm::min(from, to);
    const Vector2 size = glm::max(from, to) - low;
    const Engine::Rectangle box{low.x, low.y, size.x, size.y};
    selection_.SelectUnits(OwnUnitsWhere([&](const VisibleEntity& unit) {
                               const auto middle = player_->Camera.TryWorldToScreen(unit.Position);
                               return middle && box.Contains(*middle);
                           }),
                           additive);
}

int Selector::SelectAllOwnOfType(Name definitionId) {
    selection_.SelectUnits(OwnUnitsWhere([&](const VisibleEntity& unit) { return unit.DefinitionId == definitionId; }),
                           false);
    return static_cast<int>(selection_.SelectedUnits().size());
}

int Selector::SelectAllOwnUnits() {
    const auto units = OwnUnitsWhere({});
    if (units.empty()) {
        return 0;
    }
    selection_.SelectUnits(units, false);
    return static_cast<int>(selection_.SelectedUnits().size());
}

int Selector::RecallGroup(int slot) {
    return selection_.RecallGroup(slot, OwnAndAlive());
}

void Selector::Reconcile() {
    selection_.Reconcile(OwnAndAlive());
}

std::vector<EntityKey> Selector::OwnUnitsWhere(const Filter& filter) const {
    std::vector<EntityKey> units;
    for (const auto& [key, unit] : OwnUnits()) {
        if (!filter || filter(*unit)) {
            units.push_back(key);
        }
    }
    std::ranges::sort(units);
    return units;
}

std::unordered_map<EntityKey, const VisibleEntity*> Selector::OwnUnits() const {
    std::unordered_map<EntityKey, const VisibleEntity*> units;
    for (const VisibleEntity& entity : player_->Entities.GetVisibleEntities()) {
        if (entity.Key.Kind == EntityKind::Unit && Counts(entity) && IsOwn(entity)) {
            units.emplace(entity.Key, &entity);
        }
    }
    return units;
}

SelectionState::KeyTest Selector::OwnAndAlive() const {
    std::unordered_set<EntityKey> own;
    for (const VisibleEntity& entity : player_->Entities.GetVisibleEntities()) {
        if (Counts(entity) && IsOwn(entity)) {
            own.insert(entity.Key);
        }
    }
    return [own = std::move(own)](const EntityKey& key) { return own.contains(key); };
}

std::optional<Core::WorldPosition> Selector::HomePosition() const {
    const VisibleEntity* home = nullptr;
    const auto rank = [](const VisibleEntity& building) {
        return std::pair(building.DefinitionId != "ConstructionYard", building.Key.Id);
    };
    for (const VisibleEntity& entity : player_->Entities.GetVisibleEntities()) {
        if (entity.Key.Kind == EntityKind::Building && Counts(entity) && IsOwn(entity) &&
            (!home || rank(entity) < rank(*home))) {
            home = &entity;
        }
    }
    return home ? std::optional(home->Position) : std::nullopt;
}

}  // namespace Ordovan::Input
