#pragma once

#include "Engine/Ui/Controls/Selectable.h"
#include "Engine/Ui/Label.h"

namespace Ordovan::Engine {

/// One line of text that a player types.
///
///     auto& name = page.Add<InputField>("Username", placement, OutlineSprite());
///     name.Placeholder().SetText("Username");
///     name.SetCharacterLimit(24);
class InputField : public Selectable {
public:
    explicit InputField(const Sprite& sprite = {}, Color color = {});

    std::function<void(const std::string& text)> OnChange;
    /// Enter was pressed.
    std::function<void(const std::string& text)> OnSubmit;

    const std::string& GetText() const { return text_; }
    /// Without a call of OnChange.
    void SetText(std::string_view text);
    /// In UTF-16 units; 0 is without limit.
    void SetCharacterLimit(int limit);
    /// Shows dots, and keeps the text from the clipboard.
    void SetPassword(bool password);
    void SetReadOnly(bool readOnly);
    void SetCaretColor(Color color);
    void SetSelectionColor(Color color);

    /// For their style and placement.
    Label& TextLabel() { return label_; }
    Label& Placeholder() { return placeholder_; }

    void Submit() override;

private:
    std::string text_;
    Label& label_;
    Label& placeholder_;
};

}  // namespace Ordovan::Engine
