/*
 * Decides when a unit leaves its post because of enemies it can't answer, where it hides and when
 * that ends. TryEscape serves a fighter shot at by a building it can't outlast and hands over to
 * Consider, which either ends a cover that is over or gathers threats, looks for a shelter and
 * writes a Task::TakeCover order into the order book. That order carries an enemy, the post and a
 * deadline, which IsOver reads back on later calls. The public FindShelter and FindThreats only
 * answer questions and change no orders.
 */
#include "Rules/Orders/Fighting/Withdrawal.h"

#include <algorithm>

#include "Match/Map/FindAround.h"
#include "Rules/Orders/Fighting/Pursuits.h"
#include "Rules/Orders/Tasks/MayLeave.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// No weapon reaches farther, whoever fires it from wherever.
constexpr double FarthestReach = 64;
/// So far beyond the reach of its weapon nobody hits the unit after a step forward.
constexpr double Margin = 6;
/// Whoever is so near fights beside the unit.
constexpr double ComradesRadius = 24;
constexpr int SearchCells = 7;
constexpr double FarthestFromPost = 60;
/// After so many seconds it tries whether it can hold its post again.
constexpr double LongestAbsence = 60;

// Takes the unit by value, so that a rule can be asked about it as if it stood elsewhere while the
// caller's state keeps the real position.
EntityState At(EntityState unit, const WorldPosition& place) {
    unit.Position = place;
    return unit;
}

}  // namespace

bool Withdrawal::TryEscape(const Shooter& shooter) {
    const EntityKey& unit = shooter.Entity.Key;
    const auto attacker = assaults_.AttackerOf(unit);
    const auto enemy =
        attacker && attacker->Kind == EntityKind::Building ? combat_.TryShooter(*attacker) : std::nullopt;
    const UnitOrder* errand = book_.ErrandOf(unit);
    // Going back to its post or hiding already doesn't hold the unit here; any other errand does.
    const bool isBusy = errand && !errand->As<Task::GoBack>() && !errand->As<Task::TakeCover>();
    if (!enemy || isBusy || !MayLeave(unit, Urge::Danger, book_, hooks_) ||
        !combat_.CanAttack(*enemy, shooter.Entity) || !IsOutgunned(shooter, *enemy)) {
        return false;
    }
    // Consider looks for no threats while the unit carries out Task::Attack, so the target has to
    // be given up first.
    if (book_.TargetOf(unit)) {
        book_.Finish(unit);
    }
    Consider(shooter.Entity, shooter);
    // Consider may find no shelter, or end a cover instead, so the order book is asked what the
    // unit does now.
    return book_.Doing<Task::TakeCover>(unit) != nullptr;
}

bool Withdrawal::IsOutgunned(const Shooter& shooter, const Shooter& enemy) const {
    const bool flies = UnitDefinitions::Has(shooter.Entity.DefinitionId, &UnitDefinition::IsAir);
    if (enemy.Entity.Key.Kind != EntityKind::Building || !(flies || combat_.OnlyScratches(shooter, enemy.Entity))) {
        return false;
    }
    // With n comrades the kill takes T / n seconds and they last n * t, so they lose when T > n *
    // n * t. If the defence needs 5 seconds for this unit and three are counted, it leaves only
    // when it alone would need more than 45 seconds.
    double comrades = 0;
    crowd_.Units().ForEachNear(shooter.Entity.Position, ComradesRadius,
                               [&](const SpatialBody& body) { comrades += body.Team == shooter.Team ? 1 : 0; });
    // Twice as many need half as long, and live twice as long.
    return combat_.SecondsToKill(shooter, enemy.Entity) >
           comrades * comrades * combat_.SecondsToKill(enemy, shooter.Entity);
}

void Withdrawal::Consider(const EntityState& unit, const std::optional<Shooter>& shooter) {
    const auto* cover = book_.Doing<Task::TakeCover>(unit.Key);
    if (cover && IsOver(*cover, unit)) {
        // Once the deadline has passed for a defence, the order queued next is taken out, and that
        // must happen before Finish moves on. When the cover ends earlier, the queue stays as it
        // is.
        const bool isDefence = cover->From.Kind == EntityKind::Building || hooks_.IsGarrisoned(cover->From);
        if (state_.Now() >= cover->Until && isDefence) {
            // Those don't leave: whoever came back to them each minute would soon be dead.
            book_.Find(unit.Key)->Next.pop_front();
        }
        return book_.Finish(unit.Key);
    }
    // Whoever goes for an enemy by himself knows what to do. Harvesters look after themselves.
    const std::vector<Shooter> threats =
        book_.Doing<Task::Attack>(unit.Key) ? std::vector<Shooter>() : FindUnanswerable(unit, shooter);
    if (threats.empty() || !MayLeave(unit.Key, Urge::Danger, book_, hooks_) ||
        UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsHarvester)) {
        return;
    }
    const auto shelter = FindShelter(unit, threats);
    if (!shelter) {
        return;
    }
    // Only the first threat is remembered, and IsOver later asks about that one alone. An order
    // given at second 100 lasts until second 160 at most.
    const UnitOrder leave{
        Task::TakeCover{threats.front().Entity.Key, book_.HomeOf(unit), state_.Now() + LongestAbsence}, *shelter};
    // A unit that is in cover already gets its order changed instead of being turned aside a
    // second time.
    LeaveForNow(unit.Key, book_, hooks_, [&] { cover ? book_.Change(unit.Key, leave) : book_.TurnAside(unit, leave); });
}

std::vector<Shooter> Withdrawal::FindUnanswerable(const EntityState& unit,
                                                  const std::optional<Shooter>& shooter) const {
    const UnitRecord* record = book_.Find(unit.Key);
    // It has just tried to get at them. Others only mind who aims at them.
    const bool foundNoWay = shooter && record && state_.Now() < record->NextChase;
    std::vector<EntityKey> attackers;
    // After a chase that led nowhere, every attacker of its side within 64 matters, not just the
    // one who aims at this unit.
    if (foundNoWay) {
        attackers = assaults_.Near(unit.Position, FarthestReach, shooter->Team);
    } else if (const auto attacker = assaults_.AttackerOf(unit.Key)) {
        attackers.push_back(*attacker);
    }
    std::vector<Shooter> threats = FindShooters(unit, attackers);
    // An armed unit drops those it can target, finds worth shooting at and isn't outgunned by.
    // Nothing is dropped for an unarmed unit or after a vain chase.
    std::erase_if(threats, [&](const Shooter& enemy) {
        return !foundNoWay && shooter && combat_.CanTarget(*shooter, enemy.Entity) &&
               combat_.UrgencyOf(*shooter, enemy.Entity) != Urgency::None && !IsOutgunned(*shooter, enemy);
    });
    return threats;
}

std::vector<Shooter> Withdrawal::FindShooters(const EntityState& unit, const std::vector<EntityKey>& attackers) const {
    std::vector<Shooter> shooters;
    for (const EntityKey& key : attackers) {
        const auto enemy = combat_.TryShooter(key);
        // Nobody outruns an aircraft.
        if (enemy && !UnitDefinitions::Has(enemy->Entity.DefinitionId, &UnitDefinition::IsAir) &&
            combat_.CanAttack(*enemy, unit)) {
            shooters.push_back(*enemy);
        }
    }
    return shooters;
}

std::optional<WorldPosition> Withdrawal::FindShelter(const EntityState& unit) const {
    const std::vector<Shooter> shooters =
        FindShooters(unit, assaults_.Near(unit.Position, FarthestReach, state_.TeamOf(unit.Owner)));
    if (shooters.empty()) {
        return std::nullopt;
    }
    // A copy, since the second try below needs the plain reaches. A shelter beyond the scaled
    // reach is preferred; failing that, one beyond the real reach will do.
    std::vector<Shooter> hunters = shooters;
    for (Shooter& hunter : hunters) {
        hunter.Reach *= Pursuits::AcquisitionFactor;
    }
    const auto farther = FindShelter(unit, hunters);
    return farther ? farther : FindShelter(unit, shooters);
}

std::optional<std::vector<Shooter>> Withdrawal::FindThreats(const EntityState& unit, double nearly) const {
    const int team = state_.TeamOf(unit.Owner);
    // No value means that nobody can tell; an empty list means that the place is seen and no
    // threat was found.
    if (!hooks_.IsInSight(team, unit.Position)) {
        return std::nullopt;
    }
    std::vector<Shooter> threats;
    const auto look = [&](const SpatialBody& body) {
        // Team 0 is nobody's enemy.
        const bool isEnemy = body.Team != 0 && body.Team != team;
        const auto enemy = isEnemy ? combat_.TryShooter(body.Key) : std::nullopt;
        if (enemy && hooks_.IsInSight(team, enemy->Entity.Position) && combat_.CanAttack(*enemy, unit, nearly)) {
            threats.push_back(*enemy);
        }
    };
    crowd_.Units().ForEachNear(unit.Position, FarthestReach, look);
    crowd_.Buildings().ForEachNear(unit.Position, FarthestReach, look);
    return threats;
}

bool Withdrawal::IsOver(const Task::TakeCover& cover, const EntityState& unit) const {
    auto enemy = combat_.TryShooter(cover.From);
    if (enemy) {
        // Artillery backs off from whoever comes too near.
        enemy->Weapon.MinRange = 0;
    }
    // The question is asked for the post, not for where the unit hides now, or the cover would end
    // as soon as it worked.
    return state_.Now() >= cover.Until || !enemy || !combat_.CanAttack(*enemy, At(unit, cover.Post), Distrust);
}

std::optional<WorldPosition> Withdrawal::FindShelter(const EntityState& unit,
                                                     const std::vector<Shooter>& threats) const {
    const OccupancyGrid& grid = ground_.Grid();
    const UnitDefinition& definition = UnitDefinitions::Get(unit.DefinitionId);
    const WorldPosition post = book_.HomeOf(unit);
    Hull body = UnitGround::HullOf(definition);
    body.Avoids.Crystal = definition.IsPoisonedByCrystal();
    // A threat with a reach of 40 rules out places nearer than 46; one at exactly 46 passes.
    const auto isOutOfReach = [&](const WorldPosition& place) {
        return std::ranges::none_of(threats, [&](const Shooter& threat) {
            return GroundDistance(place, threat.Entity.Position) < threat.Reach + Margin;
        });
    };
    std::optional<WorldPosition> nearest;
    const auto from = grid.WorldToCell(unit.Position);
    const auto compare = [&](CellCoordinate cell) {
        const auto place = grid.CellToWorld(cell);
        // The distance is limited from the post but compared from the unit, so repeated flights
        // don't carry it ever farther away. The bridge and the clear way are checked last, only
        // for a place that would beat the best so far.
        if (place && GroundDistance(*place, post) <= FarthestFromPost && isOutOfReach(*place) &&
            (!nearest || GroundDistance(*place, unit.Position) < GroundDistance(*nearest, unit.Position)) &&
            !hooks_.IsOnBridge(*place) && ground_.IsClear(unit.Position, *place, body)) {
            nearest = place;
        }
        // No cell is accepted outright, as a later one may be nearer; the result is kept in
        // `nearest`.
        return false;
    };
    // A unit outside the grid has no cell to search from and gets no shelter.
    if (from) {
        FindAround(*from, 1, SearchCells, compare);
    }
    return nearest;
}

}  // namespace Ordovan::Rules
