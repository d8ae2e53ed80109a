#include "Engine/System/Folders.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>

#include "Base/Errors.h"
#include "Base/Log.h"

namespace Ordovan::Engine {

namespace {

/// Takes over a path that SDL made.
std::filesystem::path Take(char* path) {
    if (!path) {
        throw IoError(std::string("A folder of the game can't be used: ") + SDL_GetError());
    }
    std::filesystem::path copy = path;
    SDL_free(path);
    return copy;
}

}  // namespace

std::filesystem::path PersistentFolder() {
    try {
        return Take(SDL_GetPrefPath(nullptr, "Ordovan"));
    } catch (const IoError& error) {
        Log::Warning("OV System", error.what());
        return {};
    }
}

std::filesystem::path ProgramFolder() {
    return Take(SDL_GetBasePath());
}

std::filesystem::path AssetFolder() {
    const std::filesystem::path beside = ProgramFolder() / "assets";
    return std::filesystem::exists(beside) ? beside : ORDOVAN_ASSETS;
}

}  // namespace Ordovan::Engine
