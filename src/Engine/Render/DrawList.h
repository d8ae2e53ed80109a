#pragma once

// What the interface hands to the renderer each frame: triangles in pixels, drawn in order over the world. Pixels
// count from the lower left corner of the drawable area, y up.

#include <cstdint>
#include <vector>

#include "Engine/Math.h"
#include "Engine/Object.h"
#include "Engine/Render/Resources/Texture.h"

namespace Ordovan::Engine {

struct DrawVertex {
    Vector2 Position;
    Vector2 Uv;
    /// 0xAABBGGRR: red is the lowest byte.
    std::uint32_t Color;
};

struct DrawCommand {
    /// None draws plain colours. An R8 texture gives only the alpha, as glyphs need it.
    Handle<Texture> Picture;
    /// Nothing is drawn outside it.
    Rectangle Clip;
    std::uint32_t FirstIndex = 0;
    std::uint32_t IndexCount = 0;
};

struct DrawList {
    std::vector<DrawVertex> Vertices;
    std::vector<std::uint32_t> Indices;
    std::vector<DrawCommand> Commands;
    /// Rises with every change: an unchanged list need not be uploaded again.
    std::uint32_t Revision = 0;
};

}  // namespace Ordovan::Engine
