#pragma once

// A small match with everything that a base needs: ground, buildings and credits.
//
//     class SellTests : public ::testing::Test, protected EconomyFixture { ... };
//
//     const EntityKey plant = Grant(PlayerOwner, "PowerPlant", {20, 20});
//     Earn(1);

#include <stdexcept>
#include <string_view>
#include <utility>

#include "Match/TestGrid.h"
#include "Rules/Construction/BuildingRules.h"
#include "Rules/MatchFixture.h"
#include "Rules/Transport/TransportRules.h"

namespace Ordovan::Rules {

/// Open ground as large as the map of every test match.
inline MapBlueprintParts OpenGround() {
    return TestGrid::Open(96, 96);
}

struct EconomyFixtureOptions {
    MatchKind Kind = MatchKind::Normal;
    MapBlueprintParts Ground = OpenGround();
    BuildingRulesOptions Buildings{};
    EconomyRulesOptions Economy{};
    ActorNamespace Enemies = ActorNamespace::Human;
};

class EconomyFixture : public MatchFixture {
public:
    explicit EconomyFixture(const EconomyFixtureOptions& options = {})
        : EconomyFixture(options, MapBlueprint(options.Ground)) {}
    /// On a map that is finished, in place of the ground of the options.
    EconomyFixture(const EconomyFixtureOptions& options, MapBlueprint map)
        : MatchFixture(options.Kind, options.Enemies),
          Grid(std::make_shared<const MapBlueprint>(std::move(map))),
          Economy(Authority, Grid, options.Economy),
          Buildings(Economy, options.Buildings) {}

    void Earn(double seconds) { Economy.EconomyTick(seconds, Buildings.SnapshotBuildings()); }
    /// A finished building without price or prerequisites; throws when it finds no room.
    EntityKey Grant(std::int64_t owner, std::string_view type, CellCoordinate cell) {
        const auto key = Buildings.TryCreateStartingBuilding(owner, type, cell);
        if (!key) {
            throw std::logic_error("The match refused a building of the test.");
        }
        return *key;
    }

    OccupancyGrid Grid;
    EconomyRules Economy;
    BuildingRules Buildings;
    TransportRules Transports{Authority, Grid};
};

}  // namespace Ordovan::Rules
