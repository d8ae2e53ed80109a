#pragma once

#include "Engine/Ui/Element.h"
#include "Engine/Ui/Text/TextStyle.h"

namespace Ordovan::Engine {

/// Text. Setting what it has already costs nothing.
///
///     auto& name = card.Add<Label>("Name", Placement::Fill(6), "Artillery", TextStyle{.Size = 13, .Bold = true});
///     name.SetColor(Amber);
class Label : public Element {
public:
    explicit Label(std::string text = {}, const TextStyle& style = {});
    ~Label() override;

    void SetText(std::string_view text);
    const std::string& GetText() const { return text_; }
    void SetStyle(const TextStyle& style);
    const TextStyle& Style() const { return style_; }
    void SetColor(Color color);
    void SetFont(Handle<Font> font);
    void SetFontSize(float size);
    void SetAlign(Vector2 align);
    /// Shrinks the text from `largest` down to `smallest` until it fits.
    void SetBestFit(float smallest, float largest);

    /// The size that another text would take on one line (or on its own lines) in this label's style.
    Vector2 Measure(std::string_view text) const;

protected:
    void Draw(Painter& painter) const override;
    float ContentWidth() const override;
    float ContentHeight(float width) const override;

private:
    struct Cache;

    std::string text_;
    TextStyle style_;
    std::unique_ptr<Cache> cache_;
};

}  // namespace Ordovan::Engine
