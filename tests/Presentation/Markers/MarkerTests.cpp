/*
 * Checks the marks drawn over the battlefield: selection rings and frames, order lines, alert
 * pulses, health bars and rank badges. A test changes entities, orders or the selection of a
 * Battlefield, lets it run for a frame or some seconds, and then counts or measures what the
 * renderer shows. Order markers and health bars receive the view through the field's Presented
 * callback, so they follow such changes only when the field runs. Alerts and the notice of a new
 * order are told to the order markers directly.
 */
#include <gtest/gtest.h>
#include <map>
#include <set>

#include "Engine/Render/Components/Camera.h"
#include "Presentation/Battlefield.h"
#include "Presentation/Markers/HealthBarRenderer.h"
#include "Presentation/Markers/OrderMarkersRenderer.h"
#include "Presentation/Markers/SelectionRingRenderer.h"
#include "Presentation/Markers/VeterancyBadges.h"

namespace Ordovan::Presentation {
namespace {

using namespace Match;
using namespace Engine;

class MarkerTests : public ::testing::Test {
protected:
    template <typename Type>
    Type& Add() {
        return field.Scene.Root().AddChild("Markers").Add<Type>();
    }
    void Select(std::vector<const ViewEntity*> units) {
        selected.Units.clear();
        for (const ViewEntity* unit : units) {
            selected.Units.push_back(unit->Key);
        }
    }
    // Replaces the whole list, so the field knows just this one order afterwards.
    void Order(OwnOrderSnapshot order) { field.Now.OwnOrders = Share<OwnOrderSnapshot>({std::move(order)}); }

    Battlefield field;
    PlayerSelection selected{.Owner = 1001, .Team = 1};
    // Reads selected anew at each call, so a test may change the selection after Bind.
    SelectionSource selection = [this] { return selected; };
};

class SelectionRings : public MarkerTests {
protected:
    // rings is already built here, because member initialisers run before the constructor's body.
    SelectionRings() { rings.Bind(selection, field.Entities); }

    /// The rings that a player sees, by where they lie.
    std::map<float, const MeshRenderer*> Seen(std::string_view shape) {
        // Keyed by x alone: of two rings at the same x only the first is kept, so tests must set
        // their units apart along x.
        std::map<float, const MeshRenderer*> seen;
        for (const MeshRenderer* ring : rings.GetNode().FindAll<MeshRenderer>()) {
            if (ring->IsRunning() && ring->Shape->Name() == shape) {
                seen.emplace(ring->GetNode().Position().x, ring);
            }
        }
        return seen;
    }

    SelectionRingRenderer& rings = Add<SelectionRingRenderer>();
};

TEST_F(SelectionRings, TellWhoseTheUnitsAreAndGoWithThem) {
    ViewEntity& own = field.Add("MediumTank", {0, 0, 0});
    ViewEntity& second = field.Add("Minigunner", {10, 0, 0});
    ViewEntity& allied = field.Add("MediumTank", {20, 0, 0});
    ViewEntity& foreign = field.Add("MediumTank", {30, 0, 0});
    allied.Owner = 1002;
    foreign.Owner = 2001;
    foreign.Team = 2;
    Select({&own, &second, &allied, &foreign});
    field.Frame();
    auto seen = Seen("Selection ring");
    // The lookups with [] below would insert a null pointer for a missing ring, so a wrong count
    // has to end the test here.
    ASSERT_EQ(seen.size(), 4u);
    EXPECT_EQ(seen[0]->Instance().Tint, seen[10]->Instance().Tint);
    EXPECT_EQ((std::set{seen[0]->Instance().Tint, seen[20]->Instance().Tint, seen[30]->Instance().Tint}.size()), 3u);
    // As large as the unit.
    EXPECT_GT(seen[0]->WorldBounds().Size().x, 5);
    EXPECT_LT(seen[10]->WorldBounds().Size().x, 5);

    foreign.Position.X = 35;
    second.IsAlive = false;
    Select({&second, &foreign});
    // Half a second is enough for the tank's visual to arrive at exactly 35. The dead soldier
    // loses his ring although he is still selected.
    field.Run(0.5);
    seen = Seen("Selection ring");
    ASSERT_EQ(seen.size(), 1u);
    EXPECT_EQ(seen.begin()->first, 35);
    Select({});
    field.Frame();
    EXPECT_EQ(rings.ActiveRingCount(), 0);
}

TEST_F(SelectionRings, FrameABuildingsGround) {
    const ViewEntity& factory = field.Add("WarFactory", {0, 0, 0}, EntityKind::Building);
    selected.Building = factory.Key;
    field.Frame();
    const auto seen = Seen("Selection frame");
    ASSERT_EQ(seen.size(), 1u);
    const Vector3 size = seen.begin()->second->WorldBounds().Size();
    EXPECT_NEAR(size.x, 41.2, 1e-3);
    EXPECT_NEAR(size.z, 33.2, 1e-3);
}

TEST_F(SelectionRings, FrameTheHouseThatSoldiersAreIn) {
    std::vector<const ViewEntity*> squad;
    for (int i = 0; i < 3; ++i) {
        ViewEntity& soldier = field.Add("Minigunner", {20.0 + i, 0, 30});
        soldier.IsGarrisoned = true;
        squad.push_back(&soldier);
    }
    Select(squad);
    // Each soldier is given the same house, so one frame takes the place of three rings. The house
    // is 30 - 14 = 16 wide, and the frame adds 1.2 in all, which makes 17.2.
    rings.HouseOf = [](const EntityKey&) { return Bounds{{14, 0, 23}, {30, 0, 37}}; };
    field.Frame();
    EXPECT_EQ(rings.ActiveRingCount(), 1);
    EXPECT_NEAR(Seen("Selection frame").begin()->second->WorldBounds().Size().x, 17.2, 1e-3);
}

TEST_F(SelectionRings, ShowHowFarSuppliesReach) {
    std::vector<const ViewEntity*> trucks;
    for (int i = 0; i < 10; ++i) {
        // The addresses are kept while more trucks are added, so this relies on Add leaving
        // earlier entities where they are.
        trucks.push_back(&field.Add("SupplyTruck", {i * 10.0, 0, 0}));
    }
    Select(trucks);
    // The first truck answers 24 and gets an aura 2 * 24 = 48 wide. The others answer 0 and still
    // get one 24 wide, as for a radius of 12.
    rings.SupplyRadius = [&](const EntityKey& key) { return key == trucks[0]->Key ? 24 : 0; };
    field.Frame();
    EXPECT_EQ(rings.ActiveRingCount(), 10);
    // Ten trucks are selected and ringed, but only eight of them get an aura.
    EXPECT_EQ(rings.ActiveAuraRingCount(), 8);
    const auto seen = Seen("Supply aura");
    EXPECT_NEAR(seen.at(0)->WorldBounds().Size().x, 48, 0.1);
    EXPECT_NEAR(seen.at(10)->WorldBounds().Size().x, 24, 0.1);
}

class OrderMarkers : public MarkerTests {
protected:
    OrderMarkers() {
        markers.Bind(selection, field.Entities);
        field.Presented = [this] { markers.Present(*field.View); };
    }

    OrderMarkersRenderer& markers = Add<OrderMarkersRenderer>();
};

TEST_F(OrderMarkers, LeadThroughAllWaypoints) {
    const ViewEntity& tank = field.Add("MediumTank", {5, 0, 0});
    Order({.Unit = tank.Key, .Goal = {{50, 0, 0}}, .Waypoints = {{50, 0, 50}, {0, 0, 50}}});
    field.Frame();
    EXPECT_EQ(markers.ActiveLines(), 0);

    Select({&tank});
    field.Frame();
    EXPECT_EQ(markers.ActiveLines(), 1);
    // One ring for the goal and one for each of the two waypoints. The line has a fourth point,
    // since it starts at the tank itself.
    EXPECT_EQ(markers.ActiveRings(), 3);
    const auto* line = markers.GetNode().FindChild("OrderLine")->Find<LineRenderer>();
    ASSERT_EQ(line->Points.size(), 4u);
    EXPECT_EQ(line->Points[0].x, 5);
    EXPECT_EQ(line->Points[2].z, 50);
}

TEST_F(OrderMarkers, MarkTheTargetWhileItIsSeen) {
    const ViewEntity& tank = field.Add("MediumTank", {0, 0, 0});
    const EntityKey enemy = field.Add("HeavyTank", {30, 0, 0}).Key;
    Select({&tank});
    // The goal at 28 is set apart from the target at 30, so that the end of the line tells which
    // of the two was used.
    Order({.Unit = tank.Key, .Kind = OrderMarkerKind::Attack, .Goal = {{28, 0, 0}}, .Target = enemy});
    field.Frame();
    EXPECT_EQ(markers.ActiveLines(), 2) << "the way, and a cross";
    EXPECT_EQ(markers.ActiveRings(), 1);

    // Takes away the enemy, which was added last. The cross goes with it, and the line ends at the
    // goal.
    field.Known.pop_back();
    field.Frame();
    EXPECT_EQ(markers.ActiveLines(), 1);
    const auto* line = markers.GetNode().FindChild("OrderLine")->Find<LineRenderer>();
    EXPECT_EQ(line->Points[1].x, 28);
}

TEST_F(OrderMarkers, StayAMomentAfterTheSelection) {
    const ViewEntity& tank = field.Add("MediumTank", {0, 0, 0});
    Select({&tank});
    Order({.Unit = tank.Key, .Goal = {{50, 0, 0}}});
    field.Frame();
    // Told while the tank is still selected. The line then outlives the selection: it is there
    // after 1.4 seconds and gone after 1.6.
    markers.NotifyOrder({50, 0, 0}, false);
    Select({});
    field.Run(1.4);
    EXPECT_EQ(markers.ActiveLines(), 1);
    field.Run(0.2);
    EXPECT_EQ(markers.ActiveLines(), 0);
}

TEST_F(OrderMarkers, OneAttackOnABaseIsOneAlert) {
    markers.NotifyAlert({100, 0, 100});
    // 15 away from the first alert, this one joins its pulse, while the one at 200 starts a
    // second. A place that is not a number adds none.
    markers.NotifyAlert({115, 0, 100});
    EXPECT_EQ(markers.ActiveAlertPulses(), 1);
    markers.NotifyAlert({200, 0, 100});
    markers.NotifyAlert({NAN, 0, 0});
    EXPECT_EQ(markers.ActiveAlertPulses(), 2);
    field.Run(3.1);
    EXPECT_EQ(markers.ActiveAlertPulses(), 0);
}

TEST_F(OrderMarkers, AnAlertPulsesHoweverOftenSomebodyIsHit) {
    float widest = 0;
    // A hit every 0.1 seconds, for 1.5 seconds. A pulse that began anew with each hit would never
    // get past its first 0.1 seconds and would stay narrow.
    for (int blow = 0; blow < 15; ++blow) {
        markers.NotifyAlert({100, 0, 100});
        field.Run(0.1);
        for (const LineRenderer* wave : markers.GetNode().FindAll<LineRenderer>()) {
            // The centre borrows the height of the wave's first point, so only the distance over
            // the ground counts.
            widest = std::max(widest, glm::distance(wave->Points.front(), {100, wave->Points.front().y, 100}));
        }
    }
    EXPECT_GT(widest, 14);
}

TEST_F(OrderMarkers, AnAlertStaysInPlaceWhileTwoBuildingsAreHit) {
    float before = 100;
    int jumps = 0;
    for (int blow = 0; blow < 15; ++blow) {
        markers.NotifyAlert({blow % 2 == 0 ? 100.0 : 120.0, 0, 100});
        field.Run(0.1);
        const auto& wave = markers.GetNode().FindChild("Pulse")->Find<LineRenderer>()->Points;
        const auto [left, right] = std::ranges::minmax(wave, {}, &Vector3::x);
        // The middle of the wave is halfway between its outermost points; std::exchange hands out
        // the former middle and stores the new one. A pulse that followed each hit would jump by
        // 20 fourteen times, between 100 and 120, where one jump is allowed.
        jumps += std::abs((left.x + right.x) / 2 - std::exchange(before, (left.x + right.x) / 2)) > 5;
    }
    EXPECT_LE(jumps, 1);
}

class HealthBars : public MarkerTests {
protected:
    HealthBars() {
        field.Scene.Root().AddChild("Camera").Add<Camera>();
        bars.Bind(field.Entities, selection, [this] { return hovered; });
        field.Presented = [this] { bars.Present(*field.View); };
    }

    std::optional<EntityKey> hovered;
    HealthBarRenderer& bars = Add<HealthBarRenderer>();
};

TEST_F(HealthBars, ShowWhatThePlayerLooksAt) {
    const ViewEntity& tank = field.Add("MediumTank", {0, 0, 0});
    field.Add("Minigunner", {10, 0, 0});
    ViewEntity& site = field.Add("PowerPlant", {50, 0, 50}, EntityKind::Building);
    field.Frame();
    EXPECT_EQ(bars.ActiveBarCount(), 0);
    // The hovered tank and the selected building get a bar each; the soldier is neither and gets
    // none.
    hovered = tank.Key;
    selected.Building = site.Key;
    field.Frame();
    EXPECT_EQ(bars.ActiveBarCount(), 2);
    site.IsRemembered = true;
    field.Frame();
    EXPECT_EQ(bars.ActiveBarCount(), 1) << "nobody knows how it is now";
    site.IsRemembered = false;
    // An unfinished building has no bar even while it is selected, so the tank's is the one left.
    site.IsBuilt = false;
    field.Frame();
    EXPECT_EQ(bars.ActiveBarCount(), 1);
}

TEST_F(HealthBars, ShowHitsForAWhile) {
    ViewEntity& tank = field.Add("MediumTank", {0, 0, 0});
    // Damage that is there at first sight does not count as a hit. The later drop from 0.8 to 0.7
    // does, and its bar is still up after 3.9 seconds but gone after 4.2.
    tank.HealthFraction = 0.8;
    field.Frame();
    EXPECT_EQ(bars.ActiveBarCount(), 0);
    tank.HealthFraction = 0.7;
    field.Run(3.9);
    EXPECT_EQ(bars.ActiveBarCount(), 1);
    field.Run(0.3);
    EXPECT_EQ(bars.ActiveBarCount(), 0);
}

TEST_F(MarkerTests, BadgesShowRanksAndFlashWhereOneIsGained) {
    field.Scene.Root().AddChild("Eye").Add<Camera>();
    auto& badges = field.Scene.Root().AddChild("Badges").Add<VeterancyBadges>(field.Entities);
    ViewEntity& tank = field.Add("MediumTank", {0, 0, 0});
    field.Add("Minigunner", {10, 0, 0}).Rank = 2;
    field.Run(0.1);
    EXPECT_EQ(badges.BadgeCount(), 1);
    // It came as a veteran.
    EXPECT_EQ(badges.FlashCount(), 0);
    // A rank that rises while the tank is already known is what flashes. The flash ends within 1.1
    // seconds, whereas the badge stays.
    tank.Rank = 1;
    field.Run(0.1);
    EXPECT_EQ(badges.BadgeCount(), 2);
    EXPECT_EQ(badges.FlashCount(), 1);
    field.Run(1);
    EXPECT_EQ(badges.FlashCount(), 0);
}

TEST_F(HealthBars, AndBadgesHangAtTheWindowsOfAHouse) {
    auto& badges = field.Scene.Root().AddChild("Badges").Add<VeterancyBadges>(field.Entities);
    ViewEntity& soldier = field.Add("Minigunner", {10, 0, 0});
    soldier.IsGarrisoned = true;
    soldier.Rank = 1;
    Select({&soldier});
    field.Frame();
    // The casts give both pointers one type, which the braced list needs.
    for (const Component* shown : {static_cast<const Component*>(&bars), static_cast<const Component*>(&badges)}) {
        const Bounds box = shown->GetNode().Find<QuadRenderer>()->WorldBounds();
        EXPECT_NEAR(box.Center().x, 10, 0.1);
        // The soldier's position has height 0, yet both marks hang about 7.2 up, because he is
        // garrisoned.
        EXPECT_NEAR(box.Center().y, 7.2, 0.4);
    }
}

}  // namespace
}  // namespace Ordovan::Presentation
