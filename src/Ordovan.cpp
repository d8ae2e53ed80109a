// Ordovan: starts the game.
//
//     ordovan [biome] [seed] [easy|normal|hard]

#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <random>

#include "Bootstrap/Shell.h"
#include "Definitions/BiomeDefinitions.h"
#include "Engine/System/Folders.h"

int main(int count, char** arguments) {
    using namespace Ordovan;
    std::string biome = "random";
    std::string difficulty = "normal";
    std::int32_t seed = static_cast<std::int32_t>(std::random_device{}() >> 1);
    for (int i = 1; i < count; ++i) {
        const std::string_view word = arguments[i];
        if (BiomeDefinitions::TryGet(word)) {
            biome = word;
        } else if (std::from_chars(word.data(), word.data() + word.size(), seed).ec != std::errc()) {
            difficulty = word;
        }
    }
    const auto request = Bootstrap::MatchRequest::TryNormalize(Core::MatchKind::Normal, biome, seed, difficulty);
    if (!request) {
        std::fprintf(stderr, "usage: ordovan [temperate|desert|arctic|river|wasteland] [seed] [easy|normal|hard]\n");
        return 2;
    }
    try {
        Engine::StoredSettings stored(Engine::PersistentFolder() / "settings.txt");
        Engine::Application application({.Title = "Ordovan"});
        application.Scene.Root()
            .AddChild("Game")
            .Add<Bootstrap::Shell>(Bootstrap::Stage::Of(application, stored))
            .Play(*request);
        application.Run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "Ordovan can't go on: %s\n", error.what());
        return EXIT_FAILURE;
    }
}
