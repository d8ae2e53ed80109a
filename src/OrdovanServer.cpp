// The server that friends run for each other: see ./serve.

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <sys/resource.h>
#include <sys/stat.h>

#include "Base/Errors.h"
#include "Base/Text.h"
#include "Definitions/ContentRevision.h"
#include "Server/Server.h"

namespace {

using namespace Ordovan::Server;

constexpr const char* Usage =
    "usage: ordovan-server --data FOLDER [--port N] [--certificate FILE --key FILE] [--pages FOLDER]\n"
    "\n"
    "Prints the line for friends, as HOST:PORT#KEY.SECRET, as soon as it listens. Nobody makes an account without it.\n"
    "\n"
    "--data         where accounts and the server's key are kept\n"
    "--port         7717 unless you say otherwise; 0 takes any free one\n"
    "--certificate  one that browsers trust, in PEM, with its key: then they don't ask\n"
    "--pages        the game for browsers\n"
    "\n"
    "Asked to end (SIGTERM or Ctrl+C), it waits for running matches; asked again, it doesn't.\n"
    "\n"
    "With one of these after the options, it does only that, also beside a server that runs with the same:\n"
    "\n"
    "accounts       lists who has an account\n"
    "remove NAME    removes an account for good; who plays with it is out of the match\n"
    "renew          prints a new line for friends: earlier ones make no more accounts, those that there are stay\n";

/// Takes the options off the front of the arguments. None for what means nothing.
std::optional<ServerOptions> TakeOptions(std::span<char*>& arguments) {
    std::map<std::string_view, std::string_view> values{
        {"--data", ""}, {"--port", ""}, {"--certificate", ""}, {"--key", ""}, {"--pages", ""}};
    while (!arguments.empty() && arguments.front()[0] == '-') {
        const auto value = values.find(arguments.front());
        if (value == values.end() || arguments.size() == 1) {
            return std::nullopt;
        }
        value->second = arguments[1];
        arguments = arguments.subspan(2);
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

void Print(const Ordovan::Networking::ServerAddress& line) {
    std::puts(line.ToString().c_str());
    std::fflush(stdout);
}

/// Each connection is one, and a program gets few unless it asks.
void AllowManyFiles() {
    rlimit files{};
    if (getrlimit(RLIMIT_NOFILE, &files) == 0) {
        files.rlim_cur = files.rlim_max;
        setrlimit(RLIMIT_NOFILE, &files);
    }
}

void Serve(const ServerOptions& options) {
    AllowManyFiles();
    // An impossible table is told at once, not to the first players.
    Ordovan::ContentRevision();
    Server server(options);
    server.ListenToSignals();
    Print(server.Address());
    server.Run();
}

/// What whoever runs the server does beside it. False for words that mean nothing.
bool Administer(const ServerOptions& options, std::span<char*> words) {
    AccountStore accounts(options.Data);
    const std::string_view command = words.front();
    if (command == "accounts" && words.size() == 1) {
        for (const auto& account : accounts.Accounts()) {
            std::puts(account.Name.c_str());
        }
    } else if (command == "remove" && words.size() == 2) {
        if (!accounts.Remove(words[1])) {
            throw Ordovan::KeyNotFoundError("Nobody has an account with this name.");
        }
    } else if (command == "renew" && words.size() == 1) {
        accounts.RenewSecret();
        Print(LineForFriends(options.Port,
                             options.Certificate ? *options.Certificate : Certificate::OwnIn(options.Data), accounts));
    } else {
        return false;
    }
    return true;
}

}  // namespace

int main(int count, char** arguments) {
    // What players entrust to the server is nobody else's business.
    umask(0077);
    try {
        std::span<char*> words(arguments + 1, arguments + count);
        const auto options = TakeOptions(words);
        if (options && words.empty()) {
            Serve(*options);
        } else if (!options || !Administer(*options, words)) {
            std::fputs(Usage, stderr);
            return 2;
        }
    } catch (const std::exception& error) {
        std::fprintf(stderr, "ordovan-server: %s\n", error.what());
        return EXIT_FAILURE;
    }
}
