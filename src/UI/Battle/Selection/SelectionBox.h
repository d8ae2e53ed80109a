#pragma once

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// The rectangle that the player draws to select with.
class SelectionBox final : public BattlePanel {
public:
    explicit SelectionBox(const BattleDesk& desk);

    void Update() override;

private:
    const Input::PlayerControls& controls_;
    OwnedCanvas canvas_;
    Engine::Image& box_;
};

}  // namespace Ordovan::UI
