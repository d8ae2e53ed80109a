#pragma once

#include <vector>

#include "Bootstrap/WindowlessGame.h"

namespace Ordovan::Bootstrap {

inline constexpr const char* Army[] = {"Minigunner", "MediumTank", "RocketSoldier", "HeavyTank", "Humvee"};

/// Two armies face each other across the middle of the map.
inline void Gather(WindowlessGame& game) {
    Core::SandboxTools& sandbox = *game.Fight().Match().Sandbox();
    for (int group = 0; group < 20; ++group) {
        const double x = 300 + group * 8.0;
        sandbox.TrySpawn(Army[group % 5], Core::SandboxSpawnSide::Own, 5, {x, 0, 330});
        sandbox.TrySpawn(Army[group % 5], Core::SandboxSpawnSide::Target, 5, {x, 0, 420});
    }
    game.Run(1);
    game.Fight().Scene.Camera.SetTarget({380, 0, 375});
    game.SelectAll();
}

inline void SendAll(WindowlessGame& game, const Core::WorldPosition& goal) {
    std::vector<std::int64_t> ids;
    for (const Input::VisibleEntity& unit : game.Fight().Scene.Entities.GetVisibleEntities()) {
        if (unit.Key.Kind == Core::EntityKind::Unit && unit.Team == 1) {
            ids.push_back(unit.Key.Id);
        }
    }
    for (std::size_t first = 0; first < ids.size(); first += Core::CoreLimits::MaxSelection) {
        const auto last = std::min(ids.size(), first + Core::CoreLimits::MaxSelection);
        game.Fight().Match().Submit(Core::CommandKind::AttackMove,
                                    Core::Payload::UnitsAt{{ids.begin() + static_cast<std::ptrdiff_t>(first),
                                                            ids.begin() + static_cast<std::ptrdiff_t>(last)},
                                                           goal});
    }
}

}  // namespace Ordovan::Bootstrap
