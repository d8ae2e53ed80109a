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
#include "Core/Battlefield/UnitAbilityRules.h"
#include "Core/Combat/CombatRules.h"
#include "Core/Economy/BuildingRules.h"
#include "Core/Economy/EconomyRules.h"
#include "Core/Economy/HarvesterRules.h"
#include "Core/Economy/McvRules.h"
#include "Core/Economy/ProductionRules.h"
#include "Core/Economy/SellRules.h"
#include "Core/Map/OccupancyGrid.h"
#include "Core/Match/Commands/CommandRouter.h"
#include "Core/Match/MatchAuthority.h"
#include "Core/Match/ScoreBoard.h"
#include "Core/Modes/SandboxRules.h"
#include "Core/Modes/TrainingRules.h"
#include "Core/Navigation/Navigation.h"
#include "Core/Orders/StructureOrders.h"
#include "Core/Orders/UnitOrders.h"
#include "Core/Support/SupplyRules.h"
#include "Core/Support/SupportRules.h"
#include "Core/Vision/TeamVisibility.h"
#include "Hosting/MatchSetup.h"
#include "Hosting/Possession/PossessionDrivers.h"
#include "Hosting/Rules/AbilityCommands.h"
#include "Hosting/Rules/HostPolicy.h"
#include "Hosting/Rules/MatchRemovals.h"
#include "Hosting/Rules/TransportCommands.h"
#include "Hosting/Rules/UnitArrivals.h"

namespace Ordovan::Hosting {

struct MatchRules {
    /// `setup` must outlive the rules.
    explicit MatchRules(const MatchSetup& setup);
    MatchRules(const MatchRules&) = delete;
    MatchRules& operator=(const MatchRules&) = delete;

    const Core::MatchState& State() const { return Authority.State(); }
    const Core::MatchStamp& Stamp() const { return Authority.State().Stamp(); }
    /// The fog as it is now, not only with the next tick.
    void RefreshFog();

    const MatchSetup& Setup;
    /// What went wrong in this match while it went on.
    Ordovan::Faults Faults{"OV Host"};

    // The ground that all rules stand on
    Core::MatchClock Clock;
    Core::MatchAuthority Authority;
    Core::OccupancyGrid Grid;
    Core::Navigation Navigation;
    Core::TeamVisibility Visibility;
    Core::ScoreBoard Scores;

    // What the match answers to its rules
    HostPolicy Policy{*this};
    UnitArrivals Arrivals{*this};
    MatchRemovals Removals{*this};
    AbilityCommands Abilities{*this};
    TransportCommands Transports{*this};

    // Money and buildings
    Core::EconomyRules Economy;
    Core::BuildingRules Buildings;

    // Units and their fights
    Core::CombatRules Combat;
    Core::UnitOrders Orders;

    // What makes use of both
    Core::HarvesterRules Harvesters;
    Core::TransportRules Passengers;
    Core::ProductionRules Production;
    Core::SellRules Sell;
    Core::McvRules Mcv;
    Core::SupplyRules Supply;
    Core::SupportRules Support;
    Core::UnitAbilityRules UnitAbilities;

    // What players call down
    Core::ToxicZoneRules ToxicZones;
    Core::StrikeRules Strikes;

    // What the map offers to fight over
    Core::BridgeRules Bridges;
    Core::GarrisonRules Garrisons;
    Core::ControlPointRules ControlPoints;
    Core::NeutralRules Neutral;
    Core::StructureOrders Structures;

    // What lies about for the taking
    Core::CrateRules Crates;
    Core::WreckRules Wrecks;
    Core::ReclaimRules Reclaiming;
    Core::SalvageRules Salvage;

    // What harms whoever comes near
    Core::CrushRules Crushing;
    Core::ToxicCrystalRules Toxicity;
    Core::BlueCrystalRules BlueCrystal;
    Core::IonStormRules Storms;

    // Units that players steer in first person
    Core::PossessionRules Possession;
    PossessionDrivers Drivers{*this};

    // Only in matches of that kind
    std::optional<Core::SandboxRules> Sandbox;
    std::optional<Core::TrainingRules> Training;

    Core::CommandRouter Router;

private:
    void SetUpMode();
    void ConnectHooks();
    void RegisterCommands();

    std::vector<Subscription> subscriptions_;
};

}  // namespace Ordovan::Hosting
