// Built into every test program: the eye on errors that the game has caught, and what the sanitizers must know of the
// system's libraries.

#include <algorithm>
#include <gtest/gtest.h>

#include "Base/Faults.h"
#include "ExpectFaults.h"

namespace Ordovan {
namespace {

/// None stands for any number from 1 on.
std::optional<std::int64_t> expected = 0;

class FaultsWatch : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override {
        const std::int64_t caught = Faults::Total() - known_;
        EXPECT_EQ(caught, expected.value_or(std::max<std::int64_t>(caught, 1)))
            << "errors were caught; the log tells which, and where they were thrown";
        known_ = Faults::Total();
        expected = 0;
    }

    std::int64_t known_ = 0;
};

[[maybe_unused]] const bool isWatched = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new FaultsWatch);
    return true;
}();

}  // namespace

void ExpectFaults(std::optional<std::int64_t> count) {
    expected = count;
}

}  // namespace Ordovan

#ifdef __SANITIZE_ADDRESS__

/// Keeps libraries loaded to the end: a leak in one that is gone has no name, and can't be told from ours.
extern "C" int dlclose(void*) {
    return 0;
}

/// The system's message bus, which windows talk to, keeps some memory.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libdbus-1";
}
#endif

#ifdef __SANITIZE_THREAD__

/// OpenAL's own thread takes over values in ways that the checker can't see.
extern "C" const char* __tsan_default_suppressions() {
    return "race:libopenal";
}
#endif
