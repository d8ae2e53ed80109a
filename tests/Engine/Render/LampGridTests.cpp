/*
 * Checks which lamps a grid cell lists and in what order. A test fills a grid and reads one cell
 * through CellAt: an entry is the lamp's index in the filled list plus one, strongest first, and 0
 * means no lamp.
 */
#include <gtest/gtest.h>

#include "Engine/Render/OpenGl/LampGrid.h"

namespace Ordovan::Engine {
namespace {

const auto& CellAt(const LampGrid& grid, Vector2 place) {
    // The cast drops the fraction, so the place, a world x and z, has to lie within the grid.
    const glm::ivec2 cell((place - grid.Origin()) / LampGrid::CellSize);
    return grid.Cells()[cell.y * LampGrid::Side + cell.x];
}

TEST(LampGridTests, CellsKnowTheLampsThatReachThemStrongestFirst) {
    LampGrid grid;
    const LampFacts dim{.Position = {100, 3, 55}, .Range = 12, .Radiance = Vector3(1)};
    const LampFacts bright{.Position = {104, 3, 55}, .Range = 12, .Radiance = Vector3(9)};
    grid.Fill({dim, bright}, {100, 0, 50});
    EXPECT_EQ(CellAt(grid, {104, 55})[0], 2);
    EXPECT_EQ(CellAt(grid, {104, 55})[1], 1);
    EXPECT_EQ(CellAt(grid, {104, 55})[2], 0);
    EXPECT_EQ(CellAt(grid, {140, 55})[0], 0);
}

TEST(LampGridTests, CrowdedCellKeepsTheStrongest) {
    std::vector<LampFacts> lamps;
    for (int i = 0; i < 20; ++i) {
        lamps.push_back({.Position = {5, 0, 5}, .Radiance = Vector3(static_cast<float>(i + 1))});
    }
    LampGrid grid;
    grid.Fill(lamps, {0, 0, 0});
    const auto& kept = CellAt(grid, {5, 5});
    EXPECT_EQ(kept.front(), 20);
    EXPECT_EQ(kept.back(), 21 - LampGrid::LampsPerCell);
}

TEST(LampGridTests, ANearLanternCountsForMoreThanAFloodlightThatHardlyReaches) {
    // The floodlight is 40 away with a range of 50, so its greater radiance must have faded below
    // the lantern's.
    const LampFacts flood{.Position = {45, 3, 5}, .Range = 50, .Radiance = Vector3(150)};
    const LampFacts lantern{.Position = {5, 3, 5}, .Range = 12, .Radiance = Vector3(9)};
    LampGrid grid;
    grid.Fill({flood, lantern}, {0, 0, 0});
    EXPECT_EQ(CellAt(grid, {5, 5})[0], 2);
}

}  // namespace
}  // namespace Ordovan::Engine
