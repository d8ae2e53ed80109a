#pragma once

#include "Engine/Render/OpenGl/GlResources.h"

namespace Ordovan::Engine {

/// Has the batches of a frame drawn, by whatever program is in use.
class GlBatches {
public:
    explicit GlBatches(GlResources& resources);

    /// Takes over the frame's instances and triangles.
    void Write(const RenderFrame& frame);
    /// `shapeOnly` when the shader reads nothing but positions.
    void Draw(const DrawBatch& batch, bool shapeOnly = false);

private:
    GlResources& resources_;
    GlName instances_ = GlName::Buffer();
    GlName looseLayout_ = GlName::VertexArray();
    GlName looseVertices_ = GlName::Buffer();
    GlName looseIndices_ = GlName::Buffer();
};

}  // namespace Ordovan::Engine
