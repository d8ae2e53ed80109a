#include <gtest/gtest.h>

#include "UI/Battle/Map/MapPlot.h"

namespace Ordovan::UI {
namespace {

constexpr Engine::Color Ink{1, 0, 0, 1};

int Marked(const MapPlot& plot) {
    int marked = 0;
    for (int row = 0; row < plot.Height(); ++row) {
        for (int column = 0; column < plot.Width(); ++column) {
            marked += plot.At(column, row) == Ink;
        }
    }
    return marked;
}

TEST(MapPlotTests, WhatStandsAtTheEdgeShowsWhole) {
    for (const Engine::Vector2 corner : {Engine::Vector2(0, 0), Engine::Vector2(768, 768), Engine::Vector2(768, 0)}) {
        MapPlot plot({768, 768}, 192, 192);
        plot.Box(corner, {0, 0}, Ink, 3);
        EXPECT_EQ(9, Marked(plot)) << corner.x << ' ' << corner.y;
    }
}

TEST(MapPlotTests, PlacesAreThoseOfTheBattlefield) {
    MapPlot plot({100, 200}, 50, 100);
    plot.Box({20, 100}, {4, 8}, Ink);
    EXPECT_EQ(8, Marked(plot));
    EXPECT_EQ(Ink, plot.At(10, 50));
    EXPECT_NE(Ink, plot.At(20, 50));

    plot.Line({{0, 200}, {500, 200}, {-50, -50}}, 2, Ink);  // Runs off the map and back.
    plot.Diamond({99, 0}, 3, Ink);
    EXPECT_EQ(Ink, plot.At(49, 0));
}

}  // namespace
}  // namespace Ordovan::UI
