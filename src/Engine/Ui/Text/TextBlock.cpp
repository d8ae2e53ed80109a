#include "Engine/Ui/Text/TextBlock.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Ordovan::Engine {

namespace {

// Areas are planned in units for a line of just this height: half a pixel too little must not hide it.
constexpr float Tolerance = 1;

bool Fits(const TextBlock& block, Vector2 area) {
    return !block.Text.BrokeWord && block.Text.Width() <= area.x + Tolerance &&
           block.Text.Height(*block.Font) <= area.y + Tolerance;
}

}  // namespace

TextBlock Typeset(FontLibrary& fonts, std::string_view text, const TextStyle& style, float scale, Vector2 area) {
    const float lineWidth = style.Wrap ? area.x : std::numeric_limits<float>::infinity();
    const auto setAt = [&](float pixels) {
        TextBlock block{&fonts.At(style, pixels), {}};
        block.Text = BreakLines(text, *block.Font, lineWidth, style.Tracking);
        return block;
    };

    TextBlock block = setAt(style.Size * scale);
    if (style.SmallestSize > 0 && !Fits(block, area)) {
        int smallest = std::max(1, static_cast<int>(std::lround(style.SmallestSize * scale)));
        int tooLarge = block.Font->Pixels();
        while (smallest + 1 < tooLarge) {
            const int middle = (smallest + tooLarge) / 2;
            (Fits(setAt(static_cast<float>(middle)), area) ? smallest : tooLarge) = middle;
        }
        block = setAt(static_cast<float>(std::min(smallest, block.Font->Pixels())));
    }

    block.ShownLines = block.Text.Lines.size();
    if (style.Truncate) {
        // The first line always shows: a label that is a little too low is still read.
        const auto room = static_cast<std::size_t>(std::max(1.0f, (area.y + Tolerance) / block.Font->LineHeight()));
        block.ShownLines = std::min(block.ShownLines, room);
    }
    return block;
}

}  // namespace Ordovan::Engine
