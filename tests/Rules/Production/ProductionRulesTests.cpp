/*
 * Drives unit production by commands and ticks: commands go to the production rules, ticks move
 * the queues on, and finished units are reported to a recording sink. The tests judge the result
 * by credits, queue snapshots and the spawned entities. Economy, buildings and transports come
 * from the shared fixture and keep their state between steps, so the order of grants, commands and
 * ticks matters. Where the power multiplier is compared, Earn(0) comes after the buildings have
 * changed.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <stdexcept>

#include "Base/Errors.h"
#include "Definitions/FactionDefinitions.h"
#include "Match/Entities/GroundVector.h"
#include "Rules/EconomyFixture.h"
#include "Rules/Production/ProductionRules.h"

namespace Ordovan::Rules {
namespace {

class RecordedSpawns final : public IProductionSpawnSink {
public:
    struct Spawn {
        EntityKey Unit;
        EntityKey Producer;
        WorldPosition Rally;
    };
    void OnUnitSpawned(const EntityKey& unit, const EntityKey& producer, const WorldPosition& rally) override {
        Spawns.push_back({unit, producer, rally});
    }

    std::vector<Spawn> Spawns;
};

/// A base that can make infantry and tanks, far to the left of the map's middle.
class ProductionRulesTests : public ::testing::Test, protected EconomyFixture {
protected:
    explicit ProductionRulesTests(ProductionRulesOptions options = {.AiDifficulty = "easy"},
                                  MatchKind kind = MatchKind::Normal, MapBlueprintParts ground = OpenGround())
        : EconomyFixture({.Kind = kind, .Ground = std::move(ground), .Economy = {.StartingCredits = 20000}}),
          Production(Economy, Buildings, Transports, Sink, options) {
        for (const CommandKind kindOfCommand :
             {CommandKind::ProduceUnit, CommandKind::CancelProduction, CommandKind::SetRallyPoint}) {
            Router.RegisterHandler(kindOfCommand, Production);
        }
    }

    CommandResult Order(const EntityKey& building, std::string unit) {
        Clock.Now += 1;
        return Command(Player, CommandKind::ProduceUnit, Payload::Production{building, std::move(unit)});
    }
    CommandResult Cancel(const EntityKey& building, std::optional<int> index = {}, std::string unit = {}) {
        Clock.Now += 1;
        return Command(Player, CommandKind::CancelProduction, Payload::Cancellation{building, index, std::move(unit)});
    }
    void Order(const EntityKey& building, std::string unit, int count) {
        // ASSERT_EQ leaves only this helper when it fails: the remaining units aren't ordered, but
        // the calling test goes on.
        for (; count > 0; --count) {
            ASSERT_EQ(Order(building, unit).Status, CommandStatus::Accepted);
        }
    }
    /// What the building works on; throws when it has nothing to do.
    ProductionItemSnapshot FrontOf(const EntityKey& building) const {
        return Production.TryGetSnapshot(building).value().Items.at(0);
    }
    std::vector<std::string> QueueOf(const EntityKey& building) const {
        std::vector<std::string> units;
        // Held in a local, as a loop straight over the temporary's items could outlive the
        // snapshot they belong to. A building without a queue makes value() throw.
        const auto queue = Production.TryGetSnapshot(building).value();
        for (const ProductionItemSnapshot& item : queue.Items) {
            units.push_back(item.UnitType.ToString());
        }
        return units;
    }
    double Credits() const { return Economy.GetCredits(PlayerOwner); }

    // Stands before Production because members are built in the order of their declaration and
    // Production's constructor takes it.
    RecordedSpawns Sink;
    ProductionRules Production;
    EntityKey Power = Grant(PlayerOwner, "PowerPlant", {10, 40});
    EntityKey Barracks = Grant(PlayerOwner, "Barracks", {20, 40});
};

TEST_F(ProductionRulesTests, AUnitIsPaidTrainedAndSentToTheRallyPoint) {
    const UnitDefinition& minigunner = UnitDefinitions::Get("Minigunner");
    const WorldPosition rally{300, 0, 300};
    ASSERT_EQ(Command(Player, CommandKind::SetRallyPoint, Payload::BuildingAt{Barracks, rally}).Status,
              CommandStatus::Accepted);
    ASSERT_EQ(Order(Barracks, "Minigunner").Status, CommandStatus::Accepted);
    EXPECT_EQ(Credits(), 20000 - minigunner.Cost);

    Production.Tick(minigunner.BuildTime / 4);
    const ProductionQueueSnapshot queue = Production.TryGetSnapshot(Barracks).value();
    EXPECT_EQ(queue.RallyPoint, rally);
    EXPECT_EQ(queue.Items.front().ProgressFraction, 0.25);
    EXPECT_TRUE(Sink.Spawns.empty());

    Production.Tick(minigunner.BuildTime);
    ASSERT_EQ(Sink.Spawns.size(), 1u);
    const auto& [unit, producer, destination] = Sink.Spawns.front();
    EXPECT_EQ(producer, Barracks);
    EXPECT_EQ(destination, rally);
    EXPECT_EQ(Entity(unit).Owner, PlayerOwner);
    EXPECT_EQ(Entity(unit).HitPoints, minigunner.Hp);
    EXPECT_TRUE(QueueOf(Barracks).empty());
}

TEST_F(ProductionRulesTests, RefusalsNameWhatIsMissingMostImportantFirst) {
    const EntityKey factory = Grant(PlayerOwner, "WarFactory", {30, 40});
    // With an empty purse the next three orders all lack money, yet that is named only when
    // nothing else is wrong. The barracks can't make the tank at all, and the factory lacks a
    // prerequisite for the harvester.
    ASSERT_TRUE(Economy.RemoveCredits(PlayerOwner, Credits()));
    EXPECT_EQ(Order(Barracks, "MediumTank").Reason, SafeRefusal::ProducerUnavailable);
    EXPECT_EQ(Order(factory, "Harvester").Reason, SafeRefusal::MissingPrerequisites);
    EXPECT_EQ(Order(Barracks, "Minigunner").Reason, SafeRefusal::InsufficientCredits);
    Economy.AddCredits(PlayerOwner, 100);
    EXPECT_EQ(Order(Barracks, "Minigunner").Status, CommandStatus::Accepted);
}

TEST_F(ProductionRulesTests, TrucksAndConstructionVehiclesAreFew) {
    Grant(PlayerOwner, "CommunicationsCenter", {40, 50});
    Grant(PlayerOwner, "ServiceDepot", {50, 50});
    const EntityKey factory = Grant(PlayerOwner, "WarFactory", {30, 40});
    AddUnit(PlayerOwner, 700, 700, "SupplyTruck");
    // One truck on the map and three in the queue make four, and the fifth is refused: both places
    // count toward the limit. For the MCV a single one in the queue is enough.
    Order(factory, "SupplyTruck", 3);
    EXPECT_EQ(Order(factory, "SupplyTruck").Reason, SafeRefusal::UnitLimit);
    Order(factory, "MCV", 1);
    EXPECT_EQ(Order(factory, "MCV").Reason, SafeRefusal::UnitLimit);
}

TEST_F(ProductionRulesTests, LittlePowerSlowsAndSpareTimeGoesToTheNext) {
    const double seconds = UnitDefinitions::Get("Minigunner").BuildTime;
    Order(Barracks, "Minigunner", 3);
    Earn(0);
    ASSERT_EQ(Economy.GetEnergyMultiplier(PlayerOwner), 1);
    // The first unit takes one build time and the half left over goes to the second, which
    // therefore stands at 0.5 after the same tick.
    Production.Tick(seconds * 1.5);
    EXPECT_EQ(Sink.Spawns.size(), 1u);
    EXPECT_EQ(FrontOf(Barracks).ProgressFraction, 0.5);

    // Eleven barracks on one plant.
    for (int more = 0; more < 9; ++more) {
        Grant(PlayerOwner, "Barracks", {5 + 8 * more, 70});
    }
    Earn(0);
    const double power = Economy.GetEnergyMultiplier(PlayerOwner);
    ASSERT_LT(power, 1);
    // Progress is time multiplied by power, so dividing by the multiplier cancels the slowdown. At
    // 0.5, say, the tick lasts half a build time but adds a quarter, from 0.5 to 0.75. The
    // division may round, hence the tolerance.
    Production.Tick(0.25 * seconds / power);
    EXPECT_NEAR(FrontOf(Barracks).ProgressFraction, 0.75, 1e-9);

    // Without the plant production stands still: a tick of 100 doesn't finish even the unit that
    // is three quarters done.
    ASSERT_TRUE(Buildings.DestroyBuilding(Power));
    Earn(0);
    Production.Tick(100);
    EXPECT_EQ(Sink.Spawns.size(), 1u);
}

TEST_F(ProductionRulesTests, CancellingGivesBackWhatIsNotBuiltYet) {
    const UnitDefinition& minigunner = UnitDefinitions::Get("Minigunner");
    Order(Barracks, "Minigunner", 2);
    Production.Tick(minigunner.BuildTime / 2);
    // Without an index the last item goes first. It hasn't been started, so its whole price comes
    // back and only one unit remains paid for.
    ASSERT_EQ(Cancel(Barracks).Status, CommandStatus::Accepted);
    EXPECT_EQ(Credits(), 20000 - minigunner.Cost);
    // The remaining one is half done and returns half its price, rounded down: 50 for a price of
    // 100. After that the queue is empty and a further cancellation is refused.
    ASSERT_EQ(Cancel(Barracks).Status, CommandStatus::Accepted);
    EXPECT_EQ(Credits(), 20000 - minigunner.Cost + std::floor(minigunner.Cost / 2));
    EXPECT_EQ(Cancel(Barracks).Reason, SafeRefusal::ProducerUnavailable);
}

TEST_F(ProductionRulesTests, TheItemNearestToWhereThePlayerSawItIsCancelled) {
    // The queue is Minigunner, RocketSoldier, Minigunner, with places counted from one. Place 2
    // holds the RocketSoldier and both Minigunners are one step away: the earlier goes. Place 3
    // matches exactly. Place 64 is past the end, yet the only RocketSoldier is still the nearest.
    // A type that isn't queued, such as Grenadier, leaves the queue untouched.
    const struct {
        std::optional<int> Index;
        const char* Unit;
        std::vector<std::string> Left;
    } cases[] = {
        {2, "Minigunner", {"RocketSoldier", "Minigunner"}},
        {3, "Minigunner", {"Minigunner", "RocketSoldier"}},
        {64, "RocketSoldier", {"Minigunner", "Minigunner"}},
        {1, "", {"Minigunner", "RocketSoldier"}},
        {1, "Grenadier", {"Minigunner", "RocketSoldier", "Minigunner"}},
    };
    Grant(PlayerOwner, "Refinery", {30, 50});
    for (const auto& [index, unit, left] : cases) {
        Production.Forget(Barracks);
        Order(Barracks, "Minigunner", 1);
        Order(Barracks, "RocketSoldier", 1);
        Order(Barracks, "Minigunner", 1);
        Cancel(Barracks, index, unit);
        EXPECT_EQ(QueueOf(Barracks), left) << *index << " " << unit;
    }
}

TEST_F(ProductionRulesTests, UnitsLeaveEightAtATimeAndKeepApart) {
    Order(Barracks, "Minigunner", 9);
    // Long enough for all nine. The ninth then comes out with a tick of no length, so it was
    // finished and only waited for its turn: the limit of eight is per tick.
    Production.Tick(1000);
    EXPECT_EQ(Sink.Spawns.size(), 8u);
    Production.Tick(0);
    ASSERT_EQ(Sink.Spawns.size(), 9u);

    for (std::size_t unit = 0; unit < Sink.Spawns.size(); ++unit) {
        const WorldPosition position = Entity(Sink.Spawns[unit].Unit).Position;
        const auto cell = Grid.WorldToCell(position);
        EXPECT_TRUE(Grid.IsWalkable(*cell));
        for (std::size_t other = 0; other < unit; ++other) {
            EXPECT_GE(GroundDistance(position, Entity(Sink.Spawns[other].Unit).Position), 3.75);
        }
    }
    // Toward the middle of the map, as no enemy has a yard.
    EXPECT_GT(Entity(Sink.Spawns.front().Unit).Position.X, Entity(Barracks).Position.X);
    // The map's middle lies to the right of the barracks at column 20, and this yard, at column 2,
    // to the left. So the side on which units leave turns round.
    Grant(EnemyOwner, "ConstructionYard", {2, 40});
    Order(Barracks, "Minigunner", 1);
    Production.Tick(1000);
    EXPECT_LT(Entity(Sink.Spawns.back().Unit).Position.X, Entity(Barracks).Position.X);
}

TEST_F(ProductionRulesTests, VehiclesLeaveByTheGatesOfTheirFactoryUnlessTheseAreBuiltUp) {
    const auto leave = [&](CellCoordinate cell) {
        const EntityKey factory = Grant(PlayerOwner, "WarFactory", cell);
        Order(factory, "Humvee", 1);
        Production.Tick(1000);
        return GroundVector::Between(Entity(factory).Position, Entity(Sink.Spawns.back().Unit).Position);
    };
    const GroundVector exit = leave({30, 40});
    EXPECT_LT(exit.Z, -16);
    EXPECT_NEAR(exit.X, 0, 4);

    // Two rows of wall, 18 and 19, right before the second factory at row 20, on the side where
    // the first vehicle came out. The next one must appear elsewhere.
    for (int x = 28; x < 37; ++x) {
        Grant(PlayerOwner, "Wall", {x, 18});
        Grant(PlayerOwner, "Wall", {x, 19});
    }
    EXPECT_GT(leave({30, 20}).Z, -16);
}

TEST_F(ProductionRulesTests, WhoFindsTheRallyPointTakenStandsBesideIt) {
    const WorldPosition rally{300, 0, 300};
    Command(Player, CommandKind::SetRallyPoint, Payload::BuildingAt{Barracks, rally});
    // The rally point and the place 6 to its right are taken, so the soldier gets the one 60
    // degrees round the same circle: 3 across and 6 * sqrt(0.75), about 5.2, along Z. The Fighter
    // stands only 0.2 from there and doesn't count as in the way.
    AddUnit(PlayerOwner, rally.X, rally.Z);
    AddUnit(PlayerOwner, rally.X + 6, rally.Z);
    AddUnit(PlayerOwner, rally.X + 3, rally.Z + 5, "Fighter");
    Order(Barracks, "Minigunner", 1);
    Production.Tick(1000);
    const WorldPosition found = Sink.Spawns.front().Rally;
    EXPECT_NEAR(found.X, rally.X + 3, 1e-9);
    EXPECT_NEAR(found.Z, rally.Z + 6 * std::sqrt(0.75), 1e-9);
}

/// Two strips from top to bottom: crystal ahead of the barracks, and on the way to the middle of the map a river with a
/// bridge.
class ProductionBesideDangersTests : public ProductionRulesTests {
protected:
    ProductionBesideDangersTests() : ProductionRulesTests({}, MatchKind::Normal, Ground()) {}

    // Static, as it is called for an argument of the base constructor, before the object exists.
    static MapBlueprintParts Ground() {
        MapBlueprintParts ground = OpenGround();
        for (int z = 0; z < 96; ++z) {
            ground.ResourceFields.push_back({Crystal, z, 300, 300});
        }
        // The border between columns 40 and 41. Two cells wide, the river covers both, and 768
        // around a centre of 384 takes it from edge to edge. The bridge lies about level with the
        // barracks at row 40, so the far bank can be reached.
        const double middle = (River + 1) * TestGrid::CellSize;
        ground.Obstacles = {
            {ObstacleKind::River, "", middle, 384, 2 * TestGrid::CellSize, 768, 1, 0, true},
            {ObstacleKind::Bridge, "", middle, 41 * TestGrid::CellSize, 2 * TestGrid::CellSize, 24, 1, 0, false}};
        return ground;
    }
    /// The cells where soldiers appear and gather.
    std::vector<CellCoordinate> PlacesOf(const EntityKey& barracks, int soldiers) {
        // A single tick lets out eight at most, so a larger number would leave some soldiers
        // unseen.
        Order(barracks, "Minigunner", soldiers);
        Production.Tick(1000);
        std::vector<CellCoordinate> places;
        for (const RecordedSpawns::Spawn& spawn : Sink.Spawns) {
            places.push_back(*Grid.WorldToCell(Entity(spawn.Unit).Position));
            places.push_back(*Grid.WorldToCell(spawn.Rally));
        }
        return places;
    }

    static constexpr int Crystal = 27;
    static constexpr int River = 40;
};

TEST_F(ProductionBesideDangersTests, SoldiersDontGatherWhereCrystalGrows) {
    for (const CellCoordinate& place : PlacesOf(Barracks, 8)) {
        // Keeps two whole columns, 25 and 26, between the soldiers and the crystal.
        EXPECT_LT(place.X, Crystal - 2);
    }
}

TEST_F(ProductionBesideDangersTests, NobodyCrossesTheRiverUnasked) {
    // From column 37 the middle of the map lies beyond the river, and the bridge makes it
    // reachable, so neither direction nor reachability alone would keep soldiers on this side.
    for (const CellCoordinate& place : PlacesOf(Grant(PlayerOwner, "Barracks", {37, 40}), 8)) {
        EXPECT_LT(place.X, River);
    }
}

TEST_F(ProductionBesideDangersTests, NobodyAppearsOrGathersOutsideClosedWalls) {
    const EntityKey barracks = Grant(PlayerOwner, "Barracks", {70, 40});
    // Right behind the building, on the side to which soldiers leave.
    const CellRectangle yard{70, 30, 15, 20};
    yard.GrownBy(1).ForEach([&](CellCoordinate cell) {
        if (!yard.Contains(cell)) {
            Grant(PlayerOwner, "Wall", cell);
        }
    });
    for (const CellCoordinate& place : PlacesOf(barracks, 8)) {
        EXPECT_TRUE(yard.Contains(place)) << place.X << " " << place.Z;
    }
}

TEST_F(ProductionRulesTests, ARefineryBringsItsHarvester) {
    Router.RegisterHandler(CommandKind::PlaceBuilding, Buildings);
    Grant(PlayerOwner, "ConstructionYard", {10, 45});
    ASSERT_EQ(Command(Player, CommandKind::PlaceBuilding, Payload::Placement{"Refinery", 16, 45}).Status,
              CommandStatus::Accepted);
    Production.Tick(1);
    EXPECT_TRUE(Sink.Spawns.empty());
    Buildings.ConstructionTick(1000);
    // No order is given for the harvester; the finished refinery brings it. Two ticks are allowed,
    // and the count shows that it comes just once.
    Production.Tick(1);
    Production.Tick(1);
    ASSERT_EQ(Sink.Spawns.size(), 1u);
    EXPECT_EQ(Entity(Sink.Spawns.front().Unit).DefinitionId, "Harvester");
    EXPECT_EQ(Entity(Sink.Spawns.front().Producer).DefinitionId, "Refinery");
}

TEST_F(ProductionRulesTests, AQueueGoesWithItsBuilding) {
    Order(Barracks, "Minigunner", 2);
    // Taken after both units are paid. That the sum is unchanged at the end means a lost building
    // brings no refund.
    const double credits = Credits();
    EXPECT_EQ(Production.SnapshotAll().size(), 2u);
    Buildings.DestroyBuilding(Barracks);
    Production.Reconcile();
    EXPECT_EQ(Production.TryGetSnapshot(Barracks), std::nullopt);
    EXPECT_EQ(Credits(), credits);
}

TEST_F(ProductionRulesTests, TheComputerBuildsAtThePaceOfItsDifficulty) {
    const EntityKey barracks = Grant(EnemyOwner, "Barracks", {60, 40});
    ASSERT_EQ(Command(Enemy, CommandKind::ProduceUnit, Payload::Production{barracks, "Minigunner"}).Status,
              CommandStatus::Accepted);
    const double seconds = FactionDefinitions::Unit(Faction::Syndicate, "Minigunner").BuildTime;
    // The fixture's default difficulty, easy, stretches the time by half: 10 would become 15. The
    // base figure is that of the enemy's faction.
    EXPECT_EQ(FrontOf(barracks).TotalTime, seconds * 1.5);
}

/// Room for three units on the whole map.
class SandboxProductionTests : public ProductionRulesTests {
protected:
    SandboxProductionTests() : ProductionRulesTests({.UnitLimit = 3, .IsSandbox = true}, MatchKind::Sandbox) {}
};

TEST_F(SandboxProductionTests, AFinishedUnitWaitsForRoom) {
    const double credits = Credits();
    // One unit plus two in the queue reach the limit of three, so the order is still accepted.
    AddUnit(EnemyOwner, 8, 8);
    Order(Barracks, "Minigunner", 2);
    // One drives, and one rides along.
    const EntityKey carrier = AddUnit(AllyOwner, 16, 8, "APC");
    ASSERT_TRUE(Transports.TryBoard(AddUnit(AllyOwner, 16, 8, "Minigunner"), carrier));
    EXPECT_EQ(Order(Barracks, "Minigunner").Reason, SafeRefusal::UnitLimit);
    Production.Tick(1000);
    EXPECT_TRUE(Sink.Spawns.empty());
    EXPECT_TRUE(FrontOf(Barracks).BlockedByCapacity);

    // Frees just the passenger's place, which had counted like any other: one of the two soldiers
    // appears and the other stays behind.
    Transports.Forget(carrier);
    Production.Tick(1);
    EXPECT_EQ(Sink.Spawns.size(), 1u);
    // In a sandbox the one that is left over costs nothing.
    Production.Tick(1);
    // Both were paid and one is kept. The other comes back at full price although it has been
    // worked on, unlike in a normal match.
    ASSERT_EQ(Cancel(Barracks).Status, CommandStatus::Accepted);
    EXPECT_EQ(Credits(), credits - UnitDefinitions::Get("Minigunner").Cost);
}

TEST_F(SandboxProductionTests, ARefineryBringsItsHarvesterOnceThereIsRoom) {
    Router.RegisterHandler(CommandKind::PlaceBuilding, Buildings);
    Grant(PlayerOwner, "ConstructionYard", {10, 45});
    ASSERT_EQ(Command(Player, CommandKind::PlaceBuilding, Payload::Placement{"Refinery", 16, 45}).Status,
              CommandStatus::Accepted);
    // Three units of another owner fill the map, as the limit isn't counted per owner.
    AddUnit(EnemyOwner, 8, 8);
    AddUnit(EnemyOwner, 16, 8);
    const EntityKey last = AddUnit(EnemyOwner, 24, 8);
    Buildings.ConstructionTick(1000);
    Production.Tick(1);
    EXPECT_TRUE(Sink.Spawns.empty());
    Authority.RemoveEntity(last);
    Production.Tick(1);
    Production.Tick(1);
    ASSERT_EQ(Sink.Spawns.size(), 1u);
    EXPECT_EQ(Entity(Sink.Spawns.front().Unit).DefinitionId, "Harvester");
}

TEST_F(SandboxProductionTests, ItsOwnerMayHaveAllUnitsAtOnce) {
    const EntityKey factory = Grant(PlayerOwner, "WarFactory", {30, 40});
    // Refused before the privileges and accepted after them, so it is the unlocking that lifts the
    // prerequisites. Instant building then finishes the unit in a tick of no length.
    ASSERT_EQ(Order(factory, "MCV").Reason, SafeRefusal::MissingPrerequisites);
    Buildings.SetPrivileges(/*unlockTech=*/true, /*instant=*/true);
    Order(factory, "MCV", 1);
    Production.Tick(0);
    EXPECT_EQ(Sink.Spawns.size(), 1u);

    // Not without any power.
    Buildings.DestroyBuilding(Power);
    Earn(0);
    Order(Barracks, "Minigunner", 1);
    Production.Tick(1);
    EXPECT_EQ(Sink.Spawns.size(), 1u);
}

TEST(ProductionRulesOptionsTests, ModesDiffer) {
    EXPECT_EQ(ProductionRulesOptions::FromMode(MatchKind::Sandbox).UnitLimit, 200);
    EXPECT_EQ(ProductionRulesOptions::FromMode(MatchKind::Blitz).ProductionSpeedMultiplier, 2);
}

}  // namespace
}  // namespace Ordovan::Rules
