#pragma once

#include <cstdint>
#include <span>
#include <string>

namespace Ordovan {

/// 64 lowercase hexadecimal digits.
std::string Sha256(std::span<const std::uint8_t> bytes);

}  // namespace Ordovan
