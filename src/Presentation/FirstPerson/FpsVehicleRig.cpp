#include "Presentation/FirstPerson/FpsVehicleRig.h"

#include <algorithm>

#include "Match/Steering/AimVolumeConfig.h"
#include "Match/Steering/PossessionVehicleConfig.h"

namespace Ordovan::Presentation {

using namespace Engine;
namespace Handling = Match::PossessionVehicleConfig;

namespace {

constexpr float RingHeight = 0.25f;
constexpr float RingWidth = 0.18f;

constexpr Color OnTarget{0.2f, 1, 0.3f};
constexpr Color OnGround{1, 0.8f, 0.25f};
constexpr Color TooClose{1, 0.25f, 0.2f};

Vector3 MuzzleOf(const Vector3& vehicle) {
    return vehicle + Vector3(0, Handling::MuzzleHeight, 0);
}

Vector3 DirectionOf(const FpsVehicleRig::Gun& gun) {
    return {std::sin(gun.YawRadians) * std::cos(gun.PitchRadians), std::sin(gun.PitchRadians),
            std::cos(gun.YawRadians) * std::cos(gun.PitchRadians)};
}

}  // namespace

FpsVehicleRig::FpsVehicleRig(Node& node, const UnitDefinition& unit)
    : unit_(unit), node_(node.AddChild("Aim")), ring_(*node_, "Ring", 1) {}

FpsVehicleRig::~FpsVehicleRig() {
    if (node_) {
        node_->Destroy();
    }
}

ViewPose FpsVehicleRig::Chase(const Vector3& vehicle, float yaw, float pitch) const {
    const float height = unit_.IsAir ? 5.4f : 4.5f;
    const float distance = (unit_.IsAir ? 11.7f : 9) + static_cast<float>(unit_.Footprint);
    // However steeply the player looks, the eye stays above the ground and behind.
    const float orbit = unit_.IsAir ? std::clamp(pitch, -30.0f, 75.0f) : std::clamp(pitch, -10.0f, 35.0f);
    return {vehicle + Vector3(0, height, 0) - Rotation({orbit, yaw, 0}) * Vector3(0, 0, distance),
            Rotation({pitch, yaw, 0})};
}

ViewPose FpsVehicleRig::Gunner(const Vector3& vehicle, const std::optional<Gun>& gun, float yaw, float pitch) const {
    constexpr float Lift = 0.6f;
    constexpr float Ahead = 0.4f;
    const Match::AimVolumeConfig::UnitShape hull = Match::AimVolumeConfig::UnitVolume(unit_, {}, 0);
    const double facing = gun ? gun->YawRadians : glm::radians(yaw);
    return {vehicle + Vector3(0, hull.TopY + Lift, 0) +
                DirectionOf({facing, 0}) * (static_cast<float>(hull.Radius) + Ahead),
            Rotation({pitch, yaw, 0})};
}

FpsVehicleRig::Gun FpsVehicleRig::AimAt(const Vector3& vehicle, const Vector3& point) const {
    const Vector3 way = point - MuzzleOf(vehicle);
    const double distance = std::max(glm::length(Vector2(way.x, way.z)), 0.01f);
    return {.YawRadians = std::atan2(way.x, way.z),
            .PitchRadians = Handling::IsBallistic(unit_) ? Handling::BallisticElevationFor(unit_, distance)
                                                         : std::atan2(static_cast<double>(way.y), distance)};
}

Vector3 FpsVehicleRig::ImpactOf(const Vector3& vehicle, const Gun& gun, float reach) const {
    if (Handling::IsBallistic(unit_)) {
        const auto distance = static_cast<float>(Handling::BallisticImpactDistance(unit_, gun.PitchRadians));
        return Vector3(vehicle.x, 0, vehicle.z) + DirectionOf({gun.YawRadians, 0}) * distance;
    }
    return MuzzleOf(vehicle) + DirectionOf(gun) * reach;
}

void FpsVehicleRig::ShowGround(const Vector3& vehicle, const std::optional<Gun>& gun, const FpsAim& aim, bool hits) {
    const auto circle = [this](const Vector3& at, double radius, const Color& color) {
        ring_.Circle({at.x, RingHeight, at.z}, static_cast<float>(radius), RingWidth, color);
    };
    const double blast = Handling::BlastReach(unit_);
    ring_.Begin();
    if (unit_.IsAir && unit_.WeaponType == WeaponType::Bomb) {
        circle(vehicle, blast, hits ? OnTarget : OnGround);
    } else if (unit_.Hovers && aim.Point) {
        const double spread = glm::distance(vehicle, *aim.Point) * Match::AimVolumeConfig::AirToGroundAimAssistTan;
        const double least = Match::AimVolumeConfig::AirToGroundMinRadius;
        circle(*aim.Point, hits ? least : std::max(least, spread), hits ? OnTarget : OnGround);
    } else if (Handling::IsBallistic(unit_) && gun) {
        const Vector3 impact = ImpactOf(vehicle, *gun, 0);
        circle(impact, blast, glm::distance(impact, vehicle) < unit_.MinRange ? TooClose : OnGround);
    }
    ring_.Finish();
}

}  // namespace Ordovan::Presentation
