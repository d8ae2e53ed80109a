#pragma once

// What players' games tell of their use, a line for each report, for whoever runs the server. The file takes only so
// much, and nobody fills it for all: each address gets a part of the room that is left. How many had none is logged.
//
// For the Worker.

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>

namespace Ordovan::Server {

class Reports {
public:
    static constexpr std::uintmax_t MaxSize = 10 << 20;

    explicit Reports(const std::filesystem::path& folder) : file_(folder / "reports.jsonl") {}

    /// `report` is JSON.
    void Keep(std::string_view report, const std::string& address);

private:
    std::filesystem::path file_;
    std::uintmax_t lastSize_ = 0;
    std::map<std::string, std::uintmax_t> sizes_;
    std::uint64_t dropped_ = 0;
};

}  // namespace Ordovan::Server
