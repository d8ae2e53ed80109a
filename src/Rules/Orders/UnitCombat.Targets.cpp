// Whom units find to fight, and what is in their way to them.

#include "Rules/Orders/UnitCombat.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "Match/Entities/GroundVector.h"
#include "Match/Ground/DirectMovement.h"
#include "Rules/Orders/Tasks/FindBuilding.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// Half the longest side of the largest building: bodies are found by their middle, ranges count to their edge.
constexpr double MaxBuildingReach = 24;
/// So far from its middle a field of blue crystal harms whoever is there when it blows up, and a truck its enemies.
constexpr double BlastRadius = 24;

bool IsTruck(const EntityState& enemy) {
    return UnitDefinitions::Has(enemy.DefinitionId, &UnitDefinition::IsSupplyTruck);
}

}  // namespace

std::optional<EntityState> UnitCombat::FindHiddenGoal(const Shooter& shooter) const {
    const UnitRecord* record = book_.Find(shooter.Entity.Key);
    const UnitOrder* order = record ? record->Errand() : nullptr;
    const auto* attack = order ? order->As<Task::AttackMove>() : nullptr;
    const auto place = attack ? attack->UnseenPlace : std::nullopt;
    const MatchState& state = authority_.State();
    const auto building = place ? FindBuilding(state, ground_.Grid(), *place) : std::nullopt;
    return building && state.TeamOf(building->Owner) != 0 && combat_.CouldTarget(shooter, *building) ? building
                                                                                                     : std::nullopt;
}

std::optional<EntityKey> UnitCombat::FindTarget(const Shooter& shooter, const std::vector<EntityKey>& enemies,
                                                const std::optional<EntityKey>& current) const {
    const auto best = combat_.TryFindTarget(shooter, enemies, current);
    if (!best || !WouldHarmComrades(shooter, *best)) {
        return best;
    }
    std::vector<EntityKey> others = enemies;
    std::erase_if(others, [&](const EntityKey& enemy) { return WouldHarmComrades(shooter, enemy); });
    const auto other = combat_.TryFindTarget(shooter, others, current);
    // A truck harms nobody until then.
    return other || IsTruck(*authority_.State().TryGetLiving(*best)) ? other : best;
}

bool UnitCombat::WouldHarmComrades(const Shooter& shooter, const EntityKey& target) const {
    const auto enemy = authority_.State().TryGetLiving(target);
    if (!enemy || UnitDefinitions::Has(enemy->DefinitionId, &UnitDefinition::IsAir) ||
        !(IsTruck(*enemy) ||
          hooks_.SetsOffCrystal(enemy->Position, CauseOf(shooter.Weapon.Type), shooter.Weapon.Splash))) {
        return false;
    }
    bool hasComrades = false;
    crowd_.Units().ForEachNear(enemy->Position, BlastRadius, [&](const SpatialBody& body) {
        hasComrades |= body.Team == shooter.Team && GroundDistance(body.Position, enemy->Position) <= BlastRadius;
    });
    return hasComrades;
}

std::optional<EntityState> UnitCombat::FindMoreUrgent(const Shooter& shooter, const std::optional<EntityState>& current,
                                                      bool canAttack) const {
    const Urgency urgency = current ? combat_.UrgencyOf(shooter, *current) : Urgency::None;
    if (canAttack && urgency == Urgency::Foremost) {
        return std::nullopt;
    }
    const auto found =
        FindTarget(shooter, EnemiesNear(shooter, shooter.Reach), current ? std::optional(current->Key) : std::nullopt);
    const auto other = found ? authority_.State().TryGetLiving(*found) : std::nullopt;
    // It doesn't let a tank go for a power plant beside its way.
    return other && (canAttack || combat_.UrgencyOf(shooter, *other) <= urgency) && !IsPassedBy(shooter, *other)
               ? other
               : std::nullopt;
}

bool UnitCombat::IsPassedBy(const Shooter& shooter, const EntityState& enemy) const {
    const UnitRecord* record = book_.Find(shooter.Entity.Key);
    const UnitOrder* errand = record && enemy.Key.Kind == EntityKind::Building ? record->Errand() : nullptr;
    if (!errand || combat_.UrgencyOf(shooter, enemy) != Urgency::Harmless) {
        return false;
    }
    // New troops gather, and don't attack on their own what stands far from there.
    const auto* march = errand->As<Task::AttackMove>();
    const bool isGathering = march && !march->Company && GroundDistance(march->Shown, enemy.Position) > ArrivalRadius;
    return errand->As<Task::GoBack>() || isGathering || FindHiddenGoal(shooter);
}

std::optional<EntityState> UnitCombat::FindBarrier(const EntityState& unit, const UnitRecord& record) const {
    const MatchState& state = authority_.State();
    if (record.Journey.Barrier) {
        return state.TryGetLiving({state.MatchUid(), EntityKind::Building, *record.Journey.Barrier});
    }
    const auto* attack = record.Order->As<Task::Attack>();
    const auto target = attack ? state.TryGetLiving(attack->Target) : std::nullopt;
    if (!target) {
        return std::nullopt;
    }
    const Hull body = UnitGround::HullOf(*FactionCatalog::TryUnitFor(state, unit));
    if (body.IsAir || !HasArrived(unit.Position, ground_.Sanitize(target->Position, body, unit.Position))) {
        return std::nullopt;
    }
    // Nobody gets nearer to it: whatever stands between is packed tight.
    const auto way = GroundVector::Between(unit.Position, target->Position);
    for (double part = 0; part < 1; part += ground_.Grid().GridSize() / 2 / way.Length()) {
        const auto building = FindBuilding(state, ground_.Grid(), way.Scaled(part).From(unit.Position));
        if (building && building->Key != target->Key) {
            return building;
        }
    }
    return std::nullopt;
}

std::vector<EntityKey> UnitCombat::EnemiesNear(const Shooter& shooter, double radius) const {
    using Found = std::pair<double, EntityKey>;
    std::vector<Found> found;
    const WorldPosition& here = shooter.Entity.Position;
    const auto collect = [&](const SpatialIndex& bodies, double reach) {
        bodies.ForEachNear(here, reach, [&](const SpatialBody& body) {
            const bool isEnemy = body.Team != 0 && body.Team != shooter.Team && !IsBeingTaken(shooter, body.Key);
            const double distance = isEnemy ? GroundDistance(here, body.Position) : 0;
            if (isEnemy && distance <= reach) {
                found.emplace_back(distance, body.Key);
            }
        });
    };
    collect(crowd_.Units(), radius);
    collect(crowd_.Buildings(), radius + MaxBuildingReach);
    if (found.size() > CombatRules::MaxAcquireCandidates) {
        std::ranges::nth_element(found, found.begin() + CombatRules::MaxAcquireCandidates);
        found.resize(CombatRules::MaxAcquireCandidates);
    }
    std::vector<EntityKey> enemies;
    enemies.reserve(found.size());
    for (const Found& enemy : found) {
        enemies.push_back(enemy.second);
    }
    return enemies;
}

/// From a building's middle to its side, as ranges count it.
double UnitCombat::EdgeOf(const EntityState& entity) const {
    const BuildingDefinition* building =
        entity.Key.Kind == EntityKind::Building
            ? FactionCatalog::TryBuildingFor(authority_.State(), entity.Owner, entity.DefinitionId)
            : nullptr;
    return building ? building->HalfLength(authority_.State().GridSize()) : 0;
}

std::optional<EntityKey> UnitCombat::FindQuarry(const Shooter& shooter, const std::vector<EntityKey>& enemies,
                                                double radius) const {
    std::optional<std::tuple<Urgency, double, EntityKey>> best;
    for (const EntityKey& key : enemies) {
        const auto enemy = authority_.State().TryGetLiving(key);
        const double gap =
            enemy ? std::max(0.0, GroundDistance(shooter.Entity.Position, enemy->Position) - EdgeOf(*enemy)) : 0;
        if (!enemy || gap > radius) {
            continue;
        }
        const std::tuple choice{combat_.UrgencyOf(shooter, *enemy), gap, key};
        if ((!best || choice < *best) && std::get<Urgency>(choice) != Urgency::None &&
            combat_.CanTarget(shooter, *enemy) && !(IsTruck(*enemy) && WouldHarmComrades(shooter, key))) {
            best = choice;
        }
    }
    return best ? std::optional(std::get<EntityKey>(*best)) : std::nullopt;
}

std::optional<EntityKey> UnitCombat::FindAssailant(const Shooter& shooter, bool isShooting, double now) const {
    std::vector<EntityKey> assailants = pursuits_.FindAssailants(shooter, now);
    if (isShooting) {
        std::erase_if(assailants, [&](const EntityKey& key) {
            const auto enemy = authority_.State().TryGetLiving(key);
            return !enemy || combat_.OnlyScratches(shooter, *enemy);
        });
    }
    return FindQuarry(shooter, assailants);
}

bool UnitCombat::IsMoreUrgent(const Shooter& shooter, const EntityState& enemy, const EntityKey& current) const {
    const auto target = authority_.State().TryGetLiving(current);
    return !target || combat_.UrgencyOf(shooter, enemy) < combat_.UrgencyOf(shooter, *target);
}

}  // namespace Ordovan::Rules
