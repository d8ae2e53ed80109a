#pragma once

// The control points of one match. A team that is alone at one for a while owns it, and it works for that team: radio
// towers see, fuel depots pay, field hospitals heal.
//
//     ControlPointRules points(economy, garrisons);
//     visibility.ExtraVisionSources.push_back([&] { return points.VisionSources(); });
//     points.TryAdd({ControlPointKind::FuelDepot, {40, 12, 2, 2}});
//     points.Tick(0.5);

#include <map>
#include <vector>

#include "Rules/Battlefield/Structures/ControlPointLayout.h"
#include "Rules/Battlefield/Structures/GarrisonRules.h"
#include "Rules/Economy/EconomyRules.h"
#include "Rules/Vision/TeamVisibility.h"

namespace Ordovan::Rules {

using namespace Match;

class ControlPointRules {
public:
    /// Units in a building capture nothing.
    ControlPointRules(EconomyRules& economy, const GarrisonRules& garrisons);

    /// False when something stands there.
    bool TryAdd(const ControlPointPlacement& placement);
    void Tick(double dt);
    /// What belongs to a player who has left belongs to nobody.
    void Release(std::int64_t owner);

    /// What the owners of radio towers see.
    std::vector<VisionSource> VisionSources() const;
    std::vector<ControlPointSnapshot> Snapshot() const;

private:
    struct Point {
        ControlPointSnapshot State;
        /// Seconds since a fuel depot last paid.
        double IncomeClock = 0;
    };
    /// A unit that can capture a control point when it is near.
    struct Visitor {
        EntityState Unit;
        int Team;
        bool IsInfantry;
    };
    /// One team at a point.
    struct Presence {
        int Units = 0;
        /// The owner of the first of these units.
        std::int64_t Owner = 0;
    };

    std::vector<Visitor> FindVisitors() const;
    void UpdateOwner(Point& point, const std::map<int, Presence>& teams, double dt);
    void Work(Point& point, const std::vector<Visitor>& visitors, double dt);
    void Heal(const Point& point, const std::vector<Visitor>& visitors, double dt);

    MatchAuthority& authority_;
    EconomyRules& economy_;
    const GarrisonRules& garrisons_;
    std::vector<Point> points_;
};

}  // namespace Ordovan::Rules
