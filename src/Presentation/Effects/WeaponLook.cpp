#include "Presentation/Effects/WeaponLook.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "Base/Enums.h"
#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Presentation {

using Match::DamageCause;

namespace {

constexpr std::pair<DamageCause, WeaponLook> Looks[] = {
    {DamageCause::Bullets, {.Flies = Missile::Bullet, .Speed = 320, .Flash = 0.6f}},
    {DamageCause::Sniper, {.Flies = Missile::Bullet, .Speed = 500, .Flash = 0.5f, .Size = 1.3f}},
    {DamageCause::Cannon, {.Flies = Missile::Shell, .Speed = 240, .Flash = 1.6f, .Impact = Blast::Shell}},
    {DamageCause::Rockets, {.Flies = Missile::Rocket, .Speed = 75, .Flash = 1, .Impact = Blast::Shell, .Size = 1.1f}},
    {DamageCause::AARockets, {.Flies = Missile::Rocket, .Speed = 110, .Flash = 1, .Impact = Blast::Shell}},
    {DamageCause::Grenade, {.Flies = Missile::Grenade, .Speed = 45, .Arc = 0.3f, .Impact = Blast::Shell, .Size = 0.9f}},
    {DamageCause::Flame, {.Flies = Missile::None, .Flash = 0, .Size = 0}},
    {DamageCause::Claws, {.Flies = Missile::None, .Flash = 0}},
    {DamageCause::Bomb, {.Flies = Missile::Bomb, .Speed = 50, .Impact = Blast::Bomb}},
};
constexpr WeaponLook Other{};

/// Of those who fire over everything that stands between. Their shots leave along the barrel.
constexpr EnumTable<Faction, WeaponLook> Artillery{
    {{.Flies = Missile::Shell, .Speed = 70, .Arc = 0.17f, .Flash = 2, .Impact = Blast::Shell, .Size = 1.5f},
     {.Flies = Missile::Rocket, .Speed = 60, .Arc = 0.17f, .Flash = 1, .Impact = Blast::Shell, .Size = 1.4f}}};

}  // namespace

const WeaponLook& LookOfShot(DamageCause weapon, const Match::ViewEntity* shooter) {
    const UnitDefinition* unit = shooter ? UnitDefinitions::TryGet(shooter->DefinitionId) : nullptr;
    if (unit && unit->MinRange > 0) {
        return Artillery[shooter->Faction];
    }
    const auto* look = std::ranges::find(Looks, weapon, &std::pair<DamageCause, WeaponLook>::first);
    return look == std::end(Looks) ? Other : look->second;
}

std::optional<Match::WorldPosition> EndOf(const Match::ProjectedReadout& shot) {
    constexpr double Ground = 0.1;
    /// How much farther than its weapon reaches it is still seen.
    constexpr double Farthest = 6;
    if (shot.Target || !shot.Position || shot.Position->Y <= Ground) {
        return shot.Position;
    }
    if (!shot.Origin || shot.Origin->Y <= shot.Position->Y) {
        return std::nullopt;
    }
    const Match::WorldPosition& from = *shot.Origin;
    const double share = from.Y / (from.Y - shot.Position->Y);
    if (share > Farthest) {
        return std::nullopt;
    }
    return Match::WorldPosition{from.X + share * (shot.Position->X - from.X), 0,
                                from.Z + share * (shot.Position->Z - from.Z)};
}

}  // namespace Ordovan::Presentation
