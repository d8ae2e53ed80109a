#pragma once

// What every unit of one match has been told to do, and how it does it.
//
//     UnitOrders orders(authority, grid, navigation, combat);
//     HarvesterRules harvesters(economy, orders.Movement);
//     orders.Hooks.Harvesters = &harvesters;
//     router.RegisterHandler(CommandKind::Move, orders.Commands);      // and the other kinds that it carries out
//
//     orders.Movement.Tick(0.1);                                       // ten times a second
//     orders.Combat.Tick(buildings.SnapshotBuildings());               // twice a second
//     orders.Book.Forget(unit);                                        // it left the match
//
// To add a kind of order: a row in UnitOrderKind, its command in OrderCommands, its own step before a unit moves in
// UnitMovement, and its marker in OwnOrderMarkers.

#include "Hosting/Orders/OrderBook.h"
#include "Hosting/Orders/OrderCommands.h"
#include "Hosting/Orders/OrderHooks.h"
#include "Hosting/Orders/OwnOrderMarkers.h"
#include "Hosting/Orders/UnitCombat.h"
#include "Hosting/Orders/UnitMovement.h"

namespace Ordovan::Hosting {

struct UnitOrders {
    UnitOrders(MatchAuthority& authority, const OccupancyGrid& grid, Core::Navigation& navigation, CombatRules& combat)
        : Book(authority.State()),
          Movement(authority, grid, navigation, Book, Hooks),
          Combat(authority, combat, Movement, Book, Hooks),
          Commands(authority, combat, Movement, Book, Hooks),
          Markers(authority.State(), Book) {}
    UnitOrders(const UnitOrders&) = delete;
    UnitOrders& operator=(const UnitOrders&) = delete;

    OrderHooks Hooks;
    OrderBook Book;
    UnitMovement Movement;
    UnitCombat Combat;
    OrderCommands Commands;
    OwnOrderMarkers Markers;
};

}  // namespace Ordovan::Hosting
