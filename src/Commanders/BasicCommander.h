#pragma once

// The computer opponent: a commander who builds a base, trains an army, attacks and defends.
//
//     BasicCommander commander(actor, router, world, AiDifficulty::Normal, AiPersonality::Rush);
//     commander.Tick(now);   // once a second
//
// Its constructor tells what it decides, in the order of what matters most: all of it shares eight orders a decision.

#include <string>
#include <string_view>
#include <vector>

#include "Commanders/Army/ArmyNode.h"
#include "Commanders/Army/StrikeNode.h"
#include "Commanders/Army/SupplyNode.h"
#include "Commanders/Base/BaseNodes.h"
#include "Commanders/Base/BridgeNode.h"
#include "Commanders/Base/CaptureNode.h"
#include "Commanders/Base/McvNode.h"
#include "Commanders/Base/RepairNode.h"
#include "Commanders/Mind/BehaviorTree.h"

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
    using Tree = BehaviorTree<AiBlackboard>;

    /// An action that asks the node and notes what it has done. A node that answers nothing always succeeds.
    template <typename Node>
    Tree::Node Do(std::string_view name, Node& node);

    AiOrders orders_;
    AiBlackboard board_;
    RepairNode repair_;
    BridgeNode bridge_;
    CaptureNode capture_;
    RecoveryNode recovery_;
    EconomyNode economy_;
    BuildNode build_;
    ProduceNode produce_;
    ArmyNode army_;
    StrikeNode strike_;
    SupplyNode supply_;
    McvNode mcv_;
    std::vector<Tree::Node> decisions_;
    std::string deeds_;
};

}  // namespace Ordovan::Commanders
