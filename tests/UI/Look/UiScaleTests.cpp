#include <gtest/gtest.h>

#include "Base/TemporaryFolder.h"
#include "Engine/System/StoredSettings.h"
#include "Engine/Ui/UserInterface.h"
#include "UI/Look/UiScale.h"

namespace Ordovan::UI {
namespace {

using Engine::PlatformKind;

class UiScaleTests : public testing::Test {
protected:
    /// What the next run of the game starts with.
    float NextRun() {
        Engine::StoredSettings read(folder.Path());
        return UiScale(ui, read, PlatformKind::Desktop).User();
    }

    TemporaryFolder folder;
    Engine::StoredSettings stored{folder.Path()};
    Engine::UserInterface ui;
    Engine::Canvas& canvas = ui.AddCanvas("Canvas", 0);
};

TEST_F(UiScaleTests, AStoredSizeIsTakenToTheNearestStep) {
    for (const auto& [value, expected] : {std::pair(2.4f, 1.75f), {0.5f, 0.75f}, {1.27f, 1.25f}, {1.0f, 1.0f}}) {
        stored.SetFloat("ov.uiScale", value);
        EXPECT_FLOAT_EQ(UiScale(ui, stored, PlatformKind::Desktop).User(), expected);
    }
}

TEST_F(UiScaleTests, EveryChoiceLasts) {
    UiScale scale(ui, stored, PlatformKind::Desktop);
    scale.SetUser(1.5f);
    EXPECT_FLOAT_EQ(canvas.Scale(), 1.5f);
    EXPECT_FLOAT_EQ(NextRun(), 1.5f);
    UiScale(ui, stored, PlatformKind::Desktop).SetUser(1);
    EXPECT_FLOAT_EQ(NextRun(), 1);
    scale.SetUser(UiScale::Largest);
    scale.StepBy(1);
    EXPECT_FLOAT_EQ(scale.User(), UiScale::Largest);
}

TEST_F(UiScaleTests, ScreensGetWhatTheyNeed) {
    EXPECT_EQ(UiScale::ForScreen(PlatformKind::Desktop, 0.6f, 1080), 1);
    EXPECT_EQ(UiScale::ForScreen(PlatformKind::Desktop, 0.6f, 600), 1);
    EXPECT_EQ(UiScale::ForScreen(PlatformKind::Desktop, 0, 2160), 2);
    EXPECT_EQ(UiScale::ForScreen(PlatformKind::Mobile, 3, 1080), 3);
    UiScale phone(ui, stored, PlatformKind::Browser);
    phone.FitScreen(3, {2532, 1170}, true);
    EXPECT_EQ(canvas.Scale(), 3) << "a unit is a pixel of the page";
    phone.FitScreen(3, {1170, 2532}, true);
    EXPECT_EQ(canvas.Scale(), 3) << "also upright";
    phone.SetUser(1.75f);
    EXPECT_EQ(canvas.Scale(), 3) << "everything has to find room";
    UiScale desktop(ui, stored, PlatformKind::Desktop);
    desktop.SetUser(1.75f);
    desktop.FitScreen(0.6f, {1920, 1180});
    EXPECT_FLOAT_EQ(canvas.Scale(), 1.75f * 1180 / 1080);
    desktop.FitScreen(0.6f, {1024, 590});
    EXPECT_EQ(canvas.Scale(), 1);
    desktop.SetUser(1);
    desktop.FitScreen(0.6f, {1080, 1920});
    EXPECT_EQ(desktop.Fitting(), 1) << "an upright screen has no room for more";
    desktop.StepBy(-5);
    EXPECT_FLOAT_EQ(canvas.Scale(), 0.75f * 1.08f) << "but for less";
}

}  // namespace
}  // namespace Ordovan::UI
