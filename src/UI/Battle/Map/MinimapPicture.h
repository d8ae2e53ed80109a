#pragma once

// What the minimap shows, drawn into pictures: the land once, and whatever is on it with each new view.

#include "Match/Map/CellMask.h"
#include "Match/Map/MapBlueprint.h"
#include "Match/Picture/PlayerPicture.h"
#include "Presentation/Units/PlayerColors.h"
#include "UI/Battle/Map/MapPlot.h"

namespace Ordovan::UI {

class MinimapPicture {
public:
    using Roads = std::vector<std::vector<Engine::Vector2>>;

    /// `map` must outlive it.
    explicit MinimapPicture(const Match::MapBlueprint& map);

    int Width() const { return land_.Width(); }
    int Height() const { return land_.Height(); }
    const MapPlot& DrawLand(const Roads& roads);
    /// Armies, buildings, crystal and what the map offers to fight over, each in the colour of its side.
    const MapPlot& Show(const Match::PlayerPicture& picture);

private:
    void DrawCrystal(const Match::PlayerPicture& picture);
    void DrawBuilding(const Match::ViewEntity& building, Engine::Color color);
    void DrawObjectives(const Match::ViewProjection& view, const Presentation::PlayerColors& colors);

    const Match::MapBlueprint& map_;
    Match::CellMask blue_;
    MapPlot land_;
    MapPlot marks_;
};

}  // namespace Ordovan::UI
