#include <csignal>
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "ExpectFaults.h"
#include "Server/Loop.h"

namespace Ordovan::Server {
namespace {

TEST(LoopTests, BeatsOnAfterAnError) {
    ExpectFaults(3);
    Loop loop;
    int beats = 0;
    loop.Every(std::chrono::milliseconds(1), [&] {
        if (++beats == 3) {
            loop.Stop();
        }
        throw InvalidOperationError("One match in trouble.");
    });
    loop.Run();
    EXPECT_EQ(beats, 3);
}

TEST(LoopTests, AClosedTerminalMeansNothingToWhatWasStartedWithNohup) {
    std::signal(SIGHUP, SIG_IGN);
    Loop loop;
    loop.OnTerminalClosed([] {});
    EXPECT_EQ(std::signal(SIGHUP, SIG_DFL), SIG_IGN);
}

}  // namespace
}  // namespace Ordovan::Server
