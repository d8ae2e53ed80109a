#pragma once

// The computer opponent: a commander who builds a base, trains an army, attacks and defends.
//
//     BasicCommander commander(actor, router, world, AiDifficulty::Normal, AiPersonality::Rush);
//     commander.Tick(now);   // once a second

#include "Core/AI/AiPersonality.h"
#include "Core/AI/AiWorldView.h"

namespace Ordovan::Core {

class BasicCommander {
public:
    /// `ingress` and `world` must outlive the commander.
    BasicCommander(ActorHandle actor, ICommandIngress& ingress, const AiWorldView& world, AiDifficulty difficulty,
                   AiPersonality personality);

    /// Looks at the match and gives up to eight orders. Does nothing unless the match runs, and nothing ever again in
    /// another match than its first. `now` is the match clock.
    void Tick(double now);
};

}  // namespace Ordovan::Core
