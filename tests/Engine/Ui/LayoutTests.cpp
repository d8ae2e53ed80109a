/*
 * Checks where placements and layouts put elements, and that sizes are right as soon as they are
 * read. The tests change elements and then ask for bounds or sizes without running a frame, so a
 * change has to reach parents and children by itself. Expected rectangles are in the parent's
 * units, counted from its lower left corner, except for ScreenBounds, which is in pixels.
 */
#include "Engine/Ui/UiFixture.h"

namespace Ordovan::Engine {
namespace {

class LayoutTests : public UiFixture {
protected:
    /// Children of fixed preferred sizes, in a parent of 300 x 200.
    std::vector<Rectangle> Arrange(const Layout& layout, const std::vector<SizeHint>& children) {
        Element& parent = canvas.Add("Parent", Placement::At({0, 0}, {0, 0}, {300, 200}));
        parent.SetLayout(layout);
        for (const SizeHint& hint : children) {
            parent.Add("Child", Placement::At({0, 0}, {0, 0}, {40, 30})).SetSizeHint(hint);
        }
        std::vector<Rectangle> bounds;
        for (const auto& child : parent.Children()) {
            bounds.push_back(child->Bounds());
        }
        return bounds;
    }
};

TEST_F(LayoutTests, AnchorsPivotAndOffsetsPlaceAnElement) {
    Element& parent = canvas.Add("Parent", Placement::At({0, 0}, {100, 100}, {200, 100}));
    // Between places the edges themselves, 100 - 54 = 46 and 100 - 10 = 90, so another pivot
    // changes nothing. In the last row the anchors span 100 x 100 and the size is that less 10 and
    // 20; the pivot is at half height, so the lower edge is at 50 - 40 = 10.
    const std::pair<Placement, Rectangle> cases[] = {
        {Placement::Fill(10), {10, 10, 180, 80}},
        {Placement::At(Anchor::TopRight, {-8, -4}, {50, 20}), {142, 76, 50, 20}},
        {Placement::Between({0, 1}, {1, 1}, {8, -54}, {-8, -10}), {8, 46, 184, 44}},
        {Placement::Between({0, 1}, {1, 1}, {8, -54}, {-8, -10}, {0, 1}), {8, 46, 184, 44}},
        {Placement{{0, 0}, {0.5f, 1}, {0, 0.5f}, {5, 0}, {-10, -20}}, {5, 10, 90, 80}},
    };
    for (const auto& [placement, expected] : cases) {
        EXPECT_EQ(parent.Add("Child", placement).Bounds(), expected);
    }
}

TEST_F(LayoutTests, SizesAreGoodInTheSameFrame) {
    Element& panel = canvas.Add("Panel", Placement::Fill());
    Element& inner = panel.Add("Inner", Placement::Fill(10));
    EXPECT_EQ(inner.Size(), Vector2(780, 580));
    // At scale 2 the 800 x 600 pixels hold 400 x 300 units, less 10 on each side.
    ui.SetScale(2);
    EXPECT_EQ(inner.Size(), Vector2(380, 280));
    panel.SetPlacement(Placement::At(Anchor::Center, {0, 0}, {100, 60}));
    EXPECT_EQ(inner.Size(), Vector2(80, 40));
    EXPECT_EQ(inner.ScreenBounds(), (Rectangle{320, 260, 160, 80}));
}

TEST_F(LayoutTests, AColumnStacksFromTheTop) {
    // The third padding is the upper one: 200 - 20 - 30 = 150, then 150 - 10 - 50 = 90.
    const StackLayout column{.Spacing = 10, .Padding = {5, 5, 20, 0}, .ExpandWidth = true};
    EXPECT_THAT(Arrange(column, {{.PreferredHeight = 30}, {.PreferredHeight = 50}}),
                testing::ElementsAre(Rectangle{5, 150, 290, 30}, Rectangle{5, 90, 290, 50}));
}

TEST_F(LayoutTests, ARowSharesWhatIsLeft) {
    // 300 - 40 - 20 - 40 leaves 200, which goes to the flexible child: 40 + 200 = 240.
    const StackLayout row{.Direction = Axis::Horizontal, .Spacing = 20, .ExpandHeight = true};
    EXPECT_THAT(Arrange(row, {{.PreferredWidth = 40}, {.PreferredWidth = 40, .FlexibleWidth = 1}}),
                testing::ElementsAre(Rectangle{0, 0, 40, 200}, Rectangle{60, 0, 240, 200}));
}

TEST_F(LayoutTests, ChildrenShrinkTowardTheirSmallestSizeWhenRoomIsShort) {
    // The preferred widths need 400 of 300. The smallest ones take 200, and the 100 left are half
    // of what the children want beyond that, so each gets half of its wish: 150 + 50 and 50 + 50.
    const StackLayout row{.Direction = Axis::Horizontal, .ExpandHeight = true};
    EXPECT_THAT(Arrange(row, {{.MinWidth = 150, .PreferredWidth = 250}, {.MinWidth = 50, .PreferredWidth = 150}}),
                testing::ElementsAre(Rectangle{0, 0, 200, 200}, Rectangle{200, 0, 100, 200}));
}

TEST_F(LayoutTests, ChildrenKeepTheirOwnSizeWhereTheLayoutDoesNotControlIt) {
    // Two children of 40 make 80, so the group starts at (300 - 80) / 2 = 110.
    const StackLayout row{
        .Direction = Axis::Horizontal, .Align = Anchor::Center, .ControlWidth = false, .ControlHeight = false};
    EXPECT_THAT(Arrange(row, {{}, {}}), testing::ElementsAre(Rectangle{110, 85, 40, 30}, Rectangle{150, 85, 40, 30}));
}

TEST_F(LayoutTests, AGridFillsRowsFromTheUpperLeft) {
    EXPECT_THAT(
        Arrange(GridLayout{.Cell = {90, 30}, .Spacing = {10, 8}, .Columns = 2}, {{}, {}, {}}),
        testing::ElementsAre(Rectangle{0, 170, 90, 30}, Rectangle{100, 170, 90, 30}, Rectangle{0, 132, 90, 30}));
    // Without a column count a row takes as many cells as fit: 3 * 90 + 2 * 10 = 290 of 300, so
    // the fourth starts the next row.
    EXPECT_EQ(Arrange(GridLayout{.Cell = {90, 30}, .Spacing = {10, 8}}, {{}, {}, {}, {}})[3],
              (Rectangle{0, 132, 90, 30}));
}

TEST_F(LayoutTests, HiddenAndIgnoredChildrenTakeNoRoom) {
    Element& column = canvas.Add("Column", Placement::At(Anchor::TopLeft, {0, 0}, {100, 0}));
    column.SetLayout(StackLayout{.Spacing = 4});
    column.SetFit(false, true);
    Element& first = column.Add("First");
    first.SetSizeHint({.PreferredHeight = 20});
    column.Add("Second").SetSizeHint({.PreferredHeight = 30});
    // 20 + 4 + 30; when one child drops out, its spacing goes with it.
    EXPECT_EQ(column.Size().y, 54);
    first.SetActive(false);
    EXPECT_EQ(column.Size().y, 30);
    first.SetActive(true);
    first.SetSizeHint({.PreferredHeight = 20, .Ignored = true});
    EXPECT_EQ(column.Size().y, 30);
    first.Destroy();
    EXPECT_EQ(column.Size().y, 30);
}

TEST_F(LayoutTests, AFittedPageGrowsWithTheTextDeepInIt) {
    Element& page = canvas.Add("Page", Placement::At(Anchor::TopLeft, {0, 0}, {200, 0}));
    page.SetLayout(StackLayout{.ExpandWidth = true});
    page.SetFit(false, true);
    Element& section = page.Add("Section");
    section.SetLayout(StackLayout{.ExpandWidth = true});
    Label& text = section.Add<Label>("Text", {}, "Short");
    const float line = page.Size().y;
    EXPECT_GT(line, 10);
    text.SetText("This sentence is far too long for one line of two hundred units.");
    EXPECT_EQ(page.Size().y, 3 * line);
    // The height of 0 has no effect, because the fit sets it from the text, which at this width
    // needs a single line.
    page.SetSize({600, 0});
    EXPECT_EQ(page.Size().y, line);
}

TEST_F(LayoutTests, ElementsMoveBetweenTheirSiblings) {
    Element& a = canvas.Add("A", Placement::At({0, 0}, {0, 0}, {100, 100}));
    canvas.Add("B", Placement::At({0, 0}, {0, 0}, {200, 200}));
    a.MoveToFront();
    // The front is the end of the child list, and index 0 is the back.
    EXPECT_EQ(canvas.Children().back().get(), &a);
    a.SetSiblingIndex(0);
    EXPECT_EQ(canvas.Children().front().get(), &a);
}

TEST_F(LayoutTests, ADestroyedElementIsGoneAtOnce) {
    Button& button = canvas.Add<Button>("Button", Placement::Fill());
    // Handles become empty when their element is destroyed, even if that happens through its
    // parent, so they can be asked afterwards where a reference could not.
    const Handle<Label> text = canvas.Children().front()->Add<Label>("Text");
    EXPECT_TRUE(ui.IsOverInterface({5, 5}));
    button.Destroy();
    EXPECT_FALSE(text);
    EXPECT_FALSE(ui.IsOverInterface({5, 5}));
    EXPECT_TRUE(canvas.Children().empty());
    const Handle<Canvas> whole = canvas;
    canvas.Destroy();
    EXPECT_FALSE(whole);
    EXPECT_TRUE(ui.Canvases().empty());
}

}  // namespace
}  // namespace Ordovan::Engine
