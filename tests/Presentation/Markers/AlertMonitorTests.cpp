#include <gtest/gtest.h>

#include "Presentation/Markers/AlertMonitor.h"

namespace Ordovan::Presentation {
namespace {

using namespace Match;

constexpr std::int64_t Me = 1001;

class AlertMonitorTests : public testing::Test {
protected:
    EntityKey Add(EntityKind kind, Name type, double x, std::int64_t owner = Me, int team = 1) {
        const EntityKey key{match, kind, static_cast<std::int64_t>(entities.size()) + 1};
        entities.push_back(std::make_shared<const ViewEntity>(
            ViewEntity{.Key = key, .Owner = owner, .Team = team, .DefinitionId = type, .Position = {x, 0, 0}}));
        return key;
    }
    std::vector<WorldPosition> See(double now, std::vector<ProjectedReadout> events = {}) {
        ViewProjection view{.Stamp = {match, 1, 1}, .ViewerTeam = 1};
        view.Entities = Share(std::vector(entities));
        view.Readouts = Share(std::move(events));
        std::vector<WorldPosition> places;
        owners.clear();
        for (const BaseAlert& alert : alerts.Process(std::make_shared<const ViewProjection>(view), now)) {
            places.push_back(alert.Place);
            owners.push_back(alert.Owner);
        }
        return places;
    }
    static ProjectedReadout Hit(const EntityKey& target) { return {.Kind = CombatReadoutKind::Hit, .Target = target}; }

    const Uid match{1, 2};
    std::vector<std::shared_ptr<const ViewEntity>> entities;
    AlertMonitor alerts{Me};
    /// Of what the last alerts were about.
    std::vector<std::int64_t> owners;
};

TEST_F(AlertMonitorTests, BasesAndHarvestersRaiseTheAlarmOnceEach) {
    const EntityKey soldier = Add(EntityKind::Unit, "Minigunner", 110);
    const EntityKey harvester = Add(EntityKind::Unit, "Harvester", 20);
    const EntityKey foreign = Add(EntityKind::Unit, "Harvester", 30, 2001, 2);
    const EntityKey allied = Add(EntityKind::Building, "PowerPlant", 60, 1002);
    const EntityKey friendly = Add(EntityKind::Unit, "Minigunner", 70, 1002);
    const EntityKey plant = Add(EntityKind::Building, "PowerPlant", 40);
    const EntityKey tower = Add(EntityKind::Building, "GuardTower", 50);
    See(0);
    EXPECT_EQ(See(1, {Hit(soldier), Hit(harvester), Hit(foreign), Hit(friendly), Hit(allied), Hit(plant), Hit(tower)}),
              (std::vector<WorldPosition>{{40, 0, 0}, {20, 0, 0}, {60, 0, 0}}));
    EXPECT_EQ(owners, (std::vector<std::int64_t>{Me, Me, 1002}));
}

TEST_F(AlertMonitorTests, WhoShootsTheDefendersAttacksTheBase) {
    const EntityKey defender = Add(EntityKind::Unit, "Minigunner", 30);
    const EntityKey scout = Add(EntityKind::Unit, "Minigunner", 100);
    const EntityKey guard = Add(EntityKind::Unit, "Minigunner", 205);
    const EntityKey sentry = Add(EntityKind::Unit, "Minigunner", 305);
    Add(EntityKind::Building, "PowerPlant", 40);
    Add(EntityKind::Building, "OilDerrick", 200);
    Add(EntityKind::Building, "Wall", 300);
    See(0);
    EXPECT_EQ(See(1, {Hit(scout), Hit(guard), Hit(sentry)}), std::vector<WorldPosition>());
    for (const DamageCause harmless : {DamageCause::Toxin, DamageCause::Claws}) {
        ProjectedReadout hit = Hit(defender);
        hit.Cause = harmless;
        EXPECT_EQ(See(2, {hit}), std::vector<WorldPosition>()) << static_cast<int>(harmless);
    }
    EXPECT_EQ(See(3, {Hit(defender), Hit(defender)}), (std::vector<WorldPosition>{{30, 0, 0}}));
}

TEST_F(AlertMonitorTests, ABuildingInOtherHandsIsToldOnce) {
    Add(EntityKind::Building, "PowerPlant", 40);
    Add(EntityKind::Building, "PowerPlant", 60, 2001, 2);
    See(0);
    auto taken = std::make_shared<ViewEntity>(*entities.front());
    taken->Owner = 2001;
    entities.front() = taken;
    EXPECT_EQ(See(1), (std::vector<WorldPosition>{{40, 0, 0}}));
    EXPECT_EQ(alerts.LastAlertPosition(1), (WorldPosition{40, 0, 0}));
    taken = std::make_shared<ViewEntity>(*taken);
    taken->HealthFraction = 0.5;
    entities.front() = taken;
    EXPECT_EQ(See(2), std::vector<WorldPosition>());
}

TEST_F(AlertMonitorTests, LightningIsNoAttack) {
    ProjectedReadout bolt = Hit(Add(EntityKind::Unit, "Harvester", 20));
    bolt.Cause = DamageCause::Lightning;
    See(0);
    EXPECT_EQ(See(1, {bolt}), std::vector<WorldPosition>());
    EXPECT_EQ(alerts.LastAlertPosition(1), std::nullopt);
}

TEST_F(AlertMonitorTests, AMineThatGoesOffIsNoAttackOnTheBase) {
    const EntityKey mine = Add(EntityKind::Building, "Mine", 20);
    See(0);
    EXPECT_EQ(See(1, {Hit(mine), {.Kind = CombatReadoutKind::Destroyed, .Target = mine}}),
              std::vector<WorldPosition>());
    EXPECT_EQ(alerts.LastAlertPosition(1), (WorldPosition{20, 0, 0})) << "somebody came near all the same";
}

TEST_F(AlertMonitorTests, TheBaseIsLookedAtFirstForTenSeconds) {
    const EntityKey soldier = Add(EntityKind::Unit, "Minigunner", 10);
    const EntityKey plant = Add(EntityKind::Building, "PowerPlant", 40);
    See(0);
    EXPECT_EQ(alerts.LastAlertPosition(0), std::nullopt);
    See(1, {Hit(plant)});
    // The picture that tells of the death has lost the dead.
    entities.erase(entities.begin());
    See(2, {{.Kind = CombatReadoutKind::Destroyed, .Target = soldier}});
    EXPECT_EQ(alerts.LastAlertPosition(10.9), (WorldPosition{40, 0, 0}));
    EXPECT_EQ(alerts.LastAlertPosition(11), (WorldPosition{10, 0, 0}));
}

}  // namespace
}  // namespace Ordovan::Presentation
