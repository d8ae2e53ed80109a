// What the players of a hosted match see, and that all who ask about sight ask the same fog.

#include <gtest/gtest.h>

#include "Core/AI/AiWorldView.h"
#include "Hosting/HostedMatch.h"

namespace Ordovan::Hosting {

using namespace Core;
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
        Hosted->Match.Start();
    }

    EntityKey Add(std::int64_t owner, double x, double z) {
        return Rules->Authority.TryAddEntity(EntityKind::Unit, "HeavyTank", owner, {x, 0, z}, 400, 400).value();
    }
    Picture See(std::int64_t viewer, const Picture& previous = {}) {
        return Hosted->Match.Views().Take(viewer, previous);
    }
    CommandResult Order(CommandKind kind, CommandPayload payload) {
        const MatchStamp& stamp = Rules->Stamp();
        const CommandResult submitted = Rules->Router.Submit(
            Hosted->Match.Human(), {stamp.MatchUid, stamp.Epoch, ++Sequence, kind, std::move(payload)});
        return submitted.Status == CommandStatus::Queued ? Rules->Router.Drain().back() : submitted;
    }

    const AiWorldView* ComputersWorld = nullptr;
    std::optional<HostedMatch> Hosted;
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
        EXPECT_EQ(See(viewer, view)->Entities, view->Entities);
    }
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

TEST_F(MatchViewsTests, ThePictureShowsTheFightOfTheLastFrame) {
    const EntityKey tank = Add(HostedMatch::Human, 250, 100);
    const EntityKey enemy = Add(HostedMatch::Computer, 260, 100);
    Picture fight;
    for (int frame = 0; frame < 100 && (!fight || fight->Readouts->empty()); ++frame) {
        Hosted->Match.Advance(0.1);
        fight = See(HostedMatch::Human, fight);
    }
    ASSERT_FALSE(fight->Readouts->empty());
    EXPECT_TRUE(Hosted->Match.Views().HasEvents());
    EXPECT_EQ(fight->Find(tank)->TargetKey, enemy);
    EXPECT_TRUE(Hosted->Match.Views().Take(HostedMatch::Human, fight, false)->Readouts->empty());
    Hosted->Match.Advance(0.01);
    EXPECT_FALSE(Hosted->Match.Views().HasEvents());
}

}  // namespace
}  // namespace Ordovan::Hosting
