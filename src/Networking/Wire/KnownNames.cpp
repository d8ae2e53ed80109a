/*
 * Looks names up in the tables of definitions, answering with the table's own Id, and numbers the
 * haste abilities by their order there.
 */
#include "Networking/Wire/KnownNames.h"

#include "Definitions/AbilityDefinitions.h"
#include "Definitions/BuildingDefinitions.h"
#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Networking {

std::optional<Name> KnownUnit(std::string_view text) {
    const UnitDefinition* unit = UnitDefinitions::TryGet(text);
    return unit ? std::optional(unit->Id) : std::nullopt;
}

std::optional<Name> KnownBuilding(std::string_view text) {
    const BuildingDefinition* building = BuildingDefinitions::TryGet(text);
    return building ? std::optional(building->Id) : std::nullopt;
}

std::optional<Name> KnownDefinition(std::string_view text) {
    const auto unit = KnownUnit(text);
    return unit ? unit : KnownBuilding(text);
}

// Counts up until HasteOf gives this ability. One that is no haste gets the number after the last,
// for which HasteOf has none.
std::int64_t NumberOfHaste(Name ability) {
    std::int64_t number = 0;
    while (HasteOf(number) && HasteOf(number) != ability) {
        ++number;
    }
    return number;
}

std::optional<Name> HasteOf(std::int64_t number) {
    for (const AbilityDefinition& ability : AbilityDefinitions::All()) {
        // Only a haste counts down: for 1, the first is passed over and the second returned.
        if (ability.IsHaste() && number-- == 0) {
            return ability.Id;
        }
    }
    return std::nullopt;
}

}  // namespace Ordovan::Networking
