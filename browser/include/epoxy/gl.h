#pragma once

// In a browser, WebGL 2 is OpenGL ES 3 and needs no loader. Stands in for libepoxy.

#include <GLES3/gl3.h>
#define GL_GLEXT_PROTOTYPES
#include <GLES2/gl2ext.h>
#include <emscripten/html5.h>

#ifndef GL_GPU_MEMORY_INFO_DEDICATED_VIDMEM_NVX
#define GL_GPU_MEMORY_INFO_DEDICATED_VIDMEM_NVX 0x9047
#endif

inline bool epoxy_is_desktop_gl() {
    return false;
}

/// Also switches it on: a drawing context that was lost comes back without any.
inline bool epoxy_has_gl_extension(const char* name) {
    return emscripten_webgl_enable_extension(emscripten_webgl_get_current_context(), name);
}
