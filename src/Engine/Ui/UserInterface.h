#pragma once

// The whole interface: canvases, pointers, focus and, above all of them, the immediate layer. Once a frame:
//
//     ui.Update(input, screenSize, seconds);    // clicks, typing, focus
//     ...                                       // panels and the game change what they like
//     const DrawList& drawn = ui.Draw();        // lays out and draws what changed

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Event.h"
#include "Engine/Input/InputDevices.h"
#include "Engine/Render/DrawList.h"
#include "Engine/Ui/Canvas.h"
#include "Engine/Ui/Controls/Selectable.h"
#include "Engine/Ui/FocusKeeper.h"
#include "Engine/Ui/GamepadFocus.h"
#include "Engine/Ui/ImmediateLayer.h"
#include "Engine/Ui/PointerRouter.h"
#include "Engine/Ui/Text/FontLibrary.h"

namespace Ordovan::Engine {

struct Clipboard {
    std::function<std::string()> Read;
    /// False when the system refuses.
    std::function<bool(const std::string&)> Write;
};

class UserInterface {
public:
    /// Throws IoError when the built-in font is nowhere on this machine.
    UserInterface();
    ~UserInterface();

    /// Where no notch or rounded corner covers the screen, in pixels; at first all of it.
    void SetSafeArea(const Rectangle& area);
    Rectangle SafeArea() const;

    /// `seconds` run on while the game is paused.
    void Update(const InputDevices& input, Vector2 screenSize, float seconds);
    /// Good until the next call. Its revision stays the same while nothing changed.
    const DrawList& Draw();

    Canvas& AddCanvas(std::string name, int order);
    /// In the order in which they are drawn, hidden ones too.
    std::vector<Canvas*> Canvases() const;
    /// Pixels per unit, for every canvas that has no scale of its own.
    void SetScale(float scale);
    float Scale() const { return scale_; }

    /// For drawing between Update and Draw.
    ImmediateLayer& Immediate() { return immediate_; }

    /// A finger is on the screen.
    bool IsTouched() const { return pointers_.HasFingers(); }
    /// The player presses something, or did a moment ago: nothing may move below their hand by itself.
    bool IsAtWork() const { return pointers_.IsAtWork(); }
    /// In pixels.
    Vector2 ScreenSize() const { return screen_; }

    /// What lies below the mouse or a resting finger, or has the gamepad's focus, or is around that, and has a hint.
    const Element* Explained() const;
    /// Every pointer target at a point of the screen (pixels, y up), the topmost first.
    std::vector<Element*> HitsAt(Vector2 point) const;
    /// A press there now is not for the game. See PointerRouter for whoever presses twice.
    bool IsOverInterface(Vector2 point) const;

    /// For a pointer that the game moves itself.
    void ClickAt(Vector2 point, MouseButton button) { pointers_.ClickAt(point, button); }

    /// The keyboard as the game may use it: without what was typed or taken by a canvas.
    const KeyboardState& FreeKeys() const { return freeKeys_; }
    /// The gamepad, while it is not at work in the interface.
    const GamepadState& FreePad() const { return gamepad_.Free(); }
    bool GamepadPlays() const { return gamepad_.Plays(); }
    /// It was used last, here or in the game.
    bool GamepadInUse() const { return gamepad_.IsInUse(); }
    /// Brings it to a control, if the player uses it.
    void BringGamepad(Selectable& control) { gamepad_.Enter(control); }
    /// The control that the player most likely wants next time.
    void GuideGamepad(const Selectable& control) { gamepad_.Guide(control); }
    /// Its work here is done: it belongs to the game again.
    void ReleaseGamepad() { gamepad_.Leave(); }
    /// Whether the gamepad walks among controls. It does while one window follows another, too.
    bool HoldsGamepad() const { return gamepad_.IsInside(); }
    /// What the gamepad would press; null while it belongs to the game.
    Selectable* GamepadFocused() const { return gamepad_.IsInside() ? Focused() : nullptr; }
    /// Brings the gamepad to a control, or else the keys: see Navigate and Submit.
    void WalkTo(Selectable& control);
    /// What whoever walks among the controls would press; null while nobody does.
    Selectable* Walked() const { return GamepadInUse() ? GamepadFocused() : focus_.Walked(); }

    Selectable* Focused() const { return focus_.Focused(); }
    void Focus(Handle<Selectable> control) { focus_.Focus(control); }
    /// While true, keys belong to an input field.
    bool IsTyping() const { return focus_.IsTyping(); }
    /// From one field to type in to the next, or to the one before, around and around.
    void FocusNextField(bool back = false) { focus_.GoOn(back); }
    /// Moves the focus, or the value of a focused slider.
    void Navigate(Direction direction) { focus_.Navigate(direction); }
    /// Clicks what has the focus.
    void Submit() { focus_.Submit(); }
    /// As the right mouse button.
    void SubmitOther() { focus_.SubmitOther(); }
    /// The player could press it now: nothing covers it, or only the end of a list does.
    bool IsWithinReach(const Selectable& control) const;
    /// Scrolls until it can be seen.
    void Show(const Element& element) const;
    /// Nothing below the topmost modal canvas can be reached.
    bool HasModal() const;
    /// Every control that can be reached, in the order in which they are drawn.
    std::vector<Selectable*> Controls() const;
    /// The first of them that shows and has this name, whatever it says in whichever language; null without one.
    Selectable* FindControl(std::string_view name) const;

    /// Throws IoError when a file can't be read.
    Font& LoadFont(const Font::Files& files) { return fonts_.Load(files); }
    FontLibrary& Fonts() { return fonts_; }

    Engine::Clipboard Clipboard;
    /// The player has clicked a button, with whatever device.
    Event<> ButtonPressed;

private:
    friend class Canvas;
    friend class Element;

    /// Those that hear keys and pointers: from the topmost modal one up. In the order in which they are drawn.
    std::span<const std::unique_ptr<Canvas>> Reachable() const;
    void HandOutKeys(const KeyboardState& keys);
    bool IsTaken(Key key) const;
    void Animate(Element& element);
    void TickAnimated(float seconds);
    /// Keeps a destroyed element until the frame is over, since its own code may still be running.
    void Bury(Element& element, std::unique_ptr<Element> owned);

    FontLibrary fonts_;
    std::vector<std::unique_ptr<Canvas>> canvases_;
    std::vector<std::unique_ptr<Element>> graveyard_;
    std::vector<Handle<Element>> animated_;
    FocusKeeper focus_{*this};
    GamepadFocus gamepad_{*this};
    PointerRouter pointers_{*this};
    ImmediateLayer immediate_{fonts_, pointers_};

    KeyboardState freeKeys_;
    /// Keys that somebody took, until they are released.
    KeyboardState::Set takenKeys_;
    Vector2 screen_{0};
    std::optional<Rectangle> safeArea_;
    float scale_ = 1;
    DrawList drawn_;
    /// How much of it comes from the canvases.
    struct Lengths {
        std::size_t Vertices = 0;
        std::size_t Indices = 0;
        std::size_t Commands = 0;
    } retained_;
    bool canvasesChanged_ = true;
};

}  // namespace Ordovan::Engine
