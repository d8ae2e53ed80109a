#pragma once

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// The way to the menu; and for players who have only their fingers, what keys do with the view: a box to select with,
/// and the ways home and to the last alert.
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
