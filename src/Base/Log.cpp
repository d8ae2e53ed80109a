#include "Base/Log.h"

#include <cstdio>
#include <memory>
#include <mutex>
#include <string>
#include <utility>

namespace Ordovan::Log {

namespace {

std::mutex guard;

std::shared_ptr<const Sink>& Current() {
    // Never freed: what is destroyed last may still have something to say.
    static auto& sink = *new std::shared_ptr<const Sink>(std::make_shared<Sink>([](LogLevel, std::string_view line) {
        std::fprintf(stderr, "%.*s\n", static_cast<int>(line.size()), line.data());
    }));
    return sink;
}

void Write(LogLevel level, std::string_view tag, std::string_view message) {
    std::shared_ptr<const Sink> sink;
    {
        const std::lock_guard lock(guard);
        sink = Current();
    }
    std::string line = "[";
    line.append(tag).append("] ").append(message);
    if (*sink) {
        (*sink)(level, line);
    }
}

}  // namespace

void Information(std::string_view tag, std::string_view message) {
    Write(LogLevel::Information, tag, message);
}
void Warning(std::string_view tag, std::string_view message) {
    Write(LogLevel::Warning, tag, message);
}
void Exception(std::string_view tag, std::string_view message) {
    Write(LogLevel::Exception, tag, message);
}

Sink Redirect(Sink sink) {
    auto fresh = std::make_shared<const Sink>(std::move(sink));
    const std::lock_guard lock(guard);
    return *std::exchange(Current(), std::move(fresh));
}

}  // namespace Ordovan::Log
