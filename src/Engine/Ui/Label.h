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
    void SetFontSize(float size);
    void SetAlign(Vector2 align);

    /// The size that another text would take on one line (or on its own lines) in this label's style.
    Vector2 Measure(std::string_view text) const;

    /// Where the character at a byte of the text starts: a box without width, as high as its line.
    Rectangle CaretAt(std::size_t offset) const;
    /// The byte whose character starts nearest to a point, in the line there.
    std::size_t OffsetAt(Vector2 point) const;

protected:
    void Draw(Painter& painter) const override;
    float ContentWidth() const override;
    float ContentHeight(float width) const override;

private:
    /// The text as it was set last, and for which pixels.
    struct Setting;
    const Setting& Set(float scale) const;
    /// The upper edge of the first line, in pixels.
    static float TopOf(const Setting& setting, const TextStyle& style);
    void Changed();

    std::string text_;
    TextStyle style_;
    std::unique_ptr<Setting> setting_;
};

}  // namespace Ordovan::Engine
