#pragma once

#include <vector>

#include "Engine/System/Window.h"

namespace Ordovan::Engine {

/// The sizes of a picture that players choose from, one after the other.
///
///     const ScreenSizes sizes(window.Resolutions(), {window.Width(), window.Height()});
///     window.SetResolution(sizes.Next(1));
class ScreenSizes {
public:
    /// Of what the screen supports, which may name a size several times, those with room for the game.
    ScreenSizes(const std::vector<WindowSize>& supported, WindowSize current);

    /// From the smallest; never empty.
    const std::vector<WindowSize>& All() const { return sizes_; }
    /// So many steps up from the current size, or the one nearest to it; after the largest comes the smallest.
    WindowSize Next(int steps) const;

private:
    std::vector<WindowSize> sizes_;
    WindowSize current_;
};

}  // namespace Ordovan::Engine
