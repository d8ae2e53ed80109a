#pragma once

// One log for the whole game: three levels, and a bracketed tag that names the part.
//
//     Log::Information("OV Match", "Match started.");   // [OV Match] Match started.

#include <functional>
#include <string_view>

namespace Ordovan {

enum class LogLevel { Information, Warning, Exception };

namespace Log {

void Information(std::string_view tag, std::string_view message);
void Warning(std::string_view tag, std::string_view message);
void Exception(std::string_view tag, std::string_view message);

/// Where lines go; standard error at first. May be called from any thread. Answers the former sink.
using Sink = std::function<void(LogLevel, std::string_view line)>;
Sink Redirect(Sink sink);

}  // namespace Log

}  // namespace Ordovan
