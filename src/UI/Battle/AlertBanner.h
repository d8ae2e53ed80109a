#pragma once

#include <map>

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// Says for four seconds at the top of the screen that the player's base or harvesters are hit where the player doesn't
/// look. A click looks there, unless it was meant for the battle below: an order, or a target. When both are hit, they
/// take turns, so that each can be read.
class AlertBanner final : public BattlePanel {
public:
    explicit AlertBanner(const BattleDesk& desk);

    void Update() override;

private:
    void Warn(const Presentation::BaseAlert& alert);
    void Show(const Presentation::BaseAlert& alert);
    /// The player sees the place from above, and no panel but this one covers it.
    bool IsInSight(const Match::WorldPosition& place) const;

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Engine::Image& banner_;
    Engine::Label& text_;
    Presentation::BaseAlert shown_;
    double readUntil_ = 0;
    double hideAt_ = 0;
    /// What else is hit, until the one that is shown has been read.
    std::map<Presentation::BaseAlert::Victim, Presentation::BaseAlert> next_;
    bool isBesideMenu_ = false;
    Subscription listening_;
};

}  // namespace Ordovan::UI
