#pragma once

#include <vector>

#include "Bootstrap/WindowlessGame.h"

namespace Ordovan::Bootstrap {

inline constexpr const char* Army[] = {"Minigunner", "MediumTank", "RocketSoldier", "HeavyTank", "Humvee"};

/// Two armies face each other across the middle of the map.
inline void Gather(WindowlessGame& game) {
    Match::SandboxTools& sandbox = *game.Fight().Match().Sandbox();
    for (int group = 0; group < 20; ++group) {
        const double x = 300 + group * 8.0;
        sandbox.TrySpawn(Army[group % 5], Match::SandboxSpawnSide::Own, 5, {x, 0, 330});
        sandbox.TrySpawn(Army[group % 5], Match::SandboxSpawnSide::Target, 5, {x, 0, 420});
    }
    game.Run(1);
    game.Fight().Scene.Camera.SetTarget({380, 0, 375});
    game.SelectAll();
}

inline void SendAll(WindowlessGame& game, const Match::WorldPosition& goal) {
    std::vector<std::int64_t> ids;
    for (const Input::VisibleEntity& unit : game.Fight().Scene.Entities.GetVisibleEntities()) {
        if (unit.Key.Kind == Match::EntityKind::Unit && unit.Team == 1) {
            ids.push_back(unit.Key.Id);
        }
    }
    for (std::size_t first = 0; first < ids.size(); first += Match::CoreLimits::MaxSelection) {
        const auto last = std::min(ids.size(), first + Match::CoreLimits::MaxSelection);
        game.Fight().Match().Submit(Match::CommandKind::AttackMove,
                                    Match::Payload::UnitsAt{{ids.begin() + static_cast<std::ptrdiff_t>(first),
                                                             ids.begin() + static_cast<std::ptrdiff_t>(last)},
                                                            goal});
    }
}

}  // namespace Ordovan::Bootstrap
