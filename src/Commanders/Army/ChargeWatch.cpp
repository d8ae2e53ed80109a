#include "Commanders/Army/ChargeWatch.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace Ordovan::Commanders {
namespace {

/// From the middle of the base. Tanks need more than ten seconds for that, and soldiers have a way to go, too.
constexpr double WatchedRadius = 250;
/// Towards the base, between two decisions. Who stops to fight comes no nearer.
constexpr double LeastWay = 5;
/// Of the strength of those who could be run over. For a single carrier, all of them would stand where one strike kills
/// them.
constexpr double LeastShare = 0.5;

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
    std::vector<EntityState> soldiers;
    std::ranges::copy_if(board.Fighters, std::back_inserter(soldiers), [](const EntityState& unit) {
        return UnitDefinitions::Get(unit.DefinitionId).ArmorType == ArmorType::Infantry;
    });
    const double strength = AiBlackboard::StrengthOf(charging);
    return strength > AiBlackboard::StrengthOf(others) && strength > LeastShare * AiBlackboard::StrengthOf(soldiers);
}

}  // namespace Ordovan::Commanders
