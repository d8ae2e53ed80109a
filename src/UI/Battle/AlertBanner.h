#pragma once

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// Says at the top of the screen that the player's base or a harvester is attacked. A click looks there.
class AlertBanner final : public BattlePanel {
public:
    explicit AlertBanner(const BattleDesk& desk);

    void Update() override;

private:
    void Show(const Presentation::BaseAlert& alert);
    double Now() const { return desk_.Scene.Camera.GetScene().Time().UnscaledNow; }

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Engine::Image& banner_;
    Engine::Label& text_;
    Core::WorldPosition place_;
    double hideAt_ = 0;
    Subscription listening_;
};

}  // namespace Ordovan::UI
