#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

#include "Engine/Math.h"
#include "Engine/Render/OpenGl/GlName.h"

namespace Ordovan::Engine {

/// A pair of shaders, ready to draw with. `defines` are lines such as "#define SOFT" in front of both.
/// Samplers read the texture units in the order of `samplers`.
class GlProgram {
public:
    GlProgram(std::string_view defines, std::string_view vertex, std::string_view fragment,
              std::initializer_list<const char*> samplers);

    void Use() const { glUseProgram(program_.Id()); }
    // Between Use and drawing. A name that the shader doesn't read is passed over.
    void Set(const char* name, float value) const { glUniform1f(Place(name), value); }
    void Set(const char* name, const Vector2& value) const { glUniform2f(Place(name), value.x, value.y); }
    void Set(const char* name, const Vector3& value) const { glUniform3f(Place(name), value.x, value.y, value.z); }
    void Set(const char* name, const Vector4& value) const {
        glUniform4f(Place(name), value.x, value.y, value.z, value.w);
    }
    void Set(const char* name, const Matrix4& value) const {
        glUniformMatrix4fv(Place(name), 1, GL_FALSE, &value[0][0]);
    }

private:
    GLint Place(const char* name) const;

    GlName program_;
    /// By the address of the name: each is a literal in the backend.
    mutable std::unordered_map<const char*, GLint> places_;
};

}  // namespace Ordovan::Engine
