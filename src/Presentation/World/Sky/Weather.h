#pragma once

#include <cstdint>

#include "Base/Ids.h"
#include "Engine/Math.h"

namespace Ordovan::Presentation {

/// What comes down, or along, when the weather is bad.
enum class Downfall : std::uint8_t { Rain, Snow, Sand, Ash };

/// The weather that a biome has.
struct Climate {
    Downfall Falls = Downfall::Rain;
    /// Shares of the time in which it is clear, and in which it is no worse than light.
    double Clear = 0.58;
    double Light = 0.86;
    /// How often mist lies over the ground, outside of storms.
    double Mist = 0.18;
    /// What the air looks like in a storm by day.
    Engine::Color Air = Engine::Color::Hex(0x7C8A92);
    bool HasLightning = true;
};

enum class WeatherKind : std::uint8_t { Clear, Light, Storm };

/// The weather over a battlefield now. It is only seen and heard: the rules know nothing of it. Whoever plays sounds
/// finds it as scene.Shared<Weather>().
struct Weather {
    WeatherKind Kind = WeatherKind::Clear;
    bool HasMist = false;
    /// How often there has been lightning.
    int Flashes = 0;
};

/// The weather of a match at one moment: it turns every two or three minutes, and is the same for all who play.
///
///     const Weather now = ForecastOf(look.Weather, view.Stamp.MatchUid, view.ServerTime);
Weather ForecastOf(const Climate& climate, const Uid& match, double matchTime);

}  // namespace Ordovan::Presentation
