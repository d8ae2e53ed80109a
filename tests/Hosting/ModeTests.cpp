// Matches of a special kind, from their first frame on.

#include <gtest/gtest.h>

#include "Hosting/HostedMatch.h"

namespace Ordovan::Hosting {
namespace {

TEST(ModeTests, ASandboxShowsTheWholeMapAndItsTargetsStandStill) {
    HostedMatch hosted(SmallMatch(MatchKind::Sandbox));
    hosted.Match.Start();
    MatchRules& rules = hosted.Match.Rules();
    EXPECT_EQ(rules.Visibility.GetCellState(1, 60, 60), FogCellState::Visible);

    const auto add = [&](std::int64_t owner, double x) {
        return rules.Authority.TryAddEntity(EntityKind::Unit, "HeavyTank", owner, {x, 0, 250}, 400, 400).value();
    };
    const EntityKey target = add(HostedMatch::Computer, 250);
    const EntityKey attacker = add(HostedMatch::Human, 262);
    ASSERT_TRUE(rules.Sandbox->TryMarkPassive(target));
    hosted.Play(5);
    EXPECT_LT(rules.State().TryGetEntity(target)->HitPoints, 400);
    EXPECT_EQ(rules.State().TryGetEntity(attacker)->HitPoints, 400);
    EXPECT_EQ(hosted.Match.FaultCount(), 0);
}

TEST(ModeTests, ATrainingMatchHasItsReferee) {
    HostedMatch hosted(SmallMatch(MatchKind::Training));
    hosted.Match.Start();
    hosted.Play(2);
    EXPECT_TRUE(hosted.Match.Rules().Training->Snapshot().Valid);
    EXPECT_EQ(hosted.Match.FaultCount(), 0);
}

}  // namespace
}  // namespace Ordovan::Hosting
