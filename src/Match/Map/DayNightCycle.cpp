#include "Match/Map/DayNightCycle.h"

#include <cmath>

#include "Base/Numbers.h"

namespace Ordovan::Match::DayNightCycle {
namespace {

constexpr double HoursPerDay = 24;
constexpr double NightSightPenalty = 0.2;

constexpr double DawnBegins = 5;
constexpr double DawnEnds = 6.5;
constexpr double DuskBegins = 18.5;
constexpr double DuskEnds = 20.5;

double WithinDay(double hour) {
    const double rest = std::fmod(hour, HoursPerDay);
    return rest < 0 ? rest + HoursPerDay : rest;
}

}  // namespace

double ClockHour(double matchSeconds) {
    const bool hasBegun = std::isfinite(matchSeconds) && matchSeconds >= 0;
    return hasBegun ? WithinDay(StartHour + matchSeconds / CycleSeconds * HoursPerDay) : StartHour;
}

double DarknessAtHour(double hour) {
    if (!std::isfinite(hour)) {
        return 0;
    }
    const double time = WithinDay(hour);
    const double risen = (time - DawnBegins) / (DawnEnds - DawnBegins);
    const double fallen = (time - DuskBegins) / (DuskEnds - DuskBegins);
    return time < DuskBegins ? Clamp(1 - risen, 0, 1) : Clamp(fallen, 0, 1);
}

double UnitSightMultiplier(double matchSeconds) {
    return 1 - NightSightPenalty * DarknessAtHour(ClockHour(matchSeconds));
}

}  // namespace Ordovan::Match::DayNightCycle
