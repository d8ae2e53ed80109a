/*
 * Runs the ion storm rules on a clock moved by hand and checks when storms begin and end and whom
 * the lightning hurts. Each test calls Start once, then lets TickUntil move the clock and tick the
 * rules until the storm is in the wanted state. The fixed Seed makes the time of the first storm
 * exact, while later spans are checked as ranges.
 */
#include <gtest/gtest.h>

#include "Rules/Battlefield/BattlefieldFixture.h"
#include "Rules/Battlefield/Hazards/IonStormRules.h"

namespace Ordovan::Rules {
namespace {

/// Ticks twice a second, as the host does.
class Weather : public BattlefieldFixture {
public:
    /// What a match with the seed 7 draws its storms from.
    static constexpr std::uint32_t Seed = 3622231060;

    explicit Weather(MatchKind kind = MatchKind::Normal) : BattlefieldFixture({.Kind = kind}) {}

    void TickUntil(bool isActive) {
        // The limit of 2000 seconds ends the loop if the state does not change, so that the
        // expectations after it are reached instead of the test hanging.
        while (Storms.IsActive() != isActive && Clock.Now < 2000) {
            Clock.Now += 0.5;
            Storms.Tick();
        }
    }

    IonStormRules Storms{Authority, Combat, Seed};
};

TEST(IonStormRulesTests, StormsComeAndGo) {
    Weather weather;
    weather.Storms.Start();
    weather.TickUntil(true);
    const double begin = weather.Clock.Now;
    EXPECT_EQ(begin, 420.5) << "drawn was 420.4378430592916";
    const IonStormSnapshot storm = weather.Storms.Snapshot();
    EXPECT_TRUE(storm.Active);
    EXPECT_EQ(storm.StartedAt, begin);

    weather.TickUntil(false);
    const double end = weather.Clock.Now;
    EXPECT_TRUE(end - begin >= 30 && end - begin <= 45.5) << end;
    weather.TickUntil(true);
    EXPECT_TRUE(weather.Clock.Now - end >= 360 && weather.Clock.Now - end <= 480.5) << weather.Clock.Now;

    Weather blitz(MatchKind::Blitz);
    blitz.Storms.Start();
    blitz.TickUntil(true);
    // Half of the drawn 420.4378 is about 210.219, and the next tick on the half second is 210.5.
    EXPECT_EQ(blitz.Clock.Now, 210.5);
}

TEST(IonStormRulesTests, LightningStrikesWhoeverIsAlone) {
    Weather weather;
    const EntityKey lone = weather.AddUnit(Weather::PlayerOwner, 100, 100, "HeavyTank", 1000);
    const EntityKey first = weather.AddUnit(Weather::PlayerOwner, 300, 100, "HeavyTank", 1000);
    // Only 24 from the tank before it: an enemy counts as company too, so both are spared.
    const EntityKey second = weather.AddUnit(Weather::EnemyOwner, 324, 100, "HeavyTank", 1000);
    const EntityKey neutral = weather.AddUnit(0, 500, 100, "HeavyTank", 1000);
    weather.Storms.Start();
    weather.TickUntil(true);
    weather.TickUntil(false);
    // A bolt takes 60, so the quotient must be a whole number. Nine bolts take 540 of the 1000,
    // which leaves the tank alive to be measured.
    const double bolts = (1000 - weather.HitPoints(lone)) / 60;
    EXPECT_TRUE(bolts == 4 || bolts == 5 || bolts == 6 || bolts == 7 || bolts == 8 || bolts == 9) << bolts;
    for (const EntityKey& spared : {first, second, neutral}) {
        EXPECT_EQ(weather.HitPoints(spared), 1000);
    }
}

}  // namespace
}  // namespace Ordovan::Rules
