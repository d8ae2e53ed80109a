#include "Definitions/Validation.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "Base/Errors.h"
#include "Base/Text.h"

namespace Ordovan::Validation {

namespace {

bool IsLetter(char character) {
    return (character >= 'A' && character <= 'Z') || (character >= 'a' && character <= 'z');
}

[[noreturn]] void OutOfRange(const char* parameter, std::int64_t low, std::int64_t high) {
    throw ArgumentRangeError(std::string(parameter) + " out of range [" + ToText(low) + ", " + ToText(high) + "]",
                             parameter);
}

void Number(const char* parameter, double value, bool zeroAllowed) {
    if (!std::isfinite(value)) {
        throw ArgumentError(std::string(parameter) + " must be a finite number", parameter);
    }
    if (value < 0 || value > MaxValue || (value == 0 && !zeroAllowed)) {
        OutOfRange(parameter, 0, static_cast<std::int64_t>(MaxValue));
    }
}

}  // namespace

void Id(const char* parameter, std::string_view id) {
    const std::string name = parameter;
    if (id.empty() || id.size() > 64) {
        throw ArgumentError(name + " length must be 1..64", parameter);
    }
    if (!IsLetter(id.front())) {
        throw ArgumentError(name + " must begin with an ASCII letter", parameter);
    }
    for (const char character : id) {
        if (!IsLetter(character) && !(character >= '0' && character <= '9') && character != '_') {
            throw ArgumentError(name + " contains invalid character: '" + character + "'", parameter);
        }
    }
}

void DisplayName(const char* parameter, std::string_view name) {
    if (name.empty() || Utf16Length(name) > 128) {
        throw ArgumentError(std::string(parameter) + " length must be 1..128", parameter);
    }
    for (std::size_t offset = 0; offset < name.size();) {
        const auto character = DecodeUtf8(name, offset);
        if (!character || IsControlCharacter(*character)) {
            throw ArgumentError(std::string(parameter) + " cannot contain control characters", parameter);
        }
    }
}

void Number(const char* parameter, double value) {
    Number(parameter, value, true);
}

void PositiveNumber(const char* parameter, double value) {
    Number(parameter, value, false);
}

void Integer(const char* parameter, int value, int low, int high) {
    if (value < low || value > high) {
        OutOfRange(parameter, low, high);
    }
}

void Prerequisites(const std::vector<Name>& prerequisites) {
    if (prerequisites.size() > 16) {
        throw ArgumentRangeError("Prerequisites cannot exceed 16 entries", "prerequisites");
    }
    for (auto id = prerequisites.begin(); id != prerequisites.end(); ++id) {
        if (std::find(prerequisites.begin(), id, *id) != id) {
            throw ArgumentError("Duplicate prerequisite: " + id->ToString(), "prerequisites");
        }
    }
}

void UnknownPrerequisite(std::string_view id) {
    throw ArgumentError("Unknown building prerequisite: " + std::string(id), "prerequisites");
}

}  // namespace Ordovan::Validation
