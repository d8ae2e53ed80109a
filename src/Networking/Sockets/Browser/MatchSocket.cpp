#include "Networking/Sockets/MatchSocket.h"

#include <emscripten.h>

namespace Ordovan::Networking {

class MatchSocket::Connection {
public:
    explicit Connection(const ServerAddress& server)
        : Number(EM_ASM_INT({ return Module.connections.open(UTF8ToString($0), $1); },
                            ("wss://" + ServerAddress{server.Host, server.Port, {}}.ToString() + "/v1/play").c_str(),
                            MaxWaiting)) {}
    ~Connection() {
        EM_ASM({ Module.connections.close($0); }, Number);
    }

    int Number;
};

MatchSocket::MatchSocket(NetThread&, const ServerAddress& server) : connection_(std::make_shared<Connection>(server)) {}

MatchSocket::~MatchSocket() = default;

SocketState MatchSocket::State() const {
    const int state = EM_ASM_INT({ return Module.connections.state($0); }, connection_->Number);
    return state == 0 ? SocketState::Connecting : state == 1 ? SocketState::Open : SocketState::Closed;
}

std::string MatchSocket::CloseReason() const {
    // The protocol allows no more than 123 bytes.
    char reason[128];
    EM_ASM({ stringToUTF8(Module.connections.reason($0), $1, $2); }, connection_->Number, reason, sizeof reason);
    return reason;
}

bool MatchSocket::SendText(std::string_view text) {
    return EM_ASM_INT({ return Module.connections.send($0, UTF8ToString($1, $2), $3); }, connection_->Number,
                      text.data(), text.size(), MaxUnsent) != 0;
}

bool MatchSocket::SendBinary(std::span<const std::uint8_t> bytes) {
    return EM_ASM_INT({ return Module.connections.send($0, HEAPU8.slice($1, $1 + $2), $3); }, connection_->Number,
                      bytes.data(), bytes.size(), MaxUnsent) != 0;
}

std::optional<SocketMessage> MatchSocket::Take() {
    const int size = EM_ASM_INT({ return Module.connections.take($0, 0); }, connection_->Number);
    if (size < 0) {
        return std::nullopt;
    }
    SocketMessage message{EM_ASM_INT({ return Module.connections.isText($0); }, connection_->Number) != 0,
                          std::string(static_cast<std::size_t>(size), '\0')};
    EM_ASM({ Module.connections.take($0, $1); }, connection_->Number, message.Bytes.data());
    return message;
}

}  // namespace Ordovan::Networking
