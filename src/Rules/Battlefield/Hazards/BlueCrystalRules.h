#pragma once

// Blue crystal is worth more than other crystal, but heavy weapons set it off. Each blast sets off the blue cells
// beside it a moment later, so that a whole field may go up.
//
//     harvesters.CellValueMultiplier = [&](int x, int z) { return blue.ValueOf({x, z}); };
//     combat.Hooks().ExplosiveImpact = [&](const WorldPosition& center, DamageCause cause, double splash) {
//         blue.OnExplosion(center, cause, splash);
//     };
//     blue.Tick();

#include <optional>
#include <vector>

#include "Rules/Combat/CombatRules.h"
#include "Rules/Economy/EconomyRules.h"

namespace Ordovan::Rules {

using namespace Match;

class BlueCrystalRules {
public:
    BlueCrystalRules(EconomyRules& economy, CombatRules& combat);

    /// What the crystal of one cell is worth, as a multiple of other crystal.
    double ValueOf(CellCoordinate cell) const;
    /// Something landed on the ground.
    void OnExplosion(const WorldPosition& center, DamageCause cause, double splash);
    void Tick();

private:
    struct Deposit {
        CellCoordinate Cell;
        WorldPosition Middle;
        /// When the crystal blows up, in seconds of the match clock; none when nothing has set it off.
        std::optional<double> BlastAt{};
    };

    void Ignite(Deposit& deposit, double at);
    void Blast(const Deposit& deposit, double now);

    MatchAuthority& authority_;
    EconomyRules& economy_;
    CombatRules& combat_;
    /// The deposits by Z, then X.
    std::vector<Deposit> deposits_;
};

}  // namespace Ordovan::Rules
