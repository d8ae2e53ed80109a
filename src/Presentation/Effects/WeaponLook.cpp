#include "Presentation/Effects/WeaponLook.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace Ordovan::Presentation {

namespace {

constexpr std::pair<std::string_view, WeaponLook> Looks[] = {
    {"Bullets", {.Flies = Missile::Bullet, .Speed = 320, .Flash = 0.6f, .Impact = 0.5f}},
    {"Sniper", {.Flies = Missile::Bullet, .Speed = 500, .Flash = 0.5f, .Impact = 0.6f}},
    {"Cannon", {.Flies = Missile::Shell, .Speed = 240, .Flash = 1.6f, .Impact = 1.5f}},
    {"Rockets", {.Flies = Missile::Rocket, .Speed = 75, .Flash = 1, .Impact = 1.6f}},
    {"AARockets", {.Flies = Missile::Rocket, .Speed = 110, .Flash = 1, .Impact = 1.5f}},
    {"Grenade", {.Flies = Missile::Grenade, .Speed = 45, .Arc = 0.3f, .Impact = 1.5f}},
    {"Flame", {.Flies = Missile::None, .Flash = 0, .Impact = 0}},
    {"Claws", {.Flies = Missile::None, .Flash = 0, .Impact = 0.5f}},
    {"Bomb", {.Flies = Missile::Bomb, .Speed = 50, .Impact = 3.2f}},
};
constexpr WeaponLook Other{};

}  // namespace

const WeaponLook& LookOfWeapon(std::string_view weapon) {
    const auto* look = std::ranges::find(Looks, weapon, &std::pair<std::string_view, WeaponLook>::first);
    return look == std::end(Looks) ? Other : look->second;
}

}  // namespace Ordovan::Presentation
