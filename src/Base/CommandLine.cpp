#include "Base/CommandLine.h"

#include <algorithm>
#include <cstdio>

namespace Ordovan {

int RunProgram(const std::vector<std::string_view>& words, std::string_view usage,
               const std::function<bool(std::string_view word)>& read, const std::function<void()>& work) {
    const auto say = [](std::FILE* where, std::string_view text) { std::fwrite(text.data(), 1, text.size(), where); };
    const std::vector<std::string_view> arguments(words.begin() + 1, words.end());
    if (std::ranges::any_of(arguments, [](auto word) { return word == "--help" || word == "-h"; })) {
        say(stdout, usage);
        return 0;
    }
    try {
        for (const std::string_view word : arguments) {
            if (!read(word)) {
                throw ArgumentError("\"" + std::string(word) + "\" means nothing here.");
            }
        }
    } catch (const ArgumentError& error) {
        say(stderr, std::string(error.what()) + "\n\n" + std::string(usage));
        return 2;
    }
    try {
        work();
        return 0;
    } catch (const std::exception& error) {
        say(stderr, "This can't go on: " + std::string(error.what()) + "\n");
        return 1;
    }
}

}  // namespace Ordovan
