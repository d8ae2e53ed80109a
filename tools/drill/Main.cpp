// Acts out moments of a battle and takes pictures of them, to see how they look and to compare before with after.
// Nothing is drawn between the pictures, so that they come quickly on any machine.

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <limits>

#include "Base/CommandLine.h"
#include "Bootstrap/Stage.h"
#include "Drill.h"
#include "Engine/System/Folders.h"

namespace {

using namespace Ordovan;

constexpr std::string_view Usage =
    "usage: ordovan-drill [SCENE] [temperate|desert|arctic|river|wasteland] [low|medium|high] [syndicate]\n"
    "                     [hour=14] [at=0.5,2,4] [zoom=90] [yaw=0] [right=0] [beyond=0]\n"
    "                     [place=base|crystal|blue|ruins|airfield|bridge|edge|120,80]\n"
    "                     [weather=clear|light|storm|mist|ion] [fog] [seat=Minigunner] [down=20] [frames=20] "
    "[out=drill]\n"
    "\n"
    "SCENE is fight, siege, march, base, start, hazard, town, works, squad, muster, crowd,\n"
    "calm, ion, nuke, airdrop or crash. The pictures are named drill-0.5.ppm and so on, and it says\n"
    "how many draw calls each took. With frames=, each is drawn as often and the time is told.\n";

void Save(const std::string& name, const Engine::Application& application) {
    const std::vector<std::uint8_t> pixels = application.Graphics().ReadPixels();
    const int width = application.Window.Width();
    const int height = application.Window.Height();
    std::ofstream file(name, std::ios::binary);
    file << "P6 " << width << ' ' << height << " 255\n";
    for (int row = height - 1; row >= 0; --row) {
        for (int column = 0; column < width; ++column) {
            file.write(reinterpret_cast<const char*>(&pixels[static_cast<std::size_t>(row * width + column) * 4]), 3);
        }
    }
}

/// Tells how long the same picture takes to draw.
void Measure(Engine::Application& application, int frames) {
    using Clock = std::chrono::steady_clock;
    std::vector<double> took;
    // Without a graphics card, all cores draw. Their work depends less on what else the machine does.
    std::clock_t work = std::numeric_limits<std::clock_t>::max();
    for (int i = 0; i < frames; ++i) {
        const auto start = Clock::now();
        const std::clock_t before = std::clock();
        application.RunFrame();
        application.Graphics().ReadPixels();
        work = std::min(work, std::clock() - before);
        took.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
    }
    std::ranges::sort(took);
    std::printf("a frame takes %.1f ms at best, %.1f ms mostly, and %.1f ms of work on all cores\n", took.front(),
                took[took.size() / 2], 1000.0 * static_cast<double>(work) / CLOCKS_PER_SEC);
}

/// What the card is asked for in this moment, apart from steps that take in the whole picture.
void CountCalls(Engine::Application& application) {
    Engine::RecordingBackend backend;
    Engine::Renderer renderer(backend);
    renderer.Draw(application.Scene, application.Settings, application.Window.Width(), application.Window.Height());
    const Engine::RenderFrame& frame = *backend.Frame;
    std::printf("draw calls: %zu = %zu shadows + %zu solid + %zu transparent\n",
                frame.ShadowCasters.size() + frame.Opaque.size() + frame.Transparent.size(), frame.ShadowCasters.size(),
                frame.Opaque.size(), frame.Transparent.size());
}

void Draw(const Practice::DrillOrder& order) {
    Engine::StoredSettings stored(Engine::PersistentFolder());
    Engine::Application application({.Title = "Ordovan drill"});
    auto& drill = application.Scene.Root().AddChild("Drill").Add<Practice::Drill>(
        Bootstrap::Stage::Of(application, stored), order);
    constexpr double Frame = 1.0 / 30;
    for (const double moment : order.Moments) {
        while (drill.Time() + Frame < moment) {
            application.Scene.RunFrame(Frame);
        }
        // Time stands still for the picture.
        application.Scene.Time().Scale = 0;
        application.RunFrame();
        if (order.Frames > 0) {
            Measure(application, order.Frames);
        }
        application.Scene.Time().Scale = 1;
        char name[32];
        std::snprintf(name, sizeof name, "-%.4g.ppm", moment);
        Save(order.Out + name, application);
        CountCalls(application);
    }
}

}  // namespace

int main(int count, char** arguments) {
    Practice::DrillOrder order;
    return RunProgram(
        {arguments, arguments + count}, Usage, [&](auto word) { return order.Read(word); }, [&] { Draw(order); });
}
