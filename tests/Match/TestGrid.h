#pragma once

// The ground of a match, drawn as text: '#' is rock, '~' water, '*' crystal, anything else open. The first line lies
// at z = 0, a character is one cell of 8 x 8 units.
//
//     TestGrid ground({"...",
//                      ".#."});
//     ground.Grid.IsWalkable({1, 1});  // false

#include <concepts>
#include <memory>
#include <string>
#include <vector>

#include "Match/Ground/OccupancyGrid.h"

namespace Ordovan::Match {

struct TestGrid {
    explicit TestGrid(const std::vector<std::string>& rows) : TestGrid(Draw(rows)) {}
    /// A template so that text in braces always means a drawing.
    template <std::same_as<MapBlueprintParts> Parts>
    explicit TestGrid(Parts parts) : Grid(std::make_shared<const MapBlueprint>(std::move(parts))) {}

    /// A map of nothing.
    static MapBlueprintParts Open(int columns, int rows) {
        MapBlueprintParts parts;
        parts.MapName = "Test";
        parts.Biome = "desert";
        parts.ContentRevision = "3";
        parts.RulesRevision = "1";
        parts.MapWidth = CellSize * columns;
        parts.MapHeight = CellSize * rows;
        parts.GridSize = CellSize;
        parts.Provenance = BlueprintProvenance("drawn", "1", "", 1);
        return parts;
    }

    /// The centre of a cell.
    static WorldPosition At(int cellX, int cellZ) { return {(cellX + 0.5) * CellSize, 0, (cellZ + 0.5) * CellSize}; }

    static constexpr double CellSize = 8;
    OccupancyGrid Grid;

private:
    static MapBlueprintParts Draw(const std::vector<std::string>& rows) {
        const int width = static_cast<int>(rows.front().size());
        const int height = static_cast<int>(rows.size());
        MapBlueprintParts parts = Open(width, height);
        for (int z = 0; z < height; ++z) {
            const std::string& row = rows[static_cast<std::size_t>(z)];
            for (int x = 0; x < width; ++x) {
                const char symbol = row[static_cast<std::size_t>(x)];
                if (symbol == '*') {
                    parts.ResourceFields.push_back({x, z, 100, 100});
                } else if (symbol == '#' || symbol == '~') {
                    // One obstacle for the whole run of equal cells.
                    int end = x;
                    while (end + 1 < width && row[static_cast<std::size_t>(end) + 1] == symbol) {
                        ++end;
                    }
                    const auto kind = symbol == '#' ? ObstacleKind::Rock : ObstacleKind::River;
                    parts.Obstacles.push_back({kind, "", (x + end + 1) * CellSize / 2, (z + 0.5) * CellSize,
                                               (end - x + 1) * CellSize, CellSize, 1, 0, true});
                    x = end;
                }
            }
        }
        return parts;
    }
};

}  // namespace Ordovan::Match
