/*
 * Keeps living units and buildings in two spatial indexes and works out how neighbours push a
 * unit. Refill builds both from a snapshot, Follow corrects one unit after a move, and PushOn
 * reads the units as they stand then. PushOn also reuses one shared list, so its calls must not
 * overlap.
 */
#include "Rules/Orders/Marching/Crowd.h"

#include <algorithm>

#include "Rules/Navigation/Separation.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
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
    units_.Clear();
    buildings_.Clear();
    const auto entities = state_.SnapshotEntities();
    for (const EntityState& entity : *entities) {
        if (entity.Key.Kind == EntityKind::Resource || !entity.IsAlive()) {
            continue;
        }
        const UnitDefinition* unit =
            entity.Key.Kind == EntityKind::Unit ? FactionCatalog::TryUnitFor(state_, entity) : nullptr;
        // Resources were skipped above, so whatever isn't a unit counts as a building.
        SpatialIndex& index = entity.Key.Kind == EntityKind::Unit ? units_ : buildings_;
        index.Update({entity.Key, entity.Position, unit && unit->IsAir, state_.TeamOf(entity.Owner)});
    }
}

void Crowd::Follow(const EntityState& unit, const UnitDefinition& definition) {
    units_.Update({unit.Key, unit.Position, definition.IsAir, state_.TeamOf(unit.Owner)});
}

WorldPosition Crowd::PushOn(const EntityState& unit, const UnitDefinition& definition) {
    const double room = ElbowRoom(definition);
    // Only those who touch it: of the many around, few do.
    std::vector<SpatialBody>& near = near_.Candidates;
    near.clear();
    units_.ForEachNear(unit.Position, room, [&](const SpatialBody& other) {
        const double x = other.Position.X - unit.Position.X;
        const double z = other.Position.Z - unit.Position.Z;
        // Only the pushed unit's own room counts: at a distance of 6, a tank with 7.5 gives way to
        // a soldier, but the soldier with 5 doesn't. Aircraft and ground units ignore each other.
        if (x * x + z * z < room * room && other.Key != unit.Key && other.IsAir == definition.IsAir) {
            near.push_back(other);
        }
    });
    if (near.empty()) {
        return {};
    }
    // A fixed order keeps the result independent of the order in which the index yields
    // neighbours.
    std::ranges::sort(near, {}, &SpatialBody::Key);
    const SpatialBody body{unit.Key, unit.Position, definition.IsAir, state_.TeamOf(unit.Owner)};
    if (!definition.Crushes) {
        return Separation::Calculate(body, near_, room, 1);
    }
    return Separation::Calculate(body, near_, room, 1, [&](const SpatialBody& other) {
        // Only infantry of another team matches; team 0 and its own side never do.
        const auto victim = other.Team > 0 && other.Team != body.Team ? state_.TryGetEntity(other.Key) : std::nullopt;
        const UnitDefinition* row = FactionCatalog::TryUnitFor(state_, victim);
        return row && row->Category == UnitCategory::Infantry;
    });
}

}  // namespace Ordovan::Rules
