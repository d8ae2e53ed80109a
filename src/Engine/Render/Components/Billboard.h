#pragma once

#include "Engine/Render/RenderFrame.h"

namespace Ordovan::Engine {

/// A picture that turns toward the camera, as particles do.
struct Billboard {
    Vector3 Center;
    /// Its unit axes, and how far it reaches along each.
    Vector3 X;
    Vector3 Y;
    float HalfX;
    float HalfY;
    /// Corner and width of its picture on the sheet.
    Vector2 Picture;
    float Cell;
    std::uint32_t Color;
};

/// Added to the picture of a billow of smoke. `heat` goes up to 2, with 1 for white; `worn` is 0 where it is whole and
/// 1 where nothing is left.
inline Vector2 StateOfSmoke(float heat, float worn) {
    const auto step = [](float value) { return 2 * std::floor(std::clamp(value, 0.0f, 2.0f) * 64 + 0.5f); };
    return {step(heat), step(worn)};
}

/// Takes the room of four vertices, the first of which has the number `first`, and six indices.
inline void WriteBillboard(MeshVertex* corner, std::uint32_t* index, std::uint32_t first, const Billboard& board) {
    const auto& [center, x, y, halfX, halfY, picture, cell, color] = board;
    const Vector3 alongX = x * halfX;
    const Vector3 alongY = y * halfY;
    // The normal leads from the middle outward, half a unit at most: so the card knows a particle that faces the
    // camera, and lights it like a ball.
    const Vector3 sum = (x + y) * 0.5f;
    const Vector3 difference = (x - y) * 0.5f;
    corner[0] = {center - alongX - alongY, -sum, picture, color};
    corner[1] = {center - alongX + alongY, -difference, picture + Vector2(0, cell), color};
    corner[2] = {center + alongX + alongY, sum, picture + cell, color};
    corner[3] = {center + alongX - alongY, difference, picture + Vector2(cell, 0), color};
    for (const std::uint32_t step : {0, 1, 2, 0, 2, 3}) {
        *index++ = first + step;
    }
}

/// Puts the billboards among these loose triangles in order, from far to near.
void SortBillboards(RenderFrame& frame, const LoosePart& part);

}  // namespace Ordovan::Engine
