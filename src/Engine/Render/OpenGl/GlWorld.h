#pragma once

#include <map>

#include "Engine/Render/OpenGl/FrameBlock.h"
#include "Engine/Render/OpenGl/GlProgram.h"
#include "Engine/Render/OpenGl/GlResources.h"
#include "Engine/Render/OpenGl/LampGrid.h"
#include "Engine/Render/OpenGl/PoolMap.h"

namespace Ordovan::Engine {

/// Draws the shadow map and then the world into whatever framebuffer is bound.
class GlWorld {
public:
    explicit GlWorld(GlResources& resources);

    /// Takes over the frame's instances, triangles, light and shadows.
    void Prepare(const RenderFrame& frame, const Look& look);
    /// Only the land and the sky, developed, in a picture of this `size`.
    void DrawGround(const RenderFrame& frame, const Vector2& size);
    /// `develops`: turns light into a screen's colours at once, for targets that can't hold more than those.
    /// With a picture of the `ground`, that is only laid below the rest.
    void Draw(const RenderFrame& frame, bool develops, GLuint ground = 0);

private:
    void WriteFrameBlock(const RenderFrame& frame, const Look& look);
    void WriteBones(const RenderFrame& frame);
    void WriteLamps(const RenderFrame& frame);
    void WritePools(const RenderFrame& frame);
    /// Whether the shadow map of an earlier frame still serves for this one.
    bool SharesShadows(const RenderFrame& frame) const;
    void DrawShadowMap(const RenderFrame& frame);
    void Begin(const RenderFrame& frame, const Vector2& size);
    /// Nothing is drawn in these parts of the window, as if something stood before the eye.
    void LeaveOut(const std::vector<Rectangle>& areas, const Vector2& scale);
    void LayGround(const RenderFrame& frame, const DrawBatch& batch, GLuint picture);
    void DrawBatches(const RenderFrame& frame, const std::vector<DrawBatch>& batches, bool develops, GLuint ground);
    void DrawSky(const RenderFrame& frame, bool develops);
    void SetUp(const RenderFrame& frame, const DrawBatch& batch, bool develops);
    /// Maps of fine detail go to the card only when the surface is drawn `detailed`.
    void SetSurface(const GlProgram& program, const Material& material, bool detailed);
    void SetSoils(const GlProgram& program, const Material& material);
    /// `shapeOnly` when the shader reads nothing but positions.
    void Issue(const DrawBatch& batch, bool shapeOnly = false);
    /// The program for a material with these `traits`, bits of what it asks for. Compiled when it is first needed.
    const GlProgram& ProgramFor(std::uint32_t traits);

    GlResources& resources_;
    LampGrid grid_;
    PoolMap pools_;
    /// How much land a texel of `pools_` covers; 0 while there are no pools.
    float poolTexel_ = 0;
    GlName frameBlock_ = GlName::Buffer();
    GlName instances_ = GlName::Buffer();
    GlName looseLayout_ = GlName::VertexArray();
    GlName looseVertices_ = GlName::Buffer();
    GlName looseIndices_ = GlName::Buffer();
    GlName emptyLayout_ = GlName::VertexArray();
    GlName shadowMap_;
    GlName shadowTarget_ = GlName::Framebuffer();
    int shadowTexels_ = 0;
    /// What the shadow map was drawn for, and how many frames have used it since.
    struct Shadows {
        SunFacts Sun{};
        const Texture* Target = nullptr;
        float Time = 0;
        int Pictures = 0;
        /// Where what casts them stood: as soon as that moves, it takes its shadow along.
        std::uint64_t Places = 0;
    };
    Shadows shadows_;
    GlName bones_ = GlName::Texture();
    GlName lampCells_ = GlName::Texture();
    GlName lampFacts_ = GlName::Texture();
    GlName poolMap_ = GlName::Texture();
    std::map<std::uint32_t, GlProgram> programs_;
    GlProgram shadow_;
    GlProgram cutoutShadow_;
    GlProgram laidGround_;
    GlProgram sky_;
    GlProgram developedSky_;
};

}  // namespace Ordovan::Engine
