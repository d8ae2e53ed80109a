#include "Server/Web/Pages.h"

#include <array>

#include "Base/Text.h"

namespace Ordovan::Server {

namespace {

/// Empty for files that are none of a browser's business.
std::string_view TypeOf(const std::filesystem::path& file) {
    static constexpr std::array<std::pair<std::string_view, std::string_view>, 12> types{{
        {".html", "text/html; charset=utf-8"},
        {".js", "text/javascript; charset=utf-8"},
        {".txt", "text/plain; charset=utf-8"},
        {".css", "text/css; charset=utf-8"},
        {".json", "application/json"},
        {".wasm", "application/wasm"},
        {".data", "application/octet-stream"},
        {".ogg", "audio/ogg"},
        {".png", "image/png"},
        {".jpg", "image/jpeg"},
        {".svg", "image/svg+xml"},
        {".ico", "image/x-icon"},
    }};
    for (const auto& [ending, type] : types) {
        if (file.extension() == ending) {
            return type;
        }
    }
    return {};
}

}  // namespace

Pages::Pages(const std::filesystem::path& folder) {
    std::error_code error;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, error)) {
        const std::string_view type = TypeOf(entry.path());
        if (entry.is_regular_file() && !type.empty()) {
            const auto changed = entry.last_write_time().time_since_epoch().count();
            const std::filesystem::path packed = entry.path().string() + ".gz";
            pages_["/" + entry.path().lexically_relative(folder).generic_string()] = {
                .File = entry.path(),
                .Packed = std::filesystem::exists(packed) ? packed : std::filesystem::path(),
                .Type = std::string(type),
                .Version = "W/\"" + ToText(entry.file_size()) + "-" + ToText(changed) + "\""};
        }
    }
}

const Page* Pages::Find(std::string_view path) const {
    const auto found = pages_.find(path == "/" ? "/index.html" : path);
    return found == pages_.end() ? nullptr : &found->second;
}

}  // namespace Ordovan::Server
