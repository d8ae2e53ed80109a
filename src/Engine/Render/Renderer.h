#pragma once

#include "Engine/Render/DrawList.h"
#include "Engine/Render/GraphicsBackend.h"
#include "Engine/Render/RenderSettings.h"

namespace Ordovan::Engine {

class Scene;

/// Draws what the main camera sees: leaves out what is outside the picture, joins equal meshes and materials into one
/// call, sorts, and hands one frame to the backend.
///
///     OpenGlBackend graphics;
///     Renderer renderer(graphics);
///     renderer.Draw(scene, settings, window.Width(), window.Height(), &interfaceTriangles);
class Renderer {
public:
    explicit Renderer(IGraphicsBackend& backend) : backend_(backend) {}

    void Draw(Scene& scene, const RenderSettings& settings, int width, int height, const DrawList* interface = nullptr);

private:
    IGraphicsBackend& backend_;
    /// Kept for its memory.
    RenderFrame frame_;
};

}  // namespace Ordovan::Engine
