/*
 * Checks how label texts are shortened with an ellipsis, by a number of characters and by a
 * measured width.
 */
#include <gtest/gtest.h>

#include "Base/Text.h"
#include "Engine/Ui/Text/LabelFit.h"

namespace Ordovan::Engine::LabelFit {
namespace {

TEST(LabelFit, ShortensToSoManyCharacters) {
    struct Case {
        const char* Text;
        std::size_t Most;
        const char* Short;
    };
    // The limit counts UTF-16 units and includes the ellipsis. With 4 there is room for 3: "ab"
    // and a rocket of two units would need 4, so the rocket goes whole.
    const Case cases[] = {{"Harvest", 4, "Har…"}, {"Harvest", 7, "Harvest"}, {"Harvest", 9, "Harvest"},
                          {"Harvest", 1, "…"},    {"Harvest", 0, ""},        {"", 3, ""},
                          {"șțăâî", 4, "șță…"},   {"ab🚀cde", 4, "ab…"},      {"🚀🚀🚀", 2, "…"}};
    for (const Case& row : cases) {
        EXPECT_EQ(Ellipsize(row.Text, row.Most), row.Short) << row.Text << ", " << row.Most;
    }
}

TEST(LabelFit, KeepsAsMuchAsFits) {
    // Ten units for each UTF-16 unit: at 119, ten letters and the ellipsis take 110. Below 10 not
    // even the ellipsis fits.
    const auto measure = [](const std::string& text) { return 10 * static_cast<float>(Utf16Length(text)); };
    EXPECT_EQ(FitToWidth("Crystal Silo", 120, measure), "Crystal Silo");
    EXPECT_EQ(FitToWidth("Crystal Silo", 119, measure), "Crystal Si…");
    EXPECT_EQ(FitToWidth("Crystal Silo", 10, measure), "…");
    EXPECT_EQ(FitToWidth("Crystal Silo", 9, measure), "");
}

}  // namespace
}  // namespace Ordovan::Engine::LabelFit
