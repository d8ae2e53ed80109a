#pragma once

// Which rules and which tables this build plays by. Both sides of an online match must agree on them, and a recorded
// result names them.

#include <string>
#include <string_view>

namespace Ordovan {

/// Raise it when the same orders lead to another match, which WholeMatchTests notices, or when something else is said
/// between a game and its server, which MessagesTests notice.
inline constexpr std::string_view RulesVersion = "1.26.0";

/// A hash of all tables that matter to a match: 64 digits. What is only seen or heard has no part in it.
/// The first call reads every row, and throws an ArgumentError that names an impossible one.
const std::string& ContentRevision();

/// Both, as one word: friends can play together when theirs are the same.
std::string GameVersion();

}  // namespace Ordovan
