#include "Networking/Sockets/Native/SecureStream.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/redirect_error.hpp>
#include <future>
#include <list>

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

namespace {

using Line = beast::tcp_stream::socket_type;
using Places = asio::ip::tcp::resolver::results_type;

/// None for an unknown name. Nothing can stop a lookup, and while the name server is silent it takes half a minute: it
/// has a thread of its own, which knows of nothing here, and is left behind when the game ends.
asio::awaitable<Places> LookUp(const ServerAddress& server) {
    std::packaged_task<Places()> search([host = server.Host, port = ToText(server.Port)] {
        asio::io_context context;
        boost::system::error_code ignored;
        return asio::ip::tcp::resolver(context).resolve(host, port, ignored);
    });
    std::future<Places> places = search.get_future();
    std::thread(std::move(search)).detach();
    asio::steady_timer pause(co_await asio::this_coro::executor);
    while (places.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
        pause.expires_after(std::chrono::milliseconds(5));
        co_await pause.async_wait(asio::use_awaitable);
    }
    co_return places.get();
}

/// Some of a name's addresses may lead nowhere, and nobody says so: after a moment, the next one is tried beside them.
/// The first that answers takes the place of `line`, unless somebody has closed that meanwhile.
asio::awaitable<void> Reach(Line& line, const Places& places) {
    struct News {
        asio::steady_timer Wait;
        Line* Reached = nullptr;
        std::size_t Refusals = 0;
        boost::system::error_code Refusal = asio::error::host_not_found;
    };
    const auto news = std::make_shared<News>(News{asio::steady_timer(line.get_executor())});
    std::list<Line> attempts;
    auto next = places.begin();
    while (line.is_open()) {
        if (news->Reached) {
            line = std::move(*news->Reached);
            co_return;
        }
        if (next != places.end()) {
            Line& attempt = attempts.emplace_back(line.get_executor());
            attempt.async_connect(*next++, [news, &attempt](const boost::system::error_code& error) {
                if (error) {
                    ++news->Refusals;
                    news->Refusal = error;
                } else {
                    news->Reached = &attempt;
                }
                news->Wait.cancel();
            });
        } else if (news->Refusals == attempts.size()) {
            throw boost::system::system_error(news->Refusal);
        }
        news->Wait.expires_after(std::chrono::milliseconds(250));
        boost::system::error_code ignored;
        co_await news->Wait.async_wait(asio::redirect_error(asio::use_awaitable, ignored));
    }
    throw boost::system::system_error(asio::error::operation_aborted);
}

}  // namespace

asio::awaitable<void> Connect(SecureStream& stream, const ServerAddress& server) {
    Line& line = beast::get_lowest_layer(stream).socket();
    // Until the server is reached, it only shows whether somebody has closed it.
    line.open(asio::ip::tcp::v4());
    const Places places = co_await LookUp(server);
    co_await Reach(line, places);
    line.set_option(asio::ip::tcp::no_delay(true));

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
