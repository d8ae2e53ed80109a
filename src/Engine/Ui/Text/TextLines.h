#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "Engine/Ui/Text/SizedFont.h"

namespace Ordovan::Engine {

/// A text broken into lines, measured in pixels.
struct TextLines {
    struct Glyph {
        SizedFont::Glyph* Shape;
        /// Distance from the start of the line.
        float X;
        /// The byte of the text that it stands for.
        std::uint32_t Offset;
    };
    struct Line {
        std::uint32_t First;
        std::uint32_t Count;
        /// Without the blanks at its end.
        float Width;
    };

    std::vector<Glyph> Glyphs;
    std::vector<Line> Lines;
    /// A word was too long for a line of its own.
    bool BrokeWord = false;

    float Width() const;
    float Height(const SizedFont& font) const { return font.LineHeight() * static_cast<float>(Lines.size()); }
};

/// Breaks at line ends and, where a line would grow wider than `width`, after a blank.
/// `tracking` is as TextStyle has it.
TextLines BreakLines(std::string_view text, SizedFont& font, float width, float tracking = 0);

}  // namespace Ordovan::Engine
