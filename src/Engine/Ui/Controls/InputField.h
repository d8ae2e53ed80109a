#pragma once

#include "Engine/Ui/Controls/Selectable.h"
#include "Engine/Ui/Controls/TextEditor.h"
#include "Engine/Ui/Label.h"

namespace Ordovan::Engine {

/// Text that a player types. Tab goes to the next field, Enter hands the text over.
///
///     auto& name = page.Add<InputField>("Username", placement, OutlineSprite());
///     name.Placeholder().SetText("Username");
///     name.SetCharacterLimit(24);
class InputField : public Selectable {
public:
    explicit InputField(Color color = {}) : InputField(Sprite{}, color) {}
    explicit InputField(const Sprite& sprite, Color color = {});

    std::function<void(const std::string& text)> OnChange;
    /// Enter was pressed.
    std::function<void(const std::string& text)> OnSubmit;

    const std::string& GetText() const { return editor_.Text(); }
    /// Without a call of OnChange.
    void SetText(std::string_view text);
    /// In UTF-16 units; 0 is without limit.
    void SetCharacterLimit(int limit);
    /// Shows dots, and keeps the text from the clipboard.
    void SetPassword(bool password);
    bool IsPassword() const { return password_; }
    void SetReadOnly(bool readOnly) { readOnly_ = readOnly; }
    /// A long text goes on in further lines, and the field grows with it.
    void SetWrapped(bool wrapped);
    void SetCaretColor(Color color) { Change(caretColor_, color); }
    void SetSelectionColor(Color color) { Change(selectionColor_, color); }

    /// Where the text shows; 12 in from the sides and 4 from above and below at first.
    Element& TextArea() const { return area_; }
    /// For their style.
    Label& TextLabel() const { return label_; }
    Label& Placeholder() const { return placeholder_; }
    /// Where the text is selected, in bytes.
    TextEvent::Selection Selected() const { return {editor_.SelectionStart(), editor_.SelectionEnd()}; }

protected:
    float ContentHeight(float width) const override;
    void Draw(Painter& painter) const override;
    bool Tick(float seconds) override;
    bool TakesDrag(Vector2 /*way*/, bool byFinger) const override { return !byFinger; }
    void HearPointer(PointerPhase phase, const PointerEvent& event) override;
    void FocusChanged(bool focused) override;
    bool TakesTyping() const override { return true; }
    void OnTyped(const TextEvent& event) override;

private:
    void Edit(const TextEvent& event);
    void Shortcut(Key key);
    void Changed();
    /// Between bytes of the text and of what is shown for it.
    std::size_t ToShown(std::size_t place) const;
    std::size_t FromShown(std::size_t place) const;
    /// In this field: a box without width.
    Rectangle CaretBox(std::size_t place) const;
    /// Keeps the caret in the text area and lets it blink anew.
    void ShowCaret();

    TextEditor editor_;
    bool password_ = false;
    bool readOnly_ = false;
    Color caretColor_ = Color::Hex(0xFFFFFF);
    Color selectionColor_ = Color::Hex(0x4FD6FF, 0.35f);
    float sinceCaretMoved_ = 0;
    bool caretShown_ = false;
    Element& area_;
    Label& placeholder_;
    Label& label_;
};

}  // namespace Ordovan::Engine
