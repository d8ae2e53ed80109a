/*
 * Lets teams capture control points by standing near them, and gives the owners their benefit. A
 * tick gathers the units that count once, then for one point after another settles who holds it
 * and lets it work: hospitals heal, depots pay. Radio towers do nothing in the tick; they show up
 * as vision sources while owned. Points are added beforehand through TryAdd, which reserves their
 * ground.
 */
#include "Rules/Battlefield/Structures/ControlPointRules.h"

#include <algorithm>

#include "Match/Map/MapControlConfig.h"
#include "Rules/State/LivingUnit.h"

namespace Ordovan::Rules {
namespace {

using namespace MapControlConfig;

/// Progress is a sum of many small steps.
constexpr double Tolerance = 1e-9;

// Clears the progress as well, so the next team starts from nothing. Contested and CapturingTeam
// stay, as they tell who is near.
void MakeNeutral(ControlPointSnapshot& point) {
    point.OwnerTeam = 0;
    point.Owner = 0;
    point.ProgressTeam = 0;
    point.Progress = 0;
}

}  // namespace

ControlPointRules::ControlPointRules(EconomyRules& economy, const GarrisonRules& garrisons)
    : authority_(economy.Authority()), economy_(economy), garrisons_(garrisons) {}

bool ControlPointRules::TryAdd(const ControlPointPlacement& placement) {
    OccupancyGrid& grid = economy_.Occupancy();
    // The index is both the place in the list and the offset of the footprint's id. A refused
    // placement uses none up.
    const int index = static_cast<int>(points_.size());
    if (!grid.TryReserveFootprint(placement.Footprint, MapFootprintIdBase + index)) {
        return false;
    }
    points_.push_back(
        {{.Index = index, .Kind = placement.Kind, .Center = placement.Footprint.Centre(grid.GridSize())}});
    return true;
}

void ControlPointRules::Tick(double dt) {
    if (points_.empty()) {
        return;
    }
    const std::vector<Visitor> visitors = FindVisitors();
    for (Point& point : points_) {
        std::map<int, Presence> teams;
        for (const Visitor& visitor : visitors) {
            if (GroundDistance(visitor.Unit.Position, point.State.Center) <= CaptureRadius) {
                // The first unit seen of a team also names the player who would own the point;
                // later ones only raise the count.
                ++teams.try_emplace(visitor.Team, 0, visitor.Unit.Owner).first->second.Units;
            }
        }
        // Ownership is settled before the work, so a point captured in this tick already serves
        // its new owner.
        UpdateOwner(point, teams, dt);
        Work(point, visitors, dt);
    }
}

void ControlPointRules::Release(std::int64_t owner) {
    for (Point& point : points_) {
        if (point.State.Owner == owner) {
            MakeNeutral(point.State);
        }
    }
}

std::vector<ControlPointRules::Visitor> ControlPointRules::FindVisitors() const {
    std::vector<Visitor> visitors;
    const auto entities = authority_.State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        const auto isNear = [&](const Point& point) {
            // The larger radius lets one list serve both capturing and healing; each checks its
            // own distance later.
            return GroundDistance(entity.Position, point.State.Center) <= std::max(CaptureRadius, HospitalRadius);
        };
        const UnitDefinition* unit = std::ranges::any_of(points_, isNear) ? LivingUnit(entity) : nullptr;
        const int team = unit ? authority_.State().TeamOf(entity.Owner) : 0;
        // A team other than 0 implies that there is a unit, so the pointer is tested by that.
        // Aircraft, harvesters and garrisoned units neither capture nor get healed.
        if (team != 0 && !unit->IsAir && !unit->IsHarvester && !garrisons_.IsGarrisoned(entity.Key)) {
            visitors.push_back({entity, team, unit->Category == UnitCategory::Infantry});
        }
    }
    return visitors;
}

// Moves the progress only while exactly one team is near. With several, or nobody, it stands still
// and doesn't decay.
void ControlPointRules::UpdateOwner(Point& point, const std::map<int, Presence>& teams, double dt) {
    ControlPointSnapshot& state = point.State;
    state.Contested = teams.size() > 1;
    state.CapturingTeam = teams.size() == 1 ? teams.begin()->first : 0;
    if (state.CapturingTeam == 0) {
        return;
    }
    const auto& [team, presence] = *teams.begin();
    // The share of a capture done in this tick. Were CaptureSeconds 10, a tick of 0.5 would add
    // 0.05, times the bonus when enough units are there.
    const double step = dt / CaptureSeconds * (presence.Units >= CaptureBonusUnits ? CaptureBonusMultiplier : 1);
    // Another team's progress must be worn down first. The owner keeps the point, and its benefit,
    // until nothing is left; then it is neutral, and capturing starts with the next tick.
    if (state.Progress > 0 && state.ProgressTeam != team) {
        state.Progress -= step;
        if (state.Progress <= Tolerance) {
            MakeNeutral(state);
        }
        return;
    }
    state.ProgressTeam = team;
    state.Progress = std::min(1.0, state.Progress + step);
    // An owned point may fill up again without changing its owner or its income clock. The
    // tolerance matters because twenty steps of 0.05 may add up to slightly less than 1.
    if (state.OwnerTeam == 0 && state.Progress >= 1 - Tolerance) {
        state.Progress = 1;
        state.OwnerTeam = team;
        state.Owner = presence.Owner;
        // A new owner waits a whole interval for the first income.
        point.IncomeClock = 0;
    }
}

void ControlPointRules::Work(Point& point, const std::vector<Visitor>& visitors, double dt) {
    if (point.State.OwnerTeam == 0) {
        return;
    }
    if (point.State.Kind == ControlPointKind::FieldHospital) {
        Heal(point, visitors, dt);
    } else if (point.State.Kind == ControlPointKind::FuelDepot) {
        point.IncomeClock += dt;
        if (point.IncomeClock >= FuelIncomeInterval) {
            // Keeps the remainder, so uneven ticks don't delay later income: with an interval of
            // 5, a clock at 5.3 goes on from 0.3.
            point.IncomeClock -= FuelIncomeInterval;
            economy_.AddCredits(point.State.Owner, FuelIncomeAmount);
        }
    }
}

// Heals the owning team's infantry, allies of the owner included, even while the point is
// contested.
void ControlPointRules::Heal(const Point& point, const std::vector<Visitor>& visitors, double dt) {
    for (const Visitor& visitor : visitors) {
        if (!visitor.IsInfantry || visitor.Team != point.State.OwnerTeam ||
            visitor.Unit.HitPoints >= visitor.Unit.MaxHitPoints ||
            GroundDistance(visitor.Unit.Position, point.State.Center) > HospitalRadius) {
            continue;
        }
        EntityState unit = visitor.Unit;
        unit.HitPoints = std::min(unit.MaxHitPoints, unit.HitPoints + HospitalHealPerSecond * dt);
        authority_.TryUpdateEntity(unit);
    }
}

std::vector<VisionSource> ControlPointRules::VisionSources() const {
    std::vector<VisionSource> sources;
    for (const Point& point : points_) {
        // The vision belongs to the team, and is gone as soon as the tower is neutral.
        if (point.State.Kind == ControlPointKind::RadioTower && point.State.OwnerTeam != 0) {
            sources.push_back({point.State.OwnerTeam, point.State.Center, RadioVisionCells});
        }
    }
    return sources;
}

std::vector<ControlPointSnapshot> ControlPointRules::Snapshot() const {
    std::vector<ControlPointSnapshot> states;
    std::ranges::transform(points_, std::back_inserter(states), &Point::State);
    return states;
}

}  // namespace Ordovan::Rules
