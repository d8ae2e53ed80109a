#pragma once

#include "Engine/Math.h"
#include "Engine/Object.h"
#include "Engine/Ui/Placement.h"

namespace Ordovan::Engine {

class Font;

/// How a text looks and what it does when room runs out.
struct TextStyle {
    /// None is the built-in font.
    Handle<Engine::Font> Font{};
    /// In units of the canvas, or in pixels for the immediate layer.
    float Size = 14;
    bool Bold = false;
    bool Italic = false;
    /// Room between letters, as a share of the size: headings in capitals read better with some.
    float Tracking = 0;
    Engine::Color Color{};
    Vector2 Align = Anchor::Left;
    /// Breaks lines at the width; else they run over it.
    bool Wrap = true;
    /// Leaves out lines below the height; else they run over it.
    bool Truncate = true;
    /// Above 0, the text shrinks from `Size` down to this until it fits.
    float SmallestSize = 0;
    Engine::Color Shadow{0, 0, 0, 0};
    Vector2 ShadowOffset{1, -1};

    bool operator==(const TextStyle&) const = default;
};

}  // namespace Ordovan::Engine
