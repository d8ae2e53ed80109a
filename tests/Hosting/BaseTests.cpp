// What goes on in a base, as its player tells it: through orders, and seen as the player sees it.

#include <algorithm>
#include <gtest/gtest.h>

#include "Hosting/HostedMatch.h"

namespace Ordovan::Hosting {
namespace {

using namespace Match;

/// Crystal near the human's base, and some more across the map.
Rules::MatchSetup TwoFields() {
    MapBlueprintParts parts = SmallBattlefield();
    parts.ResourceFields.clear();
    for (int z = 18; z < 22; ++z) {
        parts.ResourceFields.push_back({20, z, 500, 500});
        parts.ResourceFields.push_back({40, z, 500, 500});
    }
    Rules::MatchSetup setup = SmallMatch();
    setup.Blueprint = std::make_shared<const MapBlueprint>(std::move(parts));
    return setup;
}

class BaseTests : public ::testing::Test, protected HostedMatch {
protected:
    BaseTests() : HostedMatch(TwoFields()) {
        Match.Start();
        Match.Rules().Economy.AddCredits(Human, 5000);
    }

    EntityKey Find(Name type) {
        const auto entities = Match.Rules().State().SnapshotEntities();
        const auto found = std::ranges::find_if(
            *entities, [&](const EntityState& entity) { return entity.Owner == Human && entity.DefinitionId == type; });
        return found->Key;
    }
    /// Nothing is known of one that hasn't had its first turn.
    HarvesterSnapshot Harvester(const EntityKey& key) {
        const auto known = Match.Rules().Harvesters.TryGetSnapshot(key);
        return known ? *known : HarvesterSnapshot();
    }
    /// Where the harvester takes crystal next, as the column of the map.
    int NextField(const EntityKey& harvester) {
        for (int seconds = 0; seconds < 120; ++seconds) {
            if (Harvester(harvester).IsHarvesting()) {
                return Harvester(harvester).TargetCell->X;
            }
            Play(1);
        }
        return -1;
    }
    void PlayUntilUnloaded(const EntityKey& harvester) {
        for (int seconds = 0; seconds < 200 && Harvester(harvester).State != HarvesterState::Depositing; ++seconds) {
            Play(1);
        }
    }
};

TEST_F(BaseTests, HarvestersGoWhereTheyAreToldAndComeBackThere) {
    const EntityKey harvester = Find("Harvester");
    EXPECT_EQ(NextField(harvester), 20);
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, TestGrid::At(40, 19)});
    EXPECT_EQ(NextField(harvester), 40);
    PlayUntilUnloaded(harvester);
    EXPECT_EQ(NextField(harvester), 40);

    Order(CommandKind::Stop, Payload::Units{{harvester.Id}});
    const double cargo = Harvester(harvester).Cargo;
    Play(20);
    EXPECT_EQ(Harvester(harvester).Cargo, cargo);

    // Whoever gets out of the way goes on afterwards.
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, TestGrid::At(40, 19)});
    EXPECT_EQ(NextField(harvester), 40);
    Order(CommandKind::Scatter, Payload::Units{{harvester.Id}});
    Play(1);
    EXPECT_FALSE(Harvester(harvester).IsHarvesting());
    EXPECT_EQ(NextField(harvester), 40);
}

TEST_F(BaseTests, NewHarvestersHeedOnlyTheRallyPointOfARefinery) {
    EntityKey fresh;
    const Subscription listening =
        Match.Rules().Arrivals.Produced.Subscribe([&](const EntityKey& unit, const EntityKey&) { fresh = unit; });
    const auto gather = [&](const EntityKey& producer, int column) {
        Order(CommandKind::SetRallyPoint, Payload::BuildingAt{producer, TestGrid::At(column, 19)});
    };
    const auto fieldOfNextFrom = [&](const EntityKey& producer) {
        Order(CommandKind::ProduceUnit, Payload::Production{producer, "Harvester"});
        Play(30);
        return NextField(fresh);
    };
    Rules::MatchRules& rules = Match.Rules();
    rules.Economy.AddCredits(Human, 9000);
    const EntityKey refinery = Find("Refinery");
    const EntityKey factory = rules.Buildings.TryCreateStartingBuilding(Human, "WarFactory", {24, 40}).value();
    // Armies gather there.
    gather(factory, 40);
    EXPECT_NEAR(fieldOfNextFrom(factory), 20, 2);

    const EntityKey nearby = rules.Buildings.TryCreateStartingBuilding(Human, "Refinery", {34, 40}).value();
    gather(nearby, 40);
    EXPECT_NEAR(fieldOfNextFrom(nearby), 40, 2);
    EXPECT_NEAR(fieldOfNextFrom(refinery), 20, 2) << "nobody has told those from there";
    gather(refinery, 20);
    EXPECT_NEAR(fieldOfNextFrom(factory), 40, 2) << "it heeds the nearest";
}

TEST_F(BaseTests, AHarvesterThatEscapesWithoutARefineryWaitsAtTheYard) {
    const EntityKey harvester = Find("Harvester");
    ASSERT_NE(NextField(harvester), -1);
    Match.Rules().Buildings.DestroyBuilding(Find("Refinery"));
    Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{harvester.Id}});
    EXPECT_EQ(NextField(harvester), -1);
    EXPECT_LT(GroundDistance(Entity(harvester).Position, Entity(Find("ConstructionYard")).Position), 30);
}

TEST_F(BaseTests, HarvestersThatAreSentToOtherCrystalOfTheirFieldGoOnWorking) {
    std::vector<std::int64_t> harvesters;
    for (const int row : {18, 20, 21}) {
        const WorldPosition crystal = TestGrid::At(20, row);
        harvesters.push_back(Add(Human, "Harvester", crystal.X, crystal.Z).Id);
    }
    Play(2);
    Order(CommandKind::Move, Payload::UnitsAt{harvesters, TestGrid::At(20, 19)});
    Play(8);
    for (const HarvesterSnapshot& harvester : Match.Rules().Harvesters.SnapshotHarvesters()) {
        EXPECT_NE(harvester.State, HarvesterState::Idle);
    }
}

TEST_F(BaseTests, NewTanksComeOutWhereTheyCanGetAway) {
    const EntityKey factory = Match.Rules().Buildings.TryCreateStartingBuilding(Human, "WarFactory", {24, 40}).value();
    // There is room before the gates, but no way out.
    for (const CellRectangle& wall : {CellRectangle{23, 37, 7, 1}, {23, 38, 1, 2}, {29, 38, 1, 2}}) {
        ASSERT_TRUE(Match.Rules().Grid.TryReserveFootprint(wall, 9000));
    }
    Play(1);
    const WorldPosition rally{400, 0, 400};
    Order(CommandKind::SetRallyPoint, Payload::BuildingAt{factory, rally});
    Order(CommandKind::ProduceUnit, Payload::Production{factory, "MediumTank"});
    Play(50);
    EXPECT_LT(GroundDistance(Entity(Find("MediumTank")).Position, rally), 10);
}

TEST_F(BaseTests, WallsAroundTheNearestCrystalSendHarvestersElsewhere) {
    const EntityKey harvester = Find("Harvester");
    for (int along = 16; along < 24; ++along) {
        for (const CellCoordinate cell : {CellCoordinate{18, along},
                                          {22, along},
                                          {along + 2 < 22 ? along + 2 : 21, 16},
                                          {along + 2 < 22 ? along + 2 : 21, 23}}) {
            Match.Rules().Buildings.TryCreateStartingBuilding(Human, "Wall", cell);
        }
    }
    EXPECT_EQ(NextField(harvester), 40);
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, TestGrid::At(20, 19)});
    Play(30);
    EXPECT_EQ(NextField(harvester), 40) << "also one that was sent there";
}

TEST_F(BaseTests, WallsPushOwnTroopsAsideButNoEnemies) {
    const EntityKey tank = Add(Computer, "HeavyTank", 0, 0);
    const EntityKey soldier = Add(Human, "Minigunner", 0, 0);
    const auto placeUnder = [&](const EntityKey& unit) {
        for (int cell = 0; cell < 32 * 32; ++cell) {
            const CellCoordinate place{cell % 32, cell / 32};
            if (Match.Rules().Buildings.CheckPlacement(Human, "Wall", place) == SafeRefusal::None) {
                EntityState there = Entity(unit);
                there.Position = TestGrid::At(place.X, place.Z);
                Match.Rules().Authority.TryUpdateEntity(there);
                Order(CommandKind::PlaceBuilding, Payload::Placement{"Wall", place.X, place.Z});
                return Match.Rules().Grid.TryGetOccupant(place).has_value();
            }
        }
        return false;
    };
    EXPECT_TRUE(placeUnder(soldier));
    EXPECT_FALSE(placeUnder(tank));
    EXPECT_EQ(Feedback.TakeAnswers().back().Result.Reason, SafeRefusal::InvalidPlacement);
}

TEST_F(BaseTests, AConstructionVehicleUnfoldsOnceItStands) {
    const EntityKey vehicle = Add(Human, "MCV", 250, 300);
    const auto unfold = [&] {
        Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{vehicle.Id}, "DeployMcv"});
        return Feedback.TakeAnswers().back().Result.Reason;
    };
    Order(CommandKind::Move, Payload::UnitsAt{{vehicle.Id}, {250, 0, 340}});
    EXPECT_EQ(unfold(), SafeRefusal::InvalidPlacement);
    Play(15);
    EXPECT_EQ(unfold(), SafeRefusal::None);
    EXPECT_FALSE(Exists(vehicle));
}

}  // namespace
}  // namespace Ordovan::Hosting
