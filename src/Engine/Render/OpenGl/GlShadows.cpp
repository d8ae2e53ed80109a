#include "Engine/Render/OpenGl/GlShadows.h"

#include <bit>
#include <string>

#include "Engine/Render/OpenGl/FrameBlock.h"
#include "Engine/Render/OpenGl/GlState.h"
#include "Engine/Render/OpenGl/WorldShader.h"

namespace Ordovan::Engine {
namespace {

/// A number for where everything stands that casts a shadow. Cranes that turn and flags that wave don't change it.
std::uint64_t PlacesOfCasters(const RenderFrame& frame) {
    std::uint64_t places = 0;
    const auto add = [&](float part) { places = (places ^ std::bit_cast<std::uint32_t>(part)) * 0x100000001B3; };
    for (const DrawBatch& batch : frame.ShadowCasters) {
        for (std::uint32_t i = 0; i < batch.InstanceCount && !batch.Fixed; ++i) {
            for (const Vector4& row : frame.Instances[batch.FirstInstance + i].Pose.Rows) {
                add(row.w);
            }
        }
    }
    return places;
}

const std::string ShadowVertex = std::string(FrameBlockText) + PoseText + ShadowVertexText;

}  // namespace

GlShadows::GlShadows(GlResources& resources, GlBatches& batches)
    : resources_(resources),
      batches_(batches),
      solid_("", ShadowVertex, ShadowFragmentText, {"baseMap", "bones", "swells"}),
      cutout_("#define CUTOUT\n", ShadowVertex, ShadowFragmentText, {"baseMap", "bones", "swells"}) {}

bool GlShadows::Renew(const RenderFrame& frame) {
    if (frame.Sun.ShadowStrength <= 0) {
        return false;
    }
    const std::uint64_t places = frame.Settings.PicturesPerShadow > 1 ? PlacesOfCasters(frame) : 0;
    const bool isOld = drawn_.Places != places || !Covers(frame);
    if (isOld) {
        drawn_ = {.Sun = frame.Sun, .Target = frame.Target, .Time = frame.Time, .Places = places};
    }
    ++drawn_.Pictures;
    return isOld;
}

bool GlShadows::Covers(const RenderFrame& frame) const {
    // Before and after a break, everything stands elsewhere.
    constexpr float Break = 0.5f;
    // At its rim, the shadow map fades out anyway.
    constexpr float Rim = 0.04f;
    if (drawn_.Pictures >= frame.Settings.PicturesPerShadow || drawn_.Target != frame.Target ||
        drawn_.Sun.ShadowTexels != frame.Sun.ShadowTexels || std::abs(frame.Time - drawn_.Time) > Break) {
        return false;
    }
    const Matrix4 toOld = drawn_.Sun.ToShadowMap * glm::inverse(frame.Sun.ToShadowMap);
    const Vector2 low(toOld * Vector4(0, 0, 0.5f, 1));
    const Vector2 high(toOld * Vector4(1, 1, 0.5f, 1));
    return glm::all(glm::greaterThan(low, Vector2(-Rim))) && glm::all(glm::lessThan(high, Vector2(1 + Rim)));
}

float GlShadows::TexelWidth() const {
    return drawn_.Sun.ShadowWidth / static_cast<float>(std::max(drawn_.Sun.ShadowTexels, 1));
}

void GlShadows::Lay(int texels) {
    texels_ = texels;
    map_ = GlName::Texture();
    BindTexture(ShadowMap, map_.Id());
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, texels, texels, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT,
                 nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
    glBindFramebuffer(GL_FRAMEBUFFER, target_.Id());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, map_.Id(), 0);
    const GLenum none = GL_NONE;
    glDrawBuffers(1, &none);
    glReadBuffer(GL_NONE);
}

void GlShadows::Draw(const RenderFrame& frame) {
    const int texels = frame.Sun.ShadowTexels;
    if (texels_ != texels) {
        Lay(texels);
    }
    // It may still be bound for reading from the last frame.
    BindTexture(ShadowMap, 0);
    glBindFramebuffer(GL_FRAMEBUFFER, target_.Id());
    glViewport(0, 0, texels, texels);
    glDepthMask(GL_TRUE);
    glEnable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    glFrontFace(GL_CW);
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 2);
    solid_.Use();
    for (const DrawBatch& batch : frame.ShadowCasters) {
        const Material& material = *batch.Surface;
        const Texture* picture = material.AlphaCutoff > 0 ? material.BaseMap.Get() : nullptr;
        if (picture) {
            cutout_.Use();
            BindTexture(BaseMap, resources_.Find(*picture));
            cutout_.Set("basePlace", Vector4(material.Tiling, material.Offset));
            cutout_.Set("finish", Vector4(0, 0, 0, material.AlphaCutoff));
        }
        // The sun doesn't see the far side of what is solid.
        SetEnabled(GL_CULL_FACE, !material.TwoSided);
        batches_.Draw(batch, !picture);
        if (picture) {
            solid_.Use();
        }
    }
    glDisable(GL_POLYGON_OFFSET_FILL);
}

}  // namespace Ordovan::Engine
