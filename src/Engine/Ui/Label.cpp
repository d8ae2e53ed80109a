#include "Engine/Ui/Label.h"

#include <cmath>
#include <limits>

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

float Label::CaretAt(std::size_t offset) const {
    const Setting& setting = Set(Root().Scale());
    const TextLines::Line& line = setting.Block.Text.Lines.front();
    const std::span<const TextLines::Glyph> glyphs(setting.Block.Text.Glyphs.data() + line.First, line.Count);
    float x = 0;
    for (const TextLines::Glyph& glyph : glyphs) {
        if (glyph.Offset >= offset) {
            x = glyph.X;
            break;
        }
        x = glyph.X + glyph.Shape->Advance;
    }
    return (std::round(style_.Align.x * (setting.Pixels.x - line.Width)) + x) / setting.Scale;
}

std::size_t Label::OffsetAt(float x) const {
    std::size_t nearest = text_.size();
    float distance = std::abs(CaretAt(nearest) - x);
    for (const TextLines::Glyph& glyph : Set(Root().Scale()).Block.Text.Glyphs) {
        const float other = std::abs(CaretAt(glyph.Offset) - x);
        if (other < distance) {
            distance = other;
            nearest = glyph.Offset;
        }
    }
    return nearest;
}

}  // namespace Ordovan::Engine
