#include <gtest/gtest.h>
#include <map>

#include "Definitions/BiomeDefinitions.h"
#include "Engine/Render/RenderWorld.h"
#include "Presentation/Battlefield.h"
#include "Presentation/Camera/RtsCamera.h"
#include "Presentation/World/Sky/Daylight.h"
#include "Presentation/World/Sky/EnvironmentController.h"

namespace Ordovan::Presentation {
namespace {

using namespace Match;
using namespace Engine;

constexpr double Midnight = 200;

/// Of even ground.
float Brightness(const Daylight& light) {
    const float facing = std::sin(glm::radians(light.Height));
    const Vector3 sum = ToLinear(light.Tint) * (light.Intensity * facing) + ToLinear(light.Ambient.Sky);
    return 0.3f * sum.r + 0.6f * sum.g + 0.1f * sum.b;
}

TEST(DaylightTests, NightFallsGentlyAndLeavesEnoughToSeeBy) {
    for (const BiomeDefinition& biome : BiomeDefinitions::All()) {
        const BiomeLook& look = LookOf(biome.Id);
        const float day = Brightness(DaylightOf(look, {}));
        float before = day;
        for (int percent = 1; percent <= 100; ++percent) {
            const float now = Brightness(DaylightOf(look, {.Darkness = static_cast<float>(percent) / 100}));
            EXPECT_LE(now, before) << std::string_view(biome.Id) << percent;
            EXPECT_NEAR(now, before, 0.03f * day) << std::string_view(biome.Id) << percent;
            before = now;
        }
        EXPECT_GT(before, 0.1f * day);
        EXPECT_LT(before, 0.4f * day);
    }
}

class EnvironmentTests : public ::testing::Test {
protected:
    void Show(double time, bool storms, std::vector<ProjectedReadout> events = {}) {
        ViewProjection view = field.Now;
        view.ServerTime = time;
        view.Readouts = Share(std::move(events));
        view.Storm = IonStormSnapshot{.Active = storms};
        environment.Present(view);
    }
    /// The sun's and all lamps'.
    float Light() {
        float sum = 0;
        for (const Engine::Light* light : field.Scene.Shared<RenderWorld>().Lights) {
            sum += light->Intensity;
        }
        return sum;
    }

    RenderSettings settings;
    Battlefield field;
    EnvironmentController& environment =
        field.Scene.Root().AddChild("Environment").Add<EnvironmentController>(settings, LookOf("temperate"));

    void SetUp() override { environment.Hold(WeatherKind::Clear, false); }
};

TEST_F(EnvironmentTests, AStormGathersAndGoes) {
    Show(0, false);
    field.Scene.RunFrame(0.1);
    const Color clear = settings.Fog.Tint;
    Show(0, true);
    field.Scene.RunFrame(0.1);
    const float little = std::abs(settings.Fog.Tint.R - clear.R);
    field.Run(5);
    EXPECT_GT(std::abs(settings.Fog.Tint.R - clear.R), 5 * little);
    Show(0, false);
    field.Run(10);
    EXPECT_EQ(settings.Fog.Tint, clear);
}

TEST_F(EnvironmentTests, BadWeatherDimsTheSunAndFallsOnlyWhileItLasts) {
    field.Scene.Root().AddChild("Camera").Add<RtsCamera>();
    const auto falling = [&] {
        const auto& meshes = field.Scene.Shared<RenderWorld>().Meshes.Items();
        return std::ranges::count(meshes, "Precipitation", [](const auto* mesh) { return mesh->GetNode().Name(); });
    };
    environment.Hold(WeatherKind::Clear, false);
    field.Run(0.1);
    const float clear = Light();
    EXPECT_EQ(falling(), 0);
    environment.Hold(WeatherKind::Storm, false);
    field.Run(12);
    EXPECT_LT(Light(), 0.7f * clear);
    EXPECT_GT(falling(), 0);
    environment.Hold(WeatherKind::Clear, true);
    field.Run(12);
    EXPECT_EQ(Light(), clear);
    EXPECT_EQ(falling(), 0);
    EXPECT_GT(settings.Fog.GroundMist, 0);
}

TEST_F(EnvironmentTests, AtNightACommanderFindsTheArmiesAndASoldierDoesNot) {
    RtsCamera& camera = field.Scene.Root().AddChild("Camera").Add<RtsCamera>();
    Show(0, false);
    field.Scene.RunFrame(0.01);
    EXPECT_EQ(settings.Ambient.ForTeams, 0);
    Show(Midnight, false);
    field.Scene.RunFrame(0.01);
    const float above = settings.Ambient.ForTeams;
    EXPECT_GT(above, 0.5f);
    camera.GetNode().SetPosition({0, 1.7f, 0});
    field.Scene.RunFrame(0.01);
    EXPECT_LT(settings.Ambient.ForTeams, 0.3f * above);
}

TEST(ForecastTests, WeatherTurnsAsOftenAsTheClimateSays) {
    const Climate desert = LookOf("desert").Weather;
    std::map<WeatherKind, int> moments;
    constexpr int Matches = 3000;
    for (std::uint64_t match = 1; match <= Matches; ++match) {
        const Weather weather = ForecastOf(desert, {match, 7}, 1000);
        ++moments[weather.Kind];
        EXPECT_FALSE(weather.HasMist);
    }
    EXPECT_NEAR(moments[WeatherKind::Clear], 0.7 * Matches, 0.04 * Matches);
    EXPECT_NEAR(moments[WeatherKind::Storm], 0.1 * Matches, 0.03 * Matches);
}

TEST(LightningTests, TheSkyFlickersNowAndThenOverStormyNightsAlone) {
    constexpr double Noon = 440;
    struct Case {
        std::string_view Biome;
        double Time;
        WeatherKind Weather;
        bool IsIonStorm;
        bool Flickers;
    };
    using enum WeatherKind;
    for (const Case& sky :
         {Case{"temperate", Midnight, Storm, false, true}, Case{"wasteland", Midnight, Clear, true, true},
          Case{"temperate", Noon, Storm, false, false}, Case{"temperate", Noon, Clear, true, false},
          Case{"temperate", Midnight, Light, false, false}, Case{"desert", Midnight, Storm, false, false},
          Case{"arctic", Midnight, Clear, true, false}}) {
        RenderSettings settings;
        Battlefield field;
        auto& environment = field.Scene.Root().Add<EnvironmentController>(settings, LookOf(sky.Biome));
        environment.Hold(sky.Weather, false);
        field.Now.Storm = IonStormSnapshot{.Active = sky.IsIonStorm};
        field.Now.ServerTime = sky.Time;
        environment.Present(field.Now);
        for (int i = 0; i < 1000; ++i) {
            field.Scene.RunFrame(0.1);
        }
        const int flashes = field.Scene.Shared<Weather>().Flashes;
        EXPECT_EQ(flashes > 0, sky.Flickers) << sky.Biome << sky.Time;
        EXPECT_LE(flashes, 3);
    }
}

TEST_F(EnvironmentTests, ABoltLightsUpTheFieldForAMoment) {
    Show(Midnight, false);
    field.Scene.RunFrame(0.01);
    const float dark = Light();
    ProjectedReadout hit{.Kind = CombatReadoutKind::Hit};
    hit.Position = {5, 0, 5};
    hit.Cause = Match::DamageCause::Lightning;
    Show(Midnight, false, {hit});
    field.Scene.RunFrame(0.01);
    EXPECT_GT(Light(), 2 * dark);
    const Node* sun = field.Scene.Root().FindChild("Environment/SunLight");
    EXPECT_EQ(sun->Find<Engine::Light>()->Intensity, dark) << "not the whole land";
    field.Run(1);
    EXPECT_EQ(Light(), dark);
}

TEST_F(EnvironmentTests, OnlyFinishedBuildingsHaveLampsAndOnlyAtNight) {
    const auto lamps = [&](double time) {
        Show(time, false);
        field.Run(0.1);
        return field.Scene.Shared<RenderWorld>().Lights.size() - 1;
    };
    field.Add("Barracks", {0, 0, 0}, EntityKind::Building).IsBuilt = true;
    field.Add("Barracks", {30, 0, 0}, EntityKind::Building).IsBuilt = false;
    field.Add("HeavyTank", {60, 0, 0});
    field.Add("Wall", {90, 0, 0}, EntityKind::Building).IsBuilt = true;
    field.Add("Mine", {120, 0, 0}, EntityKind::Building).IsBuilt = true;
    EXPECT_EQ(lamps(0), 0u);
    EXPECT_EQ(lamps(Midnight), 1u);
    EXPECT_EQ(lamps(400), 0u);
}

}  // namespace
}  // namespace Ordovan::Presentation
