#include "Engine/System/OpenLink.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>

#include "Base/Log.h"

namespace Ordovan::Engine {

void OpenLink(const std::string& address) {
    if (SDL_OpenURL(address.c_str()) != 0) {
        Log::Warning("OV System", "Can't open " + address + ": " + SDL_GetError());
    }
}

}  // namespace Ordovan::Engine
