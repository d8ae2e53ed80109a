#pragma once

#include <vector>

#include "Engine/Render/Components/Drawable.h"
#include "Engine/Render/RenderFrame.h"

namespace Ordovan::Engine {

/// Something without a mesh of its own, whose triangles are made anew for each frame: particles, trails, lines.
class LooseDrawable : public Drawable {
public:
    using Drawable::Drawable;

    /// One frame of its own life; false when there is nothing to draw until it is listed again.
    virtual bool Advance([[maybe_unused]] float seconds) { return true; }
    /// Adds triangles in the world to the frame.
    virtual void AppendTriangles(RenderFrame& frame) const = 0;
    virtual const Material* Paint() const = 0;
    /// Drawn as if it were this much nearer to the camera.
    virtual float Nearer() const { return 0; }

    void Disabled() override;

protected:
    /// From now on it advances and is drawn.
    void List();
};

/// One cross-section of a ribbon.
struct RibbonPoint {
    Vector3 Position;
    float Width;
    Color Tint;
    /// What the ribbon's flat side looks to.
    Vector3 Facing;
};

/// Adds a band through the points, two corners at each.
void AppendRibbon(RenderFrame& frame, const std::vector<RibbonPoint>& points, bool closed = false);

}  // namespace Ordovan::Engine
