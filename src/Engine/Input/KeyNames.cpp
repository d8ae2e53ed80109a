#include "Engine/Input/KeyNames.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>
#include <algorithm>
#include <iterator>

namespace Ordovan::Engine {

namespace {

/// Keys that lie next to each other in both lists.
struct Run {
    SDL_Scancode First;
    Key Named;
    int Length = 1;
};

constexpr Run Runs[]{
    {SDL_SCANCODE_A, Key::A, 26},
    {SDL_SCANCODE_1, Key::Digit1, 9},
    {SDL_SCANCODE_0, Key::Digit0},
    {SDL_SCANCODE_KP_1, Key::Pad1, 9},
    {SDL_SCANCODE_KP_0, Key::Pad0},
    {SDL_SCANCODE_F1, Key::F1, 12},
    {SDL_SCANCODE_LEFT, Key::Left},
    {SDL_SCANCODE_RIGHT, Key::Right},
    {SDL_SCANCODE_UP, Key::Up},
    {SDL_SCANCODE_DOWN, Key::Down},
    {SDL_SCANCODE_HOME, Key::Home},
    {SDL_SCANCODE_END, Key::End},
    {SDL_SCANCODE_PAGEUP, Key::PageUp},
    {SDL_SCANCODE_PAGEDOWN, Key::PageDown},
    {SDL_SCANCODE_INSERT, Key::Insert},
    {SDL_SCANCODE_DELETE, Key::Delete},
    {SDL_SCANCODE_SPACE, Key::Space},
    {SDL_SCANCODE_TAB, Key::Tab},
    {SDL_SCANCODE_ESCAPE, Key::Escape},
    {SDL_SCANCODE_RETURN, Key::Enter},
    {SDL_SCANCODE_KP_ENTER, Key::PadEnter},
    {SDL_SCANCODE_BACKSPACE, Key::Backspace},
    {SDL_SCANCODE_MINUS, Key::Minus},
    {SDL_SCANCODE_EQUALS, Key::Equals},
    {SDL_SCANCODE_LSHIFT, Key::LeftShift},
    {SDL_SCANCODE_RSHIFT, Key::RightShift},
    {SDL_SCANCODE_LCTRL, Key::LeftControl},
    {SDL_SCANCODE_RCTRL, Key::RightControl},
    {SDL_SCANCODE_LALT, Key::LeftAlt},
    {SDL_SCANCODE_RALT, Key::RightAlt},
};

constexpr Key Offset(Key first, int steps) {
    return static_cast<Key>(static_cast<int>(first) + steps);
}

}  // namespace

Key KeyAtPlace(int scancode) {
    const auto* run = std::ranges::find_if(
        Runs, [&](const Run& keys) { return scancode >= keys.First && scancode < keys.First + keys.Length; });
    return run == std::end(Runs) ? Key::Count : Offset(run->Named, scancode - run->First);
}

Key KeyWithCap(int keycode, int scancode) {
    return keycode >= SDLK_a && keycode <= SDLK_z ? Offset(Key::A, keycode - SDLK_a) : KeyAtPlace(scancode);
}

std::string CapOf(const std::string& key) {
    const auto isLatin = [](SDL_Keycode cap) { return cap > SDLK_SPACE && cap <= 0xFF; };
    const SDL_Keycode cap = SDL_GetKeyFromScancode(SDL_GetScancodeFromName(key.c_str()));
    // Keyboards with other letters, such as Greek ones, show the English ones beside them.
    return isLatin(cap) && isLatin(SDL_GetKeyFromScancode(SDL_SCANCODE_A)) ? SDL_GetKeyName(cap) : key;
}

}  // namespace Ordovan::Engine
