#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include "Base/Faults.h"
#include "Base/Log.h"
#include "ExpectFaults.h"

namespace Ordovan {
namespace {

using testing::ElementsAre;
using testing::Pair;
using testing::StartsWith;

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
    ExpectFaults(6);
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
                ElementsAre(Pair(LogLevel::Exception, StartsWith("[OV Host] move: far\n")),
                            Pair(LogLevel::Exception, "[OV Host] move: something that is no exception was thrown"),
                            Pair(LogLevel::Exception, StartsWith("[OV Host] fight: far\n")),
                            Pair(LogLevel::Warning, "[OV Host] fight: no target")));
}

TEST_F(FaultsTest, TheLogSaysWhenItHappened) {
    ExpectFaults(2);
    int seconds = 5;
    Faults faults("OV Host", [&] { return " after " + std::to_string(seconds) + " s"; });
    faults.Record("fight", "no target");
    seconds = 7;
    faults.Guard("move", [] { throw std::out_of_range("far"); });
    EXPECT_THAT(Lines, ElementsAre(Pair(LogLevel::Warning, "[OV Host] fight: no target after 5 s"),
                                   Pair(LogLevel::Exception, StartsWith("[OV Host] move: far after 7 s\n"))));
}

[[gnu::noinline]] void ThrowHere() {
    throw std::out_of_range("far");
}
[[gnu::noinline]] void ThrowInTheLibrary() {
    (void)std::vector<int>().at(1);
}

TEST_F(FaultsTest, TheLogTellsWhereAnErrorWasThrown) {
    ExpectFaults(3);
    Faults faults("OV Host");
    faults.Guard("near", ThrowHere);
    faults.Guard("library", ThrowInTheLibrary);
    std::exception_ptr elsewhere;
    std::thread([&] {
        try {
            ThrowHere();
        } catch (...) {
            elsewhere = std::current_exception();
        }
    }).join();
    faults.Guard("other thread", [&] { std::rethrow_exception(elsewhere); });
    ASSERT_EQ(Lines.size(), 3u);
    const auto innermost = [&](std::size_t line) {
        const std::string& text = Lines[line].second;
        const std::size_t begin = text.find('\n') + 1;
        return text.substr(begin, text.find('\n', begin) - begin);
    };
    EXPECT_THAT(innermost(0), StartsWith("  at BaseTests+0x"));
    EXPECT_EQ(innermost(2), innermost(0));
    EXPECT_NE(innermost(1), innermost(0));
}

}  // namespace
}  // namespace Ordovan
