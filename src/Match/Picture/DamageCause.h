#pragma once

#include <cstdint>

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Match {

/// What took somebody's hit points: one of the weapons, which come first and have the values of WeaponType, or
/// something worse.
enum class DamageCause : std::int32_t {
    Bullets,
    Cannon,
    Rockets,
    AARockets,
    Claws,
    Sniper,
    Flame,
    Grenade,
    Bomb,
    None,
    SupplyBlast,
    Crush,
    Toxin,
    Lightning,
    BlueBlast,
    BridgeCollapse,
    IonStrike,
    Nuke,
    /// How a decoy dies.
    DecoyPop
};
constexpr DamageCause LastOf(DamageCause) {
    return DamageCause::DecoyPop;
}

constexpr DamageCause CauseOf(WeaponType weapon) {
    return static_cast<DamageCause>(weapon);
}

}  // namespace Ordovan::Match
