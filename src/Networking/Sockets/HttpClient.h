#pragma once

// Requests to one server, each over a connection that proves who the server is before anything is told to it.
//
//     HttpCall call = http.Send({.Path = "/v1/matches/room", .Token = session.Access.Copy()});
//     ...once a frame:
//     if (const auto answer = call.Take()) Read(*answer);
//
// Whoever has no session yet shows the secret of the server's address, as a friend.
// Whoever lets go of the call hears nothing of its answer.

#include <chrono>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "Base/Secret.h"
#include "Networking/Sockets/NetThread.h"
#include "Networking/Sockets/ServerAddress.h"

namespace Ordovan::Networking {

struct HttpRequest {
    std::string Path{};
    bool IsPost = false;  ///< else GET
    /// Of the session, or empty.
    SecretText Token{};
    /// JSON, or empty.
    SecretText Body{};
};

/// Says of which version the game is that asks.
inline constexpr const char* VersionHeader = "Ordovan-Version";

/// What tells the server who asks: the player's session, or else the secret that friends are sent.
inline SecretText CredentialsFor(const HttpRequest& request, const ServerAddress& server) {
    const bool hasSession = !request.Token.IsEmpty();
    if (!hasSession && server.Secret.empty()) {
        return {};
    }
    WipedString text(hasSession ? "Bearer " : "Friend ");
    text += hasSession ? request.Token.View() : server.Secret;
    return SecretText(text);
}

enum class HttpFailure {
    None,
    /// No connection, or no answer within ten seconds.
    Unreachable,
    /// Somebody else answers under this address.
    Untrusted,
    /// An answer that is too long, no JSON, or leads elsewhere.
    Unusable
};

struct HttpAnswer {
    static constexpr std::size_t MaxBody = 1'048'576;

    HttpFailure Failure = HttpFailure::None;
    /// 0 after a failure. 404 and the like are answers too.
    int Status = 0;
    /// JSON, or empty.
    SecretText Body{};
    /// The server's clock, in seconds since 1970: the device's own may be wrong.
    std::optional<std::int64_t> ServerTime{};
};

class HttpCall {
public:
    /// For HttpClient: where the answer will lie.
    struct Desk;

    HttpCall() = default;
    explicit HttpCall(std::shared_ptr<Desk> desk) : desk_(std::move(desk)) {}

    /// Asked, and the answer isn't taken yet.
    bool IsOpen() const { return desk_ != nullptr; }
    /// The answer, once: each call gets exactly one.
    std::optional<HttpAnswer> Take();

private:
    std::shared_ptr<Desk> desk_;
};

class HttpClient {
public:
    /// For an answer. Tests have more: their server may share its machine with many others.
    static inline std::chrono::seconds Patience{10};

    HttpClient(NetThread& net, ServerAddress server) : net_(net), server_(std::move(server)) {}

    const ServerAddress& Server() const { return server_; }
    HttpCall Send(HttpRequest request);

private:
    NetThread& net_;
    ServerAddress server_;
};

}  // namespace Ordovan::Networking
