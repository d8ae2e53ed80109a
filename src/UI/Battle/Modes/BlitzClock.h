#pragma once

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// How long a match with a time limit still goes on. The last minute stands out.
class BlitzClock final : public BattlePanel {
public:
    explicit BlitzClock(const BattleDesk& desk);

    void Present(const Match::PlayerPicture& picture) override;

private:
    OwnedCanvas canvas_;
    Engine::Image& panel_;
    Engine::Label& text_;
};

}  // namespace Ordovan::UI
