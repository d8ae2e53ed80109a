#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "Engine/Render/Light.h"
#include "Engine/System/Application.h"
#include "Hosting/MatchSession.h"
#include "Presentation/Effects/ImpactEffects.h"
#include "Presentation/Markers/PlayerSelection.h"
#include "Presentation/Units/EntityView.h"
#include "Presentation/World/MapView.h"

namespace Ordovan::Watch {

/// What to watch, and from where.
struct Seat {
    std::string Biome = "temperate";
    std::uint32_t Seed = 7;
    /// Played without a picture first.
    double Minutes = 0;
    std::optional<Engine::RenderQuality> Quality;
    /// None follows the fighting.
    std::optional<Engine::Vector2> Focus;
    float Zoom = 90;
    float Yaw = 0;

    /// One argument of the command line.
    void Read(std::string_view argument);
};

/// Two computer commanders fight, and the first one's picture of it is shown: W A S D, Q and E and the wheel move the
/// camera, F follows the fighting.
class Spectator : public Engine::Component {
public:
    /// Before everything that shows the match.
    static constexpr int Order = 0;

    Spectator(Engine::Node& node, Engine::Application& application, const Seat& seat);

    void Update() override;
    void DrawOverlay() override;

private:
    void ShowMarkers();
    /// The army and the construction yard, so that every marker can be seen.
    Presentation::PlayerSelection Select() const;
    void FollowFight();
    void MoveCamera();
    void SetLight();

    Engine::Application& application_;
    Seat seat_;
    Hosting::MatchSetup setup_;
    Hosting::MatchSession match_;
    std::shared_ptr<const Core::ViewProjection> view_;
    Engine::Node& eye_;
    Engine::Light& sun_;
    Presentation::MapView& map_;
    Presentation::EntityView& entities_;
    Presentation::ImpactEffects& effects_;
    Engine::Vector2 focus_{0};
    bool follows_ = true;
    double workMilliseconds_ = 0;
};

}  // namespace Ordovan::Watch
