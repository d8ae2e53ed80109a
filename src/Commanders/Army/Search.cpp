#include "Commanders/Army/Search.h"

namespace Ordovan::Commanders {
namespace {

constexpr double ArrivalRadius = 40;
constexpr double ErrandSeconds = 45;

}  // namespace

void Search::Tick(AiBlackboard& board, const std::vector<EntityState>& units) {
    for (const EntityState& unit : units) {
        const auto errand = errands_.find(unit.Key.Id);
        if (errand != errands_.end() && board.Now < errand->second.EndsAt &&
            GroundDistance(unit.Position, errand->second.Place) > ArrivalRadius) {
            continue;
        }
        const WorldPosition place = board.Traces.TakeUnseenPlace(unit.Position);
        if (!board.Orders.Send(CommandKind::AttackMove, {unit}, place)) {
            return;
        }
        errands_[unit.Key.Id] = {place, board.Now + ErrandSeconds};
    }
}

}  // namespace Ordovan::Commanders
