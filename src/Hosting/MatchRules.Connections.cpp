// How the rules of a match reach each other, and which of them carries out which command.

#include "Hosting/MatchRules.h"

namespace Ordovan::Hosting {

void MatchRules::ConnectHooks() {
    // This pointer and the captured this below tie the hooks to this very object, so it must stay
    // at its address once they are connected.
    Orders.Hooks.Harvesters = &Harvesters;
    Orders.Hooks.Immobile = [this](const EntityKey& unit) { return Supply.IsImmobile(unit); };

    CombatHooks& combat = Combat.Hooks();
    combat.FireIntervalMultiplier = [this](const EntityKey& unit) { return Supply.FireIntervalMultiplier(unit); };
    combat.ShotsFired = [this](const EntityKey& unit, int shots) { Supply.OnShotsFired(unit, shots); };
    // Asks only for the definition, so unlike its neighbours it needs no captured rules.
    combat.HarmlessAttacker = [](const EntityState& unit) { return SupplyConfig::IsDecoy(unit.DefinitionId); };
}

void MatchRules::RegisterCommands() {
    // The kinds come from the list in OrderCommands, so one added there is routed without a change
    // here. Every other kind needs its own line below.
    for (const CommandKind kind : OrderCommands::Kinds) {
        Router.RegisterHandler(kind, Orders.Commands);
    }
    Router.RegisterHandler(CommandKind::PlaceBuilding, Buildings);
    Router.RegisterHandler(CommandKind::SellBuilding, Sell);
    // One handler takes three kinds, so it has to tell them apart itself.
    Router.RegisterHandler(CommandKind::ProduceUnit, Production);
    Router.RegisterHandler(CommandKind::CancelProduction, Production);
    Router.RegisterHandler(CommandKind::SetRallyPoint, Production);
    Router.RegisterHandler(CommandKind::RepairBuilding, Support);
    Router.RegisterHandler(CommandKind::UseUnitAbility, Abilities);
    Router.RegisterHandler(CommandKind::UnloadTransport, Transports);
}

}  // namespace Ordovan::Hosting
