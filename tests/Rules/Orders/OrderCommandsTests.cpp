#include <gtest/gtest.h>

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

TEST_F(OrderCommandsTests, TheUnarmedFollowFightersOrOnlyMove) {
    const EntityKey medic = AddUnit(PlayerOwner, 100, 100, "Medic");
    const EntityKey tank = AddUnit(PlayerOwner, 110, 100);
    Send(CommandKind::AttackMove, {medic}, {400, 0, 400});
    EXPECT_TRUE(OrderOf(medic).As<Task::Move>());
    const EntityKey decoy = AddUnit(PlayerOwner, 120, 100, "Decoy");
    Send(CommandKind::AttackMove, {medic, decoy}, {400, 0, 300});
    EXPECT_TRUE(OrderOf(medic).As<Task::Move>()) << "that is nobody to go behind";
    Send(CommandKind::AttackMove, {medic, tank}, {400, 0, 400});
    EXPECT_TRUE(OrderOf(medic).As<Task::Escort>());
    EXPECT_TRUE(OrderOf(tank).As<Task::AttackMove>());
}

TEST_F(OrderCommandsTests, WhatNobodyCouldDoIsRefused) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100);
    const EntityKey dog = AddUnit(PlayerOwner, 100, 110, "AttackDog");
    const EntityKey soldier = AddUnit(PlayerOwner, 100, 120, "RocketSoldier");
    const EntityKey yard = AddBuilding(PlayerOwner, 100, 130, "ConstructionYard");
    const EntityKey gunship = AddUnit(EnemyOwner, 200, 100, "Gunship");
    const EntityKey enemyTank = AddUnit(EnemyOwner, 200, 110);
    const EntityKey mine = AddBuilding(EnemyOwner, 200, 120, "Mine");
    const struct {
        std::vector<EntityKey> Units;
        EntityKey Target;
        SafeRefusal Answer;
    } cases[] = {{{tank, dog}, gunship, SafeRefusal::OutOfTheirPower},
                 {{tank, soldier}, gunship, SafeRefusal::None},
                 {{dog}, enemyTank, SafeRefusal::OutOfTheirPower},
                 {{tank, soldier}, mine, SafeRefusal::OutOfTheirPower}};
    for (const auto& [units, target, answer] : cases) {
        EXPECT_EQ(Command(Player, CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(units), target}).Reason, answer)
            << Entity(target).DefinitionId.Text();
        Clock.Now += 10;
    }
    EXPECT_EQ(Command(Player, CommandKind::SellBuilding, Payload::Entity{yard, true}).Reason, SafeRefusal::OnlyAtOnce);
}

TEST_F(OrderCommandsTests, SixteenPlacesCanWaitInLine) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100);
    for (int i = 1; i <= 17; ++i) {
        Append(CommandKind::Move, {tank}, {100.0 + 10 * i, 0, 100});
    }
    EXPECT_EQ(Command(Player, CommandKind::Move, Payload::UnitsAt{{tank.Id}, {280, 0, 100}, true}).Reason,
              SafeRefusal::OnlyAtOnce);
    EXPECT_EQ(OrderOf(tank).TargetPos->X, 110);
    const auto& next = Orders.Book.Find(tank)->Next;
    EXPECT_EQ(next.size(), 16u);
    EXPECT_EQ(next.back().TargetPos->X, 270);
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
    Obey(CommandKind::Scatter, Payload::Units{IdsOf(group)});
    PlayUntilArrived(group, 5);
    EXPECT_GT(SmallestGap(group), 8);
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
    Append(CommandKind::AttackMove, {tank}, {300, 0, 200});
    Orders.Movement.RequestMove(harvester, {300, 0, 300});
    Orders.Commands.SendTo(enemy, {300, 0, 300});

    const auto markers = Orders.Markers.Snapshot(PlayerOwner);
    ASSERT_EQ(markers->size(), 1u);
    EXPECT_EQ(markers->front(), (OwnOrderSnapshot{.Unit = tank,
                                                  .Kind = OrderMarkerKind::Move,
                                                  .Goal = WorldPosition{300, 0, 100},
                                                  .Waypoints = {{OrderMarkerKind::AttackMove, {300, 0, 200}}}}));
    Play(1);
    EXPECT_EQ(Orders.Markers.Snapshot(EnemyOwner)->size(), 1u);
    EXPECT_EQ(Orders.Markers.Snapshot(PlayerOwner), markers);
    Obey(CommandKind::Stop, Payload::Units{{tank.Id}});
    EXPECT_TRUE(Orders.Markers.Snapshot(PlayerOwner)->empty());
}

TEST_F(OrderCommandsTests, PlayersSeeNothingOfWhatStandsWhereTheySendSomebody) {
    const std::vector<EntityKey> group = AddGroup({100, 0, 100}, 6);
    const auto show = [&] {
        Send(CommandKind::Move, group, {404, 0, 404});
        Append(CommandKind::Move, group, {404, 0, 204});
        return *Orders.Markers.Snapshot(PlayerOwner);
    };
    const auto before = show();
    const WorldPosition goal = *OrderOf(group.front()).TargetPos;
    ASSERT_TRUE(Grid.TryReserveFootprint({48, 48, 5, 5}, 77));
    ASSERT_TRUE(Grid.TryReserveFootprint({50, 25, 1, 1}, 78));
    EXPECT_EQ(show(), before);
    EXPECT_NE(*OrderOf(group.front()).TargetPos, goal);
}

}  // namespace
}  // namespace Ordovan::Rules
