#pragma once

// Connections over TLS, for both sides. Only for the files that read and write them, since it takes long to compile.

// clang-format off
#include <utility>  // the next one forgets it
#include <boost/asio/awaitable.hpp>
// clang-format on
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/vector_body.hpp>
#include <boost/beast/ssl/ssl_stream.hpp>
#include <thread>

#include "Base/Errors.h"
#include "Base/Secret.h"
#include "Networking/Sockets/NetThread.h"
#include "Networking/Sockets/ServerAddress.h"

namespace Ordovan::Networking {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;

struct NetThread::Inside {
    Inside();
    ~Inside();

    asio::io_context Context{1};
    asio::ssl::context Security{asio::ssl::context::tls_client};

private:
    asio::executor_work_guard<asio::io_context::executor_type> work_{Context.get_executor()};
    std::thread thread_;
};

/// Somebody else answers under the server's address.
class UntrustedError : public Error {
public:
    UntrustedError() : Error("The server has not shown the key that its address names.") {}
};

using SecureStream = beast::ssl_stream<beast::tcp_stream>;

// Parts of messages over HTTP that leave nothing behind.
using SecretFields = http::basic_fields<WipingAllocator<char>>;
using SecretBody = http::vector_body<char, WipingAllocator<char>>;

/// Throws UntrustedError, or boost::system::system_error where there is no connection.
asio::awaitable<void> Connect(SecureStream& stream, const ServerAddress& server);

}  // namespace Ordovan::Networking
