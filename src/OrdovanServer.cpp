// The server that friends run for each other: see ./serve.

#include <algorithm>
#include <csignal>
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

using namespace Ordovan;
using namespace Ordovan::Server;
using Networking::ServerAddress;

constexpr const char* Usage =
    "usage: ordovan-server --data FOLDER [--port N] [--certificate FILE --key FILE] [--pages FOLDER]\n"
    "\n"
    "Prints the line for friends, as HOST:PORT#KEY.SECRET, as soon as it listens. Nobody makes an account without it.\n"
    "\n"
    "--data         where accounts and the server's key are kept\n"
    "--port         7717 unless you say otherwise; 0 takes any free one\n"
    "--certificate  one that browsers trust, in PEM, with its key: then they don't ask. When you renew it, keep\n"
    "               the key, since friends' lines name it, and start the server anew\n"
    "--pages        the game for browsers\n"
    "\n"
    "Asked to end (SIGTERM or Ctrl+C), it waits for running matches; asked again, it doesn't.\n"
    "\n"
    "With one of these after the options, it does only that, also beside a server that runs on the same data:\n"
    "\n"
    "accounts       lists who has an account\n"
    "remove NAME    removes an account for good; who plays with it is out of the match\n"
    "renew          prints a new line for friends: earlier ones make no more accounts, those that there are stay\n";

/// Takes the options off the front of the arguments. Throws ArgumentError for what means nothing.
ServerOptions TakeOptions(std::span<char*>& arguments) {
    std::map<std::string_view, std::string_view> values{
        {"--data", ""}, {"--port", ""}, {"--certificate", ""}, {"--key", ""}, {"--pages", ""}};
    while (!arguments.empty() && arguments.front()[0] == '-') {
        const auto value = values.find(arguments.front());
        if (value == values.end()) {
            throw ArgumentError(std::string(arguments.front()) + " means nothing here.");
        }
        if (arguments.size() == 1) {
            throw ArgumentError("Something must follow " + std::string(arguments.front()) + ".");
        }
        value->second = arguments[1];
        arguments = arguments.subspan(2);
    }
    ServerOptions options{.Data = values["--data"], .Pages = values["--pages"]};
    const std::string_view port = values["--port"];
    const auto number = ParseNumber<std::uint16_t>(port);
    if (options.Data.empty()) {
        throw ArgumentError("--data is missing.");
    }
    if (!port.empty() && !number) {
        throw ArgumentError(std::string(port) + " is no port.");
    }
    if (values["--certificate"].empty() != values["--key"].empty()) {
        throw ArgumentError("--certificate and --key belong together.");
    }
    options.Port = number.value_or(options.Port);
    if (!values["--key"].empty()) {
        options.Certificate = Certificate::From(values["--certificate"], values["--key"]);
    }
    return options;
}

void Print(const ServerAddress& line) {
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
    ContentRevision();
    // Whatever reads its log may end before it, as when the terminal is closed.
    std::signal(SIGPIPE, SIG_IGN);
    Ordovan::Server::Server server(options);
    server.ListenToSignals();
    Print(server.Address());
    server.Run();
}

/// What whoever runs the server does beside it.
void Administer(const ServerOptions& options, std::span<char*> words) {
    const std::string command = words.front();
    const std::map<std::string_view, std::size_t> commands{{"accounts", 1}, {"remove", 2}, {"renew", 1}};
    const auto known = commands.find(command);
    if (known == commands.end()) {
        throw ArgumentError(command + " means nothing here.");
    }
    if (words.size() != known->second) {
        throw ArgumentError(command + (known->second > 1 ? " takes a name." : " takes no more words."));
    }
    if (!std::filesystem::exists(options.Data / AccountStore::File)) {
        throw IoError("No server has been started here yet.");
    }
    AccountStore accounts(options.Data);
    if (command == "accounts") {
        for (const auto& account : accounts.Accounts()) {
            std::puts(account.Name.c_str());
        }
    } else if (command == "remove") {
        if (!accounts.Remove(words[1])) {
            throw KeyNotFoundError("Nobody has an account with this name.");
        }
    } else {
        ServerAddress line = LastAddress(options.Data);
        accounts.RenewSecret();
        line.Secret = accounts.Secret().View();
        Print(line);
    }
}

}  // namespace

int main(int count, char** arguments) {
    // What players entrust to the server is nobody else's business.
    umask(0077);
    try {
        std::span<char*> words(arguments + 1, arguments + count);
        if (std::ranges::find(words, std::string_view("--help")) != words.end()) {
            std::fputs(Usage, stdout);
            return EXIT_SUCCESS;
        }
        const ServerOptions options = TakeOptions(words);
        words.empty() ? Serve(options) : Administer(options, words);
    } catch (const ArgumentError& error) {
        std::fprintf(stderr, "%s\n\n%s", error.what(), Usage);
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "ordovan-server: %s\n", error.what());
        return EXIT_FAILURE;
    }
}
