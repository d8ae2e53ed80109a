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

float InputField::CaretX(std::size_t place) const {
    return label_.BoundsIn(*this).X + label_.CaretAt(ToShown(place));
}

void InputField::ShowCaret() {
    sinceCaretMoved_ = 0;
    caretShown_ = IsFocused();
    if (!IsAttached()) {
        return;
    }
    const Rectangle area = area_.BoundsIn(*this);
    const float caret = CaretX(editor_.Caret());
    float shift = label_.GetPlacement().Position.x;
    shift += std::max(0.0f, area.X - caret) - std::max(0.0f, caret + 1 - area.X - area.Width);
    label_.SetPosition({caretShown_ ? std::min(shift, 0.0f) : 0, 0});
    Redraw();
}

void InputField::Draw(Painter& painter) const {
    Selectable::Draw(painter);
    if (!IsFocused()) {
        return;
    }
    const Rectangle area = area_.BoundsIn(*this);
    const float height = std::min(area.Height, label_.Style().Size * 1.4f);
    const float y = area.Y + (area.Height - height) * label_.Style().Align.y;
    const auto inArea = [&](float x) { return std::clamp(x, area.X, area.X + area.Width); };
    const float start = inArea(CaretX(editor_.SelectionStart()));
    const float end = inArea(CaretX(editor_.SelectionEnd()));
    painter.Box({start, y, end - start, height}, selectionColor_);
    if (caretShown_) {
        painter.Box({inArea(CaretX(editor_.Caret())), y, 1, height}, caretColor_);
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
    const bool points = phase == PointerPhase::Down || phase == PointerPhase::Drag;
    if (points && event.Button == MouseButton::Left && IsFocused()) {
        const float x = label_.FromScreen(event.Position).x;
        editor_.MoveCaret(FromShown(label_.OffsetAt(x)), phase == PointerPhase::Drag);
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
    if (!event.Text.empty()) {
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
        editor_.Insert(clipboard.Read());
    }
}

}  // namespace Ordovan::Engine
