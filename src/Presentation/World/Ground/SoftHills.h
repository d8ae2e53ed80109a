#pragma once

#include <vector>

#include "Engine/Render/RenderSettings.h"
#include "Engine/Scene/Component.h"
#include "Presentation/World/Ground/Lot.h"
#include "Presentation/World/Ground/MapTerrain.h"

namespace Ordovan::Presentation {

/// Lets the land of a battlefield rise and sink softly, in the picture alone: units and all else follow the ground, see
/// Engine::GroundSwell. Buildings level the ground that they stand on.
///
///     auto& hills = node.Add<SoftHills>(application.Settings);
///     hills.Raise(terrain, {});
///     hills.Level(lots);                          // whenever the buildings have changed
class SoftHills : public Engine::Component {
public:
    static constexpr int Order = 95;

    SoftHills(Engine::Node& node, Engine::RenderSettings& settings);

    /// Ruins, bridges and whatever lies on `level` stand on even ground.
    void Raise(const MapTerrain& terrain, std::vector<Lot> level);
    void Level(const std::vector<Lot>& lots);
    /// From 0 to 1: how much of the hills there is.
    void SetShare(float share);
    /// As it is seen now.
    const Engine::GroundSwell& Land() const { return settings_.Swell; }

    void LateUpdate() override;
    void Enabled() override { Apply(); }
    void Disabled() override { Apply(); }

private:
    void Apply();
    void Upload();

    Engine::RenderSettings& settings_;
    Engine::Vector2 size_{1};
    float share_ = 1;
    /// As the land was, as it is to be, and as it is seen now.
    ScalarField natural_;
    ScalarField wanted_;
    ScalarField seen_;
    bool moves_ = false;
    std::vector<Lot> lots_;
    std::unique_ptr<Engine::Texture> relief_;
};

}  // namespace Ordovan::Presentation
