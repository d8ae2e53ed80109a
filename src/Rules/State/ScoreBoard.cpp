/*
 * Keeps a tally for each owner; asking for one who has none gives zeros and adds no entry.
 */
#include "Rules/State/ScoreBoard.h"

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Rules {

void ScoreBoard::OnDestroyed(const EntityState& destroyed, std::int64_t byOwner) {
    if (UnitDefinitions::Has(destroyed.DefinitionId, &UnitDefinition::IsDecoy)) {
        return;
    }
    ++scores_[destroyed.Owner].Losses;
    // Destroying one's own is a loss but no kill.
    if (byOwner != destroyed.Owner) {
        ++scores_[byOwner].Kills;
    }
}

Score ScoreBoard::Of(std::int64_t owner) const {
    const auto found = scores_.find(owner);
    return found != scores_.end() ? found->second : Score{};
}

}  // namespace Ordovan::Rules
