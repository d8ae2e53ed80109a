#include "Rules/Orders/Marching/WayFinder.h"

#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// Corners give way as soon as a unit can see past them: the way grows shorter and rounder as it is walked.
constexpr double PullLength = 8;
constexpr int MaxPulls = 4;

constexpr double RetrySeconds = 1;
/// The longest way that a unit takes to an enemy whom nobody has told it to attack. It doesn't march to the next bridge
/// for someone on the other bank.
constexpr double LongestChase = 96;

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
    const auto* attack = order.As<Task::Attack>();
    return attack && attack->Automatic && LengthOf(path, from) > LongestChase;
}

}  // namespace

bool WayFinder::Seek(UnitRecord& record, EntityState& unit, const UnitDefinition& definition, double now) {
    Journey& journey = record.Journey;
    if (journey.Request && !journey.Request->IsPending()) {
        TakeAnswer(record, unit.Position, now);
    }
    if (journey.NoPathCount > MaxNoPath) {
        return false;
    }
    const Hull hull = UnitGround::HullOf(definition);
    const std::int64_t revision = ground_.Grid().Revision();
    if (!journey.NeedsWay && journey.PathRevision != revision) {
        journey.NeedsWay = !IsStillFree(journey, unit.Position, hull);
        journey.PathRevision = revision;
    }
    if (!journey.NeedsWay || journey.IsAsking || journey.Request || now < journey.NextRetry) {
        return true;
    }
    // Something may have been built here, or there.
    footwork_.Free(unit, definition);
    WorldPosition& goal = record.Order->TargetPos.value();
    goal = ground_.Sanitize(goal, hull);
    if (ground_.IsClear(unit.Position, goal, hull)) {
        journey = {.Path = {goal}, .PathRevision = revision, .NeedsWay = false};
        return !IsTooFar(*record.Order, journey.Path, unit.Position);
    }
    journey.IsAsking = true;
    questions_.push_back(record.Key);
    return true;
}

void WayFinder::TakeAnswer(UnitRecord& record, const WorldPosition& here, double now) {
    Journey& journey = record.Journey;
    auto answer = journey.Request->TakeResult();
    journey.Request.reset();
    if (!answer) {
        return;
    }
    if (answer->Status == NavigationStatus::Complete) {
        const bool isTooFar = IsTooFar(*record.Order, answer->Waypoints, here);
        journey = {.Path = std::move(answer->Waypoints),
                   .PathRevision = answer->OccupancyRevision,
                   .NeedsWay = false,
                   .NoPathCount = isTooFar ? MaxNoPath + 1 : 0};
    } else if (answer->Status == NavigationStatus::NoPath || answer->Status == NavigationStatus::PathLimit) {
        ++journey.NoPathCount;
        journey.NextRetry = now + RetrySeconds;
        journey.Path.clear();
    }
    // Else the ground has changed in the meantime: it asks again.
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

std::optional<WorldPosition> WayFinder::NextCorner(Journey& journey, const WorldPosition& here,
                                                   const Hull& hull) const {
    std::vector<WorldPosition>& path = journey.Path;
    for (int pulls = 0; pulls < MaxPulls && journey.PathIndex + 1 < path.size(); ++pulls) {
        WorldPosition& corner = path[journey.PathIndex];
        const WorldPosition& next = path[journey.PathIndex + 1];
        const double leg = GroundDistance(corner, next);
        const double part = leg > PullLength ? PullLength / leg : 1;
        const WorldPosition pulled{corner.X + (next.X - corner.X) * part, corner.Y,
                                   corner.Z + (next.Z - corner.Z) * part};
        if (corner != here && !ground_.IsClear(here, pulled, hull)) {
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
        UnitRecord* record = book_.Find(questions_.front());
        questions_.pop_front();
        const auto unit = record && record->Journey.IsAsking ? state_.TryGetLiving(record->Key) : std::nullopt;
        const UnitDefinition* definition = FactionCatalog::TryUnitFor(state_, unit);
        if (!definition) {
            continue;
        }
        record->Journey.IsAsking = false;
        const auto request = navigation_.TryRequest({.From = ground_.ClampToMap(unit->Position),
                                                     .Goal = record->Order->TargetPos.value(),
                                                     .Body = UnitGround::HullOf(*definition),
                                                     .SharedGoal = record->Order->SharedGoal,
                                                     .BreaksThrough = record->Order->As<Task::AttackMove>() != nullptr,
                                                     .Asker = unit->Owner});
        if (request) {
            record->Journey.Request.emplace(navigation_, *request);
            --room;
        }
    }
}

}  // namespace Ordovan::Rules
