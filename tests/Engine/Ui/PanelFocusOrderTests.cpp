#include "Engine/Ui/PanelFocusOrder.h"
#include "Engine/Ui/UiFixture.h"

namespace Ordovan::Engine {
namespace {

class PanelFocusOrderTests : public UiFixture {
protected:
    void Add(const std::string& id, int place) {
        order.Register(
            id, place, [this, id] { return id != closed; }, [this, id] { reached += id; });
    }

    PanelFocusOrder order;
    std::string closed;
    std::string reached;
};

TEST_F(PanelFocusOrderTests, ItGoesRoundAndPassesOverWhatIsClosed) {
    EXPECT_FALSE(order.Next());
    Add("c", 2);
    Add("b", 1);
    Add("a", 1);
    Add("b", 1);
    for (int i = 0; i < 4; ++i) {
        EXPECT_TRUE(order.Next());
    }
    EXPECT_EQ(reached, "abca");
    closed = "b";
    order.Next();
    order.Previous();
    EXPECT_EQ(reached, "abcaca");
    EXPECT_EQ(order.Current(), "a");

    order.Unregister("a");
    EXPECT_EQ(order.Current(), "");
    EXPECT_TRUE(order.Previous());
    EXPECT_EQ(order.Current(), "c") << "from nowhere, the way back begins at the end";
    closed = "c";
    order.Unregister("b");
    EXPECT_FALSE(order.Next());
    EXPECT_EQ(order.Current(), "c");
}

TEST_F(PanelFocusOrderTests, AChainIsWalkedAsARing) {
    std::vector<Selectable*> column;
    for (const float y : {300.0f, 200.0f, 100.0f}) {
        column.push_back(&canvas.Add<Button>("Button", Placement::At({0, 0}, {100, y}, {40, 40})));
    }
    auto& below = canvas.Add<Button>("Below", Placement::At({0, 0}, {100, 20}, {40, 40}));
    PanelFocusOrder::ChainVertical(column);
    ui.WalkTo(*column[1]);
    EXPECT_EQ(ui.Walked(), column[1]);
    ui.Navigate(Direction::Down);
    ui.Navigate(Direction::Down);
    EXPECT_EQ(ui.Walked(), column[0]);
    ui.Navigate(Direction::Up);
    EXPECT_EQ(ui.Walked(), column[2]);
    column[0]->Destroy();
    ui.Navigate(Direction::Down);
    EXPECT_EQ(ui.Walked(), &below) << "without its neighbor, the nearest";

    Click({120, 220});
    EXPECT_EQ(ui.Focused(), column[1]);
    EXPECT_EQ(ui.Walked(), nullptr) << "the mouse needs no ring around what it has clicked";
}

TEST_F(PanelFocusOrderTests, TheShouldersOfAGamepadAreItsKeysWithinTheInterface) {
    canvas.Add<Button>("Button", Placement::At({0, 0}, {100, 100}, {40, 40}));
    std::vector<Key> heard;
    canvas.OnKey = [&](Key key) {
        heard.push_back(key);
        return true;
    };
    input.Gamepad.Present = true;
    input.InUse = Device::Gamepad;
    for (const PadButton button :
         {PadButton::LeftShoulder, PadButton::Start, PadButton::LeftShoulder, PadButton::RightShoulder}) {
        input.Gamepad.Pressed.set(static_cast<std::size_t>(button));
        Frame();
    }
    EXPECT_THAT(heard, testing::ElementsAre(Key::PageUp, Key::PageDown)) << "in the game, they turn the view";
}

}  // namespace
}  // namespace Ordovan::Engine
