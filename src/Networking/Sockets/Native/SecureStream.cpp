#include "Networking/Sockets/Native/SecureStream.h"

#include <boost/asio/ip/tcp.hpp>

#include "Base/Text.h"
#include "Networking/Sockets/Native/Trust.h"

namespace Ordovan::Networking {

NetThread::Inside::Inside() {
    Security.set_options(asio::ssl::context::default_workarounds | asio::ssl::context::no_tlsv1 |
                         asio::ssl::context::no_tlsv1_1);
    Security.set_default_verify_paths();
    thread_ = std::thread([this] { Context.run(); });
}

NetThread::Inside::~Inside() {
    Context.stop();
    thread_.join();
}

NetThread::NetThread() : inside_(std::make_unique<Inside>()) {}
NetThread::~NetThread() = default;

asio::awaitable<void> Connect(SecureStream& stream, const ServerAddress& server) {
    asio::ip::tcp::resolver resolver(stream.get_executor());
    const auto places = co_await resolver.async_resolve(server.Host, ToText(server.Port), asio::use_awaitable);
    beast::tcp_stream& line = beast::get_lowest_layer(stream);
    co_await line.async_connect(places, asio::use_awaitable);
    line.socket().set_option(asio::ip::tcp::no_delay(true));

    ExpectServer(*stream.native_handle(), server);
    try {
        co_await stream.async_handshake(asio::ssl::stream_base::client, asio::use_awaitable);
    } catch (const boost::system::system_error&) {
        if (SSL_get_verify_result(stream.native_handle()) != X509_V_OK && server.Key.empty()) {
            throw UntrustedError();
        }
        throw;
    }
    if (!IsExpectedServer(*stream.native_handle(), server)) {
        throw UntrustedError();
    }
}

}  // namespace Ordovan::Networking
