#pragma once

// Which rules and which tables this build plays by. Both sides of an online match must agree on them, and a recorded
// result names them. Raise the revision when a table changes.

#include <cstdint>
#include <string_view>

namespace Ordovan {

inline constexpr std::string_view RulesVersion = "1.1.0";
inline constexpr std::int64_t ContentRevision = 3;

}  // namespace Ordovan
