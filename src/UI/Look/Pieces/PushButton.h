#pragma once

#include "Engine/Ui/Controls/Button.h"
#include "UI/Language/Phrase.h"
#include "UI/Look/Pictures/Glyph.h"

namespace Ordovan::UI {

enum class ButtonKind {
    /// The one thing to do here, in the accent.
    Primary,
    Plain,
    /// Without a surface until the pointer is over it.
    Quiet
};

/// A button with a sign, words or both. It may also be one of several choices.
class PushButton : public Engine::Button {
public:
    PushButton(ButtonKind kind, Engine::Color accent, float height);

    void SetKind(ButtonKind kind);
    void SetGlyph(Glyph glyph);
    void SetKey(std::string_view key);
    /// For words that no key has, such as numbers.
    void SetCaption(std::string_view text);
    /// A short word below the sign.
    void SetKeyBelow(std::string_view key);
    /// In the accent, as the choice that counts now.
    void SetChosen(bool chosen);
    bool IsChosen() const override { return chosen_; }
    /// Takes an equal share of its row.
    void Share();

protected:
    void InteractableChanged() override;

private:
    Engine::Color TextColor() const;
    void ShowCaption(bool shown);
    void Restyle();

    ButtonKind kind_;
    Engine::Color accent_;
    float height_;
    bool chosen_ = false;
    Engine::Image& glyph_;
    Phrase& caption_;
};

}  // namespace Ordovan::UI
