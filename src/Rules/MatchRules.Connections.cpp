// How the rules of a match reach each other, and which of them carries out which command.

#include "Rules/MatchRules.h"

#include "Definitions/AbilityDefinitions.h"
#include "Match/Economy/SpoilsConfig.h"
#include "Match/Entities/McvConfig.h"
#include "Match/Steering/PossessionVehicleConfig.h"
#include "Rules/Orders/Tasks/MayLeave.h"

namespace Ordovan::Rules {

void MatchRules::ConnectHooks() {
    ConnectOrders();
    ConnectCombat();
    ConnectHarvesters();
    ConnectBattlefield();
    ConnectHazards();
    ConnectSupport();
    ConnectSight();
}

void MatchRules::ConnectOrders() {
    Orders.Hooks.Harvesters = &Harvesters;
    Orders.Hooks.Structures = &Structures;
    Orders.Hooks.Bridges = &Bridging;
    Orders.Hooks.Garrisons = &Garrisoning;
    Orders.Hooks.Carriers = &Carriers;
    Orders.Hooks.Captures = &Captures;
    Orders.Hooks.IsImmobile = [this](const EntityKey& unit) { return Supply.IsImmobile(unit); };
    Orders.Hooks.IsPassive = [this](const EntityKey& unit) {
        return (Sandbox && Sandbox->IsPassive(unit)) || Possession.IsPossessed(unit);
    };
    Orders.Hooks.IsInCare = [this](const EntityState& unit) {
        return UnitDefinitions::Get(unit.DefinitionId).Category == UnitCategory::Infantry
                   ? ControlPoints.IsHealing(unit)
                   : Support.IsAtDepot(unit);
    };
    Orders.Hooks.IsHelped = [this](const EntityKey& unit) { return Support.IsHelped(unit); };
    Orders.Hooks.IsHelping = [this](const EntityKey& unit) { return Support.IsHelping(unit); };
    Orders.Hooks.IsTakingPoint = [this](const WorldPosition& place, int team) {
        return ControlPoints.IsTaking(place, team);
    };
    Orders.Hooks.LastSeen = [this](int team, const EntityKey& enemy) { return Visibility.LastSeen(team, enemy); };
    Orders.Hooks.IsInSight = [this](int team, const WorldPosition& place) {
        return Visibility.IsPositionVisible(team, place);
    };
    Orders.Hooks.SetsOffCrystal = [this](const WorldPosition& place, DamageCause shot, double splash) {
        return BlueCrystal.IsSetOffBy(place, shot, splash);
    };
    Orders.Hooks.FindCleanGround = [this](const EntityState& unit, const WorldPosition& place) {
        return Toxicity.FindCleanGround(unit, place);
    };
    Orders.Hooks.PackUp = [this](const EntityKey& unit) { Supply.PackUp(unit); };
    Orders.Hooks.SettleDown = [this](const EntityKey& unit) { Supply.SettleDown(unit); };
    Orders.Hooks.SpeedMultiplier = [this](const EntityKey& unit) {
        return Supply.IsPackingUp(unit) ? 0 : UnitAbilities.SpeedMultiplier(unit);
    };
}

void MatchRules::ConnectCombat() {
    CombatHooks& combat = Combat.Hooks();
    combat.FireIntervalMultiplier = [this](const EntityKey& unit) { return Supply.FireIntervalMultiplier(unit); };
    combat.ShotsFired = [this](const EntityKey& unit, int shots) { Supply.OnShotsFired(unit, shots); };
    combat.RangeMultiplier = [this](const EntityKey& unit) { return Garrisons.RangeMultiplier(unit); };
    combat.PossessedRangeBonus = [this](const EntityKey& key) {
        const auto unit = Possession.IsPossessed(key) ? State().TryGetEntity(key) : std::nullopt;
        return unit ? PossessionVehicleConfig::RangeBonus(UnitDefinitions::Get(unit->DefinitionId)) : 1;
    };
    combat.DamageModifier = [this](const EntityState& attacker, const EntityState& victim, WeaponType weapon) {
        return Garrisons.DamageMultiplier(victim.Key, weapon) * Wrecks.CoverMultiplier(attacker, victim, weapon);
    };
    combat.ImpactObserved = [this](const WorldPosition& center, WeaponType weapon, double splash, double rawDamage,
                                   const EntityKey& target) {
        Garrisons.OnImpact(center, weapon, splash, rawDamage, target);
        Bridges.OnImpact(center, weapon, splash, rawDamage);
    };
    combat.ExplosiveImpact = [this](const WorldPosition& center, DamageCause cause, double splash) {
        BlueCrystal.OnExplosion(center, cause, splash);
    };
}

void MatchRules::ConnectHarvesters() {
    Harvesters.CellValueMultiplier = [this](int x, int z) { return BlueCrystal.ValueOf({x, z}); };
    Harvesters.HasToStay = [this](const EntityState& harvester) {
        return Wrecks.IsNearSalvage(harvester.Position) || Support.IsAtDepot(harvester);
    };
    Harvesters.FindShelter = [this](const EntityState& harvester) {
        return Orders.Combat.Withdrawal().FindShelter(harvester);
    };
    Harvesters.Secure = [this](const EntityState& harvester, const WorldPosition& place) {
        return Orders.Combat.Secure(harvester, place);
    };
    // Harvesters crush whoever is in the way of their work. Nobody sends them into battle for it: three went through a
    // whole guard in two seconds, and soldiers can't outrun them.
    Crushing.SparesSoldiers = [this](const EntityKey& vehicle) {
        const auto harvester = Harvesters.TryGetSnapshot(vehicle);
        return harvester && (harvester->State == HarvesterState::ManualMove || Possession.IsPossessed(vehicle));
    };
}

void MatchRules::ConnectBattlefield() {
    Garrisons.FindExit = [this](const WorldPosition& place) {
        return Orders.Ground.Sanitize(place, {.IsVehicle = true});
    };
    Captures.IsSafe = [this](EntityState unit, const WorldPosition& place) {
        unit.Position = place;
        const auto threats = Orders.Combat.Withdrawal().FindThreats(unit, /*nearly=*/0);
        return threats && threats->empty();
    };
    Captures.Claim = [this](const EntityKey& building, int team) { Orders.Combat.Spare(building, team); };
    Garrisons.BurntOut = [this](const EntityKey& unit, GarrisonStructure& structure) {
        Garrisoning.AwaitEndOfFire(unit, structure);
    };
    Strikes.LandSoldier = [this](std::int64_t owner, Name type, const WorldPosition& place) {
        Arrivals.TrySpawn(owner, type, place);
    };
    Reclaiming.TrySpawn = [this](std::int64_t owner, Name type, const WorldPosition& place) {
        return Arrivals.TrySpawn(owner, type, place);
    };
    subscriptions_.push_back(Reclaiming.Ended.Subscribe([this](const WreckReclaim& reclaim) {
        if (reclaim.Reason == SafeRefusal::None) {
            Reclaims.PassOrdersOn(reclaim.Engineer, reclaim.Vehicle);
            Removals.ForgetUnit(reclaim.Engineer);
        } else {
            Orders.Book.Finish(reclaim.Engineer);
        }
    }));
}

void MatchRules::ConnectHazards() {
    const auto stepAside = [this](const EntityKey& unit, const WorldPosition& place) {
        Orders.Movement.StepAside(unit, place);
    };
    Bridges.Warn = [this, stepAside](const EntityKey& unit, const WorldPosition& bank) {
        if (MayLeave(unit, Urge::Danger, Orders.Book, Orders.Hooks) && !Orders.Book.IsMoving(unit)) {
            stepAside(unit, bank);
        }
    };
    Toxicity.IsFree = [this](const EntityKey& unit) { return MayLeave(unit, Urge::Poison, Orders.Book, Orders.Hooks); };
    Toxicity.Send = stepAside;
    ToxicZones.IsFree = [this](const EntityKey& unit) {
        // Harvesters at work leave by themselves.
        const auto harvester = Harvesters.TryGetSnapshot(unit);
        return Toxicity.IsFree(unit) && (!harvester || harvester->IsResting());
    };
    ToxicZones.Send = stepAside;
}

void MatchRules::ConnectSupport() {
    Supply.IsOnItsWay = [this](const EntityKey& truck) { return Orders.Book.IsMoving(truck); };
    Support.PreferredHealTarget = [this](const EntityKey& healer) { return Drivers.HealFocusOf(healer); };
    Support.IsFree = [this](const EntityKey& unit) { return MayLeave(unit, Urge::Help, Orders.Book, Orders.Hooks); };
    Support.TrySend = [this](const EntityState& unit, const WorldPosition& place) {
        const UnitDefinition& definition = UnitDefinitions::Get(unit.DefinitionId);
        const bool isWay = Navigation.AreJoined(unit.Position, place, UnitGround::HullOf(definition)).value_or(true);
        if (isWay) {
            Orders.Movement.RequestMove(unit.Key, place);
        }
        return isWay;
    };
    Support.IsSafe = [this](EntityState unit, const WorldPosition& place) {
        unit.Position = place;
        const auto threats = Orders.Combat.Withdrawal().FindThreats(unit);
        return !threats || threats->empty();
    };
    if (Sandbox) {
        Support.IsPassive = [this](const EntityKey& unit) { return Sandbox->IsPassive(unit); };
    }
}

void MatchRules::ConnectSight() {
    Visibility.ExtraVisionSources = [this] { return ControlPoints.VisionSources(); };
    // Nobody sees from a building that they have sold, and who gets out or settles down sees at once.
    subscriptions_.push_back(
        Router.Completed.Subscribe([this](const auto&, const CommandRequest& request, const CommandResult& result) {
            const auto* use = std::get_if<Payload::UnitsAbility>(&request.Payload);
            const bool changesSight = request.Kind == CommandKind::SellBuilding ||
                                      request.Kind == CommandKind::UnloadTransport ||
                                      (use && use->Ability == McvConfig::DeployAbility);
            if (changesSight && result.Status == CommandStatus::Accepted) {
                RefreshFog();
            }
        }));
}

ICommandHandler* MatchRules::HandlerOf(CommandKind kind) {
    switch (kind) {
        case CommandKind::Move:
        case CommandKind::AttackMove:
        case CommandKind::AttackTarget:
        case CommandKind::Stop:
        case CommandKind::Scatter:
        case CommandKind::SetStance:
        case CommandKind::ReverseMove:
        case CommandKind::EnterStructure:
        case CommandKind::ExitStructure:
        case CommandKind::AttackStructure:
            return &Orders.Commands;
        case CommandKind::LoadTransport:
            return &Transports;
        case CommandKind::UnloadTransport:
            return &Unloading;
        case CommandKind::UseUnitAbility:
            return &UsingAbilities;
        case CommandKind::PlaceBuilding:
            return &Buildings;
        case CommandKind::SellBuilding:
            return &Sell;
        case CommandKind::ProduceUnit:
        case CommandKind::CancelProduction:
        case CommandKind::SetRallyPoint:
            return &Production;
        case CommandKind::RepairBuilding:
            return &Repairs;
        case CommandKind::IonStrike:
        case CommandKind::Airdrop:
            return &Strikes;
        case CommandKind::RequestFullSnapshot:
            break;  // The player's connection answers it.
    }
    return nullptr;
}

void MatchRules::RegisterCommands() {
    for (const CommandKind kind : AllOf<CommandKind>()) {
        if (ICommandHandler* handler = HandlerOf(kind)) {
            Router.RegisterHandler(kind, *handler);
        }
    }
    for (const AbilityDefinition& ability : AbilityDefinitions::All()) {
        if (ability.IsHaste()) {
            Abilities.Register(ability.Id, UnitAbilities);
        }
    }
    Abilities.Register(SupplyConfig::DeployAbility, Supply);
    Abilities.Register(SupplyConfig::LoadDecoyAbility, Supply);
    Abilities.Register(SpoilsConfig::ReclaimAbility, Reclaims);
    Abilities.Register(McvConfig::DeployAbility, Unfolding);
}

}  // namespace Ordovan::Rules
