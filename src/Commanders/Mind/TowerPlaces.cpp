/*
 * Picks cells for towers near wanted positions and remembers them together with the yard they were
 * picked for. Choose fills the list through FindNearest, with a test that reads this same list, so
 * every place found narrows the choice for the next. AreTakenBy answers from the list as it
 * stands.
 */
#include "Commanders/Mind/TowerPlaces.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Ordovan::Commanders {
namespace {

/// Cells in each direction.
constexpr int SearchReach = 8;

}  // namespace

void TowerPlaces::Choose(const WorldPosition& yard, std::span<const WorldPosition> wanted) {
    // An empty list is no result to keep: for the same yard the search then runs again at each
    // call.
    if (yard == yard_ && !places_.empty()) {
        return;
    }
    yard_ = yard;
    places_.clear();
    // A power plant can be built from the start. Where it has room, so has a tower.
    const auto isFree = [&](const CellRectangle& place) {
        return !AreTakenBy(place) && world_.CheckPlacement("PowerPlant", {place.X, place.Z}) == SafeRefusal::None;
    };
    for (const WorldPosition& position : wanted) {
        if (const auto place = FindNearest(position, isFree)) {
            places_.push_back(*place);
        }
    }
}

bool TowerPlaces::AreTakenBy(const CellRectangle& footprint) const {
    // Places are grown by one cell, so a footprint that only adjoins a place counts as taking it
    // too.
    return std::ranges::any_of(places_, [&](const CellRectangle& place) {
        return footprint.HasAny([&](CellCoordinate cell) { return place.GrownBy(1).Contains(cell); });
    });
}

std::optional<CellRectangle> TowerPlaces::FindNearest(const WorldPosition& wanted,
                                                      const std::function<bool(const CellRectangle&)>& isFree) const {
    const BuildingDefinition& tower = BuildingDefinitions::Get("AATower");
    const double size = world_.State().GridSize();
    const CellRectangle middle{static_cast<int>(std::floor(wanted.X / size)),
                               static_cast<int>(std::floor(wanted.Z / size)), 1, 1};
    std::optional<CellRectangle> nearest;
    double least = std::numeric_limits<double>::infinity();
    middle.GrownBy(SearchReach).ForEach([&](CellCoordinate cell) {
        const CellRectangle place{cell.X, cell.Z, tower.FootprintX, tower.FootprintZ};
        const double distance = GroundDistance(place.Centre(size), wanted);
        // The strict comparison keeps the first of equally near places, and isFree is asked only
        // about nearer ones.
        if (distance < least && isFree(place)) {
            least = distance;
            nearest = place;
        }
    });
    return nearest;
}

}  // namespace Ordovan::Commanders
