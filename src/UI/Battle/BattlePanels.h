#pragma once

#include <memory>
#include <vector>

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// Every panel that a battle has.
std::vector<std::unique_ptr<BattlePanel>> AddBattlePanels(const BattleDesk& desk);

}  // namespace Ordovan::UI
