#include <gtest/gtest.h>

#include "Presentation/Battlefield.h"
#include "Presentation/Effects/ImpactEffects.h"
#include "Presentation/Effects/Kit/EffectKit.h"
#include "Presentation/Effects/WeaponLook.h"

namespace Ordovan::Presentation {
namespace {

using namespace Match;
using namespace Engine;

class ImpactEffectsTests : public ::testing::Test {
protected:
    ImpactEffectsTests() { field.Run(0.1); }

    void Tell(ProjectedReadout event) {
        ViewProjection picture = field.Now;
        picture.Readouts = Share<ProjectedReadout>({std::move(event)});
        effects.Present(picture);
    }

    Battlefield field;
    const EntityKey tank = field.Add("MediumTank", {0, 0, 0}).Key;
    const EntityKey enemy = field.Add("HeavyTank", {0, 0, -24}).Key;
    EffectKit& kit = field.Scene.Root().AddChild("Kit").Add<EffectKit>();
    ImpactEffects& effects = field.Scene.Root().AddChild("Effects").Add<ImpactEffects>(field.Entities, kit);
};

TEST_F(ImpactEffectsTests, AShellFliesAndBursts) {
    const Node* barrel = field.Entities.Turret(tank)->FindChild("Barrel");
    const Vector3 rest = barrel->LocalPosition();
    Tell({.Attacker = tank, .Target = enemy, .Cause = DamageCause::Cannon});
    const int flash = kit.Smoke.LiveCount();
    EXPECT_EQ(effects.FlyingCount(), 1);
    EXPECT_GT(flash, 0);
    field.Run(0.05);
    // The gun has kicked back.
    EXPECT_GT(glm::distance(barrel->LocalPosition(), rest), 0.1f);
    field.Run(0.1);
    EXPECT_EQ(effects.FlyingCount(), 0);
    EXPECT_GT(kit.Smoke.LiveCount(), flash);
}

TEST_F(ImpactEffectsTests, ABombFallsUntilItsTime) {
    Tell({.Origin = {{0, 30, 0}},
          .Position = {{10, 0, 0}},
          .Cause = DamageCause::Bomb,
          .ImpactAt = field.Now.ServerTime + 1});
    field.Run(0.9);
    EXPECT_EQ(effects.FlyingCount(), 1);
    field.Run(0.2);
    EXPECT_EQ(effects.FlyingCount(), 0);
}

TEST_F(ImpactEffectsTests, ShowsWhatItCanOfAShotFromTheFog) {
    Tell({.Position = {{10, 0, 0}}, .Cause = DamageCause::Cannon});
    EXPECT_EQ(effects.FlyingCount(), 0);
    const int seen = kit.Smoke.LiveCount();
    EXPECT_GT(seen, 0);
    Tell({.Cause = DamageCause::Cannon});
    Tell({.Position = {{NAN, 0, 0}}, .Cause = DamageCause::Cannon});
    EXPECT_EQ(kit.Smoke.LiveCount(), seen);
}

TEST(WeaponLookTests, AShotIntoTheAirGoesOnUntilItMeetsTheGround) {
    const WorldPosition gunship{10, 30, 0};
    const auto endOf = [&](const WorldPosition& reach) {
        return EndOf({.Kind = CombatReadoutKind::Shot, .Origin = gunship, .Position = reach});
    };
    EXPECT_EQ(endOf({10, 15, 20}), WorldPosition(10, 0, 40));
    EXPECT_EQ(endOf({10, 0, 20}), WorldPosition(10, 0, 20));
    EXPECT_EQ(endOf({10, 35, 20}), std::nullopt) << "up into the sky";
    EXPECT_EQ(endOf({10, 29, 20}), std::nullopt) << "to the horizon";
}

TEST_F(ImpactEffectsTests, AVehicleExplodesAndAManFalls) {
    const EntityKey man = field.Add("Minigunner", {20, 0, 0}).Key;
    field.Frame();
    Tell({.Kind = CombatReadoutKind::Destroyed, .Target = man});
    const int small = kit.Smoke.LiveCount();
    Tell({.Kind = CombatReadoutKind::Destroyed, .Target = enemy});
    EXPECT_GT(small, 0);
    EXPECT_GT(kit.Smoke.LiveCount(), 4 * small);
}

TEST_F(ImpactEffectsTests, AHundredShotsNeedNoMoreThanTheyMay) {
    for (int shot = 0; shot < 200; ++shot) {
        Tell({.Attacker = tank, .Target = enemy, .Cause = DamageCause::Rockets});
    }
    EXPECT_EQ(effects.FlyingCount(), 96);
}

}  // namespace
}  // namespace Ordovan::Presentation
