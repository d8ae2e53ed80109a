#pragma once

// Sends one engineer at a time to take the neutral oil derrick that is nearest to the base, and trains an engineer
// when there is none. A derrick that couldn't be taken is left alone for a while.

#include <map>
#include <optional>

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

class CaptureNode {
public:
    void Tick(AiBlackboard& board);

private:
    enum class Stage {
        /// Only a building in sight can be captured.
        GoingNear,
        Capturing
    };
    struct Mission {
        EntityKey Engineer;
        EntityKey Derrick;
        CaptureNode::Stage Stage{};
        double StageStartedAt = 0;
    };

    /// Whether the mission goes on. Puts the derrick aside when it took too long.
    bool Continue(AiBlackboard& board, const EntityState& engineer);
    void Begin(AiBlackboard& board, const EntityState& engineer, const EntityState& derrick);
    /// The nearest one that can be had.
    std::optional<EntityState> ChooseDerrick(const AiBlackboard& board) const;
    void PutAside(const AiBlackboard& board, const EntityKey& derrick);

    std::optional<Mission> mission_;
    /// Until when each derrick is left alone, in seconds of the match clock.
    std::map<EntityKey, double> putAside_;
};

}  // namespace Ordovan::Commanders
