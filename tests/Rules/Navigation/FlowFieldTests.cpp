/*
 * Checks the flow field against a slow but simple search on 60 random maps. For each map the
 * search yields the exact length from every cell that can reach the goal, and the field is then
 * stepped until it covers each of those cells. The next cell it names must be shorter by exactly
 * the cost of the move, so any of several equally short ways passes.
 */
#include <cmath>
#include <gtest/gtest.h>
#include <map>

#include "Base/RandomStream.h"
#include "Match/TestGrid.h"
#include "Rules/Navigation/FlowField.h"

namespace Ordovan::Rules {
namespace {

constexpr int Size = 24;

/// From everywhere, in steps of 5 over an edge and 7 over a corner, found by trying until nothing gets shorter.
std::map<int, int> ShortestToGoal(const WalkableAreas& areas, int goal) {
    std::map<int, int> lengths{{goal, 0}};
    const auto isFree = [&](int x, int z) {
        return x >= 0 && x < Size && z >= 0 && z < Size && areas.IsWalkable(x + z * Size);
    };
    for (bool changes = true; changes;) {
        changes = false;
        // Goes over a copy, because new cells are added to the map inside the loop.
        for (const auto& [cell, length] : std::map(lengths)) {
            const int x = cell % Size;
            const int z = cell / Size;
            for (int side = 0; side < 9; ++side) {
                const int toX = x + side % 3 - 1;
                const int toZ = z + side / 3 - 1;
                const int longer = length + (toX != x && toZ != z ? 7 : 5);
                // Side 4 is the cell itself. A move over a corner needs both cells beside it free;
                // for a move over an edge those two checks fall on the cell itself and on its
                // neighbour.
                if (side != 4 && isFree(toX, toZ) && isFree(x, toZ) && isFree(toX, z)) {
                    const auto [known, isNew] = lengths.try_emplace(toX + toZ * Size, longer);
                    changes |= isNew || longer < known->second;
                    known->second = std::min(known->second, longer);
                }
            }
        }
    }
    return lengths;
}

TEST(FlowField, KnowsTheShortestWayFromEverywhere) {
    RandomStream random(7);
    for (int map = 0; map < 60; ++map) {
        std::vector<std::string> rows(Size, std::string(Size, '.'));
        for (std::string& row : rows) {
            for (char& cell : row) {
                // Map 0 is quite open, and on map 59 about 59 of 100 cells are blocked.
                cell = random.Inclusive(0, 99) < map ? '#' : '.';
            }
        }
        // The goal lies here and must stay walkable.
        rows[9][9] = '.';
        const TestGrid ground(rows);
        const WalkableAreas areas(ground.Grid, {});
        const int goal = 9 + 9 * Size;
        const std::map<int, int> lengths = ShortestToGoal(areas, goal);
        FlowField field(ground.Grid, areas, goal);
        for (const auto& [start, length] : lengths) {
            // Ends because the list holds only cells that are joined to the goal.
            while (!field.Reaches(start)) {
                field.Step();
            }
            if (start != goal) {
                const int next = field.NextCell(start);
                const bool isDiagonal = next % Size != start % Size && next / Size != start / Size;
                ASSERT_EQ(lengths.at(next), length - (isDiagonal ? 7 : 5)) << map << ", from " << start;
            }
        }
    }
}

}  // namespace
}  // namespace Ordovan::Rules
