#pragma once

// What every unit of one match has been told to do, and how it does it.
//
//     UnitOrders orders(authority, grid, navigation, combat);
//     HarvesterRules harvesters(economy, buildings, orders.Movement);
//     orders.Hooks.Harvesters = &harvesters;
//     router.RegisterHandler(CommandKind::Move, orders.Commands);
//
//     orders.Movement.Tick(0.1);                            // ten times a second
//     orders.Combat.Tick(buildings.SnapshotBuildings());    // twice a second, or a fifth of them ten times
//     orders.Book.Forget(unit);                             // it left the match
//
// To add a kind of order: its struct in Task, its command in OrderCommands, what it does wherever the unit has come
// in UnitMovement::TakeTurn (at structures in StructureOrders::Follow), whether the unit fights meanwhile in
// UnitCombat::Fight, and its marker in OwnOrderMarkers.

#include "Rules/Orders/Marching/UnitMovement.h"
#include "Rules/Orders/OrderCommands.h"
#include "Rules/Orders/OwnOrderMarkers.h"
#include "Rules/Orders/UnitCombat.h"

namespace Ordovan::Rules {

using namespace Match;

struct UnitOrders {
    UnitOrders(MatchAuthority& authority, const OccupancyGrid& grid, Rules::Navigation& navigation, CombatRules& combat)
        : Ground(grid, [&navigation](const WorldPosition& from, const WorldPosition& to,
                                     const Hull& hull) { return navigation.AreJoined(from, to, hull).value_or(true); }),
          Crowd(authority.State()),
          Steps(authority, Ground, Crowd),
          Movement(authority, Ground, navigation, Crowd, Steps, Book, Hooks),
          Combat(authority, Ground, combat, Crowd, Book, Hooks, Movement.ShutOut),
          Commands(authority, Ground, combat, Book, Hooks),
          Markers(authority.State(), Book) {}
    UnitOrders(const UnitOrders&) = delete;
    UnitOrders& operator=(const UnitOrders&) = delete;

    UnitGround Ground;
    Rules::Crowd Crowd;
    /// How units take steps, also those that a player steers.
    Footwork Steps;
    OrderHooks Hooks;
    OrderBook Book;
    UnitMovement Movement;
    UnitCombat Combat;
    OrderCommands Commands;
    OwnOrderMarkers Markers;
};

}  // namespace Ordovan::Rules
