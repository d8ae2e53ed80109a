#include "Base/UtcTime.h"

#include <algorithm>
#include <chrono>
#include <cstdio>

#include "Base/Text.h"

namespace Ordovan {

using namespace std::chrono;

std::int64_t UtcNow() {
    return floor<seconds>(system_clock::now()).time_since_epoch().count();
}

std::string WriteUtcTime(std::int64_t value) {
    const sys_seconds time{seconds(value)};
    const auto day = floor<days>(time);
    const year_month_day date(day);
    const hh_mm_ss clock(time - day);
    char text[40];
    const int size = std::snprintf(text, sizeof text, "%04d-%02u-%02uT%02d:%02d:%02dZ", static_cast<int>(date.year()),
                                   static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()),
                                   static_cast<int>(clock.hours().count()), static_cast<int>(clock.minutes().count()),
                                   static_cast<int>(clock.seconds().count()));
    return {text, static_cast<std::size_t>(size)};
}

std::optional<std::int64_t> ReadUtcTime(std::string_view text) {
    constexpr std::string_view pattern = "0000-00-00T00:00:00";
    constexpr std::size_t MaxFraction = 8;
    if (text.size() <= pattern.size()) {
        return std::nullopt;
    }
    const auto isDigit = [](char sign) { return sign >= '0' && sign <= '9'; };
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        if (pattern[i] == '0' ? !isDigit(text[i]) : text[i] != pattern[i]) {
            return std::nullopt;
        }
    }
    std::string_view rest = text.substr(pattern.size());
    if (rest.front() == '.') {
        const std::size_t size = std::min(rest.find_first_not_of("0123456789", 1), rest.size());
        if (size < 2 || size > MaxFraction) {
            return std::nullopt;
        }
        rest.remove_prefix(size);
    }
    const auto number = [&](std::size_t at, std::size_t size) { return *ParseNumber<unsigned>(text.substr(at, size)); };
    const year_month_day date{year(static_cast<int>(number(0, 4))), month(number(5, 2)), day(number(8, 2))};
    const unsigned hour = number(11, 2);
    const unsigned minute = number(14, 2);
    const unsigned second = number(17, 2);
    if ((rest != "Z" && rest != "+00:00" && rest != "-00:00") || !date.ok() || hour > 23 || minute > 59 ||
        second > 59) {
        return std::nullopt;
    }
    return (sys_days(date) + hours(hour) + minutes(minute) + seconds(second)).time_since_epoch().count();
}

}  // namespace Ordovan
