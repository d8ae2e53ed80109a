// Two computer commanders fight, for everybody who wants to watch them or to look at the land.
//
//     ordovan-spectator [biome] [seed] [minutes=0] [low|medium|high] [x=384] [z=384] [zoom=90] [yaw=0]

#include <cstdio>
#include <cstdlib>
#include <exception>

#include "Engine/System/Folders.h"
#include "Spectator.h"

int main(int count, char** arguments) {
    using namespace Ordovan;
    Watch::Seat seat;
    for (int i = 1; i < count; ++i) {
        seat.Read(arguments[i]);
    }
    try {
        Engine::StoredSettings stored(Engine::PersistentFolder());
        Engine::Application application({.Title = "Ordovan spectator"});
        application.Scene.Root()
            .AddChild("Spectator")
            .Add<Watch::Spectator>(Bootstrap::Stage::Of(application, stored), seat);
        application.Run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return EXIT_FAILURE;
    }
}
