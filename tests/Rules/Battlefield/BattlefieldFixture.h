#pragma once

#include "Rules/Combat/CombatFixture.h"
#include "Rules/EconomyFixture.h"

namespace Ordovan::Rules {

/// A small match with a base and with weapons: what wrecks, crystal and storms need.
class BattlefieldFixture : public EconomyFixture {
public:
    using EconomyFixture::EconomyFixture;

    TestCombatPolicy Weapons;
    CombatRules Combat{Authority, Weapons};
};

}  // namespace Ordovan::Rules
