#include "Input/OrderPoints.h"

#include <algorithm>
#include <cmath>

namespace Ordovan::Input {
namespace {

constexpr double Beside = 2;

template <typename Structure>
const Structure* StructureAt(const std::vector<Structure>& structures, const Match::WorldPosition& point) {
    const auto found = std::ranges::find_if(structures, [&](const Structure& structure) {
        return std::abs(point.X - structure.Center.X) <= structure.SizeX / 2 + Beside &&
               std::abs(point.Z - structure.Center.Z) <= structure.SizeZ / 2 + Beside;
    });
    return found == structures.end() ? nullptr : &*found;
}

}  // namespace

const Match::GarrisonStructureSnapshot* GarrisonAt(const Match::ViewProjection& view,
                                                   const Match::WorldPosition& point) {
    return StructureAt(*view.Garrisons, point);
}

const Match::BridgeSnapshot* BridgeAt(const Match::ViewProjection& view, const Match::WorldPosition& point) {
    return StructureAt(*view.Bridges, point);
}

}  // namespace Ordovan::Input
