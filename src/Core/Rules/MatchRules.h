#pragma once

// Every rules object of one match, in the order in which they are built; they go in reverse. To add one:
//
//   1. here, a member where its collaborators exist already; in MatchRules.cpp, what it is built from;
//   2. in MatchRules.Connections.cpp, its hooks and the commands that it carries out;
//   3. in MatchSession.Jobs.cpp, when it ticks;
//   4. in MatchRemovals.cpp, what it forgets with a unit or building that is gone;
//   5. in MatchViews.cpp, what players see of it.
//
// Nothing is to be done for the end of a match: then no rule has its turn any more, and they go with the match.

#include "Base/Faults.h"
#include "Core/Abilities/AbilityCommands.h"
#include "Core/Abilities/UnitAbilityRules.h"
#include "Core/Battlefield/Hazards/BlueCrystalRules.h"
#include "Core/Battlefield/Hazards/CrushRules.h"
#include "Core/Battlefield/Hazards/IonStormRules.h"
#include "Core/Battlefield/Hazards/ToxicCrystalRules.h"
#include "Core/Battlefield/NeutralRules.h"
#include "Core/Battlefield/Spoils/CrateRules.h"
#include "Core/Battlefield/Spoils/SalvageRules.h"
#include "Core/Battlefield/Strikes/StrikeRules.h"
#include "Core/Battlefield/Structures/BridgeRules.h"
#include "Core/Battlefield/Structures/ControlPointRules.h"
#include "Core/Battlefield/Structures/GarrisonRules.h"
#include "Core/Battlefield/TransportRules.h"
#include "Core/Combat/CombatRules.h"
#include "Core/Economy/Construction/BuildingRules.h"
#include "Core/Economy/Construction/McvRules.h"
#include "Core/Economy/Construction/SellRules.h"
#include "Core/Economy/EconomyRules.h"
#include "Core/Economy/HarvesterRules.h"
#include "Core/Economy/Production/ProductionRules.h"
#include "Core/Map/OccupancyGrid.h"
#include "Core/Match/Commands/CommandRouter.h"
#include "Core/Match/MatchAuthority.h"
#include "Core/Match/ScoreBoard.h"
#include "Core/Modes/SandboxRules.h"
#include "Core/Modes/TrainingRules.h"
#include "Core/Navigation/Navigation.h"
#include "Core/Orders/StructureOrders.h"
#include "Core/Orders/UnitOrders.h"
#include "Core/Possession/PossessionDrivers.h"
#include "Core/Rules/HostPolicy.h"
#include "Core/Rules/MatchRemovals.h"
#include "Core/Rules/MatchSetup.h"
#include "Core/Rules/TransportCommands.h"
#include "Core/Rules/UnitArrivals.h"
#include "Core/Support/SupplyRules.h"
#include "Core/Support/SupportRules.h"
#include "Core/Vision/TeamVisibility.h"

namespace Ordovan::Core {

struct MatchRules {
    /// `setup` must outlive the rules.
    explicit MatchRules(const MatchSetup& setup);
    MatchRules(const MatchRules&) = delete;
    MatchRules& operator=(const MatchRules&) = delete;

    const MatchState& State() const { return Authority.State(); }
    const MatchStamp& Stamp() const { return Authority.State().Stamp(); }
    /// The fog as it is now, not only with the next tick.
    void RefreshFog();

    const MatchSetup& Setup;
    /// What went wrong in this match while it went on.
    Ordovan::Faults Faults{"OV Host"};

    // The ground that all rules stand on
    MatchClock Clock;
    MatchAuthority Authority;
    OccupancyGrid Grid;
    Core::Navigation Navigation;
    TeamVisibility Visibility;
    ScoreBoard Scores;

    // What the match answers to its rules
    HostPolicy Policy{*this};
    UnitArrivals Arrivals{*this};
    MatchRemovals Removals{*this};
    AbilityCommands Abilities;
    TransportCommands Transports{*this};

    // Money and buildings
    EconomyRules Economy;
    BuildingRules Buildings;

    // Units and their fights
    CombatRules Combat;
    UnitOrders Orders;

    // What makes use of both
    HarvesterRules Harvesters;
    TransportRules Passengers;
    ProductionRules Production;
    SellRules Sell;
    McvRules Mcv;
    SupplyRules Supply;
    SupportRules Support;
    UnitAbilityRules UnitAbilities;

    // What players call down
    ToxicZoneRules ToxicZones;
    StrikeRules Strikes;

    // What the map offers to fight over
    BridgeRules Bridges;
    GarrisonRules Garrisons;
    ControlPointRules ControlPoints;
    NeutralRules Neutral;
    StructureOrders Structures;

    // What lies about for the taking
    CrateRules Crates;
    WreckRules Wrecks;
    ReclaimRules Reclaiming;
    SalvageRules Salvage;

    // What harms whoever comes near
    CrushRules Crushing;
    ToxicCrystalRules Toxicity;
    BlueCrystalRules BlueCrystal;
    IonStormRules Storms;

    // Units that players steer in first person
    PossessionRules Possession;
    PossessionDrivers Drivers{*this};

    // Only in matches of that kind
    std::optional<SandboxRules> Sandbox;
    std::optional<TrainingRules> Training;

    CommandRouter Router;

private:
    void SetUpMode();
    void ConnectHooks();
    void RegisterCommands();

    std::vector<Subscription> subscriptions_;
};

}  // namespace Ordovan::Core
