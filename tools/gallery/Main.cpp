// The engine's living documentation: every thing it can draw, to look at and to play with.

#include <SDL.h>
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <epoxy/gl.h>
#include <vector>

#include "Battlefield.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/OpenGl/OpenGlBackend.h"
#include "Engine/Render/Renderer.h"

using namespace Ordovan;
using namespace Ordovan::Engine;

int main(int argc, char** argv) {
    SDL_Init(SDL_INIT_VIDEO);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    auto* window = SDL_CreateWindow("g", 0, 0, 1280, 720, SDL_WINDOW_OPENGL);
    auto* context = SDL_GL_CreateContext(window);
    if (!context) {
        std::puts(SDL_GetError());
        return 1;
    }
    SDL_GL_SetSwapInterval(0);
    {
        OpenGlBackend backend;
        Renderer renderer(backend);
        Scene scene;
        RenderSettings settings;
        Gallery::Battlefield page(scene);
        page.Root.SetActive(true);
        const float night = std::atof(std::getenv("NIGHT") ? std::getenv("NIGHT") : "0");
        const int q = std::atoi(std::getenv("Q") ? std::getenv("Q") : "2");
        settings.Quality = RenderQuality(q);
        settings.Smoothing = AntiAliasing(q);
        settings.HighDynamicRange = q > 0;
        const float dist = std::atof(std::getenv("DIST") ? std::getenv("DIST") : "60");
        const float pitch = std::atof(std::getenv("PITCH") ? std::getenv("PITCH") : "50");
        const float fx = std::atof(std::getenv("FX") ? std::getenv("FX") : "-5");
        Node& eye = scene.Root().AddChild("Eye");
        eye.Add<Camera>();
        const Quaternion look = Rotation({pitch, (float)std::atof(std::getenv("YAW") ? std::getenv("YAW") : "35"), 0});
        eye.SetLocalPose(Vector3(fx, 0, 0) - look * Vector3(0, 0, dist), look);
        Node& sunNode = scene.Root().AddChild("Sun");
        sunNode.SetLocalRotation(Rotation({45, -35, 0}));
        auto& sun = sunNode.Add<Light>(LightKind::Sun);
        sun.Tint = night > 0.5 ? Color{0.35f, 0.45f, 0.65f} : Color{1.0, 0.96, 0.9};
        sun.Intensity = 1.15f - 0.83f * night;
        Color dayAmbient{70 / 255.f, 75 / 255.f, 70 / 255.f}, dayFog{175 / 255.f, 195 / 255.f, 190 / 255.f};
        settings.Ambient.Sky = Mix(Mix(dayAmbient, dayFog, 0.45f), Color{0.2f, 0.24f, 0.34f}, night);
        settings.Ambient.Equator = Mix(dayAmbient, Color{45 / 255.f, 55 / 255.f, 80 / 255.f}, night);
        auto e = settings.Ambient.Equator;
        settings.Ambient.Ground = {e.R * .55f, e.G * .55f, e.B * .55f};
        settings.Fog = {.Enabled = true,
                        .Start = 110,
                        .End = 350,
                        .Tint = Mix(dayFog, {14 / 255.f, 16 / 255.f, 26 / 255.f}, night * .85f)};
        settings.Background = Mix(Color::Hex(0x86AFC9), Color::Hex(0x0A0E1C), night);
        if (getenv("NOSHADOW"))
            sun.ShadowStrength = 0;
        if (getenv("NOGRASS"))
            page.Root.FindChild("Grass")->SetActive(false);
        if (getenv("NOTREES"))
            for (auto* n : {"Pines", "Oaks", "Rocks"})
                for (auto& c : page.Root.Children())
                    if (c->Name() == n)
                        c->SetActive(false);
        const int frames = argc > 1 ? std::atoi(argv[1]) : 30;
        Uint64 start = 0;
        for (int i = 0; i < frames; ++i) {
            static std::vector<double> cpu;
            static std::clock_t last = std::clock();
            if (getenv("CPU")) {
                glFinish();
                auto c = std::clock();
                if (i > 5)
                    cpu.push_back((c - last) / 1000.0);
                last = c;
                if (i == frames - 1) {
                    std::sort(cpu.begin(), cpu.end());
                    std::printf("cpu min %.0f  quarter %.0f\n", cpu[0], cpu[cpu.size() / 4]);
                }
            }
            if (i == 5)
                start = SDL_GetPerformanceCounter();
            SDL_Event event;
            while (SDL_PollEvent(&event)) {
            }
            scene.BeginFrame(1.0 / 30);
            page.Update(scene.Time().Now, {night});
            scene.Update();
            scene.LateUpdate();
            renderer.Draw(scene, settings, 1280, 720);
            if (i == frames - 1) {
                glFinish();
                std::printf("%.1f ms a frame\n", double(SDL_GetPerformanceCounter() - start) /
                                                     SDL_GetPerformanceFrequency() * 1000 / (frames - 5));
                auto px = backend.ReadPixels();
                FILE* f = std::fopen("/tmp/shot.ppm", "wb");
                std::fprintf(f, "P6 1280 720 255\n");
                for (int y = 719; y >= 0; --y)
                    for (int x = 0; x < 1280; ++x)
                        std::fwrite(&px[(y * 1280 + x) * 4], 1, 3, f);
                std::fclose(f);
            }
            SDL_GL_SwapWindow(window);
            scene.EndFrame();
        }
    }
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
    SDL_Quit();
}
