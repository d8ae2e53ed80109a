#include <gtest/gtest.h>

#include "Commanders/CommanderFixture.h"
#include "Definitions/ModeDefinitions.h"

namespace Ordovan::Commanders {
namespace {

using Ids = std::vector<std::string>;

TEST(AiPersonalityTests, IsDrawnFromASeed) {
    const std::pair<std::int32_t, AiPersonality> cases[]{{0, AiPersonality::Balanced},   {128, AiPersonality::Rush},
                                                         {256, AiPersonality::Turtle},   {384, AiPersonality::Economy},
                                                         {512, AiPersonality::Balanced}, {-1, AiPersonality::Economy}};
    for (const auto& [seed, personality] : cases) {
        EXPECT_EQ(AiPersonalityProfile::FromSeed(seed), personality) << seed;
    }
}

TEST(AiPersonalityTests, EachSetsOutAtItsOwnTime) {
    using enum AiPersonality;
    for (const MatchKind kind : {MatchKind::Normal, MatchKind::Blitz}) {
        for (const AiDifficulty difficulty : {AiDifficulty::Normal, AiDifficulty::Hard}) {
            double before = 0;
            for (const AiPersonality personality : {Rush, Balanced, Economy, Turtle}) {
                const double firstAttackAt = AiPersonalityProfile::FirstAttackAt(personality, difficulty, kind);
                EXPECT_GE(firstAttackAt, before + 30);
                before = firstAttackAt;
            }
        }
    }
}

TEST(AiPersonalityTests, ABlitzLeavesEverybodyTwoMinutesToFight) {
    for (const AiPersonality personality : AllOf<AiPersonality>()) {
        for (const AiDifficulty difficulty : AllOf<AiDifficulty>()) {
            EXPECT_LE(AiPersonalityProfile::FirstAttackAt(personality, difficulty, MatchKind::Blitz),
                      ModeDefinitions::Blitz.Duration - 120);
        }
    }
}

class BaseTests : public ::testing::Test, protected CommanderFixture {
protected:
    explicit BaseTests(AiPersonality personality = AiPersonality::Balanced,
                       AiDifficulty difficulty = AiDifficulty::Normal)
        : CommanderFixture(personality, difficulty) {
        Grant(Owner, "ConstructionYard", {70, 70});
        Grant(Owner, "PowerPlant", {64, 70});
        AddUnit(Owner, 500, 500, "Harvester");
    }

    void AddSoldiers(int count) {
        for (; count > 0; --count) {
            AddUnit(Owner, 540, 560, "Minigunner");
        }
    }

    EntityKey Harvester = AddUnit(Owner, 510, 500, "Harvester");

    /// Lets it play for so many decisions with all the credits that it wants; everything is finished at once.
    Ids PlayRich(int decisions) {
        Ids built;
        for (; decisions > 0; --decisions) {
            Economy.AddCredits(Owner, 20000);
            Decide();
            std::ranges::copy(Built(), std::back_inserter(built));
            Buildings.ConstructionTick(60);
            Earn(0);
            Production.Tick(60);
        }
        return built;
    }
};

TEST_F(BaseTests, ARichCommanderBuildsEverythingInOrder) {
    Ids built = PlayRich(100);
    EXPECT_EQ(std::erase(built, "PowerPlant"), 2) << "three are enough";
    // The economy asks for the second refinery before anything else, since there are credits enough.
    const Ids expected{"Refinery", "Refinery",   "Barracks",     "GuardTower",     "GuardTower",
                       "Barracks", "WarFactory", "WarFactory",   "AntiTankBunker", "CommunicationsCenter",
                       "AATower",  "Airfield",   "ServiceDepot", "NuclearSilo"};
    EXPECT_EQ(built, expected);
}

struct Defences {
    AiPersonality Personality;
    int GuardTowers;
    int Bunkers;
};

class EasyBaseTests : public BaseTests, public ::testing::WithParamInterface<Defences> {
protected:
    EasyBaseTests() : BaseTests(GetParam().Personality, AiDifficulty::Easy) {}
};
INSTANTIATE_TEST_SUITE_P(EasyBaseTests, EasyBaseTests,
                         ::testing::Values(Defences{AiPersonality::Balanced, 2, 1},
                                           Defences{AiPersonality::Turtle, 4, 2}));

TEST_P(EasyBaseTests, HasAFewDefencesHoweverManyTanksAndAircraftCome) {
    for (const char* unit : {"MediumTank", "MediumTank", "Gunship", "Gunship"}) {
        AddUnit(PlayerOwner, 520, 450, unit);
    }
    const Ids built = PlayRich(60);
    EXPECT_EQ(std::ranges::count(built, "GuardTower"), GetParam().GuardTowers);
    EXPECT_EQ(std::ranges::count(built, "AntiTankBunker"), GetParam().Bunkers);
    EXPECT_EQ(std::ranges::count(built, "AATower"), 1);
}

TEST_F(BaseTests, EnemiesInSightDecideWhatIsTrained) {
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    Economy.RemoveCredits(Owner, 20000);
    Economy.AddCredits(Owner, 250);
    Decide();
    EXPECT_EQ(Trained(), Ids{"Grenadier"});

    Production.Tick(60);
    Economy.AddCredits(Owner, 250 - Economy.GetCredits(Owner));
    AddUnit(PlayerOwner, 520, 450, "MediumTank");
    Decide();
    EXPECT_EQ(Trained(), Ids{"RocketSoldier"});
}

TEST_F(BaseTests, ItSavesForAHarvesterWhileItIsGuardedAndSomethingComesIn) {
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    Authority.RemoveEntity(Harvester);
    Economy.RemoveCredits(Owner, 19000);
    AddSoldiers(4);
    Decide();
    EXPECT_TRUE(Ingress.Requests.empty());

    Clock.Now += 120;
    Decide();
    EXPECT_FALSE(Ingress.Requests.empty()) << "waiting is no use without income";
}

TEST_F(BaseTests, ABeatenCommanderSpendsWhatItHas) {
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    Authority.RemoveEntity(Harvester);
    Economy.RemoveCredits(Owner, 19750);
    AddSoldiers(3);
    Decide();
    EXPECT_EQ(Trained(), Ids{"Grenadier"});
}

TEST_F(BaseTests, ABarrenMapFeedsOneHarvester) {
    Grant(Owner, "Refinery", {58, 70});
    Authority.RemoveEntity(Harvester);
    Economy.TryRemoveResourceCell({0, 95});
    Decide();
    EXPECT_EQ(Built(), Ids{"Barracks"}) << "neither another harvester nor a refinery";
}

/// A commander without harvesters, for whom nothing has come in for a while, and who is attacked.
class RecoveryTests : public ::testing::Test, protected CommanderFixture {
protected:
    RecoveryTests() {
        Decide();
        Clock.Now += 120;
        Grant(Owner, "ConstructionYard", {70, 70});
        Grant(Owner, "PowerPlant", {64, 70});
        AddUnit(PlayerOwner, 590, 560, "HeavyTank");
    }

    void KeepCredits(double credits) { Economy.RemoveCredits(Owner, Economy.GetCredits(Owner) - credits); }

    EntityKey Factory = Grant(Owner, "WarFactory", {50, 70});
    EntityKey Barracks = Grant(Owner, "Barracks", {64, 64});
};

TEST_F(RecoveryTests, ItSellsWhatIsNewestForAHarvester) {
    Grant(Owner, "Refinery", {58, 70});
    KeepCredits(1190 - 127);
    Decide();
    EXPECT_FALSE(Exists(Barracks));
    EXPECT_TRUE(Exists(Factory));
    Decide();
    EXPECT_EQ(Trained(), Ids{"Harvester"});
}

TEST_F(RecoveryTests, ItSellsAllThatItTakesForARefinery) {
    KeepCredits(1700 - 127 - 850);
    Decide();
    EXPECT_FALSE(Exists(Barracks));
    EXPECT_FALSE(Exists(Factory));
    Decide();
    EXPECT_EQ(Built(), Ids{"Refinery"});
}

TEST_F(RecoveryTests, ItKeepsWhatWouldNotSuffice) {
    KeepCredits(1700 - 127 - 851);
    Decide();
    EXPECT_TRUE(Exists(Factory));
    EXPECT_FALSE(Ingress.Requests.empty()) << "the rest is better spent than saved";
}

TEST_F(BaseTests, AGuardComesBeforeTheVehicleFactory) {
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    Grant(Owner, "GuardTower", {80, 64});
    Grant(Owner, "GuardTower", {80, 70});
    Economy.RemoveCredits(Owner, 19750);
    AddSoldiers(14);
    Decide();
    EXPECT_EQ(Trained(), Ids{"Grenadier"});

    AddSoldiers(1);
    Decide();
    EXPECT_TRUE(Ingress.Requests.empty()) << "a factory costs 2000";

    Economy.AddCredits(Owner, 2000);
    Decide();
    EXPECT_EQ(Built(), Ids{"WarFactory"});
}

/// A commander with a yard and nothing to build with.
class FieldTests : public ::testing::Test, protected CommanderFixture {
protected:
    explicit FieldTests(double credits = 0) {
        Economy.RemoveCredits(Owner, 20000);
        Economy.AddCredits(Owner, credits);
    }

    std::vector<EntityKey> AddTanks(int count) {
        std::vector<EntityKey> tanks;
        while (static_cast<int>(tanks.size()) < count) {
            tanks.push_back(AddUnit(Owner, 540, 560, "MediumTank"));
        }
        return tanks;
    }

    /// Long enough for a normal commander to begin with attacks.
    void WaitForWar() {
        Decide();
        Clock.Now += 240;
    }
    /// Those of the last decision that send units into a fight.
    std::vector<Payload::UnitsAt> Attacks() const { return Given<Payload::UnitsAt>(CommandKind::AttackMove); }

    EntityKey Yard = Grant(Owner, "ConstructionYard", {70, 70});
    WorldPosition Home = Entity(Yard).Position;
};

TEST_F(FieldTests, TheWholeArmyAttacksOnceItIsLargeEnough) {
    AddTanks(7);
    Decide();
    EXPECT_TRUE(Ingress.Requests.empty()) << "others have time to build up";

    WaitForWar();
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    EXPECT_EQ(Attacks()[0].Selection.size(), 7u);
    EXPECT_EQ(Attacks()[0].Position, HumanBase);
    Decide();
    EXPECT_TRUE(Ingress.Requests.empty()) << "they need time to fight";
}

TEST_F(FieldTests, FewStayAtHome) {
    AddTanks(6);
    WaitForWar();
    Decide();
    EXPECT_TRUE(Ingress.Requests.empty()) << "a balanced commander wants seven";
}

TEST_F(FieldTests, EverybodyComesHomeWhenTheBaseIsAttacked) {
    AddTanks(95);
    const EntityKey intruder = AddUnit(PlayerOwner, Home.X + 50, Home.Z);
    Decide();
    EXPECT_TRUE(Ingress.Requests.empty()) << "not near enough";

    MoveTo(intruder, {Home.X + 49, 0, Home.Z});
    Decide();
    const auto orders = Attacks();
    ASSERT_EQ(orders.size(), 4u);
    EXPECT_EQ(orders[0].Position, Home);
    EXPECT_EQ(orders[0].Selection.size(), 30u);
    EXPECT_EQ(orders[3].Selection.size(), 5u);

    AddTanks(200);
    Clock.Now += 8;
    Decide();
    EXPECT_EQ(Ingress.Requests.size(), 8u) << "more orders are not given at once";
}

TEST_F(FieldTests, WhoHasMovedIsLookedForAllOverTheMap) {
    const EntityKey scout = AddTanks(7).front();
    WaitForWar();
    MoveTo(scout, HumanBase);
    std::vector<WorldPosition> places;
    for (int attack = 0; attack < 15; ++attack) {
        Decide();
        ASSERT_EQ(Attacks().size(), 1u);
        places.push_back(Attacks()[0].Position);
        MoveTo(scout, places.back());
        Clock.Now += 25;
    }
    for (std::size_t i = 0; i < places.size(); ++i) {
        for (std::size_t j = 0; j < i; ++j) {
            EXPECT_GT(GroundDistance(places[i], places[j]), 150) << i << ' ' << j;
        }
    }
    const WorldPosition newHome = Entity(Grant(PlayerOwner, "PowerPlant", {40, 64})).Position;
    MoveTo(scout, newHome);
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    EXPECT_EQ(Attacks()[0].Position, newHome);
}

TEST_F(FieldTests, StrikesFallOnTheYardInSightWhenTheyAreReady) {
    std::vector<AbilitySnapshot> strikes{{.Kind = CommandKind::IonStrike, .Ability = "ion"}};
    World.StrikeLookup = [&] { return strikes; };
    AddTanks(1);
    Grant(PlayerOwner, "PowerPlant", {64, 64});
    const WorldPosition yard = Entity(Grant(PlayerOwner, "ConstructionYard", {58, 64})).Position;
    Decide();
    EXPECT_EQ(World.EnemyBaseInSight(), yard);
    EXPECT_TRUE(Ingress.Requests.empty());

    strikes[0].Available = true;
    Clock.Now += 10;
    Decide();
    ASSERT_EQ(Given(CommandKind::IonStrike).size(), 1u);
    EXPECT_EQ(Given<Payload::At>(CommandKind::IonStrike)[0], (Payload::At{yard, "ion"}));
}

TEST_F(FieldTests, AHurtYardIsRepaired) {
    const auto hurt = [&](double share) {
        EntityState yard = Entity(Yard);
        yard.HitPoints = share * yard.MaxHitPoints;
        Authority.TryUpdateEntity(yard);
    };
    hurt(0.75);
    Decide();
    EXPECT_TRUE(Ingress.Requests.empty()) << "it can wait";

    hurt(0.65);
    Decide();
    ASSERT_EQ(Given(CommandKind::RepairBuilding).size(), 1u);
    EXPECT_EQ(Given<Payload::Entity>(CommandKind::RepairBuilding)[0].Target, Yard);
    Decide();
    EXPECT_TRUE(Ingress.Requests.empty()) << "it is under repair";
}

class CaptureTests : public FieldTests {
protected:
    CaptureTests() : FieldTests(900) {}

    EntityKey Near = Grant(0, "OilDerrick", {40, 70});
    EntityKey Far = Grant(0, "OilDerrick", {20, 70});
};

TEST_F(CaptureTests, AnEngineerGoesNearBeforeItCaptures) {
    Grant(Owner, "Barracks", {64, 64});
    Decide();
    EXPECT_EQ(Trained().at(0), "Engineer");

    const EntityKey engineer = AddUnit(Owner, Home.X, Home.Z, "Engineer");
    Decide();
    ASSERT_EQ(Given(CommandKind::Move).size(), 1u) << "nobody sees the derrick yet";
    EXPECT_EQ(Given<Payload::UnitsAt>(CommandKind::Move)[0].Position, Entity(Near).Position);
    Decide();
    EXPECT_TRUE(Ingress.Requests.empty());

    MoveTo(engineer, {400, 0, 570});
    Decide();
    ASSERT_EQ(Given(CommandKind::AttackTarget).size(), 1u);
    EXPECT_EQ(Given<Payload::UnitsTarget>(CommandKind::AttackTarget)[0].Target, Near);
}

TEST_F(CaptureTests, ADerrickThatCannotBeTakenIsPutAside) {
    AddUnit(Owner, 400, 570, "Engineer");
    Ingress.Refuses = true;
    Decide();
    EXPECT_EQ(Given(CommandKind::AttackTarget).size(), 1u);

    Ingress.Refuses = false;
    Decide();
    EXPECT_EQ(Given<Payload::UnitsAt>(CommandKind::Move).at(0).Position, Entity(Far).Position);

    // It never gets there: now both are put aside, and the near one is tried again first.
    std::vector<double> triedAt;
    for (const double end = Clock.Now + 130; Clock.Now < end;) {
        Decide();
        if (!Given(CommandKind::AttackTarget).empty()) {
            triedAt.push_back(Clock.Now);
        }
    }
    EXPECT_EQ(triedAt, std::vector<double>{121});
}

TEST_F(FieldTests, AConstructionVehicleLooksForANewHome) {
    const EntityKey mcv = AddUnit(Owner, Home.X, Home.Z, "MCV");
    Grant(Owner, "PowerPlant", {80, 80});
    Decide();
    EXPECT_TRUE(Ingress.Requests.empty()) << "it waits in reserve";

    Buildings.DestroyBuilding(Yard);
    Decide();
    Decide();
    ASSERT_EQ(Given(CommandKind::UseUnitAbility).size(), 1u);
    EXPECT_EQ(Given<Payload::UnitsAbility>(CommandKind::UseUnitAbility)[0].Ability, "DeployMcv");

    Decide();
    ASSERT_EQ(Given(CommandKind::Move).size(), 1u) << "there was no room";
    const WorldPosition next{Home.X + 48, 0, Home.Z};
    EXPECT_EQ(Given<Payload::UnitsAt>(CommandKind::Move)[0].Position, next);

    MoveTo(mcv, next);
    Decide();
    EXPECT_TRUE(Ingress.Requests.empty());
    Decide();
    EXPECT_EQ(Given(CommandKind::UseUnitAbility).size(), 1u);
}

class SupplyTests : public FieldTests {
protected:
    SupplyTests() {
        World.SupplyLookup = [this](const EntityKey&) { return Supplies; };
        AddTanks(1);
    }

    EntityKey Truck = AddUnit(Owner, 540, 560, "SupplyTruck");
    SupplyTruckSnapshot Supplies{.Truck = Truck, .Owner = Owner};
};

TEST_F(SupplyTests, ATruckFollowsTheArmy) {
    struct Case {
        double X;
        SupplyDeployState State;
        std::optional<CommandKind> Order;
    };
    // The army stands at 540, the truck belongs 18 behind it towards the base.
    const Case cases[]{{510, SupplyDeployState::Mobile, CommandKind::Move},
                       {510, SupplyDeployState::Deployed, CommandKind::UseUnitAbility},
                       {510, SupplyDeployState::Undeploying, std::nullopt},
                       {555, SupplyDeployState::Mobile, CommandKind::UseUnitAbility},
                       {555, SupplyDeployState::Deployed, std::nullopt}};
    Supplies.Cargo = 3;
    for (const Case& each : cases) {
        MoveTo(Truck, {each.X, 0, 560});
        Supplies.State = each.State;
        Clock.Now += 6;
        Decide();
        const bool isOrdered = !Ingress.Requests.empty();
        ASSERT_EQ(isOrdered, each.Order.has_value()) << each.X;
        if (isOrdered) {
            EXPECT_EQ(Ingress.Requests[0].Kind, *each.Order) << each.X;
        }
    }
}

TEST_F(SupplyTests, DecoysAreSetOutWithAnAttack) {
    MoveTo(Truck, {555, 0, 560});
    Supplies.State = SupplyDeployState::Deployed;
    Economy.AddCredits(Owner, 375);
    Decide();
    EXPECT_EQ(Given<Payload::UnitsAbility>(CommandKind::UseUnitAbility).at(0).Ability, "LoadDecoy");

    Supplies.Cargo = 1;
    Clock.Now += 240;
    AddTanks(6);
    Decide();
    EXPECT_EQ(Given<Payload::Entity>(CommandKind::UnloadTransport).at(0).Target, Truck);
}

}  // namespace
}  // namespace Ordovan::Commanders
