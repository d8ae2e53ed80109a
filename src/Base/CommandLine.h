#pragma once

// What every program does with the words behind its name:
//
//     int main(int count, char** arguments) {
//         Order order;
//         return RunProgram({arguments, arguments + count}, Usage, [&](auto word) { return order.Read(word); },
//                           [&] { Draw(order); });
//     }

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Errors.h"
#include "Base/Text.h"

namespace Ordovan {

/// `--help` prints `usage`. `read` takes one word at a time; for one that it doesn't know (false) or can't use
/// (ArgumentError), the program says so and ends with 2. When `work` fails, it tells why and ends with 1.
int RunProgram(const std::vector<std::string_view>& words, std::string_view usage,
               const std::function<bool(std::string_view word)>& read, const std::function<void()>& work);

/// Reads a number out of a word such as "zoom=90". False for other words; no number behind the name is an error.
template <typename Number>
bool ReadNumber(std::string_view word, std::string_view name, Number& value) {
    if (!word.starts_with(name)) {
        return false;
    }
    const auto number = ParseNumber<Number>(word.substr(name.size()));
    if (!number) {
        throw ArgumentError(std::string(name) + " needs a number.");
    }
    value = *number;
    return true;
}

}  // namespace Ordovan
