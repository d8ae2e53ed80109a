#include "Base/Errors.h"
#include "Definitions/BuildingDefinitions.h"
#include "Definitions/UnitDefinitions.h"
#include "UI/Look/LookFixture.h"
#include "UI/Look/Pictures/GlyphShape.h"
#include "UI/Look/Pictures/HudIconFallback.h"

namespace Ordovan::UI {
namespace {

using IconsTests = LookFixture;

TEST_F(IconsTests, EveryUnitAndBuildingHasAPicture) {
    for (const UnitDefinition& unit : UnitDefinitions::All()) {
        EXPECT_TRUE(icons.For(unit.Id)) << unit.Id.ToString();
    }
    for (const BuildingDefinition& building : BuildingDefinitions::All()) {
        EXPECT_TRUE(icons.For(building.Id, Faction::Syndicate)) << building.Id.ToString();
    }
    EXPECT_FALSE(icons.For("heavytank"));
}

TEST_F(IconsTests, WithoutAPictureThereAreLettersForAllThatCanBeHad) {
    for (const UnitDefinition& unit : UnitDefinitions::All()) {
        EXPECT_NE(HudIconFallback::Unit(unit.Id), "?") << unit.Id.ToString();
    }
    for (const BuildingDefinition& building : BuildingDefinitions::All()) {
        EXPECT_EQ(HudIconFallback::Building(building.Id) != "?", building.PlayerCanBuild) << building.Id.ToString();
    }
    EXPECT_EQ(HudIconFallback::Building("WarFactory"), "VF");
    EXPECT_EQ(HudIconFallback::Unit("apc"), "?");
}

TEST_F(IconsTests, PicturesAreTakenOnceAndAFewAtATime) {
    const Engine::Sprite tank = icons.For("HeavyTank");
    for (const char* unit : {"APC", "Medic", "Sniper"}) {
        icons.For(unit);
    }
    icons.Update();
    EXPECT_LT(backend.FrameCount, 4);
    for (int i = 0; i < 4; ++i) {
        icons.Update();
    }
    EXPECT_EQ(backend.FrameCount, 4);
    EXPECT_FALSE(backend.Frame->Opaque.empty());
    EXPECT_EQ(icons.For("HeavyTank"), tank);
    icons.Update();
    EXPECT_EQ(backend.FrameCount, 4);
}

TEST(GlyphShapeTests, CoversWhatItsWordsSay) {
    const auto at = [](const char* drawing, int x, int y) {
        return static_cast<int>(GlyphShape(drawing).Cover(10)[static_cast<std::size_t>(y * 10 + x)]);
    };
    EXPECT_EQ(at("area 20 20 80 20 80 80 20 80", 5, 5), 255);
    EXPECT_EQ(at("area 20 20 80 20 80 80 20 80", 0, 0), 0);
    EXPECT_EQ(at("area 25 20 80 20 80 80 25 80", 2, 5), 128) << "half of the pixel";
    EXPECT_EQ(at("area 20 20 80 20 80 80 20 80 cut dot 55 55 15", 5, 5), 0);
    EXPECT_EQ(at("arc 50 50 43 0 90", 8, 7), 255);
    EXPECT_EQ(at("arc 50 50 40 0 90", 1, 2), 0);
    EXPECT_THROW(GlyphShape("sqare 1 2"), FormatError);
}

}  // namespace
}  // namespace Ordovan::UI
