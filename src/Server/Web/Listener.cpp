#include "Server/Web/Listener.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ip/udp.hpp>
#include <boost/asio/ip/v6_only.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket/rfc6455.hpp>
#include <ctime>
#include <netinet/tcp.h>

#include "Base/Errors.h"
#include "Base/Faults.h"
#include "Base/Text.h"
#include "Networking/Sockets/HttpClient.h"
#include "Server/Web/Connections.h"

namespace Ordovan::Server {

namespace websocket = beast::websocket;
using asio::ip::tcp;

namespace {

constexpr std::uint32_t MaxHeader = 8192;
constexpr std::uint64_t MaxBody = 16'384;

std::string NameOf(const asio::ip::address& address) {
    if (!address.is_v6()) {
        return address.to_string();
    }
    if (address.to_v6().is_v4_mapped()) {
        return asio::ip::make_address_v4(asio::ip::v4_mapped, address.to_v6()).to_string();
    }
    // All addresses that begin with the same 48 bits may belong to one household.
    auto bytes = address.to_v6().to_bytes();
    std::fill(bytes.begin() + 6, bytes.end(), 0);
    return asio::ip::address_v6(bytes).to_string();
}

WebRequest Read(const Request& request, const std::string& address) {
    const auto credentials = [&](beast::string_view scheme) {
        const beast::string_view text = request[http::field::authorization];
        const beast::string_view secret = text.starts_with(scheme) ? text.substr(scheme.size()) : beast::string_view();
        return SecretText({secret.data(), secret.size()});
    };
    return {.IsPost = request.method() == http::verb::post,
            .Path = std::string(request.target()),
            .Token = credentials("Bearer "),
            .Secret = credentials("Friend "),
            .Body = SecretText({request.body().data(), request.body().size()}),
            .Address = address,
            .Version = std::string(request[Networking::VersionHeader])};
}

template <typename Message>
void Address(Message& message, const Request& request) {
    std::array<char, 64> date;
    const std::time_t now = std::time(nullptr);
    std::tm parts;
    const std::size_t length =
        std::strftime(date.data(), date.size(), "%a, %d %b %Y %H:%M:%S GMT", gmtime_r(&now, &parts));
    message.set(http::field::date, beast::string_view(date.data(), length));
    message.set("X-Content-Type-Options", "nosniff");
    message.keep_alive(request.keep_alive());
}

}  // namespace

struct Listener::Inside : std::enable_shared_from_this<Inside> {
    Inside(Loop& loop, Allowances& allowances, Handlers handlers)
        : Context(loop.Context()), Door(Context), Visitors(allowances), Handle(std::move(handlers)) {}

    void Open(std::uint16_t port, const Certificate& certificate);

    static asio::awaitable<void> Welcome(std::shared_ptr<Inside> self);
    static asio::awaitable<void> Serve(std::shared_ptr<Inside> self, tcp::socket socket, std::shared_ptr<Place> place);
    /// Whether there may be another one.
    asio::awaitable<bool> Answer(SecureStream& line, const Request& request, const std::string& address);
    asio::awaitable<WebAnswer> Ask(WebRequest request);
    static asio::awaitable<void> Send(SecureStream& line, const Request& request, const Page& page);

    asio::io_context& Context;
    asio::ssl::context Security{asio::ssl::context::tls_server};
    tcp::acceptor Door;
    Allowances& Visitors;
    Handlers Handle;
    Faults Failures{"OV Server"};
};

void Listener::Inside::Open(std::uint16_t port, const Certificate& certificate) {
    Security.set_options(asio::ssl::context::default_workarounds | asio::ssl::context::no_tlsv1 |
                         asio::ssl::context::no_tlsv1_1);
    Security.use_certificate_chain_file(certificate.Chain.string());
    Security.use_private_key_file(certificate.Key.string(), asio::ssl::context::pem);

    boost::system::error_code error;
    Door.open(tcp::v6(), error);
    const bool hasV6 = !error;
    if (hasV6) {
        Door.set_option(asio::ip::v6_only(false));
    } else {
        Door.open(tcp::v4());
    }
    Door.set_option(tcp::acceptor::reuse_address(true));
    // With its headers, what every line lets through: some swallow longer packets without a word, and no match would
    // ever arrive there.
    constexpr int longest = 1280 - 60;
    setsockopt(Door.native_handle(), IPPROTO_TCP, TCP_MAXSEG, &longest, sizeof longest);
    Door.bind({hasV6 ? tcp::v6() : tcp::v4(), port});
    Door.listen();
    asio::co_spawn(Context, Welcome(shared_from_this()), asio::detached);
}

asio::awaitable<void> Listener::Inside::Welcome(std::shared_ptr<Inside> self) {
    while (self->Door.is_open()) {
        boost::system::error_code error;
        tcp::socket socket = co_await self->Door.async_accept(asio::redirect_error(asio::use_awaitable, error));
        if (error) {
            // There are too many files open, or too little memory.
            asio::steady_timer rest(self->Context, std::chrono::milliseconds(100));
            co_await rest.async_wait(asio::use_awaitable);
            continue;
        }
        const tcp::endpoint visitor = socket.remote_endpoint(error);
        if (error) {
            // Gone already.
            continue;
        }
        if (auto place = self->Visitors.TryConnect(NameOf(visitor.address()))) {
            asio::co_spawn(self->Context, Serve(self, std::move(socket), std::move(place)), asio::detached);
        }
    }
}

asio::awaitable<void> Listener::Inside::Serve(std::shared_ptr<Inside> self, tcp::socket socket,
                                              std::shared_ptr<Place> place) {
    try {
        socket.set_option(tcp::no_delay(true));
        SecureStream line(beast::tcp_stream(std::move(socket)), self->Security);
        beast::tcp_stream& plain = beast::get_lowest_layer(line);
        place->Cut = [&plain] { plain.close(); };
        plain.expires_after(Patience);
        co_await line.async_handshake(asio::ssl::stream_base::server, asio::use_awaitable);

        beast::basic_flat_buffer<WipingAllocator<char>> buffer;
        bool goesOn = true;
        while (goesOn) {
            http::request_parser<SecretBody, WipingAllocator<char>> parser;
            parser.header_limit(MaxHeader);
            parser.body_limit(MaxBody);
            plain.expires_after(Patience);
            co_await http::async_read(line, buffer, parser, asio::use_awaitable);
            const Request request = parser.release();
            if (websocket::is_upgrade(request) && request.target() == "/v1/play") {
                auto player = co_await Upgrade(std::move(line), std::move(place), request);
                self->Handle.Connected(std::move(player));
                co_return;
            }
            goesOn = co_await self->Answer(line, request, place->Address);
        }
        plain.expires_after(std::chrono::seconds(1));
        co_await line.async_shutdown(asio::use_awaitable);
    } catch (const boost::system::system_error&) {
        // Gone, too slow, too long or no HTTP: the connection ends, and nobody else notices.
    } catch (...) {
        self->Failures.RecordCurrent("connection");
    }
}

asio::awaitable<bool> Listener::Inside::Answer(SecureStream& line, const Request& request, const std::string& address) {
    beast::tcp_stream& plain = beast::get_lowest_layer(line);
    plain.expires_never();
    WebAnswer answer{.Status = 405};
    const bool isPermission = request.method() == http::verb::options && request.target().starts_with("/v1/");
    if (isPermission) {
        answer.Status = 204;
    } else if (request.method() == http::verb::get || request.method() == http::verb::post) {
        answer = co_await Ask(Read(request, address));
    }
    if (answer.File && request[http::field::if_none_match] == answer.File->Version) {
        answer = {.Status = 304};
    }
    if (answer.File) {
        co_await Send(line, request, *answer.File);
        co_return request.keep_alive();
    }
    http::response<SecretBody, SecretFields> response(static_cast<http::status>(answer.Status), request.version());
    Address(response, request);
    // After a 304, browsers go by this for the page that they have.
    response.set(http::field::cache_control, answer.Status == 304 ? "no-cache" : "no-store");
    // The game may be a page of another server. Nobody is known here by a cookie, so that no page can speak for a
    // player.
    response.set(http::field::access_control_allow_origin, "*");
    response.set(http::field::access_control_expose_headers, "Date");
    if (isPermission) {
        response.set(http::field::access_control_allow_headers,
                     std::string("Authorization, Content-Type, ") + Networking::VersionHeader);
        response.set(http::field::access_control_max_age, "86400");
    }
    const std::string_view body = answer.Body.View();
    if (!body.empty()) {
        response.set(http::field::content_type, "application/json");
        response.body().assign(body.begin(), body.end());
    }
    response.prepare_payload();
    plain.expires_after(Patience);
    co_await http::async_write(line, response, asio::use_awaitable);
    co_return request.keep_alive();
}

asio::awaitable<WebAnswer> Listener::Inside::Ask(WebRequest request) {
    struct Desk {
        asio::steady_timer Wait;
        std::optional<WebAnswer> Answer;
    };
    const auto desk =
        std::make_shared<Desk>(Desk{asio::steady_timer(Context, asio::steady_timer::time_point::max()), {}});
    Handle.Asked(std::move(request), [desk](WebAnswer answer) {
        desk->Answer = std::move(answer);
        desk->Wait.cancel();
    });
    while (!desk->Answer) {
        boost::system::error_code ignored;
        co_await desk->Wait.async_wait(asio::redirect_error(asio::use_awaitable, ignored));
    }
    co_return std::move(*desk->Answer);
}

asio::awaitable<void> Listener::Inside::Send(SecureStream& line, const Request& request, const Page& page) {
    http::response<http::file_body> response(http::status::ok, request.version());
    Address(response, request);
    response.set(http::field::content_type, page.Type);
    response.set(http::field::cache_control, "no-cache");
    response.set(http::field::etag, page.Version);
    const bool isPacked =
        !page.Packed.empty() && request[http::field::accept_encoding].find("gzip") != beast::string_view::npos;
    if (isPacked) {
        response.set(http::field::content_encoding, "gzip");
    }
    response.set(http::field::vary, "Accept-Encoding");
    boost::system::error_code error;
    response.body().open((isPacked ? page.Packed : page.File).c_str(), beast::file_mode::scan, error);
    if (error) {
        throw boost::system::system_error(error);
    }
    response.prepare_payload();
    http::response_serializer<http::file_body> serializer(response);
    while (!serializer.is_done()) {
        beast::get_lowest_layer(line).expires_after(Patience);
        co_await http::async_write_some(line, serializer, asio::use_awaitable);
    }
}

Listener::Listener(Loop& loop, std::uint16_t port, const Certificate& certificate, Allowances& allowances,
                   Handlers handlers)
    : inside_(std::make_shared<Inside>(loop, allowances, std::move(handlers))) {
    try {
        inside_->Open(port, certificate);
    } catch (const boost::system::system_error& error) {
        throw IoError("Port " + ToText(port) + " can't be used: " + error.code().message() +
                      ". If an earlier server still runs, end it first; else choose another port with --port.");
    }
}

Listener::~Listener() {
    inside_->Door.close();
}

std::string Listener::Host() {
    // Nothing is sent: the system only says which way it would go.
    asio::io_context context;
    for (const char* elsewhere : {"192.0.2.1", "2001:db8::1"}) {
        const asio::ip::udp::endpoint place(asio::ip::make_address(elsewhere), 9);
        asio::ip::udp::socket way(context);
        boost::system::error_code error;
        way.open(place.protocol(), error);
        // With IPv6, it would rather take an address that is gone tomorrow.
        constexpr int lasting = 2;  // IPV6_PREFER_SRC_PUBLIC, which the C library doesn't name
        setsockopt(way.native_handle(), IPPROTO_IPV6, IPV6_ADDR_PREFERENCES, &lasting, sizeof lasting);
        way.connect(place, error);
        const std::string host = error ? "" : way.local_endpoint().address().to_string();
        // An address that begins so can't be reached by itself.
        if (!host.empty() && !host.starts_with("fe80:")) {
            return host;
        }
    }
    return "localhost";
}

std::uint16_t Listener::Port() const {
    return inside_->Door.local_endpoint().port();
}

}  // namespace Ordovan::Server
