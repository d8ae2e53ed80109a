#pragma once

#include <memory>
#include <vector>

#include "Engine/Render/GraphicsBackend.h"

namespace Ordovan::Engine {

/// Draws with OpenGL into the window whose context is current when it is made. Destroy it before the window.
class OpenGlBackend : public IGraphicsBackend {
public:
    OpenGlBackend();
    ~OpenGlBackend() override;

    void Draw(const RenderFrame& frame) override;

    /// What was drawn last: 4 bytes a pixel, rows going up. Ask before the window shows it.
    std::vector<std::uint8_t> ReadPixels() const;
    /// Whether the processor does the work of a missing graphics card: then only low quality is quick enough.
    bool DrawsInSoftware() const;

private:
    /// Begins with the first frame, and anew after the graphics card was away or the machine has slept.
    bool IsAlive();
    void DrawIntoTexture(const RenderFrame& frame);
    void DrawIntoWindow(const RenderFrame& frame);

    struct Parts;
    /// None before the first frame, and while there is no graphics card.
    std::unique_ptr<Parts> parts_;
    int width_ = 0;
    int height_ = 0;
};

}  // namespace Ordovan::Engine
