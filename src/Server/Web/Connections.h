#pragma once

// What the door and its web sockets share. Only for the files of this folder, since it takes long to compile.

#include <boost/asio/redirect_error.hpp>
#include <chrono>
#include <memory>

#include "Networking/Sockets/Native/SecureStream.h"
#include "Server/Web/Allowances.h"
#include "Server/Web/WebSocket.h"

namespace Ordovan::Server {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using Networking::SecretBody;
using Networking::SecretFields;
using Networking::SecureStream;

using Request = http::request<SecretBody, SecretFields>;

/// For greeting, asking, and the first message of a web socket.
inline constexpr std::chrono::seconds Patience{10};

/// The socket is ready when the answer is there.
asio::awaitable<std::shared_ptr<WebSocket>> Upgrade(SecureStream line, std::shared_ptr<Place> place,
                                                    const Request& request);

}  // namespace Ordovan::Server
