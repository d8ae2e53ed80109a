#pragma once

// Single tanks that march over a whole map with nobody else on it, and how much farther than needed they go.
//
//     LoneMarches marches("temperate", 8);
//     const std::vector<double> excess = marches.Excess(20);

#include <cmath>
#include <limits>
#include <vector>

#include "Base/RandomStream.h"
#include "Rules/Maps/MapGenerator.h"
#include "Rules/MatchFixture.h"
#include "Rules/Navigation/ShortestWays.h"
#include "Rules/Orders/UnitOrders.h"

namespace Ordovan::Rules {

class LoneMarches : MatchFixture {
public:
    LoneMarches(std::string_view biome, std::uint32_t seed)
        : grid_(std::make_shared<const MapBlueprint>(MapGenerator::Generate(biome, seed))), random_(seed) {}

    /// For each of `count` marches, all of them over half of the map or more and around something: by how many percent
    /// it is longer than the shortest way. Infinite when the tank doesn't arrive.
    std::vector<double> Excess(int count) {
        const ShortestWays ways(grid_, UnitGround::HullOf(UnitDefinitions::Get(Tank)));
        std::vector<double> excess;
        while (excess.size() < static_cast<std::size_t>(count)) {
            const WorldPosition from = SomePlace();
            const WorldPosition to = SomePlace();
            const double line = GroundDistance(from, to);
            const double shortest = line > grid_.MapWidth() / 2 ? ways.Length(from, to) : line;
            if (shortest > line && !std::isinf(shortest)) {
                excess.push_back(100 * (March(from, to) / shortest - 1));
            }
        }
        return excess;
    }

private:
    static constexpr std::string_view Tank = "MediumTank";

    class NoBattle final : public ICombatPolicy {
    public:
        bool IsVisible(int, const EntityState&) override { return true; }
        CombatOperation Operation(const EntityState&) override { return {}; }
        void OnDestroyed(const EntityState&, std::int64_t) override {}
    };

    WorldPosition SomePlace() {
        while (true) {
            const int x = random_.Inclusive(0, grid_.GridWidth() - 1);
            const int z = random_.Inclusive(0, grid_.GridHeight() - 1);
            if (grid_.IsWalkableFor({x, z}, true)) {
                return grid_.CellToWorld({x, z}).value();
            }
        }
    }

    double March(const WorldPosition& from, const WorldPosition& to) {
        const EntityKey tank = AddUnit(PlayerOwner, from.X, from.Z, Tank);
        orders_.Commands.SendTo(tank, to);
        double length = 0;
        WorldPosition last = from;
        while (orders_.Movement.HasMoveTarget(tank)) {
            Clock.Now += 0.1;
            for (int frame = 0; frame < 3; ++frame) {
                paths_.ProcessWork(8192);
            }
            orders_.Movement.Tick(0.1);
            const WorldPosition here = Entity(tank).Position;
            length += GroundDistance(last, here);
            last = here;
        }
        orders_.Book.Forget(tank);
        Authority.RemoveEntity(tank);
        return last == to ? length : std::numeric_limits<double>::infinity();
    }

    OccupancyGrid grid_;
    Navigation paths_{grid_};
    NoBattle battle_;
    CombatRules combat_{Authority, battle_};
    UnitOrders orders_{Authority, grid_, paths_, combat_};
    RandomStream random_;
};

}  // namespace Ordovan::Rules
