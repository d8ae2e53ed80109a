#pragma once

// The server's side of one player's connection to a match. Whoever holds it hears what comes and sends what they like;
// it closes by itself when the other side is gone, or too slow to take what is sent.

#include <functional>
#include <string>
#include <string_view>

#include "Networking/Sockets/MatchSocket.h"

namespace Ordovan::Server {

class WebSocket {
public:
    /// Of one message from a player, unpacked.
    static constexpr std::size_t MaxMessage = 4096;
    /// Of what waits to be sent. One picture of a large battle takes 400 KB, and with a thousand walls 900.
    static constexpr std::size_t MaxWaiting = 1'048'576;

    struct Listener {
        std::function<void(const Networking::SocketMessage& message)> Received;
        std::function<void()> Closed;
    };

    virtual ~WebSocket() = default;

    /// It belongs to a match: nobody else gets its place.
    virtual void Stay() = 0;
    /// Replaces who listened before.
    virtual void Listen(Listener listener) = 0;
    virtual void Send(Networking::SocketMessage message) = 0;
    /// Tells the other side why. From then on nobody hears of it any more.
    virtual void Close(std::string_view reason) = 0;
};

}  // namespace Ordovan::Server
