/*
 * Keeps an index of where bodies stand and works out from it how units push each other apart.
 * Refill builds the index from a snapshot of all entities, Follow replaces the entry of one unit
 * that has moved, and PushOn reads what both have left there. A push is therefore only as fresh as
 * the last of those calls.
 */
#include "Core/Orders/Marching/Crowd.h"

#include "Core/Match/FactionCatalog.h"
#include "Core/Navigation/Separation.h"

namespace Ordovan::Core {
namespace {

/// How far a unit keeps others away.
double ElbowRoom(const UnitDefinition& unit) {
    if (unit.IsAir) {
        return 9;
    }
    return unit.Category == UnitCategory::Infantry ? 5 : 7.5;
}

}  // namespace

void Crowd::Refill() {
    index_.Clear();
    const auto entities = state_.SnapshotEntities();
    for (const EntityState& entity : *entities) {
        // Buildings stay in: they have no unit definition here, so they count as bodies on the
        // ground.
        if (entity.Key.Kind == EntityKind::Resource || !entity.IsAlive()) {
            continue;
        }
        const UnitDefinition* unit = entity.Key.Kind == EntityKind::Unit
                                         ? FactionCatalog::TryUnitFor(state_, entity.Owner, entity.DefinitionId)
                                         : nullptr;
        index_.Update({entity.Key, entity.Position, unit && unit->IsAir, state_.TeamOf(entity.Owner)});
    }
}

void Crowd::Follow(const EntityState& unit, const UnitDefinition& definition) {
    index_.Update({unit.Key, unit.Position, definition.IsAir, state_.TeamOf(unit.Owner)});
}

WorldPosition Crowd::PushOn(const EntityState& unit, const UnitDefinition& definition) const {
    const double room = ElbowRoom(definition);
    const SpatialQuery near = index_.Query(unit.Position, room);
    // Part of the neighbours would give a lopsided push, so there is none at all.
    if (near.Truncated) {
        return {};
    }
    const SpatialBody body{unit.Key, unit.Position, definition.IsAir, state_.TeamOf(unit.Owner)};
    if (!definition.Crushes) {
        return Separation::Calculate(body, near, room, 1);
    }
    // True only for infantry of another team that the match still knows. Bodies whose team is 0
    // never count.
    return Separation::Calculate(body, near, room, 1, [&](const SpatialBody& other) {
        const auto victim = other.Team > 0 && other.Team != body.Team ? state_.TryGetEntity(other.Key) : std::nullopt;
        const UnitDefinition* row =
            victim ? FactionCatalog::TryUnitFor(state_, victim->Owner, victim->DefinitionId) : nullptr;
        return row && row->Category == UnitCategory::Infantry;
    });
}

}  // namespace Ordovan::Core
