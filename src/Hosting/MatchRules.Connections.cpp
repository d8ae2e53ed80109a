// How the rules of a match reach each other, and which of them carries out which command.

#include "Hosting/MatchRules.h"

namespace Ordovan::Hosting {

void MatchRules::ConnectHooks() {}

void MatchRules::RegisterCommands() {
    Router.RegisterHandler(CommandKind::PlaceBuilding, Buildings);
    Router.RegisterHandler(CommandKind::SellBuilding, Sell);
}

}  // namespace Ordovan::Hosting
