#pragma once

// The connection to a match: messages both ways, compressed, each whole or not at all. It never connects again by
// itself; make another one.
//
//     MatchSocket socket(net, server);
//     socket.SendText(ticket);              // waits until the connection is there
//     ...once a frame:
//     while (const auto message = socket.Take()) Read(*message);
//     if (socket.State() == SocketState::Closed) ConnectAnew();

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "Networking/Sockets/NetThread.h"
#include "Networking/Sockets/ServerAddress.h"

namespace Ordovan::Networking {

struct SocketMessage {
    bool IsText = false;
    std::string Bytes;

    std::span<const std::uint8_t> Binary() const {
        return {reinterpret_cast<const std::uint8_t*>(Bytes.data()), Bytes.size()};
    }
};

enum class SocketState {
    Connecting,
    Open,
    Closed,
    /// Closed, since somebody else answers under this address.
    Untrusted
};

/// Why the server closes a connection when its player connects anew, from wherever: the newest one counts.
inline constexpr std::string_view PlaysElsewhere = "elsewhere";

class MatchSocket {
public:
    static constexpr std::size_t MaxText = 1'048'576;
    static constexpr std::size_t MaxBinary = 65'536;
    /// Of what waits to be taken; more closes the connection.
    static constexpr std::size_t MaxWaiting = 8'388'608;
    /// Of what waits to be sent.
    static constexpr std::size_t MaxUnsent = 32'768;

    MatchSocket(NetThread& net, const ServerAddress& server);
    /// Cuts the connection.
    ~MatchSocket();
    MatchSocket(const MatchSocket&) = delete;
    MatchSocket& operator=(const MatchSocket&) = delete;

    /// What had come before the end can still be taken after it.
    SocketState State() const;
    /// What the server said when it closed the connection: "delivery_overflow" or the like.
    std::string CloseReason() const;

    /// False when too much is waiting to be sent, or the connection is over.
    bool SendText(std::string_view text);
    bool SendBinary(std::span<const std::uint8_t> bytes);
    /// The next message that has come.
    std::optional<SocketMessage> Take();

private:
    class Connection;
    std::shared_ptr<Connection> connection_;
};

}  // namespace Ordovan::Networking
