#pragma once

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// Escape stops the match and lets it go on. Meanwhile a line at the top says so; it hides nothing of the battle.
class PauseNotice final : public BattlePanel {
public:
    explicit PauseNotice(const BattleDesk& desk);

    void Update() override { panel_.SetActive(desk_.IsPaused()); }

private:
    bool Hear(Engine::Key key);

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Engine::Image& panel_;
};

}  // namespace Ordovan::UI
