#include "Base/Text.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Ordovan {

std::optional<char32_t> DecodeUtf8(std::string_view text, std::size_t& offset) {
    if (offset >= text.size()) {
        return std::nullopt;
    }
    const auto lead = static_cast<unsigned char>(text[offset]);
    if (lead < 0x80) {
        ++offset;
        return lead;
    }
    const int following = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
    if (lead < 0xC2 || lead > 0xF4 || offset + following >= text.size()) {
        return std::nullopt;
    }
    char32_t character = lead & (0x3F >> following);
    for (int i = 1; i <= following; ++i) {
        const auto next = static_cast<unsigned char>(text[offset + i]);
        if ((next & 0xC0) != 0x80) {
            return std::nullopt;
        }
        character = (character << 6) | (next & 0x3F);
    }
    constexpr std::array<char32_t, 4> smallest{0, 0x80, 0x800, 0x10000};
    const bool surrogate = character >= 0xD800 && character <= 0xDFFF;
    if (character < smallest[following] || character > 0x10FFFF || surrogate) {
        return std::nullopt;
    }
    offset += following + 1;
    return character;
}

void AppendUtf8(std::string& text, char32_t character) {
    if (character < 0x80) {
        text += static_cast<char>(character);
        return;
    }
    const int following = character >= 0x10000 ? 3 : character >= 0x800 ? 2 : 1;
    constexpr std::array<unsigned char, 4> marks{0, 0xC0, 0xE0, 0xF0};
    text += static_cast<char>(marks[following] | (character >> (6 * following)));
    for (int i = following - 1; i >= 0; --i) {
        text += static_cast<char>(0x80 | ((character >> (6 * i)) & 0x3F));
    }
}

bool IsValidUtf8(std::string_view text) {
    for (std::size_t offset = 0; offset < text.size();) {
        if (!DecodeUtf8(text, offset)) {
            return false;
        }
    }
    return true;
}

std::size_t Utf16Length(std::string_view text) {
    std::size_t units = 0;
    for (std::size_t offset = 0; offset < text.size();) {
        const auto character = DecodeUtf8(text, offset);
        if (!character) {
            ++offset;
        }
        units += character && *character >= 0x10000 ? 2 : 1;
    }
    return units;
}

namespace {

template <typename Number>
std::string ShortestText(Number value) {
    std::array<char, 32> buffer;
    // Left to itself, to_chars writes 100000 as 1e+05.
    const Number size = std::fabs(value);
    const bool plain = size == 0 || (size >= 1e-5 && size < 1e15);
    const auto format = plain ? std::chars_format::fixed : std::chars_format::general;
    const auto end = std::to_chars(buffer.data(), buffer.data() + buffer.size(), value, format).ptr;
    return {buffer.data(), end};
}

}  // namespace

std::string ToText(double value) {
    return ShortestText(value);
}

std::string ToText(float value) {
    return ShortestText(value);
}

std::string ToText(double value, int decimals) {
    std::array<char, 400> buffer;
    const auto end =
        std::to_chars(buffer.data(), buffer.data() + buffer.size(), value, std::chars_format::fixed, decimals).ptr;
    return {buffer.data(), end};
}

std::string_view Trim(std::string_view text) {
    // Nobody sees the later ones. Chats and web pages put them beside a text.
    constexpr std::string_view blanks[] = {" ",      "\t",     "\r",     "\n",     "\u00A0", "\u200B", "\u200C",
                                           "\u200D", "\u200E", "\u200F", "\u202A", "\u202B", "\u202C", "\u202D",
                                           "\u202E", "\u2060", "\u2066", "\u2067", "\u2068", "\u2069", "\uFEFF"};
    const auto cut = [&text](std::string_view blank) {
        const std::size_t before = text.size();
        text.remove_prefix(text.starts_with(blank) ? blank.size() : 0);
        text.remove_suffix(text.ends_with(blank) ? blank.size() : 0);
        return text.size() < before;
    };
    while (std::ranges::any_of(blanks, cut)) {
    }
    return text;
}

std::string FormatText(std::string_view pattern, std::initializer_list<std::string_view> arguments) {
    std::string text;
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        const std::size_t close = pattern[i] == '{' ? pattern.find('}', i) : std::string_view::npos;
        if (close != std::string_view::npos) {
            const auto index = ParseNumber<std::size_t>(pattern.substr(i + 1, close - i - 1));
            if (index && *index < arguments.size()) {
                text += arguments.begin()[*index];
                i = close;
                continue;
            }
        }
        text += pattern[i];
    }
    return text;
}

}  // namespace Ordovan
