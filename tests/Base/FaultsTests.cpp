#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <stdexcept>
#include <string>
#include <vector>

#include "Base/Faults.h"
#include "Base/Log.h"

namespace Ordovan {
namespace {

using testing::ElementsAre;
using testing::Pair;

/// Keeps what is logged during a test.
struct FaultsTest : testing::Test {
    FaultsTest() {
        former_ = Log::Redirect(
            [this](LogLevel level, std::string_view line) { Lines.emplace_back(level, std::string(line)); });
    }
    ~FaultsTest() override { Log::Redirect(former_); }

    std::vector<std::pair<LogLevel, std::string>> Lines;

private:
    Log::Sink former_;
};

TEST_F(FaultsTest, LogNamesItsPart) {
    Log::Information("OV M3", "Match started.");
    Log::Warning("OV UI", "100% {0}");
    EXPECT_THAT(Lines, ElementsAre(Pair(LogLevel::Information, "[OV M3] Match started."),
                                   Pair(LogLevel::Warning, "[OV UI] 100% {0}")));
}

TEST_F(FaultsTest, EveryErrorCountsAndEachKindIsLoggedOncePerPlace) {
    Faults faults("OV Host");
    const auto outOfRange = [] { throw std::out_of_range("far"); };
    EXPECT_TRUE(faults.Guard("move", [] {}));
    EXPECT_FALSE(faults.Guard("move", outOfRange));
    EXPECT_FALSE(faults.Guard("move", outOfRange));
    EXPECT_FALSE(faults.Guard("move", [] { throw 5; }));
    EXPECT_FALSE(faults.Guard("fight", outOfRange));
    faults.Record("fight", "no target");
    faults.Record("fight", "no target");
    EXPECT_EQ(faults.Count(), 6);
    EXPECT_THAT(Lines,
                ElementsAre(Pair(LogLevel::Exception, "[OV Host] move: far"),
                            Pair(LogLevel::Exception, "[OV Host] move: something that is no exception was thrown"),
                            Pair(LogLevel::Exception, "[OV Host] fight: far"),
                            Pair(LogLevel::Warning, "[OV Host] fight: no target")));
}

}  // namespace
}  // namespace Ordovan
