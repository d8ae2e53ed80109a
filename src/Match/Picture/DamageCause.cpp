/*
 * Gives each damage cause its name: weapons borrow theirs from DamageDefinitions, the other causes
 * have theirs listed here.
 */
#include "Match/Picture/DamageCause.h"

#include <array>
#include <cstddef>

#include "Base/Enums.h"
#include "Definitions/DamageDefinitions.h"

namespace Ordovan::Match {

namespace {

std::array<Name, CountOf<DamageCause>> MakeNames() {
    constexpr std::size_t weapons = CountOf<WeaponType>;
    // In the order of the enum after the last weapon: with ten weapon types, Crush is 11 and takes
    // others[1]. One name more than there are causes left would not compile.
    const std::array<Name, CountOf<DamageCause> - weapons> others{
        "SupplyBlast", "Crush", "Toxin", "Lightning", "BlueBlast", "BridgeCollapse", "IonStrike", "Nuke", "DecoyPop"};
    std::array<Name, CountOf<DamageCause>> names;
    for (std::size_t cause = 0; cause < CountOf<DamageCause>; ++cause) {
        names[cause] =
            cause < weapons ? Name(DamageDefinitions::NameOf(static_cast<WeaponType>(cause))) : others[cause - weapons];
    }
    return names;
}

}  // namespace

Name NameOf(DamageCause cause) {
    static const std::array<Name, CountOf<DamageCause>> names = MakeNames();
    return names.at(static_cast<std::size_t>(cause));
}

}  // namespace Ordovan::Match
