/*
 * Tells how each unit's weapon handles in first person: fire mode, zoom, recoil and crosshair.
 * ProfileOf reads a constant table by weapon type, with one exception for vehicles that fire
 * bullets, and answers a reference to static data that nobody has to free.
 */
#include "Presentation/FirstPerson/FpsWeaponProfile.h"

#include "Base/Enums.h"

namespace Ordovan::Presentation {

namespace {

constexpr FpsWeaponProfile VehicleBullets{
    .FireMode = FireMode::Auto, .RecoilPitch = 0.35f, .RecoilKick = 0.0025f, .Crosshair = CrosshairStyle::Cross};

// Rows are found by position, so they must stay in the order of WeaponType; the names at their
// ends check nothing.
constexpr EnumTable<WeaponType, FpsWeaponProfile> Profiles{{
    {FireMode::Auto, 0, 0.55f, 0.004f, CrosshairStyle::Cross},  // Bullets
    {FireMode::Semi, 0, 3.6f, 0.05f, CrosshairStyle::Circle},   // Cannon
    {FireMode::Semi, 0, 2.6f, 0.02f, CrosshairStyle::Circle},   // Rockets
    {FireMode::Semi, 0, 1.4f, 0.01f, CrosshairStyle::Circle},   // AARockets
    {FireMode::Semi, 0, 0.9f, 0.006f, CrosshairStyle::Dot},     // Claws
    {FireMode::Semi, 20, 1.8f, 0.016f, CrosshairStyle::Scope},  // Sniper
    {FireMode::Auto, 0, 0.3f, 0.002f, CrosshairStyle::Circle},  // Flame
    {FireMode::Semi, 0, 1.5f, 0.012f, CrosshairStyle::Circle},  // Grenade
    {FireMode::Semi, 0, 2.4f, 0.02f, CrosshairStyle::Circle},   // Bomb
    {FireMode::Semi, 0, 0, 0, CrosshairStyle::Dot},             // None: helpers point at what they help
}};

}  // namespace

const FpsWeaponProfile& ProfileOf(const UnitDefinition& unit) {
    if (unit.WeaponType == WeaponType::Bullets && unit.Category == UnitCategory::Vehicle) {
        return VehicleBullets;
    }
    return Profiles[unit.WeaponType];
}

}  // namespace Ordovan::Presentation
