// A generated battlefield to look at, without a match.
//
//     ordovan-mapview [biome] [seed] [low|medium|high] [x=384] [z=384] [zoom=120] [yaw=0]

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <string>

#include "MapVisit.h"

int main(int count, char** arguments) {
    using namespace Ordovan;
    MapTour::Entrance entrance;
    for (int i = 1; i < count; ++i) {
        entrance.Read(arguments[i]);
    }
    try {
        Engine::Application application({.Title = "Ordovan map"});
        application.Scene.Root().AddChild("Visit").Add<MapTour::MapVisit>(application, entrance);
        application.Run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return EXIT_FAILURE;
    }
}
