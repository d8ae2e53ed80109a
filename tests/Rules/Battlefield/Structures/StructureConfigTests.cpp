#include <gtest/gtest.h>

#include "Rules/Battlefield/Structures/StructureConfig.h"

namespace Ordovan::Rules::StructureConfig {
namespace {

TEST(StructureConfigTests, TheLongerSideMakesAStructureLarge) {
    EXPECT_EQ(SlotsFor(15.9, 8), 4);
    EXPECT_EQ(SlotsFor(8, 16), 6);
    EXPECT_EQ(HpFor(15.9, 8), 600);
    EXPECT_EQ(HpFor(8, 16), 900);
}

}  // namespace
}  // namespace Ordovan::Rules::StructureConfig
