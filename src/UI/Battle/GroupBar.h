#pragma once

#include <array>

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// The control groups that the player has set, above the minimap. A click selects one, as its digit does.
class GroupBar final : public BattlePanel {
public:
    explicit GroupBar(const BattleDesk& desk);

    void Update() override;

private:
    static constexpr int Count = Input::SelectionState::MaxControlGroups;

    void Place(int shown);

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Engine::Element* cells_;
    std::array<PushButton*, Count> buttons_{};
    int shown_ = 0;
};

}  // namespace Ordovan::UI
