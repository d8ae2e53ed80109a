// How the rules of a match reach each other, and which of them carries out which command.

#include "Rules/MatchRules.h"

#include "Definitions/AbilityDefinitions.h"
#include "Match/Economy/SpoilsConfig.h"
#include "Match/Entities/McvConfig.h"
#include "Match/Steering/PossessionVehicleConfig.h"

namespace Ordovan::Rules {

void MatchRules::ConnectHooks() {
    Orders.Hooks.Harvesters = &Harvesters;
    Orders.Hooks.Structures = &Structures;
    Orders.Hooks.IsImmobile = [this](const EntityKey& unit) { return Supply.IsImmobile(unit); };
    Orders.Hooks.IsPassive = [this](const EntityKey& unit) {
        return (Sandbox && Sandbox->IsPassive(unit)) || Possession.IsPossessed(unit);
    };
    Orders.Hooks.LastSeen = [this](int team, const EntityKey& enemy) { return Visibility.LastSeen(team, enemy); };
    Orders.Hooks.SteeredPlaceIn = [this](const EntityKey& unit, double seconds) {
        const PossessionDriver* driver = Drivers.DriverOf(unit);
        return driver ? driver->PlaceIn(seconds) : std::nullopt;
    };
    Orders.Hooks.SpeedMultiplier = [this](const EntityKey& unit) { return UnitAbilities.SpeedMultiplier(unit); };

    CombatHooks& combat = Combat.Hooks();
    combat.FireIntervalMultiplier = [this](const EntityKey& unit) { return Supply.FireIntervalMultiplier(unit); };
    combat.ShotsFired = [this](const EntityKey& attacker, const CombatFireReceipt& shots) {
        Supply.OnShotsFired(attacker, shots.Shots);
        Orders.Combat.Answer(attacker, shots);
    };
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

    Garrisons.FindExit = [this](const WorldPosition& place) {
        return Orders.Ground.Sanitize(place, {.IsVehicle = true});
    };
    Strikes.HasRoomFor = [this](int soldiers) { return Production.HasRoomForUnits(soldiers); };
    Strikes.LandSoldier = [this](std::int64_t owner, Name type, const WorldPosition& place) {
        Arrivals.TrySpawn(owner, type, place);
    };
    Harvesters.CellValueMultiplier = [this](int x, int z) { return BlueCrystal.ValueOf({x, z}); };
    Harvesters.HoldForSalvage = [this](const WorldPosition& place) { return Wrecks.IsNearSalvage(place); };
    Toxicity.IsIdle = [this](const EntityKey& unit) {
        return !Orders.Movement.HasMoveTarget(unit) && !Orders.Combat.GetTarget(unit);
    };
    Toxicity.Send = [this](const EntityKey& unit, const WorldPosition& place) {
        Orders.Movement.RequestMove(unit, place);
    };
    Reclaiming.TrySpawn = [this](std::int64_t owner, Name type, const WorldPosition& place) {
        return Arrivals.TrySpawn(owner, type, place);
    };
    subscriptions_.push_back(Reclaiming.Ended.Subscribe([this](const WreckReclaim& reclaim) {
        if (reclaim.Reason == SafeRefusal::None) {
            Removals.ForgetUnit(reclaim.Engineer);
        }
    }));
    subscriptions_.push_back(Salvage.Recycled.Subscribe(
        [this](const WreckRecycle& recycle) { Harvesters.ReleaseManualHold(recycle.Recycler); }));
    Visibility.ExtraVisionSources.push_back([this] { return ControlPoints.VisionSources(); });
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

    Support.PreferredHealTarget = [this](const EntityKey& healer) {
        const PossessionDriver* driver = Drivers.DriverOf(healer);
        return driver ? driver->HealFocus() : std::nullopt;
    };
    if (Sandbox) {
        Support.IsPassive = [this](const EntityKey& unit) { return Sandbox->IsPassive(unit); };
    }
}

ICommandHandler* MatchRules::HandlerOf(CommandKind kind) {
    switch (kind) {
        case CommandKind::Move:
        case CommandKind::AttackMove:
        case CommandKind::AttackTarget:
        case CommandKind::Stop:
        case CommandKind::Scatter:
        case CommandKind::QueueMove:
        case CommandKind::SetStance:
        case CommandKind::ReverseMove:
        case CommandKind::EnterStructure:
        case CommandKind::ExitStructure:
        case CommandKind::AttackStructure:
            return &Orders.Commands;
        case CommandKind::LoadTransport:
        case CommandKind::UnloadTransport:
            return &TransportCommands;
        case CommandKind::UseUnitAbility:
            return &Abilities;
        case CommandKind::PlaceBuilding:
            return &Buildings;
        case CommandKind::SellBuilding:
            return &Sell;
        case CommandKind::ProduceUnit:
        case CommandKind::CancelProduction:
        case CommandKind::SetRallyPoint:
            return &Production;
        case CommandKind::RepairBuilding:
            return &Support;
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
    Abilities.Register(SpoilsConfig::ReclaimAbility, Reclaiming);
    Abilities.Register(McvConfig::DeployAbility, Mcv);
}

}  // namespace Ordovan::Rules
