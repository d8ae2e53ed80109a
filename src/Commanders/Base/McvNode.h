#pragma once

// A rich commander keeps a construction vehicle in reserve. When the construction yard is lost, it unfolds where it
// stands, or drives around the old yard from place to place until it can. Easy commanders have none.

#include <optional>

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

class McvNode {
public:
    void Tick(AiBlackboard& board);

private:
    void BuyReserve(AiBlackboard& board);
    void FoundNewBase(AiBlackboard& board, const EntityState& mcv);
    void DriveOn(AiBlackboard& board, const EntityState& mcv);
    WorldPosition NextPlace(const AiBlackboard& board);

    double nextPurchaseAt_ = 0;
    /// Where the last yard was; places are tried around it.
    std::optional<WorldPosition> anchor_;
    int triedPlaces_ = 0;
    std::optional<WorldPosition> lastPosition_;
    /// When the vehicle left for its place, in seconds of the match clock; none while it stands.
    std::optional<double> leftAt_;
    bool hasTriedHere_ = false;
};

}  // namespace Ordovan::Commanders
