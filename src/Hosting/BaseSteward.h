#pragma once

#include "Core/AI/AiBlackboard.h"
#include "Core/AI/AiWorldView.h"
#include "Core/AI/BaseNodes.h"
#include "Hosting/LocalCommandIngress.h"

namespace Ordovan::Hosting {

using namespace Core;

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
    bool Build();
    /// Vehicles first: it saves for them while a factory waits, and fills the barracks with the rest.
    void Train();

    AiWorldView world_;
    AiOrders orders_;
    AiBlackboard board_;
    std::size_t infantry_ = 0;
    std::size_t vehicles_ = 0;
    double nextDecision_ = 0;
};

}  // namespace Ordovan::Hosting
