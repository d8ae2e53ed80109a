#include "Rules/Orders/Marching/WayFinder.h"

#include <algorithm>
#include <utility>

#include "Match/Entities/GroundVector.h"
#include "Rules/Battlefield/Structures/GarrisonStructure.h"
#include "Rules/Orders/Marching/Company.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// Corners give way as soon as a unit can see past them: the way grows shorter and rounder as it is walked.
constexpr double PullLength = 8;
constexpr int MaxPulls = 4;

constexpr double RetrySeconds = 1;
/// So far a unit looks ahead to tell whether it can go on.
constexpr double NearEnd = 16;

double LengthOf(const std::vector<WorldPosition>& path, const WorldPosition& from) {
    double length = 0;
    const WorldPosition* last = &from;
    for (const WorldPosition& corner : path) {
        length += GroundDistance(*last, corner);
        last = &corner;
    }
    return length;
}

bool IsTooFar(const UnitOrder& order, const std::vector<WorldPosition>& path, const WorldPosition& from) {
    return order.IsOwnFight() && !path.empty() &&
           LengthOf(path, from) > GroundDistance(from, path.back()) + WayFinder::LongestDetour;
}

/// What a straight part of the way must be free for.
Hull LineOf(const Journey& journey, Hull hull) {
    hull.Avoids = journey.Avoids;
    return hull;
}

/// Those whom somebody has sent go as near as they can. Whoever wants to get into something, or goes by itself, stays
/// where no way leads.
SecondBest SecondBestFor(const UnitOrder& order) {
    if (order.As<Task::AttackMove>() || (order.As<Task::Attack>() && !order.IsOwnFight())) {
        return SecondBest::Breach;
    }
    return order.As<Task::Move>() || order.As<Task::Escort>() ? SecondBest::Nearest : SecondBest::Nothing;
}

}  // namespace

bool WayFinder::Seek(Walker& walker) {
    UnitRecord& record = walker.Record;
    EntityState& unit = walker.Unit;
    Journey& journey = record.Journey;
    const Hull& hull = walker.Body;
    if (journey.Request && !journey.Request->IsPending()) {
        TakeAnswer(record, unit, hull);
    }
    if (journey.NoPathCount > MaxNoPath) {
        return false;
    }
    const std::int64_t revision = ground_.Grid().Revision();
    if (!journey.NeedsWay && journey.PathRevision != revision) {
        journey.NeedsWay = !IsStillFree(journey, unit.Position, hull) ||
                           (journey.EndsShort && MayLeadOn(record, unit.Position, hull)) ||
                           MayHaveBetterWay(journey, unit, hull);
        journey.PathRevision = revision;
    }
    if (!journey.NeedsWay || journey.IsAsking || journey.Request || state_.Now() < journey.NextRetry) {
        return true;
    }
    // Something may have been built here, or there.
    footwork_.Free(unit, walker.Definition);
    WorldPosition& goal = record.Order->TargetPos.value();
    goal = ground_.Sanitize(OnOneBank(*record.Order, unit.Position), hull);
    journey.Avoids = AvoidedBy(*record.Order, unit, walker.Definition);
    if (ground_.IsClear(unit.Position, goal, LineOf(journey, hull))) {
        journey = {.Path = {goal}, .PathRevision = revision, .NeedsWay = false};
        return !IsTooFar(*record.Order, journey.Path, unit.Position);
    }
    journey.IsAsking = true;
    questions_[unit.Owner].push_back(record.Key);
    return true;
}

WorldPosition WayFinder::OnOneBank(UnitOrder& order, const WorldPosition& here) const {
    const WorldPosition middle = order.SharedGoal.value_or(*order.TargetPos);
    const WorldPosition shore = ground_.OnThisSide(middle, here);
    if (order.SharedGoal) {
        order.SharedGoal = shore;
    }
    return ground_.OnThisSide(GroundVector::Between(middle, shore).From(*order.TargetPos), shore);
}

bool WayFinder::HasOpened(const Walker& walker) const {
    UnitRecord& record = walker.Record;
    const UnitOrder& order = record.Next.front();
    if (order.As<Task::Attack>() && state_.Now() >= record.NextChase) {
        // The enemy may have come nearer, such as by air.
        return true;
    }
    const std::int64_t revision = ground_.Grid().Revision();
    const bool hasGroundChanged = std::exchange(record.Journey.PathRevision, revision) != revision;
    // Whoever rebuilds a house changes no ground.
    const auto* garrison = order.As<Task::Garrison>();
    return (garrison ? !garrison->Structure->IsRuin() : hasGroundChanged) &&
           navigation_.AreJoined(walker.Unit.Position, *order.TargetPos, walker.Body).value_or(garrison != nullptr);
}

std::optional<WorldPosition> WayFinder::GuideOf(const UnitOrder& order, const WorldPosition& here) const {
    const auto* move = order.As<Task::Move>();
    const Company* company = move ? move->Group.get() : order.Company.get();
    const auto guide = company ? company->GuideFrom(here, state_) : std::nullopt;
    return guide ? std::optional(ground_.ClampToMap(*guide)) : std::nullopt;
}

void WayFinder::TakeAnswer(UnitRecord& record, const EntityState& unit, const Hull& hull) {
    const WorldPosition& here = unit.Position;
    Journey& journey = record.Journey;
    auto answer = journey.Request->TakeResult();
    journey.Request.reset();
    if (!answer) {
        return;
    }
    const bool endsShort = answer->Status == NavigationStatus::SecondBest;
    if (endsShort && !journey.EndsShort && CanGoOn(journey, here, hull)) {
        // Whoever shuts the way far ahead doesn't send anybody back: it may be open again by then.
        journey.NextRetry = state_.Now() + RetrySeconds;
        return;
    }
    if (answer->Status == NavigationStatus::Complete || endsShort) {
        const bool isTooFar = IsTooFar(*record.Order, answer->Waypoints, here);
        journey = {.Path = std::move(answer->Waypoints),
                   .Avoids = journey.Avoids,
                   .EndsShort = endsShort,
                   .Barrier = answer->Barrier && IsHostile(*answer->Barrier, unit) ? answer->Barrier : std::nullopt,
                   .PathRevision = answer->OccupancyRevision,
                   .NeedsWay = false,
                   .NoPathCount = isTooFar ? MaxNoPath + 1 : 0};
    } else if (answer->Status == NavigationStatus::NoPath || answer->Status == NavigationStatus::PathLimit) {
        ++journey.NoPathCount;
        journey.NextRetry = state_.Now() + RetrySeconds;
        journey.Path.clear();
    }
}

bool WayFinder::IsHostile(std::int64_t building, const EntityState& unit) const {
    const auto barrier = state_.TryGetEntity({state_.MatchUid(), EntityKind::Building, building});
    return barrier && state_.TeamOf(barrier->Owner) != state_.TeamOf(unit.Owner);
}

/// The unit knows a way that is free at least for the next few steps.
bool WayFinder::CanGoOn(const Journey& journey, const WorldPosition& here, const Hull& hull) const {
    if (journey.IsFormer || journey.Path.empty() || GroundDistance(here, journey.Path.back()) < NearEnd) {
        return false;
    }
    const WorldPosition& corner = journey.Path[journey.PathIndex];
    const double part = std::min(1.0, NearEnd / std::max(1e-9, GroundDistance(here, corner)));
    return ground_.IsClear(here, GroundVector::Between(here, corner).Scaled(part).From(here), hull);
}

/// The way ends short of the goal, and needn't any more. Whoever is to break through does so even when another way
/// opens: else somebody could send an army to and fro by a single wall.
bool WayFinder::MayLeadOn(const UnitRecord& record, const WorldPosition& here, const Hull& hull) const {
    const auto& barrier = record.Journey.Barrier;
    return barrier ? !state_.TryGetLiving({state_.MatchUid(), EntityKind::Building, *barrier})
                   : navigation_.AreJoined(here, *record.Order->TargetPos, hull).value_or(false);
}

HarmfulGround WayFinder::AvoidedBy(const UnitOrder& order, const EntityState& unit,
                                   const UnitDefinition& definition) const {
    const OccupancyGrid& grid = ground_.Grid();
    const auto isOff = [&](const WorldPosition& place, const HarmfulGround& ground) {
        const auto cell = grid.WorldToCell(place);
        return cell && !ground.Includes(grid, *cell);
    };
    const auto leadsFromOffToOff = [&](const HarmfulGround& ground) {
        return isOff(unit.Position, ground) && isOff(*order.TargetPos, ground);
    };
    const bool isMarch = order.As<Task::Move>() || order.As<Task::AttackMove>() || order.As<Task::Escort>();
    const auto* attack = order.As<Task::Attack>();
    const bool isChase = attack && attack->Target.Kind != EntityKind::Building;
    const HarmfulGround poison{.PoisonFor = PoisonFor(unit)};
    return {.Crystal = definition.IsPoisonedByCrystal() && isMarch && leadsFromOffToOff({.Crystal = true}),
            .PoisonFor = !isChase || leadsFromOffToOff(poison) ? poison.PoisonFor : 0};
}

int WayFinder::PoisonFor(const EntityState& unit) const {
    const int team = state_.TeamOf(unit.Owner);
    return ground_.Grid().HasPoisonFor(team) ? team : 0;
}

bool WayFinder::MayHaveBetterWay(const Journey& journey, const EntityState& unit, Hull hull) const {
    if (journey.PathRevision >= ground_.Grid().RevisionOfPoison()) {
        return false;
    }
    hull.Avoids.PoisonFor = PoisonFor(unit);
    const bool isStraight = journey.PathIndex + 1 >= journey.Path.size();
    return (journey.Avoids.PoisonFor != 0 && !isStraight) || !IsStillFree(journey, unit.Position, hull);
}

bool WayFinder::IsStillFree(const Journey& journey, const WorldPosition& here, const Hull& hull) const {
    const WorldPosition* last = &here;
    for (std::size_t corner = journey.PathIndex; corner < journey.Path.size(); ++corner) {
        if (!ground_.IsClear(*last, journey.Path[corner], hull)) {
            return false;
        }
        last = &journey.Path[corner];
    }
    return true;
}

std::optional<WorldPosition> WayFinder::NextCorner(const Walker& walker) const {
    Journey& journey = walker.Record.Journey;
    const WorldPosition& here = walker.Unit.Position;
    std::vector<WorldPosition>& path = journey.Path;
    for (int pulls = 0; pulls < MaxPulls && journey.PathIndex + 1 < path.size(); ++pulls) {
        WorldPosition& corner = path[journey.PathIndex];
        const WorldPosition& next = path[journey.PathIndex + 1];
        const double leg = GroundDistance(corner, next);
        const double part = leg > PullLength ? PullLength / leg : 1;
        const WorldPosition pulled{corner.X + (next.X - corner.X) * part, corner.Y,
                                   corner.Z + (next.Z - corner.Z) * part};
        if (corner != here && !ground_.IsClear(here, pulled, LineOf(journey, walker.Body))) {
            break;
        }
        if (part < 1) {
            corner = pulled;
        } else {
            ++journey.PathIndex;
        }
    }
    return path.empty() ? std::nullopt : std::optional(path[journey.PathIndex]);
}

void WayFinder::Ask() {
    const NavigationMetrics metrics = navigation_.Metrics();
    int room = Rules::Navigation::MaxRequests - metrics.Pending - metrics.RetainedResults;
    while (room > 0 && !questions_.empty()) {
        auto next = questions_.upper_bound(lastAsker_);
        next = next != questions_.end() ? next : questions_.begin();
        lastAsker_ = next->first;
        UnitRecord* record = book_.Find(next->second.front());
        next->second.pop_front();
        if (next->second.empty()) {
            questions_.erase(next);
        }
        // Whoever isn't there, such as a passenger, asks anew once it is.
        const bool isAsking = record && std::exchange(record->Journey.IsAsking, false);
        const auto unit = isAsking ? state_.TryGetLiving(record->Key) : std::nullopt;
        const UnitDefinition* definition = FactionCatalog::TryUnitFor(state_, unit);
        if (!definition) {
            continue;
        }
        const Hull hull = UnitGround::HullOf(*definition);
        const WorldPosition here = ground_.ClampToMap(unit->Position);
        const auto request = navigation_.TryRequest({.From = here,
                                                     .Goal = record->Order->TargetPos.value(),
                                                     .Body = hull,
                                                     .SharedGoal = record->Order->SharedGoal,
                                                     .Guide = GuideOf(*record->Order, here),
                                                     .Otherwise = SecondBestFor(*record->Order),
                                                     .Avoids = record->Journey.Avoids,
                                                     .Asker = unit->Owner});
        if (request) {
            record->Journey.Request.emplace(navigation_, *request);
            --room;
        }
    }
}

}  // namespace Ordovan::Rules
