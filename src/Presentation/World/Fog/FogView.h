#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "Engine/Render/RenderSettings.h"
#include "Engine/Scene/Component.h"
#include "Match/Map/MapBlueprint.h"
#include "Match/Picture/FogCellState.h"
#include "Match/Picture/ViewProjection.h"

namespace Ordovan::Presentation {

using Match::FogCellState;

/// The fog of war: darkens the ground and all that stands there by what the viewer's team knows of it. Until the first
/// picture it hides everything.
///
///     auto& fog = node.Add<FogView>(application.Settings, blueprint);
///     fog.Present(view);                          // each new picture once
class FogView : public Engine::Component {
public:
    /// After the match has moved on, before MapView reads it.
    static constexpr int Order = 90;

    FogView(Engine::Node& node, Engine::RenderSettings& settings, const Match::MapBlueprint& map);

    void Present(const Match::ViewProjection& view);
    /// Hidden, it darkens nothing.
    void SetVisible(bool visible);

    /// From 0 to 1: how much the viewer stands in the land instead of above it. Unknown land is pale then, not dark.
    void SeeFromWithin(float share);
    bool IsSeenFromWithin() const { return paleness_ > 0.5f; }

    bool IsShown() const { return visible_ && IsRunning(); }
    int GridWidth() const { return gridWidth_; }
    int GridHeight() const { return gridHeight_; }
    /// The cell must be on the map.
    FogCellState StateAt(int cellX, int cellZ) const {
        return states_[static_cast<std::size_t>(cellZ) * gridWidth_ + cellX];
    }
    /// Whether nobody of the team has been at this place yet.
    bool Hides(const Match::WorldPosition& place) const;
    /// Rises whenever cells have changed.
    int ChangeCount() const { return changeCount_; }
    /// For the minimap, one texel a cell: black, as opaque as the cell is unknown.
    Engine::Texture& Picture() { return picture_; }

    void LateUpdate() override;
    void Enabled() override { ApplyShroud(); }
    void Disabled() override { ApplyShroud(); }

private:
    void Paint();
    /// Moves what is seen toward what is known, so that nothing jumps.
    void Fade(float seconds);
    void ApplyShroud();

    Engine::RenderSettings& settings_;
    bool visible_ = true;
    float paleness_ = 0;
    Engine::Vector2 mapSize_;
    int gridWidth_;
    int gridHeight_;
    std::optional<Match::ViewFog> shown_;
    int changeCount_ = 0;
    std::vector<FogCellState> states_;
    Engine::Texture picture_;

    /// Finer than the cells, with soft edges.
    int fineness_;
    Engine::Texture cover_;
    std::vector<std::uint8_t> wanted_;
    std::vector<std::uint8_t> seen_;
    bool fading_ = false;
};

}  // namespace Ordovan::Presentation
