#include <gtest/gtest.h>

#include "Engine/Ui/Says.h"
#include "UI/Look/LookFixture.h"
#include "UI/Screens/ResultScreen.h"

namespace Ordovan::UI {
namespace {

using namespace Engine;

class ResultScreenTests : public LookFixture {
protected:
    ~ResultScreenTests() override { SetLanguage(UiLocale::En); }

    void ExpectOnPhones(const MatchReport& report) {
        const Look touch(ui, icons, Faction::Vanguard, true);
        const auto act = [] {};
        const ResultScreen screen(
            touch, report, {.PlayAgain = act, .OpenProfile = act, .OpenProgress = act, .PlayOn = act, .Leave = act});
        for (const Vector2 size : {Vector2{640, 304}, Vector2{667, 375}, Vector2{844, 390}, Vector2{390, 844}}) {
            ui.Update(input, size, 0.02f);
            const Element* button = ui.FindControl("hub_return");
            ASSERT_TRUE(button);
            const Rectangle sheet = button->Parent()->Parent()->ScreenBounds();
            EXPECT_TRUE(sheet.X >= 0 && sheet.Y >= 0 && sheet.X + sheet.Width <= size.x &&
                        sheet.Y + sheet.Height <= size.y)
                << size.x << " x " << size.y << ", kind " << static_cast<int>(report.Kind) << ": "
                << testing::PrintToString(sheet);
        }
    }
};

TEST_F(ResultScreenTests, PhonesShowAllOfIt) {
    const MatchReport::Reward reward{Match::LocalAwardStatus::Awarded, 250, 1, 2};
    for (const UiLocale language : {UiLocale::En, UiLocale::Ro}) {
        SetLanguage(language);
        ExpectOnPhones({.Kind = Match::MatchKind::Training, .Seconds = 90, .Trouble = "save_unwritten"});
        ExpectOnPhones({.Kind = Match::MatchKind::Blitz,
                        .Verdict = Match::MatchVerdict{Match::MatchOutcome::Victory, "bases"},
                        .Seconds = 420,
                        .Earned = reward,
                        .Trouble = "save_unwritten"});
        ExpectOnPhones({.Kind = Match::MatchKind::Normal,
                        .Verdict = Match::MatchVerdict{Match::MatchOutcome::Victory, "abandon"},
                        .Seconds = 900,
                        .IsOnline = true,
                        .Departures = {"Ana has left the match.", "Ben has left the match.", "Cleo never came."}});
    }
}

TEST_F(ResultScreenTests, ClaimsNothingWhereNobodyKnowsHowAMatchWithFriendsEnded) {
    const MatchReport report{.Kind = Match::MatchKind::Normal, .Seconds = 900, .IsOnline = true};
    const ResultScreen screen(look, report, {});
    EXPECT_TRUE(Says(ui, Text("result_unplayed")));
    EXPECT_TRUE(Says(ui, Text("result_away")));
}

}  // namespace
}  // namespace Ordovan::UI
