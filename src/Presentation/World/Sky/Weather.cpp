/*
 * Works out the weather from the match's id and time alone, by replaying its spells from the
 * start, so nothing has to be stored or sent.
 */
#include "Presentation/World/Sky/Weather.h"

#include "Base/RandomStream.h"

namespace Ordovan::Presentation {

namespace {

constexpr double ShortestSeconds = 120;
constexpr double LongestSeconds = 210;

}  // namespace

Weather ForecastOf(const Climate& climate, const Uid& match, double matchTime) {
    RandomStream random(static_cast<std::uint32_t>(std::hash<Uid>{}(match)) | 1);
    double until = 0;
    double luck = 0;
    double mist = 0;
    // Each spell takes three draws in this order; changing that changes all later weather.
    do {
        luck = random.Fraction();
        mist = random.Fraction();
        until += ShortestSeconds + (LongestSeconds - ShortestSeconds) * random.Fraction();
    } while (until <= matchTime);
    // By default, luck of 0.5 is clear, 0.7 light and 0.9 a storm.
    if (luck >= climate.Light) {
        return {.Kind = WeatherKind::Storm};
    }
    return {.Kind = luck < climate.Clear ? WeatherKind::Clear : WeatherKind::Light, .HasMist = mist < climate.Mist};
}

}  // namespace Ordovan::Presentation
