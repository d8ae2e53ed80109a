#include <algorithm>
#include <gtest/gtest.h>

#include "Hosting/Players/Witness.h"
#include "Rules/MatchFixture.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

class WitnessTests : public ::testing::Test, protected MatchFixture {
protected:
    void Happen(CombatReadoutKind kind, std::size_t times) {
        Seen.See({Authority.State(), Vision, PlayerOwner},
                 std::vector<CombatReadout>(times, {.Kind = kind, .TargetOwner = PlayerOwner}), {});
    }

    TeamVisibility Vision{Authority.State()};
    Witness Seen;
};

TEST_F(WitnessTests, NoShotTakesThePlaceOfALoss) {
    Happen(CombatReadoutKind::Destroyed, 1);
    Happen(CombatReadoutKind::Hit, Witness::MaxReadouts);
    Happen(CombatReadoutKind::Destroyed, 100);
    auto readouts = Seen.TakeReadouts();
    EXPECT_EQ(readouts->size(), Witness::MaxReadouts);
    EXPECT_EQ(std::ranges::count(*readouts, CombatReadoutKind::Destroyed, &ProjectedReadout::Kind), 101);
    Happen(CombatReadoutKind::Destroyed, 10 * Witness::MaxReadouts);
    EXPECT_EQ(Seen.TakeReadouts()->size(), Witness::MaxReadouts);
    EXPECT_TRUE(Seen.TakeReadouts()->empty());
}

}  // namespace
}  // namespace Ordovan::Hosting
