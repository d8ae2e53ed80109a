#pragma once

#include <array>

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// The control groups that still have someone in them, above the minimap. A click selects one, as its digit does. Where
/// there are no digits, a right click puts the selection in its place, and a last button makes a new group of it.
class GroupBar final : public BattlePanel {
public:
    explicit GroupBar(const BattleDesk& desk);

    void Update() override;

private:
    static constexpr int Count = Input::SelectionState::MaxControlGroups;

    struct Group {
        /// What the first unit of the group is.
        Name Kind;
        int Units = 0;
        /// They are just those that are selected.
        bool IsSelected = false;

        bool operator==(const Group&) const = default;
    };
    struct Cell {
        Engine::Button* Surface = nullptr;
        Engine::Image* Picture = nullptr;
        Engine::Label* Units = nullptr;
        Group Shown{};
    };

    Engine::Element& AddRoom();
    Cell AddCell(int slot);
    Group Of(int slot) const;
    void Show(Cell& cell, const Group& group) const;
    void Place();

    /// There is a keyboard at hand.
    bool HasDigits() const;
    /// Behind all groups, which then stay where they are. Once the last one is taken, the first without units.
    int FreeSlot() const;
    void Save(int slot);

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    /// For fingers, a list that scrolls.
    Engine::ScrollView* list_ = nullptr;
    Engine::Element& cells_;
    std::array<Cell, Count> groups_{};
    PushButton& add_;
    double nextLook_ = 0;
};

}  // namespace Ordovan::UI
