/*
 * Shows text and answers where its characters stand. Set keeps the typeset block and makes it anew
 * only for another scale or size, and Draw, CaretAt and OffsetAt read that same block, so that
 * carets fit the drawn glyphs. Changed must follow a new text or a style that alters the lines;
 * colour and alignment count only when glyphs are placed, and so just redraw. Blocks are in
 * pixels, while callers give and get units.
 */
#include "Engine/Ui/Label.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <span>

#include "Engine/Ui/Canvas.h"
#include "Engine/Ui/Painter.h"
#include "Engine/Ui/UserInterface.h"

namespace Ordovan::Engine {

struct Label::Setting {
    Vector2 Pixels{-1};
    float Scale = 0;
    TextBlock Block;
};

Label::Label(std::string text, const TextStyle& style)
    : text_(std::move(text)), style_(style), setting_(std::make_unique<Setting>()) {}

Label::~Label() = default;

void Label::Changed() {
    // No scale that is drawn equals 0, so the next Set has to typeset again.
    setting_->Scale = 0;
    Redraw();
    Remeasure();
}

void Label::SetText(std::string_view text) {
    if (text_ != text) {
        text_ = text;
        Changed();
    }
}

void Label::SetStyle(const TextStyle& style) {
    if (style_ != style) {
        style_ = style;
        Changed();
    }
}

void Label::SetColor(Color color) {
    if (style_.Color != color) {
        style_.Color = color;
        Redraw();
    }
}

void Label::SetFontSize(float size) {
    TextStyle style = style_;
    style.Size = size;
    SetStyle(style);
}

void Label::SetAlign(Vector2 align) {
    if (style_.Align != align) {
        style_.Align = align;
        Redraw();
    }
}

const Label::Setting& Label::Set(float scale) const {
    const Vector2 pixels = Size() * scale;
    if (setting_->Scale != scale || setting_->Pixels != pixels) {
        *setting_ = {pixels, scale, Typeset(Ui().Fonts(), text_, style_, scale, pixels)};
    }
    return *setting_;
}

void Label::Draw(Painter& painter) const {
    const Vector2 size = Size();
    // A scale of 0 must not reach Set, where it marks a stale block.
    if (!text_.empty() && painter.Scale() > 0) {
        painter.Text({0, 0, size.x, size.y}, Set(painter.Scale()).Block, style_);
    }
}

Vector2 Label::Measure(std::string_view text) const {
    const float scale = Root().Scale();
    SizedFont& font = Ui().Fonts().At(style_, style_.Size * scale);
    const TextLines lines = BreakLines(text, font, std::numeric_limits<float>::infinity(), style_.Tracking);
    return Vector2(lines.Width(), lines.Height(font)) / scale;
}

float Label::ContentWidth() const {
    return Measure(text_).x;
}

float Label::ContentHeight(float width) const {
    const float scale = Root().Scale();
    SizedFont& font = Ui().Fonts().At(style_, style_.Size * scale);
    const float room = style_.Wrap ? width * scale : std::numeric_limits<float>::infinity();
    return BreakLines(text_, font, room, style_.Tracking).Height(font) / scale;
}

float Label::TopOf(const Setting& setting, const TextStyle& style) {
    const float height = setting.Block.Font->LineHeight() * static_cast<float>(setting.Block.ShownLines);
    // With y upwards, 100 pixels for 40 of text put the top at 40, 70 or 100 for an alignment of
    // 0, 0.5 or 1. Painter::Glyphs uses the same formula, and the two must stay alike.
    return std::round(style.Align.y * (setting.Pixels.y - height) + height);
}

Rectangle Label::CaretAt(std::size_t offset) const {
    const Setting& setting = Set(Root().Scale());
    const TextLines& text = setting.Block.Text;
    std::size_t row = 0;
    // An offset at which a wrapped line starts belongs to that line, not to the end of the one
    // before.
    while (row + 1 < text.Lines.size() && text.Lines[row + 1].Count > 0 &&
           text.Glyphs[text.Lines[row + 1].First].Offset <= offset) {
        ++row;
    }
    const TextLines::Line& line = text.Lines[row];
    float x = 0;
    for (const TextLines::Glyph& glyph : std::span(text.Glyphs).subspan(line.First, line.Count)) {
        if (glyph.Offset >= offset) {
            x = glyph.X;
            break;
        }
        x = glyph.X + glyph.Shape->Advance;
    }
    x += std::round(style_.Align.x * (setting.Pixels.x - line.Width));
    const float height = setting.Block.Font->LineHeight();
    const float y = TopOf(setting, style_) - height * static_cast<float>(row + 1);
    return {x / setting.Scale, y / setting.Scale, 0, height / setting.Scale};
}

std::size_t Label::OffsetAt(Vector2 point) const {
    const Setting& setting = Set(Root().Scale());
    const TextLines& text = setting.Block.Text;
    const float fromTop = (TopOf(setting, style_) - point.y * setting.Scale) / setting.Block.Font->LineHeight();
    const auto last = static_cast<float>(text.Lines.size() - 1);
    const TextLines::Line& line = text.Lines[static_cast<std::size_t>(std::clamp(std::floor(fromTop), 0.0f, last))];

    std::size_t nearest = text_.size();
    const bool isLast = &line == &text.Lines.back();
    // The end of the text competes by distance only on the last line; elsewhere the first glyph
    // looked at replaces it.
    float distance = isLast ? std::abs(CaretAt(nearest).X - point.x) : std::numeric_limits<float>::infinity();
    for (const TextLines::Glyph& glyph : std::span(text.Glyphs).subspan(line.First, line.Count)) {
        // CaretAt asks Set for the same scale and size, so the block that `line` points into stays
        // in place.
        const float other = std::abs(CaretAt(glyph.Offset).X - point.x);
        if (other < distance) {
            distance = other;
            nearest = glyph.Offset;
        }
    }
    return nearest;
}

}  // namespace Ordovan::Engine
