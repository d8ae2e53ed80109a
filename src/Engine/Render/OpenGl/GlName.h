/*
 * Pairs a graphics object's number with the function that deletes it, so that one owner frees it
 * once. Names can be moved but not copied. A context must be current when an object is made and
 * when the name that holds it dies.
 */
#pragma once

#include <epoxy/gl.h>
#include <utility>

namespace Ordovan::Engine {

/// Owns one thing on the graphics card.
///
///     GlName buffer = GlName::Buffer();
///     glBindBuffer(GL_ARRAY_BUFFER, buffer.Id());
class GlName {
public:
    GlName() = default;
    // The source is left with 0, so its destructor deletes nothing.
    GlName(GlName&& other) noexcept : id_(std::exchange(other.id_, 0)), free_(other.free_) {}
    GlName& operator=(GlName&& other) noexcept {
        // The old object goes to `other` and is deleted when that dies; for a temporary, at the
        // end of the statement.
        std::swap(id_, other.id_);
        std::swap(free_, other.free_);
        return *this;
    }
    ~GlName() {
        if (id_) {
            free_(id_);
        }
    }

    GLuint Id() const { return id_; }
    explicit operator bool() const { return id_ != 0; }

    static GlName Buffer() {
        GLuint id = 0;
        glGenBuffers(1, &id);
        // The lambda captures nothing, so it fits a plain function pointer.
        return {id, [](GLuint old) { glDeleteBuffers(1, &old); }};
    }
    static GlName Texture() {
        GLuint id = 0;
        glGenTextures(1, &id);
        return {id, [](GLuint old) { glDeleteTextures(1, &old); }};
    }
    static GlName VertexArray() {
        GLuint id = 0;
        glGenVertexArrays(1, &id);
        return {id, [](GLuint old) { glDeleteVertexArrays(1, &old); }};
    }
    static GlName Framebuffer() {
        GLuint id = 0;
        glGenFramebuffers(1, &id);
        return {id, [](GLuint old) { glDeleteFramebuffers(1, &old); }};
    }
    static GlName Renderbuffer() {
        GLuint id = 0;
        glGenRenderbuffers(1, &id);
        return {id, [](GLuint old) { glDeleteRenderbuffers(1, &old); }};
    }
    static GlName Shader(GLenum kind) {
        // A failed creation returns 0, which counts as empty here.
        return {glCreateShader(kind), [](GLuint old) { glDeleteShader(old); }};
    }
    static GlName Program() {
        return {glCreateProgram(), [](GLuint old) { glDeleteProgram(old); }};
    }

private:
    GlName(GLuint id, void (*free)(GLuint)) : id_(id), free_(free) {}

    GLuint id_ = 0;
    void (*free_)(GLuint) = nullptr;
};

}  // namespace Ordovan::Engine
