#pragma once

// Play with the hands: selecting, ordering, control groups and the camera. Mouse and keys, fingers and gamepad all fill
// the same InputFrame, so that everything behaves alike on every device. There is one pointer, moved by whichever is in
// use.
//
//     PlayerBinding player{match.Picture()->Player, match, scene.Entities, scene.Camera};
//     auto& actions = node.Add<PlayerControls>(application.Input(), application.Ui, player);

#include <functional>
#include <optional>

#include "Engine/Scene/Component.h"
#include "Engine/Ui/UserInterface.h"
#include "Input/Fingers.h"
#include "Input/GroundTool.h"
#include "Input/InputFrame.h"
#include "Input/StanceSwitch.h"

namespace Ordovan::Input {

/// The rectangle that is being drawn to select with.
struct DragBoxState {
    bool IsActive = false;
    Engine::Vector2 Start{0};
    Engine::Vector2 Current{0};
};

class PlayerControls final : public Engine::Component {
    /// Before those who work for it.
    const PlayerBinding player_;
    const Engine::InputDevices& devices_;
    Engine::UserInterface& ui_;

public:
    /// Before the application's driver, which reads what was selected and ordered.
    static constexpr int Order = -20;

    PlayerControls(Engine::Node& node, const Engine::InputDevices& devices, Engine::UserInterface& ui,
                   const PlayerBinding& player);

    /// Nothing holds input back.
    bool IsInputReady() const { return !(InputSuppressed && InputSuppressed()); }

    // What the application may answer or hold back.
    /// The player looks through a unit's eyes.
    std::function<bool()> InputSuppressed;
    std::function<std::optional<Match::WorldPosition>()> LastAlertPosition;

    SelectionState Selection;
    Selector Selecting{player_, Selection};
    OrderDesk Orders{player_, Selection, Selecting};
    StanceSwitch Stances{player_, Selection, Orders};

    /// Clicks on the ground belong to the tool until its work is done, the player clicks right, or another is taken.
    void Take(GroundTool& tool);
    void DropTool();
    /// Whatever waits for a click takes this place of the map: a tool, or an order for the selection. False when
    /// nothing does.
    bool ClickOnMap(const Match::WorldPosition& place);
    /// Null while the mouse selects and orders.
    const GroundTool* Tool() const { return tool_.Get(); }
    /// As a click does, where the pointer is.
    void UseTool();

    const DragBoxState& DragBox() const { return dragBox_; }
    const Engine::Vector2& PointerPosition() const { return lastPointer_; }
    void MovePointer(const Engine::Vector2& pointer) { lastPointer_ = pointer; }
    /// What lies below the pointer is what the player looks at. A mouse may have left the window, a finger that doesn't
    /// rest only leaves it where it tapped last, and a gamepad may be at work in the menus.
    bool IsPointing() const {
        return devices_.InUse == Engine::Device::Mouse         ? devices_.Mouse.Inside
               : devices_.InUse == Engine::Device::Touchscreen ? Touch.Asks()
                                                               : !ui_.HoldsGamepad();
    }
    /// What lies below the pointer; none when a panel does. Whoever asks in the same frame gets the same answer.
    std::optional<Match::EntityKey> PointedAt() const;

    Fingers Touch{player_, Selection, Selecting, ui_};

    void ProcessInputFrame(const InputFrame& frame, float seconds);
    /// Only the keys of a frame.
    void ProcessKeyboardFrame(const InputFrame& frame, float seconds);
    /// Does what the key for it does; false when nothing came of it.
    bool Execute(PlayerIntent intent);
    /// Selects a control group; twice in a row also looks at it.
    void RecallGroup(int slot);
    void RecallNextGroup();
    /// Of the tool, or else of the order that the next click would give. False when there is neither.
    bool LetGo();
    /// Forgets presses and the box; the selection stays.
    void CancelGestures();

    void Update() override;
    void Disabled() override { CancelGestures(); }

private:
    enum class LeftPress { Idle, InWorld, Cancelled, OverUi, DraggingBox, Rotating };
    enum class RightPress { Idle, InWorld, Cancelled, OverUi };

    /// Where a finger has left it, also when the phone has been turned since.
    void KeepPointerInPicture();
    /// A key that changes orders counts for each click while it is held, or for the next one after that.
    void HoldKeys(const InputFrame& frame, bool clicks);
    bool OrderSelection(PlayerIntent intent);
    bool LookAt(const std::optional<Match::WorldPosition>& place);
    void PressKeys(const InputFrame& frame);
    void StepLeft(const InputFrame& frame, bool overUi);
    void FinishLeft(const InputFrame& frame);
    void DragLeft(const Engine::Vector2& pointer, bool overUi);
    void StepRight(const InputFrame& frame, bool overUi);
    /// What a mouse would do by itself.
    void ClickOnPanels(const InputFrame& frame);

    LeftPress left_ = LeftPress::Idle;
    RightPress right_ = RightPress::Idle;
    Engine::Handle<GroundTool> tool_;
    Engine::Vector2 pressStart_{0};
    Engine::Vector2 lastPointer_{0};
    Engine::Vector2 screen_{0};
    /// In the frame in which somebody asked last.
    mutable std::optional<Match::EntityKey> pointedAt_{};
    mutable std::int64_t pointedIn_ = -1;
    DragBoxState dragBox_;
    int lastGroup_ = 0;
    double groupRecalledAt_ = 0;
    /// With a gamepad.
    double pressedAt_ = -1;
    /// Seconds in which input was ready: what double clicks are timed by.
    double clock_ = 0;
    Subscription focus_;
};

}  // namespace Ordovan::Input
