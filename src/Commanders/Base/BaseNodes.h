#pragma once

// How a commander grows its base and its army. Each node gives at most one order and tells whether it is content, so
// that the commander asks one after the other until one of them has given an order or saves for something:
//
//     RecoveryNode::Tick(board) || EconomyNode::Tick(board) || BuildNode::Tick(board) || produce.Tick(board);

#include <optional>
#include <string_view>

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

/// Sells towers and bunkers for soldiers when a battle must end.
namespace LastStandNode {
bool Tick(AiBlackboard& board);
}

/// Who has lost all harvesters saves for one. Who has lost the income, too, sells what it needs least for a harvester
/// or a refinery, which comes with one.
namespace RecoveryNode {
bool Tick(AiBlackboard& board);
}

/// More power when there is too little: without it, soldiers take twice as long.
namespace PowerNode {
bool Tick(AiBlackboard& board);
}

/// What no number of soldiers makes up for, once a few of them are there: towers against the enemy's aircraft, and a
/// factory against snipers and strikes.
namespace AnswerNode {
bool Tick(AiBlackboard& board);
}

/// The first power plant, refineries and harvesters: first of all, except while the base is attacked.
namespace EconomyNode {
bool Tick(AiBlackboard& board);
/// Whether a refinery or a harvester is worth more now than another soldier.
bool ComesFirst(const AiBlackboard& board);
}  // namespace EconomyNode

/// The rest of the base, in the order of its personality, and defences against what the enemy has.
namespace BuildNode {
bool Tick(AiBlackboard& board);
}

/// Keeps barracks, war factories and airfields at work.
class ProduceNode {
public:
    bool Tick(AiBlackboard& board);

private:
    /// None while nothing of that kind can be had.
    using Choice = std::optional<std::string_view>;

    bool Train(AiBlackboard& board, const Choice& unit);
    Choice ChooseInfantry(const AiBlackboard& board) const;
    Choice ChooseVehicle(const AiBlackboard& board) const;
    Choice ChooseAircraft(const AiBlackboard& board) const;

    /// Counts what it has trained: kinds of units take turns.
    std::size_t turn_ = 0;
};

}  // namespace Ordovan::Commanders
