#include "Rules/Orders/OrdersFixture.h"

namespace Ordovan::Rules {
namespace {

struct OrderCommandsTests : ::testing::Test, OrdersFixture {
    const UnitOrder& OrderOf(const EntityKey& unit) const { return *Orders.Book.OrderOf(unit); }
};

TEST_F(OrderCommandsTests, EveryoneGetsAPlaceOfHisOwn) {
    const std::vector<EntityKey> group = AddGroup({100, 0, 100});
    Send(CommandKind::Move, group, {400, 0, 400});
    for (const EntityKey& unit : group) {
        EXPECT_EQ(OrderOf(unit).SharedGoal, (WorldPosition{400, 0, 400}));
        for (const EntityKey& other : group) {
            EXPECT_TRUE(unit == other || GroundDistance(*OrderOf(unit).TargetPos, *OrderOf(other).TargetPos) > 5.999);
        }
    }
}

TEST_F(OrderCommandsTests, VehiclesBackUpToWhatLiesCloseBehind) {
    struct Case {
        CommandKind Kind;
        Name Unit;
        double Behind;
        bool Reverses;
    };
    // All look toward -z.
    for (const Case& c : {Case{CommandKind::Move, "MediumTank", 39, true},
                          {CommandKind::Move, "MediumTank", 41, false},
                          {CommandKind::Move, "MediumTank", -30, false},
                          {CommandKind::Move, "Minigunner", 30, false},
                          {CommandKind::Move, "Gunship", 30, false},
                          {CommandKind::AttackMove, "MediumTank", 30, false},
                          {CommandKind::ReverseMove, "MediumTank", 200, true}}) {
        const EntityKey unit = AddUnit(PlayerOwner, 300, 300, c.Unit);
        Send(c.Kind, {unit}, {300, 0, 300 + c.Behind});
        EXPECT_EQ(Orders.Book.IsReversing(unit), c.Reverses) << c.Unit.Text() << " " << c.Behind;
    }
}

TEST_F(OrderCommandsTests, OnlyTheFirstLegIsDrivenBackwards) {
    const EntityKey tank = AddUnit(PlayerOwner, 300, 300);
    Send(CommandKind::Move, {tank}, {300, 0, 320});
    Send(CommandKind::QueueMove, {tank}, {500, 0, 320});
    Play(1);
    EXPECT_TRUE(Orders.Book.IsReversing(tank));
    Play(5);
    EXPECT_GT(At(tank).X, 310);
    EXPECT_FALSE(Orders.Book.IsReversing(tank));
}

TEST_F(OrderCommandsTests, HoweverOftenSomebodyClicksNobodyComesCloserThanNeedBe) {
    const EntityKey target = AddUnit(EnemyOwner, 330, 300, "Medic", 1e6);
    for (const Name shooter : {"Sniper", "Artillery"}) {
        const EntityKey unit = AddUnit(PlayerOwner, 300, 300, shooter, 1e6);
        for (int click = 0; click < 20; ++click) {
            Obey(CommandKind::AttackTarget, Payload::UnitsTarget{{unit.Id}, target});
            Step();
        }
        EXPECT_EQ(At(unit).X, 300) << shooter.Text();
        Authority.RemoveEntity(unit);
    }
}

TEST_F(OrderCommandsTests, WhoCantObeySaysSo) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100);
    const EntityKey truck = AddUnit(PlayerOwner, 120, 100, "SupplyTruck");
    const EntityKey plane = AddUnit(EnemyOwner, 300, 100, "Fighter");
    Orders.Hooks.IsImmobile = [&](const EntityKey& unit) { return unit == truck; };
    const auto reason = [this](CommandKind kind, CommandPayload payload) {
        Clock.Now += 10;
        return Command(Player, kind, std::move(payload)).Reason;
    };
    const WorldPosition place{300, 0, 300};
    EXPECT_EQ(reason(CommandKind::Move, Payload::UnitsAt{{truck.Id}, place}), SafeRefusal::OutOfTheirPower);
    EXPECT_EQ(reason(CommandKind::Move, Payload::UnitsAt{{truck.Id, tank.Id}, place}), SafeRefusal::None);
    EXPECT_EQ(reason(CommandKind::AttackTarget, Payload::UnitsTarget{{truck.Id, tank.Id}, plane}),
              SafeRefusal::OutOfTheirPower);
    EXPECT_EQ(reason(CommandKind::Stop, Payload::Units{{truck.Id}}), SafeRefusal::None);
}

TEST_F(OrderCommandsTests, TheUnarmedOnlyMove) {
    const EntityKey medic = AddUnit(PlayerOwner, 100, 100, "Medic");
    const EntityKey tank = AddUnit(PlayerOwner, 110, 100);
    Send(CommandKind::AttackMove, {medic, tank}, {400, 0, 400});
    EXPECT_TRUE(OrderOf(medic).As<Task::Move>());
    EXPECT_TRUE(OrderOf(tank).As<Task::AttackMove>());
}

TEST_F(OrderCommandsTests, SixteenPlacesCanWaitInLine) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100);
    for (int i = 1; i <= 18; ++i) {
        Send(CommandKind::QueueMove, {tank}, {100.0 + 10 * i, 0, 100});
    }
    EXPECT_EQ(OrderOf(tank).TargetPos->X, 110);
    const auto& waypoints = std::get<Task::Move>(OrderOf(tank).Task).Waypoints;
    EXPECT_EQ(waypoints.size(), 16u);
    EXPECT_EQ(waypoints.back().Goal.X, 270);
}

TEST_F(OrderCommandsTests, ABlockedGoalGivesWayToTheNearestFreeCell) {
    ASSERT_TRUE(Grid.TryReserveFootprint({30, 30, 5, 5}, 1));
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100);
    Send(CommandKind::Move, {tank}, {260, 0, 249});
    EXPECT_EQ(OrderOf(tank).TargetPos, (WorldPosition{260, 0, 236}));
    // Whoever flies doesn't mind.
    const EntityKey gunship = AddUnit(PlayerOwner, 100, 100, "Gunship");
    Send(CommandKind::Move, {gunship}, {260, 0, 249});
    EXPECT_EQ(OrderOf(gunship).TargetPos, (WorldPosition{260, 0, 249}));
}

TEST_F(OrderCommandsTests, StopKeepsTheStance) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100);
    Obey(CommandKind::SetStance, Payload::UnitsStance{{tank.Id}, UnitStance::Hold});
    Send(CommandKind::Move, {tank}, {400, 0, 100});
    Play(1);
    Obey(CommandKind::Stop, Payload::Units{{tank.Id}});
    const double stopped = At(tank).X;
    Play(1);
    EXPECT_EQ(At(tank).X, stopped);
    EXPECT_EQ(Orders.Book.Find(tank)->Stance, UnitStance::Hold);
}

TEST_F(OrderCommandsTests, ScatteredUnitsPart) {
    const std::vector<EntityKey> group{AddUnit(PlayerOwner, 100, 100), AddUnit(PlayerOwner, 100, 100),
                                       AddUnit(PlayerOwner, 100, 100)};
    for (const EntityKey& unit : group) {
        Obey(CommandKind::Scatter, Payload::Units{{unit.Id}});
    }
    PlayUntilArrived(group, 5);
    EXPECT_GT(SmallestGap(group), 4);
    EXPECT_NEAR(GroundDistance(At(group[0]), {100, 0, 100}), 12, 0.5);
}

TEST_F(OrderCommandsTests, WhoeverIsSteeredTakesNoOrders) {
    const EntityKey steered = AddUnit(PlayerOwner, 100, 100);
    const EntityKey free = AddUnit(PlayerOwner, 110, 100);
    Orders.Hooks.IsPassive = [&](const EntityKey& unit) { return unit == steered; };
    Send(CommandKind::Move, {steered, free}, {400, 0, 100});
    EXPECT_EQ(Orders.Book.OrderOf(steered), nullptr);
    EXPECT_NE(Orders.Book.OrderOf(free), nullptr);
}

TEST_F(OrderCommandsTests, PlayersSeeWhatTheyHaveTold) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100);
    const EntityKey harvester = AddUnit(PlayerOwner, 100, 150, "Harvester");
    const EntityKey enemy = AddUnit(EnemyOwner, 400, 400);
    Send(CommandKind::Move, {tank}, {300, 0, 100});
    Send(CommandKind::QueueMove, {tank}, {300, 0, 200});
    Orders.Movement.RequestMove(harvester, {300, 0, 300});
    Orders.Commands.SendTo(enemy, {300, 0, 300});

    const auto markers = Orders.Markers.Snapshot(PlayerOwner);
    ASSERT_EQ(markers->size(), 1u);
    EXPECT_EQ(markers->front(), (OwnOrderSnapshot{.Unit = tank,
                                                  .Kind = OrderMarkerKind::Move,
                                                  .Goal = WorldPosition{300, 0, 100},
                                                  .Waypoints = {{300, 0, 200}}}));
    Play(1);
    EXPECT_EQ(Orders.Markers.Snapshot(EnemyOwner)->size(), 1u);
    EXPECT_EQ(Orders.Markers.Snapshot(PlayerOwner), markers);
    Obey(CommandKind::Stop, Payload::Units{{tank.Id}});
    EXPECT_TRUE(Orders.Markers.Snapshot(PlayerOwner)->empty());
}

}  // namespace
}  // namespace Ordovan::Rules
