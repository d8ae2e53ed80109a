#include <gtest/gtest.h>

#include "Match/Economy/BuildingPrices.h"
#include "Rules/EconomyFixture.h"

namespace Ordovan::Rules {
namespace {

constexpr std::int64_t PlayerOwner = MatchFixture::PlayerOwner;
constexpr std::int64_t EnemyOwner = MatchFixture::EnemyOwner;

class EconomyRulesTests : public ::testing::Test, protected EconomyFixture {};

TEST_F(EconomyRulesTests, PowerAndStorageFollowTheBuildings) {
    Grant(PlayerOwner, "PowerPlant", {10, 10});
    const EntityKey refinery = Grant(PlayerOwner, "Refinery", {15, 10});
    Grant(EnemyOwner, "PowerPlant", {60, 60});
    Grant(EnemyOwner, "NuclearSilo", {65, 60});
    Grant(EnemyOwner, "NuclearSilo", {70, 60});
    Earn(0);
    EXPECT_EQ(Economy.GetSnapshot(PlayerOwner), (PlayerEconomySnapshot{PlayerOwner, 1, 5000, 21000, 100, 30}));
    EXPECT_EQ(Economy.GetEnergyMultiplier(PlayerOwner), 1);
    // The enemy's faction gets 80 from a power plant.
    EXPECT_EQ(Economy.GetEnergyMultiplier(EnemyOwner), 0.8);

    Economy.AddCredits(PlayerOwner, 100000);
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 21000);
    EXPECT_EQ(Economy.GetSnapshot(PlayerOwner)->Earned, 16000) << "what was lost was not earned";
    ASSERT_TRUE(Buildings.DestroyBuilding(refinery));
    Earn(0);
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 20000);
}

TEST(EconomyRules, ADerrickPaysWhoeverHoldsItWhatPlayersAreTold) {
    for (const auto& [kind, income] : {std::pair(MatchKind::Normal, 10), {MatchKind::Blitz, 30}}) {
        EconomyFixture match({.Kind = kind, .Economy = EconomyRulesOptions::FromMode(kind)});
        const double before = match.Economy.GetCredits(PlayerOwner);
        const EntityKey derrick = match.Grant(0, "OilDerrick", {10, 10});
        match.Earn(1);
        EXPECT_EQ(match.Economy.GetCredits(PlayerOwner), before);
        match.Buildings.TransferOwnership(derrick, PlayerOwner);
        match.Earn(2);
        EXPECT_EQ(match.Economy.GetCredits(PlayerOwner), before + 2 * income);
        EXPECT_EQ(IncomeOf(BuildingDefinitions::Get("OilDerrick"), kind), income);
    }
}

TEST_F(EconomyRulesTests, ManySmallAmountsMakeAWholeCredit) {
    ASSERT_TRUE(Economy.RemoveCredits(PlayerOwner, 5000));
    for (int i = 0; i < 10; ++i) {
        // Their sum is 0.9999999999999999.
        Economy.AddCredits(PlayerOwner, 0.1);
    }
    EXPECT_EQ(Economy.GetSnapshot(PlayerOwner)->Credits, 1);
    EXPECT_TRUE(Economy.HasCredits(PlayerOwner, 1));
    ASSERT_TRUE(Economy.RemoveCredits(PlayerOwner, 0.01));
    EXPECT_EQ(Economy.GetSnapshot(PlayerOwner)->Credits, 0.99);
    EXPECT_FALSE(Economy.HasCredits(PlayerOwner, 1));
}

TEST(EconomyRules, ComputerCommandersAreHelpedByDifficulty) {
    const struct {
        const char* Difficulty;
        double Credits;
    } cases[] = {{"easy", 5000}, {"normal", 5000}, {"hard", 5080}, {"Hard", 5240}};
    for (const auto& [difficulty, credits] : cases) {
        EconomyFixture match({.Economy = {.AiDifficulty = difficulty}});
        match.Earn(2);
        EXPECT_EQ(match.Economy.GetCredits(EnemyOwner), credits) << difficulty;
        EXPECT_EQ(match.Economy.GetCredits(PlayerOwner), 5000);
    }
}

TEST(EconomyRules, ASandboxOwnerWithFreeCreditsNeverRunsOut) {
    EconomyFixture match({.Kind = MatchKind::Sandbox,
                          .Economy = EconomyRulesOptions::FromMode(MatchKind::Sandbox, "normal", {}, PlayerOwner)});
    EconomyRules& economy = match.Economy;
    EXPECT_TRUE(economy.RemoveCredits(PlayerOwner, 20000));
    EXPECT_FALSE(economy.RemoveCredits(PlayerOwner, 20001));
    EXPECT_EQ(economy.GetCredits(PlayerOwner), 20000);
    EXPECT_EQ(economy.GetCredits(EnemyOwner), 5000);

    economy.SetFreeCredits(false);
    EXPECT_TRUE(economy.RemoveCredits(PlayerOwner, 500));
    EXPECT_EQ(economy.GetCredits(PlayerOwner), 19500);
}

/// One cell of crystal at 40, 40.
EconomyFixtureOptions OneCrystal(double amount, const ResourceDefinition& tuning) {
    EconomyFixtureOptions options{.Economy = {.ResourceConfig = tuning, .Seed = 0}};
    options.Ground.ResourceFields = {{40, 40, amount, 300}};
    return options;
}

TEST(Crystal, GrowsBackAndSproutsAgainWhenHarvestedEmpty) {
    EconomyFixture match(OneCrystal(300, {.CrystalSpreadChance = 0}));
    EconomyRules& economy = match.Economy;
    const auto full = economy.SnapshotResources();
    match.Earn(1);
    EXPECT_EQ(economy.SnapshotResources(), full);

    EXPECT_EQ(economy.TryHarvest({40, 40}, 50), 50);
    match.Earn(3);
    EXPECT_EQ(economy.TryGetResource({40, 40}), (ResourceCellSnapshot{{40, 40}, 256, 300}));
    EXPECT_EQ(full->front().Amount, 300);
    EXPECT_EQ(economy.TryHarvest({40, 40}, -1), 0);
    EXPECT_EQ(economy.TryHarvest({40, 40}, 1000), 256);
    EXPECT_EQ(economy.TryHarvest({40, 40}, 1), 0);
    EXPECT_TRUE(economy.SnapshotResources()->empty());
    match.Earn(359);
    EXPECT_TRUE(economy.SnapshotResources()->empty());
    match.Earn(1);
    EXPECT_EQ(economy.TryGetResource({40, 40}), (ResourceCellSnapshot{{40, 40}, 150, 300}));
}

TEST(Crystal, LastsLongerWhereThereIsPlenty) {
    EconomyFixtureOptions options = OneCrystal(200, {.CrystalSpreadChance = 0});
    options.Economy.CrystalPlenty = 2;
    EconomyFixture match(options);
    match.Earn(3);
    EXPECT_EQ(match.Economy.TryGetResource({40, 40}), (ResourceCellSnapshot{{40, 40}, 412, 600}));
    match.Economy.TryHarvest({40, 40}, 1000);
    match.Earn(360);
    EXPECT_EQ(match.Economy.TryGetResource({40, 40}), (ResourceCellSnapshot{{40, 40}, 300, 600}));
}

TEST(Crystal, SpreadsByTheDrawsOfItsSeed) {
    EXPECT_EQ(CrystalField::SeedOf({*Uid::Parse("0123456789abcdef0123456789abcdef"), 1, 1}), 3839862887u);
    // Seed 0 draws 0.50533..., then 0.13964...: the first quarter leads towards x.
    EconomyFixture match(OneCrystal(100, {.CrystalRegenRate = 0, .CrystalSpreadChance = 0.5053337956778706}));
    match.Earn(0);
    EXPECT_EQ(*match.Economy.SnapshotResources(),
              (std::vector<ResourceCellSnapshot>{{{40, 40}, 100, 300}, {{41, 40}, 150, 300}}));

    // The chance must be above the draw, not equal to it; and a poorer cell draws nothing.
    EconomyFixture unlucky(OneCrystal(100, {.CrystalRegenRate = 0, .CrystalSpreadChance = 0.5053337956778705}));
    unlucky.Earn(0);
    EXPECT_EQ(unlucky.Economy.SnapshotResources()->size(), 1u);
    EconomyFixture poor(OneCrystal(99, {.CrystalRegenRate = 0, .CrystalSpreadChance = 1}));
    poor.Earn(0);
    EXPECT_EQ(poor.Economy.SnapshotResources()->size(), 1u);
}

TEST(Crystal, NeverSpreadsUnderBuildingsNorFasterThan64CellsATime) {
    EconomyFixtureOptions options{.Economy = {.ResourceConfig = {.CrystalSpreadChance = 1}, .Seed = 1}};
    for (int row = 0; row < 30; ++row) {
        for (int column = 0; column < 30; ++column) {
            options.Ground.ResourceFields.push_back({column * 3 + 1, row * 3 + 1, 300, 300});
        }
    }
    EconomyFixture match(std::move(options));
    match.Earn(1);
    EXPECT_EQ(match.Economy.SnapshotResources()->size(), 964u);

    EconomyFixture closed(OneCrystal(300, {.CrystalSpreadChance = 1}));
    for (const CellCoordinate cell : {CellCoordinate{39, 40}, {41, 40}, {40, 39}, {40, 41}}) {
        closed.Grant(PlayerOwner, "Wall", cell);
    }
    for (int second = 0; second < 20; ++second) {
        closed.Earn(1);
    }
    EXPECT_EQ(closed.Economy.SnapshotResources()->size(), 1u);
}

}  // namespace
}  // namespace Ordovan::Rules
