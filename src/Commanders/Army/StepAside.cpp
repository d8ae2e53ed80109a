#include "Commanders/Army/StepAside.h"

#include <cmath>
#include <numbers>
#include <utility>

#include "Match/Entities/GroundVector.h"

namespace Ordovan::Commanders {
namespace {

/// So far ahead of it, soldiers are in danger.
constexpr double DangerAhead = 25;
/// To each side of its way.
constexpr double DangerWidth = 7;
constexpr double StepLength = 20;

}  // namespace

void StepAside(AiBlackboard& board) {
    if (board.Difficulty == AiDifficulty::Easy) {
        return;
    }
    for (const EntityState& vehicle : board.Enemies) {
        if (!UnitDefinitions::Has(vehicle.DefinitionId, &UnitDefinition::IsHarvester)) {
            continue;
        }
        const auto ahead = GroundVector::Facing(vehicle.HeadingRadians);
        const GroundVector aside = ahead.Turned(std::numbers::pi / 2);
        std::vector<EntityState> left;
        std::vector<EntityState> right;
        for (const EntityState& unit : board.Fighters) {
            const auto way = GroundVector::Between(vehicle.Position, unit.Position);
            if (UnitDefinitions::Get(unit.DefinitionId).Category == UnitCategory::Infantry && way.Dot(ahead) > 0 &&
                way.Dot(ahead) < DangerAhead && std::fabs(way.Dot(aside)) < DangerWidth) {
                (way.Dot(aside) > 0 ? right : left).push_back(unit);
            }
        }
        for (const auto& [units, step] : {std::pair(&left, -StepLength), std::pair(&right, StepLength)}) {
            if (!units->empty()) {
                board.Orders.Send(CommandKind::Move, *units, aside.Scaled(step).From(AiBlackboard::MiddleOf(*units)));
            }
        }
    }
}

}  // namespace Ordovan::Commanders
