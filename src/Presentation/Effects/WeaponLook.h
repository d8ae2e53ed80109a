#pragma once

#include <cstdint>
#include <optional>

#include "Match/Picture/ViewRecords.h"
#include "Presentation/Effects/Kit/Blasts.h"

namespace Ordovan::Presentation {

/// What leaves the muzzle.
enum class Missile : std::uint8_t { None, Bullet, Shell, Rocket, Grenade, Bomb };
constexpr Missile LastOf(Missile) {
    return Missile::Bomb;
}

/// How the shots of a weapon look. Change the table in WeaponLook.cpp.
struct WeaponLook {
    Missile Flies = Missile::Bullet;
    /// Units a second.
    float Speed = 320;
    /// Height of its path over the straight line, as a share of the distance.
    float Arc = 0;
    /// Size of the flash at the muzzle; 0 has none.
    float Flash = 0;
    /// What happens where it lands, and how large; 0 is nothing.
    Blast Impact = Blast::Spark;
    float Size = 1;
};

/// Who fired is null when nobody has seen them.
const WeaponLook& LookOfShot(Match::DamageCause weapon, const Match::ViewEntity* shooter);

/// Where a shot ends that has no target: one into the air goes on until it meets the ground. None when it is lost in
/// the sky.
std::optional<Match::WorldPosition> EndOf(const Match::ProjectedReadout& shot);

}  // namespace Ordovan::Presentation
