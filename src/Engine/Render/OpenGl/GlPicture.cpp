/*
 * Provides the targets that a frame is drawn into and turns them into the picture in the window.
 * Begin picks the window itself or an offscreen layer, rebuilding the layers when their shape
 * changes. Once the scene is drawn, Finish resolves samples, adds occlusion and bloom, develops
 * the colours and smooths edges, as far as the settings ask. It relies on what the last Begin
 * chose. Many steps act on the framebuffer or program that the step before left bound, so their
 * order matters.
 */
#include "Engine/Render/OpenGl/GlPicture.h"

#include <string>

#include "Engine/Render/OpenGl/FrameBlock.h"
#include "Engine/Render/OpenGl/GlState.h"
#include "Engine/Render/OpenGl/PictureShaders.h"

namespace Ordovan::Engine {

namespace {

constexpr int SamplesPerPixel = 4;
constexpr std::size_t BloomSteps = 5;

void TakeTexture(GLuint texture, int width, int height, GLint format, GLenum channels, GLenum type, GLint filter) {
    BindTexture(0, texture);
    // Without pixels, this only reserves storage. There are no smaller levels, so the filter must
    // be one that needs none, or the texture would be incomplete.
    glTexImage2D(GL_TEXTURE_2D, 0, format, width, height, 0, channels, type, nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

/// Phones may lack it: their pictures then have no colours above white, and so no bloom.
bool CanDrawBrightly() {
    return epoxy_is_desktop_gl() || epoxy_has_gl_extension("GL_EXT_color_buffer_float") ||
           epoxy_has_gl_extension("GL_EXT_color_buffer_half_float");
}

Vector2 PixelOf(int width, int height) {
    return {1.0f / static_cast<float>(width), 1.0f / static_cast<float>(height)};
}

}  // namespace

glm::ivec2 SizeOfWorld(const RenderFrame& frame) {
    const float scale = std::clamp(frame.Settings.Scale, 0.25f, 2.0f);
    // 1920 by 1080 at a scale of 0.5 gives 960 by 540; a window without height still gives 1, as a
    // texture needs a size to be drawn into.
    return glm::max(glm::ivec2(glm::round(Vector2(frame.Width, frame.Height) * scale)), 1);
}

GlPicture::GlPicture()
    : canDrawBrightly_(CanDrawBrightly()),
      brighten_("#define BRIGHT_ONLY\n", CoverVertexText, ShrinkFragmentText, {"picture"}),
      shrink_("", CoverVertexText, ShrinkFragmentText, {"picture"}),
      grow_("", CoverVertexText, GrowFragmentText, {"picture"}),
      occlude_("", CoverVertexText, OcclusionFragmentText, {"depths"}),
      smooth_("", CoverVertexText, SmoothFragmentText, {"picture"}),
      smoothQuickly_("", CoverVertexText, QuickSmoothFragmentText, {"picture"}),
      copy_("", CoverVertexText, CopyFragmentText, {"picture"}) {
    const std::string finish = std::string(FrameBlockText) + FinishFragmentText;
    // The order follows the index that Finish computes: bloom counts 1 and occlusion 2.
    for (const char* defines : {"", "#define BLOOM\n", "#define OCCLUSION\n", "#define BLOOM\n#define OCCLUSION\n"}) {
        finish_.emplace_back(defines, CoverVertexText, finish,
                             std::initializer_list<const char*>{"picture", "bloom", "occlusion"});
    }
}

const GlPicture::Layer& GlPicture::BeginGround(const RenderFrame& frame) {
    // Half the world, rounded up: 1281 becomes 641, and 1 stays 1.
    const glm::ivec2 size = (SizeOfWorld(frame) + 1) / 2;
    if (ground_.Width != size.x || ground_.Height != size.y) {
        Lay(ground_, size.x, size.y, GL_RGBA8);
        groundDepth_ = Deepen(ground_);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, ground_.Target.Id());
    glViewport(0, 0, size.x, size.y);
    return ground_;
}

// Returns true when Finish will at most copy or smooth, so that nothing develops the colours after
// the scene is drawn.
bool GlPicture::Begin(const RenderFrame& frame, GLuint window) {
    const RenderSettings& settings = frame.Settings;
    const glm::ivec2 size = SizeOfWorld(frame);
    const Shape wanted{.Width = size.x,
                       .Height = size.y,
                       .Bright = settings.HighDynamicRange && canDrawBrightly_,
                       .Samples = settings.Smoothing == AntiAliasing::Fine ? SamplesPerPixel : 0};
    window_ = window;
    // The window is drawn into at once only if no later pass is needed, be it for developing,
    // smoothing or scaling.
    direct_ =
        !wanted.Bright && settings.Smoothing == AntiAliasing::None && size == glm::ivec2(frame.Width, frame.Height);
    if (direct_) {
        glBindFramebuffer(GL_FRAMEBUFFER, window_);
    } else {
        if (shape_ != wanted) {
            Rebuild(wanted);
        }
        glBindFramebuffer(GL_FRAMEBUFFER, isSampled_ ? sampledTarget_.Id() : world_.Target.Id());
    }
    glViewport(0, 0, wanted.Width, wanted.Height);
    return !wanted.Bright;
}

void GlPicture::Lay(Layer& layer, int width, int height, GLint format) {
    const bool bright = format == GL_RGBA16F;
    layer = {GlName::Texture(), GlName::Framebuffer(), width, height};
    TakeTexture(layer.Texture.Id(), width, height, format, GL_RGBA, bright ? GL_HALF_FLOAT : GL_UNSIGNED_BYTE,
                GL_LINEAR);
    glBindFramebuffer(GL_FRAMEBUFFER, layer.Target.Id());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, layer.Texture.Id(), 0);
}

// Attaches to whatever framebuffer is bound, so it must directly follow Lay for the same layer.
GlName GlPicture::Deepen(const Layer& layer) {
    GlName depth = GlName::Texture();
    TakeTexture(depth.Id(), layer.Width, layer.Height, GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT,
                GL_NEAREST);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth.Id(), 0);
    return depth;
}

void GlPicture::Rebuild(const Shape& shape) {
    shape_ = shape;
    const auto [width, height, bright, samples] = shape;
    const GLint format = bright ? GL_RGBA16F : GL_RGBA8;
    Lay(world_, width, height, format);
    depth_ = Deepen(world_);
    Lay(developed_, width, height, GL_RGBA8);
    Lay(occlusion_, std::max(1, width / 2), std::max(1, height / 2), GL_RGBA8);
    bloom_.clear();
    // 1280 by 720 gives five layers, from 640 by 360 to 40 by 22; 160 by 90 stops after four, at
    // 10 by 5. A world below 10 in either direction gets none.
    for (int w = width / 2, h = height / 2; bloom_.size() < BloomSteps && w > 4 && h > 4; w /= 2, h /= 2) {
        Lay(bloom_.emplace_back(), w, h, format);
    }
    if (samples > 0) {
        const auto attach = [&](GlName& part, GLenum stored, GLenum place) {
            part = GlName::Renderbuffer();
            glBindRenderbuffer(GL_RENDERBUFFER, part.Id());
            glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, stored, width, height);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, part.Id());
        };
        // Stays bound to the end, since the check below asks about the bound framebuffer.
        glBindFramebuffer(GL_FRAMEBUFFER, sampledTarget_.Id());
        // Colour and depth are stored as in the world layer, because the blit in Finish needs
        // matching formats.
        attach(sampledColor_, format, GL_COLOR_ATTACHMENT0);
        attach(sampledDepth_, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    }
    // Cards of virtual machines may refuse more than one sample a pixel.
    isSampled_ = samples > 0 && glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
}

void GlPicture::Cover(const GlProgram& program, GLuint target, int width, int height) {
    program.Use();
    glBindFramebuffer(GL_FRAMEBUFFER, target);
    glViewport(0, 0, width, height);
    glBindVertexArray(layout_.Id());
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

void GlPicture::DrawOcclusion(const RenderFrame& frame) {
    const Matrix4& projection = frame.View.Projection;
    // Undoes a projection that puts z itself into w: depth -1 lies where z * [2][2] + [3][2] = -z.
    // With [2][2] = 2 and [3][2] = -3, near is 3 / 3 = 1 and far is 3 / 1 = 3.
    const float near = -projection[3][2] / (projection[2][2] + 1);
    const float far = -projection[3][2] / (projection[2][2] - 1);
    BindTexture(0, depth_.Id());
    occlude_.Use();
    // For such a lens, the last two are half the width and height of the view at distance 1.
    occlude_.Set("lens", Vector4(near, far, 1 / projection[0][0], 1 / projection[1][1]));
    Cover(occlude_, occlusion_.Target.Id(), occlusion_.Width, occlusion_.Height);
}

void GlPicture::DrawBloom() {
    const Layer* from = &world_;
    for (const Layer& to : bloom_) {
        const GlProgram& program = from == &world_ ? brighten_ : shrink_;
        BindTexture(0, from->Texture.Id());
        program.Use();
        program.Set("pixel", PixelOf(from->Width, from->Height));
        Cover(program, to.Target.Id(), to.Width, to.Height);
        from = &to;
    }
    // Added, so that each larger layer keeps its own light and gains that of the smaller one.
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE);
    // Five layers run through steps 4, 3, 2 and 1, so all light ends in the first; with one layer
    // or none the body is skipped.
    for (std::size_t step = bloom_.size(); step-- > 1;) {
        const Layer& small = bloom_[step];
        const Layer& large = bloom_[step - 1];
        BindTexture(0, small.Texture.Id());
        grow_.Use();
        grow_.Set("pixel", PixelOf(small.Width, small.Height));
        Cover(grow_, large.Target.Id(), large.Width, large.Height);
    }
    glDisable(GL_BLEND);
}

void GlPicture::Finish(const RenderFrame& frame, const Look& look) {
    if (direct_) {
        return;
    }
    const auto [width, height, bright, samples] = shape_;
    const bool occludes = bright && frame.Settings.Quality == RenderQuality::High;
    if (isSampled_) {
        // The samples sit in renderbuffers, which the later passes cannot read as textures, so
        // they are resolved into the world layer. Depth is copied only when occlusion reads it.
        glBindFramebuffer(GL_READ_FRAMEBUFFER, sampledTarget_.Id());
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, world_.Target.Id());
        glBlitFramebuffer(0, 0, width, height, 0, 0, width, height,
                          GL_COLOR_BUFFER_BIT | (occludes ? GL_DEPTH_BUFFER_BIT : 0), GL_NEAREST);
    }
    const Layer* finished = &world_;
    // If the card refused the samples, AntiAliasing::Fine is smoothed by a shader instead.
    const bool smooths = frame.Settings.Smoothing != AntiAliasing::None && !isSampled_;
    if (bright) {
        const bool blooms = *look.Bloom > 0 && !bloom_.empty();
        if (occludes) {
            DrawOcclusion(frame);
        }
        if (blooms) {
            DrawBloom();
        }
        const GlProgram& program = finish_[(blooms ? 1 : 0) + (occludes ? 2 : 0)];
        program.Use();
        program.Set("occlusionPixel", PixelOf(occlusion_.Width, occlusion_.Height));
        BindTexture(0, world_.Texture.Id());
        BindTexture(1, blooms ? bloom_.front().Texture.Id() : 0);
        BindTexture(2, occlusion_.Texture.Id());
        // Without smoothing, developing goes straight to the window and scales on the way;
        // otherwise it keeps the world's size, and the smoothing pass does the scaling.
        if (!smooths) {
            Cover(program, window_, frame.Width, frame.Height);
            return;
        }
        Cover(program, developed_.Target.Id(), width, height);
        finished = &developed_;
    }
    const bool isQuick = frame.Settings.Quality == RenderQuality::Low;
    const GlProgram& last = !smooths ? copy_ : isQuick ? smoothQuickly_ : smooth_;
    last.Use();
    // A pixel of the source, not of the window, which may be larger or smaller.
    last.Set("pixel", PixelOf(width, height));
    BindTexture(0, finished->Texture.Id());
    Cover(last, window_, frame.Width, frame.Height);
}

}  // namespace Ordovan::Engine
