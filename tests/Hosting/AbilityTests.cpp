// Abilities of units and strikes from afar as a player has them: the rules behind them work together.

#include <algorithm>
#include <gtest/gtest.h>

#include "Hosting/HostedMatch.h"
#include "Match/Entities/IdsOf.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

class AbilityTests : public ::testing::Test, protected HostedMatch {
protected:
    AbilityTests() { Match.Start(); }

    void Use(const char* ability, const std::vector<EntityKey>& units) {
        Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{IdsOf(units), ability});
    }
    SafeRefusal LastRefusal() {
        SafeRefusal last = SafeRefusal::None;
        for (const CommandAnswer& answer : Feedback.TakeAnswers()) {
            last = answer.Result.Reason != SafeRefusal::None ? answer.Result.Reason : last;
        }
        return last;
    }

    MatchRules& Rules = Match.Rules();
};

TEST_F(AbilityTests, SoldiersSprintForAWhile) {
    const EntityKey runner = Add(Human, "Minigunner", 200, 60);
    const EntityKey walker = Add(Human, "Minigunner", 200, 100);
    const auto lead = [&] { return Entity(runner).Position.X - Entity(walker).Position.X; };
    for (const EntityKey& unit : {runner, walker}) {
        const std::vector<std::int64_t> alone{unit.Id};
        Order(CommandKind::Move, Payload::UnitsAt{alone, {500, 0, Entity(unit).Position.Z}});
    }
    const double start = lead();
    Use("Sprint", {runner});
    EXPECT_EQ(See()->OwnUnitAbilities->size(), 1u);
    Play(8);
    const double speed = UnitDefinitions::Get("Minigunner").Speed;
    EXPECT_NEAR(lead() - start, 6 * 0.6 * speed, 0.2 * speed);

    Use("Sprint", {runner});
    EXPECT_EQ(LastRefusal(), SafeRefusal::AbilityCharging);
    Use("Sprint", {runner, walker});
    EXPECT_EQ(LastRefusal(), SafeRefusal::None);
    EXPECT_EQ(Rules.UnitAbilities.SpeedMultiplier(runner), 1);
    EXPECT_EQ(Rules.UnitAbilities.SpeedMultiplier(walker), 1.6);
    Play(13);
    EXPECT_EQ(See()->OwnUnitAbilities->size(), 1u);
    Use("Sprint", {runner});
    EXPECT_EQ(Rules.UnitAbilities.SpeedMultiplier(runner), 1.6);
}

TEST_F(AbilityTests, EachUnitDoesWhatItCan) {
    const EntityKey harvester = Add(Human, "Harvester", 300, 100);
    const EntityKey truck = Add(Human, "SupplyTruck", 300, 140);
    const EntityKey tank = Add(Human, "HeavyTank", 300, 180);
    Use("Sprint", {harvester, truck, tank});
    EXPECT_EQ(LastRefusal(), SafeRefusal::MissingPrerequisites);
    Use("", {harvester, truck, tank});
    EXPECT_EQ(LastRefusal(), SafeRefusal::None);
    EXPECT_EQ(Rules.UnitAbilities.SpeedMultiplier(harvester), 2.2);
    EXPECT_EQ(Rules.Harvesters.TryGetSnapshot(harvester)->State, HarvesterState::ReturningToRefinery);
    EXPECT_EQ(Rules.Supply.TryGet(truck)->State, SupplyDeployState::Deploying);
    EXPECT_EQ(Rules.UnitAbilities.SpeedMultiplier(tank), 1);
}

TEST_F(AbilityTests, EveryAbilityOfAUnitHasItsRule) {
    // For the engineer.
    Rules.Combat.ApplyHazardDamage(Add(Computer, "MediumTank", 340, 40), 1e9, DamageCause::Cannon, {});
    double place = 40;
    for (const UnitDefinition& unit : UnitDefinitions::All()) {
        for (const Name ability : {unit.Ability, unit.SpecialAbility}) {
            if (!ability.Empty()) {
                Use(ability.ToString().c_str(), {Add(Human, unit.Id, 340, place += 20)});
                EXPECT_EQ(LastRefusal(), SafeRefusal::None) << unit.Id.Text() << ' ' << ability.Text();
            }
        }
    }
}

TEST_F(AbilityTests, PlayersCallSoldiersFromTheSky) {
    ASSERT_TRUE(Rules.Buildings.TryCreateStartingBuilding(Human, "Airfield", {30, 4}));
    Play(1);
    Order(CommandKind::Airdrop, Payload::At{{300, 0, 300}});
    EXPECT_EQ(See()->AbilityReadouts->size(), 1u);
    Play(2.2);
    const auto entities = Rules.State().SnapshotEntities();
    EXPECT_EQ(std::ranges::count(*entities, Name("Minigunner"), &EntityState::DefinitionId), 4);
    EXPECT_EQ(See()->AbilityReadouts->size(), 1u) << "they have landed";
    EXPECT_TRUE(See()->AbilityReadouts->empty());
    ASSERT_EQ(See()->OwnAbilities->size(), 3u);
    EXPECT_EQ(See()->OwnAbilities->back().Reason, SafeRefusal::AbilityCharging);
}

}  // namespace
}  // namespace Ordovan::Hosting
