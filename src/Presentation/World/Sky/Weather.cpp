#include "Presentation/World/Sky/Weather.h"

#include <limits>

namespace Ordovan::Presentation {

namespace {

constexpr double ShortestSeconds = 120;
constexpr double LongestSeconds = 210;

}  // namespace

void Forecast::Advance(double now, const Climate& climate, Weather& weather) {
    if (now < next_) {
        return;
    }
    next_ = now + ShortestSeconds + (LongestSeconds - ShortestSeconds) * random_.Fraction();
    const double luck = random_.Fraction();
    const double mist = random_.Fraction();
    weather.Kind = luck < climate.Clear   ? WeatherKind::Clear
                   : luck < climate.Light ? WeatherKind::Light
                                          : WeatherKind::Storm;
    weather.HasMist = weather.Kind != WeatherKind::Storm && mist < climate.Mist;
}

void Forecast::Hold() {
    next_ = std::numeric_limits<double>::infinity();
}

}  // namespace Ordovan::Presentation
