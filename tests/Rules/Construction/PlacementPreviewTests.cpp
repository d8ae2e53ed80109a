#include <gtest/gtest.h>

#include "Match/Economy/PlacementPreview.h"
#include "Rules/EconomyFixture.h"

namespace Ordovan::Rules {
namespace {

/// A base between a rock, a field of crystal, an enemy's wall and a tank.
class PlacementPreviewTests : public ::testing::Test, protected EconomyFixture {
protected:
    PlacementPreviewTests()
        : EconomyFixture({.Ground = [] {
              MapBlueprintParts ground = OpenGround();
              ground.Obstacles.push_back({ObstacleKind::Rock, "", 18.5 * 8, 18.5 * 8, 8, 8, 10, 0, true});
              ground.ResourceFields = {{18, 26, 300, 300}};
              return ground;
          }()}) {
        Grant(PlayerOwner, "ConstructionYard", {20, 20});
        Grant(PlayerOwner, "PowerPlant", {25, 20});
        Grant(PlayerOwner, "Wall", {17, 22});
        others_ = {Grant(EnemyOwner, "Wall", {22, 26}), AddUnit(EnemyOwner, 28.5 * 8, 18.5 * 8)};
    }

    PlayerPicture See(bool withOthers) const {
        auto view = std::make_shared<ViewProjection>();
        if (withOthers) {
            std::vector<std::shared_ptr<const ViewEntity>> seen;
            for (const EntityKey& key : others_) {
                const EntityState other = Entity(key);
                seen.push_back(
                    std::make_shared<const ViewEntity>(ViewEntity{.Key = key,
                                                                  .Owner = other.Owner,
                                                                  .Team = Authority.State().TeamOf(other.Owner),
                                                                  .DefinitionId = other.DefinitionId,
                                                                  .Position = other.Position,
                                                                  .IsAlive = true}));
            }
            view->Entities = Share(std::move(seen));
        }
        std::vector<BuildingSnapshot> own = Buildings.SnapshotBuildings();
        std::erase_if(own, [](const BuildingSnapshot& building) { return building.Owner != PlayerOwner; });
        return {.Player = {.Owner = PlayerOwner, .Team = Authority.State().TeamOf(PlayerOwner)},
                .Phase = MatchPhase::Running,
                .View = view,
                .Economy = *Economy.GetSnapshot(PlayerOwner),
                .Buildings = Share(std::move(own)),
                .Crystal = Economy.SnapshotResources()};
    }

    PlacementPreview Preview{std::make_shared<const MapBlueprint>(Grid.Blueprint())};

private:
    std::vector<EntityKey> others_;
};

TEST_F(PlacementPreviewTests, WhoeverSeesEverythingKnowsWhatTheMatchWillSay) {
    const PlayerPicture picture = See(true);
    std::map<SafeRefusal, int> counts;
    for (const char* type : {"Barracks", "Wall", "NuclearSilo"}) {
        for (int x = -2; x < 50; ++x) {
            for (int z = -2; z < 50; ++z) {
                const SafeRefusal answer = Preview.Check(picture, type, {x, z});
                ASSERT_EQ(answer, Buildings.CheckPlacement(PlayerOwner, type, {x, z})) << type << " " << x << " " << z;
                ++counts[answer];
            }
        }
    }
    EXPECT_EQ(counts.size(), 3u) << "free places, others, and what is not known yet";
}

TEST_F(PlacementPreviewTests, WhatThePlayerHasNotSeenOnlyTheMatchKnows) {
    EXPECT_EQ(Preview.Check(See(true), "Wall", {22, 26}), SafeRefusal::InvalidPlacement);
    EXPECT_EQ(Preview.Check(See(false), "Wall", {22, 26}), SafeRefusal::None);
    EXPECT_EQ(Buildings.CheckPlacement(PlayerOwner, "Wall", {22, 26}), SafeRefusal::InvalidPlacement);
}

}  // namespace
}  // namespace Ordovan::Rules
