// The engine's living documentation: everything that it can draw, to look at and to play with.
//
//     ordovan-gallery [page 1-7] [day|night] [low|medium|high] [syndicate] [touch] [x=0] [z=0] [zoom=40]

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <string_view>

#include "GalleryView.h"

int main(int count, char** arguments) {
    using namespace Ordovan;
    Gallery::Entrance entrance;
    for (int i = 1; i < count; ++i) {
        const std::string_view argument = arguments[i];
        const auto number = [&] { return std::strtof(arguments[i] + argument.find('=') + 1, nullptr); };
        if (argument == "night") {
            entrance.Night = true;
        } else if (argument == "syndicate") {
            entrance.Side = Faction::Syndicate;
        } else if (argument == "touch") {
            entrance.Touch = true;
        } else if (argument == "low") {
            entrance.Quality = Engine::RenderQuality::Low;
        } else if (argument == "medium") {
            entrance.Quality = Engine::RenderQuality::Medium;
        } else if (argument == "high") {
            entrance.Quality = Engine::RenderQuality::High;
        } else if (argument.size() == 1 && argument[0] >= '1' && argument[0] <= '7') {
            entrance.Page = argument[0] - '0';
        } else if (argument.starts_with("x=")) {
            entrance.Focus.x = number();
        } else if (argument.starts_with("z=")) {
            entrance.Focus.y = number();
        } else if (argument.starts_with("zoom=")) {
            entrance.Distance = number();
        }
    }
    try {
        Engine::Application application({.Title = "Ordovan gallery"});
        application.Scene.Root().AddChild("Gallery").Add<Gallery::GalleryView>(application, entrance);
        application.Run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return EXIT_FAILURE;
    }
}
