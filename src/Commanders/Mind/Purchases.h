#pragma once

// How a commander gets buildings and units, and pays for them.
//
//     Purchases::TryBuild(board, "Refinery") || Purchases::TryProduce(board, "Harvester");

#include <optional>
#include <string_view>

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders::Purchases {

/// Places it as near to the middle of the base as it can, a defence to its front. So many credits must be left.
bool TryBuild(AiBlackboard& board, std::string_view buildingType, double reserve = 0);
/// It could be built if there were more credits.
bool OnlyLacksCreditsFor(const AiBlackboard& board, std::string_view buildingType);

/// A building that could train the unit and has nothing to do.
std::optional<EntityKey> FindIdleProducer(const AiBlackboard& board, std::string_view unitType);
/// So many credits must be left.
bool TryProduce(AiBlackboard& board, std::string_view unitType, double reserve = 0);
/// As many at a time as there is work for. Once the opening is over, one.
bool TryTrainEngineer(AiBlackboard& board, std::ptrdiff_t needed = 1, double reserve = 0);

/// Sells so many buildings that the price can be paid, the newest first, but none that bring something in. None at all
/// when they don't suffice.
bool TrySellFor(AiBlackboard& board, double price);

}  // namespace Ordovan::Commanders::Purchases
