#include "Engine/Render/OpenGl/OpenGlBackend.h"

#include "Engine/Render/OpenGl/GlInterface.h"
#include "Engine/Render/OpenGl/GlPicture.h"
#include "Engine/Render/OpenGl/GlWorld.h"
#include "Engine/System/Host.h"

namespace Ordovan::Engine {

struct OpenGlBackend::Parts {
    explicit Parts(bool inSoftware) : Resources(!inSoftware) {}

    /// With NVIDIA's driver, pictures that were drawn on the card don't outlive the machine's sleep.
    const double SleptBefore = Host::SecondsAsleep();
    bool HaveSlept() const { return Host::SecondsAsleep() - SleptBefore > 1; }

    GlResources Resources;
    GlWorld World{Resources};
    GlPicture Picture;
    GlInterface Interface{Resources};

    /// In low quality; gives the picture to lay below the world.
    GLuint DrawGroundApart(const RenderFrame& frame) {
        if (frame.Settings.Quality != RenderQuality::Low || frame.Settings.HighDynamicRange) {
            return 0;
        }
        const GlPicture::Layer& ground = Picture.BeginGround(frame);
        World.DrawGround(frame, Vector2(ground.Width, ground.Height));
        return ground.Texture.Id();
    }
};

OpenGlBackend::OpenGlBackend() = default;
OpenGlBackend::~OpenGlBackend() = default;

void OpenGlBackend::Draw(const RenderFrame& frame) {
    if (frame.Width <= 0 || frame.Height <= 0) {
        return;
    }
    const bool isDrawn = Host::Draw([&] {
        if (IsAlive()) {
            parts_->Resources.Sweep();
            frame.Target ? DrawIntoTexture(frame) : DrawIntoWindow(frame);
        }
    });
    if (!isDrawn) {
        parts_ = nullptr;
    }
}

void OpenGlBackend::DrawIntoWindow(const RenderFrame& frame) {
    constexpr GLuint Window = 0;
    width_ = frame.Width;
    height_ = frame.Height;
    parts_->Resources.SamplePlainly(frame.Settings.Quality == RenderQuality::Low);
    if (frame.HasView) {
        const Look look = frame.Settings.ResolvedLook();
        parts_->World.Prepare(frame, look);
        const GLuint ground = parts_->DrawGroundApart(frame);
        const bool develops = parts_->Picture.Begin(frame, Window);
        parts_->World.Draw(frame, develops, ground);
        parts_->Picture.Finish(frame, look);
    } else {
        glBindFramebuffer(GL_FRAMEBUFFER, Window);
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, Window);
    glViewport(0, 0, width_, height_);
    if (frame.Interface) {
        parts_->Interface.Draw(*frame.Interface, width_, height_);
    }
}

bool OpenGlBackend::IsAlive() {
    const bool isThere = Host::HasGraphics();
    if (!isThere || (parts_ && parts_->HaveSlept())) {
        parts_ = nullptr;
    }
    if (isThere && !parts_) {
        parts_ = std::make_unique<Parts>(DrawsInSoftware());
        Renewed.Raise();
    }
    return isThere;
}

void OpenGlBackend::DrawIntoTexture(const RenderFrame& frame) {
    const GLuint picture = parts_->Resources.Find(*frame.Target);
    const GlName target = GlName::Framebuffer();
    const GlName depth = GlName::Renderbuffer();
    glBindFramebuffer(GL_FRAMEBUFFER, target.Id());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture, 0);
    glBindRenderbuffer(GL_RENDERBUFFER, depth.Id());
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, frame.Width, frame.Height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth.Id());

    parts_->World.Prepare(frame, frame.Settings.ResolvedLook());
    const bool develops = parts_->Picture.Begin(frame, target.Id());
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    parts_->World.Draw(frame, develops);
    if (frame.Target->Description().Mipmaps) {
        glBindTexture(GL_TEXTURE_2D, picture);
        glGenerateMipmap(GL_TEXTURE_2D);
    }
}

std::vector<std::uint8_t> OpenGlBackend::ReadPixels() const {
    std::vector<std::uint8_t> pixels(static_cast<std::size_t>(width_) * height_ * 4);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    return pixels;
}

bool OpenGlBackend::DrawsInSoftware() const {
    const std::string device = Host::GraphicsName();
    return device.find("llvmpipe") != std::string::npos || device.find("softpipe") != std::string::npos ||
           device.find("SwiftShader") != std::string::npos;
}

}  // namespace Ordovan::Engine
