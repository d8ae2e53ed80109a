#pragma once

// The hour of day on the battlefield, from the match clock alone: the rules shorten the sight of units by it, and the
// picture is lit by it. A day takes eight minutes and begins in the afternoon.
//
//     const double hour = DayNightCycle::ClockHour(match.Clock.Now);

namespace Ordovan::Match::DayNightCycle {

inline constexpr double CycleSeconds = 480;
/// The hour at which a match begins.
inline constexpr double StartHour = 14;

/// The hour of the day, from 0 up to 24. Before the match begins, and for what is no time, it is StartHour.
double ClockHour(double matchSeconds);
/// How dark it is, from 0 by day to 1 at full night. The hour may lie outside a day.
double DarknessAtHour(double hour);
/// What the sight of units is multiplied by: night takes up to a fifth.
double UnitSightMultiplier(double matchSeconds);

}  // namespace Ordovan::Match::DayNightCycle
