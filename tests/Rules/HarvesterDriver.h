#pragma once

// Moves harvesters as units move in a match: at their own speed, around what stands in the way, and apart from each
// other. For tests that play without unit orders.
//
//     HarvesterDriver driver(authority, grid);
//     HarvesterRules harvesters(economy, buildings, driver);
//     driver.Move(0.1);

#include <algorithm>
#include <map>

#include "Definitions/UnitDefinitions.h"
#include "Match/Ground/DirectMovement.h"
#include "Rules/Harvesting/HarvesterRules.h"
#include "Rules/Navigation/Navigation.h"
#include "Rules/Navigation/Separation.h"

namespace Ordovan::Rules {

class HarvesterDriver final : public IHarvesterMotion {
public:
    HarvesterDriver(MatchAuthority& authority, const OccupancyGrid& grid)
        : authority_(authority), grid_(grid), paths_(grid) {}

    bool HasMoveTarget(const EntityKey& unit) const override { return trips_.contains(unit); }
    void RequestMove(const EntityKey& unit, const WorldPosition& target) override {
        const auto present = trips_.find(unit);
        if (present == trips_.end() || present->second.Target != target) {
            trips_[unit] = {.Target = target, .LastProgress = At(unit)};
        }
    }
    void Stop(const EntityKey& unit) override { trips_.erase(unit); }
    double StuckSeconds(const EntityKey& unit) const override {
        const auto trip = trips_.find(unit);
        return trip == trips_.end() ? 0 : trip->second.StuckSeconds;
    }
    std::optional<bool> IsReachable(const WorldPosition&, const WorldPosition&) const override { return {}; }

    void Move(double dt) {
        paths_.ProcessWork(WorkPerMove);
        SpatialIndex crowd(16);
        const auto entities = authority_.State().SnapshotEntities();
        for (const EntityState& entity : *entities) {
            if (entity.Key.Kind == EntityKind::Unit) {
                crowd.Update({entity.Key, entity.Position});
            }
        }
        for (const EntityState& entity : *entities) {
            if (entity.Key.Kind != EntityKind::Unit) {
                continue;
            }
            const auto trip = trips_.find(entity.Key);
            if (trip != trips_.end() && Drive(entity, trip->second, crowd, dt)) {
                trips_.erase(trip);
            }
        }
    }

private:
    static constexpr int WorkPerMove = 6 * 8192;
    static constexpr double RetrySeconds = 1.2;
    static constexpr Hull Body{.Radius = 1, .IsVehicle = true};

    struct Trip {
        WorldPosition Target;
        WorldPosition LastProgress;
        double StuckSeconds = 0;
        int Retries = 0;
        std::optional<std::int64_t> Request{};
        /// The corners still ahead, the next one last.
        std::vector<WorldPosition> Way{};
        std::int64_t Revision = -1;
    };

    WorldPosition At(const EntityKey& unit) const { return authority_.State().TryGetEntity(unit).value().Position; }

    /// True when the harvester has arrived.
    bool Drive(const EntityState& unit, Trip& trip, const SpatialIndex& crowd, double dt) {
        if (HasArrived(unit.Position, trip.Target)) {
            return true;
        }
        if (trip.Revision != grid_.Revision() && !FindWay(unit, trip)) {
            return false;
        }
        while (trip.Way.size() > 1 && GroundDistance(unit.Position, trip.Way.back()) < 2.5) {
            trip.Way.pop_back();
        }
        const double speed = UnitDefinitions::Get(unit.DefinitionId).Speed;
        const WorldPosition next = Step(unit, trip.Way.back(), crowd, speed * dt);
        EntityState moved = unit;
        moved.Position = next;
        authority_.TryUpdateEntity(moved);
        if (GroundDistance(next, trip.LastProgress) >= 0.4) {
            trip.LastProgress = next;
            trip.StuckSeconds = 0;
            trip.Retries = 0;
        } else {
            trip.StuckSeconds += dt;
            if (trip.StuckSeconds > RetrySeconds * (trip.Retries + 1)) {
                Retry(unit, trip);
            }
        }
        return false;
    }

    /// Looks for another way, and at every fourth try gets off whatever corner it hangs on.
    void Retry(EntityState unit, Trip& trip) {
        trip.Revision = -1;
        if (++trip.Retries % 4 == 0) {
            const auto cell = grid_.WorldToCell(unit.Position);
            unit.Position = *grid_.CellToWorld(*cell);
            authority_.TryUpdateEntity(unit);
        }
    }

    bool FindWay(const EntityState& unit, Trip& trip) {
        if (!trip.Request) {
            trip.Request = paths_.TryRequest({unit.Position, trip.Target, Body});
            return false;
        }
        if (paths_.GetStatus(*trip.Request) == NavigationStatus::Pending) {
            return false;
        }
        const auto answer = paths_.TryTakeResult(*trip.Request);
        trip.Request.reset();
        if (!answer || answer->Status != NavigationStatus::Complete) {
            trip.StuckSeconds += 1;
            return false;
        }
        trip.Revision = answer->OccupancyRevision;
        trip.Way.assign(answer->Waypoints.rbegin(), answer->Waypoints.rend());
        return true;
    }

    /// Toward the goal and away from neighbours; along the wall when that is blocked.
    WorldPosition Step(const EntityState& unit, const WorldPosition& goal, const SpatialIndex& crowd,
                       double length) const {
        const WorldPosition& from = unit.Position;
        const double distance = GroundDistance(from, goal);
        if (distance == 0) {
            return from;
        }
        double x = (goal.X - from.X) / distance;
        double z = (goal.Z - from.Z) / distance;
        if (distance > 4) {
            const WorldPosition push = Separation::Calculate({unit.Key, from}, crowd.Query(from, 7.5), 7.5, 1);
            x += 0.6 * push.X;
            z += 0.6 * push.Z;
        }
        const double step = std::min(length, distance) / std::max(1e-9, std::sqrt(x * x + z * z));
        for (const WorldPosition& next :
             {WorldPosition{from.X + x * step, 0, from.Z + z * step}, WorldPosition{from.X + x * step, 0, from.Z},
              WorldPosition{from.X, 0, from.Z + z * step}}) {
            if (CanTraverse(grid_, from, next, Body)) {
                return next;
            }
        }
        return from;
    }

    MatchAuthority& authority_;
    const OccupancyGrid& grid_;
    Navigation paths_;
    std::map<EntityKey, Trip> trips_;
};

}  // namespace Ordovan::Rules
