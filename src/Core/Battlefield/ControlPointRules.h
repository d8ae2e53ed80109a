#pragma once

// The control points of one match. A team that is alone at one for a while owns it, and it works for that team: radio
// towers see, fuel depots pay, field hospitals heal.
//
//     ControlPointRules points(economy, placements);
//     visibility.ExtraVisionSources = [&] { return points.VisionSources(); };
//     points.Tick(0.5);

#include <functional>
#include <map>
#include <vector>

#include "Core/Battlefield/ControlPointLayout.h"
#include "Core/Economy/EconomyRules.h"
#include "Core/Vision/TeamVisibility.h"

namespace Ordovan::Core {

class ControlPointRules {
public:
    ControlPointRules(EconomyRules& economy, const std::vector<ControlPointPlacement>& placements);

    /// Units that capture nothing and are not healed, such as those in a building.
    std::function<bool(const EntityKey& unit)> IsExcluded;

    void Tick(double dt);
    std::vector<VisionSource> VisionSources() const;
    /// The same list while nothing changes.
    SharedList<ControlPointSnapshot> Snapshot() const;

private:
    struct Point {
        ControlPointSnapshot State;
        /// Seconds since a fuel depot last paid.
        double IncomeClock = 0;
    };
    /// Somebody on the ground who can capture.
    struct Visitor {
        EntityState Unit;
        int Team;
        bool IsInfantry;
    };
    /// Units of one team at a point.
    struct Presence {
        int Count = 0;
        /// Of the first of them.
        std::int64_t Owner = 0;
    };

    std::vector<Visitor> FindVisitors() const;
    void Step(Point& point, const std::map<int, Presence>& teams, double dt);
    void Work(Point& point, const std::vector<Visitor>& visitors, double dt);

    MatchBinding match_;
    EconomyRules& economy_;
    std::vector<Point> points_;
    /// None since the last change.
    mutable SharedList<ControlPointSnapshot> snapshot_;
};

}  // namespace Ordovan::Core
