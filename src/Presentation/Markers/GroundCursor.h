#pragma once

#include "Definitions/Faction.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Scene/Component.h"
#include "Match/Ground/CellRectangle.h"

namespace Ordovan::Presentation {

/// What the player holds over the ground: a building that looks for its place, or the circle that a strike will hit.
///
///     cursor.ShowBuilding("Barracks", faction, {12, 20, 3, 3}, true);
///     cursor.Hide();
class GroundCursor final : public Engine::Component {
public:
    GroundCursor(Engine::Node& node, double cellSize);

    /// With the cells that it would take, green or red, and some of the grid around them.
    void ShowBuilding(Name building, Faction faction, const Match::CellRectangle& cells, bool fits);
    /// Where a building may stand, as long as one is held: it must reach into some cells, and keep out of others.
    void SetReach(const std::vector<Match::CellRectangle>& reach, const std::vector<Match::CellRectangle>& taken);
    void ShowCircle(const Match::WorldPosition& center, double radius);
    void Hide();
    /// A building looks for its place.
    bool HoldsBuilding() const { return site_.IsActive(); }

private:
    void Hold(Name building, Faction faction, const Match::CellRectangle& cells);

    float cellSize_;
    Engine::Material paint_;
    Engine::Material ghostPaint_;
    Engine::Mesh footprint_{"Footprint"};
    Engine::Mesh grid_{"Build grid"};
    Engine::Mesh circle_;
    Engine::Mesh reach_{"Build reach"};
    Engine::Mesh takenGround_{"Taken ground"};
    Engine::Node& site_;
    Engine::MeshRenderer& cells_;
    Engine::MeshRenderer& ground_;
    Engine::MeshRenderer& taken_;
    Engine::MeshRenderer& target_;
    /// The model of `building_`.
    Engine::Handle<Engine::Node> ghost_;
    Name building_;
};

}  // namespace Ordovan::Presentation
