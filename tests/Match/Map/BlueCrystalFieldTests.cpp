#include <gtest/gtest.h>

#include "Match/Map/BlueCrystal.h"
#include "Match/TestGrid.h"

namespace Ordovan::Match {
namespace {

MapBlueprintParts WithCrystal(const std::vector<CellCoordinate>& cells) {
    MapBlueprintParts parts = TestGrid::Open(96, 96);
    for (const CellCoordinate cell : cells) {
        parts.ResourceFields.push_back({cell.X, cell.Z, 300, 300});
    }
    return parts;
}

TEST(BlueCrystalFieldTests, TheFieldsFarthestFromTheBasesAreBlue) {
    std::vector<CellCoordinate> cells;
    for (int x = 0; x < 8; ++x) {
        cells.push_back({20 + x, 10});
        cells.push_back({20 + x, 40});
    }
    cells.push_back({60, 90});
    MapBlueprintParts parts = WithCrystal(cells);
    parts.BaseSites = {{1, TestGrid::At(20, 10), 0}};
    // The lone cell is farther away than any other; the row at z = 40 comes next, from its far end.
    EXPECT_EQ(SelectBlueCrystal(MapBlueprint(parts)),
              (std::vector<CellCoordinate>{{22, 40}, {23, 40}, {24, 40}, {25, 40}, {26, 40}, {27, 40}, {60, 90}}));
}

TEST(BlueCrystalFieldTests, OnePatchHoldsOneField) {
    // A second field would begin within 48 units of the first.
    EXPECT_EQ(SelectBlueCrystal(MapBlueprint(WithCrystal({{5, 5}, {6, 5}, {10, 5}}))),
              (std::vector<CellCoordinate>{{5, 5}, {6, 5}}));
    EXPECT_TRUE(SelectBlueCrystal(MapBlueprint(WithCrystal({}))).empty());
}

}  // namespace
}  // namespace Ordovan::Match
