#pragma once

#include "Match/Steering/PossessionGround.h"
#include "Rules/Possession/SteeringRules.h"

namespace Ordovan::Rules {

using namespace Match;

/// All that a steered unit may run into, as the match has it.
class MatchSurroundings final : public ISurroundings {
public:
    explicit MatchSurroundings(const SteeringRules& rules) : rules_(rules) {}

    const OccupancyGrid& Grid() const override;
    std::optional<CellRectangle> FootprintOf(std::int64_t occupant) const override;
    void VisitUnitsNear(const WorldPosition& place, double reach, const Visitor& visit) const override;

private:
    const SteeringRules& rules_;
};

}  // namespace Ordovan::Rules
