#pragma once

#include <map>

#include "Engine/Render/OpenGl/FrameBlock.h"
#include "Engine/Render/OpenGl/GlShadows.h"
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
    /// The program for a material with these `traits`, bits of what it asks for. Compiled when it is first needed.
    const GlProgram& ProgramFor(std::uint32_t traits);

    GlResources& resources_;
    GlBatches batches_{resources_};
    GlShadows shadows_{resources_, batches_};
    LampGrid grid_;
    PoolMap pools_;
    /// How much land a texel of `pools_` covers; 0 while there are no pools.
    float poolTexel_ = 0;
    GlName frameBlock_ = GlName::Buffer();
    GlName emptyLayout_ = GlName::VertexArray();
    GlName bones_ = GlName::Texture();
    GlName lampCells_ = GlName::Texture();
    GlName lampFacts_ = GlName::Texture();
    GlName poolMap_ = GlName::Texture();
    std::map<std::uint32_t, GlProgram> programs_;
    GlProgram laidGround_;
    GlProgram sky_;
    GlProgram developedSky_;
};

}  // namespace Ordovan::Engine
