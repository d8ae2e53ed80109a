#pragma once

#include <atomic>
#include <gtest/gtest.h>
#include <string>
#include <thread>

#include "Base/TemporaryFolder.h"
#include "Base/Tokens.h"
#include "Base/WaitUntil.h"
#include "Networking/Sockets/HttpClient.h"
#include "Networking/Sockets/MatchSocket.h"
#include "Networking/Wire/AccountText.h"
#include "Networking/Wire/RoomText.h"
#include "Server/Server.h"

namespace Ordovan::Server {

/// A server of one test, on a port and a thread of its own, and the wire to it.
class RunningServer {
public:
    explicit RunningServer(ServerOptions options = {}) : server_(Complete(std::move(options))) {
        // Passwords and maps take a busy machine longer than players wait.
        Networking::HttpClient::Patience = std::chrono::minutes(10);
        address_ = server_.Address();
        address_.Host = "localhost";
        thread_ = std::thread([this] {
            server_.Run();
            hasEnded_ = true;
        });
    }
    ~RunningServer() {
        server_.End();
        thread_.join();
    }

    const Networking::ServerAddress& Address() const { return address_; }
    const std::filesystem::path& Folder() const { return folder_.Path(); }
    Networking::NetThread& Net() { return net_; }
    void ListenToSignals() { server_.ListenToSignals(); }
    bool HasEnded() const { return hasEnded_; }

    /// A POST if there is a body. Fails the test without an answer.
    Networking::HttpAnswer Ask(std::string path, std::string_view body = {}, const SecretText& token = {},
                               const Networking::ServerAddress* line = nullptr) {
        Networking::HttpClient http(net_, line ? *line : address_);
        auto call = http.Send(
            {.Path = std::move(path), .IsPost = !body.empty(), .Token = token.Copy(), .Body = SecretText(body)});
        std::optional<Networking::HttpAnswer> answer;
        EXPECT_TRUE(WaitUntil([&] { return (answer = call.Take()).has_value(); }));
        EXPECT_EQ(answer->Failure, Networking::HttpFailure::None);
        return *std::move(answer);
    }
    int Status(std::string path, std::string_view body = {}, const SecretText& token = {},
               const Networking::ServerAddress* line = nullptr) {
        return Ask(std::move(path), body, token, line).Status;
    }

    Networking::SessionGrant Register(const std::string& name) {
        const auto answer = Ask("/v1/accounts", R"({"username":")" + name + R"(","password":"secret"})");
        return std::move(Networking::ReadNewAccount(answer.Body.View()).Session);
    }

    /// The first player opens a room, the other one joins, both are ready and the match begins. `mode` is "pvp" or
    /// "coop".
    void StartMatch(const std::string& mode, const Networking::SessionGrant& host,
                    const Networking::SessionGrant& guest) {
        const auto opened = Ask("/v1/matches/rooms", R"({"mode":")" + mode + "\"}", host.Access);
        const Networking::NewRoom room = Networking::ReadNewRoom(opened.Body.View(), host.Who.Owner);
        Ask("/v1/matches/rooms/join", R"({"inviteCode":")" + std::string(room.Invitation.View()) + "\"}", guest.Access);
        for (const Networking::SessionGrant* player : {&host, &guest}) {
            Ask("/v1/matches/room/ready", R"({"ready":true})", player->Access);
        }
        ASSERT_EQ(Status("/v1/matches/room/start", "{}", host.Access), 200);
    }

private:
    ServerOptions Complete(ServerOptions options) const {
        options.Port = 0;
        options.Data = folder_.Path();
        return options;
    }

    TemporaryFolder folder_;
    Server server_;
    Networking::ServerAddress address_;
    std::atomic<bool> hasEnded_ = false;
    std::thread thread_;
    Networking::NetThread net_;
};

}  // namespace Ordovan::Server
