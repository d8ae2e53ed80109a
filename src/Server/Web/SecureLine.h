#pragma once

// Only for the files of this folder, since it takes long to compile: connections from players, over TLS.

// clang-format off
#include <utility>  // the next one forgets it
#include <boost/asio/awaitable.hpp>
// clang-format on
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/vector_body.hpp>
#include <boost/beast/ssl/ssl_stream.hpp>
#include <memory>

#include "Base/Event.h"
#include "Base/Secret.h"
#include "Server/Web/WebSocket.h"

namespace Ordovan::Server {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;

using SecureLine = beast::ssl_stream<beast::tcp_stream>;

using SecretFields = http::basic_fields<WipingAllocator<char>>;
using SecretBody = http::vector_body<char, WipingAllocator<char>>;
using Request = http::request<SecretBody, SecretFields>;

/// For greeting, asking, and the first message of a web socket.
inline constexpr std::chrono::seconds Patience{10};

/// `place` is kept until the connection is gone. The socket is ready when the answer is there.
asio::awaitable<std::shared_ptr<WebSocket>> Upgrade(SecureLine line, Subscription place, const Request& request);

}  // namespace Ordovan::Server
