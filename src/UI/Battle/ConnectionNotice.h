#pragma once

#include <map>
#include <set>

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// Says when a match that runs elsewhere can't be reached, and who else is missing in it.
class ConnectionNotice final : public BattlePanel {
public:
    explicit ConnectionNotice(const BattleDesk& desk);

    void Update() override;

private:
    /// What the player themselves must know of their connection; empty when all is well.
    std::string OwnText(Match::ConnectionState state) const;
    /// On those who are away, and for a while on those who have left.
    std::string OthersText();
    void HearReturns(const Match::PlayerPicture& picture, double now);

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Engine::Image& panel_;
    Engine::Label& own_;
    Engine::Label& others_;
    Engine::Element& choice_;
    bool isBesideMenu_ = false;
    /// Players who are out for good, and until when that is told.
    std::map<std::int64_t, double> toldUntil_;
    /// Players who were waited for, and until when it is told that they are back.
    std::set<std::int64_t> away_;
    std::map<std::int64_t, double> backUntil_;
};

}  // namespace Ordovan::UI
