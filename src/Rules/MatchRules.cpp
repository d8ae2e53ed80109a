#include "Rules/MatchRules.h"

#include <algorithm>

#include "Rules/Objectives.h"
#include "Rules/StartingBases.h"

namespace Ordovan::Rules {

namespace {

MatchSettings SettingsOf(const MatchSetup& setup) {
    const MapBlueprint& map = *setup.Blueprint;
    return {.Kind = setup.Kind,
            .ContentRevision = map.ContentRevision(),
            .RulesRevision = map.RulesRevision(),
            .MapWidth = map.MapWidth(),
            .MapHeight = map.MapHeight(),
            .GridSize = map.GridSize(),
            .IdSeed = setup.Options.IdSeed};
}

/// The one who has the privileges of a sandbox match.
std::optional<std::int64_t> SandboxOwnerOf(const MatchSetup& setup) {
    return setup.Kind == MatchKind::Sandbox ? std::optional(setup.HumanOwner) : std::nullopt;
}

EconomyRulesOptions EconomyOf(const MatchSetup& setup) {
    EconomyRulesOptions options = EconomyRulesOptions::FromMode(setup.Kind, setup.Options.AiDifficulty,
                                                                setup.Options.Seed, SandboxOwnerOf(setup));
    // Maps are made for two players. More of them need more crystal.
    options.CrystalPlenty = std::max(1.0, static_cast<double>(setup.Roster.size()) / 2);
    return options;
}

}  // namespace

MatchRules::MatchRules(const MatchSetup& setup)
    : Setup(setup),
      Authority(Clock, setup.Roster, SettingsOf(setup), std::cref(setup.Options.Ids)),
      Grid(setup.Blueprint),
      Navigation(Grid),
      Visibility(State()),
      Economy(Authority, Grid, EconomyOf(setup)),
      Buildings(Economy, BuildingRulesOptions::FromMode(setup.Kind, SandboxOwnerOf(setup))),
      Combat(Authority, Policy, setup.Blueprint->FlightHeight()),
      Orders(Authority, Grid, Navigation, Combat),
      Harvesters(Economy, Buildings, Orders.Movement),
      Transports(Authority, Grid),
      Production(Economy, Buildings, Transports, Arrivals,
                 ProductionRulesOptions::FromMode(setup.Kind, setup.Options.AiDifficulty)),
      Sell(Economy, Buildings),
      Mcv(Buildings, [this](const EntityKey& unit) { return Orders.Movement.HasMoveTarget(unit); }),
      Supply(Economy, Buildings),
      Support(Economy, Buildings, Combat),
      UnitAbilities(Authority, Harvesters),
      ToxicZones(Authority, Combat),
      Strikes(Economy, Buildings, Combat, ToxicZones),
      Bridges(Authority, Grid, Combat),
      Garrisons(Authority, *setup.Blueprint),
      ControlPoints(Economy, Garrisons),
      Neutral(Economy, Buildings, Production, Visibility),
      Structures(State(), Orders.Ground, Orders.Book, Combat, Bridges, Garrisons, Neutral, Transports),
      Crates(Economy, setup.SeedOf(Salt("CRAT"))),
      Wrecks(Authority, Grid, Bridges),
      Reclaiming(Economy, Wrecks),
      Salvage(Economy, Wrecks, Reclaiming),
      Crushing(Authority, Combat, Garrisons),
      Toxicity(Economy, Combat),
      BlueCrystal(Economy, Combat),
      Storms(Authority, Combat, setup.SeedOf(Salt("IONS"))),
      Drivers({.Faults = Faults,
               .Authority = Authority,
               .Grid = Grid,
               .Buildings = Buildings,
               .Combat = Combat,
               .Orders = Orders,
               .Garrisons = Garrisons,
               .Neutral = Neutral,
               .ForgetUnit = [this](const EntityKey& unit) { Removals.ForgetUnit(unit); }},
              Possession),
      Router(Authority, Policy, Faults) {
    SetUpMode();
    ConnectHooks();
    RegisterCommands();
    PlaceStartingBases(*this);
    PlaceObjectives(*this);
}

void MatchRules::SetUpMode() {
    if (Setup.Kind == MatchKind::Sandbox) {
        Sandbox.emplace(Setup.HumanOwner, Economy, Buildings, Production, Visibility);
    } else if (Setup.Kind == MatchKind::Training) {
        Training.emplace(Authority, Setup.HumanOwner);
    }
}

void MatchRules::RefreshFog() {
    Faults.Guard("fog", [this] { Visibility.Update(); });
}

}  // namespace Ordovan::Rules
