#include "Rules/Orders/OwnOrderMarkers.h"

#include "Rules/Battlefield/Structures/Bridge.h"
#include "Rules/Battlefield/Structures/GarrisonStructure.h"
#include "Rules/Orders/Tasks/OrderBook.h"

namespace Ordovan::Rules {
namespace {

/// How each task is shown; false for what a unit does without being told.
struct Describe {
    const UnitOrder& Order;
    OwnOrderSnapshot& Marker;

    bool operator()(const Task::GoBack&) const { return false; }
    bool operator()(const Task::TakeCover&) const { return false; }
    bool operator()(const Task::Work&) const { return false; }
    bool operator()(const Task::Board&) const { return false; }
    bool operator()(const Task::Reclaim&) const {
        Marker.Goal = Order.TargetPos;
        return Is(OrderMarkerKind::Repair);
    }
    bool operator()(const Task::GetRepaired&) const { return Is(OrderMarkerKind::Repair); }
    bool operator()(const Task::HelpOthers&) const { return Is(OrderMarkerKind::Repair); }
    bool operator()(const Task::TakePoint&) const { return Is(OrderMarkerKind::Capture); }
    bool operator()(const Task::Deed&) const {
        Marker.Goal = Order.TargetPos;
        return Is(OrderMarkerKind::Structure);
    }
    bool operator()(const Task::Move& move) const { return IsTo(OrderMarkerKind::Move, move.Shown); }
    bool operator()(const Task::GetAway&) const {
        Marker.Goal = Order.TargetPos;
        return Is(OrderMarkerKind::Move);
    }
    bool operator()(const Task::Escort& escort) const { return IsTo(OrderMarkerKind::Move, escort.Shown); }
    bool operator()(const Task::AttackMove& move) const {
        // Whoever has arrived goes on looking for a fight.
        return Order.TargetPos ? IsTo(OrderMarkerKind::AttackMove, move.Shown) : Is(OrderMarkerKind::AttackMove);
    }
    bool operator()(const Task::Attack& attack) const {
        Marker.Target = attack.Target;
        return !attack.IsAutomatic() && Is(OrderMarkerKind::Attack);
    }
    bool operator()(const Task::Capture& capture) const {
        Marker.Target = capture.Building;
        return Is(OrderMarkerKind::Capture);
    }
    bool operator()(const Task::Garrison& order) const {
        return IsAt(OrderMarkerKind::Structure, order.Structure->Center());
    }
    bool operator()(const Task::RepairStructure& order) const {
        return IsAt(OrderMarkerKind::Repair, order.Structure->Center());
    }
    bool operator()(const Task::AttackBridge& order) const {
        return IsAt(OrderMarkerKind::AttackStructure, order.Bridge->Center());
    }
    bool operator()(const Task::RepairBridge& order) const {
        return IsAt(OrderMarkerKind::Repair, order.Bridge->Center());
    }

private:
    bool Is(OrderMarkerKind kind) const {
        Marker.Kind = kind;
        return true;
    }
    bool IsTo(OrderMarkerKind kind, const WorldPosition& place) const {
        Marker.Goal = place;
        return Is(kind);
    }
    bool IsAt(OrderMarkerKind kind, const WorldPosition& place) const {
        Marker.StructurePoint = place;
        return Is(kind);
    }
};

/// Adds what the unit does later, as far as its player is shown that.
void Append(OwnOrderSnapshot& marker, const UnitOrder& order) {
    OwnOrderSnapshot step;
    if (!std::visit(Describe{order, step}, order.Task)) {
        return;
    }
    const auto* attack = order.As<Task::Attack>();
    const auto& place = attack ? attack->LastSeen : step.Goal ? step.Goal : step.StructurePoint;
    OrderMarkerKind& before = marker.Waypoints.empty() ? marker.Kind : marker.Waypoints.back().Kind;
    if (place) {
        marker.Waypoints.push_back({step.Kind, *place});
    } else if (before == OrderMarkerKind::Move) {
        // It goes there for that.
        before = step.Kind;
    }
}

std::optional<OwnOrderSnapshot> MarkerOf(const UnitRecord& record) {
    const auto* attack = record.Doing<Task::Attack>();
    // Whom it fights by itself matters less than what it was told, and goes on with.
    const bool isInterrupted =
        !record.Order || record.IsAtWork() || (record.Order->IsOwnFight() && !record.Next.empty());
    const UnitOrder& order = isInterrupted ? record.Next.front() : *record.Order;
    OwnOrderSnapshot marker{.Unit = record.Key};
    if (!std::visit(Describe{order, marker}, order.Task)) {
        return std::nullopt;
    }
    if (attack && isInterrupted && order.As<Task::AttackMove>()) {
        marker.Target = attack->Target;
    }
    for (const UnitOrder& next : record.Next) {
        if (&next != &order) {
            Append(marker, next);
        }
    }
    return marker;
}

}  // namespace

SharedList<OwnOrderSnapshot> OwnOrderMarkers::Snapshot(std::int64_t owner) {
    if (owner == 0 || state_.Phase() != MatchPhase::Running) {
        return EmptyList<OwnOrderSnapshot>();
    }
    std::vector<OwnOrderSnapshot> markers;
    for (const auto& [id, record] : book_.All()) {
        const auto unit = record.Order || !record.Next.empty() ? state_.TryGetLiving(record.Key) : std::nullopt;
        auto marker = unit && unit->Owner == owner ? MarkerOf(record) : std::nullopt;
        if (marker && markers.size() < MaxMarkers) {
            markers.push_back(std::move(*marker));
        }
    }
    SharedList<OwnOrderSnapshot>& latest = latest_.try_emplace(owner, EmptyList<OwnOrderSnapshot>()).first->second;
    if (*latest != markers) {
        latest = Share(std::move(markers));
    }
    return latest;
}

}  // namespace Ordovan::Rules
