// How the rules of a match reach each other, and which of them carries out which command.

#include "Hosting/MatchRules.h"

namespace Ordovan::Hosting {

void MatchRules::ConnectHooks() {
    Orders.Hooks.Harvesters = &Harvesters;
}

void MatchRules::RegisterCommands() {
    const auto carriesOut = [this](ICommandHandler& handler, std::initializer_list<CommandKind> kinds) {
        for (const CommandKind kind : kinds) {
            Router.RegisterHandler(kind, handler);
        }
    };
    using enum CommandKind;
    carriesOut(Buildings, {PlaceBuilding});
    carriesOut(Sell, {SellBuilding});
    carriesOut(Production, {ProduceUnit, CancelProduction, SetRallyPoint});
    carriesOut(Orders.Commands, {Move, AttackMove, AttackTarget, Stop, Scatter, QueueMove, SetStance, ReverseMove});
    carriesOut(Abilities, {UseUnitAbility});
}

}  // namespace Ordovan::Hosting
