/*
 * Draws a list of clipped triangles, with or without pictures, blended over what is there. The
 * constructor fixes the vertex layout once. Draw uploads a list only when it is another one or has
 * a new revision, then issues one call per command in list order, which matters because later ones
 * blend over earlier ones.
 */
#include "Engine/Render/OpenGl/GlInterface.h"

#include <cstddef>

#include "Engine/Render/OpenGl/PictureShaders.h"

namespace Ordovan::Engine {

namespace {

/// How the shader is to read a picture: see InterfaceFragmentText.
float KindOf(const Texture* picture) {
    if (!picture) {
        return 0;
    }
    if (picture->Description().Format == TextureFormat::R8) {
        return 1;
    }
    return picture->Description().Srgb ? 3 : 2;
}

void Clip(const Rectangle& clip) {
    // Rounded outward so that no touched pixel is cut: X = 10.4 and Width = 5.2 give 10 to 16.
    const auto left = static_cast<GLint>(std::floor(clip.X));
    const auto bottom = static_cast<GLint>(std::floor(clip.Y));
    const auto right = static_cast<GLint>(std::ceil(clip.X + clip.Width));
    const auto top = static_cast<GLint>(std::ceil(clip.Y + clip.Height));
    // glScissor refuses a negative size and keeps the old clip, so the size is held at 0 or more.
    glScissor(left, bottom, std::max(right - left, 0), std::max(top - bottom, 0));
}

}  // namespace

GlInterface::GlInterface(GlResources& resources)
    : resources_(resources), program_("", InterfaceVertexText, InterfaceFragmentText, {"picture"}) {
    const auto describe = [](GLuint place, GLint channels, GLenum type, std::size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, channels, type, type == GL_UNSIGNED_BYTE, sizeof(DrawVertex),
                              reinterpret_cast<const void*>(offset));
    };
    // Bound first, because the layout remembers the vertex buffer when a pointer is set and the
    // index buffer when it is bound.
    glBindVertexArray(layout_.Id());
    glBindBuffer(GL_ARRAY_BUFFER, vertices_.Id());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_.Id());
    describe(0, 2, GL_FLOAT, offsetof(DrawVertex, Position));
    describe(1, 2, GL_FLOAT, offsetof(DrawVertex, Uv));
    describe(2, 4, GL_UNSIGNED_BYTE, offsetof(DrawVertex, Color));
}

void GlInterface::Draw(const DrawList& list, int width, int height) {
    glBindVertexArray(layout_.Id());
    // A list that changes in place must change its Revision too, or the old triangles are drawn.
    if (uploaded_ != &list || revision_ != list.Revision) {
        uploaded_ = &list;
        revision_ = list.Revision;
        glBindBuffer(GL_ARRAY_BUFFER, vertices_.Id());
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.Vertices.size() * sizeof(DrawVertex)),
                     list.Vertices.data(), GL_STREAM_DRAW);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.Indices.size() * sizeof(std::uint32_t)),
                     list.Indices.data(), GL_STREAM_DRAW);
    }
    program_.Use();
    program_.Set("screen", Vector2(width, height));
    glEnable(GL_BLEND);
    // Source alpha is added unscaled so that cover builds up: 0.5 over 0.5 gives 0.75.
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glEnable(GL_SCISSOR_TEST);
    for (const DrawCommand& command : list.Commands) {
        const Texture* picture = command.Picture.Get();
        const GLuint texture = picture ? resources_.Find(*picture) : 0;
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, texture);
        program_.Set("kind", KindOf(picture));
        Clip(command.Clip);
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(command.IndexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(command.FirstIndex * sizeof(std::uint32_t)));
    }
    // Left on, the scissor would also cut later clears and blits.
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_BLEND);
}

}  // namespace Ordovan::Engine
