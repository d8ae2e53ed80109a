#pragma once

// What a unit or building is for its owner in this match. The rules ask here, not the tables, since the factions
// differ. Null when the id is unknown.
//
//     const UnitDefinition* unit = FactionCatalog::TryUnitFor(state, state.TryGetLiving(key));

#include <cstdint>
#include <optional>
#include <string_view>

#include "Definitions/FactionDefinitions.h"
#include "Rules/State/MatchState.h"

namespace Ordovan::Rules::FactionCatalog {

using namespace Match;

/// Vanguard for nobody and for those who are not on the roster.
inline Faction FactionOf(const MatchState& state, std::int64_t owner) {
    const RosterEntry* player = owner != 0 ? state.FindPlayer(owner) : nullptr;
    return player ? player->Faction : Faction::Vanguard;
}

inline const UnitDefinition* TryUnitFor(const MatchState& state, std::int64_t owner, std::string_view id) {
    return FactionDefinitions::TryUnit(FactionOf(state, owner), id);
}

inline const UnitDefinition* TryUnitFor(const MatchState& state, const EntityState& unit) {
    return TryUnitFor(state, unit.Owner, unit.DefinitionId);
}

/// Null for nobody, too.
inline const UnitDefinition* TryUnitFor(const MatchState& state, const std::optional<EntityState>& unit) {
    return unit ? TryUnitFor(state, *unit) : nullptr;
}

inline const BuildingDefinition* TryBuildingFor(const MatchState& state, std::int64_t owner, std::string_view id) {
    return FactionDefinitions::TryBuilding(FactionOf(state, owner), id);
}

}  // namespace Ordovan::Rules::FactionCatalog
