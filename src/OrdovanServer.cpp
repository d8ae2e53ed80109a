// The server that friends run for each other: see ./serve.

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <map>
#include <string>
#include <string_view>
#include <sys/stat.h>

#include "Base/Text.h"
#include "Server/Server.h"

namespace {

using namespace Ordovan::Server;

constexpr const char* Usage =
    "usage: ordovan-server --data FOLDER [--port N] [--certificate FILE --key FILE] [--pages FOLDER]\n"
    "\n"
    "Prints the address for friends, as HOST:PORT#KEY, as soon as it listens.\n"
    "\n"
    "--data         where accounts and the server's key are kept\n"
    "--port         7717 unless you say otherwise; 0 takes any free one\n"
    "--certificate  one that browsers trust, in PEM, with its key: then they don't ask\n"
    "--pages        the game for browsers\n"
    "\n"
    "Asked to end (SIGTERM or Ctrl+C), it waits for running matches; asked again, it doesn't.\n";

/// None for words that mean nothing.
std::optional<ServerOptions> Read(int count, char** arguments) {
    std::map<std::string_view, std::string_view> values{
        {"--data", ""}, {"--port", ""}, {"--certificate", ""}, {"--key", ""}, {"--pages", ""}};
    for (int i = 1; i < count; i += 2) {
        const auto value = values.find(arguments[i]);
        if (value == values.end() || i + 1 == count) {
            return std::nullopt;
        }
        value->second = arguments[i + 1];
    }
    ServerOptions options{.Data = values["--data"], .Pages = values["--pages"]};
    const std::string_view port = values["--port"];
    const auto number = Ordovan::ParseNumber<std::uint16_t>(port);
    if (options.Data.empty() || (!port.empty() && !number) ||
        values["--certificate"].empty() != values["--key"].empty()) {
        return std::nullopt;
    }
    options.Port = number.value_or(options.Port);
    if (!values["--key"].empty()) {
        options.Certificate = Certificate::From(values["--certificate"], values["--key"]);
    }
    return options;
}

}  // namespace

int main(int count, char** arguments) {
    // What players entrust to the server is nobody else's business.
    umask(0077);
    try {
        const auto options = Read(count, arguments);
        if (!options) {
            std::fputs(Usage, stderr);
            return 2;
        }
        Server server(*options);
        server.ListenToSignals();
        std::puts(server.Address().ToString().c_str());
        std::fflush(stdout);
        server.Run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "The server can't go on: %s\n", error.what());
        return EXIT_FAILURE;
    }
}
