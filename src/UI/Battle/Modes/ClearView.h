#pragma once

#include <vector>

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// The part of the battle that no panel covers, also not once somebody is selected.
///
///     ClearView(desk, canvas).Bring({target, soldier});
class ClearView {
public:
    /// `canvas` is any of the battle's.
    ClearView(const BattleDesk& desk, Engine::Canvas& canvas)
        : desk_(desk), screen_(canvas.SafeArea()), commands_(desk.LayoutOn(canvas).Commands()) {}

    /// Moves the view until all places lie there, if they don't yet, and farther away when they need it and it may.
    /// Where there is no room for all, the first one does. False while everything is covered.
    bool Bring(const std::vector<Match::WorldPosition>& places, bool mayRecede = true) const;

private:
    /// With the ground `around` it.
    bool Shows(const Match::WorldPosition& place, double around) const;
    bool IsClear(const Engine::Vector2& pixel) const;
    /// As far as possible from panels and edges; none while everything is covered.
    std::optional<Engine::Vector2> Middle() const;

    const BattleDesk& desk_;
    const Engine::Element& screen_;
    Engine::Rectangle commands_;
};

}  // namespace Ordovan::UI
