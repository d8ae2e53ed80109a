#include "Input/OrderPoints.h"

#include <algorithm>
#include <cmath>

namespace Ordovan::Input {
namespace {

constexpr double Beside = 2;

/// The first structure there; null for none.
template <typename Structure>
const Structure* StructureAt(const std::vector<Structure>& structures, const Match::WorldPosition& point) {
    const auto found = std::ranges::find_if(structures, [&](const Structure& structure) {
        return std::abs(point.X - structure.Center.X) <= structure.SizeX / 2 + Beside &&
               std::abs(point.Z - structure.Center.Z) <= structure.SizeZ / 2 + Beside;
    });
    return found == structures.end() ? nullptr : &*found;
}

}  // namespace

bool IsGarrisonPoint(const Match::ViewProjection& view, const Match::WorldPosition& point) {
    return StructureAt(*view.Garrisons, point) != nullptr;
}

BridgeState BridgePointState(const Match::ViewProjection& view, const Match::WorldPosition& point) {
    const Match::BridgeSnapshot* bridge = StructureAt(*view.Bridges, point);
    return !bridge ? BridgeState::None : bridge->Destroyed ? BridgeState::Destroyed : BridgeState::Intact;
}

}  // namespace Ordovan::Input
