/*
 * Sets the characters of a text into lines in a single pass. Run decodes them, Append puts each at
 * the pen x_, and Wrap moves the tail of a line that grew too wide to the next one. All lines
 * share one list of glyphs: first_ is where the current line starts in it, and wordStart_ is the
 * place after its last blank. The glyphs point into the SizedFont, which must outlive the result.
 */
#include "Engine/Ui/Text/TextLines.h"

#include <algorithm>

#include "Base/Text.h"

namespace Ordovan::Engine {

namespace {

// Widths travel through the units of a canvas and back.
constexpr float Tolerance = 0.1f;

bool IsBlank(char32_t character) {
    return character == ' ' || character == '\t';
}

char32_t NextCharacter(std::string_view text, std::size_t& offset) {
    const auto character = DecodeUtf8(text, offset);
    if (!character) {
        // Stepping over a byte that can't be decoded keeps Run from meeting it again.
        ++offset;
        return U'\uFFFD';
    }
    return *character == '\t' ? U' ' : *character;
}

class LineBreaker {
public:
    LineBreaker(std::string_view text, SizedFont& font, float width, float tracking)
        : text_(text), font_(font), width_(width), tracking_(tracking * static_cast<float>(font.Pixels())) {
        result_.Glyphs.reserve(text.size());
    }

    TextLines Run() {
        std::size_t offset = 0;
        while (offset < text_.size()) {
            const auto start = static_cast<std::uint32_t>(offset);
            const char32_t character = NextCharacter(text_, offset);
            if (character == '\n') {
                // The line end itself gets no glyph. A text that ends in one has an empty last
                // line, and an empty text has one empty line.
                EndLine(Count());
                x_ = 0;
            } else if (!IsControlCharacter(character)) {
                Append(character, start);
            }
        }
        EndLine(Count());
        return std::move(result_);
    }

private:
    std::uint32_t Count() const { return static_cast<std::uint32_t>(result_.Glyphs.size()); }

    void Append(char32_t character, std::uint32_t offset) {
        auto& glyphs = result_.Glyphs;
        SizedFont::Glyph& shape = font_.Find(character);
        // At the start of a line the glyph before belongs to another line, so it must not pull
        // this one.
        if (Count() > first_) {
            x_ += font_.Kerning(*glyphs.back().Shape, shape);
        }
        glyphs.push_back({&shape, x_, offset});
        x_ += shape.Advance + tracking_;
        // Blanks never cause a wrap but hang over the edge, as EndLine leaves them out of the
        // width.
        if (IsBlank(character)) {
            wordStart_ = Count();
            return;
        }
        // The tracking after the last letter doesn't count. One glyph always stays in the line, so
        // this ends even when the width is less than a letter. It goes round again when the word
        // moved down is still too wide.
        while (x_ - tracking_ > width_ + Tolerance && Count() > first_ + 1) {
            Wrap();
        }
    }

    /// Takes the last word to a new line, or only the last letter when the word fills the line.
    void Wrap() {
        const bool hasBlank = wordStart_ > first_;
        result_.BrokeWord |= !hasBlank;
        // With advances of 10 and a width of 35, "ab cd" overflows at c: the cut is 3, the first
        // line is 20 wide, and c moves from 30 to 0.
        const std::uint32_t cut = hasBlank ? wordStart_ : Count() - 1;
        EndLine(cut);
        const float start = result_.Glyphs[cut].X;
        for (std::uint32_t i = cut; i < Count(); ++i) {
            result_.Glyphs[i].X -= start;
        }
        x_ -= start;
    }

    void EndLine(std::uint32_t end) {
        std::uint32_t last = end;
        // The first byte of a longer UTF-8 sequence is never a blank, so looking at one byte is
        // enough. The blanks stay in the line's count.
        while (last > first_ && IsBlank(static_cast<unsigned char>(text_[result_.Glyphs[last - 1].Offset]))) {
            --last;
        }
        float width = 0;
        if (last > first_) {
            width = result_.Glyphs[last - 1].X + result_.Glyphs[last - 1].Shape->Advance;
        }
        result_.Lines.push_back({first_, end - first_, width});
        first_ = end;
        wordStart_ = end;
    }

    std::string_view text_;
    SizedFont& font_;
    float width_;
    float tracking_;
    TextLines result_;
    float x_ = 0;
    std::uint32_t first_ = 0;
    std::uint32_t wordStart_ = 0;
};

}  // namespace

float TextLines::Width() const {
    float width = 0;
    for (const Line& line : Lines) {
        width = std::max(width, line.Width);
    }
    return width;
}

TextLines BreakLines(std::string_view text, SizedFont& font, float width, float tracking) {
    // An infinite width never overflows, which leaves only the breaks at line ends.
    return LineBreaker(text, font, width, tracking).Run();
}

}  // namespace Ordovan::Engine
