#pragma once

#include <filesystem>

namespace Ordovan::Engine {

/// Where the player's profile, settings and log stay from one start to the next; made when it is missing. Empty
/// where there can be none: then nothing is kept.
std::filesystem::path PersistentFolder();

std::filesystem::path ProgramFolder();

/// What ships with the game and is only read, such as music: beside the program, or where it was built from.
std::filesystem::path AssetFolder();

}  // namespace Ordovan::Engine
