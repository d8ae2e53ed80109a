#pragma once

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// How long a match with a time limit still goes on. The last minute stands out.
class BlitzClock final : public BattlePanel {
public:
    explicit BlitzClock(const BattleDesk& desk);

    void Present(const Match::PlayerPicture& picture) override;

private:
    std::string TextFor(const Match::PlayerPicture& picture) const;

    const Look& look_;
    OwnedCanvas canvas_;
    Engine::Image& panel_;
    Engine::Label& text_;
    /// It shows only the time: a phone has no room for more.
    bool isBrief_ = false;
};

}  // namespace Ordovan::UI
