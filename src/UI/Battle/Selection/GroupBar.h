#pragma once

#include <array>

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// The control groups that still have someone in them, above the minimap. A click selects one, as its digit does.
class GroupBar final : public BattlePanel {
public:
    explicit GroupBar(const BattleDesk& desk);

    void Update() override;

private:
    static constexpr int Count = Input::SelectionState::MaxControlGroups;

    struct Group {
        /// Of the first of them.
        Name Kind;
        int Units = 0;

        bool operator==(const Group&) const = default;
    };
    struct Cell {
        Engine::Button* Surface = nullptr;
        Engine::Image* Picture = nullptr;
        Engine::Label* Units = nullptr;
        Group Shown{};
    };

    Cell AddCell(int slot);
    Group Of(int slot) const;
    void Show(Cell& cell, const Group& group) const;
    void Place();

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Engine::Element* cells_;
    std::array<Cell, Count> groups_{};
    double nextLook_ = 0;
};

}  // namespace Ordovan::UI
