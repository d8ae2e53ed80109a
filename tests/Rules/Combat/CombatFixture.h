#pragma once

// A small match whose weapons work.
//
//     class HazardTests : public ::testing::Test, protected CombatFixture { ... };
//
//     const EntityKey tank = AddUnit(PlayerOwner, 100, 100, "MediumTank");
//     Combat.TryFire(tank, enemy);

#include <functional>
#include <vector>

#include "Rules/Combat/CombatRules.h"
#include "Rules/MatchFixture.h"

namespace Ordovan::Rules {

/// Sees everybody and lets every weapon fire, unless a test says otherwise.
class TestCombatPolicy final : public ICombatPolicy {
public:
    bool IsVisible(int, const EntityState& target) override { return !Sees || Sees(target); }
    CombatOperation Operation(const EntityState&) override { return Works; }
    void OnDestroyed(const EntityState& destroyed, std::int64_t byOwner) override {
        Destroyed.push_back(destroyed);
        LastKiller = byOwner;
        if (WhenDestroyed) {
            WhenDestroyed(destroyed);
        }
    }

    std::function<bool(const EntityState&)> Sees;
    CombatOperation Works{true, 1};
    std::function<void(const EntityState&)> WhenDestroyed;
    std::vector<EntityState> Destroyed;
    std::int64_t LastKiller = 0;
};

class CombatFixture : public MatchFixture {
public:
    /// How many shots went off.
    int Fire(const EntityKey& attacker, const EntityKey& target) {
        const auto receipt = Combat.TryFire(attacker, target);
        return receipt ? receipt->Shots : 0;
    }
    int FireAt(double now, const EntityKey& attacker, const EntityKey& target) {
        Clock.Now = now;
        return Fire(attacker, target);
    }

    TestCombatPolicy Weapons;
    CombatRules Combat{Authority, Weapons};
};

}  // namespace Ordovan::Rules
