#include "Rules/Navigation/PilotSimulation.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "Base/Text.h"
#include "Base/Trigonometry.h"
#include "Definitions/GameDefinition.h"
#include "Match/Entities/GroundVector.h"

namespace Ordovan::Rules {

using namespace Match;

namespace {

constexpr double MaxAdvanceSeconds = 86400;
constexpr int MaxStepsAtOnce = 2;
/// World units a second.
constexpr double Speed = 16;
/// How far short of the barracks a blocked tank stops.
constexpr double StopClearance = 0.0001;

struct Range {
    double Min;
    double Max;

    bool Contains(double value) const { return value >= Min && value <= Max; }
};

/// The barracks, grown by what the tank's middle keeps clear of it.
constexpr double TankClearanceRadius = 6;
constexpr Range ObstacleX{199.33333333333334 - TankClearanceRadius, 220.66666666666666 + TankClearanceRadius};
constexpr Range ObstacleZ{183 - TankClearanceRadius, 207 + TankClearanceRadius};

/// The part of a way, from 0 to 1, that lies over `range`; nothing when it misses.
std::optional<Range> PartOver(const Range& range, double start, double end) {
    if (std::fabs(end - start) < 1e-12) {
        return range.Contains(start) ? std::optional(Range{0, 1}) : std::nullopt;
    }
    const double first = (range.Min - start) / (end - start);
    const double second = (range.Max - start) / (end - start);
    const Range part{std::max(0.0, std::min(first, second)), std::min(1.0, std::max(first, second))};
    return part.Min <= part.Max ? std::optional(part) : std::nullopt;
}

/// How much of the way, from 0 to 1, is free before the barracks; nothing when all of it is.
std::optional<double> PartBeforeObstacle(double startX, double startZ, double endX, double endZ) {
    const auto x = PartOver(ObstacleX, startX, endX);
    const auto z = PartOver(ObstacleZ, startZ, endZ);
    if (!x || !z || std::max(x->Min, z->Min) > std::min(x->Max, z->Max)) {
        return std::nullopt;
    }
    return std::max(x->Min, z->Min);
}

}  // namespace

double PilotSimulation::StartingCredits() const {
    return GameDefinition::Default.StartingCredits;
}

bool PilotSimulation::SetMoveTarget(double x, double z) {
    const Range mapX{0, static_cast<double>(GameDefinition::Default.MapWidth)};
    const Range mapZ{0, static_cast<double>(GameDefinition::Default.MapHeight)};
    if (!mapX.Contains(x) || !mapZ.Contains(z) || (ObstacleX.Contains(x) && ObstacleZ.Contains(z))) {
        return false;
    }
    targetX_ = x;
    targetZ_ = z;
    tank_.IsMoving = GroundVector{x - tank_.X, z - tank_.Z}.Length() > 0.001;
    return true;
}

int PilotSimulation::Advance(double seconds) {
    if (!(seconds >= 0 && seconds <= MaxAdvanceSeconds)) {
        return 0;
    }
    const double step = GameDefinition::Default.MovementTickRate;
    // Three tenths are three steps, although 0.3 / 0.1 is just below 3.
    const auto due = static_cast<std::int64_t>((accumulator_ + seconds + 1e-9) / step);
    accumulator_ = std::max(0.0, accumulator_ + seconds - step * static_cast<double>(due));
    const int run = static_cast<int>(std::min<std::int64_t>(due, MaxStepsAtOnce));
    for (int i = 0; i < run; ++i) {
        Step();
    }
    executedSteps_ += run;
    droppedSteps_ += due - run;
    droppedTime_ += step * static_cast<double>(due - run);
    return run;
}

void PilotSimulation::Step() {
    if (!tank_.IsMoving) {
        return;
    }
    const double x = targetX_ - tank_.X;
    const double z = targetZ_ - tank_.Z;
    const double distance = GroundVector{x, z}.Length();
    const double reach = Speed * GameDefinition::Default.MovementTickRate;
    // The tolerance leaves no grain of the way for a step of its own.
    const bool arrives = distance <= reach + 1e-9;
    const double length = arrives ? distance : reach;
    const double endX = arrives ? targetX_ : tank_.X + x / distance * reach;
    const double endZ = arrives ? targetZ_ : tank_.Z + z / distance * reach;
    tank_.HeadingRadians = Atan2(x, z);

    if (const auto free = PartBeforeObstacle(tank_.X, tank_.Z, endX, endZ)) {
        const double advance = std::max(0.0, *free * length - StopClearance);
        tank_.X += x / distance * advance;
        tank_.Z += z / distance * advance;
        tank_.IsMoving = false;
        return;
    }
    tank_.X = endX;
    tank_.Z = endZ;
    tank_.IsMoving = !arrives;
}

std::string PilotSimulation::RunDiagnosticProbe() {
    PilotSimulation simulation;
    const int steps = simulation.Advance(0.55);
    return FormatText(
        "[PilotSimulation Probe] Advance(0.55) -> executed {0} steps (expected 2), dropped {1}s (expected 0.300s)",
        {ToText(steps), ToText(simulation.DroppedTime(), 3)});
}

}  // namespace Ordovan::Rules
