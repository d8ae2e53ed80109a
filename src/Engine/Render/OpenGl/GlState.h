#pragma once

// Small steps with the state of the graphics card.

#include <epoxy/gl.h>

namespace Ordovan::Engine {

/// Where each texture of the world is bound, in the order of its shader's samplers.
enum TextureUnit : GLenum {
    BaseMap,
    BoneMap,
    SwellMap,
    DetailMap,
    ShadowMap,
    CookieMap,
    LampCells,
    LampTable,
    PoolsOfLight,
    ShroudMap,
    FirstSoil
};

inline void BindTexture(GLenum unit, GLuint texture) {
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, texture);
}

inline void SetEnabled(GLenum what, bool on) {
    if (on) {
        glEnable(what);
    } else {
        glDisable(what);
    }
}

}  // namespace Ordovan::Engine
