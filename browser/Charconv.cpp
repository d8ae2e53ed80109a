// What emscripten's library lacks of <charconv>.

#include <charconv>

namespace {

std::to_chars_result Put(char* first, char* last, const std::string& text) {
    if (text.size() > static_cast<std::size_t>(last - first)) {
        return {last, std::errc::value_too_large};
    }
    std::memcpy(first, text.data(), text.size());
    return {first + text.size(), std::errc{}};
}

std::string Fixed(double value, int decimals) {
    char buffer[512];
    return {buffer, static_cast<std::size_t>(std::snprintf(buffer, sizeof buffer, "%.*f", decimals, value))};
}

template <typename Number>
std::to_chars_result Shortest(char* first, char* last, Number value, std::chars_format format) {
    char digits[64];
    int precision = 0;
    do {
        std::snprintf(digits, sizeof digits, "%.*e", precision, static_cast<double>(value));
    } while (static_cast<Number>(sizeof(Number) == 4 ? std::strtof(digits, nullptr) : std::strtod(digits, nullptr)) != value &&
             ++precision < 17);
    if (format == std::chars_format::fixed) {
        const int exponent = std::atoi(std::strchr(digits, 'e') + 1);
        return Put(first, last, Fixed(value, std::max(precision - exponent, 0)));
    }
    return Put(first, last, digits);
}

}  // namespace

_LIBCPP_BEGIN_NAMESPACE_STD

to_chars_result to_chars(char* first, char* last, double value, chars_format format) {
    return Shortest(first, last, value, format);
}
to_chars_result to_chars(char* first, char* last, float value, chars_format format) {
    return Shortest(first, last, value, format);
}
to_chars_result to_chars(char* first, char* last, double value, chars_format, int decimals) {
    return Put(first, last, Fixed(value, decimals));
}

_LIBCPP_END_NAMESPACE_STD
