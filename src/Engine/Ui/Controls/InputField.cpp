#include "Engine/Ui/Controls/InputField.h"

#include <algorithm>
#include <cmath>

#include "Engine/Ui/Painter.h"
#include "Engine/Ui/UserInterface.h"

namespace Ordovan::Engine {

namespace {

constexpr std::string_view Dot = "•";
constexpr float BlinkSeconds = 0.53f;

}  // namespace

InputField::InputField(const Sprite& sprite, Color color)
    : Selectable(sprite, color),
      area_(Add("TextArea", Placement::Between({0, 0}, {1, 1}, {12, 4}, {-12, -4}))),
      placeholder_(area_.Add<Label>("Placeholder", Placement::Fill())),
      label_(area_.Add<Label>("Text", Placement::Fill(), "", TextStyle{.Wrap = false})) {
    area_.SetClipping(true);
}

void InputField::SetText(std::string_view text) {
    if (GetText() != text) {
        editor_.SetText(text);
        Changed();
    }
}

void InputField::SetCharacterLimit(int limit) {
    editor_.SetLimit(limit);
    Changed();
}

void InputField::SetPassword(bool password) {
    password_ = password;
    Changed();
}

void InputField::SetWrapped(bool wrapped) {
    TextStyle style = label_.Style();
    style.Wrap = wrapped;
    label_.SetStyle(style);
    Changed();
}

float InputField::ContentHeight(float width) const {
    const Vector2 margin = area_.GetPlacement().Size;
    return label_.Style().Wrap ? label_.PreferredHeight(width + margin.x) - margin.y : 0;
}

void InputField::Changed() {
    const std::string& text = GetText();
    placeholder_.SetActive(text.empty());
    if (password_) {
        std::string dots;
        for (std::size_t shown = ToShown(text.size()); dots.size() < shown;) {
            dots += Dot;
        }
        label_.SetText(dots);
    } else {
        label_.SetText(text);
    }
    Remeasure();
    ShowCaret();
}

std::size_t InputField::ToShown(std::size_t place) const {
    if (!password_) {
        return place;
    }
    const auto isStart = [](char c) { return (static_cast<unsigned char>(c) & 0xC0) != 0x80; };
    return Dot.size() * static_cast<std::size_t>(std::count_if(GetText().begin(), GetText().begin() + place, isStart));
}

std::size_t InputField::FromShown(std::size_t place) const {
    std::size_t own = 0;
    while (own < GetText().size() && ToShown(own) < place) {
        ++own;
    }
    while (own < GetText().size() && (static_cast<unsigned char>(GetText()[own]) & 0xC0) == 0x80) {
        ++own;
    }
    return own;
}

Rectangle InputField::CaretBox(std::size_t place) const {
    const Rectangle label = label_.BoundsIn(*this);
    const Rectangle caret = label_.CaretAt(ToShown(place));
    return {label.X + caret.X, label.Y + caret.Y, 0, caret.Height};
}

void InputField::ShowCaret() {
    sinceCaretMoved_ = 0;
    caretShown_ = IsFocused();
    if (!IsAttached()) {
        return;
    }
    const Rectangle area = area_.BoundsIn(*this);
    const float caret = CaretBox(editor_.Caret()).X;
    float shift = label_.GetPlacement().Position.x;
    shift += std::max(0.0f, area.X - caret) - std::max(0.0f, caret + 1 - area.X - area.Width);
    label_.SetPosition({caretShown_ && !label_.Style().Wrap ? std::min(shift, 0.0f) : 0, 0});
    Redraw();
}

void InputField::Draw(Painter& painter) const {
    Selectable::Draw(painter);
    if (!IsFocused()) {
        return;
    }
    const Rectangle area = area_.BoundsIn(*this);
    const float right = area.X + area.Width;
    const auto inArea = [&](float x) { return std::clamp(x, area.X, right); };
    const Rectangle start = CaretBox(editor_.SelectionStart());
    const Rectangle end = CaretBox(editor_.SelectionEnd());
    // Line by line, from the first one down.
    for (float y = start.Y; y > end.Y - end.Height / 2; y -= end.Height) {
        const float from = y == start.Y ? inArea(start.X) : area.X;
        const bool isLast = y - end.Height / 2 < end.Y;
        painter.Box({from, y, (isLast ? inArea(end.X) : right) - from, end.Height}, selectionColor_);
    }
    if (caretShown_) {
        const Rectangle caret = CaretBox(editor_.Caret());
        painter.Box({inArea(caret.X), caret.Y, 1, caret.Height}, caretColor_);
    }
}

bool InputField::Tick(float seconds) {
    const bool fading = Selectable::Tick(seconds);
    if (!IsFocused()) {
        return fading;
    }
    sinceCaretMoved_ += seconds;
    Change(caretShown_, std::fmod(sinceCaretMoved_, 2 * BlinkSeconds) < BlinkSeconds);
    return true;
}

void InputField::FocusChanged(bool focused) {
    Selectable::FocusChanged(focused);
    if (focused) {
        editor_.SelectAll();
    }
    ShowCaret();
}

void InputField::HearPointer(PointerPhase phase, const PointerEvent& event) {
    Selectable::HearPointer(phase, event);
    const bool isTap = phase == PointerPhase::Click && event.Touch >= 0;
    const bool points = phase == PointerPhase::Down || phase == PointerPhase::Drag || isTap;
    if (points && event.Button == MouseButton::Left && IsFocused()) {
        const Vector2 point = label_.FromScreen(event.Position);
        editor_.MoveCaret(FromShown(label_.OffsetAt(point)), phase == PointerPhase::Drag);
        ShowCaret();
    }
}

void InputField::OnTyped(const TextEvent& event) {
    if (event.Pressed == Key::Enter || event.Pressed == Key::PadEnter) {
        Ui().Focus(nullptr);
        if (const auto call = OnSubmit) {
            call(GetText());
        }
    } else if (event.Pressed == Key::Escape) {
        Ui().Focus(nullptr);
    } else if (event.Pressed == Key::Tab) {
        Ui().FocusNextField(event.Shift);
    } else {
        const std::string before = GetText();
        Edit(event);
        Changed();
        if (const auto call = GetText() != before ? OnChange : nullptr) {
            call(GetText());
        }
    }
}

void InputField::Edit(const TextEvent& event) {
    if (event.Whole && !readOnly_) {
        editor_.SetText(event.Text);
        editor_.MoveCaret(event.Whole->Start, false);
        editor_.MoveCaret(event.Whole->End, true);
    } else if (!event.Text.empty()) {
        if (!readOnly_) {
            editor_.Insert(event.Text);
        }
    } else {
        if (event.Control) {
            Shortcut(event.Pressed);
        }
        editor_.Press(event, !readOnly_);
    }
}

void InputField::Shortcut(Key key) {
    const Clipboard& clipboard = Ui().Clipboard;
    if (key == Key::A) {
        editor_.SelectAll();
    }
    if ((key == Key::C || key == Key::X) && editor_.HasSelection() && !password_ && clipboard.Write) {
        const bool isCopied = clipboard.Write(std::string(editor_.Selected()));
        if (key == Key::X && isCopied && !readOnly_) {
            editor_.DeleteSelection();
        }
    }
    if (key == Key::V && !readOnly_ && clipboard.Read) {
        editor_.Paste(clipboard.Read());
    }
}

}  // namespace Ordovan::Engine
