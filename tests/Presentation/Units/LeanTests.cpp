#include <gtest/gtest.h>

#include "Presentation/Units/Lean.h"

namespace Ordovan::Presentation {
namespace {

constexpr float Frame = 1.0f / 60;

void Ride(Lean& lean, float speed, float turnRate, float seconds) {
    for (float passed = 0; passed < seconds; passed += Frame) {
        lean.Advance({.Seconds = Frame, .Travel = speed * Frame, .Turn = turnRate * Frame, .Speed = speed});
    }
}

TEST(Lean, ATankDipsWhenItBrakesAndComesToRest) {
    Lean tank(&UnitDefinitions::Get("HeavyTank"));
    Ride(tank, 12, 0, 0.15f);
    EXPECT_GT(tank.Pitch(), 1);
    Ride(tank, 12, 0, 3);
    Ride(tank, 0, 0, 0.15f);
    EXPECT_LT(tank.Pitch(), -1);
    Ride(tank, 0, 0, 4);
    EXPECT_NEAR(tank.Pitch(), 0, 0.05f);
    EXPECT_NEAR(tank.Roll(), 0, 0.05f);
}

TEST(Lean, ItsGunPushesItAwayFromWhereItPoints) {
    Lean ahead(&UnitDefinitions::Get("HeavyTank"));
    Lean aside(&UnitDefinitions::Get("HeavyTank"));
    ahead.Fire(0);
    aside.Fire(90);
    Ride(ahead, 0, 0, 0.1f);
    Ride(aside, 0, 0, 0.1f);
    EXPECT_GT(ahead.Pitch(), 1);
    EXPECT_NEAR(ahead.Roll(), 0, 0.01f);
    EXPECT_GT(std::abs(aside.Roll()), 1);
    EXPECT_NEAR(aside.Pitch(), 0, 0.01f);
}

TEST(Lean, AircraftBankIntoTheirTurnsAndTanksOutOfThem) {
    Lean jet(&UnitDefinitions::Get("Fighter"));
    Lean tank(&UnitDefinitions::Get("Humvee"));
    Lean soldier(&UnitDefinitions::Get("Minigunner"));
    Ride(jet, 46, 90, 1);
    Ride(tank, 24, 90, 1);
    Ride(soldier, 12, 90, 1);
    EXPECT_GT(jet.Roll(), 15);
    EXPECT_LT(tank.Roll(), -1);
    EXPECT_EQ(soldier.Roll(), 0);
}

}  // namespace
}  // namespace Ordovan::Presentation
