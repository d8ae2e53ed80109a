#pragma once

#include <cstdint>

namespace Ordovan {

enum class Faction : std::uint8_t { Vanguard, Syndicate };

}  // namespace Ordovan
