#pragma once

#include <vector>

#include "Engine/Render/OpenGl/GlProgram.h"
#include "Engine/Render/RenderFrame.h"

namespace Ordovan::Engine {

/// In pixels: of what the world is drawn into, which may be less than the window.
glm::ivec2 SizeOfWorld(const RenderFrame& frame);

/// Where the world is drawn before it reaches the window, and the way from there: bloom, shade in the corners,
/// developing, smooth edges. Without any of that the world goes straight to the window.
class GlPicture {
public:
    /// A picture on the card that can be drawn into and then read.
    struct Layer {
        GlName Texture;
        GlName Target;
        int Width = 0;
        int Height = 0;
    };

    GlPicture();

    /// Binds a layer with a quarter of the pixels. That is enough for ground, which fills most of the picture, takes
    /// longest and has no edges.
    const Layer& BeginGround(const RenderFrame& frame);

    /// Binds what the world is to be drawn into; true when it can only hold what a screen shows.
    bool Begin(const RenderFrame& frame, GLuint window);
    /// Brings the picture into the window.
    void Finish(const RenderFrame& frame, const Look& look);

private:
    struct Shape {
        int Width = 0;
        int Height = 0;
        bool Bright = false;
        int Samples = 0;
        bool operator==(const Shape&) const = default;
    };

    void Rebuild(const Shape& shape);
    static void Lay(Layer& layer, int width, int height, GLint format);
    /// Gives the layer that was laid last a depth.
    static GlName Deepen(const Layer& layer);
    void DrawOcclusion(const RenderFrame& frame);
    void DrawBloom();
    void Cover(const GlProgram& program, GLuint target, int width, int height);

    bool canDrawBrightly_;
    GLuint window_ = 0;
    bool direct_ = false;
    Shape shape_;
    /// Whether the card has taken several samples a pixel.
    bool isSampled_ = false;
    GlName sampledColor_;
    GlName sampledDepth_;
    GlName sampledTarget_ = GlName::Framebuffer();
    Layer ground_;
    GlName groundDepth_;
    Layer world_;
    GlName depth_;
    Layer developed_;
    Layer occlusion_;
    std::vector<Layer> bloom_;
    GlName layout_ = GlName::VertexArray();

    GlProgram brighten_;
    GlProgram shrink_;
    GlProgram grow_;
    GlProgram occlude_;
    GlProgram smooth_;
    GlProgram smoothQuickly_;
    GlProgram copy_;
    /// Programs with neither bloom nor occlusion, with bloom, with occlusion, and with both.
    std::vector<GlProgram> finish_;
};

}  // namespace Ordovan::Engine
