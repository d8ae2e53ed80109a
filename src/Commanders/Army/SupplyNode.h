#pragma once

// Keeps one supply truck a little behind the army, deployed where it stops, with decoys that it sets out when the army
// attacks. Easy commanders have none.

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

class SupplyNode {
public:
    void Tick(AiBlackboard& board);

private:
    void TendDecoys(AiBlackboard& board, const SupplyTruckSnapshot& truck);
    void FollowArmy(AiBlackboard& board, const EntityState& truck, SupplyDeployState state);

    double nextMoveAt_ = 0;
    double nextDecoyAt_ = 0;
};

}  // namespace Ordovan::Commanders
