#pragma once

#include <array>

#include "Base/Event.h"
#include "Engine/Render/Components/Camera.h"
#include "Engine/Scene/Component.h"
#include "Engine/System/DeviceFacts.h"
#include "Engine/System/StoredSettings.h"
#include "Presentation/Quality/GraphicsQuality.h"

namespace Ordovan::Presentation {

/// What a tier of quality is chosen by and works on.
struct GraphicsSetup {
    Engine::RenderSettings& Settings;
    /// Frames a second at most; 0 leaves it to the screen.
    int& FrameLimit;
    Engine::StoredSettings& Stored;
    Engine::PlatformKind Platform = Engine::PlatformKind::Desktop;
    /// A phone or a tablet, also where a browser runs the game: it grows hot and lives on a battery.
    bool IsHandheld = false;
    /// There is no graphics card.
    bool DrawsInSoftware = false;

    bool IsWeak() const { return IsHandheld || DrawsInSoftware; }
};

/// The one place that decides how much a frame may cost. It starts with the player's stored choice.
///
///     auto& quality = node.Add<RenderQualityController>(setup);
///     quality.SetTier(GraphicsQuality::High, true);
class RenderQualityController : public Engine::Component {
public:
    /// After whatever moves the camera.
    static constexpr int Order = 80;

    RenderQualityController(Engine::Node& node, const GraphicsSetup& setup);

    /// Stored only when it is to `persist`; Auto stays Auto there, and is resolved anew at each start.
    void SetTier(GraphicsQuality requested, bool persist);

    GraphicsQuality Requested() const { return requested_; }
    Engine::RenderQuality Effective() const { return effective_; }
    Event<Engine::RenderQuality> TierChanged;

    void LateUpdate() override;

private:
    Engine::RenderQuality Resolve(GraphicsQuality requested) const;
    void Use(Engine::RenderQuality tier);
    /// No name of a card tells what it can do, only its pace: Auto gives way when that stays slow.
    void WatchPace(double frame);
    void ApplyToRenderer();
    void Store();

    GraphicsSetup setup_;
    GraphicsQuality requested_ = GraphicsQuality::Auto;
    Engine::RenderQuality effective_ = Engine::RenderQuality::Medium;
    /// Of one second after the other, so that a single slow frame spoils only its own.
    struct Pace {
        int Frames = 0;
        double Seconds = 0;
        /// In a row, until now; less than none while more are allowed.
        int SlowSeconds = 0;
    } pace_;
    /// Whose pace that is: only to notice another one.
    const Engine::Camera* watched_ = nullptr;
    /// Desktops and browsers let a window that nobody uses draw less often.
    bool isFocused_ = true;
    bool isPaused_ = false;
    std::array<Subscription, 2> leaving_;
};

}  // namespace Ordovan::Presentation
