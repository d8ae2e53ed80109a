#include "Engine/System/DeviceFacts.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>
#include <epoxy/gl.h>
#include <fstream>
#include <sys/utsname.h>

#include "Engine/System/Host.h"

namespace Ordovan::Engine {

namespace {

std::string SystemName() {
    utsname name{};
    return uname(&name) == 0 ? std::string(name.sysname) + ' ' + name.release : "";
}

std::string ModelName() {
    std::ifstream file("/sys/devices/virtual/dmi/id/product_name");
    std::string name;
    std::getline(file, name);
    return name;
}

std::string GraphicsText(GLenum which) {
    const auto* text = reinterpret_cast<const char*>(glGetString(which));
    return text ? text : "";
}

int GraphicsMemory() {
    GLint kilobytes = 0;
    if (epoxy_has_gl_extension("GL_NVX_gpu_memory_info")) {
        glGetIntegerv(GL_GPU_MEMORY_INFO_DEDICATED_VIDMEM_NVX, &kilobytes);
    }
    return kilobytes / 1024;
}

}  // namespace

DeviceFacts DeviceFacts::Read() {
    return {.Platform = SDL_GetPlatform(),
            .Kind = Host::Kind(),
            .System = SystemName(),
            .Model = ModelName(),
            .Graphics = Host::GraphicsName(),
            .GraphicsInterface = "OpenGL " + GraphicsText(GL_VERSION),
            .MemoryMegabytes = SDL_GetSystemRAM(),
            .GraphicsMemoryMegabytes = GraphicsMemory(),
            .Cores = SDL_GetCPUCount()};
}

}  // namespace Ordovan::Engine
