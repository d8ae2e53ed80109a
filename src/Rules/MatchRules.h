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
#include "Base/Text.h"
#include "Match/Ground/OccupancyGrid.h"
#include "Rules/Abilities/AbilityCommands.h"
#include "Rules/Abilities/UnitAbilityRules.h"
#include "Rules/Battlefield/Hazards/BlueCrystalRules.h"
#include "Rules/Battlefield/Hazards/CrushRules.h"
#include "Rules/Battlefield/Hazards/IonStormRules.h"
#include "Rules/Battlefield/Hazards/ToxicCrystalRules.h"
#include "Rules/Battlefield/Spoils/CrateRules.h"
#include "Rules/Battlefield/Spoils/SalvageRules.h"
#include "Rules/Battlefield/Strikes/StrikeRules.h"
#include "Rules/Battlefield/Structures/BridgeRules.h"
#include "Rules/Battlefield/Structures/ControlPointRules.h"
#include "Rules/Battlefield/Structures/GarrisonRules.h"
#include "Rules/Battlefield/Structures/NeutralRules.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/Commands/CommandRouter.h"
#include "Rules/Construction/BuildingRules.h"
#include "Rules/Construction/McvRules.h"
#include "Rules/Construction/SellRules.h"
#include "Rules/Economy/EconomyRules.h"
#include "Rules/Harvesting/HarvesterRules.h"
#include "Rules/HostPolicy.h"
#include "Rules/MatchRemovals.h"
#include "Rules/MatchSetup.h"
#include "Rules/Modes/SandboxRules.h"
#include "Rules/Modes/TrainingRules.h"
#include "Rules/Navigation/Navigation.h"
#include "Rules/Orders/Tasks/StructureOrders.h"
#include "Rules/Orders/UnitOrders.h"
#include "Rules/Possession/PossessionDrivers.h"
#include "Rules/Production/ProductionRules.h"
#include "Rules/State/MatchAuthority.h"
#include "Rules/State/ScoreBoard.h"
#include "Rules/Support/SupplyRules.h"
#include "Rules/Support/SupportRules.h"
#include "Rules/Transport/TransportRules.h"
#include "Rules/TransportCommands.h"
#include "Rules/UnitArrivals.h"
#include "Rules/Vision/TeamVisibility.h"

namespace Ordovan::Rules {

using namespace Match;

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
    Ordovan::Faults Faults{"OV Host", [this] { return " after " + ToText(static_cast<int>(Clock.Now)) + " s"; }};

    // The ground that all rules stand on
    MatchClock Clock;
    MatchAuthority Authority;
    OccupancyGrid Grid;
    Rules::Navigation Navigation;
    TeamVisibility Visibility;
    ScoreBoard Scores;

    // What the match answers to its rules
    HostPolicy Policy{*this};
    UnitArrivals Arrivals{*this};
    MatchRemovals Removals{*this};
    AbilityCommands Abilities;
    Rules::TransportCommands TransportCommands{*this};

    // Money and buildings
    EconomyRules Economy;
    BuildingRules Buildings;

    // Units and their fights
    CombatRules Combat;
    UnitOrders Orders;

    // What makes use of both
    HarvesterRules Harvesters;
    TransportRules Transports;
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
    PossessionDrivers Drivers;

    // Only in matches of that kind
    std::optional<SandboxRules> Sandbox;
    std::optional<TrainingRules> Training;

    CommandRouter Router;

private:
    void SetUpMode();
    void ConnectHooks();
    /// Which rule carries out such a command; null for what is no business of the rules.
    ICommandHandler* HandlerOf(CommandKind kind);
    void RegisterCommands();

    std::vector<Subscription> subscriptions_;
};

}  // namespace Ordovan::Rules
