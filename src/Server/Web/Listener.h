#pragma once

// The server's door: takes connections over TLS, hands each request to whoever answers it, and turns those that ask for
// "/v1/play" into web sockets. Sizes, times and numbers are limited here, before anybody looks at what was sent.

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "Base/Secret.h"
#include "Server/Loop.h"
#include "Server/Web/Allowances.h"
#include "Server/Web/Certificate.h"
#include "Server/Web/Pages.h"
#include "Server/Web/WebSocket.h"

namespace Ordovan::Server {

struct WebRequest {
    bool IsPost = false;
    /// With what follows a question mark.
    std::string Path;
    /// The session's, or empty.
    SecretText Token;
    /// What the line for friends ends with, from those without a session.
    SecretText Secret;
    SecretText Body;
    /// Whom it comes from.
    std::string Address;
    /// Of the game that asks; early ones don't say.
    std::string Version;
};

struct WebAnswer {
    int Status = 204;
    /// JSON, or empty.
    SecretText Body{};
    /// A file in its place.
    const Page* File = nullptr;
};

class Listener {
public:
    using Respond = std::function<void(WebAnswer)>;
    struct Handlers {
        /// Answers now or later, once.
        std::function<void(WebRequest, Respond)> Asked;
        std::function<void(std::shared_ptr<WebSocket>)> Connected;
    };

    /// Port 0 takes any free one. Throws IoError when the port is taken or the certificate unreadable.
    Listener(Loop& loop, std::uint16_t port, const Certificate& certificate, Allowances& allowances, Handlers handlers);
    ~Listener();
    Listener(const Listener&) = delete;
    Listener& operator=(const Listener&) = delete;

    std::uint16_t Port() const;
    /// The address of this machine in its own network.
    static std::string Host();

private:
    struct Inside;
    std::shared_ptr<Inside> inside_;
};

}  // namespace Ordovan::Server
