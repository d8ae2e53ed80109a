/*
 * Destroys a Telemetry object while another thread is still inside a log sink.
 */
#include <gtest/gtest.h>
#include <latch>
#include <memory>
#include <thread>

#include "Networking/Services/Telemetry.h"

namespace Ordovan::Networking {
namespace {

TEST(TelemetryTests, WhoStillWritesToTheLogMayOutliveIt) {
    std::latch isWriting(1);
    std::latch isGone(1);
    const Log::Sink former = Log::Redirect([&](LogLevel, std::string_view) {
        isWriting.count_down();
        isGone.wait();
    });
    auto telemetry = std::make_unique<Telemetry>("1.0", "test");
    telemetry->SetAllowed(true);
    std::thread writer([] { Log::Exception("Test", "Last words"); });
    isWriting.wait();
    // The writer is still held in the sink here, as isGone is counted down only afterwards; the
    // other order would test nothing.
    telemetry.reset();
    isGone.count_down();
    writer.join();
    Log::Redirect(former);
}

}  // namespace
}  // namespace Ordovan::Networking
