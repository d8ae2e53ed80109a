#include "Input/PlayerControls.h"

#include <algorithm>
#include <utility>

#include "Engine/Scene/Scene.h"
#include "Input/CameraSteering.h"

namespace Ordovan::Input {

using Engine::Vector2;

namespace {

constexpr float DragThresholdPixels = 6;
/// A hand that trembles still clicks.
constexpr float ClickThresholdPixels = 12;
/// The same group again means to look at it.
constexpr double AgainSeconds = 0.6;
/// For so long, a gamepad's pointer stays where a button was pressed, since the other thumb may still push it on.
constexpr double PressSeconds = 0.25;
constexpr float DragTurnDegreesPerPixel = -0.3f;

/// Where a click is meant for the battlefield: nowhere while that flies past.
bool IsOnGround(const Vector2& pointer, const Engine::UserInterface& ui, const IRtsCamera& camera) {
    return !ui.IsOverInterface(pointer) && camera.TryScreenToGround(pointer);
}

}  // namespace

PlayerControls::PlayerControls(Engine::Node& node, const Engine::InputDevices& devices, Engine::UserInterface& ui,
                               const PlayerBinding& player)
    : Component(node), player_(player), devices_(devices), ui_(ui) {
    focus_ = GetScene().FocusChanged.Subscribe([this](bool focused) {
        if (!focused) {
            CancelGestures();
        }
    });
}

void PlayerControls::CancelGestures() {
    Touch.Forget();
    left_ = LeftPress::Idle;
    right_ = RightPress::Idle;
    dragBox_ = {};
}

void PlayerControls::Take(GroundTool& tool) {
    if (Tool() != &tool) {
        DropTool();
        CancelGestures();
        tool_ = tool;
    }
}

bool PlayerControls::LetGo() {
    if (tool_) {
        DropTool();
    } else if (Orders.IsNextSpecial()) {
        Orders.Next = {};
        CancelGestures();
    } else {
        return false;
    }
    return true;
}

void PlayerControls::DropTool() {
    if (const auto tool = std::exchange(tool_, {})) {
        tool->Drop();
        // A press that was meant for it selects nobody.
        CancelGestures();
    }
}

void PlayerControls::UseTool() {
    if (tool_ && !tool_->Use(lastPointer_, false)) {
        DropTool();
    }
}

bool PlayerControls::ClickOnMap(const Match::WorldPosition& place) {
    const bool isOrder = !tool_ && Orders.IsNextSpecial();
    if (isOrder) {
        Orders.SendTo(place);
    }
    return isOrder;
}

void PlayerControls::Update() {
    // The match may stand still, the hands don't.
    const auto seconds = static_cast<float>(GetScene().Time().UnscaledDelta);
    InputFrame frame = InputFrame::FromDevices(devices_, ui_.FreeKeys());
    KeepPointerInPicture();
    if (devices_.InUse != Engine::Device::Mouse) {
        frame.Pointer = lastPointer_;
        frame.AtScreen = false;
        frame.Left = frame.Right = {};
    }
    if (devices_.InUse == Engine::Device::Gamepad) {
        // Without a mouse, nobody has moved it yet.
        frame.Pointer = frame.Pointer == Vector2(0) ? ui_.ScreenSize() / 2.0f : frame.Pointer;
        const Engine::GamepadState& pad = ui_.FreePad();
        if (pad.WentDown(Engine::PadButton::South) || pad.WentDown(Engine::PadButton::West)) {
            pressedAt_ = clock_;
        }
        frame.AddGamepad(pad, ui_.ScreenSize(), clock_ < pressedAt_ + PressSeconds ? 0 : seconds);
    } else if (IsInputReady()) {
        Touch.Fill(frame, devices_.Touches, Tool(), seconds);
    }
    ProcessInputFrame(frame, seconds);
    if (devices_.InUse == Engine::Device::Gamepad && IsInputReady()) {
        ClickOnPanels(frame);
    }
}

void PlayerControls::KeepPointerInPicture() {
    const Vector2 before = std::exchange(screen_, ui_.ScreenSize());
    if (before != screen_ && before.x > 0 && before.y > 0) {
        lastPointer_ *= screen_ / before;
    }
}

void PlayerControls::ClickOnPanels(const InputFrame& frame) {
    for (const auto& [press, button] :
         {std::pair(frame.Left, Engine::MouseButton::Left), std::pair(frame.Right, Engine::MouseButton::Right)}) {
        if (press.Down) {
            ui_.ClickAt(frame.Pointer, button);
        }
    }
}

void PlayerControls::ProcessInputFrame(const InputFrame& frame, float seconds) {
    if (!IsInputReady()) {
        Selecting.ForgetLastClick();
        CancelGestures();
        DropTool();
        return;
    }
    clock_ += HandSeconds(seconds);
    const bool hasWindow = ui_.HasModal();
    if (hasWindow) {
        CancelGestures();
    }
    const bool overUi = !IsOnGround(frame.Pointer, ui_, player_.Camera);
    HoldKeys(frame, frame.Left.Down && !overUi);
    ProcessKeyboardFrame(frame, seconds);
    if (!overUi) {
        ZoomCamera(player_.Camera, frame.Wheel);
    }
    if (frame.AtScreen && !hasWindow && left_ == LeftPress::Idle) {
        PushCamera(player_.Camera, frame.Pointer, ui_.ScreenSize(), seconds);
    }
    StepLeft(frame, overUi);
    StepRight(frame, overUi);
    if (tool_) {
        // What waits for consent stays where a finger has left it, also where a panel has come over it. Anything else
        // goes where it taps, and lies nowhere before.
        const bool isAway = devices_.InUse == Engine::Device::Touchscreen ? !tool_->WaitsForConsent() : overUi;
        tool_->Hover(isAway ? std::nullopt : std::optional(frame.Pointer));
    }
    lastPointer_ = frame.Pointer;
}

void PlayerControls::HoldKeys(const InputFrame& frame, bool clicks) {
    const OrderModifiers held =
        std::exchange(Orders.Held, {frame.AttackMove, frame.Shift || frame.Queue, frame.Reverse, frame.Control});
    const OrderModifiers before = clicks ? OrderModifiers() : held;
    if (Selection.SelectedUnits().empty()) {
        Orders.Next = {};
    } else if (frame.AttackMove && !before.AttackMove) {
        Orders.Next = {.AttackMove = true};
    } else if (frame.Reverse && !before.Reverse) {
        Orders.Next = {.Reverse = true};
    } else if (frame.Queue && !before.Queue) {
        Orders.Next.Queue = true;
    }
}

void PlayerControls::RecallGroup(int slot) {
    const bool isAgain = lastGroup_ == slot && clock_ - groupRecalledAt_ < AgainSeconds;
    lastGroup_ = slot;
    groupRecalledAt_ = clock_;
    if (Selecting.RecallGroup(slot) > 0) {
        Orders.Next = {};
        if (isAgain) {
            LookAt(Selecting.SelectionPosition());
        }
    }
}

void PlayerControls::RecallNextGroup() {
    constexpr int Count = SelectionState::MaxControlGroups;
    const int last = lastGroup_;
    for (int step = 0; step < Count; ++step) {
        const int slot = (last + step) % Count + 1;
        if (Selection.HasGroup(slot)) {
            RecallGroup(slot);
            if (!Selection.SelectedUnits().empty()) {
                return;
            }
        }
    }
}

void PlayerControls::ProcessKeyboardFrame(const InputFrame& frame, float seconds) {
    if (IsInputReady() && !ui_.IsTyping()) {
        SteerCamera(player_.Camera, frame, seconds);
        PressKeys(frame);
    }
}

void PlayerControls::PressKeys(const InputFrame& frame) {
    if (frame.Cancel && !LetGo()) {
        Selection.Clear();
    }
    if (frame.Digit != 0) {
        if (frame.Control) {
            Selection.SaveGroup(frame.Digit);
        } else {
            RecallGroup(frame.Digit);
        }
    }
    if (frame.NextGroup) {
        RecallNextGroup();
    }
    if (frame.Home) {
        Execute(PlayerIntent::FocusHome);
    }
    if (frame.Alert) {
        Execute(PlayerIntent::FocusLastAlert);
    }
    // Not while the next click belongs to something else.
    if (frame.Order && !tool_) {
        Execute(*frame.Order);
    }
}

void PlayerControls::StepLeft(const InputFrame& frame, bool overUi) {
    if (frame.Left.Down) {
        dragBox_ = {};
        pressStart_ = frame.Pointer;
        left_ = overUi ? LeftPress::OverUi : frame.Control ? LeftPress::Rotating : LeftPress::InWorld;
    } else if (frame.Left.Held || frame.Left.Up) {
        DragLeft(frame.Pointer, overUi);
    }
    if (frame.Left.Up || !(frame.Left.Down || frame.Left.Held)) {
        if (frame.Left.Up) {
            FinishLeft(frame);
        }
        left_ = LeftPress::Idle;
        dragBox_ = {};
    }
}

void PlayerControls::FinishLeft(const InputFrame& frame) {
    if (left_ == LeftPress::DraggingBox) {
        Selecting.Box(pressStart_, frame.Pointer, frame.Shift);
        Orders.Next = {};
    } else if (left_ == LeftPress::InWorld && !tool_ && Orders.IsNextSpecial() && !frame.FromTouch) {
        Orders.OrderAt(frame.Pointer);
    } else if (left_ == LeftPress::InWorld && !tool_) {
        Selecting.Click(frame.Pointer, clock_, frame.Shift, frame.FromTouch);
    } else if (left_ == LeftPress::InWorld && glm::distance(frame.Pointer, pressStart_) <= ClickThresholdPixels &&
               !tool_->Use(frame.Pointer, frame.Shift)) {
        DropTool();
    }
}

void PlayerControls::DragLeft(const Vector2& pointer, bool overUi) {
    if (overUi) {
        left_ = LeftPress::Cancelled;
        dragBox_ = {};
    } else if (left_ == LeftPress::Rotating) {
        player_.Camera.ApplyRotation((pointer.x - lastPointer_.x) * DragTurnDegreesPerPixel);
    } else if (left_ == LeftPress::InWorld && !tool_ &&
               glm::distance(pointer, pressStart_) >
                   (Orders.IsNextSpecial() ? ClickThresholdPixels : DragThresholdPixels)) {
        left_ = LeftPress::DraggingBox;
    }
    if (left_ == LeftPress::DraggingBox) {
        dragBox_ = {true, pressStart_, pointer};
    }
}

void PlayerControls::StepRight(const InputFrame& frame, bool overUi) {
    if (frame.Right.Down) {
        right_ = overUi ? RightPress::OverUi : RightPress::InWorld;
        DropTool();
    } else if (frame.Right.Held && overUi && right_ == RightPress::InWorld) {
        right_ = RightPress::Cancelled;
    }
    if (frame.Right.Up) {
        if (!overUi && right_ == RightPress::InWorld) {
            Selecting.ForgetLastClick();
            Orders.OrderAt(frame.Pointer);
        }
        right_ = RightPress::Idle;
    }
}

bool PlayerControls::Execute(PlayerIntent intent) {
    if (!IsInputReady()) {
        CancelGestures();
        return false;
    }
    switch (intent) {
        case PlayerIntent::FocusHome:
            return LookAt(Selecting.HomePosition());
        case PlayerIntent::FocusLastAlert: {
            const auto alert = LastAlertPosition ? LastAlertPosition() : std::nullopt;
            return LookAt(alert ? alert : Selecting.HomePosition());
        }
        default:
            return OrderSelection(intent);
    }
}

bool PlayerControls::OrderSelection(PlayerIntent intent) {
    Selecting.Reconcile();
    if (Selection.SelectedUnits().empty()) {
        return false;
    }
    return intent == PlayerIntent::SetStance ? Stances.Next() : Orders.Carry(intent);
}

std::optional<Match::EntityKey> PlayerControls::PointedAt() const {
    if (pointedIn_ != GetScene().Time().Frame) {
        pointedIn_ = GetScene().Time().Frame;
        const bool isOnGround = IsInputReady() && IsPointing() && IsOnGround(lastPointer_, ui_, player_.Camera);
        const VisibleEntity* entity = isOnGround ? Selecting.PickAt(lastPointer_) : nullptr;
        pointedAt_ = entity ? std::optional(entity->Key) : std::nullopt;
    }
    return pointedAt_;
}

bool PlayerControls::LookAt(const std::optional<Match::WorldPosition>& place) {
    if (place) {
        player_.Camera.SetTarget({place->X, 0, place->Z});
    }
    return place.has_value();
}

}  // namespace Ordovan::Input
