#pragma once

// What a browser does differently from a system where the game is a program of its own: one folder for each.

#include <chrono>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "Engine/Input/InputDevices.h"
#include "Engine/System/DeviceFacts.h"

struct SDL_Window;

namespace Ordovan::Engine {

class Application;
class InputField;

namespace Host {

PlatformKind Kind();

/// The player has nothing finer than fingers: a phone or a tablet.
bool HasOnlyFingers();

/// Until the player leaves. A browser calls for each frame by itself: there this returns at once, and the application
/// lives as long as the page.
void Run(std::shared_ptr<Application> application);
/// A browser can't wait: it leaves out the frames that come before.
void SleepUntil(std::chrono::steady_clock::time_point time);

/// The server that handed out the page, such as "friend.example:7717". Empty elsewhere.
std::string PageServer();

/// Where a browser finds the licences of what others have made in this program: scripts/notices writes them. Empty when
/// nobody has.
std::string Notices();

/// For other programs to paste. False when the system refuses.
bool Copy(const std::string& text);

/// Without a sound card, the system's libraries fill the terminal each time that one is looked for.
void HushSoundLibraries();

/// Brings the keyboard of a phone for a field that a finger has chosen; null puts it away. Each frame.
void BringKeyboard(const InputField* field);
/// What was written with it since the last frame.
std::optional<TextEvent> TakeWriting();

/// iPhones show no page in full screen, and a phone's own game always is.
bool CanFillScreen();
bool FillsScreen(SDL_Window* window);
/// False when the system refuses. A browser allows it only while it reports a click.
bool FillScreen(SDL_Window* window, bool on);
/// False when the desktop keeps its size, as where windows lie side by side.
bool Resize(SDL_Window* window, int width, int height);

/// While the player has something to lose, a browser asks before it leaves the page. Each frame.
void GuardBattle(bool isOn);
/// While others wait for the player, a browser lets the game go on though nobody sees its page. Each frame.
void GoOnUnseen(bool isOn);

/// False while a browser has no room for what the game has saved, which it tells only afterwards. It is tried again.
bool KeepsFiles();

/// A browser fetches files of the game that are not there yet: ask again.
bool HasFile(const std::filesystem::path& file);

/// Of the graphics card that draws.
std::string GraphicsName();
/// A browser may take the graphics card away for a while, and all that it held. When it is back, whoever draws hears of
/// that once more.
bool HasGraphics();
/// False when that happened meanwhile, and the rest of `work` was left out.
bool Draw(const std::function<void()>& work);
/// For how long the machine has slept since it was started. 0 in a browser: HasGraphics tells what comes of it.
double SecondsAsleep();

}  // namespace Host
}  // namespace Ordovan::Engine
