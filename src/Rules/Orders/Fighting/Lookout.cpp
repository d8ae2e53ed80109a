/*
 * Chooses whom a fighter shoots at or goes for. EnemiesNear gathers candidates from the crowd;
 * FindTarget lets the combat rules pick among them, while FindQuarry ranks them by urgency and gap
 * and so also serves for enemies out of reach. FindFight joins these searches for a unit looking
 * for a fight, and then may turn the result down because it would hold up the unit's errand. The
 * only state kept here is the list of claimed buildings, which ForgetTakeovers has to clear
 * regularly.
 */
#include "Rules/Orders/Fighting/Lookout.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "Rules/Orders/Marching/Company.h"
#include "Rules/Orders/Tasks/FindBuilding.h"

namespace Ordovan::Rules {
namespace {

/// Dogs, who have to touch their enemies, go for them from here, also on their way to a fight.
constexpr double LeastLookout = 20;
/// Whoever has been sent somewhere to fight looks so far around there for buildings that are left, also behind thick
/// walls.
constexpr double ArrivalRadius = 40;
/// Whoever is so near to where somebody was attacked has come with him.
constexpr double CompanionRadius = 24;
/// Half the longest side of the largest building: bodies are found by their middle, ranges count to their edge.
constexpr double MaxBuildingReach = 24;
/// So far from its middle a field of blue crystal harms whoever is there when it blows up, and a truck its enemies.
constexpr double BlastRadius = 24;
/// In seconds: nobody falls behind his army for a building that takes longer.
constexpr double LongestStop = 60;
/// The same for those who together hardly hurt a harvester beside their way.
constexpr double LongestHunt = 30;
/// For how long a building is spared after an engineer has claimed it.
constexpr double TakeoverSeconds = 1;

bool IsTruck(const EntityState& enemy) {
    return UnitDefinitions::Has(enemy.DefinitionId, &UnitDefinition::IsSupplyTruck);
}

}  // namespace

// A new claim replaces the same team's older one on the building, so the list holds one entry for
// each pair and the second starts afresh.
void Lookout::NoteTakeover(const EntityKey& building, int team) {
    std::erase_if(takeovers_,
                  [&](const Takeover& takeover) { return takeover.Building == building && takeover.Team == team; });
    takeovers_.push_back({building, team, state_.Now() + TakeoverSeconds});
}

void Lookout::ForgetTakeovers() {
    std::erase_if(takeovers_, [this](const Takeover& takeover) { return takeover.Until <= state_.Now(); });
}

// Claims count until ForgetTakeovers removes them, as the time isn't looked at here. Those of
// other teams don't matter to the shooter.
bool Lookout::IsBeingTaken(const Shooter& shooter, const EntityKey& building) const {
    return std::ranges::any_of(takeovers_, [&](const Takeover& takeover) {
        return takeover.Building == building && takeover.Team == shooter.Team;
    });
}

// Looks in reach first, then for somebody to go after, then for whoever attacks comrades. The last
// checks can only reject: if they do, the unit gets nobody, not the second best.
std::optional<EntityState> Lookout::FindFight(const Shooter& shooter) const {
    const UnitRecord* record = book_.Find(shooter.Entity.Key);
    if (record && record->HoldsFire()) {
        return std::nullopt;
    }
    const bool isFree = pursuits_.IsFree(shooter.Entity.Key);
    const double lookout = std::max(shooter.Reach, shooter.Weapon.Range * Pursuits::AcquisitionFactor);
    // A free unit with an order chases only if its lookout is below 20: with 15 it searches up to
    // 20, with 60 it takes only whom it reaches. Without an order, the one with 60 searches the
    // full 60.
    const bool chases = isFree && (!record || !record->Order || lookout < LeastLookout);
    const double radius = chases ? std::max(lookout, LeastLookout) : shooter.Reach;
    const std::vector<EntityKey> enemies = EnemiesNear(shooter, radius);
    auto enemy = FindTarget(shooter, enemies);
    if (!enemy && chases) {
        enemy = FindQuarry(shooter, enemies, radius);
    } else if (!enemy && isFree && record && record->IsOnWatch()) {
        // Whoever is on watch and found nobody looks farther, but for buildings alone.
        std::vector<EntityKey> left = EnemiesNear(shooter, ArrivalRadius);
        std::erase_if(left, [](const EntityKey& key) { return key.Kind != EntityKind::Building; });
        enemy = FindQuarry(shooter, left, ArrivalRadius);
    }
    if (isFree && (!enemy || pursuits_.CanWait(shooter, *enemy))) {
        // Comrades need help, also beside a power plant.
        const auto assailant = FindAssailant(shooter, enemy);
        // An assailant replaces the enemy only if there is one; otherwise the first choice stands.
        enemy = assailant ? assailant : enemy;
    }
    const bool isWorthIt =
        enemy && !IsPassedBy(shooter, *enemy) && !IsLeftAlone(shooter, *enemy) && !WouldDetain(shooter, *enemy);
    return isWorthIt ? enemy : std::nullopt;
}

// Takes only whom the shooter reaches from where it stands; `before` goes to the combat rules as
// its current target.
std::optional<EntityState> Lookout::FindInReach(const Shooter& shooter, const std::optional<EntityKey>& before) const {
    return FindTarget(shooter, EnemiesNear(shooter, shooter.Reach), before);
}

std::optional<EntityState> Lookout::FindAhead(const Shooter& shooter, const GroundVector& way) const {
    std::vector<EntityKey> enemies = EnemiesNear(shooter, shooter.Reach);
    // Nobody fires back at pursuers while he runs. Others may have shot somebody dead a moment ago.
    std::erase_if(enemies, [&](const EntityKey& key) {
        // A negative product means that the enemy lies behind the direction of the way. One
        // exactly to the side gives 0 and stays.
        const auto enemy = state_.TryGetLiving(key);
        return !enemy || way.Dot(GroundVector::Between(shooter.Entity.Position, enemy->Position)) < 0;
    });
    const auto enemy = FindTarget(shooter, enemies);
    // Lower urgency values come first, so this lets through only what matters more than harmless
    // targets.
    return enemy && combat_.UrgencyOf(shooter, *enemy) < Urgency::Harmless ? enemy : std::nullopt;
}

std::optional<EntityState> Lookout::FindMoreUrgent(const Shooter& shooter, const std::optional<EntityState>& current,
                                                   bool canAttack) const {
    const Urgency urgency = current ? combat_.UrgencyOf(shooter, *current) : Urgency::None;
    // Nothing ranks before a foremost target, so there is no need to search while it can be
    // attacked.
    if (canAttack && urgency == Urgency::Foremost) {
        return std::nullopt;
    }
    const auto other = FindInReach(shooter, current ? std::optional(current->Key) : std::nullopt);
    // It doesn't let a tank go for a power plant beside its way.
    return other && (canAttack || combat_.UrgencyOf(shooter, *other) <= urgency) && !IsPassedBy(shooter, *other)
               ? other
               : std::nullopt;
}

std::optional<EntityState> Lookout::FindRival(const Shooter& shooter, const EntityState& target) const {
    // The unit needs a record with an order here, since both are read without a check.
    const UnitRecord& record = *book_.Find(shooter.Entity.Key);
    const Company* company = record.Order->Company.get();
    const auto isDangerous = [&](const EntityKey& comrade) {
        const auto fighter = combat_.TryShooter(comrade);
        return fighter && combat_.CouldTarget(*fighter, target) && !combat_.OnlyScratches(*fighter, target);
    };
    // A unit whose weapon only scratches the target may turn to another, but only if a fighter of
    // its company can do real harm to the target. Otherwise nobody would be left to deal with it.
    if (!company || record.Stance == UnitStance::Standground || !combat_.OnlyScratches(shooter, target) ||
        std::ranges::none_of(company->Fighters(), isDangerous)) {
        return std::nullopt;
    }
    const auto rival = FindInReach(shooter);
    // The rival has to be strictly more urgent; one of equal rank doesn't draw the unit away.
    return rival && combat_.UrgencyOf(shooter, *rival) < combat_.UrgencyOf(shooter, target) ? rival : std::nullopt;
}

std::optional<EntityState> Lookout::FindAssailant(const Shooter& shooter,
                                                  const std::optional<EntityState>& target) const {
    std::vector<EntityKey> assailants = pursuits_.FindAssailants(shooter);
    // With a target in hand, only assailants that are strictly more urgent, and that the shooter
    // more than scratches, are worth leaving it for. Without one, all of them are considered.
    if (target) {
        const Urgency urgency = combat_.UrgencyOf(shooter, *target);
        std::erase_if(assailants, [&](const EntityKey& key) {
            const auto enemy = state_.TryGetLiving(key);
            return !enemy || combat_.OnlyScratches(shooter, *enemy) || combat_.UrgencyOf(shooter, *enemy) >= urgency;
        });
    }
    return FindQuarry(shooter, assailants);
}

std::optional<EntityState> Lookout::FindBuildingAt(const Shooter& shooter, const WorldPosition& place,
                                                   double radius) const {
    std::vector<EntityKey> buildings;
    crowd_.Buildings().ForEachNear(place, radius, [&](const SpatialBody& body) {
        // The middle of the building has to lie within the radius, unlike in EnemiesNear, which
        // allows for its size.
        if (body.Team != 0 && body.Team != shooter.Team && GroundDistance(place, body.Position) <= radius &&
            !IsBeingTaken(shooter, body.Key)) {
            buildings.push_back(body.Key);
        }
    });
    return FindQuarry(shooter, buildings);
}

std::optional<EntityState> Lookout::FindHiddenGoal(const Shooter& shooter) const {
    const UnitOrder* order = book_.ErrandOf(shooter.Entity.Key);
    // Only an attack move can have such a goal. A building that belongs to nobody, or that the
    // weapon could not target, gives none.
    const auto place = order && order->As<Task::AttackMove>() ? order->BuildingAt : std::nullopt;
    const auto building = place ? FindBuilding(state_, ground_.Grid(), *place) : std::nullopt;
    return building && state_.TeamOf(building->Owner) != 0 && combat_.CouldTarget(shooter, *building) ? building
                                                                                                      : std::nullopt;
}

bool Lookout::IsFightAt(const Shooter& shooter, const WorldPosition& place) const {
    // Whoever is already this close gets false, even if there is fighting.
    if (GroundDistance(shooter.Entity.Position, place) <= shooter.Reach + CompanionRadius) {
        return false;
    }
    // A copy is moved to the place, so that distances and gaps are measured from there and not
    // from where the unit stands.
    Shooter there = shooter;
    there.Entity.Position = place;
    std::vector<EntityKey> enemies = EnemiesNear(there, CompanionRadius);
    std::erase_if(enemies, [](const EntityKey& enemy) { return enemy.Kind == EntityKind::Building; });
    const auto enemy = FindQuarry(there, enemies);
    return enemy && combat_.UrgencyOf(shooter, *enemy) < Urgency::Harmless;
}

bool Lookout::IsLeftAlone(const Shooter& shooter, const EntityState& enemy) const {
    if (enemy.Key.Kind != EntityKind::Building) {
        return IsTruck(enemy) && WouldHarmComrades(shooter, enemy);
    }
    const UnitOrder* errand = book_.ErrandOf(shooter.Entity.Key);
    // All three have to hold: the unit is on an errand with a company, it would need more than 60
    // seconds, and its company has left it behind. While it keeps up with the others, it may shoot
    // at the building.
    return errand && errand->Company && combat_.SecondsToKill(shooter, enemy) > LongestStop &&
           errand->Company->HasLeftBehind(*book_.Find(shooter.Entity.Key), shooter.Entity.Position);
}

// The result may hold enemies beyond the shooter's reach, since buildings are found with a margin.
// Callers have to check the gap or leave that to the combat rules.
std::vector<EntityKey> Lookout::EnemiesNear(const Shooter& shooter, double radius) const {
    using Found = std::pair<double, EntityKey>;
    std::vector<Found> found;
    const WorldPosition& here = shooter.Entity.Position;
    const auto collect = [&](const SpatialIndex& bodies, double reach) {
        bodies.ForEachNear(here, reach, [&](const SpatialBody& body) {
            // Team 0 is nobody's enemy, and buildings that an engineer of the shooter's own team
            // has claimed are spared.
            const bool isEnemy = body.Team != 0 && body.Team != shooter.Team && !IsBeingTaken(shooter, body.Key);
            const double distance = isEnemy ? GroundDistance(here, body.Position) : 0;
            if (isEnemy && distance <= reach) {
                found.emplace_back(distance, body.Key);
            }
        });
    };
    collect(crowd_.Units(), radius);
    // With a radius of 30, buildings are found up to 54 away by their middle, as their edge may be
    // 24 nearer.
    collect(crowd_.Buildings(), radius + MaxBuildingReach);
    if (found.size() > CombatRules::MaxAcquireCandidates) {
        // Moves the nearest to the front without sorting them, so the list that is left is in no
        // particular order.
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

std::optional<EntityState> Lookout::FindTarget(const Shooter& shooter, const std::vector<EntityKey>& enemies,
                                               const std::optional<EntityKey>& current) const {
    const auto best = combat_.TryFindTarget(shooter, enemies, current);
    const auto target = best ? state_.TryGetLiving(*best) : std::nullopt;
    // The blast is checked for the best target alone at first. Only if comrades stand too near is
    // the list filtered and the choice made again.
    if (!target || !WouldHarmComrades(shooter, *target)) {
        return target;
    }
    std::vector<EntityKey> others = enemies;
    std::erase_if(others, [&](const EntityKey& key) {
        const auto enemy = state_.TryGetLiving(key);
        return enemy && WouldHarmComrades(shooter, *enemy);
    });
    if (const auto other = combat_.TryFindTarget(shooter, others, current)) {
        return state_.TryGetLiving(*other);
    }
    // A truck harms nobody until then.
    return IsTruck(*target) ? std::nullopt : target;
}

std::optional<EntityState> Lookout::FindQuarry(const Shooter& shooter, const std::vector<EntityKey>& enemies,
                                               double radius) const {
    std::optional<EntityState> best;
    std::tuple<Urgency, double, EntityKey> least;
    for (const EntityKey& key : enemies) {
        const auto enemy = state_.TryGetLiving(key);
        const double gap = enemy ? combat_.GapTo(shooter, *enemy) : 0;
        // The gap decides here and not the distance between the middles, so a large building may
        // count although its middle is farther away.
        if (!enemy || gap > radius) {
            continue;
        }
        // Urgency goes before the gap: a foremost enemy 30 away beats a harmless one 5 away. The
        // key settles ties, so the order of the list doesn't matter.
        const std::tuple choice{combat_.UrgencyOf(shooter, *enemy), gap, key};
        if ((!best || choice < least) && std::get<Urgency>(choice) != Urgency::None &&
            combat_.CanTarget(shooter, *enemy) && !(IsTruck(*enemy) && WouldHarmComrades(shooter, *enemy))) {
            best = enemy;
            least = choice;
        }
    }
    return best;
}

bool Lookout::WouldHarmComrades(const Shooter& shooter, const EntityState& target) const {
    // Aircraft never count, whatever lies below them. Otherwise the target has to be a truck, or
    // the weapon has to set off crystal where the target is.
    if (UnitDefinitions::Has(target.DefinitionId, &UnitDefinition::IsAir) ||
        !(IsTruck(target) ||
          hooks_.SetsOffCrystal(target.Position, CauseOf(shooter.Weapon.Type), shooter.Weapon.Splash))) {
        return false;
    }
    return crowd_.Units().AnyNear(target.Position, BlastRadius, [&](const SpatialBody& body) {
        return body.Team == shooter.Team && GroundDistance(body.Position, target.Position) <= BlastRadius;
    });
}

bool Lookout::IsPassedBy(const Shooter& shooter, const EntityState& enemy) const {
    const UnitOrder* errand = enemy.Key.Kind == EntityKind::Building ? book_.ErrandOf(shooter.Entity.Key) : nullptr;
    // This is about harmless buildings only: whatever is more urgent is never passed by, and a
    // unit without an errand passes nothing by.
    if (!errand || combat_.UrgencyOf(shooter, enemy) != Urgency::Harmless) {
        return false;
    }
    // New troops gather, and don't attack on their own what stands far from there.
    const auto* march = errand->As<Task::AttackMove>();
    // Without a company, a building more than 40 from the place shown for the march is left alone.
    const bool isGathering = march && !errand->Company && GroundDistance(march->Shown, enemy.Position) > ArrivalRadius;
    // Units on their way back pass it by too, and so do those with a hidden goal that they could
    // target.
    return errand->As<Task::GoBack>() || isGathering || FindHiddenGoal(shooter);
}

bool Lookout::WouldDetain(const Shooter& shooter, const EntityState& enemy) const {
    const UnitOrder* errand = enemy.Key.Kind == EntityKind::Unit ? book_.ErrandOf(shooter.Entity.Key) : nullptr;
    const Company* company = errand && errand->As<Task::AttackMove>() ? errand->Company.get() : nullptr;
    // The time is what this shooter would need alone, so the limit grows with the company: four
    // fighters allow 4 * 30 = 120 seconds. Within 40 of the goal nobody is held up, and the
    // harvester may be attacked.
    return company && errand->TargetPos && GroundDistance(*errand->TargetPos, enemy.Position) > ArrivalRadius &&
           combat_.OnlyScratches(shooter, enemy) && combat_.UrgencyOf(shooter, enemy) == Urgency::Harmless &&
           combat_.SecondsToKill(shooter, enemy) > LongestHunt * static_cast<double>(company->Fighters().size());
}

}  // namespace Ordovan::Rules
