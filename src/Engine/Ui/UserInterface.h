#pragma once

// The whole interface: canvases, pointers, focus and, above all of them, the immediate layer. Once a frame:
//
//     ui.Update(input, screenSize, seconds);    // clicks, typing, focus
//     ...                                       // panels and the game change what they like
//     backend.Draw(ui.Draw());                  // lays out and draws what changed

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Engine/Input/InputDevices.h"
#include "Engine/Render/DrawList.h"
#include "Engine/Ui/Canvas.h"
#include "Engine/Ui/Controls/Selectable.h"
#include "Engine/Ui/ImmediateLayer.h"
#include "Engine/Ui/Text/Font.h"

namespace Ordovan::Engine {

struct Clipboard {
    std::function<std::string()> Read;
    std::function<void(const std::string&)> Write;
};

class UserInterface {
public:
    UserInterface();
    ~UserInterface();

    void Update(const InputDevices& input, Vector2 screenSize, float seconds);
    /// Good until the next call. Its revision is the same while nothing changed.
    const DrawList& Draw();

    Canvas& AddCanvas(std::string name, int order);
    /// In the order in which they are drawn, hidden ones too.
    std::vector<Canvas*> Canvases() const;
    /// Pixels per unit, for every canvas that has no scale of its own.
    void SetScale(float scale);

    ImmediateLayer& Immediate();

    /// Every pointer target at a point of the screen (pixels, y up), the topmost first.
    std::vector<Element*> HitsAt(Vector2 point) const;
    bool IsOverInterface(Vector2 point) const;

    Selectable* Focused() const;
    void Focus(Handle<Selectable> control);
    /// While true, keys belong to an input field.
    bool IsTyping() const;
    /// Moves the focus, or the value of a focused slider.
    void Navigate(Direction direction);
    /// Whether a gamepad moves the focus and submits. On at first.
    void SetGamepadNavigation(bool on);
    bool HasGamepadNavigation() const;
    /// The gamepad's cancel button, while something has the focus.
    std::function<void()> OnCancel;
    /// Every control, in the order in which they are drawn.
    std::vector<Selectable*> Controls() const;

    /// Throws IoError when a file can't be read.
    Handle<Font> LoadFont(const Font::Files& files);
    Handle<Font> DefaultFont();

    Engine::Clipboard Clipboard;

private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace Ordovan::Engine
