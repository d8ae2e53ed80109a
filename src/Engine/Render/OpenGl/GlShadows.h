#pragma once

#include "Engine/Render/OpenGl/GlBatches.h"
#include "Engine/Render/OpenGl/GlProgram.h"

namespace Ordovan::Engine {

/// The map of what the sun shines on. Where that is allowed, one map serves for several pictures.
class GlShadows {
public:
    GlShadows(GlResources& resources, GlBatches& batches);

    /// Counts the frame. True when it needs a new map: Draw makes that once the frame's facts are on the card.
    bool Renew(const RenderFrame& frame);
    void Draw(const RenderFrame& frame);

    GLuint Map() const { return map_.Id(); }
    /// The sun for which the map was drawn.
    const SunFacts& Sun() const { return drawn_.Sun; }
    /// How much land a texel of the map covers.
    float TexelWidth() const;

private:
    /// What the map was drawn for, and how many pictures have used it since.
    struct Drawn {
        SunFacts Sun{};
        const Texture* Target = nullptr;
        float Time = 0;
        int Pictures = 0;
        /// Where what casts shadows stood: as soon as that moves, it takes its shadow along.
        std::uint64_t Places = 0;
    };

    /// Whether the map still serves for this frame, if nothing has moved.
    bool Covers(const RenderFrame& frame) const;
    void Lay(int texels);

    GlResources& resources_;
    GlBatches& batches_;
    GlName map_;
    GlName target_ = GlName::Framebuffer();
    int texels_ = 0;
    Drawn drawn_;
    GlProgram solid_;
    GlProgram cutout_;
};

}  // namespace Ordovan::Engine
