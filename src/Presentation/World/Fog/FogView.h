#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "Base/Faults.h"
#include "Core/Vision/FogCellState.h"
#include "Engine/Render/RenderSettings.h"
#include "Engine/Scene/Component.h"
#include "Presentation/ViewSource.h"

namespace Ordovan::Presentation {

using Core::FogCellState;

/// The fog of war: darkens the ground and all that stands there by what the viewer's team knows of it. Without a
/// picture that is meant for its viewer it hides everything.
///
///     auto& fog = node.Add<FogView>(application.Settings);
///     fog.SetMapSize(768, 768);
///     fog.Bind([&] { return feed.Current(); });
class FogView : public Engine::Component {
public:
    /// After the match has moved on, before MapView reads it.
    static constexpr int Order = 90;

    FogView(Engine::Node& node, Engine::RenderSettings& settings);

    void Bind(ViewSource source);
    void SetMapSize(double width, double height);
    /// Hidden, it darkens nothing.
    void SetVisible(bool visible);
    /// Forgets the match: everything is unexplored again.
    void ResetMatchLifecycle();

    bool IsShown() const { return visible_ && IsRunning(); }
    /// Whether a picture of this match is shown, and not the darkness without one.
    bool HasFog() const { return hasFog_; }
    int GridWidth() const { return gridWidth_; }
    int GridHeight() const { return gridHeight_; }
    /// None while HasFog is false, and outside the grid.
    std::optional<FogCellState> TryGetCellState(int cellX, int cellZ) const;
    const Core::MatchStamp& AppliedStamp() const { return shown_.Stamp; }
    /// Rises whenever cells have changed.
    int ChangeCount() const { return changeCount_; }
    /// For the minimap, one texel a cell: black, as opaque as the cell is unknown.
    Engine::Texture& Picture() { return *picture_; }

    void LateUpdate() override;
    void Enabled() override;
    void Disabled() override;

private:
    /// What tells one fog from the next.
    struct Key {
        Core::MatchStamp Stamp;
        Core::ViewFogDto Fog;
        bool operator==(const Key&) const = default;
    };

    void Show(const Core::ViewProjection* view);
    void Forget();
    void HideAll();
    void SetGrid(int width, int height);
    void Paint();
    /// Moves what is seen toward what is known, so that nothing jumps.
    void Fade(float seconds);
    void ApplyShroud();

    Engine::RenderSettings& settings_;
    ViewSource source_;
    std::shared_ptr<const Core::ViewProjection> last_;
    bool dirty_ = true;
    bool visible_ = true;
    bool hasFog_ = false;
    Key shown_;
    Engine::Vector2 mapSize_;
    int gridWidth_ = 0;
    int gridHeight_ = 0;
    int changeCount_ = 0;
    std::vector<FogCellState> states_;
    std::unique_ptr<Engine::Texture> picture_;

    /// Finer than the cells, with soft edges.
    std::unique_ptr<Engine::Texture> cover_;
    std::vector<std::uint8_t> wanted_;
    std::vector<std::uint8_t> seen_;
    bool fading_ = false;
    Faults faults_{"OV Fog"};
};

}  // namespace Ordovan::Presentation
