#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "Engine/System/Application.h"
#include "Presentation/World/EnvironmentController.h"
#include "Presentation/World/FogView.h"
#include "Presentation/World/MapView.h"

namespace Ordovan::MapTour {

/// Where a visit starts.
struct Entrance {
    std::string Biome = "temperate";
    std::uint32_t Seed = 7;
    /// None is what the machine can do.
    std::optional<Engine::RenderQuality> Quality;
    Engine::Vector2 Focus{384};
    float Zoom = 120;
    float Yaw = 0;
    bool HasFog = false;

    /// One argument of the command line.
    void Read(std::string_view argument);
};

/// Walks over a map with the keys: W A S D, Q and E to turn, wheel to zoom, N for the next seed, B for the
/// next biome, F for the fog of war.
class MapVisit : public Engine::Component {
public:
    MapVisit(Engine::Node& node, Engine::Application& application, const Entrance& entrance);

    void Update() override;
    void DrawOverlay() override;

private:
    void ShowMap();
    /// As a team would know the map that has its base there and one scout.
    std::shared_ptr<const Core::ViewProjection> LookFromBase() const;
    void ReadKeys();
    void MoveCamera();

    Engine::Application& application_;
    Entrance place_;
    Engine::Node& eye_;
    Presentation::EnvironmentController& environment_;
    Presentation::MapView& map_;
    Presentation::FogView& fog_;
    std::shared_ptr<const Core::ViewProjection> view_;
    double buildMilliseconds_ = 0;
    float frameTime_ = 0;
};

}  // namespace Ordovan::MapTour
