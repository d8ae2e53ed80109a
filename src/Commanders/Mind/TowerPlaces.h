#pragma once

// Places beside a commander's yard for towers that reach aircraft above it. A base soon fills all ground around the
// yard, and from farther out no tower does. So nothing else is built there, but for other towers while no aircraft are
// expected.

#include <functional>
#include <optional>
#include <span>
#include <vector>

#include "Match/Ground/CellRectangle.h"
#include "Rules/Computers/AiWorldView.h"

namespace Ordovan::Commanders {

using namespace Match;
using namespace Rules;

class TowerPlaces {
public:
    explicit TowerPlaces(const AiWorldView& world) : world_(world) {}

    /// Looks for the free places that are nearest to these, once for each yard.
    void Choose(const WorldPosition& yard, std::span<const WorldPosition> wanted);

    const std::vector<CellRectangle>& All() const { return places_; }
    /// Whether a building there would leave no room for a tower.
    bool AreTakenBy(const CellRectangle& footprint) const;
    /// The place for any tower that is nearest to `wanted`, of those nearby that `isFree` takes.
    std::optional<CellRectangle> FindNearest(const WorldPosition& wanted,
                                             const std::function<bool(const CellRectangle&)>& isFree) const;

private:
    const AiWorldView& world_;
    std::vector<CellRectangle> places_;
    WorldPosition yard_{};
};

}  // namespace Ordovan::Commanders
