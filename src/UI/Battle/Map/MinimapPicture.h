#pragma once

// What the minimap shows, drawn into pictures: the land once, and whatever is on it with each new view.

#include "Match/Map/CellMask.h"
#include "Match/Map/MapBlueprint.h"
#include "Match/Picture/PlayerPicture.h"
#include "Presentation/World/MapView.h"
#include "UI/Battle/Map/MapPlot.h"
#include "UI/Look/Pictures/MapPicture.h"

namespace Ordovan::UI {

class MinimapPicture {
public:
    /// `map` must outlive it.
    explicit MinimapPicture(const Match::MapBlueprint& map);

    const MapPlot& Land() const { return land_; }
    const MapPlot& Marks() const { return marks_; }
    const MapPlot& DrawLand(const Presentation::MapView& land);
    /// Armies, buildings, crystal and what the map offers to fight over, each in the colour of its side.
    const MapPlot& Show(const Match::PlayerPicture& picture);

private:
    void DrawCrystal(const Match::PlayerPicture& picture);
    void DrawBuilding(const Match::ViewEntity& building, Engine::Color color);
    void DrawObjectives(const Match::ViewProjection& view);

    const Match::MapBlueprint& map_;
    MapInk ink_;
    Match::CellMask blue_;
    MapPlot land_;
    MapPlot marks_;
};

}  // namespace Ordovan::UI
