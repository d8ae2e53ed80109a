#include "Rules/Orders/Marching/Stopovers.h"

#include "Rules/Orders/Marching/Company.h"
#include "Rules/Orders/Marching/Escorts.h"
#include "Rules/Orders/Tasks/FindBuilding.h"

namespace Ordovan::Rules {
namespace {

/// How long a unit that has come to a control point waits for comrades who get nearer to it.
constexpr double ComradesSeconds = 10;
/// Whoever was to be repaired first goes on without that only with so much of its health.
constexpr double FitToFight = 0.5;
/// A medic follows his patient when they are farther from where he is going.
constexpr double PatientDistance = 8;

}  // namespace

void Stopovers::Follow(const Walker& walker) const {
    UnitRecord& record = walker.Record;
    const EntityState& unit = walker.Unit;
    if (const auto* take = record.Doing<Task::TakePoint>()) {
        const auto isTaking = hooks_.IsTakingPoint(take->Place, state_.TeamOf(unit.Owner));
        if (!isTaking || (!*isTaking && state_.Now() >= take->Until)) {
            // Hurt soldiers make use of the hospital.
            book_.Change(record.Key, {Task::GetRepaired{.Place = take->Place}});
        }
    }
    const auto* repair = record.Doing<Task::GetRepaired>();
    if (repair && !hooks_.IsInCare(unit)) {
        SeekCare(walker, *repair);
    }
    if (record.Doing<Task::HelpOthers>() && !hooks_.IsHelping(record.Key)) {
        book_.Finish(record.Key);
    }
    if (const auto* move = record.Doing<Task::Move>(); move && move->Depot) {
        const auto depot = state_.TryGetEntity(*move->Depot);
        if (!depot || !IsDepotOf(unit, *depot)) {
            SeekDepot(walker);
        }
    }
    if (const auto* move = record.Doing<Task::Move>(); move && move->Patient) {
        FollowPatient(walker);
    }
}

void Stopovers::SeekCare(const Walker& walker, const Task::GetRepaired& repair) const {
    const EntityState& unit = walker.Unit;
    if (repair.AtDepot && unit.HitPoints < unit.MaxHitPoints) {
        SeekDepot(walker);
    } else if (!repair.AtDepot && IsInCareAt(repair.Place, unit)) {
        const WorldPosition place = repair.Place;
        book_.Change(unit.Key,
                     {Task::Move{.Shown = place}, ground_.Sanitize(place, walker.Body, unit.Position), place});
    } else {
        book_.Finish(unit.Key);
    }
}

bool Stopovers::IsInCareAt(const WorldPosition& place, EntityState unit) const {
    unit.Position = place;
    return hooks_.IsInCare(unit);
}

void Stopovers::SeekDepot(const Walker& walker) const {
    const EntityState& unit = walker.Unit;
    const Hull& body = walker.Body;
    const auto other = state_.FindNearest(unit.Position, [&](const EntityState& entity) {
        return IsDepotOf(unit, entity) &&
               navigation_.AreJoined(unit.Position, ground_.Sanitize(entity.Position, body), body).value_or(true);
    });
    if (other) {
        book_.Change(unit.Key, {Task::Move{.Shown = other->Position, .Depot = other->Key},
                                ground_.Sanitize(other->Position, body, unit.Position)});
    } else if (unit.HitPoints < FitToFight * unit.MaxHitPoints) {
        book_.End(unit.Key);
    } else {
        book_.Finish(unit.Key);
    }
}

void Stopovers::FollowPatient(const Walker& walker) const {
    UnitRecord& record = walker.Record;
    auto* move = record.Doing<Task::Move>();
    const auto patient = state_.TryGetLiving(*move->Patient);
    const bool isHurt = patient && NeedsHelpOf(*patient, walker.Definition);
    if (isHurt && GroundDistance(patient->Position, move->Shown) > PatientDistance) {
        move->Shown = patient->Position;
        move->Reverse = false;
        record.Order->SharedGoal.reset();
        record.GoTo(ground_.Sanitize(patient->Position, walker.Body));
    } else if (!record.IsMoving() && !(isHurt && book_.IsMoving(patient->Key))) {
        book_.Finish(record.Key);
    }
}

bool Stopovers::TryStop(const Walker& walker) const {
    UnitRecord& record = walker.Record;
    if (const auto* move = record.Doing<Task::Move>(); move && move->Patient && book_.IsMoving(*move->Patient)) {
        record.Stay();
        return true;
    }
    const auto task = TaskHere(walker);
    if (task) {
        book_.Change(record.Key, {*task});
    }
    return task.has_value();
}

std::optional<UnitTask> Stopovers::TaskHere(const Walker& walker) const {
    const EntityState& unit = walker.Unit;
    const UnitOrder& order = *walker.Record.Order;
    const bool isLast = walker.Record.Next.empty();
    const auto* move = order.As<Task::Move>();
    if (walker.Definition.IsHarvester || !(move || order.As<Task::AttackMove>())) {
        return std::nullopt;
    }
    const bool isPatient = move && unit.HitPoints < unit.MaxHitPoints &&
                           (move->Depot || walker.Definition.Category == UnitCategory::Infantry);
    if ((!isLast || isPatient) && order.SharedGoal && !walker.Body.IsAir &&
        hooks_.IsTakingPoint(*order.SharedGoal, state_.TeamOf(unit.Owner))) {
        return Task::TakePoint{*order.SharedGoal, state_.Now() + ComradesSeconds};
    }
    if (move && move->Group && move->Group->Fighters().empty() && !isLast && hooks_.IsHelping(unit.Key)) {
        return Task::HelpOthers{};
    }
    const WorldPosition place = hooks_.IsInCare(unit) ? unit.Position : order.SharedGoal.value_or(unit.Position);
    return isPatient && IsInCareAt(place, unit)
               ? std::optional<UnitTask>(Task::GetRepaired{.AtDepot = move->Depot.has_value(), .Place = place})
               : std::nullopt;
}

}  // namespace Ordovan::Rules
