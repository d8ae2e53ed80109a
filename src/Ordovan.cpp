// Ordovan: starts the game, in its lobby or straight in a battle.

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <random>

#include "Base/Text.h"
#include "Bootstrap/Shell.h"
#include "Definitions/BiomeDefinitions.h"
#include "Engine/System/Folders.h"

namespace {

using namespace Ordovan;
using Bootstrap::MatchRequest;

constexpr const char* Usage =
    "usage: play [temperate|desert|arctic|river|wasteland] [seed] [easy|normal|hard]\n"
    "\n"
    "Without any of these, the game opens its lobby, where everything can be chosen.\n"
    "With one or more of them a battle begins at once; the rest is drawn by lot, and\n"
    "the opponent is normal. The same seed gives the same map.\n"
    "\n"
    "    play desert 7 hard\n"
    "    play --help\n";

/// None for words that mean nothing.
std::optional<MatchRequest> Read(int count, char** arguments) {
    std::string biome = "random";
    std::string difficulty = "normal";
    std::int32_t seed = static_cast<std::int32_t>(std::random_device{}() >> 1);
    for (int i = 1; i < count; ++i) {
        const std::string_view word = arguments[i];
        if (BiomeDefinitions::TryGet(word)) {
            biome = word;
        } else if (const auto number = ParseNumber<std::int32_t>(word)) {
            seed = *number;
        } else {
            difficulty = word;
        }
    }
    return MatchRequest::TryNormalize(Core::MatchKind::Normal, biome, seed, difficulty);
}

void Run(const std::optional<MatchRequest>& request) {
    const auto folder = Engine::PersistentFolder();
    Engine::StoredSettings stored(folder / "settings.txt");
    Engine::Application application(Bootstrap::Preferences::WindowFrom(stored));
    auto& game = application.Scene.Root().AddChild("Game").Add<Bootstrap::Shell>(
        Bootstrap::Stage::Of(application, stored, folder));
    if (request) {
        game.Play(*request);
    } else {
        game.ShowLobby();
    }
    application.Run();
}

}  // namespace

int main(int count, char** arguments) {
    if (count == 2 && (arguments[1] == std::string_view("--help") || arguments[1] == std::string_view("-h"))) {
        std::fputs(Usage, stdout);
        return 0;
    }
    const auto request = count > 1 ? Read(count, arguments) : std::nullopt;
    if (count > 1 && !request) {
        std::fputs(Usage, stderr);
        return 2;
    }
    try {
        Run(request);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "Ordovan can't go on: %s\n", error.what());
        return EXIT_FAILURE;
    }
}
