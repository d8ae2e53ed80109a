// The engine's living documentation: everything that it can draw, to look at and to play with.

#include "Base/CommandLine.h"
#include "GalleryView.h"

namespace {

using namespace Ordovan;

constexpr std::string_view Usage =
    "usage: ordovan-gallery [1-8] [night] [low|medium|high] [syndicate] [touch] [x=0] [z=0] [zoom=40]\n"
    "\n"
    "1 battlefield    2 shapes and materials    3 effects    4 all models side by side\n"
    "5 a tank to drive    6 the engine's controls    7 pieces of the game's panels\n"
    "8 a short match under the compact HUD, until Escape\n";

// Takes in one word and tells whether it was understood. Words may come in any order, and a later
// one replaces an earlier one of its kind: after low and then high, Quality is High.
bool Read(Gallery::Entrance& entrance, std::string_view word) {
    if (word == "night") {
        entrance.Night = true;
    } else if (word == "syndicate") {
        entrance.Side = Faction::Syndicate;
    } else if (word == "touch") {
        entrance.Touch = true;
    } else if (word == "low") {
        entrance.Quality = Engine::RenderQuality::Low;
    } else if (word == "medium") {
        entrance.Quality = Engine::RenderQuality::Medium;
    } else if (word == "high") {
        entrance.Quality = Engine::RenderQuality::High;
    } else if (word.size() == 1 && word[0] >= '1' && word[0] <= '8') {
        // A page is a single character, so '6' gives 6, while a word such as 12 goes on to the
        // number readers below.
        entrance.Page = word[0] - '0';
    } else {
        // Focus has two coordinates and lies flat on the ground, so z goes into its y. The chain
        // stops at the first reader that accepts the word.
        return ReadNumber(word, "x=", entrance.Focus.x) || ReadNumber(word, "z=", entrance.Focus.y) ||
               ReadNumber(word, "zoom=", entrance.Distance);
    }
    return true;
}

}  // namespace

int main(int count, char** arguments) {
    Gallery::Entrance entrance;
    // Both functions refer to entrance, which lives until RunProgram has returned. The application
    // is local to the second one and ends with it.
    return RunProgram(
        {arguments, arguments + count}, Usage, [&](auto word) { return Read(entrance, word); },
        [&] {
            Engine::Application application({.Title = "Ordovan gallery"});
            application.Scene.Root().AddChild("Gallery").Add<Gallery::GalleryView>(application, entrance);
            application.Run();
        });
}
