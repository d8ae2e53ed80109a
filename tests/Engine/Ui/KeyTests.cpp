/*
 * Checks who learns of a pressed key: the focused input field, the panels from the topmost down,
 * and last the game, which reads what is left through ui.FreeKeys(). The panels append their names
 * to one shared string, so its letters show who was asked and in which order. A key counts as held
 * from Press() until Release().
 */
#include "Engine/Ui/UiFixture.h"

namespace Ordovan::Engine {
namespace {

/// Panels one over the other; each writes down which keys it heard, and takes those that it wants.
class KeyTests : public UiFixture {
protected:
    Canvas& AddPanel(const std::string& name, int order, std::string wanted = {}) {
        Canvas& panel = ui.AddCanvas(name, order);
        // The name is written down even when the key is passed on. A key is matched by its letter,
        // counted from 'A', which needs Key::A to be 0 and the letters to follow in order.
        panel.OnKey = [this, name, wanted](Key key) {
            heard += name;
            return wanted.find(static_cast<char>('A' + static_cast<int>(key))) != std::string::npos;
        };
        return panel;
    }
    /// True when the game's own controls learn of it.
    bool Press(Key key) {
        // This hides the fixture's own Press(), which is for the mouse. Only Pressed is reset
        // after the frame; Held stays set, so later frames see the key as still down.
        const auto index = static_cast<std::size_t>(key);
        heard.clear();
        input.Keyboard.Pressed.set(index);
        input.Keyboard.Held.set(index);
        Frame();
        input.Keyboard.Pressed.reset();
        return ui.FreeKeys().WentDown(key);
    }
    void Release(Key key) {
        const auto index = static_cast<std::size_t>(key);
        input.Keyboard.Held.reset(index);
        input.Keyboard.Released.set(index);
        Frame();
        input.Keyboard.Released.reset();
    }

    std::string heard;
};

TEST_F(KeyTests, TheTopmostPanelIsAskedFirst) {
    Canvas& top = AddPanel("t", 20, "A");
    AddPanel("b", 10, "AB");
    EXPECT_FALSE(Press(Key::A));
    EXPECT_EQ(heard, "t");
    EXPECT_FALSE(Press(Key::B));
    EXPECT_EQ(heard, "tb");
    EXPECT_TRUE(Press(Key::C));
    EXPECT_EQ(heard, "tb");
    top.SetActive(false);
    EXPECT_FALSE(Press(Key::A));
    EXPECT_EQ(heard, "b") << "a hidden panel hears nothing";
}

TEST_F(KeyTests, ATakenKeyStaysTakenUntilItIsReleased) {
    Canvas& panel = AddPanel("p", 10, "A");
    Press(Key::A);
    Press(Key::B);
    panel.Destroy();
    Frame();
    // The panel that took A is gone, but the game must not see a key held, or released, whose
    // press it never got.
    EXPECT_FALSE(ui.FreeKeys().IsHeld(Key::A));
    EXPECT_TRUE(ui.FreeKeys().IsHeld(Key::B));
    Release(Key::A);
    EXPECT_FALSE(ui.FreeKeys().WentUp(Key::A));
    Release(Key::B);
    EXPECT_TRUE(ui.FreeKeys().WentUp(Key::B));
}

TEST_F(KeyTests, AModalPanelKeepsEverythingFromWhatLiesBelow) {
    Canvas& below = AddPanel("b", 10, "A");
    Image& button = below.Add<Image>("Button", Placement::Fill());
    Press(Key::C);
    // It wants no key and still stops A, because it is modal. The C that the game had been holding
    // is withdrawn too.
    Canvas& question = AddPanel("q", 20);
    question.SetModal(true);
    EXPECT_FALSE(Press(Key::A));
    EXPECT_EQ(heard, "q");
    EXPECT_FALSE(ui.FreeKeys().IsHeld(Key::C)) << "though it was held before";
    EXPECT_TRUE(ui.HitsAt({400, 300}).empty());
    EXPECT_TRUE(ui.IsOverInterface({400, 300})) << "clicks beside it are not for the game";
    question.SetActive(false);
    EXPECT_EQ(ui.HitsAt({400, 300}).front(), &button);
}

TEST_F(KeyTests, APanelMayCloseItselfAndOthersWithAKey) {
    Canvas& below = AddPanel("b", 10);
    Canvas& top = ui.AddCanvas("Top", 20);
    // Both panels vanish while the key is being handed round. The lower one must no longer be
    // asked, and as nobody took the key, the game gets it.
    top.OnKey = [&](Key) {
        below.Destroy();
        top.Destroy();
        return false;
    };
    EXPECT_TRUE(Press(Key::A));
    EXPECT_EQ(heard, "");
}

TEST_F(KeyTests, WhatIsTypedIsForNobodyElse) {
    AddPanel("p", 10, "A");
    ui.Focus(canvas.Add<InputField>("Name"));
    EXPECT_FALSE(Press(Key::A));
    EXPECT_EQ(heard, "");
}

}  // namespace
}  // namespace Ordovan::Engine
