#include "Rules/Battlefield/Structures/GarrisonStructure.h"

#include <array>

#include "Rules/Battlefield/Structures/StructureConfig.h"

namespace Ordovan::Rules {
namespace {

constexpr double SlotInset = 1;
/// From the corners of the walls to where those come out who leave.
constexpr double ExitDistance = 4;

}  // namespace

GarrisonStructure::GarrisonStructure(int index, LandmarkRole role, const ObstacleGeometry& walls)
    : Index(index),
      Role(role),
      Walls(walls),
      Slots(StructureConfig::SlotsFor(walls.SizeX, walls.SizeZ)),
      MaxHitPoints(StructureConfig::HpFor(walls.SizeX, walls.SizeZ)) {}

bool GarrisonStructure::IsInReach(const WorldPosition& place) const {
    return DistanceTo(place) <= StructureConfig::EnterReachPadding;
}

WorldPosition GarrisonStructure::SlotAt(std::size_t occupant) const {
    const double x = std::max(0.5, Walls.SizeX / 2 - SlotInset);
    const double z = std::max(0.5, Walls.SizeZ / 2 - SlotInset);
    struct Corner {
        double X, Z;
    };
    const std::array<Corner, 5> walk{{{-x, -z}, {x, -z}, {x, z}, {-x, z}, {-x, -z}}};
    double way = 4 * (x + z) * (static_cast<double>(occupant) + 0.5) / Slots;
    std::size_t side = 0;
    const auto lengthOf = [&](std::size_t wall) { return wall % 2 == 0 ? 2 * x : 2 * z; };
    for (; side < 3 && way > lengthOf(side); ++side) {
        way -= lengthOf(side);
    }
    const double part = way / lengthOf(side);
    const Corner& from = walk[side];
    const Corner& to = walk[side + 1];
    return {Walls.CenterX + from.X + (to.X - from.X) * part, 0, Walls.CenterZ + from.Z + (to.Z - from.Z) * part};
}

WorldPosition GarrisonStructure::WindowTo(const WorldPosition& place) const {
    const auto within = [](double value, double center, double size) {
        const double half = std::max(0.5, size / 2 - SlotInset);
        return std::clamp(value, center - half, center + half);
    };
    return {within(place.X, Walls.CenterX, Walls.SizeX), place.Y, within(place.Z, Walls.CenterZ, Walls.SizeZ)};
}

WorldPosition GarrisonStructure::OutsideFrom(const WorldPosition& place) const {
    const double distance = GroundDistance(Center(), place);
    if (distance < 1e-6) {
        return OutsideFrom({Walls.CenterX, place.Y, Walls.CenterZ - 1});
    }
    const double part = (std::max(Walls.SizeX, Walls.SizeZ) / 2 + ExitDistance) / distance;
    return {Walls.CenterX + (place.X - Walls.CenterX) * part, place.Y,
            Walls.CenterZ + (place.Z - Walls.CenterZ) * part};
}

}  // namespace Ordovan::Rules
