#include "Engine/RealDisplay.h"
#include "Engine/System/Application.h"
#include "Engine/Ui/Controls/InputField.h"

namespace Ordovan::Engine {
namespace {

class RealTypingTests : public RealDisplay {};

TEST_F(RealTypingTests, APlayerClicksAFieldTypesAndCopies) {
    Application application({.Title = "Test", .Size = Size});
    auto& field = application.Ui.AddCanvas("Canvas", 0)
                      .Add<InputField>("Field", Placement::At(Anchor::Center, {0, 0}, {300, 40}));
    std::string submitted;
    field.OnSubmit = [&](const std::string& text) { submitted = text; };
    const auto runUntil = [&](const auto& happened) { Repeat([&] { application.RunFrame(); }, happened); };

    runUntil(HasKeyboard);
    Point(Size.Width / 2, Size.Height / 2);
    Do("click 1");
    runUntil([&] { return field.IsFocused(); });
    Do("type 'Tank 7'");
    runUntil([&] { return field.GetText() == "Tank 7"; });
    Do("key shift+Left ctrl+c BackSpace");
    runUntil([&] { return field.GetText() == "Tank "; });
    EXPECT_EQ(application.Window.ReadClipboard(), "7");
    Do("key ctrl+v ctrl+v Return");
    runUntil([&] { return !application.Ui.IsTyping(); });
    EXPECT_EQ(submitted, "Tank 77");
}

}  // namespace
}  // namespace Ordovan::Engine
