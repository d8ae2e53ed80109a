#include "Rules/Orders/Fighting/Pursuits.h"

#include <algorithm>

#include "Match/Entities/GroundVector.h"
#include "Rules/Orders/Marching/Company.h"
#include "Rules/Orders/Marching/WayFinder.h"
#include "Rules/Orders/Tasks/MayLeave.h"

namespace Ordovan::Rules {
namespace {

/// How far from its post a unit goes after an enemy whom nobody has told it to attack, and for how many seconds it then
/// lets others go.
constexpr double LongestPursuit = 48;
/// The same for fighters when aircraft attack: they are there in a moment. And for an engineer who comes to take a
/// building.
constexpr double LongestInterception = 120;
constexpr double RestFromPursuits = 10;
constexpr double BaseRadius = 128;
/// As far as artillery shoots, from the middle of a large building.
constexpr double LongestShot = 64;
/// Against no more than these, only as many go as shoot one down within a moment.
constexpr std::size_t FewAssailants = 2;
/// All who stand so near to the building that an engineer comes for shoot at him: they have no more than a moment.
constexpr double GuardRadius = 50;
/// Whoever is so near to an enemy has come with him.
constexpr double CompanionRadius = 24;
/// Whoever has nothing else to do goes to others' fights only with so much of its health.
constexpr double FitToHelp = 0.5;
/// Whoever goes back to a place so near to its post has been standing there.
constexpr double AtPost = 4;
/// Whoever reaches farther than a unit and is so near to reaching it will shoot in a moment: by then it's too late.
constexpr double Headstart = 24;
/// No gun reaches farther than that and this.
constexpr double FarthestGun = 68;
constexpr double AmpleSeconds = 2.5;
/// The same for one who can't shoot, and for an engineer who comes to take a building.
constexpr double AmpleForHarmless = 4;
constexpr double AmpleForEngineer = 1.5;

bool Flies(const EntityState& unit) {
    return UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsAir);
}

bool IsFighter(const EntityState& unit) {
    return Flies(unit) && UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::HuntsAircraft);
}

/// From how far away a unit comes to who attacks its side. Idle ones come farther for the base.
double HelpRadius(const Shooter& shooter, bool isForBase = false) {
    return isForBase ? BaseRadius : LongestPursuit + shooter.Weapon.Range;
}

/// It is idle, on its way back to where it was, or ready for an attack that others aren't ready for.
bool IsStandingBy(const EntityKey& unit, const WorldPosition& here, const OrderBook& book) {
    const UnitOrder* order = book.OrderOf(unit);
    return book.IsIdle(unit) || order->As<Task::GoBack>() || (order->Company && order->Company->AwaitsRepair(here));
}

}  // namespace

std::vector<EntityKey> Pursuits::FindAssailants(const Shooter& shooter) const {
    std::vector<EntityKey> assailants = AssailantsAround(shooter);
    const bool areFew = assailants.size() <= FewAssailants;
    const auto current = book_.TargetOf(shooter.Entity.Key);
    const bool isWaiting = current && assaults_.IsAwaited(*current);
    std::erase_if(assailants, [&](const EntityKey& attacker) {
        return CanBeAvoided(attacker, shooter) || (isWaiting && assaults_.IsAwaited(attacker)) ||
               StaysOut(shooter.Entity, attacker) || (areFew && IsLeftToOthers(shooter, attacker));
    });
    return assailants;
}

std::vector<EntityKey> Pursuits::AssailantsAround(const Shooter& shooter) const {
    const WorldPosition& here = shooter.Entity.Position;
    std::vector<EntityKey> assailants = assaults_.Near(here, HelpRadius(shooter), shooter.Team);
    if (assailants.empty() && IsFighter(shooter.Entity)) {
        assailants = assaults_.Near(here, LongestInterception, shooter.Team);
        std::erase_if(assailants, [this](const EntityKey& attacker) {
            const auto enemy = state_.TryGetLiving(attacker);
            return !enemy || !Flies(*enemy);
        });
    }
    if (assailants.empty() && IsStandingBy(shooter.Entity.Key, here, book_) && !assaults_.AreMany()) {
        // Guns reach far: whoever shoots at somebody near is everybody's business there.
        const Shooter atPost = AtHome(shooter);
        assailants = assaults_.Near(atPost.Entity.Position, BaseRadius + LongestShot, shooter.Team);
        std::erase_if(assailants, [&](const EntityKey& attacker) { return !IsInReach(atPost, attacker); });
        if (assailants.empty()) {
            assailants = FindSharpshooters(shooter);
        }
    }
    return assailants;
}

bool Pursuits::CanBeAvoided(const EntityKey& attacker, const Shooter& shooter) const {
    // Whoever fires at the base out of a house doesn't defend anything.
    const bool isDefence =
        attacker.Kind == EntityKind::Building || (hooks_.IsGarrisoned(attacker) && !assaults_.IsOnBase(attacker));
    const auto defence = isDefence ? combat_.TryShooter(attacker) : std::nullopt;
    return isDefence && !(defence && combat_.CanAttack(*defence, shooter.Entity) &&
                          combat_.CanAttack(*defence, AtHome(shooter).Entity));
}

Shooter Pursuits::AtHome(Shooter shooter) const {
    shooter.Entity.Position = book_.HomeOf(shooter.Entity);
    return shooter;
}

bool Pursuits::IsInReach(const Shooter& shooter, const EntityKey& attacker) const {
    const auto scene = assaults_.SceneOf(attacker);
    return scene &&
           GroundDistance(*scene, shooter.Entity.Position) <= HelpRadius(shooter, assaults_.IsOnBase(attacker));
}

bool Pursuits::StaysOut(EntityState unit, const EntityKey& attacker) const {
    const UnitRecord* record = book_.Find(unit.Key);
    const bool isSentToFight = record && record->IsOnWatch();
    const double fit = hooks_.IsHelped(unit.Key) ? 1 : FitToHelp;
    if (unit.HitPoints >= fit * unit.MaxHitPoints || !IsStandingBy(unit.Key, unit.Position, book_) || isSentToFight ||
        assaults_.IsOnBase(attacker)) {
        return false;
    }
    const auto enemy = combat_.TryShooter(attacker);
    unit.Position = book_.HomeOf(unit);
    return enemy && !combat_.CanAttack(*enemy, unit);
}

std::vector<EntityKey> Pursuits::FindSharpshooters(const Shooter& shooter) const {
    const WorldPosition& here = shooter.Entity.Position;
    std::vector<EntityKey> found;
    const auto add = [&](const EntityKey& key, double headstart) {
        const auto enemy = combat_.TryShooter(key);
        if (enemy && enemy->Reach > shooter.Reach && !Flies(enemy->Entity) &&
            combat_.CanAttack(*enemy, shooter.Entity, headstart)) {
            found.push_back(key);
        }
    };
    crowd_.Units().ForEachNear(here, FarthestGun, [&](const SpatialBody& body) {
        if (body.Team != 0 && body.Team != shooter.Team) {
            add(body.Key, Headstart);
        }
    });
    if (found.empty()) {
        // Comrades nearer to one have set out: alone they would fall one by one.
        crowd_.Units().ForEachNear(here, CompanionRadius, [&](const SpatialBody& body) {
            const auto target = body.Team == shooter.Team ? book_.TargetOf(body.Key) : std::nullopt;
            if (target && std::ranges::find(found, *target) == found.end()) {
                add(*target, Headstart + CompanionRadius);
            }
        });
    }
    return found;
}

bool Pursuits::IsFightNear(const Shooter& shooter) const {
    const double radius = HelpRadius(shooter);
    const WorldPosition& here = shooter.Entity.Position;
    const WorldPosition post = book_.HomeOf(shooter.Entity);
    const bool isNeededAtPost =
        GroundDistance(here, post) > radius && !assaults_.Near(post, radius, shooter.Team).empty();
    // Whoever stays near a tower only helps that.
    const auto isFighting = [&](const EntityKey& attacker) {
        const auto enemy = state_.TryGetLiving(attacker);
        return enemy && attacker.Kind == EntityKind::Unit && !hooks_.IsGarrisoned(attacker) &&
               !assaults_.IsAwaited(attacker) && combat_.CanTarget(shooter, *enemy);
    };
    return !isNeededAtPost && IsFree(shooter.Entity.Key) &&
           std::ranges::any_of(assaults_.Near(here, radius, shooter.Team), isFighting);
}

bool Pursuits::CanDriveOff(const Shooter& enemy, const EntityState& victim) const {
    const int team = state_.TeamOf(victim.Owner);
    double advantage = 0;
    crowd_.Units().ForEachNear(victim.Position, BaseRadius, [&](const SpatialBody& body) {
        const auto fighter = body.Team != 0 ? combat_.TryShooter(body.Key) : std::nullopt;
        if (!fighter) {
            return;
        }
        const double cost = UnitDefinitions::Get(fighter->Entity.DefinitionId).Cost;
        const bool comes =
            book_.TargetOf(body.Key) || (IsStandingBy(body.Key, body.Position, book_) && IsFree(body.Key));
        if (body.Team != team) {
            advantage -= hooks_.IsInSight(team, body.Position) ? cost : 0;
        } else if (comes && combat_.CanTarget(*fighter, enemy.Entity) &&
                   !combat_.OnlyScratches(*fighter, enemy.Entity)) {
            advantage += cost;
        }
    });
    return advantage >= 0;
}

bool Pursuits::IsFree(const EntityKey& unit) const {
    const UnitRecord* record = book_.Find(unit);
    if ((record && state_.Now() < record->NextChase) || !MayLeave(unit, Urge::Fight, book_, hooks_)) {
        return false;
    }
    const auto current = book_.TargetOf(unit);
    const auto target = current ? state_.TryGetLiving(*current) : std::nullopt;
    const auto shooter = target ? combat_.TryShooter(unit) : std::nullopt;
    return !shooter || CanWait(*shooter, *target);
}

bool Pursuits::CanWait(const Shooter& shooter, const EntityState& enemy) const {
    const auto canFireBack = [&] {
        const auto threat = combat_.TryShooter(enemy);
        return threat && combat_.CouldTarget(*threat, shooter.Entity);
    };
    return combat_.UrgencyOf(shooter, enemy) >= Urgency::Harmless || (Flies(shooter.Entity) && !canFireBack());
}

bool Pursuits::IsLeftToOthers(const Shooter& shooter, const EntityKey& enemy) const {
    const auto target = state_.TryGetLiving(enemy);
    if (!target) {
        return true;
    }
    const WorldPosition place = assaults_.PlaceOf(*target);
    const bool isAwaited = assaults_.IsAwaited(enemy);
    if (isAwaited && GroundDistance(shooter.Entity.Position, place) <= GuardRadius) {
        return false;
    }
    const Fight fight{*target, place, assaults_.SceneOf(enemy).value_or(place), assaults_.IsOnBase(enemy)};
    // So many fall before they are near enough to fire.
    double losses = 0;
    double companions = 0;
    const int team = state_.TeamOf(target->Owner);
    crowd_.Units().ForEachNear(target->Position, CompanionRadius, [&](const SpatialBody& body) {
        const auto threat = body.Team == team ? combat_.TryShooter(body.Key) : std::nullopt;
        if (threat) {
            losses += LossesOnTheWay(shooter, *threat);
            ++companions;
        }
    });
    const double crowd = std::max(1.0, companions / FewAssailants);
    const double enough = crowd / (isAwaited                     ? AmpleForEngineer
                                   : combat_.TryShooter(*target) ? AmpleSeconds
                                                                 : AmpleForHarmless);
    // What part of the enemy the others shoot down in a second.
    double strength = 0;
    const double distance = GroundDistance(shooter.Entity.Position, target->Position);
    return crowd_.Units().AnyNear(target->Position, distance, [&](const SpatialBody& body) {
        const bool isNearer = body.Team == shooter.Team && GroundDistance(body.Position, target->Position) < distance;
        if (const auto comrade = isNearer ? TryHelper(body, fight) : std::nullopt) {
            const double lost = std::min(losses, 1.0);
            losses -= lost;
            strength += (1 - lost) / combat_.SecondsToKill(*comrade, *target);
        }
        return strength >= enough;
    });
}

std::optional<Shooter> Pursuits::TryHelper(const SpatialBody& comrade, const Fight& fight) const {
    const EntityKey& enemy = fight.Enemy.Key;
    const bool isOnIt = book_.TargetOf(comrade.Key) == enemy;
    const auto helper = isOnIt || IsFree(comrade.Key) ? combat_.TryShooter(comrade.Key) : std::nullopt;
    if (!helper) {
        return std::nullopt;
    }
    const bool isForBase = fight.IsForBase && (isOnIt || IsStandingBy(comrade.Key, comrade.Position, book_));
    const double way =
        std::min(GroundDistance(comrade.Position, fight.Place), GroundDistance(comrade.Position, fight.Scene));
    const bool comes = way <= HelpRadius(*helper, isForBase) && combat_.CanTarget(*helper, fight.Enemy) &&
                       (isOnIt || !StaysOut(helper->Entity, enemy));
    return comes ? helper : std::nullopt;
}

double Pursuits::LossesOnTheWay(const Shooter& shooter, const Shooter& enemy) const {
    const double distance = GroundDistance(shooter.Entity.Position, enemy.Entity.Position);
    const double way = std::min(distance, enemy.Reach) - shooter.Reach;
    const double speed = UnitDefinitions::Get(shooter.Entity.DefinitionId).Speed;
    // The first shot falls at once.
    return way > 0 ? (way / speed + enemy.Weapon.Rate) / combat_.SecondsToKill(enemy, shooter.Entity) : 0;
}

bool Pursuits::IsLure(const UnitRecord& record, const EntityState& enemy) const {
    const auto& post = std::get<Task::Attack>(record.Order->Task).Post;
    // None where it has something to do at once, such as to unload.
    const auto next = record.Next.empty() ? std::nullopt : record.Next.front().TargetPos;
    if (!next || GroundDistance(*next, *post) > AtPost) {
        return false;
    }
    std::size_t companions = 0;
    const int team = state_.TeamOf(enemy.Owner);
    crowd_.Units().ForEachNear(enemy.Position, CompanionRadius,
                               [&](const SpatialBody& body) { companions += body.Team == team ? 1 : 0; });
    return companions <= FewAssailants;
}

bool Pursuits::StaysNear(UnitRecord& record, const Shooter& shooter) const {
    const EntityState& unit = shooter.Entity;
    auto& attack = std::get<Task::Attack>(record.Order->Task);
    const auto enemy = state_.TryGetLiving(attack.Target);
    const bool goesFar = assaults_.IsAwaited(attack.Target) || (IsFighter(unit) && enemy && Flies(*enemy));
    const double longest = goesFar ? LongestInterception : LongestPursuit;
    const auto isNear = [&](const WorldPosition& place) { return GroundDistance(unit.Position, place) <= longest; };
    const auto fight = assaults_.SceneOf(attack.Target);
    const bool hasLeft = enemy && attack.Scene && GroundDistance(enemy->Position, *attack.Scene) > longest;
    if (fight || hasLeft || !assaults_.Near(*attack.Post, HelpRadius(shooter), shooter.Team).empty()) {
        attack.Scene = fight;
    }
    const auto& scene = attack.Scene;
    const auto leadsTo = [&](const WorldPosition& place) {
        return GroundDistance(*attack.Post, unit.Position) + GroundDistance(unit.Position, place) <=
               GroundDistance(*attack.Post, place) + std::max(longest, WayFinder::LongestDetour);
    };
    // Whoever fires at a large building may stand on the far side of it.
    const bool isAtScene = scene && enemy && GroundDistance(enemy->Position, *scene) <= longest;
    const bool isOnItsWay = scene && (leadsTo(*scene) || (isAtScene && leadsTo(enemy->Position)));
    if (!isNear(*attack.Post) && !(scene && isNear(*scene)) && !isOnItsWay) {
        record.NextChase = state_.Now() + RestFromPursuits;
    }
    return record.Stance == UnitStance::Aggressive && state_.Now() >= record.NextChase;
}

bool Pursuits::GivesUp(UnitRecord& record, const Shooter& shooter) const {
    const auto& attack = std::get<Task::Attack>(record.Order->Task);
    if (!attack.IsAutomatic()) {
        // Whoever comes nearer can be met.
        const WorldPosition& here = shooter.Entity.Position;
        return attack.FoundAt && attack.LastSeen &&
               GroundDistance(*attack.FoundAt, *attack.LastSeen) > HelpRadius(shooter) &&
               GroundDistance(here, *attack.LastSeen) > GroundDistance(here, *attack.FoundAt);
    }
    const auto enemy = state_.TryGetLiving(attack.Target);
    // Nobody comes all the way to turn back in sight of the fight.
    const bool hasSetOut = GroundDistance(*attack.Post, shooter.Entity.Position) > CompanionRadius;
    const bool isOthersWork = !hasSetOut && enemy && IsLure(record, *enemy) && IsLeftToOthers(shooter, attack.Target);
    return isOthersWork || !StaysNear(record, shooter);
}

bool Pursuits::FollowsClosely(UnitRecord& record, const Shooter& shooter, const EntityState& enemy) const {
    if (!std::get<Task::Attack>(record.Order->Task).IsAutomatic() || shooter.Weapon.MinRange > 0) {
        return false;
    }
    const auto isBackingOff = [&] {
        const UnitRecord* course = book_.Find(enemy.Key);
        const auto threat = course && course->IsMoving() ? combat_.TryShooter(enemy) : std::nullopt;
        const auto way = GroundVector::Between(shooter.Entity.Position, enemy.Position);
        return threat && threat->Reach > shooter.Reach && GroundVector::Facing(enemy.HeadingRadians).Dot(way) > 0;
    };
    return (assaults_.IsAwaited(enemy.Key) || isBackingOff()) && !GivesUp(record, shooter);
}

}  // namespace Ordovan::Rules
