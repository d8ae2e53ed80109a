// Apart from Host.cpp, since the headers of X11 define words such as None.

#define SDL_MAIN_HANDLED
#include <SDL.h>
#include <SDL_syswm.h>
#include <utility>

#include "Engine/System/Host.h"

namespace Ordovan::Engine::Host {

bool Resize(SDL_Window* window, int width, int height) {
    SDL_SysWMinfo system;
    SDL_VERSION(&system.version);
    if (!SDL_GetWindowWMInfo(window, &system) || system.subsystem != SDL_SYSWM_X11) {
        SDL_SetWindowSize(window, width, height);
        return true;
    }
    const auto size = [&x11 = system.info.x11] {
        XWindowAttributes now;
        XGetWindowAttributes(x11.display, x11.window, &now);
        return std::pair(now.width, now.height);
    };
    const auto former = size();
    SDL_SetWindowSize(window, width, height);
    // SDL now believes in the new size, whatever the desktop does: the picture would fill only a part of the window,
    // and clicks would miss. A busy desktop takes a while.
    for (int tries = 0; size() == former && former != std::pair(width, height); ++tries) {
        if (tries == 50) {
            SDL_SetWindowSize(window, former.first, former.second);
            return false;
        }
        SDL_Delay(10);
    }
    return true;
}

}  // namespace Ordovan::Engine::Host
