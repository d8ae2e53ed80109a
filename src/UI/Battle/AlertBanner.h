#pragma once

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// Says at the top of the screen that the player's base or a harvester is attacked. A click looks there.
class AlertBanner final : public BattlePanel {
public:
    explicit AlertBanner(const BattleDesk& desk);

    void Present(const Core::PlayerPicture& picture) override;
    void Update() override;

private:
    void Warn(const Presentation::BaseAlert& alert);
    void Show(std::string_view text, const Core::WorldPosition& place, Engine::Color tone = Palette::Bad,
              double seconds = 4);
    double Now() const { return desk_.Scene.Camera.GetScene().Time().UnscaledNow; }

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Engine::Image& banner_;
    Engine::Label& text_;
    Core::WorldPosition place_;
    Engine::Color tone_;
    /// Then it pulses.
    bool isAlarm_ = false;
    double hideAt_ = 0;
    /// How long the last warning for the base stands.
    double baseUntil_ = 0;
    bool isGoalTold_ = false;
    /// A producer whose finished unit finds no room.
    std::optional<Core::EntityKey> stuck_;
    Subscription listening_;
};

}  // namespace Ordovan::UI
