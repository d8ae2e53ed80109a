#pragma once

#include "Engine/Math.h"
#include "Engine/Object.h"
#include "Engine/Render/Resources/Texture.h"

namespace Ordovan::Engine {

/// A texture with the borders that keep their size when an image stretches it. None once the texture is gone.
struct Sprite {
    Handle<Texture> Picture{};
    struct Edges {
        float Left = 0;
        float Bottom = 0;
        float Right = 0;
        float Top = 0;
        bool operator==(const Edges&) const = default;
    };
    /// In pixels of the texture.
    Edges Border{};
    /// The piece of the texture that it is (0 to 1), when many share one.
    Rectangle Part{0, 0, 1, 1};
    /// 100 shows a pixel of the border as one unit of the canvas.
    float PixelsPerUnit = 100;

    /// In pixels of the texture.
    Vector2 Size() const { return Vector2(Picture->Width(), Picture->Height()) * Vector2(Part.Width, Part.Height); }

    explicit operator bool() const { return static_cast<bool>(Picture); }
    bool operator==(const Sprite&) const = default;
};

}  // namespace Ordovan::Engine
