#pragma once

// Text is UTF-8 inside and checked strictly where it enters. Numbers never depend on the machine's language.

#include <charconv>
#include <cmath>
#include <concepts>
#include <cstddef>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>

namespace Ordovan {

/// Reads the character at `offset` and moves on; none where the bytes are not valid UTF-8.
std::optional<char32_t> DecodeUtf8(std::string_view text, std::size_t& offset);

/// Appends one character; it must be a Unicode scalar value.
void AppendUtf8(std::string& text, char32_t character);

bool IsValidUtf8(std::string_view text);

/// The length that limits "in characters" count: UTF-16 units. An invalid byte counts as one.
std::size_t Utf16Length(std::string_view text);

/// U+0000 to U+001F and U+007F to U+009F.
constexpr bool IsControlCharacter(char32_t character) {
    return character < 0x20 || (character >= 0x7F && character <= 0x9F);
}

/// The shortest text that reads back as the same number; an exponent only below 0.00001 and from 1e15 on.
std::string ToText(double value);
std::string ToText(float value);
template <std::integral Number>
std::string ToText(Number value) {
    return std::to_string(value);
}

/// A text with fixed decimals, for people: ToText(2.5, 2) is "2.50".
std::string ToText(double value, int decimals);

/// The whole text must be a finite number; blanks, signs other than '-' and rests are refused.
template <typename Number>
std::optional<Number> ParseNumber(std::string_view text) {
    Number value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc{} || end != text.data() + text.size()) {
        return std::nullopt;
    }
    if constexpr (std::floating_point<Number>) {
        if (!std::isfinite(value)) {
            return std::nullopt;
        }
    }
    return value;
}

/// Without blanks and line ends around it, as they come along when a text is copied.
std::string_view Trim(std::string_view text);

/// Puts `arguments` in the places {0}, {1} and so on of a text from the tables. Unknown places stay as they are.
std::string FormatText(std::string_view pattern, std::initializer_list<std::string_view> arguments);

}  // namespace Ordovan
