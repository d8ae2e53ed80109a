#include "Engine/Render/OpenGl/GlProgram.h"

#include "Base/Errors.h"
#include "Engine/System/Host.h"

namespace Ordovan::Engine {

namespace {

GlName Compile(GLenum kind, std::string_view defines, std::string_view source) {
    const std::string version = epoxy_is_desktop_gl() ? "#version 330 core\n"
                                                      : "#version 300 es\nprecision highp float;\n"
                                                        "precision highp int;\nprecision highp sampler2D;\n"
                                                        "precision highp sampler2DShadow;\n"
                                                        "precision highp usampler2D;\n";
    const std::string text = version + std::string(defines) + std::string(source);
    const char* start = text.c_str();
    GlName shader = GlName::Shader(kind);
    glShaderSource(shader.Id(), 1, &start, nullptr);
    glCompileShader(shader.Id());
    return shader;
}

template <typename Read>
std::string LogOf(const GlName& name, Read read) {
    std::string message(2000, '\0');
    GLsizei length = 0;
    read(name.Id(), static_cast<GLsizei>(message.size()), &length, message.data());
    message.resize(length);
    return message;
}

}  // namespace

GlProgram::GlProgram(std::string_view defines, std::string_view vertex, std::string_view fragment,
                     std::initializer_list<const char*> samplers)
    : program_(GlName::Program()) {
    const GlName first = Compile(GL_VERTEX_SHADER, defines, vertex);
    const GlName second = Compile(GL_FRAGMENT_SHADER, defines, fragment);
    glAttachShader(program_.Id(), first.Id());
    glAttachShader(program_.Id(), second.Id());
    glLinkProgram(program_.Id());
    // Each question waits for the driver: the shaders are only asked when something is wrong.
    GLint linked = 0;
    glGetProgramiv(program_.Id(), GL_LINK_STATUS, &linked);
    if (!linked) {
        const std::string reason =
            LogOf(first, glGetShaderInfoLog) + LogOf(second, glGetShaderInfoLog) + LogOf(program_, glGetProgramInfoLog);
        // A browser tells only after the frame that the card is lost. Until then, it refuses without a reason.
        if (!reason.empty() || Host::Kind() != PlatformKind::Browser) {
            throw InvalidOperationError("The graphics driver refuses a shader: " + reason);
        }
    }
    Use();
    GLint unit = 0;
    for (const char* sampler : samplers) {
        glUniform1i(glGetUniformLocation(program_.Id(), sampler), unit++);
    }
    const GLuint frame = glGetUniformBlockIndex(program_.Id(), "Frame");
    if (frame != GL_INVALID_INDEX) {
        glUniformBlockBinding(program_.Id(), frame, 0);
    }
}

GLint GlProgram::Place(const char* name) const {
    const auto [place, isNew] = places_.try_emplace(name, 0);
    if (isNew) {
        place->second = glGetUniformLocation(program_.Id(), name);
    }
    return place->second;
}

}  // namespace Ordovan::Engine
