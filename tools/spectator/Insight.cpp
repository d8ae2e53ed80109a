/*
 * Draws debugging marks over a running match. Draw refills two sets of ground lines, one for the
 * ways of units and one for blocked cells, from the match's current rules; each set is filled
 * between Begin and Finish. The match is only read, so watching does not change its course. Deeds
 * returns text instead, for the caller to show.
 */
#include "Insight.h"

#include <algorithm>

#include "Presentation/World/Ground/GroundLevels.h"

namespace Ordovan::Watch {

using namespace Engine;
using Presentation::GroundLevels::Markers;

namespace {

constexpr int MostWays = 512;
constexpr int MostRows = 1024;
constexpr double StuckSeconds = 2;
/// Cells to each side of the focus.
constexpr int Reach = 24;

constexpr Color Free{0.35f, 1, 0.45f, 0.7f};
constexpr Color Stuck{1, 0.2f, 0.15f, 0.95f};
constexpr Color Blocked{1, 0.45f, 0.1f, 0.3f};

}  // namespace

Insight::Insight(Node& node, const Hosting::MatchSession& match)
    : match_(match), ways_(node, "Way", MostWays), cells_(node, "Blocked cells", MostRows) {}

void Insight::Draw(const Vector3& focus) {
    DrawWays();
    DrawBlockedCells(focus);
}

// Finishes both sets with nothing in them, which clears what the last Draw left on the ground.
void Insight::Hide() {
    for (Presentation::GroundLines* lines : {&ways_, &cells_}) {
        lines->Begin();
        lines->Finish();
    }
}

void Insight::DrawWays() {
    ways_.Begin();
    const Rules::MatchRules& rules = match_.Rules();
    for (const auto& [id, record] : rules.Orders.Book.All()) {
        const auto unit = rules.State().TryGetLiving(record.Key);
        if (!unit || !record.IsMoving()) {
            continue;
        }
        const bool isStuck = record.Progress.StuckSeconds > StuckSeconds;
        // Starts at the unit itself and goes on with the points still ahead, from PathIndex, so
        // the part already travelled is not shown.
        std::vector<Vector3> way{{unit->Position.X, Markers, unit->Position.Z}};
        for (std::size_t i = record.Journey.PathIndex; i < record.Journey.Path.size(); ++i) {
            way.emplace_back(record.Journey.Path[i].X, Markers, record.Journey.Path[i].Z);
        }
        if (isStuck) {
            // Must come before the line is drawn, which moves the points out of the list.
            ways_.Circle(way.front(), 4, 0.6f, Stuck);
        }
        // A unit with no points left has just its own place here, which makes no line; if stuck,
        // it still gets its circle.
        if (way.size() > 1) {
            ways_.Draw(std::move(way), 0.4f, isStuck ? Stuck : Free);
        }
    }
    ways_.Finish();
}

void Insight::DrawBlockedCells(const Vector3& focus) {
    cells_.Begin();
    const Match::OccupancyGrid& grid = match_.Rules().Grid;
    const auto size = static_cast<float>(grid.Blueprint().GridSize());
    const int middleX = static_cast<int>(focus.x / size);
    const int middleZ = static_cast<int>(focus.z / size);
    const auto isBlocked = [&](int x, int z) {
        // The reach is tested first, so cells too far to the side end a run and are not looked up
        // in the grid.
        return std::abs(x - middleX) <= Reach && !grid.IsWalkableFor({x, z}, true);
    };
    for (int z = std::max(middleZ - Reach, 0); z <= std::min(middleZ + Reach, grid.Blueprint().GridHeight() - 1); ++z) {
        // Neighbours in a row are one wide line.
        for (int x = std::max(middleX - Reach, 0); x < grid.Blueprint().GridWidth(); ++x) {
            const int first = x;
            // Runs on to the first free cell, which the outer loop may then skip. With cells 3 to
            // 5 blocked and a size of 2, one line goes from X 6 to X 12.
            while (x < grid.Blueprint().GridWidth() && isBlocked(x, z)) {
                ++x;
            }
            if (x > first) {
                // The line lies along the middle of the row, and its width of 0.9 cells leaves a
                // gap between rows.
                const float height = (static_cast<float>(z) + 0.5f) * size;
                cells_.Draw({{static_cast<float>(first) * size, Markers, height},
                             {static_cast<float>(x) * size, Markers, height}},
                            0.9f * size, Blocked);
            }
        }
    }
    cells_.Finish();
}

std::string Insight::Deeds() const {
    std::string text;
    for (const std::string& deeds : match_.Computers().Deeds()) {
        // The line break comes first, so the text can be put straight after a caller's own line.
        text += "\n" + deeds;
    }
    return text;
}

}  // namespace Ordovan::Watch
