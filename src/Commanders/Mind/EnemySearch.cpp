#include "Commanders/Mind/EnemySearch.h"

namespace Ordovan::Commanders {
namespace {

/// The map has so many rows of as many parts. Whoever stands in the middle of one sees nearly all of it.
constexpr int Rows = 4;
constexpr int Parts = Rows * Rows;
constexpr double PartSeconds = 60;

/// Row by row, there and back.
WorldPosition MiddleOfPart(const MatchState& state, int part) {
    const int row = part / Rows;
    const int column = row % 2 == 0 ? part % Rows : Rows - 1 - part % Rows;
    return {(column + 0.5) * state.MapWidth() / Rows, 0, (row + 0.5) * state.MapHeight() / Rows};
}

}  // namespace

std::optional<WorldPosition> EnemySearch::Tick(const AiWorldView& world, double now) {
    if (const auto base = world.EnemyBaseInSight()) {
        return base;
    }
    const auto start = world.EnemyStart();
    hasLeftStart_ = hasLeftStart_ || (start && world.IsInSight(*start));
    if (!hasLeftStart_) {
        return start;
    }
    for (int passed = 0; passed < Parts; ++passed) {
        if (now < nextPartAt_ && !world.IsInSight(MiddleOfPart(world.State(), part_))) {
            break;
        }
        part_ = (part_ + 1) % Parts;
        nextPartAt_ = now + PartSeconds;
    }
    return MiddleOfPart(world.State(), part_);
}

}  // namespace Ordovan::Commanders
