#include "Networking/Wire/KnownNames.h"

#include "Base/Enums.h"
#include "Definitions/AbilityDefinitions.h"
#include "Definitions/BuildingDefinitions.h"
#include "Definitions/UnitDefinitions.h"
#include "Match/Picture/DamageCause.h"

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

std::optional<Name> KnownWeapon(std::string_view text) {
    if (text.empty()) {
        return Name();
    }
    for (const Match::DamageCause cause : AllOf<Match::DamageCause>()) {
        const Name name = NameOf(cause);
        if (name == text) {
            return name;
        }
    }
    return std::nullopt;
}

std::int64_t NumberOfHaste(Name ability) {
    std::int64_t number = 0;
    while (HasteOf(number) && HasteOf(number) != ability) {
        ++number;
    }
    return number;
}

std::optional<Name> HasteOf(std::int64_t number) {
    for (const AbilityDefinition& ability : AbilityDefinitions::All()) {
        if (ability.IsHaste() && number-- == 0) {
            return ability.Id;
        }
    }
    return std::nullopt;
}

}  // namespace Ordovan::Networking
