// How the rules of a match reach each other, and which of them carries out which command.

#include "Hosting/MatchRules.h"

namespace Ordovan::Hosting {

void MatchRules::ConnectHooks() {
    Orders.Hooks.Harvesters = &Harvesters;
}

void MatchRules::RegisterCommands() {
    for (const CommandKind kind : OrderCommands::Kinds) {
        Router.RegisterHandler(kind, Orders.Commands);
    }
    Router.RegisterHandler(CommandKind::PlaceBuilding, Buildings);
    Router.RegisterHandler(CommandKind::SellBuilding, Sell);
    Router.RegisterHandler(CommandKind::ProduceUnit, Production);
    Router.RegisterHandler(CommandKind::CancelProduction, Production);
    Router.RegisterHandler(CommandKind::SetRallyPoint, Production);
    Router.RegisterHandler(CommandKind::UseUnitAbility, Abilities);
}

}  // namespace Ordovan::Hosting
