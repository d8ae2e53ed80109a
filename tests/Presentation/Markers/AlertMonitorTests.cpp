/*
 * Feeds an AlertMonitor made-up pictures of the battle and checks which events become alerts,
 * where they lie, and which place counts as the last one. Add fills the list of entities; See
 * wraps a copy of it with the events of that moment and returns the places of the alerts raised.
 * The monitor remembers earlier pictures, so each test calls See(0) without events before anything
 * is hit.
 */
#include <gmock/gmock.h>

#include "Presentation/Markers/AlertMonitor.h"

namespace Ordovan::Presentation {
namespace {

using namespace Match;

constexpr std::int64_t Me = 1001;

class AlertMonitorTests : public testing::Test {
protected:
    EntityKey Add(EntityKind kind, Name type, double x, std::int64_t owner = Me, int team = 1) {
        // Ids follow the size of the list, so the first entity gets 1. Add everything before
        // erasing anything, or an id comes up twice.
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
        for (const BaseAlert& alert : alerts.Process(std::make_shared<const ViewProjection>(view), now)) {
            places.push_back(alert.Place);
        }
        return places;
    }
    static ProjectedReadout Hit(const EntityKey& target) { return {.Kind = CombatReadoutKind::Hit, .Target = target}; }

    const Uid match{1, 2};
    std::vector<std::shared_ptr<const ViewEntity>> entities;
    AlertMonitor alerts{Me};
};

TEST_F(AlertMonitorTests, BasesAndHarvestersRaiseTheAlarmOnceEachAndTheBaseLast) {
    const EntityKey soldier = Add(EntityKind::Unit, "Minigunner", 110);
    const EntityKey harvester = Add(EntityKind::Unit, "Harvester", 20);
    const EntityKey foreign = Add(EntityKind::Unit, "Harvester", 30, 2001, 2);
    const EntityKey allied = Add(EntityKind::Building, "PowerPlant", 60, 1002);
    const EntityKey plant = Add(EntityKind::Building, "PowerPlant", 40);
    const EntityKey tower = Add(EntityKind::Building, "GuardTower", 50);
    See(0);
    // The foreign and the allied hit drop out by owner, the soldier's because he is neither
    // harvester nor building. Plant and tower share one alert for the base, placed at the plant,
    // whose hit comes first.
    EXPECT_EQ(See(1, {Hit(soldier), Hit(harvester), Hit(foreign), Hit(allied), Hit(plant), Hit(tower)}),
              (std::vector<WorldPosition>{{20, 0, 0}, {40, 0, 0}}));
}

TEST_F(AlertMonitorTests, NeitherLightningNorAMineThatGoesOffIsAnAttack) {
    const EntityKey harvester = Add(EntityKind::Unit, "Harvester", 20);
    const EntityKey mine = Add(EntityKind::Building, "Mine", 40);
    See(0);
    // Lightning excuses even a destroyed harvester. The mine's hit names no cause, so there the
    // kind of building must decide.
    EXPECT_THAT(See(1, {{.Kind = CombatReadoutKind::Hit, .Target = harvester, .Cause = DamageCause::Lightning},
                        {.Kind = CombatReadoutKind::Destroyed, .Target = harvester, .Cause = DamageCause::Lightning},
                        Hit(mine)}),
                testing::IsEmpty());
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
    // The base was hit at 1, so its place holds until 1 + 10 = 11, although the soldier fell at 2.
    // His own place can only come from an earlier picture.
    EXPECT_EQ(alerts.LastAlertPosition(10.9), (WorldPosition{40, 0, 0}));
    EXPECT_EQ(alerts.LastAlertPosition(11), (WorldPosition{10, 0, 0}));
}

}  // namespace
}  // namespace Ordovan::Presentation
