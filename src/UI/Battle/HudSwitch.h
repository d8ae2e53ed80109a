#pragma once

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// U hides the panels at the edges of the screen, for those who want to see only the battle, and brings them back,
/// which it tells whoever has hit it by accident. So does asking for a menu. They also rest while the player steers a
/// unit, and on phones while the menu is open, which needs their room.
class HudSwitch final : public BattlePanel {
public:
    explicit HudSwitch(const BattleDesk& desk);

    void Update() override;

private:
    bool Hear(Engine::Key key);

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Engine::Image& wayBack_;
    double toldUntil_ = 0;
    bool& isWanted_;
    bool isShown_ = true;
};

}  // namespace Ordovan::UI
