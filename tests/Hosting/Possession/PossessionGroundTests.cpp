// Nobody gets across a river, through a rock or off the map because a player steers them.

#include <algorithm>
#include <gtest/gtest.h>
#include <numbers>

#include "Base/Angles.h"
#include "Base/RandomStream.h"
#include "Definitions/BiomeDefinitions.h"
#include "Hosting/HostedMatch.h"
#include "Match/Ground/ReachableCells.h"
#include "Rules/Maps/MapGenerator.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

MatchSetup GeneratedMatch(std::string_view biome, std::uint32_t seed) {
    MatchSetup setup = SmallMatch();
    setup.Blueprint = std::make_shared<const MapBlueprint>(MapGenerator::Generate(biome, seed));
    return setup;
}

/// A player who leans on every wall that they find.
class Wanderer {
public:
    Wanderer(HostedMatch& match, std::uint32_t seed) : match_(match), random_(seed) {}

    /// Begins beside a wall, a bank or the edge of the map.
    void Wander(Name type) {
        const OccupancyGrid& grid = match_.Match.Rules().Grid;
        isVehicle_ = UnitDefinitions::Get(type).Category == UnitCategory::Vehicle;
        const auto isFree = [&](CellCoordinate cell) { return grid.IsWalkableFor(cell, isVehicle_); };
        CellCoordinate start;
        do {
            start = {random_.Inclusive(0, grid.GridWidth() - 1), random_.Inclusive(0, grid.GridHeight() - 1)};
        } while (!isFree(start) || AllAround(start, isFree));
        area_ = FindReachable(grid, {start}, isFree);

        // As near to it as orders may leave a unit.
        const auto offset = [&] { return random_.Inclusive(0, 1) == 0 ? -2.9 : 2.9; };
        const WorldPosition middle = grid.CellToWorld(start).value();
        const double x = middle.X + offset();
        const double z = middle.Z + offset();
        unit_ = match_.Add(HostedMatch::Human, type, x, z);
        match_.Match.Rules().Clock.Now += 1;
        ASSERT_EQ(Drivers().Begin(HostedMatch::Human, unit_), PossessionRefusal::None);
        for (int turn = 0; turn < 40; ++turn) {
            PushOn();
            if (::testing::Test::HasFailure()) {
                return;
            }
        }
        Drivers().End(HostedMatch::Human);
        EXPECT_TRUE(IsInArea(CellUnder())) << "after the player has left";
        match_.Match.Rules().Authority.RemoveEntity(unit_);
    }

    double Walked() const { return walked_; }

private:
    PossessionDrivers& Drivers() { return match_.Match.Rules().Drivers; }
    CellCoordinate CellUnder() const {
        const WorldPosition place = match_.Entity(unit_).Position;
        return match_.Match.Rules().Grid.WorldToCell(place).value();
    }
    bool IsInArea(CellCoordinate cell) const { return area_.Has(cell); }
    template <typename Test>
    static bool AllAround(CellCoordinate cell, const Test& test, int reach = 1) {
        for (int z = -reach; z <= reach; ++z) {
            for (int x = -reach; x <= reach; ++x) {
                if (!test(CellCoordinate{cell.X + x, cell.Z + z})) {
                    return false;
                }
            }
        }
        return true;
    }

    /// Holds one direction for a while.
    void PushOn() {
        const double yaw = random_.Inclusive(0, 628) / 100.0;
        const PossessionInput input{.Unit = unit_,
                                    .Seq = ++sequence_,
                                    .MoveX = isVehicle_ ? random_.Inclusive(-1, 1) : std::sin(yaw),
                                    .MoveZ = isVehicle_ ? random_.Inclusive(0, 2) - 0.8 : std::cos(yaw),
                                    .YawRadians = yaw};
        ASSERT_TRUE(Drivers().Find(HostedMatch::Human)->Submit(input));
        for (int step = random_.Inclusive(1, 30); step > 0; --step) {
            const WorldPosition before = match_.Entity(unit_).Position;
            Drivers().Step(random_.Inclusive(1, 8) / 10.0);
            const WorldPosition place = match_.Entity(unit_).Position;
            walked_ += GroundDistance(before, place);
            // Beside a rock, it may stand where path finding leads nobody; the way out is the way in.
            const OccupancyGrid& grid = match_.Match.Rules().Grid;
            const CellCoordinate cell = CellUnder();
            const bool isBesideArea = !AllAround(
                cell, [&](CellCoordinate near) { return !IsInArea(near); }, 2);
            ASSERT_TRUE(IsInArea(cell) || (isBesideArea && !grid.IsWalkableFor(cell, isVehicle_)))
                << place.X << ", " << place.Z;
            ASSERT_FALSE(grid.IsWaterBlocked(cell)) << place.X << ", " << place.Z;
        }
    }

    HostedMatch& match_;
    RandomStream random_;
    EntityKey unit_;
    bool isVehicle_ = false;
    CellMask area_{0, 0};
    std::int64_t sequence_ = 0;
    double walked_ = 0;
};

TEST(PossessionGroundTests, APlayerGetsNowhereThatOrdersCouldNotSendHim) {
    double walked = 0;
    int walks = 0;
    for (const BiomeDefinition& biome : BiomeDefinitions::All()) {
        for (std::uint32_t seed = 1; seed <= 6; ++seed) {
            SCOPED_TRACE(biome.Id.ToString() + " " + std::to_string(seed));
            HostedMatch match(GeneratedMatch(biome.Id, seed));
            ASSERT_TRUE(match.Match.Start());
            Wanderer wanderer(match, seed);
            for (const char* type : {"Minigunner", "AttackDog", "Humvee", "MediumTank", "HeavyTank", "MCV"}) {
                SCOPED_TRACE(type);
                wanderer.Wander(type);
                ASSERT_FALSE(HasFailure());
                ++walks;
            }
            walked += wanderer.Walked();
        }
    }
    EXPECT_GT(walked / walks, 1000) << "they got about";
}

/// Water from x = 240 to 256 beside a rock that fills its cells from 324 to 330.
struct BankTests : ::testing::Test, HostedMatch {
    static MatchSetup Bank() {
        MapBlueprintParts parts = SmallBattlefield();
        parts.Obstacles = {{ObstacleKind::River, "River", 248, 256, 16, 320, 0, 0, true},
                           {ObstacleKind::Rock, "Rock", 327, 256, 6, 40, 10, 2, true}};
        MatchSetup setup = SmallMatch();
        setup.Blueprint = std::make_shared<const MapBlueprint>(std::move(parts));
        return setup;
    }
    BankTests() : HostedMatch(Bank()) { Match.Start(); }

    /// Where a unit gets to that looks along +x or -x, and is pushed on for five seconds.
    WorldPosition Push(const char* type, double x, double yaw, double moveX, double moveZ) {
        const EntityKey unit = Add(Human, type, x, 250);
        EntityState turned = Entity(unit);
        turned.HeadingRadians = NormalizeAngle(yaw + std::numbers::pi);
        PossessionDrivers& drivers = Match.Rules().Drivers;
        Match.Rules().Authority.TryUpdateEntity(turned);
        Match.Rules().Clock.Now += 1;
        EXPECT_EQ(drivers.Begin(Human, unit), PossessionRefusal::None);
        drivers.Find(Human)->Submit({.Unit = unit, .Seq = 1, .MoveX = moveX, .MoveZ = moveZ, .YawRadians = yaw});
        for (int i = 0; i < 50; ++i) {
            drivers.Step(0.1);
        }
        const WorldPosition place = Entity(unit).Position;
        drivers.End(Human);
        Match.Rules().Authority.RemoveEntity(unit);
        return place;
    }
};

TEST_F(BankTests, WhoIsParkedAtTheWaterGetsAwayButNotIn) {
    // Orders leave it nearer to the bank than its body allows.
    constexpr double parked = 257.1;
    constexpr double east = std::numbers::pi / 2;
    EXPECT_EQ(Push("HeavyTank", parked, east, 0, -1).X, parked);
    EXPECT_NEAR(Push("HeavyTank", parked, 0, 0, 1).Z, 310, 1e-6) << "along the bank";
    EXPECT_NEAR(Push("HeavyTank", parked, east, 0, 1).X, parked + 60, 1e-6);
}

TEST_F(BankTests, OneWalksUpToARock) {
    // Path finding keeps off from 320 on.
    const WorldPosition place = Push("Minigunner", 300, 0, 1, 0);
    EXPECT_GT(place.X, 322);
    EXPECT_LE(place.X, 323);
}

}  // namespace
}  // namespace Ordovan::Hosting
