#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>

namespace Ordovan {

using Sha256Digest = std::array<std::uint8_t, 32>;

Sha256Digest Sha256Bytes(std::span<const std::uint8_t> bytes);
/// The same as text: 64 lowercase hexadecimal digits.
std::string Sha256(std::span<const std::uint8_t> bytes);

}  // namespace Ordovan
