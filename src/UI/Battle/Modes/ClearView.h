#pragma once

#include <vector>

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// The part of the battle that no panel covers.
///
///     ClearView(desk).Bring({target, soldier});
class ClearView {
public:
    explicit ClearView(const BattleDesk& desk) : desk_(desk) {}

    /// Moves the view until all places lie there, if they don't yet, and farther away when they need it. Where there is
    /// no room for all, the first one does. False while everything is covered.
    bool Bring(const std::vector<Match::WorldPosition>& places) const;

private:
    /// With some ground around it.
    bool Shows(const Match::WorldPosition& place) const;
    bool IsClear(const Engine::Vector2& pixel) const;
    /// As far as possible from panels and edges; none while everything is covered.
    std::optional<Engine::Vector2> Middle() const;

    const BattleDesk& desk_;
};

}  // namespace Ordovan::UI
