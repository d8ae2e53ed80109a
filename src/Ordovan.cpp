// Ordovan: starts the game, in its lobby or straight in a battle.

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <random>
#include <vector>

#include "Base/Text.h"
#include "Bootstrap/Shell.h"
#include "Definitions/BiomeDefinitions.h"
#include "Engine/System/Folders.h"
#include "Engine/System/Host.h"

namespace {

using namespace Ordovan;
using Hosting::MatchRequest;

constexpr const char* Usage =
    "usage: play [--touch] [temperate|desert|arctic|river|wasteland] [seed] [easy|normal|hard]\n"
    "\n"
    "Without any of these, the game opens its lobby, where everything can be chosen.\n"
    "With one or more of them a battle begins at once; the rest is drawn by lot, and\n"
    "the opponent is normal. The same seed gives the same map.\n"
    "\n"
    "--touch shows the game as on a phone or tablet; the mouse is a finger there, and\n"
    "its wheel stands for a pinch.\n"
    "\n"
    "perf=1 shows how fast the game draws, as F9 does.\n"
    "\n"
    "    play desert 7 hard\n"
    "    play --help\n";

/// None for words that mean nothing.
std::optional<MatchRequest> Read(const std::vector<std::string_view>& words) {
    std::string biome = "random";
    std::string difficulty = "normal";
    std::int32_t seed = static_cast<std::int32_t>(std::random_device{}() >> 1);
    for (const std::string_view word : words) {
        if (BiomeDefinitions::TryGet(word)) {
            biome = word;
        } else if (const auto number = ParseNumber<std::int32_t>(word)) {
            seed = *number;
        } else {
            difficulty = word;
        }
    }
    return MatchRequest::TryNormalize(Match::MatchKind::Normal, biome, seed, difficulty);
}

struct Game {
    Game(const std::optional<MatchRequest>& request, bool touch, bool measured) : application(Window(touch)) {
        Bootstrap::Stage stage = Bootstrap::Stage::Of(application, stored, folder);
        stage.ShowsPerformance = measured;
        auto& game = application.Scene.Root().AddChild("Game").Add<Bootstrap::Shell>(stage);
        if (request) {
            game.Play(*request);
        } else {
            game.ShowLobby();
        }
    }

    Engine::WindowOptions Window(bool touch) const {
        Engine::WindowOptions window = Bootstrap::Preferences::WindowFrom(stored);
        window.MouseIsFinger = touch;
        return window;
    }

    std::filesystem::path folder = Engine::PersistentFolder();
    Engine::StoredSettings stored{folder};
    Engine::Application application;
};

void Run(const std::optional<MatchRequest>& request, bool touch, bool measured) {
    const auto game = std::make_shared<Game>(request, touch, measured);
    Engine::Host::Run({game, &game->application});
}

}  // namespace

int main(int count, char** arguments) {
    std::vector<std::string_view> words(arguments + 1, arguments + count);
    if (words.size() == 1 && (words.front() == "--help" || words.front() == "-h")) {
        std::fputs(Usage, stdout);
        return 0;
    }
    const bool touch = std::erase(words, "--touch") > 0;
    const bool measured = std::erase(words, "perf=1") > 0;
    const auto request = words.empty() ? std::nullopt : Read(words);
    if (!words.empty() && !request) {
        std::fputs(Usage, stderr);
        return 2;
    }
    try {
        Run(request, touch, measured);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "Ordovan can't go on: %s\n", error.what());
        return EXIT_FAILURE;
    }
}
