#pragma once

// The checks that the rows of all tables share. Each throws ArgumentError with the parameter's name.

#include <string>
#include <string_view>
#include <vector>

#include "Base/Name.h"

namespace Ordovan::Validation {

/// No value in the tables is larger.
inline constexpr double MaxValue = 1'000'000'000;

/// 1 to 64 characters: an ASCII letter, then letters, digits or underscores.
void Id(const char* parameter, std::string_view id);
/// 1 to 128 characters without control characters.
void DisplayName(const char* parameter, std::string_view name);
/// Finite and from 0 to MaxValue.
void Number(const char* parameter, double value);
/// The same, but not 0.
void PositiveNumber(const char* parameter, double value);
void Integer(const char* parameter, int value, int low, int high);
/// Buildings that must stand first: at most 16, each once.
void Prerequisites(const std::vector<Name>& prerequisites);
/// For a prerequisite that is no building.
[[noreturn]] void UnknownPrerequisite(std::string_view id);

}  // namespace Ordovan::Validation
