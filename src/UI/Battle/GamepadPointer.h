#pragma once

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// Shows where a gamepad points on the battlefield.
class GamepadPointer final : public BattlePanel {
public:
    explicit GamepadPointer(const BattleDesk& desk);

    void Update() override;

private:
    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Engine::Element& cross_;
};

}  // namespace Ordovan::UI
