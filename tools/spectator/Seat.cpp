#include "Seat.h"

#include <array>
#include <charconv>

#include "Definitions/BiomeDefinitions.h"

namespace Ordovan::Watch {

void Seat::Read(std::string_view argument) {
    constexpr std::array Qualities{"auto", "low", "medium", "high"};
    for (std::size_t i = 0; i < Qualities.size(); ++i) {
        if (argument == Qualities[i]) {
            Quality = static_cast<Presentation::GraphicsQuality>(i);
        }
    }
    if (BiomeDefinitions::TryGet(argument)) {
        Biome = argument;
    }
    const auto number = [](std::string_view text, auto& value) {
        return std::from_chars(text.data(), text.data() + text.size(), value).ec == std::errc();
    };
    const auto named = [&](std::string_view name, auto& value) {
        return argument.starts_with(name) && number(argument.substr(name.size()), value);
    };
    Engine::Vector2 focus = Focus.value_or(Engine::Vector2(384));
    if (named("x=", focus.x) || named("z=", focus.y)) {
        Focus = focus;
    }
    named("zoom=", Zoom);
    named("yaw=", Yaw);
    named("minutes=", Minutes);
    number(argument, Seed);
}

}  // namespace Ordovan::Watch
