#include "Rules/Orders/Marching/Escorts.h"

#include <algorithm>
#include <tuple>

#include "Rules/Orders/Marching/Company.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// Who looks after fighters stops this far behind them, and follows once they are farther ahead.
constexpr double EscortDistance = 12;
constexpr double EscortSlack = 4;
/// They don't follow so near to the reach of enemies whom they see, and get out of it.
constexpr double SafeGap = 6;
constexpr double LongestReach = 52;

}  // namespace

bool NeedsHelpOf(const EntityState& unit, const UnitDefinition& helper) {
    const bool isSoldier = UnitDefinitions::Get(unit.DefinitionId).Category == UnitCategory::Infantry;
    return unit.HitPoints < unit.MaxHitPoints && (isSoldier ? helper.Heals : helper.Repairs);
}

void Escorts::Follow(const Walker& walker) const {
    UnitRecord& record = walker.Record;
    const EntityState& unit = walker.Unit;
    const auto& escort = std::get<Task::Escort>(record.Order->Task);
    const auto fighter = FindFighter(walker);
    if (!fighter) {
        const auto isAlive = [this](const EntityKey& key) { return state_.TryGetLiving(key).has_value(); };
        // What it is to do there, such as unfold, it doesn't do on its way.
        const bool hasDeed = !record.Next.empty() && record.Next.front().As<Task::Deed>();
        if ((record.Next.empty() || hasDeed) && std::ranges::none_of(escort.Company->Fighters(), isAlive)) {
            // Whoever has killed them would kill it, too.
            return book_.Give(unit.Key, {Task::Move{escort.Start}, escort.Start});
        }
        if (hasDeed) {
            const WorldPosition goal = ground_.Sanitize(escort.Shown, walker.Body);
            return book_.Change(unit.Key, {Task::Move{.Shown = escort.Shown}, goal});
        }
        return book_.Finish(unit.Key);
    }
    const double distance = GroundDistance(fighter->Position, unit.Position);
    // The fighter may be where this unit can't stand, or would die.
    const WorldPosition place = hooks_.FindCleanGround(unit, ground_.Sanitize(fighter->Position, walker.Body));
    const bool isThere = ground_.SameCell(unit.Position, place) ||
                         (distance <= EscortDistance && hooks_.FindCleanGround(unit, unit.Position) == unit.Position);
    const double gap = GapToEnemies(unit);
    if (gap < 0) {
        if (!record.IsMoving() || !ground_.SameCell(*record.Order->TargetPos, escort.Start)) {
            record.GoTo(escort.Start);
        }
    } else if (isThere || gap < SafeGap) {
        if (record.IsMoving()) {
            record.Stay();
        }
    } else if (record.IsMoving() ? !ground_.SameCell(*record.Order->TargetPos, place)
                                 : distance > EscortDistance + EscortSlack) {
        hooks_.PackUp(unit.Key);
        record.GoTo(place);
    }
}

std::optional<EntityState> Escorts::FindFighter(const Walker& walker) const {
    const UnitRecord& record = walker.Record;
    const Company& company = *std::get<Task::Escort>(record.Order->Task).Company;
    std::optional<EntityState> best;
    std::tuple<bool, bool, double> least;
    for (const EntityKey& key : company.Fighters()) {
        const auto fighter = state_.TryGetLiving(key);
        const UnitRecord* orders = book_.Find(key);
        // Whoever has more to do leaves those who have arrived.
        if (!fighter || !orders || !orders->IsAttacking() || (!record.Next.empty() && orders->IsOnWatch())) {
            continue;
        }
        // Most fight where those who are late aren't yet. Once the fight is over, whoever is hurt comes first.
        const bool canWait = !orders->IsOnWatch() || !NeedsHelpOf(*fighter, walker.Definition);
        const std::tuple choice{company.IsLate(key), canWait, GroundDistance(fighter->Position, walker.Unit.Position)};
        if (!best || choice < least) {
            best = fighter;
            least = choice;
        }
    }
    return best;
}

double Escorts::GapToEnemies(const EntityState& unit) const {
    const int team = state_.TeamOf(unit.Owner);
    double gap = SafeGap;
    const auto look = [&](const SpatialBody& body) {
        if (body.Team == 0 || body.Team == team || !hooks_.IsInSight(team, body.Position)) {
            return;
        }
        const auto enemy = state_.TryGetLiving(body.Key);
        const UnitDefinition* soldier = FactionCatalog::TryUnitFor(state_, enemy);
        const BuildingDefinition* tower =
            enemy ? FactionCatalog::TryBuildingFor(state_, enemy->Owner, enemy->DefinitionId) : nullptr;
        // Nobody else minds who is out for aircraft.
        const bool isThreat =
            soldier ? soldier->Damage > 0 && !soldier->HuntsAircraft : tower && !tower->DefenseTargetsOnlyAir;
        const double range = !isThreat ? 0 : soldier ? soldier->Range : tower->DefenseRange;
        if (range > 0) {
            gap = std::min(gap, GroundDistance(body.Position, unit.Position) - range);
        }
    };
    crowd_.Units().ForEachNear(unit.Position, LongestReach, look);
    crowd_.Buildings().ForEachNear(unit.Position, LongestReach, look);
    return gap;
}

}  // namespace Ordovan::Rules
