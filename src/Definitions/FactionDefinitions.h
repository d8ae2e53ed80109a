#pragma once

// Units and buildings as each faction has them. Vanguard plays the base tables; Syndicate is cheaper, faster and
// frailer, by the factors in FactionDefinitions.cpp, and has names of its own.
// For the owner of something in a match use Rules/State/FactionCatalog.h.

#include <string>
#include <string_view>

#include "Definitions/BuildingDefinitions.h"
#include "Definitions/Faction.h"
#include "Definitions/LocaleDefinitions.h"
#include "Definitions/UnitDefinitions.h"

namespace Ordovan::FactionDefinitions {

/// Null when unknown; else always the same row.
const UnitDefinition* TryUnit(Faction faction, std::string_view id);
const BuildingDefinition* TryBuilding(Faction faction, std::string_view id);
/// These throw KeyNotFoundError when unknown.
const UnitDefinition& Unit(Faction faction, std::string_view id);
const BuildingDefinition& Building(Faction faction, std::string_view id);

/// What players call a unit or building; an unknown id stands for itself.
std::string DisplayName(Faction faction, std::string_view id, UiLocale locale);
std::string_view FactionName(Faction faction, UiLocale locale);

}  // namespace Ordovan::FactionDefinitions
