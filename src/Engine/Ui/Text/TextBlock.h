#pragma once

#include <string_view>

#include "Engine/Ui/Text/FontLibrary.h"
#include "Engine/Ui/Text/TextLines.h"

namespace Ordovan::Engine {

/// A text set into an area: its size chosen, its lines broken, and as many of them as have room.
struct TextBlock {
    SizedFont* Font = nullptr;
    TextLines Text;
    std::size_t ShownLines = 0;
};

/// The area is in pixels, of which one unit of the style has `scale`.
TextBlock Typeset(FontLibrary& fonts, std::string_view text, const TextStyle& style, float scale, Vector2 area);

}  // namespace Ordovan::Engine
