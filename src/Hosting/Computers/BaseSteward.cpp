/*
 * Runs a base for a human with the blackboard and orders of a computer commander. Each decision
 * tries the economy first, then the next building of a fixed plan, and trains units only if
 * neither did anything.
 */
#include "Hosting/Computers/BaseSteward.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "Definitions/GameDefinition.h"
#include "Hosting/Rules/MatchRules.h"

namespace Ordovan::Hosting {

using namespace Core;
namespace {

/// The next building, as soon as so many fight for the player: they came to lead an army.
struct Step {
    std::string_view Building;
    int Count;
    int Army;
};
// The order matters: the first step whose count is unmet is the only candidate. With a barracks, a
// factory and an army of 3, the first tower waits for a fourth unit, and everything after it waits
// too.
constexpr Step Plan[] = {
    {"Barracks", 1, 0},    {"WarFactory", 1, 0},    {"GuardTower", 1, 4}, {"CommunicationsCenter", 1, 14},
    {"GuardTower", 2, 14}, {"ServiceDepot", 1, 20}, {"Refinery", 2, 20},
};

/// An army for every enemy. Both lists begin anew at their end.
constexpr std::array<std::string_view, 4> Infantry{"Minigunner", "Minigunner", "RocketSoldier", "Minigunner"};
constexpr std::array<std::string_view, 5> Vehicles{"Humvee", "MediumTank", "MediumTank", "Artillery", "MediumTank"};
/// With fewer, soldiers don't wait.
constexpr int LeastArmy = 8;

}  // namespace

BaseSteward::BaseSteward(MatchRules& rules, const ActorHandle& human, PlayedMatch& match)
    : world_(human->Owner(), *rules.Setup.Blueprint, rules.Economy, rules.Production, rules.Visibility),
      door_(match),
      orders_(human, door_, rules.State()),
      board_(world_, orders_, AiDifficulty::Normal, AiPersonality::Balanced) {}

void BaseSteward::Tick(double now) {
    if (now < nextDecision_ || !orders_.IsMatchRunning()) {
        return;
    }
    nextDecision_ = now + GameDefinition::Default.AITickRate;
    orders_.BeginDecision();
    board_.Update(now);
    if (!EconomyNode::Tick(board_) && !Build()) {
        Train();
    }
}

bool BaseSteward::Build() {
    const auto* next =
        std::ranges::find_if(Plan, [&](const Step& step) { return board_.Count(step.Building) < step.Count; });
    // False while the army is too small or the building can't be ordered, which lets Train run and
    // the army grow towards the step.
    return next != std::end(Plan) && board_.ArmySize >= next->Army && board_.TryBuild(next->Building);
}

void BaseSteward::Train() {
    // The index moves on only after a success, so a vehicle that can't be had yet is asked for
    // again next time.
    const std::string_view vehicle = Vehicles[vehicles_ % Vehicles.size()];
    if (board_.TryProduce(vehicle)) {
        ++vehicles_;
        return;
    }
    // An idle producer although the order failed means the vehicle is still wanted. Infantry then
    // gets trained only below 8 units; at 8 or more nothing is spent here.
    const bool saves = board_.FindIdleProducer(vehicle).has_value();
    if ((!saves || board_.ArmySize < LeastArmy) && board_.TryProduce(Infantry[infantry_ % Infantry.size()])) {
        ++infantry_;
    }
}

}  // namespace Ordovan::Hosting
