#pragma once

#include "Rules/Combat/CombatFixture.h"
#include "Rules/EconomyFixture.h"

namespace Ordovan::Rules {

/// A small match with a base and with weapons: what wrecks, crystal and storms need.
class BattlefieldFixture : public EconomyFixture {
public:
    using EconomyFixture::EconomyFixture;

    double HitPoints(const EntityKey& key) const { return Exists(key) ? Entity(key).HitPoints : 0; }
    void MoveTo(const EntityKey& key, double x, double z) {
        EntityState entity = Entity(key);
        entity.Position = {x, 0, z};
        Authority.TryUpdateEntity(entity);
    }

    TestCombatPolicy Weapons;
    CombatRules Combat{Authority, Weapons};
};

}  // namespace Ordovan::Rules
