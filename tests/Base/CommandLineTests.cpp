#include <gtest/gtest.h>

#include "Base/CommandLine.h"
#include "Base/Errors.h"

namespace Ordovan {
namespace {

TEST(CommandLineTests, AProgramBeginsOnlyWithWordsThatItKnows) {
    struct Case {
        std::vector<std::string_view> Words;
        int Result;
        bool Works;
    };
    for (const Case& typed : {Case{{"drill"}, 0, true},
                              {{"drill", "night", "zoom=40"}, 0, true},
                              {{"drill", "night", "--help"}, 0, false},
                              {{"drill", "nihgt"}, 2, false},
                              {{"drill", "zoom=near"}, 2, false}}) {
        bool works = false;
        int zoom = 0;
        const auto read = [&](std::string_view word) { return word == "night" || ReadNumber(word, "zoom=", zoom); };
        EXPECT_EQ(RunProgram(typed.Words, "drill [night] [zoom=90]\n", read, [&] { works = true; }), typed.Result);
        EXPECT_EQ(works, typed.Works) << typed.Words.back();
        EXPECT_EQ(zoom, typed.Words.back() == "zoom=40" ? 40 : 0);
    }
}

TEST(CommandLineTests, AProgramThatFailsSaysSo) {
    const auto fail = [] { throw InvalidOperationError("No picture."); };
    EXPECT_EQ(RunProgram(
                  {"drill"}, "", [](std::string_view) { return true; }, fail),
              1);
}

}  // namespace
}  // namespace Ordovan
