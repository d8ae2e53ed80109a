// Acts out moments of a battle and takes pictures of them, to see how they look and to compare before with after.
// Nothing is drawn between the pictures, so that they come quickly on any machine.
//
//     ordovan-drill SCENE [biome] [low|medium|high] [syndicate] [hour=14] [at=0.5,2,4] [zoom=90] [yaw=0]
//                  [place=base|crystal|blue|ruins|airfield|bridge|edge|120,80] [weather=clear|light|storm|mist|ion]
//                  [fog] [frames=20] [out=drill]
//
// Scenes are in Drill.cpp: fight, siege, march, base, start, hazard, town, works, squad, muster, calm, ion, nuke,
// airdrop. The pictures are named drill-0.5.ppm and so on, and it says how many draw calls each took. With `frames`,
// each is drawn as often and the time is told.

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <exception>
#include <fstream>
#include <functional>
#include <limits>

#include "Bootstrap/Stage.h"
#include "Drill.h"
#include "Engine/System/Folders.h"

extern const char* gX;
namespace {

using namespace Ordovan;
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

void Ab(Engine::Application& application) {
    std::vector<std::string> v;
    std::string t = getenv("V");
    for (size_t i = 0, j; i <= t.size(); i = j + 1) {
        j = std::min(t.find(',', i), t.size());
        v.push_back(t.substr(i, j - i));
    }
    std::vector<std::vector<double>> w(v.size());
    for (int r = 0; r < 41; ++r)
        for (size_t i = 0; i < v.size(); ++i) {
            gX = v[i].c_str();
            application.RunFrame();
            const auto b = std::clock();
            application.RunFrame();
            application.Graphics().ReadPixels();
            if (getenv("PIC")) {
                Save(std::string(getenv("PIC")) + v[i] + ".ppm", application);
                if (i + 1 == v.size())
                    return;
                continue;
            }
            if (r)
                w[i].push_back(1000.0 * (std::clock() - b) / CLOCKS_PER_SEC);
        }
    for (size_t i = 0; i < v.size(); ++i) {
        std::ranges::sort(w[i]);
        std::printf("%-8s min %.1f q1 %.1f med %.1f\n", v[i].c_str(), w[i][0], w[i][10], w[i][20]);
    }
}

/// Tells how long the same picture takes to draw.
[[maybe_unused]] void Measure(Engine::Application& application, int frames) {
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
    std::vector<std::pair<size_t, std::string>> big;
    size_t sum[3]{};
    int k = 0;
    for (auto* l : {&frame.ShadowCasters, &frame.Opaque, &frame.Transparent}) {
        for (auto& b : *l) {
            sum[k] += b.Part.IndexCount / 3 * b.InstanceCount;
            big.push_back({b.Part.IndexCount / 3 * b.InstanceCount, std::to_string(k) + " " + b.Surface->Name + "/" +
                                                                        (b.Shape ? b.Shape->Name() : "loose") + " x" +
                                                                        std::to_string(b.InstanceCount)});
        }
        ++k;
    }
    std::ranges::sort(big, std::greater());
    for (size_t i = 0; i < 25 && i < big.size(); ++i)
        std::printf("%zu %s\n", big[i].first, big[i].second.c_str());
    std::printf("triangles %zu %zu %zu\n", sum[0], sum[1], sum[2]);
    std::printf("draw calls: %zu = %zu shadows + %zu solid + %zu transparent\n",
                frame.ShadowCasters.size() + frame.Opaque.size() + frame.Transparent.size(), frame.ShadowCasters.size(),
                frame.Opaque.size(), frame.Transparent.size());
}

}  // namespace

int main(int count, char** arguments) {
    Practice::DrillOrder order;
    for (int i = 1; i < count; ++i) {
        order.Read(arguments[i]);
    }
    try {
        Engine::StoredSettings stored(Engine::PersistentFolder() / "settings.txt");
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
                Ab(application);
            }
            application.Scene.Time().Scale = 1;
            char name[32];
            std::snprintf(name, sizeof name, "-%.4g.ppm", moment);
            Save(order.Out + name, application);
            CountCalls(application);
        }
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return EXIT_FAILURE;
    }
}
