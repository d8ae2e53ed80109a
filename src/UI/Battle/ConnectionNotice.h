#pragma once

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// Says when a match that runs elsewhere can't be reached.
class ConnectionNotice final : public BattlePanel {
public:
    explicit ConnectionNotice(const BattleDesk& desk);

    void Update() override;

private:
    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Engine::Image& panel_;
    Phrase& text_;
};

}  // namespace Ordovan::UI
