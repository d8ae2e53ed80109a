/*
 * Turns pointer positions, boxes and group slots into entity keys and passes them to the
 * SelectionState, which applies its own limit. Clicks go through PickAt, which has AimAt judge
 * each living entity and keeps the lowest Aim. Boxes, double clicks and selecting everything share
 * OwnUnitsWhere, while recalling a group starts from MembersOf and then sifts with the same test
 * as Reconcile. Between calls it remembers the last clicked type with its time, and the member
 * list.
 */
#include "Input/Selector.h"

#include <algorithm>
#include <cmath>
#include <compare>
#include <functional>
#include <limits>
#include <unordered_set>

#include "Engine/Geometry.h"

namespace Ordovan::Input {

using Engine::Vector2;
using Match::EntityKey;
using Match::EntityKind;

namespace {

/// A fingertip, around what is small.
constexpr float TipPixels = 32;
constexpr float TipInches = 0.25f;
/// Fingers take longer to double-click.
constexpr double DoubleTapSeconds = 0.45;
// The lower limit keeps distant bodies within reach of the pointer, and keeps AimAt from dividing
// by zero.
constexpr float SmallestBodyPixels = 12;
constexpr float LargestBodyPixels = 4096;

/// How the pointer meets an entity; the lowest is meant.
struct Aim {
    // The order matters: Kind is compared first and Distance only between equals, so a unit at 0.9
    // beats a building at 0.1. Distance is a share of the body for the first two, and pixels for
    // Beside.
    enum { OnUnit, OnBuilding, Beside } Kind;
    float Distance;
    auto operator<=>(const Aim&) const = default;
};

/// Half as wide and as deep as it looks. The ground is seen at a slant: right behind a building it is free.
Vector2 BodyPixels(const VisibleEntity& entity, const IRtsCamera& camera, const Vector2& foot) {
    const auto& [x, y, z] = entity.Position;
    const double reach = std::max(entity.SelectionRadius, 0.0);
    const Vector2 right = camera.TryWorldToScreen({x + reach, y, z}).value_or(foot) - foot;
    const Vector2 ahead = camera.TryWorldToScreen({x, y, z + reach}).value_or(foot) - foot;
    const auto limit = [](float pixels) {
        // A NaN would pass through clamp unchanged, so it is caught first.
        return std::isfinite(pixels) ? std::clamp(pixels, SmallestBodyPixels, LargestBodyPixels) : SmallestBodyPixels;
    };
    // The hypotenuse of both steps gives the full reach whichever way the camera is turned. Steps
    // of (30, 0) and (0, -15) pixels make a building 30 by 15, but a unit 30 by 30.
    const float width = limit(std::hypot(right.x, ahead.x));
    return {width, entity.Key.Kind == EntityKind::Building ? limit(std::hypot(right.y, ahead.y)) : width};
}

/// How long a unit of length looks where the pointer is; enough for what flies above it. None when it meets no ground.
std::optional<float> PixelsPerUnit(const Vector2& pointer, const IRtsCamera& camera) {
    constexpr float Nearer = 2;
    const auto ground = camera.TryScreenToGround(pointer);
    const auto beside = ground ? camera.TryWorldToScreen({ground->X + 1, ground->Y, ground->Z}) : std::nullopt;
    return beside ? std::optional(Nearer * glm::distance(*beside, pointer)) : std::nullopt;
}

std::optional<Aim> AimAt(const VisibleEntity& entity, const Vector2& pointer, const IRtsCamera& camera, float tip,
                         const std::optional<float>& scale) {
    const auto foot = camera.TryWorldToScreen(entity.Position);
    if (!foot) {
        return std::nullopt;
    }
    // Most stand far away, and need no closer look.
    const auto size = static_cast<float>(entity.Height + std::max(entity.SelectionRadius, 0.0));
    // Must not drop anything that the closer look would accept. With a tip of 32, a size of 3 and
    // a scale of 40, whatever is more than 152 pixels away is skipped. Without a scale, everything
    // gets the closer look.
    if (scale && glm::distance(*foot, pointer) > tip + size * *scale) {
        return std::nullopt;
    }
    const auto& [x, y, z] = entity.Position;
    const auto top = camera.TryWorldToScreen({x, y + entity.Height, z});
    const Vector2 body = BodyPixels(entity, camera, *foot);
    // Stretches the height until the body is as deep as it is wide, so that one division yields
    // the share. For a body of 30 by 15, 15 pixels up or down count as 30, a share of 1: just on
    // the edge.
    const Vector2 upright(1, body.x / body.y);
    // When the top can't be projected, the line shrinks to the foot.
    const Vector2 end = top.value_or(*foot);
    const float share = Engine::DistanceToLine(pointer * upright, *foot * upright, end * upright) / body.x;
    if (share <= 1) {
        return Aim{entity.Key.Kind == EntityKind::Unit ? Aim::OnUnit : Aim::OnBuilding, share};
    }
    // Unstretched this time, because the tip is measured in real pixels.
    const float distance = Engine::DistanceToLine(pointer, *foot, end);
    return distance <= tip ? std::optional(Aim{Aim::Beside, distance}) : std::nullopt;
}

}  // namespace

bool Selector::IsOwn(const VisibleEntity& entity) const {
    return entity.Owner == player_.Player.Owner;
}

// Selected keys that are no longer alive and owned, or whose definition is unknown, don't count;
// nor does a selected building.
bool Selector::IsAnySelected(const std::function<bool(const UnitDefinition& kind)>& isMeant) const {
    const auto own = OwnUnits();
    return std::ranges::any_of(selection_.SelectedUnits(), [&](const EntityKey& key) {
        const auto unit = own.find(key);
        const UnitDefinition* kind = unit == own.end() ? nullptr : UnitDefinitions::TryGet(unit->second->DefinitionId);
        return kind && isMeant(*kind);
    });
}

bool Selector::SoldiersAreSelected() const {
    return IsAnySelected([](const UnitDefinition& kind) { return kind.Category == UnitCategory::Infantry; });
}

const VisibleEntity* Selector::PickAt(const Vector2& pointer, const Filter& filter) const {
    // An unknown Dpi of 0 leaves 32 pixels. Above 128 the inches win: 400 gives 100 pixels.
    const float tip = std::isfinite(Dpi) ? std::max(TipPixels, TipInches * Dpi) : TipPixels;
    const auto scale = PixelsPerUnit(pointer, player_.Camera);
    const VisibleEntity* meant = nullptr;
    std::optional<Aim> best;
    for (const VisibleEntity& entity : player_.Entities.GetVisibleEntities()) {
        if (entity.IsAlive && (!filter || filter(entity))) {
            const auto aim = AimAt(entity, pointer, player_.Camera, tip, scale);
            // Strictly less, so that of two equal aims the first in the list stays.
            if (aim && (!best || *aim < *best)) {
                best = aim;
                meant = &entity;
            }
        }
    }
    return meant;
}

void Selector::Click(const Vector2& pointer, double now, bool additive, bool fromTouch) {
    const VisibleEntity* picked = PickAt(pointer);
    if (picked && IsOwn(*picked) && picked->Key.Kind == EntityKind::Unit) {
        const Name type = picked->DefinitionId;
        const double window = fromTouch ? DoubleTapSeconds : DoubleClickSeconds;
        // Both clicks need the same type, not the same unit. If they are 0.4 seconds apart, that
        // is a double click for a finger but, at the default of 0.35, not for a mouse.
        if (!additive && type == lastType_ && now - lastClick_ < window) {
            // Otherwise a quick third click would select the whole type once more instead of
            // starting anew.
            ForgetLastClick();
            selection_.SelectUnits(
                OwnUnitsWhere([type](const VisibleEntity& unit) { return unit.DefinitionId == type; }), false);
            return;
        }
        lastType_ = type;
        lastClick_ = now;
        selection_.SelectUnit(picked->Key, additive);
        return;
    }
    ForgetLastClick();
    // A building replaces the selection even when additive, as it can't stand beside units.
    // Anything else clears the selection unless the click is additive.
    if (picked && IsOwn(*picked) && picked->Key.Kind == EntityKind::Building) {
        selection_.SelectBuilding(picked->Key);
    } else if (!additive) {
        selection_.Clear();
    }
}

void Selector::Box(const Vector2& from, const Vector2& to, bool additive) {
    // The corners may come in any order: dragging from (300, 200) to (100, 250) gives a box at
    // (100, 200), 200 wide and 50 high.
    const Vector2 low = glm::min(from, to);
    const Vector2 size = glm::max(from, to) - low;
    const Engine::Rectangle box{low.x, low.y, size.x, size.y};
    const auto isInside = [&](const VisibleEntity& unit) {
        // Only the projected position counts, so a box that merely touches a unit's body misses
        // it.
        const auto middle = player_.Camera.TryWorldToScreen(unit.Position);
        return middle && box.Contains(*middle);
    };
    selection_.SelectUnits(OwnUnitsWhere(isInside), additive);
}

int Selector::SelectAllOwnUnits() {
    const auto units = OwnUnitsWhere({});
    if (units.empty()) {
        return 0;
    }
    selection_.SelectUnits(units, false);
    // Counted after the selection has applied its limit, so it can be less than the number of
    // units found.
    return static_cast<int>(selection_.SelectedUnits().size());
}

int Selector::RecallGroup(int slot) {
    if (!selection_.HasGroup(slot)) {
        return 0;
    }
    // A copy, so that sifting out the dead leaves the list that MembersOf hands out whole. If
    // nobody is left, the selection is emptied and the answer is 0, as for a group never saved.
    std::vector<EntityKey> members = MembersOf(slot);
    std::erase_if(members, std::not_fn(OwnAndAlive()));
    selection_.SelectUnits(members, false);
    return static_cast<int>(selection_.SelectedUnits().size());
}

const std::vector<EntityKey>& Selector::MembersOf(int slot) {
    members_.clear();
    const auto picture = player_.Match.Picture();
    // Taken by value, since it may be swapped for its carrier while the saved group keeps the
    // passenger. If 4 and 5 ride in 9, a group of 4, 7, 5 answers 9, 7.
    for (EntityKey unit : selection_.Group(slot)) {
        for (const Match::TransportSnapshot& carrier : *picture->View->OwnTransports) {
            if (std::ranges::count(carrier.Passengers, unit, &Match::PassengerSnapshot::Unit) > 0) {
                unit = carrier.Transport;
                break;
            }
        }
        if (std::ranges::count(members_, unit) == 0) {
            members_.push_back(unit);
        }
    }
    return members_;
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
    // The map has no dependable order. Sorting makes it predictable which units get in when more
    // are found than the selection holds.
    std::ranges::sort(units);
    return units;
}

// The pointers lead into the current list of visible entities, so use them at once and keep only
// keys.
std::unordered_map<EntityKey, const VisibleEntity*> Selector::OwnUnits() const {
    std::unordered_map<EntityKey, const VisibleEntity*> units;
    for (const VisibleEntity& entity : player_.Entities.GetVisibleEntities()) {
        if (entity.Key.Kind == EntityKind::Unit && entity.IsAlive && IsOwn(entity)) {
            units.emplace(entity.Key, &entity);
        }
    }
    return units;
}

// Includes buildings, because Reconcile puts the selected building to the same test. The test owns
// its set of keys and shows the moment at which it was made; ask for a new one each time.
SelectionState::KeyTest Selector::OwnAndAlive() const {
    std::unordered_set<EntityKey> own;
    for (const VisibleEntity& entity : player_.Entities.GetVisibleEntities()) {
        if (entity.IsAlive && IsOwn(entity)) {
            own.insert(entity.Key);
        }
    }
    return [own = std::move(own)](const EntityKey& key) { return own.contains(key); };
}

std::optional<Match::WorldPosition> Selector::SelectionPosition() const {
    const auto own = OwnUnits();
    const auto& selected = selection_.SelectedUnits();
    // If the first unit is gone there is no position, even when others are still selected.
    const auto first = selected.empty() ? own.end() : own.find(selected.front());
    return first == own.end() ? std::nullopt : std::optional(first->second->Position);
}

std::optional<Match::WorldPosition> Selector::HomePosition() const {
    const VisibleEntity* home = nullptr;
    const auto rank = [](const VisibleEntity& building) {
        // False sorts before true, so a construction yard with Id 40 beats another building with
        // Id 3; among equals the lower Id wins.
        return std::pair(building.DefinitionId != "ConstructionYard", building.Key.Id);
    };
    for (const VisibleEntity& entity : player_.Entities.GetVisibleEntities()) {
        if (entity.Key.Kind == EntityKind::Building && entity.IsAlive && IsOwn(entity) &&
            (!home || rank(entity) < rank(*home))) {
            home = &entity;
        }
    }
    return home ? std::optional(home->Position) : std::nullopt;
}

}  // namespace Ordovan::Input
