// What the players of a hosted match see, and that all who ask about sight ask the same fog.

#include <gtest/gtest.h>

#include "Hosting/HostedMatch.h"
#include "Rules/Computers/AiWorldView.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

/// Only watches what a computer player is told.
class Spy final : public IHostAiDriver {
public:
    void Tick(double, double) override {}
};

class MatchViewsTests : public ::testing::Test {
protected:
    using Picture = std::shared_ptr<const ViewProjection>;

    MatchViewsTests() {
        MatchSetup setup = SmallMatch();
        setup.Options.AiFactory = [this](const HostAiContext& seat) {
            ComputersWorld = &seat.World;
            return std::make_unique<Spy>();
        };
        Hosted.emplace(std::move(setup));
        Rules = &Hosted->Match.Rules();
        EnemyPictures.emplace(Hosted->Match, HostedMatch::Computer);
        Hosted->Match.Start();
    }

    EntityKey Add(std::int64_t owner, double x, double z) {
        return Rules->Authority.TryAddEntity(EntityKind::Unit, "HeavyTank", owner, {x, 0, z}, 400, 400).value();
    }
    Picture See(std::int64_t viewer) {
        return viewer == HostedMatch::Human ? Hosted->See() : EnemyPictures->Take()->View;
    }
    CommandResult Order(CommandKind kind, CommandPayload payload) {
        const MatchStamp& stamp = Rules->Stamp();
        const CommandResult submitted = Rules->Router.Submit(
            Hosted->Commander, {stamp.MatchUid, stamp.Epoch, ++Sequence, kind, std::move(payload)});
        return submitted.Status == CommandStatus::Queued ? Rules->Router.Drain().back() : submitted;
    }

    const AiWorldView* ComputersWorld = nullptr;
    std::optional<HostedMatch> Hosted;
    std::optional<PlayerPictures> EnemyPictures;
    MatchRules* Rules = nullptr;
    std::int64_t Sequence = 0;
};

TEST_F(MatchViewsTests, EverybodySeesHisOwnBaseAndTheCrystal) {
    for (const std::int64_t viewer : {HostedMatch::Human, HostedMatch::Computer}) {
        const Picture view = See(viewer);
        int buildings = 0;
        for (const auto& entity : *view->Entities) {
            EXPECT_TRUE(entity->Owner == viewer || entity->Owner == 0);
            buildings += entity->Owner == viewer && entity->Key.Kind == EntityKind::Building;
        }
        EXPECT_EQ(buildings, 3);
        EXPECT_EQ(See(viewer)->Entities, view->Entities);
    }
}

TEST_F(MatchViewsTests, OnlyTheirCommanderKnowsTheStanceOfUnits) {
    const EntityKey tank = Add(HostedMatch::Human, 100, 100);
    Add(HostedMatch::Human, 120, 100);
    Order(CommandKind::SetStance, Payload::UnitsStance{{tank.Id}, UnitStance::Hold});
    EXPECT_EQ(*Hosted->Pictures.Take()->Stances, (std::vector<GivenStance>{{tank, UnitStance::Hold}}));
    EXPECT_TRUE(EnemyPictures->Take()->Stances->empty());
    Order(CommandKind::SetStance, Payload::UnitsStance{{tank.Id}, UnitStance::Aggressive});
    EXPECT_TRUE(Hosted->Pictures.Take()->Stances->empty());
}

TEST_F(MatchViewsTests, AllAskTheSameFog) {
    const EntityKey scout = Add(HostedMatch::Human, 250, 100);
    const EntityKey enemy = Add(HostedMatch::Computer, 400, 300);
    Rules->RefreshFog();
    const auto expectContact = [&](bool contact) {
        const EntityState scoutNow = Rules->State().TryGetEntity(scout).value();
        const EntityState enemyNow = Rules->State().TryGetEntity(enemy).value();
        EXPECT_EQ(See(HostedMatch::Human)->Find(enemy) != nullptr, contact);
        EXPECT_EQ(See(HostedMatch::Computer)->Find(scout) != nullptr, contact);
        EXPECT_EQ(ComputersWorld->IsInSight(scoutNow), contact);
        EXPECT_EQ(Rules->Policy.IsVisible(1, enemyNow), contact);
        const CommandStatus attack = Order(CommandKind::AttackTarget, Payload::UnitsTarget{{scout.Id}, enemy}).Status;
        EXPECT_EQ(attack == CommandStatus::Accepted, contact);
    };
    expectContact(false);

    // They meet where neither has looked yet.
    for (const auto& [unit, x] : {std::pair(scout, 440.0), std::pair(enemy, 470.0)}) {
        EntityState moved = Rules->State().TryGetEntity(unit).value();
        moved.Position = {x, 0, 100};
        Rules->Authority.TryUpdateEntity(moved);
    }
    expectContact(false);
    Hosted->Play(1);
    expectContact(true);
}

TEST_F(MatchViewsTests, ASoldBuildingSeesNothingAnyMore) {
    const EntityKey outpost =
        Rules->Buildings.TryCreateStartingBuilding(HostedMatch::Human, "Barracks", {50, 10}).value();
    Rules->RefreshFog();
    const WorldPosition place = Rules->State().TryGetEntity(outpost)->Position;
    ASSERT_TRUE(Rules->Visibility.IsPositionVisible(1, place));
    EXPECT_EQ(Order(CommandKind::SellBuilding, Payload::Entity{outpost}).Status, CommandStatus::Accepted);
    EXPECT_FALSE(Rules->Visibility.IsPositionVisible(1, place));
}

TEST_F(MatchViewsTests, WhoeverLooksSeldomMissesNothing) {
    const EntityKey tank = Add(HostedMatch::Human, 250, 100);
    const EntityKey enemy = Add(HostedMatch::Computer, 260, 100);
    PlayerPictures always(Hosted->Match, HostedMatch::Human);
    PlayerPictures seldom(Hosted->Match, HostedMatch::Human);
    std::vector<ProjectedReadout> happened;
    std::vector<ProjectedReadout> seen;
    const auto look = [](PlayerPictures& pictures, std::vector<ProjectedReadout>& events) {
        const auto& readouts = *pictures.Take()->View->Readouts;
        events.insert(events.end(), readouts.begin(), readouts.end());
    };
    for (int frame = 1; frame <= 600; ++frame) {
        Hosted->Match.Advance(0.05);
        look(always, happened);
        if (frame % 3 == 0) {
            look(seldom, seen);
        }
    }
    EXPECT_GT(happened.size(), 10u);
    EXPECT_TRUE(std::ranges::count(happened, CombatReadoutKind::Destroyed, &ProjectedReadout::Kind));
    EXPECT_EQ(seen, happened);
    EXPECT_NE(Rules->State().TryGetEntity(tank).has_value(), Rules->State().TryGetEntity(enemy).has_value());
}

}  // namespace
}  // namespace Ordovan::Hosting
