#pragma once

#include <string>
#include <utility>

#include "Networking/Sockets/MatchSocket.h"
#include "Server/Web/WebSocket.h"

namespace Ordovan::Server {

/// Hears what the server says, and answers nothing.
class Ear final : public WebSocket {
public:
    void Listen(Listener listener) override { listener_ = std::move(listener); }
    void Send(Networking::SocketMessage message) override {
        if (message.IsText) {
            Last = std::move(message.Bytes);
        }
    }
    void Close(std::string_view) override {}
    void Stay() override { HasPlace = true; }
    void HangUp() { listener_.Closed(); }

    std::string Last;
    bool HasPlace = false;

private:
    Listener listener_;
};

}  // namespace Ordovan::Server
