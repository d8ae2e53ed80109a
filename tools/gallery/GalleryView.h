#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "Engine/Render/Components/Light.h"
#include "Engine/System/Application.h"
#include "Engine/System/StoredSettings.h"
#include "InterfaceSample.h"
#include "Page.h"
#include "PanelSample.h"
#include "Skirmish.h"

namespace Ordovan::Gallery {

/// Where a visit starts.
struct Entrance {
    int Page = 1;
    bool Night = false;
    /// None is what the machine can do.
    std::optional<Engine::RenderQuality> Quality;
    /// Whose panels, and for which hands.
    Faction Side = Faction::Vanguard;
    bool Touch = false;
    /// What the camera looks at, and from how far; 0 is as the page has it.
    Engine::Vector2 Focus{0};
    float Distance = 0;
};

/// Leads through the pages: keys and mouse, the camera, the hour and the quality.
class GalleryView : public Engine::Component {
public:
    GalleryView(Engine::Node& node, Engine::Application& application, const Entrance& entrance);

    void Update() override;
    void DrawOverlay() override;

private:
    void ShowPage(std::size_t index);
    /// There, camera, light and keys belong to the game.
    bool ShowsSkirmish() const { return shown_ > pages_.size() + 1; }
    void SetQuality(Engine::RenderQuality quality);
    void ReadKeys();
    void MoveCamera();
    void SetHour();

    Engine::Application& application_;
    std::vector<std::unique_ptr<Page>> pages_;
    InterfaceSample interface_;
    Engine::StoredSettings stored_;
    UI::InterfaceKit kit_;
    PanelSample panels_;
    Skirmish skirmish_;
    Faction side_;
    Engine::Node& eye_;
    Engine::Light& sun_;
    std::size_t shown_ = 0;
    bool wantsNight_;
    bool showsHelp_ = true;
    float night_;
    float frameTime_ = 0;
    Engine::Vector3 focus_{0};
    float yaw_ = 35;
    float pitch_ = 48;
    float distance_ = 40;
};

}  // namespace Ordovan::Gallery
