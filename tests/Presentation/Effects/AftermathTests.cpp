#include <gtest/gtest.h>

#include "Base/Enums.h"
#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/Components/QuadRenderer.h"
#include "Engine/Render/Components/TrailRenderer.h"
#include "Presentation/Battlefield.h"
#include "Presentation/Effects/Crashes.h"
#include "Presentation/Effects/DamageEffects.h"
#include "Presentation/Effects/GasCloud.h"
#include "Presentation/Effects/ImpactEffects.h"
#include "Presentation/Effects/Kit/EffectKit.h"
#include "Presentation/Effects/Rubble.h"
#include "Presentation/Effects/Strikes/StrikeEffects.h"
#include "Presentation/Effects/TravelEffects.h"
#include "Presentation/Quality/GraphicsQuality.h"
#include "Presentation/Units/EntityVisual.h"

namespace Ordovan::Presentation {
namespace {

using namespace Match;
using namespace Engine;

class AftermathTests : public ::testing::Test {
protected:
    AftermathTests() { field.Scene.Shared<GraphicsTier>().Effective = RenderQuality::High; }

    /// The team sees it fall, and never again after that.
    void Lose(const EntityKey& victim) {
        ViewProjection picture = field.Now;
        picture.Readouts = Share<ProjectedReadout>({{.Kind = CombatReadoutKind::Destroyed, .Target = victim}});
        effects.Present(picture);
        std::erase_if(field.Known, [&](const auto& entity) { return entity->Key == victim; });
    }

    RenderSettings settings;
    Battlefield field;
    Node& place = field.Scene.Root().AddChild("Effects");
    EffectKit& kit = place.Add<EffectKit>();
    ImpactEffects& effects = place.Add<ImpactEffects>(field.Entities, kit);
};

TEST_F(AftermathTests, ABuildingComesDownAndItsRubbleIsClearedAway) {
    const EntityKey barracks = field.Add("Barracks", {40, 0, 40}, EntityKind::Building).Key;
    field.Run(0.1);
    const float height = BoundsOf(*field.Entities.VisualRoot(barracks)).Max.y;
    Lose(barracks);
    const Rubble& rubble = *place.FindBelow<Rubble>();
    field.Run(0.2);
    ASSERT_EQ(rubble.HeapCount(), 1);
    const auto top = [&] { return BoundsOf(*rubble.GetNode().FindChild("Rubble")).Max.y; };
    EXPECT_NEAR(top(), height, 0.1f);
    field.Run(5);
    EXPECT_LT(top(), 0.6f * height);
    EXPECT_GT(top(), 0.5f);
    field.Run(60);
    EXPECT_EQ(rubble.HeapCount(), 0);
}

TEST_F(AftermathTests, NothingHangsOverTheYardOfABuildingThatStillStands) {
    const EntityKey factory = field.Add("WarFactory", {40, 0, 40}, EntityKind::Building).Key;
    field.Run(0.1);
    const std::size_t corners =
        field.Entities.VisualRoot(factory)->FindBelow<MeshRenderer>()->Shape->Data().Vertices.size();
    Lose(factory);
    field.Run(0.5);
    const Mesh& rubble = *place.FindBelow<Rubble>()->GetNode().FindChild("Rubble")->Find<MeshRenderer>()->Shape;
    EXPECT_LE(rubble.Data().Vertices.size(), corners) << "its stones come out of its walls later";
    field.Run(3);
    EXPECT_GT(rubble.Data().Vertices.size(), corners);
}

TEST_F(AftermathTests, ABuildingFallsWithinItsYardWhileItsBeaconIsDark) {
    const EntityKey refinery = field.Add("Refinery", {40, 0, 40}, EntityKind::Building).Key;
    field.Run(0.1);
    Node& model = *field.Entities.VisualRoot(refinery);
    const float width = BoundsOf(model).Size().x;
    model.FindChild("Beacon")->SetActive(false);
    Lose(refinery);
    field.Run(5);
    EXPECT_LT(BoundsOf(*place.FindBelow<Rubble>()->GetNode().FindChild("Rubble")).Size().x, 1.3f * width);
}

TEST_F(AftermathTests, AnAircraftFallsBeforeItBursts) {
    const EntityKey plane = field.Add("Bomber", {40, 0, 40}).Key;
    field.Run(0.1);
    Lose(plane);
    const Crashes& crashes = *place.FindBelow<Crashes>();
    field.Run(1);
    ASSERT_EQ(crashes.FallingCount(), 1);
    EXPECT_EQ(kit.Marks.Count(), 0);
    field.Run(2);
    EXPECT_EQ(crashes.FallingCount(), 0);
    EXPECT_EQ(kit.Marks.Count(), 1);
    const Node& site = crashes.GetNode();
    ASSERT_EQ(site.Children().size(), 1u) << "its wreck lies there";
    EXPECT_LT(BoundsOf(*site.Children().front()).Min.y, 1);
    field.Run(30);
    EXPECT_TRUE(site.Children().empty());
}

TEST_F(AftermathTests, AnAircraftThatCannotFallLeavesItsWreckAllTheSame) {
    field.Scene.Shared<GraphicsTier>().Effective = RenderQuality::Low;
    const EntityKey plane = field.Add("Bomber", {40, 20, 40}).Key;
    field.Run(0.1);
    Lose(plane);
    const Crashes& crashes = *place.FindBelow<Crashes>();
    EXPECT_EQ(crashes.FallingCount(), 0);
    ASSERT_EQ(crashes.GetNode().Children().size(), 1u);
    EXPECT_LT(BoundsOf(*crashes.GetNode().Children().front()).Min.y, 1);
}

TEST_F(AftermathTests, ABuildingSmokesBeforeItBurns) {
    place.Add<DamageEffects>(field.Entities, kit);
    ViewEntity& building = field.Add("Barracks", {0, 0, 60}, EntityKind::Building);
    const auto burns = [&] { return place.FindChild("Flash") != nullptr; };
    building.HealthFraction = 0.5;
    field.Run(1);
    EXPECT_EQ(kit.Smoke.LiveCount(), 0);
    building.HealthFraction = 0.25;
    field.Run(1);
    EXPECT_GT(kit.Smoke.LiveCount(), 0);
    EXPECT_FALSE(burns());
    building.HealthFraction = 0.24;
    field.Run(1);
    EXPECT_TRUE(burns());
}

TEST_F(AftermathTests, OnlyWhoDrivesLeavesTracks) {
    ViewEntity& tank = field.Add("HeavyTank", {40, 0, 40});
    int trampled = 0;
    place.Add<TravelEffects>(field.Entities, kit).Trample = [&](const Vector3& at, const Vector3&) {
        ++trampled;
        EXPECT_EQ(at, field.Entities.Find(tank.Key)->Place()) << "grass bends before the tank is there";
    };
    field.Add("Minigunner", {60, 0, 40});
    field.Run(1);
    EXPECT_EQ(kit.Marks.Count(), 0);
    for (int step = 0; step < 20; ++step) {
        tank.Position.X += 1.2;
        field.Run(0.1);
    }
    // 24 units in pieces of 1.8, the first of which only begins.
    EXPECT_NEAR(kit.Marks.Count(), 12, 2);
    EXPECT_GT(trampled, 20);
}

TEST_F(AftermathTests, AJetHasOneTrailAtEachWingHoweverOftenItStops) {
    ViewEntity& jet = field.Add("Fighter", {40, 0, 40});
    place.Add<TravelEffects>(field.Entities, kit);
    for (int flight = 0; flight < 3; ++flight) {
        for (int step = 0; step < 10; ++step) {
            jet.Position.X += 4.6;
            field.Run(0.1);
        }
        field.Run(1);
    }
    const auto trails = field.Entities.VisualRoot(jet.Key)->FindAll<TrailRenderer>();
    ASSERT_EQ(trails.size(), 2u);
    EXPECT_FALSE(trails[0]->Emitting) << "it stands";
}

TEST_F(AftermathTests, ARotorIsBlurredWhereItTurns) {
    const Node& blur = *place.Add<TravelEffects>(field.Entities, kit).GetNode().FindChild("Rotors");
    for (const Faction faction : AllOf<Faction>()) {
        field.Known.clear();
        ViewEntity& gunship = field.Add("Gunship", {40, 32, 40});
        gunship.Faction = faction;
        field.Run(0.1);
        const Quad& disc = blur.Find<QuadRenderer>()->Quads().front();
        const Vector3 middle = (disc.Corners[0] + disc.Corners[2]) / 2.0f;
        const Node& rotor = *field.Entities.VisualRoot(gunship.Key)->FindChild("Rotor");
        EXPECT_LT(glm::distance(middle, rotor.Position()), 0.2f);
    }
}

TEST_F(AftermathTests, AStrikeBlindsOnlyForAMoment) {
    auto& strikes = place.Add<StrikeEffects>(kit, settings);
    const auto strike = [&](StrikeEvent event, const WorldPosition& at) {
        ViewProjection picture = field.Now;
        picture.AbilityReadouts = Share<AbilityReadout>({{.Position = at, .ImpactAt = 1e300, .Event = event}});
        strikes.Present(picture);
    };
    strike(StrikeEvent::Nuke, {NAN, 0, 0});
    EXPECT_EQ(kit.Marks.Count(), 0);
    const Look before = settings.ResolvedLook();
    strike(StrikeEvent::NukeLaunch, {100, 0, 100});
    strike(StrikeEvent::Nuke, {100, 0, 100});
    field.Run(0.1);
    EXPECT_GT(*settings.ResolvedLook().Exposure, *before.Exposure + 1);
    field.Run(0.3);
    // The next one doesn't make the picture flicker.
    strike(StrikeEvent::Nuke, {120, 0, 100});
    field.Run(0.1);
    EXPECT_LT(*settings.ResolvedLook().Exposure, *before.Exposure);
    field.Run(0.6);
    EXPECT_EQ(settings.ResolvedLook().Exposure, before.Exposure);
    // The light of the fire lasts longer.
    field.Run(7);
    EXPECT_EQ(settings.ResolvedLook(), before);
}

TEST_F(AftermathTests, AMissileLeavesAsMuchSmokeOnEveryScreen) {
    auto& strikes = place.Add<StrikeEffects>(kit, settings);
    int usual = 0;
    for (const int rate : {10, 30, 60, 240}) {
        ViewProjection picture = field.Now;
        picture.AbilityReadouts =
            Share<AbilityReadout>({{.Event = StrikeEvent::NukeLaunch, .LaunchOrigin = WorldPosition{100, 0, 100}}});
        strikes.Present(picture);
        for (int frame = 0; frame < 2 * rate; ++frame) {
            field.Frame(1.0 / rate);
        }
        const int smoke = kit.Smoke.LiveCount();
        usual = usual == 0 ? smoke : usual;
        EXPECT_NEAR(smoke, usual, 0.25 * usual) << rate << " pictures a second";
        field.Run(8);
    }
}

TEST_F(AftermathTests, GasLiesOverPoisonedGroundUntilItIsClean) {
    auto& gas = place.Add<GasCloud>(kit.Smoke.Billows());
    const auto extent = [&] {
        RenderFrame frame;
        gas.AppendTriangles(frame);
        Bounds box;
        for (const MeshVertex& vertex : frame.LooseVertices) {
            box.Grow(vertex.Position);
        }
        return box;
    };
    gas.Cover({{.Center = {100, 0, 200}, .Radius = 40}});
    field.Run(4);
    const Bounds spread = extent();
    EXPECT_NEAR(spread.Center().x, 100, 5);
    EXPECT_NEAR(spread.Center().z, 200, 5);
    EXPECT_NEAR(spread.Size().x, 80, 15) << "players read from it where the ground harms";
    gas.Cover({});
    field.Run(4);
    EXPECT_TRUE(extent().IsEmpty());
}

}  // namespace
}  // namespace Ordovan::Presentation
