#pragma once

#include <cstdint>

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Presentation {

enum class FireMode : std::uint8_t {
    Auto,
    /// One shot each time the trigger is pulled.
    Semi
};

enum class CrosshairStyle : std::uint8_t { Cross, Dot, Circle, Scope, None };

/// How a weapon feels to whoever fires it themselves. What its shots do is for the rules to say.
struct FpsWeaponProfile {
    Presentation::FireMode FireMode = FireMode::Semi;
    /// Degrees through its scope; 0 has none.
    float ZoomFov = 0;
    /// Degrees by which a shot throws the view up.
    float RecoilPitch = 0;
    /// How far a shot pushes the weapon back, in world units.
    float RecoilKick = 0;
    CrosshairStyle Crosshair = CrosshairStyle::None;

    bool IsScoped() const { return ZoomFov > 0; }
};

/// Change the table in FpsWeaponProfile.cpp.
const FpsWeaponProfile& ProfileOf(const UnitDefinition& unit);

}  // namespace Ordovan::Presentation
