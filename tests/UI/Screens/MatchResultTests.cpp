#include <gtest/gtest.h>

#include "UI/Look/LookFixture.h"
#include "UI/Screens/MatchResult.h"

namespace Ordovan::UI {
namespace {

using Match::MatchOutcome;

class MatchResultTests : public LookFixture {
protected:
    std::string Text(std::string_view name) const {
        const auto& label = dynamic_cast<const Engine::Label&>(*card.RestartButton().Parent()->Find(name));
        return label.IsSelfActive() ? label.GetText() : "";
    }

    int restarts = 0;
    MatchResult card{look, [this] { ++restarts; }};
};

TEST_F(MatchResultTests, OnlyItsHostPlaysAgain) {
    EXPECT_FALSE(card.IsShown());
    card.SetOutcome({.Outcome = MatchOutcome::Victory, .CanRestart = true, .IsHost = true, .WinnerTeam = 2});
    EXPECT_TRUE(card.IsShown());
    EXPECT_EQ(Text("Title"), "VICTORY");
    EXPECT_EQ(Text("Info"), "Winning team: 2");
    Click(card.RestartButton().ScreenMiddle());
    EXPECT_EQ(restarts, 1);

    card.SetOutcome({.Outcome = MatchOutcome::Draw, .CanRestart = true, .Reason = "blitz_reason_timeout"});
    EXPECT_EQ(Text("Info"), "Time expired. Surviving bases decide the result.");
    Click(card.RestartButton().ScreenMiddle());
    EXPECT_EQ(restarts, 1) << "a guest waits for the host";

    card.SetOutcome({.Outcome = MatchOutcome::Draw});
    EXPECT_EQ(Text("Info"), "");
    card.SetOutcome({});
    EXPECT_FALSE(card.IsShown());
}

}  // namespace
}  // namespace Ordovan::UI
