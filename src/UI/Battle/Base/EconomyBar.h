#pragma once

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// Credits, income, storage and power, at the top of the screen.
class EconomyBar final : public BattlePanel {
public:
    explicit EconomyBar(const BattleDesk& desk);

    void Present(const Match::PlayerPicture& picture) override;
    void Update() override;

private:
    void ShowIncome(const Match::PlayerPicture& picture);
    void ShowEconomy(const Match::PlayerEconomySnapshot& economy);
    void ShowCredits();
    /// Of low power. Where there is no room for it, what matters less gives way.
    void ShowWarning();
    /// It stands in the middle as long as it is no wider than that allows.
    void KeepClearOfMenu();

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Engine::Image& panel_;
    Engine::Element& row_;
    Figure& credits_;
    Engine::Label& storage_;
    Engine::Label& income_;
    /// Beside the credits, or below them on an upright phone.
    Engine::Element& powerRow_;
    Figure& power_;
    Phrase& lowPower_;
    Phrase& alpha_;

    Match::PlayerEconomySnapshot economy_;
    /// The number runs after what the player has.
    double shownCredits_ = 0;
    bool isPowerLow_ = false;
    /// For a warning beside everything else.
    bool hasRoom_ = false;
};

}  // namespace Ordovan::UI
