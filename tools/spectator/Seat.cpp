/*
 * Reads one word at a time into the Seat, trying quality, biome, bare number and then the named
 * numbers. The first that fits takes the word.
 */
#include "Seat.h"

#include <algorithm>
#include <array>

#include "Base/CommandLine.h"
#include "Definitions/BiomeDefinitions.h"

namespace Ordovan::Watch {

bool Seat::Read(std::string_view word) {
    constexpr std::array<std::string_view, 4> Qualities{"auto", "low", "medium", "high"};
    if (const auto quality = std::ranges::find(Qualities, word); quality != Qualities.end()) {
        // The place in the list becomes the enum value, so "medium" is 2; both must keep the same
        // order.
        Quality = static_cast<Presentation::GraphicsQuality>(quality - Qualities.begin());
        return true;
    }
    if (BiomeDefinitions::TryGet(word)) {
        Biome = word;
        return true;
    }
    if (const auto seed = ParseNumber<std::int32_t>(word)) {
        Seed = *seed;
        return true;
    }
    // Starts from what an earlier word set: x=500 gives (500, 384), and a later z=200 makes it
    // (500, 200).
    Engine::Vector2 focus = Focus.value_or(Engine::Vector2(384));
    if (ReadNumber(word, "x=", focus.x) || ReadNumber(word, "z=", focus.y)) {
        Focus = focus;
        return true;
    }
    return ReadNumber(word, "zoom=", Zoom) || ReadNumber(word, "yaw=", Yaw) || ReadNumber(word, "minutes=", Minutes);
}

}  // namespace Ordovan::Watch
