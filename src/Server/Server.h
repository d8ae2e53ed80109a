#pragma once

// The server that friends run for each other: their accounts, their rooms, and the matches that they play.
//
//     Server server({.Data = folder});
//     std::puts(server.Address().ToString().c_str());   // what friends must know
//     server.Run();
//
// All of it runs on the thread that calls Run, but for the Worker's.

#include <chrono>
#include <filesystem>
#include <optional>
#include <vector>

#include "Server/Web/Routes.h"

namespace Ordovan::Server {

struct ServerOptions {
    /// 0 takes any free one.
    std::uint16_t Port = Networking::ServerAddress::DefaultPort;
    std::filesystem::path Data{};
    /// The server's own without one.
    std::optional<Server::Certificate> Certificate{};
    /// The game for browsers, if there is one.
    std::filesystem::path Pages{};
    Server::Limits Limits{};
    HostedMatch::Patience Patience{};
};

/// Where the server that was last started on these data can be reached, as it tells its friends, but for the secret.
/// Throws IoError when none has noted that.
Networking::ServerAddress LastAddress(const std::filesystem::path& data);

class Server {
public:
    /// Listens from now on; answers come once it runs. Throws IoError.
    explicit Server(const ServerOptions& options);

    /// What friends are sent.
    Networking::ServerAddress Address();

    /// Until it is ended.
    void Run() { loop_.Run(); }
    /// No new matches; it ends with the last one that runs. The second time, it ends at once.
    void EndSoon();
    /// From any thread.
    void End() { loop_.Stop(); }
    /// Ends soon when the program is asked to, or its terminal is closed.
    void ListenToSignals() {
        loop_.OnEndAsked([this] { EndSoon(); });
        loop_.OnTerminalClosed([this] {
            if (!isEnding_) {
                EndSoon();
            }
        });
    }

private:
    struct Award {
        Match::MatchStamp Match;
        std::int64_t Owner;
        Match::OnlineMatchFacts Facts;
    };

    void DismissTheRemoved();
    void KeepAward(const Award& award);
    void Welcome(const std::shared_ptr<WebSocket>& socket);
    void Step();

    // What comes later here uses what comes before.
    Certificate certificate_;
    Allowances allowances_;
    Loop loop_;
    AccountStore accounts_;
    Worker worker_;
    RoomRegistry rooms_;
    Routes routes_;
    Listener listener_;
    std::chrono::steady_clock::time_point lastStep_ = std::chrono::steady_clock::now();
    bool isEnding_ = false;
    /// Could not be kept so far, since the disk is full, perhaps.
    std::vector<Award> owed_;
};

}  // namespace Ordovan::Server
