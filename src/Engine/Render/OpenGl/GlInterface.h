#pragma once

#include "Engine/Render/DrawList.h"
#include "Engine/Render/OpenGl/GlProgram.h"
#include "Engine/Render/OpenGl/GlResources.h"

namespace Ordovan::Engine {

/// Draws the triangles of the interface over the finished picture.
class GlInterface {
public:
    explicit GlInterface(GlResources& resources);
    void Draw(const DrawList& list, int width, int height);

private:
    GlResources& resources_;
    /// What the card holds.
    const DrawList* uploaded_ = nullptr;
    std::uint32_t revision_ = 0;
    GlName layout_ = GlName::VertexArray();
    GlName vertices_ = GlName::Buffer();
    GlName indices_ = GlName::Buffer();
    GlProgram program_;
};

}  // namespace Ordovan::Engine
