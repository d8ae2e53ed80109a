#pragma once

// What is special about steering a vehicle or an aircraft: the player looks from behind or through the gunner's sight,
// and the gun comes round to where they look.

#include <optional>

#include "Definitions/UnitDefinitions.h"
#include "Match/Picture/PlayerPicture.h"
#include "Presentation/FirstPerson/FpsAim.h"
#include "Presentation/FirstPerson/FpsTransitions.h"
#include "Presentation/Markers/GroundLines.h"

namespace Ordovan::Presentation {

class FpsVehicleRig {
public:
    using Gun = Match::SteeredUnit::Gun;

    /// The ring that shows where shots land hangs below `node`.
    FpsVehicleRig(Engine::Node& node, const UnitDefinition& unit);
    ~FpsVehicleRig();
    FpsVehicleRig(const FpsVehicleRig&) = delete;
    FpsVehicleRig& operator=(const FpsVehicleRig&) = delete;

    /// Degrees; down is positive.
    ViewPose Chase(const Engine::Vector3& vehicle, float yaw, float pitch) const;
    /// Above the hull and before it, where the gun points.
    ViewPose Gunner(const Engine::Vector3& vehicle, const std::optional<Gun>& gun, float yaw, float pitch) const;

    /// How the gun must stand to hit a point.
    Gun AimAt(const Engine::Vector3& vehicle, const Engine::Vector3& point) const;
    /// Where a shot would go now: `reach` is how far away the player aims.
    Engine::Vector3 ImpactOf(const Engine::Vector3& vehicle, const Gun& gun, float reach) const;
    /// Rings the ground where shells and bombs land, and where a helicopter aims. Aircraft may or may not hit somebody.
    void ShowGround(const Engine::Vector3& vehicle, const std::optional<Gun>& gun, const FpsAim& aim, bool hits);

private:
    const UnitDefinition& unit_;
    Engine::Handle<Engine::Node> node_;
    GroundLines ring_;
};

}  // namespace Ordovan::Presentation
