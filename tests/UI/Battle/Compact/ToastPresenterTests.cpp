#include <gtest/gtest.h>

#include "UI/Battle/Compact/ToastPresenter.h"
#include "UI/Language/Language.h"

namespace Ordovan::UI {
namespace {

using Match::CommandKind;
using Match::SafeRefusal;

TEST(ToastPresenter, TellsWhatIsNewAndRepeatsItselfOnlyAfterAWhile) {
    struct Case {
        double At;
        SafeRefusal Refusal;
        bool IsTold;
    };
    const Case cases[] = {
        {0, SafeRefusal::None, false},
        {0, SafeRefusal::InsufficientCredits, true},
        {0, SafeRefusal::LowPower, false},
        {0.8, SafeRefusal::InsufficientCredits, false},
        {1.2, SafeRefusal::InsufficientCredits, true},
        {1.6, SafeRefusal::LowPower, false},
        {1.7, SafeRefusal::LowPower, true},
    };
    ToastPresenter toast(3, 1, 0.5);
    EXPECT_FALSE(toast.IsVisible(0));
    for (const Case& row : cases) {
        EXPECT_EQ(toast.PushRefusal(row.Refusal, CommandKind::PlaceBuilding, row.At), row.IsTold) << row.At;
    }
    EXPECT_EQ(toast.CurrentText(), RefusalText(SafeRefusal::LowPower));
    EXPECT_TRUE(toast.IsVisible(4.6));
    EXPECT_FALSE(toast.IsVisible(4.8));
}

}  // namespace
}  // namespace Ordovan::UI
