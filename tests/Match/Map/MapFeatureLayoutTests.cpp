/*
 * Writes map features into obstacle names and reads them back, then turns a landmark piece by
 * quarter turns. The running number at the end of a name tells pieces apart and is not part of
 * what is read back.
 */
#include <gtest/gtest.h>

#include "Match/Map/MapFeatureLayout.h"

namespace Ordovan::Match {
namespace {

using namespace MapFeatureLayout;

TEST(MapFeatureLayout, NamesTellWhatAFeatureIs) {
    EXPECT_EQ(ReliefName({MapReliefKind::Dune, 305}, 3), "RF_Dune_305_3");
    EXPECT_EQ(LandmarkName({0, LandmarkArchetype::RuinedTown, LandmarkRole::CivilianBuilding, 12, 1}, 4),
              "LM0_RuinedTown_CivilianBuilding_4_12_1");
    for (int kind = 0; kind < 6; ++kind) {
        const ReliefFeature relief{static_cast<MapReliefKind>(kind), 7};
        EXPECT_EQ(TryParseRelief(ReliefName(relief, 0)), relief);
    }
    for (int role = 0; role < 15; ++role) {
        // The remainder keeps the archetype within its six values while all fifteen roles are
        // tried.
        const LandmarkFeature landmark{2, static_cast<LandmarkArchetype>(role % 6), static_cast<LandmarkRole>(role), 99,
                                       3};
        EXPECT_EQ(TryParseLandmark(LandmarkName(landmark, 1)), landmark);
    }
}

TEST(MapFeatureLayout, ReadsNamesFromOutside) {
    // Reading is looser than writing: a kind may be given by number, spaces and a plus sign are
    // allowed round the value, and the last part may be anything.
    EXPECT_EQ(TryParseRelief("RF_4_ +7 _any"), (ReliefFeature{MapReliefKind::Spire, 7}));
    for (const char* name :
         {"", "River", "Bridge_1", "Rock_Temp_3", "Rock_Temp_Mirror_3", "RF_hill_7_0", "RF_6_7_0", "RF_Hill_7",
          "RF_Hill_7_0_1", "RF_Hill_x_0", "RF_Hill__0", "RF_Hill_+-7_0", "LM_2_TankGraveyard_Wreck_3_99_2",
          "LM2_TankGraveyard_Wreck_3_99", "LM2_TankGraveyard_Boat_3_99_2", "LM_TankGraveyard_Wreck_3_99_2"}) {
        EXPECT_FALSE(TryParseRelief(name) || TryParseLandmark(name)) << name;
    }
}

TEST(MapFeatureLayout, TurnsAPieceWithItsCluster) {
    const LandmarkPiece piece{LandmarkRole::Tent, 3, 5, 10, 8, 6};
    // A quarter turn takes (x, z) to (-z, x), so (3, 5) becomes (-5, 3), and swaps the two sizes;
    // height stays.
    EXPECT_EQ(RotateQuarter(piece, 1), (LandmarkPiece{LandmarkRole::Tent, -5, 3, 8, 10, 6}));
    EXPECT_EQ(RotateQuarter(piece, 2), (LandmarkPiece{LandmarkRole::Tent, -3, -5, 10, 8, 6}));
    EXPECT_EQ(RotateQuarter(piece, -1), (LandmarkPiece{LandmarkRole::Tent, 5, -3, 8, 10, 6}));
}

}  // namespace
}  // namespace Ordovan::Match
