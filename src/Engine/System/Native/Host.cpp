#include "Engine/System/Host.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>
#include <ctime>
#include <epoxy/gl.h>
#include <thread>

#include "Engine/System/Application.h"
#include "Engine/System/Folders.h"

namespace Ordovan::Engine::Host {

namespace {

void SayNothing(const char*, int, const char*, int, const char*, ...) {}

}  // namespace

PlatformKind Kind() {
#if defined(__ANDROID__) || defined(__IPHONEOS__)
    return PlatformKind::Mobile;
#else
    return PlatformKind::Desktop;
#endif
}

bool HasOnlyFingers() {
    return SDL_HasScreenKeyboardSupport();
}

void Run(std::shared_ptr<Application> application) {
    application->Run();
}

void SleepUntil(std::chrono::steady_clock::time_point time) {
    std::this_thread::sleep_until(time);
}

std::string PageServer() {
    return {};
}

std::string Notices() {
    const std::filesystem::path file = ProgramFolder() / "notices.txt";
    return std::filesystem::exists(file) ? file.string() : "";
}

bool Copy(const std::string& text) {
    return SDL_SetClipboardText(text.c_str()) == 0;
}

void HushSoundLibraries() {
    constexpr bool replaces = false;
    SDL_setenv("ALSOFT_LOGLEVEL", "0", replaces);
    if (void* alsa = SDL_LoadObject("libasound.so.2")) {
        using SetHandler = int (*)(decltype(&SayNothing));
        if (const auto set = reinterpret_cast<SetHandler>(SDL_LoadFunction(alsa, "snd_lib_error_set_handler"))) {
            set(SayNothing);
        }
    }
}

void BringKeyboard(const InputField*) {}

std::optional<TextEvent> TakeWriting() {
    return std::nullopt;
}

bool CanFillScreen() {
    return Kind() == PlatformKind::Desktop;
}

bool FillsScreen(SDL_Window* window) {
    return (SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN) != 0;
}

bool FillScreen(SDL_Window* window, bool on) {
    return SDL_SetWindowFullscreen(window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0) == 0;
}

void GuardBattle(bool) {}
void GoOnUnseen(bool) {}

bool KeepsFiles() {
    return true;
}

bool HasFile(const std::filesystem::path& file) {
    return std::filesystem::exists(file);
}

std::string GraphicsName() {
    return reinterpret_cast<const char*>(glGetString(GL_RENDERER));
}

bool HasGraphics() {
    return true;
}

bool Draw(const std::function<void()>& work) {
    work();
    return true;
}

double SecondsAsleep() {
    // Only one of them goes on meanwhile.
    timespec all{};
    timespec awake{};
    clock_gettime(CLOCK_BOOTTIME, &all);
    clock_gettime(CLOCK_MONOTONIC, &awake);
    return static_cast<double>(all.tv_sec - awake.tv_sec) + 1e-9 * static_cast<double>(all.tv_nsec - awake.tv_nsec);
}

}  // namespace Ordovan::Engine::Host
