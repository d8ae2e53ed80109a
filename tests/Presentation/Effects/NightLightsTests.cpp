#include <cfloat>
#include <gtest/gtest.h>

#include "Base/Enums.h"
#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/Components/QuadRenderer.h"
#include "Engine/Render/Renderer.h"
#include "Presentation/Battlefield.h"
#include "Presentation/Effects/LightRehearsal.h"
#include "Presentation/Effects/NightLights.h"
#include "Presentation/FirstPerson/FpsHiddenBody.h"
#include "Presentation/Units/FactionModel.h"
#include "Presentation/Units/VehicleLamps.h"
#include "Presentation/World/Sky/Daylight.h"

namespace Ordovan::Presentation {
namespace {

using namespace Match;
using namespace Engine;

float NearestCorner(const Content::Model& model, const Vector3& to) {
    float nearest = FLT_MAX;
    for (const MeshVertex& corner : model.Shape().Data().Vertices) {
        nearest = std::min(nearest, glm::distance(corner.Position, to));
    }
    return nearest;
}

class NightLightsTests : public ::testing::Test {
protected:
    NightLightsTests() { eye.Add<Camera>(); }

    std::size_t Lamps() const { return lights.GetNode().FindChild("Glows")->Find<QuadRenderer>()->Quads().size(); }
    const std::vector<LightPool>& Pools() const { return lights.GetNode().Find<LightPools>()->Pools; }

    Battlefield field;
    Node& eye = field.Scene.Root().AddChild("Camera");
    NightLights& lights = field.Scene.Root().AddChild("Lights").Add<NightLights>(field.Entities);
};

TEST_F(NightLightsTests, ByDayOnlyAircraftInFlightShowTheirs) {
    field.Add("HeavyTank", {0, 0, 0});
    ViewEntity& plane = field.Add("Bomber", {40, 32, 0});
    field.Run(0.5);
    EXPECT_EQ(Lamps(), 0u);
    field.Presented = [&] { plane.Position.X += 0.5; };
    field.Run(0.5);
    EXPECT_GE(Lamps(), 2u);
    EXPECT_TRUE(Pools().empty());
}

TEST_F(NightLightsTests, FromAboveNobodyOverlooksAnAircraftAtNight) {
    ViewEntity& gunship = field.Add("Gunship", {0, 32, 0});
    field.Presented = [&] { gunship.Position.X += 0.5; };
    Nightfall& night = field.Scene.Shared<Nightfall>();
    const auto size = [&](float above, float darkness) {
        night.Overview = above;
        night.Darkness = darkness;
        field.Run(0.5);
        const auto& corners = lights.GetNode().FindChild("Glows")->Find<QuadRenderer>()->Quads().front().Corners;
        return glm::distance(corners[0], corners[2]);
    };
    eye.SetPosition({0, 150, 0});
    const float usual = size(0, 1);
    EXPECT_GT(size(1, 1), 2 * usual);
    EXPECT_LE(size(1, 0), usual) << "by day it is seen without them";
    eye.SetPosition(field.Entities.VisualRoot(gunship.Key)->Position() + Vector3(0, 12, 0));
    EXPECT_FLOAT_EQ(size(1, 1), usual) << "nor by its own pilot";
}

TEST_F(NightLightsTests, AHiddenSoldierLeavesNoLampInTheAir) {
    const EntityKey soldier = field.Add("Minigunner", {0, 0, 0}).Key;
    field.Scene.Shared<Nightfall>().Darkness = 1;
    field.Frame();
    EXPECT_EQ(Lamps(), 1u);
    const FpsHiddenBody hidden(*field.Entities.VisualRoot(soldier));
    field.Frame();
    EXPECT_EQ(Lamps(), 0u);
    EXPECT_FALSE(Pools().empty()) << "the ground before it stays lit";
}

TEST_F(NightLightsTests, LampsAreOnTheHullOfEachVehicle) {
    for (const Faction faction : AllOf<Faction>()) {
        for (const UnitDefinition& unit : UnitDefinitions::All()) {
            const Content::Model* model = FindModel(unit.Id, faction);
            // The rotor of one that hovers hides where its wings end.
            if (unit.Category != UnitCategory::Vehicle || unit.Hovers || !model) {
                continue;
            }
            const VehicleLamps lamps = VehicleLamps::Of(*model);
            const std::vector<Vector3> places =
                unit.IsAir ? std::vector{lamps.Tip} : std::vector{lamps.Front, lamps.Back};
            for (const Vector3& lamp : places) {
                EXPECT_LT(NearestCorner(*model, lamp), 1)
                    << model->Name() << " at " << lamp.x << ' ' << lamp.y << ' ' << lamp.z;
            }
        }
    }
}

TEST_F(NightLightsTests, TheFlashOfAnAircraftIsOnItsTail) {
    field.Presented = [this] {
        for (const auto& plane : field.Known) {
            plane->Position.X += 0.5;
        }
    };
    for (const Faction faction : AllOf<Faction>()) {
        for (const char* type : {"Fighter", "Bomber", "Gunship"}) {
            field.Known.clear();
            field.Frame();
            ViewEntity& plane = field.Add(type, {0, 32, 0});
            plane.Faction = faction;
            for (int i = 0; i < 200 && Lamps() < 3; ++i) {
                field.Frame();
            }
            ASSERT_EQ(Lamps(), 3u) << type;
            const Quad& flash = lights.GetNode().FindChild("Glows")->Find<QuadRenderer>()->Quads().back();
            const Vector3 middle = (flash.Corners[0] + flash.Corners[2]) / 2.0f;
            const Vector3 place = field.Entities.VisualRoot(plane.Key)->ToLocal(middle);
            EXPECT_LT(NearestCorner(*FindModel(type, faction), place), 0.8f) << type;
        }
    }
}

TEST_F(NightLightsTests, TheSearchlightOfABaseStandsOnItsYard) {
    field.Scene.Shared<Nightfall>().Darkness = 1;
    for (const Faction faction : AllOf<Faction>()) {
        field.Known.clear();
        field.Add("ConstructionYard", {0, 0, 0}, EntityKind::Building).Faction = faction;
        field.Frame();
        const Quad& beam = lights.GetNode().FindChild("Beams")->Find<QuadRenderer>()->Quads().front();
        const Vector3 foot = (beam.Corners[0] + beam.Corners[3]) / 2.0f;
        EXPECT_LT(NearestCorner(*FindModel("ConstructionYard", faction), foot), 1);
    }
}

TEST_F(NightLightsTests, HeadlightsDoNotShineThroughABuilding) {
    // It looks along -z, at the wall.
    field.Add("HeavyTank", {0, 0, 0}).Heading = 0;
    ViewEntity& house = field.Add("Barracks", {0, 0, -26}, EntityKind::Building);
    const auto farthest = [&] {
        field.Run(0.5);
        float least = 0;
        for (const LightPool& pool : Pools()) {
            least = std::min(least, pool.To.z - pool.Radius);
        }
        return least;
    };
    field.Scene.Shared<Nightfall>().Darkness = 1;
    EXPECT_GT(farthest(), -26);
    house.DefinitionId = "Mine";
    EXPECT_LT(farthest(), -26) << "it lies below them";
    house.DefinitionId = "Barracks";
    house.Position.X += 60;
    EXPECT_LT(farthest(), -26) << "the way is free";
}

TEST(LightRehearsalTests, TheFirstPicturesHaveEachKindOfLightAndTheLaterOnesNone) {
    Scene scene;
    scene.Root().AddChild("Camera").Add<Camera>();
    scene.Root().AddChild("Rehearsal").Add<LightRehearsal>();
    RecordingBackend backend;
    Renderer renderer(backend);
    for (const auto& [torches, pools] : {std::pair(1u, 1u), std::pair(0u, 1u), std::pair(0u, 0u)}) {
        scene.RunFrame(0.02);
        renderer.Draw(scene, RenderSettings(), 640, 360);
        EXPECT_EQ(backend.Frame->Lamps.size(), torches);
        EXPECT_EQ(backend.Frame->Pools.size(), pools);
    }
}

}  // namespace
}  // namespace Ordovan::Presentation
