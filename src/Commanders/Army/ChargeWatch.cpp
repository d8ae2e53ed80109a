#include "Commanders/Army/ChargeWatch.h"

#include <utility>

namespace Ordovan::Commanders {
namespace {

/// From the middle of the base. Tanks need more than ten seconds for that, and soldiers have a way to go, too.
constexpr double WatchedRadius = 250;
/// Towards the base, between two decisions. Who stops to fight comes no nearer.
constexpr double LeastWay = 5;

}  // namespace

bool ChargeWatch::Update(const AiBlackboard& board) {
    std::map<EntityKey, double> distances;
    std::vector<EntityState> charging;
    std::vector<EntityState> others;
    for (const EntityState& enemy : board.Enemies) {
        const double distance = GroundDistance(enemy.Position, *board.Base);
        if (distance >= WatchedRadius) {
            continue;
        }
        distances[enemy.Key] = distance;
        const auto last = lastDistances_.find(enemy.Key);
        if (last != lastDistances_.end()) {
            const bool isCharging = last->second - distance >= LeastWay &&
                                    UnitDefinitions::Has(enemy.DefinitionId, &UnitDefinition::Crushes);
            (isCharging ? charging : others).push_back(enemy);
        }
    }
    lastDistances_ = std::move(distances);
    return AiBlackboard::StrengthOf(charging) > AiBlackboard::StrengthOf(others);
}

}  // namespace Ordovan::Commanders
