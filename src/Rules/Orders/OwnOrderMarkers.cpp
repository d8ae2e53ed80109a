#include "Rules/Orders/OwnOrderMarkers.h"

#include <algorithm>

#include "Rules/Battlefield/Structures/Bridge.h"
#include "Rules/Battlefield/Structures/GarrisonStructure.h"
#include "Rules/Orders/Tasks/OrderBook.h"

namespace Ordovan::Rules {
namespace {

/// How each task is shown; false for what a unit does without being told.
struct Describe {
    const EntityState& Unit;
    const UnitOrder& Order;
    OwnOrderSnapshot& Marker;

    bool operator()(const Task::HarvestAuto&) const { return false; }
    bool operator()(const Task::Board&) const { return false; }
    bool operator()(const Task::Move& move) const {
        std::ranges::transform(move.Waypoints, std::back_inserter(Marker.Waypoints), &Destination::Shown);
        return IsTo(OrderMarkerKind::Move, move.Shown);
    }
    bool operator()(const Task::AttackMove& move) const {
        // Whoever has arrived goes on looking for a fight.
        return Order.TargetPos ? IsTo(OrderMarkerKind::AttackMove, move.Shown) : Is(OrderMarkerKind::AttackMove);
    }
    bool operator()(const Task::Attack& attack) const {
        Marker.Target = attack.ShootsAt();
        if (attack.ResumePos) {
            return IsTo(OrderMarkerKind::AttackMove, attack.Interrupted.Shown);
        }
        return !attack.Automatic && Is(OrderMarkerKind::Attack);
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
        return IsAt(OrderMarkerKind::AttackStructure, order.Bridge->AimPointFrom(Unit.Position));
    }
    bool operator()(const Task::RepairBridge& order) const {
        return IsAt(OrderMarkerKind::Repair, order.Bridge->AimPointFrom(Unit.Position));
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

std::optional<OwnOrderSnapshot> MarkerOf(const EntityState& unit, const UnitOrder& order) {
    OwnOrderSnapshot marker{.Unit = unit.Key};
    return std::visit(Describe{unit, order, marker}, order.Task) ? std::optional(std::move(marker)) : std::nullopt;
}

}  // namespace

SharedList<OwnOrderSnapshot> OwnOrderMarkers::Snapshot(std::int64_t owner) {
    if (owner == 0 || state_.Phase() != MatchPhase::Running) {
        return EmptyList<OwnOrderSnapshot>();
    }
    std::vector<OwnOrderSnapshot> markers;
    for (const auto& [id, record] : book_.All()) {
        const auto unit = record.Order ? state_.TryGetLiving(record.Key) : std::nullopt;
        auto marker = unit && unit->Owner == owner ? MarkerOf(*unit, *record.Order) : std::nullopt;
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
