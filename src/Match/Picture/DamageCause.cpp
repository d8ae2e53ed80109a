#include "Match/Picture/DamageCause.h"

#include <array>
#include <cstddef>

#include "Definitions/DamageDefinitions.h"

namespace Ordovan::Match {

namespace {

constexpr std::size_t Causes = static_cast<std::size_t>(DamageCause::DecoyPop) + 1;

std::array<Name, Causes> MakeNames() {
    constexpr std::size_t weapons = static_cast<std::size_t>(DamageCause::SupplyBlast);
    const std::array<Name, Causes - weapons> others{"SupplyBlast",    "Crush",     "Toxin", "Lightning", "BlueBlast",
                                                    "BridgeCollapse", "IonStrike", "Nuke",  "DecoyPop"};
    std::array<Name, Causes> names;
    for (std::size_t cause = 0; cause < Causes; ++cause) {
        names[cause] =
            cause < weapons ? Name(DamageDefinitions::NameOf(static_cast<WeaponType>(cause))) : others[cause - weapons];
    }
    return names;
}

}  // namespace

Name NameOf(DamageCause cause) {
    static const std::array<Name, Causes> names = MakeNames();
    return names.at(static_cast<std::size_t>(cause));
}

}  // namespace Ordovan::Match
