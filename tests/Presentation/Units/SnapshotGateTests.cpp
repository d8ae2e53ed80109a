#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Presentation/Units/SnapshotGate.h"

namespace Ordovan::Presentation {
namespace {

using namespace Core;
using enum SnapshotDecision;

constexpr Uid Here{1, 2};
constexpr Uid Elsewhere{3, 4};

ViewProjection Picture(const MatchStamp& stamp, std::int64_t revision = 5, double time = 10, int team = 1) {
    return {.Stamp = stamp, .RulesVersion = "rules", .Revision = revision, .ServerTime = time, .ViewerTeam = team};
}

TEST(SnapshotGate, TakesNewerPicturesOfTheSameMatchOnly) {
    SnapshotGate gate;
    ASSERT_EQ(gate.Evaluate(Picture({Here, 2, 1})), ResetAndApply);
    gate.Commit(Picture({Here, 2, 1}));

    ViewProjection otherRules = Picture({Here, 2, 1});
    otherRules.RulesVersion = "newer rules";
    const std::pair<ViewProjection, SnapshotDecision> cases[] = {
        {Picture({Here, 2, 1}), Apply},
        {Picture({Here, 2, 1}, 6, 10), Apply},
        {Picture({Here, 2, 1}, 4, 11), Ignore},
        {Picture({Here, 2, 1}, 6, 9), Ignore},
        {Picture({Here, 2, 1}, 6, NAN), Ignore},
        {Picture({Here, 2, 1}, 6, 10, -1), Ignore},
        {Picture({Here, 2, 1}, 6, 10, 2), ResetAndApply},
        {otherRules, ResetAndApply},
        {Picture({Here, 1, 9}), Ignore},
        {Picture({Here, 2, 2}), ResetAndApply},
        {Picture({Here, 3, 1}), ResetAndApply},
        {Picture({Elsewhere, 1, 1}), ResetAndApply},
        {Picture({}), Ignore},
    };
    for (const auto& [view, expected] : cases) {
        EXPECT_EQ(gate.Evaluate(view), expected) << &view - &cases[0].first;
    }
}

TEST(SnapshotGate, NeverComesBackToAMatchThatIsOver) {
    SnapshotGate gate;
    gate.Commit(Picture({Here, 1, 1}));
    gate.Commit(Picture({Elsewhere, 1, 1}));
    EXPECT_EQ(gate.Evaluate(Picture({Here, 1, 1})), Ignore);

    // Unless the player does.
    gate.Bind({Here, 1, 1});
    EXPECT_EQ(gate.Evaluate(Picture({Here, 1, 1})), ResetAndApply);
    EXPECT_EQ(gate.Evaluate(Picture({Elsewhere, 1, 1})), Ignore);

    EXPECT_THROW(gate.Bind({}), ArgumentError);
    gate.Unbind();
    EXPECT_EQ(gate.Evaluate(Picture({Elsewhere, 1, 1})), ResetAndApply);
}

}  // namespace
}  // namespace Ordovan::Presentation
