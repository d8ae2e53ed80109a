#pragma once

#include <cstdint>
#include <optional>

namespace Ordovan {

/// For a test in which as many errors are to be caught, on whichever thread; without a number, one at least. Any other
/// number of them fails the test, and so does a single one in a test that expects none.
void ExpectFaults(std::optional<std::int64_t> count = {});

}  // namespace Ordovan
