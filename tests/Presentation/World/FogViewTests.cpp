/*
 * Presents made-up fog pictures of 4 x 2 cells to a FogView and checks two results: the state the
 * view reports for each cell, and the shroud it leaves in the shared RenderSettings. Show hands
 * over a picture and then runs one frame of 0.1 seconds, so each check sees the view after a
 * single short step of any fading.
 */
#include <gtest/gtest.h>

#include "Engine/Scene/Scene.h"
#include "Match/TestGrid.h"
#include "Presentation/World/Fog/FogView.h"

namespace Ordovan::Presentation {
namespace {

using namespace Match;
using namespace Engine;

class FogViewTests : public ::testing::Test {
protected:
    /// A match of 4 x 2 cells.
    static ViewProjection Picture(std::int64_t revision, std::vector<int> visible, std::vector<int> explored) {
        ViewProjection picture{.Stamp = {{1, 2}, 1, 1}, .ViewerTeam = 1};
        picture.Fog = {.Revision = revision,
                       .ViewerTeam = 1,
                       .GridWidth = 4,
                       .GridHeight = 2,
                       .VisibleCells = Share(std::move(visible)),
                       .ExploredCells = Share(std::move(explored))};
        return picture;
    }
    void Show(const ViewProjection& picture) {
        fog.Present(picture);
        scene.RunFrame(0.1);
    }
    // One character a cell, row by row: the state's numeric value picks from the string, so 0
    // gives ?, 1 gives e and 2 gives v. A change to the order of the states breaks this.
    std::string States() const {
        std::string states;
        for (int cell = 0; cell < fog.GridWidth() * fog.GridHeight(); ++cell) {
            states += "?ev"[static_cast<int>(fog.StateAt(cell % fog.GridWidth(), cell / fog.GridWidth()))];
        }
        return states;
    }

    // Declared before the scene, so that it outlives the view, which writes its shroud here.
    RenderSettings settings;
    Scene scene;
    FogView& fog = scene.Root().AddChild("Fog").Add<FogView>(settings, TestGrid({"....", "...."}).Grid.Blueprint());
};

TEST_F(FogViewTests, ShowsWhatItsTeamKnows) {
    EXPECT_EQ(States(), "????????");
    // Cell 1 is in both lists, and being visible wins.
    Show(Picture(1, {1, 2}, {0, 1}));
    EXPECT_EQ(States(), "evv?????");
    EXPECT_EQ(settings.Shroud.Size, Vector2(32, 16));

    ViewProjection open = Picture(2, {}, {});
    open.Fog.RevealAll = true;
    Show(open);
    EXPECT_EQ(States(), "vvvvvvvv");
}

TEST_F(FogViewTests, PaintsOnlyWhatHasChanged) {
    const ViewProjection picture = Picture(1, {0}, {0});
    Show(picture);
    const int before = fog.ChangeCount();
    // The copy keeps revision 1 and differs only in its time, which must not cause a repaint.
    ViewProjection later = picture;
    later.ServerTime = 5;
    Show(later);
    EXPECT_EQ(fog.ChangeCount(), before);
    Show(Picture(2, {1}, {0}));
    EXPECT_EQ(fog.ChangeCount(), before + 1);
}

TEST_F(FogViewTests, BeginsWithWhatIsKnownAndFadesFromThenOn) {
    const auto darkness = [&] { return settings.Shroud.Cover->Pixels()[0]; };
    const std::vector<int> all{0, 1, 2, 3, 4, 5, 6, 7};
    // The first picture applies at once, without a fade: one frame later the pixel is already at
    // 0.
    Show(Picture(1, all, {}));
    EXPECT_EQ(darkness(), 0);
    Show(Picture(2, {}, all));
    EXPECT_LT(darkness(), 100);
    for (int frame = 0; frame < 10; ++frame) {
        scene.RunFrame(0.1);
    }
    EXPECT_GT(darkness(), 100);
}

TEST_F(FogViewTests, DarkensNothingWhileHidden) {
    EXPECT_TRUE(settings.Shroud.Cover);
    fog.SetVisible(false);
    EXPECT_FALSE(settings.Shroud.Cover);
    fog.SetVisible(true);
    // SetVisible(true) is still in force here, so an inactive node alone must be enough to take
    // the cover away.
    fog.GetNode().SetActive(false);
    EXPECT_FALSE(settings.Shroud.Cover);
    EXPECT_FALSE(fog.IsShown());
}

}  // namespace
}  // namespace Ordovan::Presentation
