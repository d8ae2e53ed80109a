#pragma once

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// How long a match with a time limit still goes on. The last minute stands out.
class BlitzClock final : public BattlePanel {
public:
    explicit BlitzClock(const BattleDesk& desk);

    void Present(const Match::PlayerPicture& picture) override;
    void Update() override { canvas_->SetActive(!desk_.IsFingerPlacing()); }

private:
    void Place();
    std::string TextFor(const Match::PlayerPicture& picture) const;

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Engine::Image& panel_;
    Engine::Label& text_;
    const bool isBlitz_;
    /// It shows only the time: a phone has no room for more.
    bool isBrief_ = false;
    /// The player's superweapons, which phones show beside it.
    int weapons_ = 0;
};

}  // namespace Ordovan::UI
