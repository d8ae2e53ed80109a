#pragma once

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// What keys do with the view and the match, for players who have only their fingers: a menu, a box to select with, and
/// the ways home and to the last alert.
class ViewButtons final : public BattlePanel {
public:
    explicit ViewButtons(const BattleDesk& desk);

    void Update() override;

private:
    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    /// Null where there are keys.
    PushButton* box_ = nullptr;
};

}  // namespace Ordovan::UI
