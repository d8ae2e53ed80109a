#pragma once

// The computer opponent: a commander who builds a base, trains an army, attacks and defends.
//
//     BasicCommander commander(actor, router, world, AiDifficulty::Normal, AiPersonality::Rush);
//     commander.Tick(now);   // once a second
//
// It is a chain of small nodes, asked in the order of what matters most, since they share eight orders a decision.

#include <string>
#include <string_view>

#include "Commanders/Army/ArmyNode.h"
#include "Commanders/Army/StrikeNode.h"
#include "Commanders/Army/SupplyNode.h"
#include "Commanders/Base/BaseNodes.h"
#include "Commanders/Base/BridgeNode.h"
#include "Commanders/Base/CaptureNode.h"
#include "Commanders/Base/McvNode.h"
#include "Commanders/Base/RepairNode.h"

namespace Ordovan::Commanders {

class BasicCommander {
public:
    /// `ingress` and `world` must outlive the commander.
    BasicCommander(ActorHandle actor, ICommandIngress& ingress, const AiWorldView& world, AiDifficulty difficulty,
                   AiPersonality personality);
    BasicCommander(const BasicCommander&) = delete;
    BasicCommander& operator=(const BasicCommander&) = delete;

    /// One decision. None unless the match runs, and none ever again in another match than its first. `now` is the
    /// match clock.
    void Tick(double now);
    /// For whoever watches: the nodes that were content with the last decision, or gave so many orders, such as
    /// "economy, army 3".
    const std::string& Deeds() const { return deeds_; }

private:
    /// Keeps in mind what a node has just done. Answers whether it is content.
    bool Note(std::string_view node, bool isContent = false);

    AiOrders orders_;
    AiBlackboard board_;
    RepairNode repair_;
    BridgeNode bridge_;
    CaptureNode capture_;
    ProduceNode produce_;
    ArmyNode army_;
    StrikeNode strike_;
    SupplyNode supply_;
    McvNode mcv_;
    std::string deeds_;
    int notedOrders_ = 0;
};

}  // namespace Ordovan::Commanders
