#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "Base/Faults.h"
#include "Engine/Render/Material.h"
#include "Engine/Render/MeshRenderer.h"
#include "Engine/Scene/Component.h"
#include "Presentation/ViewSource.h"

namespace Ordovan::Presentation {

enum class FogCellState : std::uint8_t { Unexplored, Explored, Visible };

/// The fog of war over the battlefield. Without a picture that is meant for its viewer it hides everything.
///
///     auto& fog = node.Add<FogView>();
///     fog.SetMapSize(768, 768);
///     fog.Bind([&] { return feed.Current(); });
class FogView : public Engine::Component {
public:
    static constexpr int Order = 90;

    explicit FogView(Engine::Node& node);

    void Bind(ViewSource source);
    void SetMapSize(double width, double height);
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
    /// One texel a cell: black, as opaque as the cell is unknown.
    const Engine::Texture& Picture() const { return *picture_; }

    void LateUpdate() override;

private:
    /// What tells one fog from the next.
    struct Key {
        Core::MatchStamp Stamp;
        int ViewerTeam = 0;
        Core::ViewFogDto Fog;
        bool operator==(const Key&) const = default;
    };

    void Show(const Core::ViewProjection* view);
    void HideAll();
    void SetGrid(int width, int height);
    void Paint();

    ViewSource source_;
    std::shared_ptr<const Core::ViewProjection> last_;
    bool dirty_ = true;
    bool visible_ = true;
    bool hasFog_ = false;
    Key shown_;
    int gridWidth_ = 96;
    int gridHeight_ = 96;
    int changeCount_ = 0;
    std::vector<FogCellState> states_;
    Engine::Mesh sheet_{"Fog of war"};
    Engine::Material surface_;
    std::unique_ptr<Engine::Texture> picture_;
    Engine::MeshRenderer* renderer_ = nullptr;
    Faults faults_{"OV Fog"};
};

}  // namespace Ordovan::Presentation
