#include "Server/Web/Reports.h"

#include <algorithm>
#include <bit>
#include <fstream>

#include "Base/Log.h"
#include "Base/Text.h"

namespace Ordovan::Server {

void Reports::Keep(std::string_view report, const std::string& address) {
    constexpr std::uintmax_t parts = 8;
    std::error_code error;
    const std::uintmax_t found = std::filesystem::file_size(file_, error);
    const std::uintmax_t size = error ? 0 : found;
    if (size < lastSize_) {
        // It has been emptied.
        sizes_.clear();
    }
    lastSize_ = size;

    // It was read as JSON, so line breaks can only stand between its parts.
    std::string line(report);
    std::erase_if(line, [](char character) { return character == '\n' || character == '\r'; });
    line += '\n';
    const std::uintmax_t own = sizes_[address] + line.size();
    if (own <= (MaxSize - std::min(size, MaxSize)) / parts) {
        sizes_[address] = own;
        std::ofstream(file_, std::ios::app) << line;
    } else if (std::has_single_bit(++dropped_)) {
        Log::Warning("OV Server", "Usage reports that found no room in " + file_.string() + " so far: " +
                                      ToText(dropped_) + ". Move the file away, and there is room again.");
    }
}

}  // namespace Ordovan::Server
