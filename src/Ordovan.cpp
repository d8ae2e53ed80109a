// Ordovan: starts the game, in its lobby or straight in a battle.

#include <algorithm>
#include <csignal>
#include <optional>
#include <random>

#include "Base/CommandLine.h"
#include "Bootstrap/Shell.h"
#include "Definitions/ContentRevision.h"
#include "Engine/System/Folders.h"
#include "Engine/System/Host.h"

namespace {

using namespace Ordovan;
using Hosting::MatchRequest;

constexpr const char* Usage =
    "usage: play [--touch] [temperate|desert|arctic|river|wasteland] [seed] [easy|normal|hard]\n"
    "            [blitz|sandbox|training] [vanguard|syndicate] [against=vanguard|against=syndicate]\n"
    "            [calm]\n"
    "\n"
    "Without any of these, the game opens its lobby, where everything can be chosen.\n"
    "With one or more of them a battle begins at once; the rest is drawn by lot, and\n"
    "the opponent is normal. The same seed gives the same map. In a calm battle there\n"
    "are no ion storms. You lead the Atlantic Command as vanguard, the Scorpion\n"
    "Coalition as syndicate; against= chooses for the opponent.\n"
    "\n"
    "--touch shows the game as on a phone or tablet; the mouse is a finger there, and\n"
    "its wheel stands for a pinch.\n"
    "\n"
    "perf=1 shows how fast the game draws, as F9 does. telemetry=0 sends no usage\n"
    "reports, whatever the settings say.\n"
    "\n"
    "    play desert 7 hard\n"
    "    play --help\n";

/// What the words ask for.
struct Wish {
    MatchRequest Match{.Seed = static_cast<std::int32_t>(std::random_device{}() >> 1)};
    /// Without any word about a battle, the lobby opens.
    bool Battle = false;
    bool Touch = false;
    bool Measured = false;
    bool Reported = true;

    bool Read(std::string_view word) {
        if (word == "--touch") {
            return Touch = true;
        }
        if (word == "perf=1") {
            return Measured = true;
        }
        if (word == "telemetry=0") {
            Reported = false;
            return true;
        }
        return Battle = Match.Read(word);
    }

    std::optional<MatchRequest> Request() const {
        MatchRequest match = Match;
        match.Complete();
        return Battle ? std::optional(match) : std::nullopt;
    }
};

struct Game {
    explicit Game(const Wish& wish) : application(Window(wish.Touch)) {
        Bootstrap::Stage stage = Bootstrap::Stage::Of(application, stored, folder);
        stage.ShowsPerformance = wish.Measured;
        stage.MayReport = wish.Reported;
        auto& game = application.Scene.Root().AddChild("Game").Add<Bootstrap::Shell>(stage);
        if (const auto request = wish.Request()) {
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

void Run(const Wish& wish) {
    // An impossible table is told at once, not when a battle begins.
    ContentRevision();
    const auto game = std::make_shared<Game>(wish);
    Engine::Host::Run({game, &game->application});
}

}  // namespace

int main(int count, char** arguments) {
    // Whoever reads the game's log may end before it. A browser that the game opens would inherit SIG_IGN.
    std::signal(SIGPIPE, [](int) {});
    std::vector<std::string_view> words(arguments, arguments + count);
    if (Engine::Host::Kind() == Engine::PlatformKind::Browser) {
        // Other sites add words of their own to the links that people share.
        const auto unknown =
            std::remove_if(words.begin() + 1, words.end(), [](auto word) { return !Wish().Read(word); });
        words.erase(unknown, words.end());
    }
    Wish wish;
    return RunProgram(
        words, Usage, [&](std::string_view word) { return wish.Read(word); }, [&] { Run(wish); });
}
