/*
 * Plays the base part of a computer commander at a fixed pace: each decision refreshes the
 * blackboard, then tries economy, building and production in that order. The first that returns
 * true ends the decision, so later ones wait for the next.
 */
#include "Hosting/BaseSteward.h"

#include "Definitions/GameDefinition.h"
#include "Hosting/MatchRules.h"

namespace Ordovan::Hosting {

BaseSteward::BaseSteward(MatchRules& rules, std::int64_t owner, LocalCommandIngress& ingress)
    : world_(owner, *rules.Setup.Blueprint, rules.Economy, rules.Production, rules.Visibility),
      orders_(ingress.Actor(), ingress, rules.State()),
      board_(world_, orders_, AiDifficulty::Normal, AiPersonality::Balanced) {}

void BaseSteward::Tick(double now) {
    if (now < nextDecision_ || !orders_.IsMatchRunning()) {
        return;
    }
    nextDecision_ = now + GameDefinition::Default.AITickRate;
    orders_.BeginDecision();
    board_.Update(now);
    EconomyNode::Tick(board_) || BuildNode::Tick(board_) || produce_.Tick(board_);
}

}  // namespace Ordovan::Hosting
