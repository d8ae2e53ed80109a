#pragma once

// 32 bytes as 43 characters that fit into addresses and JSON as they are (URL-safe Base64): session tokens,
// invitations, tickets, recovery codes, and what names a server's key.

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "Base/Secret.h"

namespace Ordovan {

inline constexpr std::size_t TokenSize = 32;

std::string WriteToken(std::span<const std::uint8_t, TokenSize> bytes);
bool IsToken(std::string_view text);

/// From the system's secure random source: nobody guesses it.
SecretText FreshToken();
/// One that people can write down: HKX-MPA-..., of letters that nobody takes for others.
SecretText FreshReadableToken();

/// Recognises a token, and is of no use in its place.
std::string HashOfToken(std::string_view token);

}  // namespace Ordovan
