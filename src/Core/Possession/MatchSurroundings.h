#pragma once

#include "Core/Possession/PossessionGround.h"

namespace Ordovan::Core {

struct MatchRules;

/// All that a steered unit may run into, as the match has it.
class MatchSurroundings final : public ISurroundings {
public:
    explicit MatchSurroundings(const MatchRules& rules) : rules_(rules) {}

    const OccupancyGrid& Grid() const override;
    std::optional<CellRectangle> FootprintOf(std::int64_t occupant) const override;
    void VisitUnitsNear(const WorldPosition& place, double reach, const Visitor& visit) const override;

private:
    const MatchRules& rules_;
};

}  // namespace Ordovan::Core
