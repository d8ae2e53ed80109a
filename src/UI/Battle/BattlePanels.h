#pragma once

#include <memory>
#include <vector>

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

using BattlePanelList = std::vector<std::unique_ptr<BattlePanel>>;

/// Every panel that a battle has.
BattlePanelList AddBattlePanels(const BattleDesk& desk);
/// A small battle under one small panel, with what hands need on the battlefield.
BattlePanelList AddCompactPanels(const BattleDesk& desk);

}  // namespace Ordovan::UI
