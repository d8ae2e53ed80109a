#pragma once

#include "Core/AI/AiBlackboard.h"
#include "Core/AI/AiWorldView.h"
#include "Core/AI/BaseNodes.h"
#include "Hosting/LocalCommandIngress.h"

namespace Ordovan::Hosting {

struct MatchRules;

/// Builds a human's base and trains his units, as a computer commander would, while he leads the army. It orders in
/// his name, through the same door.
class BaseSteward {
public:
    /// Both must outlive it.
    BaseSteward(MatchRules& rules, std::int64_t owner, LocalCommandIngress& ingress);
    BaseSteward(const BaseSteward&) = delete;
    BaseSteward& operator=(const BaseSteward&) = delete;

    /// Decides once a second. `now` is the match clock.
    void Tick(double now);

private:
    AiWorldView world_;
    AiOrders orders_;
    AiBlackboard board_;
    ProduceNode produce_;
    double nextDecision_ = 0;
};

}  // namespace Ordovan::Hosting
