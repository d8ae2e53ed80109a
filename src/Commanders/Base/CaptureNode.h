#pragma once

// Trains engineers and sends each to an oil derrick that is neutral or an enemy's, the nearest first: they pay for
// themselves at once. A derrick that couldn't be taken is left alone for a while.

#include <map>
#include <optional>
#include <vector>

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

class CaptureNode {
public:
    void Tick(AiBlackboard& board);

private:
    struct Mission {
        EntityKey Engineer;
        EntityKey Derrick;
        /// Whose it was when he set out. He stops when somebody else has taken it first.
        std::int64_t Holder = 0;
        /// On the match clock.
        double EndsAt = 0;
        /// When he can sprint again.
        double SprintsAt = 0;
    };

    /// Whether the mission goes on. Puts the derrick aside when it took too long.
    bool GoesOn(AiBlackboard& board, const Mission& mission);
    void Begin(AiBlackboard& board, const EntityState& engineer, const EntityState& derrick);
    /// Both sides run to the derricks: he sprints whenever he can.
    static void Hurry(const AiBlackboard& board, Mission& mission);
    bool IsAnySentTo(const EntityKey& derrick) const;
    /// Those that can be had, and that nobody is sent to.
    std::vector<EntityState> FreeDerricks(const AiBlackboard& board) const;
    /// The nearest of them.
    std::optional<EntityState> ChooseDerrick(const AiBlackboard& board) const;

    std::vector<Mission> missions_;
    /// Until when each derrick is left alone, in seconds of the match clock.
    std::map<EntityKey, double> putAside_;
};

}  // namespace Ordovan::Commanders
