#pragma once

#include <vector>

#include "Engine/Render/Components/MeshRenderer.h"
#include "Presentation/World/Fog/FogView.h"

namespace Ordovan::Presentation {

class MapWorld;

/// Keeps what stands on unexplored ground from showing as a dark shape against what lies behind it. What has been seen
/// once stays.
class FogReveal {
public:
    explicit FogReveal(MapWorld& world);

    /// None shows everything.
    void Follow(const FogView* fog);

private:
    struct Prop {
        std::vector<Engine::Handle<Engine::MeshRenderer>> Renderers;
        /// The cells below it.
        int Left;
        int Near;
        int Right;
        int Far;
        bool Shown = true;
    };

    void AddProp(const Engine::Node& node);
    void Show(Prop& prop, bool shown);
    void ShowEverything();
    void Apply();
    bool IsRevealed(int x, int z) const { return revealed_[static_cast<std::size_t>(z) * width_ + x]; }

    MapWorld& world_;
    int width_;
    int height_;
    std::vector<Prop> props_;
    /// Empty while everything is shown.
    std::vector<bool> revealed_;
    int changeCount_ = -1;
};

}  // namespace Ordovan::Presentation
