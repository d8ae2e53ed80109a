// Who fights whom when nobody has said so, and what becomes of orders to fight.

#include <algorithm>
#include <gtest/gtest.h>
#include <iterator>
#include <vector>

#include "Hosting/HostedMatch.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

class FightTests : public ::testing::Test, protected HostedMatch {
protected:
    FightTests() { Match.Start(); }

    EntityKey Build(std::int64_t owner, Name type, int x, int z) {
        return Match.Rules().Buildings.TryCreateStartingBuilding(owner, type, {x, z}).value();
    }
    std::vector<EntityKey> AddLine(std::int64_t owner, Name type, int count, double x) {
        std::vector<EntityKey> line;
        for (int i = 0; i < count; ++i) {
            line.push_back(Add(owner, type, x, 184 + 8 * i));
        }
        return line;
    }
    static std::vector<std::int64_t> IdsOf(const std::vector<EntityKey>& units) {
        std::vector<std::int64_t> ids;
        std::ranges::transform(units, std::back_inserter(ids), &EntityKey::Id);
        return ids;
    }
    int CountLiving(const std::vector<EntityKey>& units) const {
        return static_cast<int>(std::ranges::count_if(units, [this](const EntityKey& unit) { return Exists(unit); }));
    }
    /// The computer player gives an order.
    void OrderAsEnemy(CommandKind kind, CommandPayload payload) {
        const MatchStamp& stamp = Match.Rules().Stamp();
        Match.Rules().Router.Submit(enemy_, {stamp.MatchUid, stamp.Epoch, ++enemyOrders_, kind, std::move(payload)});
    }

private:
    ActorHandle enemy_ = Match.Rules().Authority.IssueActor(Computer, ActorNamespace::Ai);
    std::int64_t enemyOrders_ = 0;
};

TEST_F(FightTests, TanksBesideAFactoryTurnToWhoShootsAtThem) {
    Build(Computer, "WarFactory", 26, 23);
    const auto tanks = AddLine(Human, "MediumTank", 5, 194);
    Play(3);
    const auto soldiers = AddLine(Computer, "RocketSoldier", 5, 165);
    Play(30);
    EXPECT_EQ(CountLiving(soldiers), 0);
    EXPECT_EQ(CountLiving(tanks), 5);
}

TEST_F(FightTests, AnEnemyWhoSlipsAwayBeforeTheOrderArrivesIsSoughtWhereHeWasSeen) {
    const EntityKey tank = Add(Human, "MediumTank", 200, 300);
    const EntityKey prey = Add(Computer, "RepairVehicle", 285, 300);
    Match.Rules().RefreshFog();
    EntityState away = Entity(prey);
    away.Position.X = 340;
    Match.Rules().Authority.TryUpdateEntity(away);
    ASSERT_FALSE(Match.Rules().Visibility.IsVisible(1, away));
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, prey});
    const UnitOrder* order = Match.Rules().Orders.Book.OrderOf(tank);
    ASSERT_TRUE(order);
    EXPECT_EQ(order->TargetPos, (WorldPosition{285, 0, 300}));

    Order(CommandKind::Stop, Payload::Units{{tank.Id}});
    const EntityKey hidden = Add(Computer, "RepairVehicle", 450, 450);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, hidden});
    EXPECT_FALSE(Match.Rules().Orders.Book.OrderOf(tank)) << "nobody has ever seen it";
}

TEST_F(FightTests, AnEnemyWhoFleesIntoTheFogIsFoundAgain) {
    const EntityKey tank = Add(Human, "MediumTank", 200, 300);
    const EntityKey prey = Add(Computer, "RepairVehicle", 285, 300);
    Match.Rules().RefreshFog();
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, prey});
    EntityState away = Entity(prey);
    away.Position.X = 340;
    Match.Rules().Authority.TryUpdateEntity(away);
    Play(15);
    EXPECT_LT(Match.Rules().State().TryGetEntity(prey).value_or(EntityState()).HitPoints, away.HitPoints);
}

TEST_F(FightTests, AnEnemyWhoIsGoneIsWaitedForButNotForGood) {
    const EntityKey tank = Add(Human, "MediumTank", 60, 440);
    const EntityKey prey = Add(Computer, "RepairVehicle", 145, 440);
    const auto movePrey = [&](double x, double z) {
        EntityState moved = Entity(prey);
        moved.Position = {x, 0, z};
        Match.Rules().Authority.TryUpdateEntity(moved);
    };
    Match.Rules().RefreshFog();
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, prey});
    movePrey(490, 60);
    Play(10);
    movePrey(Entity(tank).Position.X + 35, 440);
    Play(4);
    ASSERT_LT(Entity(prey).HitPoints, Entity(prey).MaxHitPoints) << "he has come back at once";

    movePrey(490, 60);
    Play(20);
    const WorldPosition post = Entity(tank).Position;
    Add(Human, "Medic", 450, 60);
    Play(10);
    EXPECT_EQ(Entity(tank).Position, post);
}

TEST_F(FightTests, NothingMakesATankForgetWhomItWaitsFor) {
    struct Case {
        /// Who comes meanwhile.
        Name Guest;
        bool IsShot;
        bool HoldsFire;
    };
    for (const auto& [type, isShot, holdsFire] : {Case{"Harvester", false, false},
                                                  {"Harvester", false, true},
                                                  {"Minigunner", true, false},
                                                  {"Minigunner", true, true}}) {
        SCOPED_TRACE(testing::Message() << type.Text() << (holdsFire ? ", and it is to hold its fire" : ""));
        const EntityKey tank = Add(Human, "MediumTank", 100, 440);
        const EntityKey prey = Add(Computer, "RepairVehicle", 140, 440);
        const auto movePrey = [&](const WorldPosition& place) {
            EntityState moved = Entity(prey);
            moved.Position = place;
            Match.Rules().Authority.TryUpdateEntity(moved);
        };
        Match.Rules().RefreshFog();
        Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, prey});
        movePrey({490, 0, 60});
        Play(1);
        for (int look = 0; look < 60 && Match.Rules().Orders.Movement.HasMoveTarget(tank); ++look) {
            Play(0.5);
        }
        const WorldPosition post = Entity(tank).Position;
        // A little beyond its range.
        const EntityKey guest = Add(Computer, type, post.X + 25, post.Z);
        Play(1);
        EXPECT_EQ(Match.Rules().Orders.Combat.GetTarget(tank), isShot ? std::optional(guest) : std::nullopt);
        if (holdsFire) {
            Order(CommandKind::SetStance, Payload::UnitsStance{{tank.Id}, UnitStance::Standground});
            Play(1);
            EXPECT_FALSE(Match.Rules().Orders.Combat.GetTarget(tank));
        }
        Match.Rules().Authority.RemoveEntity(guest);
        Play(1);
        movePrey({post.X, 0, post.Z + 15});
        Play(3);
        EXPECT_LT(Entity(prey).HitPoints, Entity(prey).MaxHitPoints);
        Match.Rules().Authority.RemoveEntity(prey);
        Match.Rules().Authority.RemoveEntity(tank);
    }
}

TEST_F(FightTests, WhoIsToldToAttackABuildingGoesForThatOneAlsoWhileNobodySeesIt) {
    const EntityKey factory = Build(Computer, "WarFactory", 46, 24);
    const EntityKey plant = Build(Computer, "PowerPlant", 19, 22);
    const EntityKey guard = Add(Computer, "RocketSoldier", 260, 204);
    const EntityKey scout = Add(Human, "Humvee", 320, 150);
    const auto tanks = AddLine(Human, "MediumTank", 4, 130);
    Match.Rules().RefreshFog();
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(tanks), factory});
    Match.Rules().Authority.RemoveEntity(scout);
    for (int second = 0; second < 60 && Exists(factory); ++second) {
        Play(1);
    }
    EXPECT_FALSE(Exists(factory));
    EXPECT_FALSE(Exists(guard)) << "it has shot at them";
    EXPECT_EQ(Entity(plant).HitPoints, Entity(plant).MaxHitPoints);
}

TEST_F(FightTests, OnTheWayToABuildingThatTheirPlayerRemembersBombersHitOnlyItsDefenders) {
    const EntityKey factory = Build(Computer, "WarFactory", 46, 24);
    const EntityKey plant = Build(Computer, "PowerPlant", 30, 24);
    const EntityKey guard = Add(Computer, "RocketSoldier", 340, 204);
    const auto bombers = AddLine(Human, "Bomber", 3, 130);
    Match.Rules().RefreshFog();
    ASSERT_FALSE(Match.Rules().Visibility.IsVisible(1, Entity(factory)));
    Order(CommandKind::AttackStructure, Payload::UnitsAt{IdsOf(bombers), Entity(factory).Position});
    for (int second = 0; second < 60 && Exists(factory); ++second) {
        Play(1);
    }
    EXPECT_FALSE(Exists(factory));
    EXPECT_FALSE(Exists(guard));
    EXPECT_EQ(Entity(plant).HitPoints, Entity(plant).MaxHitPoints);
}

TEST_F(FightTests, WhoHasDestroyedABuildingInTheFogStaysWhereItStoodToShoot) {
    const EntityKey plant = Build(Computer, "PowerPlant", 46, 24);
    const EntityKey tank = Add(Human, "MediumTank", 130, 204);
    const WorldPosition place = Entity(plant).Position;
    Order(CommandKind::AttackStructure, Payload::UnitsAt{{tank.Id}, place});
    for (int second = 0; second < 60 && Exists(plant); ++second) {
        Play(1);
    }
    ASSERT_FALSE(Exists(plant));
    const WorldPosition post = Entity(tank).Position;
    Play(10);
    EXPECT_LT(GroundDistance(Entity(tank).Position, post), 5);
}

TEST_F(FightTests, AnArmyLeavesWholeTheDerrickThatItsEngineerIsToTake) {
    const struct {
        const char* Where;
        int Row;
        CommandKind First;
        CommandKind Second;
    } cases[] = {{"in the fog", 44, CommandKind::AttackStructure, CommandKind::AttackStructure},
                 {"come into sight", 26, CommandKind::AttackStructure, CommandKind::AttackTarget},
                 {"in sight", 8, CommandKind::AttackTarget, CommandKind::AttackTarget}};
    for (const auto& [where, row, first, second] : cases) {
        const EntityKey derrick = Build(0, "OilDerrick", 40, row);
        const WorldPosition place = Entity(derrick).Position;
        const double distance = second == CommandKind::AttackTarget ? 45 : 120;
        std::vector<EntityKey> army;
        for (int i = 0; i < 6; ++i) {
            army.push_back(Add(Human, "MediumTank", place.X - distance, place.Z - 20 + 8 * i));
        }
        Match.Rules().RefreshFog();
        ASSERT_EQ(Match.Rules().Visibility.IsVisible(1, Entity(derrick)), distance < 50) << where;
        const auto attack = [&](CommandKind kind) {
            kind == CommandKind::AttackTarget ? Order(kind, Payload::UnitsTarget{IdsOf(army), derrick})
                                              : Order(kind, Payload::UnitsAt{IdsOf(army), place});
        };
        attack(first);
        // The player had forgotten him.
        army.push_back(Add(Human, "Engineer", place.X - distance - 10, place.Z));
        attack(second);
        for (int seconds = 0; seconds < 60 && Exists(army.back()); ++seconds) {
            Play(1);
        }
        ASSERT_TRUE(Exists(derrick)) << where;
        EXPECT_EQ(Entity(derrick).Owner, Human) << where;
        EXPECT_EQ(Entity(derrick).HitPoints, Entity(derrick).MaxHitPoints) << where;
    }
}

TEST_F(FightTests, NoArmyTellsThatABuildingInTheFogIsGone) {
    const EntityKey plant = Build(Computer, "PowerPlant", 46, 24);
    const EntityKey scout = Add(Human, "Humvee", 320, 150);
    const EntityKey tank = Add(Human, "MediumTank", 130, 204);
    Match.Rules().RefreshFog();
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, plant});
    Match.Rules().Authority.RemoveEntity(scout);
    Play(2);
    Match.Rules().Buildings.DestroyBuilding(plant);
    Play(20);
    EXPECT_GT(Entity(tank).Position.X, 350);
}

TEST_F(FightTests, WhoFindsABuildingGoneAttacksItsNeighbours) {
    const EntityKey sold = Build(Computer, "Barracks", 46, 24);
    const EntityKey plant = Build(Computer, "PowerPlant", 46, 28);
    const EntityKey tank = Add(Human, "MediumTank", 130, 204);
    Order(CommandKind::AttackStructure, Payload::UnitsAt{{tank.Id}, Entity(sold).Position});
    Match.Rules().Authority.RemoveEntity(sold);
    while (Match.Rules().Orders.Movement.HasMoveTarget(tank)) {
        Play(0.5);
    }
    Play(5);
    EXPECT_LT(Entity(plant).HitPoints, Entity(plant).MaxHitPoints);
}

TEST_F(FightTests, WhoIsToldToHoldFireSparesAlsoWhomItHasBeenShootingAt) {
    const EntityKey plant = Build(Computer, "PowerPlant", 26, 24);
    const EntityKey tank = Add(Human, "MediumTank", 195, 200);
    const auto hitPointsAfter = [&](double seconds) {
        Play(seconds);
        return Exists(plant) ? Entity(plant).HitPoints : 0;
    };
    ASSERT_LT(hitPointsAfter(3), Entity(plant).MaxHitPoints);
    Order(CommandKind::SetStance, Payload::UnitsStance{{tank.Id}, UnitStance::Standground});
    const double left = hitPointsAfter(1);
    EXPECT_EQ(hitPointsAfter(5), left);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, plant});
    EXPECT_LT(hitPointsAfter(5), left) << "an order it carries out";
}

TEST_F(FightTests, ADogBitesWhoeverRunsAwayFromIt) {
    const EntityKey dog = Add(Human, "AttackDog", 150, 200);
    const EntityKey thief = Add(Computer, "Engineer", 164, 200);
    OrderAsEnemy(CommandKind::Move, Payload::UnitsAt{{thief.Id}, {400, 0, 200}});
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{dog.Id}, thief});
    Play(4);
    EXPECT_FALSE(Exists(thief));
}

TEST_F(FightTests, RiflemenLeaveNoPowerPlantForTanksThatWouldCrushThem) {
    const EntityKey plant = Build(Computer, "PowerPlant", 26, 24);
    const auto riflemen = AddLine(Human, "Minigunner", 4, 200);
    Add(Human, "HeavyTank", 200, 155);
    for (const double x : {176, 190, 204}) {
        Add(Computer, "HeavyTank", x, 135);
    }
    Play(4);
    for (const EntityKey& rifleman : riflemen) {
        EXPECT_EQ(Match.Rules().Orders.Combat.GetTarget(rifleman), plant);
    }
}

TEST_F(FightTests, ASniperDrawsOnlyAFewTanksFromTheYardThatTheyShootAt) {
    const EntityKey yard = Build(Computer, "ConstructionYard", 26, 23);
    const auto tanks = AddLine(Human, "MediumTank", 10, 188);
    Play(2);
    const EntityKey sniper = Add(Computer, "Sniper", 150, 220);
    std::set<EntityKey> drawn;
    for (int look = 0; look < 12; ++look) {
        Play(0.5);
        std::ranges::copy_if(tanks, std::inserter(drawn, drawn.end()), [&](const EntityKey& tank) {
            return Match.Rules().Orders.Combat.GetTarget(tank) == sniper;
        });
    }
    EXPECT_FALSE(Exists(sniper));
    EXPECT_LE(drawn.size(), 5u);
    EXPECT_TRUE(Exists(yard));
}

TEST_F(FightTests, ArtilleryWithAWallAtItsBackGetsAwayFromWhoIsTooNear) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    for (int z = 20; z < 30; ++z) {
        Build(Human, "Wall", 23, z);
    }
    const EntityKey artillery = Add(Human, "Artillery", 200, 204);
    const EntityKey truck = Add(Computer, "SupplyTruck", 206, 204);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{artillery.Id}, truck});
    Play(30);
    EXPECT_FALSE(Exists(truck));
}

TEST_F(FightTests, ArtilleryThatCantGetAwayFromItsTargetSaysSoAndShootsOthers) {
    const EntityKey artillery = Add(Human, "Artillery", 300, 4);
    const EntityKey near = Add(Computer, "MCV", 300, 12);
    const EntityKey other = Add(Computer, "Humvee", 334, 8);
    Match.Rules().RefreshFog();
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{artillery.Id}, near});
    Feedback.TakeAnswers();
    Play(30);
    const auto answers = Feedback.TakeAnswers();
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_EQ(answers.front().Result.Reason, SafeRefusal::InvalidPlacement);
    EXPECT_FALSE(Exists(other));
}

TEST_F(FightTests, WhoHasGivenUpATargetGoesAfterTheNextAtOnce) {
    // Nobody shoots over four walls.
    const CellRectangle plant{44, 40, 3, 3};
    plant.GrownBy(4).ForEach([&](CellCoordinate cell) {
        if (!plant.Contains(cell)) {
            Build(Computer, "Wall", cell.X, cell.Z);
        }
    });
    const EntityKey walled = Build(Computer, "PowerPlant", plant.X, plant.Z);
    const EntityKey tank = Add(Human, "MediumTank", 300, 332);
    const EntityKey next = Add(Computer, "MCV", 240, 332);
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, walled});
    Play(3);
    ASSERT_EQ(Feedback.TakeAnswers().back().Result.Reason, SafeRefusal::InvalidPlacement);
    OrderAsEnemy(CommandKind::Move, Payload::UnitsAt{{next.Id}, {100, 0, 332}});
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, next});
    Play(10);
    EXPECT_LT(Entity(next).HitPoints, Entity(next).MaxHitPoints);
}

TEST_F(FightTests, FirstComesWhoShootsBackAndLastTheWalls) {
    const EntityKey tank = Add(Human, "HeavyTank", 180, 200);
    const std::vector row{Add(Computer, "Humvee", 199, 200), Build(Computer, "PowerPlant", 19, 20),
                          Build(Computer, "Wall", 22, 26)};
    Order(CommandKind::SetStance, Payload::UnitsStance{{tank.Id}, UnitStance::Hold});
    for (std::size_t i = 0; i < row.size(); ++i) {
        for (int step = 0; step < 300 && Exists(row[i]); ++step) {
            for (std::size_t later = i + 1; later < row.size(); ++later) {
                ASSERT_EQ(Entity(row[later]).HitPoints, Entity(row[later]).MaxHitPoints) << i;
            }
            Play(0.2);
        }
        EXPECT_FALSE(Exists(row[i])) << i;
    }
}

TEST(EqualFightTests, NeitherPlayerWinsMostOfThem) {
    constexpr int fights = 40;
    int won = 0;
    int lost = 0;
    for (int fight = 0; fight < fights; ++fight) {
        HostedMatch hosted;
        hosted.Match.Start();
        // Both have trained as many before.
        for (int i = 0; i < fight; ++i) {
            for (const std::int64_t owner : {HostedMatch::Human, HostedMatch::Computer}) {
                hosted.Match.Rules().Authority.RemoveEntity(hosted.Add(owner, "Minigunner", 300, 300));
            }
        }
        hosted.Play(0.1 * (fight % 5));
        std::vector<EntityKey> ours;
        std::vector<EntityKey> theirs;
        for (int i = 0; i < 5; ++i) {
            ours.push_back(hosted.Add(HostedMatch::Human, "Sniper", 200, 200 + 6 * i));
            theirs.push_back(hosted.Add(HostedMatch::Computer, "Sniper", 240, 200 + 6 * i));
        }
        hosted.Play(15);
        const auto lives = [&](const EntityKey& sniper) { return hosted.Exists(sniper); };
        const auto ahead = std::ranges::count_if(ours, lives) - std::ranges::count_if(theirs, lives);
        won += ahead > 0 ? 1 : 0;
        lost += ahead < 0 ? 1 : 0;
    }
    EXPECT_GT(won, fights / 4);
    EXPECT_GT(lost, fights / 4);
}

}  // namespace
}  // namespace Ordovan::Hosting
