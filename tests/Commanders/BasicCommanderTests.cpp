#include <cmath>
#include <gtest/gtest.h>
#include <ranges>

#include "Commanders/CommanderFixture.h"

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

class BaseTests : public ::testing::Test, protected CommanderFixture {
protected:
    explicit BaseTests(MatchKind kind = MatchKind::Normal)
        : CommanderFixture(AiPersonality::Balanced, AiDifficulty::Normal, ActorNamespace::Human, kind) {
        Grant(Owner, "ConstructionYard", {70, 70});
        Grant(Owner, "PowerPlant", {64, 70});
    }

    EntityKey Harvester = AddUnit(Owner, 510, 500, "Harvester");
    EntityKey OtherHarvester = AddUnit(Owner, 500, 500, "Harvester");

    /// Enough for the first minutes.
    void AddGuard() {
        for (int i = 0; i < 17; ++i) {
            AddUnit(Owner, 540, 550, "Minigunner");
        }
    }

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
    EXPECT_EQ(std::erase(built, "PowerPlant"), 4) << "as many as all the others need";
    const Ids expected{"Refinery",     "Barracks",   "Barracks",   "CommunicationsCenter", "GuardTower",
                       "GuardTower",   "GuardTower", "WarFactory", "AntiTankBunker",       "AATower",
                       "ServiceDepot", "Airfield",   "GuardTower", "WarFactory",           "NuclearSilo"};
    EXPECT_EQ(built, expected);
}

TEST_F(BaseTests, EachBuildingFindsThePowerItNeeds) {
    for (int decision = 0; decision < 40; ++decision) {
        const Ids built = PlayRich(1);
        EXPECT_EQ(Economy.GetEnergyMultiplier(Owner), 1) << (built.empty() ? "" : built.front());
    }
}

TEST_F(BaseTests, ALostRefineryComesBeforeMoreGuards) {
    Grant(Owner, "Barracks", {64, 64});
    Economy.RemoveCredits(Owner, 20000);
    Decide();
    Clock.Now += 140;
    Economy.AddCredits(Owner, 2000);
    Decide();
    EXPECT_TRUE(Trained().empty());
    EXPECT_EQ(Built(), Ids{"Refinery"});
}

TEST_F(BaseTests, EnemiesInSightDecideWhatIsTrained) {
    AddUnit(Owner, 330, 440, "AttackDog");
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

TEST_F(BaseTests, ItSavesForAHarvesterWhileSomethingComesIn) {
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    for (const int z : {50, 54, 58}) {
        Grant(Owner, "GuardTower", {64, z});
    }
    AddGuard();
    Authority.RemoveEntity(Harvester);
    Economy.RemoveCredits(Owner, 19000);
    Decide();
    EXPECT_TRUE(Ingress.Requests.empty());

    Clock.Now += 120;
    Decide();
    EXPECT_FALSE(Ingress.Requests.empty()) << "waiting is no use without income";
}

TEST_F(BaseTests, TheFirstCreditsAreForTheGuard) {
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    Authority.RemoveEntity(Harvester);
    Economy.RemoveCredits(Owner, 16000);
    Ids spent;
    for (int second = 0; second < 10; ++second) {
        Decide();
        std::ranges::copy(Built(), std::back_inserter(spent));
        std::ranges::copy(Trained(), std::back_inserter(spent));
    }
    EXPECT_EQ(std::ranges::count(spent, "CommunicationsCenter"), 1);
    EXPECT_EQ(std::ranges::count(spent, "Harvester"), 0);

    Clock.Now += 110;
    Decide();
    EXPECT_EQ(Trained(), Ids{"Harvester"});
}

TEST_F(BaseTests, WhoHasLostAllHarvestersBuysOneBeforeSoldiers) {
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    Authority.RemoveEntity(Harvester);
    Authority.RemoveEntity(OtherHarvester);
    Economy.RemoveCredits(Owner, 19000);
    Decide();
    EXPECT_TRUE(Ingress.Requests.empty());

    Economy.AddCredits(Owner, 1000);
    Decide();
    EXPECT_EQ(Trained(), Ids{"Harvester"});
}

TEST_F(BaseTests, AfterTheOpeningHarvestersComeBeforeTheGuardWhileNobodyIsNear) {
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    Authority.RemoveEntity(OtherHarvester);
    Decide();
    EXPECT_NE(Trained(), Ids{"Harvester"});

    Clock.Now += 130;
    Decide();
    EXPECT_EQ(Trained(), Ids{"Harvester"});

    Clock.Now += 1;
    for (int tank = 0; tank < 2; ++tank) {
        AddUnit(PlayerOwner, 520, 450, "HeavyTank");
    }
    Decide();
    EXPECT_NE(Trained(), Ids{"Harvester"});
}

TEST_F(BaseTests, AGuardThatAStrikeHasKilledComesBeforeHarvestersAndFactories) {
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    Grant(PlayerOwner, "CommunicationsCenter", {60, 50});
    std::vector<EntityKey> guard;
    for (int i = 0; i < 24; ++i) {
        guard.push_back(AddUnit(Owner, 540, 550, "Minigunner"));
    }
    Economy.RemoveCredits(Owner, 20000);
    Decide();
    Clock.Now += 140;
    Economy.AddCredits(Owner, 1000);
    Decide();
    EXPECT_TRUE(Trained().empty()) << "it saves";

    std::ranges::for_each(guard | std::views::take(16), [&](const EntityKey& unit) { Authority.RemoveEntity(unit); });
    Decide();
    EXPECT_EQ(Trained().size(), 1u);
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

TEST_F(BaseTests, ItSavesForABetterBaseOnceSomebodyGuardsIt) {
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    Economy.RemoveCredits(Owner, 19700);
    Decide();
    EXPECT_EQ(Trained().size(), 1u) << "nobody guards it yet";

    Economy.AddCredits(Owner, 250 - Economy.GetCredits(Owner));
    AddGuard();
    Decide();
    EXPECT_TRUE(Ingress.Requests.empty()) << "other barracks cost 300";

    Economy.AddCredits(Owner, 50);
    Decide();
    EXPECT_EQ(Built(), Ids{"Barracks"});
}

TEST_F(BaseTests, ItSavesOnWhileADogStandsBesideADistantDerrick) {
    Grant(Owner, "PowerPlant", {70, 58});
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    AddGuard();
    const WorldPosition derrick = Entity(Grant(Owner, "OilDerrick", {40, 70})).Position;
    Economy.RemoveCredits(Owner, 19750);
    AddUnit(PlayerOwner, derrick.X - 30, derrick.Z, "AttackDog");
    Decide();
    EXPECT_TRUE(Trained().empty()) << "it saves for other barracks";

    AddUnit(PlayerOwner, 530, 560, "AttackDog");
    Decide();
    EXPECT_EQ(Trained().size(), 1u) << "the base is in danger: it spends what it has";
}

TEST_F(BaseTests, WhoHasSeenALargeArmyTrainsAsManyGuards) {
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    AddGuard();
    Economy.RemoveCredits(Owner, 19700);
    Decide();
    EXPECT_TRUE(Trained().empty()) << "it saves for a tower";

    const EntityKey scout = AddUnit(Owner, HumanBase.X, HumanBase.Z, "Humvee");
    for (int i = 0; i < 20; ++i) {
        AddUnit(PlayerOwner, HumanBase.X, HumanBase.Z);
    }
    Decide();
    Production.Tick(60);
    Authority.RemoveEntity(scout);
    Economy.AddCredits(Owner, 300 - Economy.GetCredits(Owner));
    Decide();
    EXPECT_EQ(Trained().size(), 1u);
}

TEST_F(BaseTests, GuardTowersStandInReachOfEachOtherButForOneBehindTheYard) {
    std::vector<WorldPosition> towers;
    for (int decision = 0; decision < 100; ++decision) {
        Economy.AddCredits(Owner, 20000);
        Decide();
        for (const auto& site : Given<Payload::Placement>(CommandKind::PlaceBuilding)) {
            if (site.BuildingType == "GuardTower") {
                towers.push_back({(site.GridX + 1) * 8.0, 0, (site.GridZ + 1) * 8.0});
            }
        }
        Buildings.ConstructionTick(60);
        Earn(0);
        Production.Tick(60);
    }
    ASSERT_EQ(towers.size(), 4u);
    const double range = BuildingDefinitions::Get("GuardTower").DefenseRange;
    for (std::size_t i = 0; i < towers.size(); ++i) {
        const auto isNear = [&](const WorldPosition& other) { return GroundDistance(towers[i], other) < range; };
        EXPECT_EQ(std::ranges::count_if(towers, isNear) > 1, i != 2) << i;
    }
}

TEST_F(BaseTests, TheFirstAircraftInSightCallsForRockets) {
    AddUnit(Owner, 330, 440, "AttackDog");
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    const EntityKey gunship = AddUnit(PlayerOwner, 520, 450, "Gunship");
    Decide();
    EXPECT_EQ(Trained(), Ids{"RocketSoldier"});

    Authority.RemoveEntity(gunship);
    Production.Tick(60);
    Decide();
    EXPECT_EQ(Trained(), Ids{"RocketSoldier"}) << "it will come back";
}

TEST_F(BaseTests, AGunshipThatKeepsAwayFromTheBaseHoldsUpNoGuard) {
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    Grant(Owner, "CommunicationsCenter", {76, 64});
    for (int i = 0; i < 4; ++i) {
        AddUnit(Owner, 330, 440, "Grenadier");
        AddUnit(PlayerOwner, 330, 460, "Grenadier");
    }
    const EntityKey gunship = AddUnit(PlayerOwner, 350, 440, "Gunship");
    Economy.RemoveCredits(Owner, 19000);
    Decide();
    EXPECT_FALSE(Trained().empty());
    EXPECT_EQ(std::ranges::count(Built(), "AATower"), 0);

    MoveTo(gunship, {500, 0, 500});
    Economy.AddCredits(Owner, 1000);
    Decide();
    EXPECT_EQ(Built(), Ids{"AATower"});
}

TEST_F(BaseTests, WhoCanSeeNothingOfTheEnemyTrainsSnipersToo) {
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    Grant(Owner, "CommunicationsCenter", {76, 64});
    AddUnit(Owner, 540, 550, "AttackDog");
    Decide();
    EXPECT_EQ(Trained(), Ids{"Grenadier"}) << "a scout may still tell";

    Clock.Now += 45;
    Production.Tick(60);
    Decide();
    EXPECT_EQ(Trained(), Ids{"Sniper"});
}

TEST_F(BaseTests, AFactoryWithoutBarracksCallsForRockets) {
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    Grant(PlayerOwner, "WarFactory", {40, 60});
    AddUnit(Owner, 330, 440, "AttackDog");
    Decide();
    EXPECT_EQ(Trained(), Ids{"RocketSoldier"});

    Grant(PlayerOwner, "Barracks", {46, 60});
    Production.Tick(60);
    Decide();
    EXPECT_EQ(Trained(), Ids{"Grenadier"}) << "soldiers may come, too";
}

TEST_F(BaseTests, SnipersMeetACrowdOnFoot) {
    for (const auto& [building, x] : {std::pair("Refinery", 58), std::pair("Barracks", 64)}) {
        Grant(Owner, building, {x, 64});
    }
    Grant(Owner, "CommunicationsCenter", {76, 64});
    AddUnit(Owner, 330, 440, "AttackDog");
    for (int i = 0; i < 12; ++i) {
        AddUnit(PlayerOwner, 330 + 2 * i, 460, "Grenadier");
    }
    Decide();
    EXPECT_EQ(Trained(), Ids{"Sniper"});
}

TEST_F(BaseTests, WhoHasOnlyBarracksHasSoldiersSomewhere) {
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    Grant(Owner, "CommunicationsCenter", {76, 64});
    AddUnit(Owner, 330, 440, "AttackDog");
    Grant(PlayerOwner, "ConstructionYard", {40, 60});
    Grant(PlayerOwner, "Barracks", {40, 54});
    Grant(PlayerOwner, "Barracks", {44, 54});
    Decide();
    EXPECT_EQ(Trained(), Ids{"Grenadier"}) << "it has just arrived there, and hasn't seen all yet";

    Clock.Now += 8;
    Production.Tick(60);
    Decide();
    EXPECT_EQ(Trained(), Ids{"Sniper"});

    AddUnit(PlayerOwner, 330, 460, "MediumTank");
    Production.Tick(60);
    Decide();
    EXPECT_NE(Trained(), Ids{"Sniper"}) << "there must be a factory somewhere";
}

TEST_F(BaseTests, WhoSeesAnAirfieldMeetsAircraftOnTheirWayToTheYard) {
    Grant(PlayerOwner, "Airfield", {40, 60});
    AddUnit(Owner, 330, 440);
    std::vector<Payload::Placement> towers;
    for (int decision = 0; decision < 130 && !Buildings.HasFinished(Owner, "WarFactory"); ++decision) {
        Economy.AddCredits(Owner, 20000);
        Decide();
        std::ranges::copy_if(Given<Payload::Placement>(CommandKind::PlaceBuilding), std::back_inserter(towers),
                             [](const auto& site) { return site.BuildingType == "AATower"; });
        Buildings.ConstructionTick(60);
        Earn(0);
        Production.Tick(60);
    }
    ASSERT_EQ(towers.size(), 6u) << "the factory can wait";
    for (const Payload::Placement& site : {towers[0], towers[1]}) {
        const WorldPosition tower{(site.GridX + 1) * 8.0, 0, (site.GridZ + 1) * 8.0};
        EXPECT_GT(GroundDistance(tower, {576, 0, 576}), GameDefinition::Default.IonRadius);
        EXPECT_LT(GroundDistance(tower, {544, 0, 544}), 38) << "there, bombers reach the yard";
    }
}

class BlitzBaseTests : public BaseTests {
protected:
    BlitzBaseTests() : BaseTests(MatchKind::Blitz) {}
};

TEST_F(BaseTests, WhoeverSeesAnAirfieldBuildsTowersBeforeMoreSoldiers) {
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    Grant(Owner, "CommunicationsCenter", {76, 64});
    Grant(PlayerOwner, "Airfield", {40, 60});
    for (int i = 0; i < 4; ++i) {
        AddUnit(Owner, 330, 440, "Grenadier");
    }
    Decide();
    const auto sites = Given<Payload::Placement>(CommandKind::PlaceBuilding);
    ASSERT_EQ(sites.size(), 1u);
    EXPECT_EQ(sites[0].BuildingType, "AATower");
}

TEST_F(BlitzBaseTests, BombersCanComeBeforeAnyAirfieldIsSeen) {
    const Ids built = PlayRich(40);
    EXPECT_EQ(std::count(built.begin(), std::ranges::find(built, "WarFactory"), "AATower"), 4);
}

TEST_F(BlitzBaseTests, ItsStrikeIsChargedWhenTheFirstArmyMayCome) {
    const Ids built = PlayRich(40);
    EXPECT_LT(std::ranges::find(built, "CommunicationsCenter"), std::ranges::find(built, "Barracks"));
}

TEST_F(BlitzBaseTests, TowersReachAircraftOnEachSideOfTheYard) {
    std::vector<WorldPosition> towers;
    for (int decision = 0; decision < 40; ++decision) {
        Economy.AddCredits(Owner, 20000);
        Decide();
        for (const auto& site : Given<Payload::Placement>(CommandKind::PlaceBuilding)) {
            if (site.BuildingType == "AATower") {
                towers.push_back({(site.GridX + 1) * 8.0, 0, (site.GridZ + 1) * 8.0});
            }
        }
        Buildings.ConstructionTick(60);
        Production.Tick(60);
    }
    const double range = BuildingDefinitions::Get("AATower").DefenseRange;
    for (const auto& [x, z] : {std::pair(20, 0), std::pair(-20, 0), std::pair(0, 20), std::pair(0, -20)}) {
        const WorldPosition bomber{72 * 8.0 + x, 0, 72 * 8.0 + z};
        EXPECT_TRUE(std::ranges::any_of(
            towers, [&](const WorldPosition& tower) { return GroundDistance(tower, bomber) < range; }))
            << x << ' ' << z;
    }
}

TEST_F(BlitzBaseTests, SeveralBarracksTrainTheGuard) {
    Grant(Owner, "Refinery", {58, 70});
    Grant(Owner, "Barracks", {64, 64});
    Ids built;
    for (int decision = 0; decision < 8; ++decision) {
        Decide();
        std::ranges::copy(Built(), std::back_inserter(built));
    }
    EXPECT_EQ(std::ranges::count(built, "Barracks"), 3) << "while the first is at work";
}

TEST_F(BlitzBaseTests, SomethingIsLeftForAnEarlyAttack) {
    AddGuard();
    for (int decision = 0; decision < 100; ++decision) {
        Decide();
        Buildings.ConstructionTick(60);
        Production.Tick(60);
    }
    EXPECT_GT(Economy.GetCredits(Owner), 900);
}

/// A commander with a yard and nothing to build with.
class FieldTests : public ::testing::Test, protected CommanderFixture {
protected:
    explicit FieldTests(double credits = 0, ActorNamespace enemies = ActorNamespace::Human,
                        AiDifficulty difficulty = AiDifficulty::Normal)
        : CommanderFixture(AiPersonality::Balanced, difficulty, enemies) {
        Economy.RemoveCredits(Owner, 20000);
        Economy.AddCredits(Owner, credits);
    }

    std::vector<EntityKey> AddTanks(int count) {
        std::vector<EntityKey> tanks;
        while (static_cast<int>(tanks.size()) < count) {
            tanks.push_back(AddUnit(Owner, 534, 534, "MediumTank"));
        }
        return tanks;
    }

    /// Those who got an order.
    void MoveAll(const std::vector<std::int64_t>& units, const WorldPosition& position) {
        const auto entities = Authority.State().SnapshotEntities();
        for (const EntityState& entity : *entities) {
            if (std::ranges::find(units, entity.Key.Id) != units.end()) {
                MoveTo(entity.Key, position);
            }
        }
    }

    /// Long enough for a normal commander to begin with attacks.
    void WaitForWar() {
        Decide();
        Clock.Now += 540;
    }
    /// Those of the last decision that send units into a fight.
    std::vector<Payload::UnitsAt> Attacks() const { return Given<Payload::UnitsAt>(CommandKind::AttackMove); }

    EntityKey Yard = Grant(Owner, "ConstructionYard", {70, 70});
    WorldPosition Home = Entity(Yard).Position;

    /// When no weapon is kept for defence any more.
    void LookAtWaitingArmy() {
        Grant(Owner, "CommunicationsCenter", {80, 80});
        AddUnit(Owner, 150, 150, "Humvee");
        for (int tank = 0; tank < 5; ++tank) {
            AddUnit(PlayerOwner, 160, 160, "HeavyTank");
        }
        Decide();
        Clock.Now += 480;
        Decide();
    }
};

TEST_F(FieldTests, AWaveGathersBeforeItAttacks) {
    WaitForWar();
    AddTanks(6);
    Decide();
    Decide();
    EXPECT_TRUE(Ingress.Requests.empty()) << "a balanced commander wants seven";

    AddTanks(1);
    Decide();
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    EXPECT_EQ(Attacks()[0].Selection.size(), 4u) << "the others stay";
    const WorldPosition place = Attacks()[0].Position;
    EXPECT_NEAR(GroundDistance(place, HumanBase), 150, 1e-9);

    MoveAll(Attacks()[0].Selection, place);
    Decide();
    ASSERT_FALSE(Attacks().empty());
    EXPECT_EQ(Attacks()[0].Position, HumanBase);
}

TEST_F(FieldTests, TheArmyStaysBetweenTheYardAndWhoCouldAttackIt) {
    WaitForWar();
    AddTanks(7);
    const EntityKey attacker = AddUnit(PlayerOwner, Home.X + 110, Home.Z, "HeavyTank");
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    EXPECT_EQ(Attacks()[0].Selection.size(), 7u);
    EXPECT_EQ(Attacks()[0].Position, (WorldPosition{Home.X + 45, 0, Home.Z})) << "also on the side without towers";

    Authority.RemoveEntity(attacker);
    Clock.Now += 12;
    Decide();
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    EXPECT_NEAR(GroundDistance(Attacks()[0].Position, HumanBase), 150, 1e-9);
}

TEST_F(FieldTests, AGunshipBesideADistantDerrickKeepsNobodyAtHome) {
    const WorldPosition derrick = Entity(Grant(Owner, "OilDerrick", {40, 70})).Position;
    AddUnit(PlayerOwner, derrick.X - 30, derrick.Z, "Gunship");
    WaitForWar();
    AddTanks(7);
    Decide();
    Decide();
    EXPECT_EQ(Attacks().size(), 1u);
}

TEST_F(FieldTests, AttacksStayAsLargeAsTheFirst) {
    WaitForWar();
    for (int wave = 0; wave < 4; ++wave) {
        AddTanks(7);
        Decide();
        Decide();
        ASSERT_FALSE(Attacks().empty());
        EXPECT_EQ(Attacks().back().Selection.size(), 4u) << wave;
        Clock.Now += 180;
    }
}

class HardTests : public FieldTests {
protected:
    HardTests() : FieldTests(0, ActorNamespace::Human, AiDifficulty::Hard) {}
};

TEST_F(HardTests, AnAttackNeverLeavesTheBaseEmpty) {
    WaitForWar();
    AddTanks(20);
    Decide();
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    EXPECT_EQ(Attacks()[0].Selection.size(), 16u) << "four tanks stay, worth 800 each";
}

TEST_F(FieldTests, EachWaveComesFromAnotherSide) {
    WaitForWar();
    std::vector<WorldPosition> places;
    for (int wave = 0; wave < 3; ++wave) {
        AddTanks(12);
        Decide();
        Decide();
        ASSERT_FALSE(Attacks().empty());
        places.push_back(Attacks().back().Position);
        Clock.Now += 180;
    }
    for (const auto& [one, other] : {std::pair{0, 1}, {0, 2}, {1, 2}}) {
        EXPECT_GT(GroundDistance(places[one], places[other]), 80);
    }
}

class DuelTests : public FieldTests {
protected:
    DuelTests() : FieldTests(0, ActorNamespace::Ai) {}
};

TEST_F(DuelTests, ABattleOfComputersThatLastsTooLongIsDecidedAtTheYard) {
    const EntityKey yard = Grant(PlayerOwner, "ConstructionYard", {10, 10});
    AddUnit(PlayerOwner, Home.X + 20, Home.Z, "HeavyTank");
    Decide();
    Clock.Now += 2400;
    const std::vector<EntityKey> tanks = AddTanks(15);
    Decide();
    Decide();
    ASSERT_FALSE(Attacks().empty());
    EXPECT_EQ(Attacks().back().Selection.size(), tanks.size()) << "nobody stays to defend";

    for (const EntityKey& tank : tanks) {
        MoveTo(tank, Attacks().back().Position);
    }
    Decide();
    EXPECT_EQ(Given(CommandKind::Move).size(), 1u) << "past whoever stands in the way";

    MoveTo(tanks.front(), HumanBase);
    Clock.Now += 12;
    Decide();
    ASSERT_EQ(Given(CommandKind::AttackTarget).size(), 1u);
    EXPECT_EQ(Given<Payload::UnitsTarget>(CommandKind::AttackTarget)[0].Target, yard);

    const EntityKey tower = Grant(Owner, "GuardTower", {64, 64});
    Decide();
    EXPECT_FALSE(Exists(tower)) << "it was sold for soldiers";
}

TEST_F(DuelTests, WhoOnlyShootsAircraftDecidesNoBattle) {
    Grant(Owner, "WarFactory", {80, 64});
    Grant(Owner, "Airfield", {80, 76});
    Grant(Owner, "CommunicationsCenter", {64, 80});
    for (int i = 0; i < 3; ++i) {
        AddUnit(PlayerOwner, Home.X + 20, Home.Z, "Gunship");
    }
    Economy.AddCredits(Owner, 10000);
    Decide();
    Clock.Now += 2400;
    std::size_t trained = 0;
    for (int i = 0; i < 5; ++i) {
        Decide();
        for (const auto& order : Given<Payload::Production>(CommandKind::ProduceUnit)) {
            EXPECT_FALSE(UnitDefinitions::Get(order.UnitType).HuntsAircraft) << order.UnitType;
            ++trained;
        }
    }
    EXPECT_GE(trained, 1u);
}

TEST_F(FieldTests, AgainstPeopleItNeverGivesUpItsDefence) {
    const EntityKey intruder = AddUnit(PlayerOwner, Home.X + 20, Home.Z, "HeavyTank");
    Decide();
    Clock.Now += 2400;
    AddTanks(15);
    Decide();
    ASSERT_FALSE(Attacks().empty());
    EXPECT_EQ(Attacks().back().Position, Entity(intruder).Position);
}

TEST_F(FieldTests, WhoHasNoHopeGoesHome) {
    WaitForWar();
    const std::vector<EntityKey> tanks = AddTanks(7);
    Decide();
    for (const EntityKey& tank : tanks) {
        MoveTo(tank, {300, 0, 300});
    }
    const auto addEnemies = [&](int count) {
        for (; count > 0; --count) {
            AddUnit(PlayerOwner, 310, 300, "HeavyTank");
        }
    };
    addEnemies(5);
    Decide();
    EXPECT_TRUE(Given(CommandKind::Move).empty());

    addEnemies(1);
    Decide();
    ASSERT_EQ(Given(CommandKind::Move).size(), 1u);
    EXPECT_EQ(Given<Payload::UnitsAt>(CommandKind::Move)[0].Position, Home);
}

TEST_F(FieldTests, ADogGoesToSeeWhatTheEnemyBuilds) {
    Grant(PlayerOwner, "ConstructionYard", {10, 10});
    AddTanks(6);
    const EntityKey scout = AddUnit(Owner, 520, 520, "AttackDog");
    const auto marches = [&] { return Given<Payload::UnitsAt>(CommandKind::Move); };
    Decide();
    Decide();
    ASSERT_EQ(marches().size(), 1u);
    EXPECT_EQ(marches()[0].Selection, std::vector{scout.Id});

    MoveTo(scout, marches()[0].Position);
    Decide();
    ASSERT_EQ(marches().size(), 1u) << "it doesn't stop to fight";
    EXPECT_LT(GroundDistance(marches()[0].Position, HumanBase), 10);

    for (int tank = 0; tank < 4; ++tank) {
        AddUnit(PlayerOwner, Entity(scout).Position.X, Entity(scout).Position.Z + 20, "HeavyTank");
    }
    Clock.Now += 12;
    Decide();
    ASSERT_EQ(marches().size(), 1u);
    EXPECT_LT(GroundDistance(marches()[0].Position, HumanBase), 10) << "it doesn't turn back either";

    MoveTo(scout, HumanBase);
    Clock.Now += 30;
    for (int i = 0; i < 3; ++i) {
        Decide();
        ASSERT_EQ(marches().size(), 1u) << "or to attack what it finds";
        EXPECT_EQ(marches()[0].Position, Home);
    }
}

TEST_F(FieldTests, WhoHitsAircraftStaysWhereTheyMayCome) {
    Grant(PlayerOwner, "ConstructionYard", {10, 10});
    Grant(PlayerOwner, "Airfield", {16, 10});
    for (int tank = 0; tank < 6; ++tank) {
        AddUnit(PlayerOwner, HumanBase.X, HumanBase.Z, "HeavyTank");
    }
    const EntityKey scout = AddUnit(Owner, HumanBase.X, HumanBase.Z, "Humvee");
    WaitForWar();
    Authority.RemoveEntity(scout);
    std::vector<std::int64_t> rockets;
    for (int i = 0; i < 8; ++i) {
        rockets.push_back(AddUnit(Owner, 540, 560, "RocketSoldier").Id);
    }
    const EntityKey hunter = AddUnit(Owner, 540, 560, "AntiAir");
    AddTanks(7);
    Decide();
    Decide();
    ASSERT_FALSE(Attacks().empty());
    const auto isRocket = [&](std::int64_t unit) { return std::ranges::find(rockets, unit) != rockets.end(); };
    EXPECT_EQ(std::ranges::count_if(Attacks().back().Selection, isRocket), 2) << "six stay";
    EXPECT_EQ(std::ranges::count(Attacks().back().Selection, hunter.Id), 0) << "who is made for it does in any case";
}

TEST_F(FieldTests, TheFastestRaidTheEnemyBeforeTheFirstAttack) {
    Decide();
    Clock.Now += 240;
    AddTanks(4);
    std::vector<std::int64_t> buggies;
    for (int i = 0; i < 3; ++i) {
        buggies.push_back(AddUnit(Owner, 520, 520, "Humvee").Id);
    }
    Decide();
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    EXPECT_EQ(Attacks()[0].Selection, buggies);
}

TEST_F(FieldTests, ThoseAtHomeMeetIntruders) {
    AddTanks(95);
    const EntityKey intruder = AddUnit(PlayerOwner, Home.X + 45, Home.Z, "Minigunner");
    Decide();
    EXPECT_TRUE(Ingress.Requests.empty()) << "not near enough to any building";

    MoveTo(intruder, {Home.X + 44, 0, Home.Z});
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    EXPECT_EQ(Attacks()[0].Position, Entity(intruder).Position);
    EXPECT_EQ(Attacks()[0].Selection.size(), 1u) << "a single soldier lures nobody else away";

    AddUnit(PlayerOwner, Home.X + 50, Home.Z, "HeavyTank");
    Clock.Now += 3;
    Decide();
    const auto orders = Attacks();
    ASSERT_EQ(orders.size(), 4u);
    EXPECT_EQ(orders[0].Selection.size(), 30u);
    EXPECT_EQ(orders[3].Selection.size(), 5u);

    AddTanks(200);
    Clock.Now += 8;
    Decide();
    EXPECT_EQ(Ingress.Requests.size(), 8u) << "more orders are not given at once";
}

TEST_F(FieldTests, SoldiersMeetTanksOnlyWhenThoseHaveStopped) {
    for (int i = 0; i < 11; ++i) {
        AddUnit(Owner, 500, 500);
    }
    Grant(Owner, "GuardTower", {58, 58});
    const EntityKey tank = AddUnit(PlayerOwner, 440, 440, "MediumTank");
    Decide();
    for (const double place : {450, 460, 470}) {
        MoveTo(tank, {place, 0, place});
        Decide();
        const auto shelters = Attacks();
        ASSERT_EQ(shelters.size(), 3u);
        for (std::size_t i = 0; i < shelters.size(); ++i) {
            EXPECT_GT(GroundDistance(shelters[i].Position, shelters[(i + 1) % 3].Position), 70)
                << "one strike would kill them all";
        }
    }
    Clock.Now += 3;
    Decide();
    ASSERT_FALSE(Attacks().empty());
    EXPECT_EQ(Attacks()[0].Position, Entity(tank).Position);
}

TEST_F(FieldTests, ASingleCarrierDrawsFewToTheYard) {
    for (int i = 0; i < 12; ++i) {
        AddUnit(Owner, 500, 500, "Grenadier");
    }
    const EntityKey carrier = AddUnit(PlayerOwner, 440, 440, "APC");
    Decide();
    for (const double place : {450, 460, 470}) {
        MoveTo(carrier, {place, 0, place});
        Clock.Now += 3;
        Decide();
        for (const auto& order : Attacks()) {
            EXPECT_TRUE(order.Selection.size() < 8 || GroundDistance(order.Position, Home) > 40)
                << "one strike would kill them all";
        }
    }
}

TEST_F(FieldTests, AStrongerArmyOnFootIsAwaitedUnderTheTowersAndAMuchStrongerOneAtTheYard) {
    std::vector<EntityKey> soldiers;
    for (int i = 0; i < 11; ++i) {
        soldiers.push_back(AddUnit(Owner, 560, 560, "Grenadier"));
    }
    const EntityKey tower = Grant(Owner, "GuardTower", {64, 64});
    const EntityKey first = AddUnit(PlayerOwner, 500, 500, "Grenadier");
    Decide();
    ASSERT_FALSE(Attacks().empty());
    EXPECT_EQ(Attacks()[0].Position, Entity(first).Position) << "as long as it is alone";

    const auto addGrenadiers = [&](int count) {
        for (int i = 0; i < count; ++i) {
            AddUnit(PlayerOwner, 460, 460, "Grenadier");
        }
    };
    addGrenadiers(15);
    MoveTo(first, {460, 0, 460});
    Clock.Now += 3;
    Decide();
    const auto squads = Attacks();
    ASSERT_EQ(squads.size(), 6u) << "many follow, and a grenade hits all who stand close";
    for (std::size_t squad = 1; squad < squads.size(); ++squad) {
        EXPECT_LT(GroundDistance(squads[squad].Position, Entity(tower).Position), 30);
        EXPECT_NEAR(GroundDistance(squads[squad].Position, squads[squad - 1].Position), 10, 1e-9);
    }

    MoveTo(first, {500, 0, 500});
    Clock.Now += 3;
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    EXPECT_EQ(Attacks()[0].Position, Entity(first).Position) << "in reach of the tower";
    EXPECT_EQ(Attacks()[0].Selection.size(), 11u);

    addGrenadiers(15);
    for (const EntityKey& soldier : soldiers) {
        MoveTo(soldier, Entity(tower).Position);
    }
    Clock.Now += 3;
    Decide();
    EXPECT_TRUE(Attacks().empty());
    const auto retreats = Given<Payload::UnitsAt>(CommandKind::Move);
    ASSERT_FALSE(retreats.empty());
    EXPECT_EQ(retreats.back().Position, Home);

    MoveTo(first, {Home.X - 40, 0, Home.Z});
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    EXPECT_EQ(Attacks()[0].Position, Entity(first).Position);
}

TEST_F(FieldTests, ADogBesideADerrickLuresOnlyOneAway) {
    AddTanks(10);
    const WorldPosition derrick = Entity(Grant(Owner, "OilDerrick", {40, 70})).Position;
    AddUnit(PlayerOwner, derrick.X - 30, derrick.Z, "AttackDog");
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    EXPECT_EQ(Attacks()[0].Selection.size(), 1u);

    AddUnit(PlayerOwner, derrick.X - 35, derrick.Z, "HeavyTank");
    AddUnit(PlayerOwner, derrick.X - 35, derrick.Z + 5, "HeavyTank");
    Clock.Now += 3;
    Decide();
    ASSERT_FALSE(Attacks().empty());
    EXPECT_EQ(Attacks()[0].Selection.size(), 8u) << "twice as strong as they are";

    for (int i = 0; i < 4; ++i) {
        AddUnit(PlayerOwner, derrick.X - 35, derrick.Z - 5, "HeavyTank");
    }
    Clock.Now += 3;
    Decide();
    for (const Payload::UnitsAt& march : Attacks()) {
        EXPECT_LT(GroundDistance(march.Position, Home), 60) << "against so many, all wait under their towers";
    }
}

TEST_F(FieldTests, NobodyRunsToADerrickWhileALargerArmyIsAbout) {
    AddTanks(4);
    std::vector<EntityKey> army;
    for (int i = 0; i < 6; ++i) {
        army.push_back(AddUnit(PlayerOwner, Home.X, Home.Z - 230, "HeavyTank"));
    }
    const EntityKey scout = AddUnit(Owner, Home.X, Home.Z - 220, "AttackDog");
    Decide();
    for (const EntityKey& tank : army) {
        Authority.RemoveEntity(tank);
    }
    Authority.RemoveEntity(scout);
    const WorldPosition derrick = Entity(Grant(Owner, "OilDerrick", {40, 70})).Position;
    AddUnit(PlayerOwner, derrick.X - 30, derrick.Z, "AttackDog");
    Clock.Now += 3;
    Decide();
    for (const Payload::UnitsAt& march : Attacks()) {
        EXPECT_LT(GroundDistance(march.Position, Home), 60);
    }
}

TEST_F(FieldTests, WhatAnEnemyBuildsOnTheWayToTheBaseIsShotDown) {
    AddTanks(10);
    const EntityKey silo = Grant(PlayerOwner, "VadezeziSilo", {40, 70});
    const WorldPosition place = Entity(silo).Position;
    AddUnit(Owner, place.X + 20, place.Z, "AttackDog");
    const auto marchesThere = [&] {
        Clock.Now += 3;
        Decide();
        return std::ranges::count(Attacks(), place, &Payload::UnitsAt::Position);
    };
    EXPECT_EQ(marchesThere(), 1);

    for (int i = 0; i < 10; ++i) {
        AddUnit(PlayerOwner, place.X - 20, place.Z, "HeavyTank");
    }
    EXPECT_EQ(marchesThere(), 0) << "nobody runs against so many tanks";
}

TEST_F(FieldTests, ATruckInTheBaseIsBlownUpFromAfar) {
    const WorldPosition place{Home.X - 60, 0, Home.Z};
    const EntityKey truck = AddUnit(PlayerOwner, place.X, place.Z, "SupplyTruck");
    const EntityKey beside = AddUnit(Owner, place.X + 10, place.Z, "MediumTank");
    const EntityKey shooter = AddUnit(Owner, Home.X + 20, Home.Z, "RocketSoldier");
    Decide();
    EXPECT_TRUE(Given(CommandKind::AttackTarget).empty()) << "the blast would hit a comrade";
    ASSERT_EQ(Given(CommandKind::Move).size(), 1u);
    const auto retreat = Given<Payload::UnitsAt>(CommandKind::Move)[0];
    EXPECT_EQ(retreat.Selection, std::vector{beside.Id});

    MoveTo(beside, retreat.Position);
    Clock.Now += 2;
    Decide();
    ASSERT_EQ(Given(CommandKind::AttackTarget).size(), 1u);
    const auto attack = Given<Payload::UnitsTarget>(CommandKind::AttackTarget)[0];
    EXPECT_EQ(attack.Target, truck);
    EXPECT_EQ(attack.Selection, std::vector{shooter.Id});
}

TEST_F(FieldTests, AnArmyComesHomeWhenThoseThereAreTooWeak) {
    WaitForWar();
    const std::vector<EntityKey> tanks = AddTanks(7);
    Decide();
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    MoveAll(Attacks()[0].Selection, {450, 0, 450});
    AddUnit(PlayerOwner, Home.X + 20, Home.Z, "HeavyTank");
    const WorldPosition intruder = Entity(AddUnit(PlayerOwner, Home.X + 20, Home.Z, "HeavyTank")).Position;
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    EXPECT_EQ(Attacks()[0].Position, intruder);
    EXPECT_EQ(Attacks()[0].Selection.size(), tanks.size());
}

TEST_F(FieldTests, WhoHasNothingToDoWaitsBeforeTheYard) {
    const EntityKey soldier = AddUnit(Owner, Home.X, Home.Z + 100);
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    const WorldPosition place = Attacks()[0].Position;
    EXPECT_LT(GroundDistance(place, Home), 50) << "beside the first towers";
    EXPECT_LT(GroundDistance(place, HumanBase), GroundDistance(Home, HumanBase));

    MoveTo(soldier, place);
    Clock.Now += 60;
    Decide();
    EXPECT_TRUE(Ingress.Requests.empty());
}

TEST_F(FieldTests, AnEnemyWhoHasMovedIsSoughtEverywhere) {
    const std::vector<EntityKey> tanks = AddTanks(4);
    MoveTo(tanks[0], HumanBase);
    Decide();
    std::vector<WorldPosition> places;
    for (const auto& order : Attacks()) {
        for (const WorldPosition& place : places) {
            EXPECT_GT(GroundDistance(order.Position, place), 90) << "each looks elsewhere";
        }
        places.push_back(order.Position);
    }
    EXPECT_EQ(places.size(), tanks.size());

    const EntityKey yard = Grant(PlayerOwner, "ConstructionYard", {80, 10});
    MoveTo(tanks[1], Entity(yard).Position);
    Decide();
    MoveTo(tanks[1], HumanBase);
    WaitForWar();
    AddTanks(5);
    Decide();
    Decide();
    ASSERT_FALSE(Attacks().empty());
    EXPECT_NEAR(GroundDistance(Attacks().back().Position, Entity(yard).Position), 150, 1) << "found, and kept in mind";
}

TEST_F(FieldTests, WhoSeesOnlyTheEdgeOfTheEnemysBaseDoesNotSeekItElsewhere) {
    Grant(PlayerOwner, "ConstructionYard", {12, 12});
    AddTanks(4);
    const EntityKey scout = AddUnit(Owner, 0, 0, "Humvee");
    for (double place = 0; place < HumanBase.X; place += 4) {
        MoveTo(scout, {place, 0, place});
        Decide();
        for (const auto& order : Attacks()) {
            EXPECT_LT(GroundDistance(order.Position, Home), 50) << "with the scout at " << place;
        }
    }
}

TEST_F(FieldTests, TheYardIsRepairedFirst) {
    const EntityKey plant = Grant(Owner, "PowerPlant", {80, 80});
    Economy.AddCredits(Owner, 5000);
    for (const EntityKey& key : {plant, Yard}) {
        EntityState damaged = Entity(key);
        damaged.HitPoints = damaged.MaxHitPoints / 2;
        Authority.TryUpdateEntity(damaged);
    }
    for (const EntityKey& key : {Yard, plant}) {
        Decide();
        ASSERT_EQ(Given(CommandKind::RepairBuilding).size(), 1u);
        EXPECT_EQ(Given<Payload::Entity>(CommandKind::RepairBuilding)[0].Target, key);
    }
    Decide();
    EXPECT_TRUE(Given(CommandKind::RepairBuilding).empty()) << "both are under repair";
}

TEST_F(FieldTests, AHurtYardIsPaidForBeforeSoldiers) {
    Grant(Owner, "Barracks", {64, 64});
    EntityState damaged = Entity(Yard);
    damaged.HitPoints = damaged.MaxHitPoints / 20;
    Authority.TryUpdateEntity(damaged);
    Economy.AddCredits(Owner, 1000 - Economy.GetCredits(Owner));
    Decide();
    EXPECT_TRUE(Trained().empty()) << "it saves";

    Economy.AddCredits(Owner, 500);
    Decide();
    EXPECT_EQ(Given(CommandKind::RepairBuilding).size(), 1u);
    EXPECT_TRUE(Trained().empty());
}

TEST_F(FieldTests, TheYardInSightIsTheTargetOfAllWeapons) {
    AddTanks(1);
    Grant(PlayerOwner, "PowerPlant", {64, 64});
    const WorldPosition yard = Entity(Grant(PlayerOwner, "ConstructionYard", {58, 64})).Position;
    Grant(Owner, "CommunicationsCenter", {80, 80});
    Decide();
    EXPECT_TRUE(Given(CommandKind::IonStrike).empty()) << "at first, it is kept for whoever attacks";
    Clock.Now += 720;
    Decide();
    ASSERT_EQ(Given(CommandKind::IonStrike).size(), 1u);
    EXPECT_EQ(Given<Payload::At>(CommandKind::IonStrike)[0], (Payload::At{yard, "ion"}));
}

TEST_F(FieldTests, AnArmyThatComesNearIsStruckAtOnce) {
    Grant(Owner, "CommunicationsCenter", {80, 80});
    Decide();
    EXPECT_TRUE(Given(CommandKind::IonStrike).empty());
    const WorldPosition place = Entity(AddUnit(PlayerOwner, Home.X - 80, Home.Z, "HeavyTank")).Position;
    for (int decision = 0; decision < 2; ++decision) {
        Decide();
        ASSERT_EQ(Given(CommandKind::IonStrike).size(), 1u) << "until the weapon is ready";
        EXPECT_EQ(Given<Payload::At>(CommandKind::IonStrike)[0], (Payload::At{place, "ion"}));
    }
}

TEST_F(FieldTests, AStrikeMeetsAircraftThatFlyOnAndThoseThatWait) {
    Grant(Owner, "CommunicationsCenter", {80, 80});
    Decide();
    const WorldPosition place = Entity(AddUnit(PlayerOwner, Home.X - 80, Home.Z, "Bomber")).Position;
    Decide();
    ASSERT_EQ(Given(CommandKind::IonStrike).size(), 1u);
    const WorldPosition strike = Given<Payload::At>(CommandKind::IonStrike)[0].Position;
    const double way = UnitDefinitions::Get("Bomber").Speed * GameDefinition::Default.IonDelay;
    const WorldPosition later{place.X + way, 0, place.Z};
    EXPECT_LT(GroundDistance(place, strike), GameDefinition::Default.IonRadius);
    EXPECT_LT(GroundDistance(later, strike), GameDefinition::Default.IonRadius);
    EXPECT_GT(GroundDistance(later, place), GameDefinition::Default.IonRadius);
}

TEST_F(FieldTests, AFewVehiclesDontDrawTheStrikeThatStopsBombers) {
    Grant(Owner, "CommunicationsCenter", {80, 80});
    for (int i = 0; i < 32; ++i) {
        AddUnit(Owner, Home.X, Home.Z, "Grenadier");
    }
    Decide();
    Clock.Now += 120;
    // Who earns nothing sells the center.
    Economy.AddCredits(Owner, 1);
    AddUnit(PlayerOwner, Home.X - 80, Home.Z, "HeavyTank");
    Decide();
    EXPECT_TRUE(Given(CommandKind::IonStrike).empty()) << "bombers may come now";
    AddUnit(PlayerOwner, Home.X - 80, Home.Z, "HeavyTank");
    Decide();
    EXPECT_EQ(Given(CommandKind::IonStrike).size(), 1u);
}

TEST_F(FieldTests, AnArmyThatWaitsAtHomeIsSpared) {
    LookAtWaitingArmy();
    EXPECT_TRUE(Given(CommandKind::IonStrike).empty());
}

TEST_F(HardTests, AnArmyThatWaitsAtHomeIsStruck) {
    LookAtWaitingArmy();
    EXPECT_EQ(Given(CommandKind::IonStrike).size(), 1u);
}

TEST_F(FieldTests, AnEnemyWithoutAGuardIsOverrun) {
    for (int i = 0; i < 16; ++i) {
        AddUnit(Owner, 560, 560, "Grenadier");
    }
    const EntityKey yard = Grant(PlayerOwner, "ConstructionYard", {30, 30});
    const WorldPosition place = Entity(yard).Position;
    const EntityKey tank = AddUnit(PlayerOwner, place.X + 60, place.Z, "HeavyTank");
    const EntityKey other = AddUnit(PlayerOwner, place.X - 60, place.Z, "HeavyTank");
    const EntityKey scout = AddUnit(Owner, place.X + 20, place.Z + 20, "Humvee");
    const auto setsOut = [&] {
        Decide();
        Decide();
        const auto marches = Attacks();
        return std::ranges::any_of(marches, [&](const auto& march) {
            // A few stay at home.
            return march.Selection.size() > 6 && march.Selection.size() < 16 &&
                   GroundDistance(march.Position, place) < 200;
        });
    };
    Decide();
    Clock.Now += 240;
    EXPECT_FALSE(setsOut()) << "two tanks are a guard";

    Authority.RemoveEntity(scout);
    Authority.RemoveEntity(tank);
    Authority.RemoveEntity(other);
    Clock.Now += 30;
    EXPECT_FALSE(setsOut()) << "nobody has seen it";
    AddUnit(Owner, place.X + 20, place.Z + 20, "Humvee");
    EXPECT_FALSE(setsOut()) << "it has just arrived there, and hasn't seen all yet";
    Clock.Now += 8;
    EXPECT_FALSE(setsOut()) << "whoever has built nothing may hide an army";

    for (const int z : {24, 30, 36}) {
        Grant(PlayerOwner, "NuclearSilo", {36, z});
    }
    EXPECT_TRUE(setsOut());
}

TEST_F(FieldTests, NobodyLeavesHomeWhileAnArmyIsOnItsWayThere) {
    for (int i = 0; i < 8; ++i) {
        AddUnit(Owner, 560, 560, "Grenadier");
    }
    const WorldPosition yard = Entity(Grant(PlayerOwner, "ConstructionYard", {30, 30})).Position;
    AddUnit(Owner, yard.X + 20, yard.Z + 20, "Humvee");
    std::vector<EntityKey> army;
    for (int i = 0; i < 12; ++i) {
        army.push_back(AddUnit(PlayerOwner, yard.X + 130, yard.Z, "Flamethrower"));
    }
    AddUnit(Owner, yard.X + 125, yard.Z, "Humvee");
    Decide();
    for (const EntityKey& soldier : army) {
        Authority.RemoveEntity(soldier);
    }
    Clock.Now += 110;
    Decide();
    Decide();
    for (const auto& march : Attacks()) {
        EXPECT_LT(GroundDistance(march.Position, Home), 100);
    }
}

TEST_F(FieldTests, NoStrikeReachesTheWholeGuard) {
    // One of them is away to see the enemy.
    for (int i = 0; i < 13; ++i) {
        AddUnit(Owner, Home.X, Home.Z + 60, "Grenadier");
    }
    Decide();
    Clock.Now += 130;
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    ASSERT_FALSE(Given(CommandKind::Move).empty());
    const auto behind = Given<Payload::UnitsAt>(CommandKind::Move).back();
    EXPECT_GE(behind.Selection.size(), 5u);
    EXPECT_GE(Attacks()[0].Selection.size(), 5u);
    EXPECT_GT(GroundDistance(behind.Position, Attacks()[0].Position), 2 * GameDefinition::Default.IonRadius);

    AddUnit(PlayerOwner, Home.X - 90, Home.Z, "HeavyTank");
    AddUnit(PlayerOwner, Home.X - 90, Home.Z, "HeavyTank");
    Clock.Now += 3;
    Decide();
    ASSERT_FALSE(Attacks().empty());
    EXPECT_GE(Attacks().back().Selection.size(), 11u) << "behind the yard, half of them would come too late";
}

TEST_F(FieldTests, TheWholeGuardMeetsACrowdOnFoot) {
    for (int i = 0; i < 13; ++i) {
        AddUnit(Owner, Home.X, Home.Z, "Grenadier");
    }
    for (int i = 0; i < 14; ++i) {
        AddUnit(PlayerOwner, Home.X - 110, Home.Z, "Grenadier");
    }
    Decide();
    Clock.Now += 130;
    Decide();
    std::size_t fighting = 0;
    for (const auto& squad : Attacks()) {
        fighting += squad.Selection.size();
    }
    EXPECT_GE(fighting, 12u) << "half of them would wait behind the yard for a strike";
}

class EasyTests : public ::testing::Test, protected CommanderFixture {
protected:
    EasyTests() : CommanderFixture(AiPersonality::Balanced, AiDifficulty::Easy) {
        Economy.RemoveCredits(Owner, 20000);
        Grant(Owner, "ConstructionYard", {70, 70});
    }
};

TEST_F(EasyTests, FearOfAircraftKeepsNobodyFromAttacking) {
    const EntityKey gunship = AddUnit(PlayerOwner, 540, 480, "Gunship");
    for (int i = 0; i < 4; ++i) {
        AddUnit(Owner, 540, 560, "RocketSoldier");
    }
    Decide();
    Authority.RemoveEntity(gunship);
    Clock.Now += 720;
    Decide();
    Decide();
    const auto attacks = Given<Payload::UnitsAt>(CommandKind::AttackMove);
    ASSERT_FALSE(attacks.empty());
    EXPECT_NEAR(GroundDistance(attacks.back().Position, HumanBase), 150, 1e-9);
}

class CaptureTests : public FieldTests {
protected:
    CaptureTests() : FieldTests(900) {}

    EntityKey Near = Grant(0, "OilDerrick", {40, 70});
    EntityKey Far = Grant(0, "OilDerrick", {20, 70});
};

TEST_F(CaptureTests, EachEngineerIsSentToAnotherDerrick) {
    Grant(Owner, "Barracks", {64, 64});
    Decide();
    EXPECT_EQ(Trained().at(0), "Engineer");

    AddUnit(Owner, Home.X, Home.Z, "Engineer");
    Decide();
    ASSERT_EQ(Attacks().size(), 1u) << "he takes what he finds there";
    EXPECT_EQ(Attacks()[0].Position, Entity(Near).Position);
    AddUnit(Owner, Home.X, Home.Z, "Engineer");
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    EXPECT_EQ(Attacks()[0].Position, Entity(Far).Position);

    // They never get there: both are put aside, and tried again later.
    std::vector<double> triedAt;
    for (const double end = Clock.Now + 220; Clock.Now < end;) {
        Decide();
        if (!Attacks().empty()) {
            triedAt.push_back(Clock.Now);
        }
    }
    EXPECT_EQ(triedAt, (std::vector<double>{212, 213}));
}

TEST_F(CaptureTests, InTheOpeningSeveralEngineersAreTrainedAtOnce) {
    Economy.AddCredits(Owner, 4000);
    for (const double wait : {0, 100}) {
        Clock.Now += wait;
        Grant(Owner, "Barracks", {64, wait > 0 ? 56 : 64});
        Grant(Owner, "Barracks", {64, wait > 0 ? 48 : 72});
        std::ptrdiff_t engineers = 0;
        for (int decision = 0; decision < 4; ++decision) {
            Decide();
            engineers += std::ranges::count(Trained(), "Engineer");
        }
        EXPECT_EQ(engineers, wait > 0 ? 0 : 2) << wait;
    }
}

TEST_F(CaptureTests, DerricksAreTakenFromTheEnemyToo) {
    Buildings.TransferOwnership(Near, PlayerOwner);
    Buildings.TransferOwnership(Far, Owner);
    const EntityKey engineer = AddUnit(Owner, Home.X, Home.Z, "Engineer");
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    EXPECT_EQ(Attacks()[0].Position, Entity(Near).Position);

    Authority.RemoveEntity(engineer);
    AddUnit(Owner, Home.X, Home.Z, "Engineer");
    Decide();
    EXPECT_TRUE(Attacks().empty()) << "whoever guards it waits for the next";
}

TEST_F(CaptureTests, WhoComesTooLateTakesTheDerrickFromTheEnemy) {
    AddUnit(Owner, Home.X, Home.Z, "Engineer");
    Decide();
    Decide();
    EXPECT_TRUE(Attacks().empty()) << "he is on his way";

    Buildings.TransferOwnership(Near, PlayerOwner);
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    EXPECT_EQ(Attacks()[0].Position, Entity(Near).Position);
}

TEST_F(CaptureTests, EngineersSprintToTheDerrickWheneverTheyCan) {
    const EntityKey engineer = AddUnit(Owner, Home.X, Home.Z, "Engineer");
    std::vector<double> sprints;
    for (const double start = Clock.Now; Clock.Now < start + 45;) {
        Decide();
        for (const auto& sprint : Given<Payload::UnitsAbility>(CommandKind::UseUnitAbility)) {
            EXPECT_EQ(sprint.Selection, std::vector{engineer.Id});
            EXPECT_EQ(sprint.Ability, "Sprint");
            sprints.push_back(Clock.Now - start);
        }
    }
    EXPECT_EQ(sprints, (std::vector<double>{1, 21, 41}));
}

TEST_F(CaptureTests, NoMoreEngineersAreTrainedThanThereAreDerricks) {
    for (const int x : {56, 60, 64}) {
        Grant(Owner, "Barracks", {x, 64});
    }
    Economy.AddCredits(Owner, 5000);
    std::ptrdiff_t engineers = 0;
    for (int i = 0; i < 4; ++i) {
        Decide();
        engineers += std::ranges::count(Trained(), "Engineer");
    }
    EXPECT_EQ(engineers, 2);
}

TEST_F(CaptureTests, TwoDogsWatchEachDerrickThatIsTheirsOrSoonWillBe) {
    Grant(Owner, "Barracks", {64, 64});
    Buildings.TransferOwnership(Far, Owner);
    AddUnit(Owner, Home.X, Home.Z, "AttackDog");
    Decide();
    ASSERT_EQ(Attacks().size(), 1u);
    EXPECT_EQ(Attacks()[0].Position, Entity(Far).Position);
    EXPECT_EQ(std::ranges::count(Trained(), "AttackDog"), 1) << "somebody has to look at the enemy's base, too";

    const EntityKey engineer = AddUnit(Owner, Home.X, Home.Z, "Engineer");
    for (int i = 0; i < 3; ++i) {
        AddUnit(Owner, Home.X, Home.Z, "AttackDog");
    }
    Decide();
    std::vector<WorldPosition> watched;
    for (const auto& attack : Attacks()) {
        if (attack.Selection != std::vector{engineer.Id}) {
            watched.push_back(attack.Position);
        }
    }
    const WorldPosition near = Entity(Near).Position, far = Entity(Far).Position;
    EXPECT_EQ(watched, (std::vector{far, far, near, near})) << "first the one that the enemy reaches as soon";
}

TEST_F(CaptureTests, ADerrickThatKillsEngineersIsShotDownFromAfar) {
    Buildings.TransferOwnership(Near, PlayerOwner);
    Buildings.TransferOwnership(Far, Owner);
    for (int i = 0; i < 13; ++i) {
        AddUnit(Owner, Home.X, Home.Z, "RocketSoldier");
    }
    AddUnit(Owner, Entity(Near).Position.X + 40, Entity(Near).Position.Z, "Minigunner");
    const EntityKey engineer = AddUnit(Owner, Home.X, Home.Z, "Engineer");
    Decide();
    EXPECT_TRUE(Given(CommandKind::AttackTarget).empty());

    Authority.RemoveEntity(engineer);
    Decide();
    ASSERT_EQ(Given(CommandKind::AttackTarget).size(), 1u);
    const auto attack = Given<Payload::UnitsTarget>(CommandKind::AttackTarget)[0];
    EXPECT_EQ(attack.Target, Near);
    EXPECT_EQ(attack.Selection.size(), 5u) << "the others guard the base";

    Clock.Now += 90;
    Decide();
    Decide();
    EXPECT_TRUE(Given(CommandKind::AttackTarget).empty()) << "they have tried for long enough";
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
    // The army stands at 534, the truck belongs 18 behind it towards the base.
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
    Clock.Now += 400;
    AddTanks(6);
    Decide();
    EXPECT_EQ(Given<Payload::Entity>(CommandKind::UnloadTransport).at(0).Target, Truck);
}

}  // namespace
}  // namespace Ordovan::Commanders
