#include <gtest/gtest.h>
#include <numbers>

#include "Rules/View/ViewFixture.h"

namespace Ordovan::Rules {
namespace {

class ProjectViewTests : public ::testing::Test, protected ViewFixture {};

TEST_F(ProjectViewTests, DescribesWhatTheTeamKnows) {
    const EntityKey yard = AddBuilding(AllyOwner, 404, 420, "Refinery", 500);
    const EntityKey enemy = AddUnitAt(EnemyOwner, InSight);
    const EntityKey derrick = AddBuilding(0, 412, 412, "Ruin");
    Change(yard, {404, 0, 420}, 125);
    Sources.BuildingOf = [&](const EntityKey& key) {
        BuildingSnapshot rising;
        rising.BuildProgress = 0.25;
        return key == yard ? std::optional(rising) : std::nullopt;
    };
    Sources.TargetOf = [&](const EntityKey& key) { return key == Scout ? std::optional(enemy) : std::nullopt; };
    Sources.RankOf = [&](const EntityKey& key) { return key == Scout ? 2 : 0; };
    Sources.IsReversing = [&](const EntityKey& key) { return key == Scout; };
    const Picture view = See(PlayerOwner);

    EXPECT_EQ(*view->Find(Scout), (ViewEntity{.Key = Scout,
                                              .Owner = PlayerOwner,
                                              .Team = 1,
                                              .DefinitionId = "HeavyTank",
                                              .Position = {404, 0, 404},
                                              .SelectionRadius = 1.5,
                                              .IsAlive = true,
                                              .HealthFraction = 1,
                                              .TargetKey = enemy,
                                              .AimPosition = InSight,
                                              .AimYaw = -std::numbers::pi / 2,
                                              .Rank = 2,
                                              .IsReversing = true}));
    EXPECT_EQ(view->Find(enemy)->Faction, Faction::Syndicate);
    const auto building = view->Find(yard);
    const BuildingDefinition& refinery = BuildingDefinitions::Get("Refinery");
    EXPECT_EQ(building->SelectionRadius, std::max(refinery.FootprintX, refinery.FootprintZ) * 4);
    EXPECT_EQ(building->HealthFraction, 0.25);
    EXPECT_FALSE(building->IsBuilt);
    EXPECT_EQ(building->BuildProgress, 0.25);
    EXPECT_EQ(view->Find(derrick)->SelectionRadius, 8);
    EXPECT_EQ(view->Find(derrick)->Team, 0);
    EXPECT_EQ(view->Find(Camp), nullptr);
    EXPECT_EQ(view->Entities->size(), 4u);
}

TEST_F(ProjectViewTests, TakesFromTheFormerPictureWhatStillHolds) {
    const EntityKey first = AddUnitAt(PlayerOwner, InSight);
    const EntityKey second = AddUnitAt(PlayerOwner, InSight);
    Sources.Crates = {{1, CrateKind::Credits, InSight}};
    const Picture before = See(PlayerOwner);
    EXPECT_EQ(*See(PlayerOwner, before), *before);

    Authority.RemoveEntity(Scout);
    Change(first, {421, 0, 404}, 100);
    const EntityKey third = AddUnitAt(PlayerOwner, InSight);
    const Picture after = See(PlayerOwner, before);
    EXPECT_EQ(after->Find(Scout), nullptr);
    EXPECT_NE(after->Find(first), before->Find(first));
    EXPECT_EQ(after->Find(second), before->Find(second));
    EXPECT_NE(after->Find(third), nullptr);
    EXPECT_EQ(after->Crates, before->Crates);

    EXPECT_NE(See(EnemyOwner, before)->Crates, before->Crates) << "another team";
}

TEST_F(ProjectViewTests, EnemyBuildingsAreRememberedUntilTheirPlaceIsSeenAgain) {
    const WorldPosition post = Entity(Scout).Position;
    auto look = [&, last = Picture()](const WorldPosition& from) mutable {
        Change(Scout, from, 100);
        return (last = See(PlayerOwner, last))->Find(Camp);
    };
    EXPECT_FALSE(look(post));
    EXPECT_FALSE(look(InTheDark)->IsRemembered);
    const auto remembered = look(post);
    ASSERT_TRUE(remembered);
    EXPECT_TRUE(remembered->IsRemembered);
    // What happens to it in the dark stays there.
    Authority.RemoveEntity(Camp);
    EXPECT_EQ(look(post), remembered);
    EXPECT_FALSE(look(InTheDark));
    EXPECT_FALSE(look(post));
}

TEST_F(ProjectViewTests, NeutralBuildingsInTheFogStayAsTheyWereSeen) {
    const EntityKey derrick = AddBuilding(0, InTheDark.X, InTheDark.Z, "OilDerrick");
    const EntityKey ruin = AddBuilding(0, InTheDark.X, InTheDark.Z, "Ruin");
    const WorldPosition post = Entity(Scout).Position;
    Picture last;
    const auto look = [&](const WorldPosition& from) {
        Change(Scout, from, 100);
        last = See(PlayerOwner, last);
    };
    look(InTheDark);
    EXPECT_FALSE(last->Find(derrick)->IsRemembered);
    look(post);
    const auto seen = last->Find(derrick);
    EXPECT_TRUE(seen->IsRemembered);
    Change(derrick, InTheDark, 50);
    Authority.RemoveEntity(ruin);
    look(post);
    EXPECT_EQ(last->Find(derrick), seen);
    EXPECT_TRUE(last->Find(ruin));
    EntityState taken = Entity(derrick);
    taken.Owner = EnemyOwner;
    Authority.TryUpdateEntity(taken);
    look(post);
    EXPECT_EQ(last->Find(derrick), seen);
    look(InTheDark);
    EXPECT_EQ(last->Find(derrick)->Owner, EnemyOwner);
    EXPECT_FALSE(last->Find(ruin));
}

TEST_F(ProjectViewTests, ALostBuildingOutOfSightIsRememberedAsItsConquerors) {
    const EntityKey derrick = AddBuilding(PlayerOwner, InTheDark.X, InTheDark.Z, "OilDerrick");
    const EntityKey tower = AddBuilding(PlayerOwner, InTheDark.X, InTheDark.Z, "GuardTower");
    const Picture before = See(PlayerOwner);
    EntityState taken = Entity(derrick);
    taken.Owner = EnemyOwner;
    Authority.TryUpdateEntity(taken);
    Authority.RemoveEntity(tower);
    const Picture after = See(PlayerOwner, before);
    ASSERT_TRUE(after->Find(derrick));
    EXPECT_EQ(after->Find(derrick)->Owner, EnemyOwner);
    EXPECT_TRUE(after->Find(derrick)->IsRemembered);
    EXPECT_FALSE(after->Find(tower));
}

TEST_F(ProjectViewTests, WhatAFriendHasLeftBehindInTheFogIsNobodys) {
    const EntityKey derrick = AddBuilding(PlayerOwner, InTheDark.X, InTheDark.Z, "OilDerrick");
    const Picture before = See(PlayerOwner);
    EntityState left = Entity(derrick);
    left.Owner = 0;
    Authority.TryUpdateEntity(left);
    const auto after = See(PlayerOwner, before)->Find(derrick);
    ASSERT_TRUE(after);
    EXPECT_EQ(after->Owner, 0);
    EXPECT_TRUE(after->IsRemembered);
}

TEST_F(ProjectViewTests, TellsBothEndsOfAShotApart) {
    const CombatReadout fromTheDark{.Attacker = Camp, .Target = Scout, .Origin = InTheDark, .Position = InSight};
    const CombatReadout intoTheDark{.Attacker = Scout, .Target = Camp, .Origin = InSight, .Position = InTheDark};
    Readouts = {fromTheDark, intoTheDark};
    EXPECT_EQ(*See(PlayerOwner)->Readouts, (std::vector<ProjectedReadout>{{.Target = Scout, .Position = InSight},
                                                                          {.Attacker = Scout, .Origin = InSight}}));
}

TEST_F(ProjectViewTests, ALonelyScoutIsMissed) {
    Authority.RemoveEntity(Scout);
    Readouts = {{.Kind = CombatReadoutKind::Destroyed,
                 .Attacker = Camp,
                 .Target = Scout,
                 .Origin = InTheDark,
                 .Position = InSight,
                 .TargetOwner = PlayerOwner}};
    const Picture view = See(AllyOwner);
    ASSERT_EQ(view->Readouts->size(), 1u);
    EXPECT_EQ(view->Readouts->front().Target, Scout);
    EXPECT_FALSE(view->Readouts->front().Attacker);
}

TEST_F(ProjectViewTests, ShowsTheViewerHisOwnAffairs) {
    const EntityKey truck = AddUnitAt(PlayerOwner, InSight, "SupplyTruck");
    const SupplyTruckSnapshot loaded{.Truck = truck, .Owner = PlayerOwner, .Pool = 700, .Cargo = 2};
    Sources.SupplyTrucks = {loaded};
    Sources.Support = {{.Recipient = Scout, .Owner = PlayerOwner}};
    Sources.Transports = {{Scout, PlayerOwner, 5, {}}};
    Sources.Abilities = {{.Owner = PlayerOwner, .Ability = "ion"}};
    Sources.OwnOrders = Share<OwnOrderSnapshot>({{.Unit = Scout}});
    Sources.ReclaimArmed = {Scout, Camp};
    const Picture own = See(PlayerOwner);
    EXPECT_EQ(own->SupplyTrucks->front(), loaded);
    EXPECT_EQ(own->OwnSupport->size(), 1u);
    EXPECT_EQ(own->OwnTransports->size(), 1u);
    EXPECT_EQ(own->OwnAbilities->size(), 1u);
    EXPECT_EQ(own->OwnOrders, Sources.OwnOrders);
    EXPECT_EQ(*own->OwnReclaimArmed, std::vector{Scout});

    const Picture ally = See(AllyOwner, own);
    EXPECT_EQ(ally->SupplyTrucks->front().Cargo, 0);
    EXPECT_TRUE(ally->OwnSupport->empty());
    EXPECT_TRUE(ally->OwnTransports->empty());
    EXPECT_TRUE(ally->OwnAbilities->empty());
}

TEST_F(ProjectViewTests, ShowsAtMost256OfAKind) {
    for (std::int64_t id = 1; id <= 300; ++id) {
        Sources.Crates.push_back({id, CrateKind::Credits, id % 2 == 0 ? InSight : InTheDark});
        Sources.Crates.push_back({id + 300, CrateKind::Repair, InSight});
    }
    const Picture view = See(PlayerOwner);
    EXPECT_EQ(view->Crates->size(), 256u);
    EXPECT_EQ(view->Crates->front().Id, 301) << "those in sight, in their order";
}

}  // namespace
}  // namespace Ordovan::Rules
