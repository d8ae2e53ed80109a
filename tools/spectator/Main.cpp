// Two computer commanders fight, for everybody who wants to watch them or to look at the land.

#include "Base/CommandLine.h"
#include "Engine/System/Folders.h"
#include "Spectator.h"

namespace {

// Repeats by hand the words that Seat::Read takes, the defaults in Seat and the keys in
// Spectator::ReadKeys, so a change there needs one here.
constexpr std::string_view Usage =
    "usage: ordovan-spectator [temperate|desert|arctic|river|wasteland] [seed] [minutes=0]\n"
    "                         [auto|low|medium|high] [x=384] [z=384] [zoom=90] [yaw=0]\n"
    "\n"
    "minutes= are played before the picture opens. x= and z= look at a place; without them\n"
    "the view follows the fighting.\n"
    "\n"
    "Space follows the fighting again, F lifts the fog of war, N goes to the next map, B to the\n"
    "next biome. I shows the ways of all units, red for the stuck, the cells that no vehicle can\n"
    "enter, and which parts of the two commanders have just given how many orders.\n";

}  // namespace

// Both functions given to RunProgram share this one seat: the first fills it from the words, the
// second opens the view with it. No window exists until watch is called. The settings are declared
// before the application and so outlive it.
int main(int count, char** arguments) {
    using namespace Ordovan;
    Watch::Seat seat;
    const auto watch = [&] {
        Engine::StoredSettings stored(Engine::PersistentFolder());
        Engine::Application application({.Title = "Ordovan spectator"});
        application.Scene.Root()
            .AddChild("Spectator")
            .Add<Watch::Spectator>(Bootstrap::Stage::Of(application, stored), seat);
        application.Run();
    };
    return RunProgram(
        {arguments, arguments + count}, Usage, [&](auto word) { return seat.Read(word); }, watch);
}
