/*
 * Turns the orders of one player's units into the markers for that player. Snapshot goes through
 * the order book, has MarkerOf translate what belongs to living units of the owner, and keeps the
 * latest list for each owner. As long as the markers stay equal, the earlier list is handed out
 * again instead of a new one.
 */
#include "Core/Orders/OwnOrderMarkers.h"

#include "Core/Battlefield/Structures/Bridge.h"
#include "Core/Battlefield/Structures/GarrisonStructure.h"
#include "Core/Orders/OrderBook.h"

namespace Ordovan::Core {
namespace {

/// None for what a unit does without being told.
std::optional<OwnOrderSnapshot> MarkerOf(const EntityKey& unit, const UnitOrder& order) {
    OwnOrderSnapshot marker{.Unit = unit, .Goal = order.TargetPos, .Target = order.Target};
    switch (order.Kind) {
        case UnitOrderKind::HarvestAuto:
        case UnitOrderKind::Load:
            return std::nullopt;
        case UnitOrderKind::Move:
            marker.Kind = OrderMarkerKind::Move;
            marker.Waypoints.assign(order.Waypoints.begin(), order.Waypoints.end());
            break;
        case UnitOrderKind::AttackMove:
            marker.Kind = OrderMarkerKind::AttackMove;
            break;
        case UnitOrderKind::Attack:
            // Looked at before Automatic: a unit that picks a fight during an attack-move keeps
            // showing the goal of that attack-move. The other way round, its marker would vanish
            // with each fight.
            if (order.ResumePos) {
                marker.Kind = OrderMarkerKind::AttackMove;
                marker.Goal = order.ResumePos;
            } else if (order.Automatic) {
                return std::nullopt;
            } else {
                marker.Kind = OrderMarkerKind::Attack;
            }
            break;
        case UnitOrderKind::Capture:
            marker.Kind = OrderMarkerKind::Capture;
            break;
        case UnitOrderKind::Garrison:
            marker.Kind = OrderMarkerKind::Structure;
            // Garrison and RepairStructure orders must carry a Structure, the two bridge kinds a
            // Bridge. The pointers are followed unchecked.
            marker.StructurePoint = order.Structure->Center();
            break;
        case UnitOrderKind::RepairStructure:
            marker.Kind = OrderMarkerKind::Repair;
            marker.StructurePoint = order.Structure->Center();
            break;
        case UnitOrderKind::AttackStructure:
            marker.Kind = OrderMarkerKind::AttackStructure;
            marker.StructurePoint = order.Bridge->Center();
            break;
        case UnitOrderKind::RepairBridge:
            marker.Kind = OrderMarkerKind::Repair;
            marker.StructurePoint = order.Bridge->Center();
            break;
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
        const auto unit = record.Order ? state_.TryGetLiving(record.Key) : std::nullopt;
        auto marker = unit && unit->Owner == owner ? MarkerOf(unit->Key, *record.Order) : std::nullopt;
        // Once the list is full, further orders are left out, in the order of the book.
        if (marker && markers.size() < MaxMarkers) {
            markers.push_back(std::move(*marker));
        }
    }
    // A new owner starts with the empty list, so one without any markers gets no list of its own.
    SharedList<OwnOrderSnapshot>& latest = latest_.try_emplace(owner, EmptyList<OwnOrderSnapshot>()).first->second;
    if (*latest != markers) {
        latest = Share(std::move(markers));
    }
    return latest;
}

}  // namespace Ordovan::Core
