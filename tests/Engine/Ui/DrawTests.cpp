/*
 * Checks the list that ui.Draw() hands over: its vertices, the commands that group them and the
 * revision that tells of a change. Each test builds elements on the fixture's canvas and compares
 * the result with pixels worked out by hand from placement and scale, with y going up. Shapes are
 * often found again by their colour, so in those tests each kind of shape has its own.
 */
#include "Engine/Ui/UiFixture.h"

namespace Ordovan::Engine {
namespace {

class DrawTests : public UiFixture {
protected:
    /// The box around everything drawn in a colour.
    std::optional<Rectangle> AreaOf(std::uint32_t color) {
        // Colours are compared in packed form, alpha in the highest byte and red in the lowest, so
        // Hex(0xFF0000) is looked up as 0xFF0000FF.
        Bounds area;
        for (const DrawVertex& vertex : ui.Draw().Vertices) {
            if (vertex.Color == color) {
                area.Grow(Vector3(vertex.Position, 0));
            }
        }
        if (area.IsEmpty()) {
            return std::nullopt;
        }
        return Rectangle{area.Min.x, area.Min.y, area.Size().x, area.Size().y};
    }
};

TEST_F(DrawTests, AnUnchangedInterfaceIsNotDrawnAnew) {
    Label& label = canvas.Add<Label>("Label", Placement::Fill(), "120 credits");
    const std::uint32_t first = ui.Draw().Revision;
    label.SetText("120 credits");
    label.SetColor({});
    Frame();
    EXPECT_EQ(ui.Draw().Revision, first);
    label.SetText("130 credits");
    EXPECT_NE(ui.Draw().Revision, first);
}

TEST_F(DrawTests, BoxesAndTextShareOneCommand) {
    for (int i = 0; i < 20; ++i) {
        canvas.Add<Image>("Card").Add<Label>("Label", Placement::Fill(), "Artillery");
    }
    EXPECT_EQ(ui.Draw().Commands.size(), 1u);
}

TEST_F(DrawTests, PicturesJoinTheirLikeUnlessTheyTouchWhatCameBetween) {
    Texture texture("Row", {.Width = 4, .Height = 4});
    const auto add = [&](float y, const Sprite& sprite) {
        canvas.Add<Image>("Image", Placement::At({0, 0}, {0, y}, {50, 20}), sprite);
    };
    // A plain box covers each picture, but rows are 20 high and 30 apart, so a later picture
    // touches no earlier box and can join the first command.
    for (float y = 0; y < 300; y += 30) {
        add(y, Sprite{texture});
        add(y, Sprite{});
    }
    EXPECT_EQ(ui.Draw().Commands.size(), 2u);
    // This picture spans 10 to 30 and overlaps the plain box at 0 to 20, so it must be drawn after
    // that box and needs a third command.
    add(10, Sprite{texture});
    const DrawList& drawn = ui.Draw();
    ASSERT_EQ(drawn.Commands.size(), 3u);
    EXPECT_EQ(drawn.Commands[2].Picture.Get(), &texture);
    EXPECT_EQ(drawn.Commands[2].IndexCount, 6u);
}

TEST_F(DrawTests, ARoundBoxFillsItsPlaceOnWholePixelsInTheSameCommand) {
    ui.SetScale(1.5f);
    auto& box = canvas.Add<Image>("Box", Placement::At({0, 0}, {10, 10}, {51, 33}), Color::Hex(0xFF0000));
    box.SetShape({.Radius = 5, .Line = Color::Hex(0x00FF00), .Shadow = 4, .ShadowColor = Color::Hex(0x0000FF)});
    // Edges are scaled, then rounded: left 10 * 1.5 = 15, right 61 * 1.5 = 91.5, which becomes 92,
    // so the width is 77. The shadow adds 4 * 1.5 = 6 on each side.
    EXPECT_EQ(AreaOf(0xFF0000FF), (Rectangle{15, 15, 77, 50}));
    EXPECT_EQ(AreaOf(0xFF00FF00), (Rectangle{15, 15, 77, 50}));
    EXPECT_EQ(AreaOf(0xFFFF0000), (Rectangle{9, 9, 89, 62}));
    EXPECT_EQ(ui.Draw().Commands.size(), 1u);
    box.SetFill(0);
    EXPECT_TRUE(ui.Draw().Vertices.empty()) << "an empty bar";
}

TEST_F(DrawTests, AMarkBesideAListShowsWhereItStandsWhileItCanMove) {
    auto& list = canvas.Add<ScrollView>("List", Placement::At({0, 0}, {100, 100}, {200, 100}));
    list.SetMark(Color::Hex(0xFF0000));
    list.Content().SetSize({0, 400});
    // 100 of 400 units are in view, so the mark takes a quarter of the height. The list starts at
    // its upper end; position 0 is the lower one.
    EXPECT_EQ(AreaOf(0xFF0000FF), (Rectangle{302, 175, 3, 25}));
    list.SetPosition(0);
    EXPECT_EQ(AreaOf(0xFF0000FF), (Rectangle{302, 100, 3, 25}));
    list.Content().SetSize({0, 100});
    EXPECT_FALSE(AreaOf(0xFF0000FF));
}

TEST_F(DrawTests, AnOutlineIsARingEvenAroundNothing) {
    canvas.Add<Image>("Ping", Placement::At({0, 0}, {100, 100}, {50, 50}), Color{1, 1, 1, 0})
        .SetOutline(Color::Hex(0xFF0000), {2, -2});
    EXPECT_EQ(AreaOf(0xFF0000FF), (Rectangle{98, 98, 54, 54}));
    EXPECT_EQ(ui.Draw().Vertices.size(), 16u);
}

TEST_F(DrawTests, EdgesLieOnWholePixelsAndThinLinesStay) {
    ui.SetScale(0.75f);
    canvas.Add<Image>("Line", Placement::At({0, 0}, {11, 11}, {101, 0.3f}), Color::Hex(0x00FF00));
    // Both edges, 8.25 and 8.475, round to 8, so the line would vanish without a least height of
    // one pixel.
    EXPECT_EQ(AreaOf(0xFF00FF00), (Rectangle{8, 8, 76, 1}));
}

TEST_F(DrawTests, ANineSliceKeepsItsCorners) {
    Texture texture("Frame", {.Width = 32, .Height = 32});
    canvas.Add<Image>("Panel", Placement::At({0, 0}, {0, 0}, {200, 100}), Sprite{texture, {6, 6, 6, 6}});
    const DrawList& drawn = ui.Draw();
    // Nine patches of four vertices each; the third vertex of the first patch is its inner corner.
    ASSERT_EQ(drawn.Vertices.size(), 36u);
    EXPECT_EQ(drawn.Commands[0].Picture.Get(), &texture);
    const DrawVertex& inner = drawn.Vertices[2];
    EXPECT_EQ(inner.Position, Vector2(6, 6));
    EXPECT_EQ(inner.Uv, Vector2(6.0f / 32));
}

TEST_F(DrawTests, BarsFillFromTheLeftAndTintsFade) {
    Button& button = canvas.Add<Button>("Bar", Placement::At({0, 0}, {0, 0}, {200, 10}));
    button.SetFill(0.25f);
    button.SetTints(Tints{.Normal = Color::Hex(0x0000FF), .Disabled = Color::Hex(0xFF0000), .FadeSeconds = 0.1f});
    EXPECT_EQ(AreaOf(0xFFFF0000), (Rectangle{0, 0, 50, 10}));
    button.SetInteractable(false);
    Frame(0.05f);
    // Half of each colour is 127.5, which is rounded up to 0x80.
    EXPECT_TRUE(AreaOf(0xFF800080)) << "half way";
    Frame(0.05f);
    EXPECT_TRUE(AreaOf(0xFF0000FF));
}

TEST_F(DrawTests, NothingIsDrawnOutsideAClip) {
    Element& view = canvas.Add("View", Placement::At({0, 0}, {100, 100}, {50, 50}));
    view.SetClipping(true);
    view.Add<Image>("Inside", Placement::At({0, 0}, {40, 0}, {50, 50}));
    view.Add<Image>("Outside", Placement::At({0, 0}, {60, 0}, {50, 50}));
    const DrawList& drawn = ui.Draw();
    ASSERT_EQ(drawn.Commands.size(), 1u);
    EXPECT_EQ(drawn.Commands[0].Clip, (Rectangle{100, 100, 50, 50}));
    // Inside, from 40 to 90 in a view 50 wide, keeps its whole quad; Outside starts at 60 and adds
    // nothing.
    EXPECT_EQ(drawn.Commands[0].IndexCount, 6u);
}

TEST_F(DrawTests, TheImmediateLayerCountsFromTheTopAndLastsOneFrame) {
    canvas.Add<Image>("Panel", Placement::Fill());
    ui.Immediate().Box({10, 20, 30, 40}, Color::Hex(0xFF0000));
    // Boxes are given from the upper edge but drawn from the lower one: 600 - 20 - 40 = 540.
    EXPECT_EQ(AreaOf(0xFF0000FF), (Rectangle{10, 540, 30, 40}));
    EXPECT_EQ(ui.Draw().Vertices.back().Color, 0xFF0000FFu) << "above every canvas";
    Frame();
    EXPECT_FALSE(AreaOf(0xFF0000FF));

    {
        // The rotation lasts as long as this object, so the block ends it before the next box.
        const auto turned = ui.Immediate().Rotate(90, {100, 100});
        ui.Immediate().Box({95, 50, 10, 10}, Color::Hex(0x00FF00));
    }
    ui.Immediate().Box({0, 0, 1, 1}, Color::Hex(0x0000FF));
    // The box lay 40 to 50 above the pivot and now lies as far to its right. Its 95 to 105 from
    // the top are 495 to 505 from below.
    const std::optional<Rectangle> turned = AreaOf(0xFF00FF00);
    ASSERT_TRUE(turned);
    EXPECT_NEAR(turned->X, 140, 0.01f) << "with the clock, up goes to the right";
    EXPECT_NEAR(turned->Y, 495, 0.01f);
    EXPECT_EQ(AreaOf(0xFFFF0000), (Rectangle{0, 599, 1, 1}));
}

TEST_F(DrawTests, AnImmediateButtonTakesTheClickFromTheCanvasBelow) {
    int below = 0;
    canvas.Add<Button>("Below", Placement::Fill()).OnClick = [&] { ++below; };
    // Called again between the mouse steps, because what the immediate layer holds lasts one
    // frame. Counted from below the button spans 450 to 500, so y 470 hits it.
    const auto clicked = [&] { return ui.Immediate().Button({100, 100, 50, 50}, "✕"); };
    clicked();
    MoveMouse({120, 470});
    EXPECT_FALSE(clicked());
    Press();
    EXPECT_FALSE(clicked());
    Release();
    EXPECT_TRUE(clicked());
    Frame();
    EXPECT_FALSE(clicked());
    EXPECT_EQ(below, 0);
}

}  // namespace
}  // namespace Ordovan::Engine
