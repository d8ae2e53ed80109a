#include "Engine/System/OpenLink.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>

#include "Base/Errors.h"

namespace Ordovan::Engine {

void OpenLink(const std::string& address) {
    if (SDL_OpenURL(address.c_str()) != 0) {
        throw IoError("Can't open " + address + ": " + SDL_GetError());
    }
}

}  // namespace Ordovan::Engine
