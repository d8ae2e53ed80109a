#pragma once

#include <string>

namespace Ordovan::Engine {

/// What kind of device the game runs on.
enum class PlatformKind { Desktop, Mobile, Browser };

/// What the machine is, for reports and for choosing a level of quality. An unknown text is empty, an unknown number 0.
struct DeviceFacts {
    /// Such as "Linux" or "Android".
    std::string Platform;
    PlatformKind Kind{};
    std::string System;
    std::string Model;
    std::string Graphics;
    std::string GraphicsInterface;
    int MemoryMegabytes = 0;
    int GraphicsMemoryMegabytes = 0;
    int Cores = 0;

    /// Call it while a window is open.
    static DeviceFacts Read();
};

}  // namespace Ordovan::Engine
