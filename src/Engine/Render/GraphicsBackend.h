#pragma once

#include "Base/Event.h"
#include "Engine/Render/RenderFrame.h"

namespace Ordovan::Engine {

/// The seam between the renderer and whatever draws. OpenGlBackend draws into the current window;
/// RecordingBackend draws nothing, so that everything above the seam is tested without a window.
class IGraphicsBackend {
public:
    virtual ~IGraphicsBackend() = default;
    /// Takes over what has changed in the meshes, textures and instance sets of the frame, and draws it.
    virtual void Draw(const RenderFrame& frame) = 0;
    /// What was drawn into textures is lost.
    Event<> Renewed;
};

/// Shows a test what would have been drawn.
class RecordingBackend : public IGraphicsBackend {
public:
    void Draw(const RenderFrame& frame) override {
        Frame = &frame;
        ++FrameCount;
    }
    /// The last one; it belongs to the renderer, which writes the next one over it.
    const RenderFrame* Frame = nullptr;
    int FrameCount = 0;
};

}  // namespace Ordovan::Engine
