#include "Networking/Sockets/HttpClient.h"

#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <ctime>
#include <mutex>

#include "Base/Text.h"
#include "Definitions/ContentRevision.h"
#include "Networking/Sockets/Native/SecureStream.h"

namespace Ordovan::Networking {

struct HttpCall::Desk {
    std::mutex Guard;
    std::optional<HttpAnswer> Answer;

    void Lay(HttpAnswer answer) {
        const std::lock_guard lock(Guard);
        if (!Answer) {
            Answer = std::move(answer);
        }
    }
};

std::optional<HttpAnswer> HttpCall::Take() {
    if (!desk_) {
        return std::nullopt;
    }
    std::optional<HttpAnswer> answer;
    {
        const std::lock_guard lock(desk_->Guard);
        answer = std::move(desk_->Answer);
    }
    if (answer) {
        desk_ = nullptr;
    }
    return answer;
}

namespace {

using Request = http::request<SecretBody, SecretFields>;
using Response = http::response<SecretBody, SecretFields>;
using ResponseParser = http::response_parser<SecretBody, WipingAllocator<char>>;

Request Write(const HttpRequest& asked, const ServerAddress& server) {
    Request request(asked.IsPost ? http::verb::post : http::verb::get, asked.Path, 11);
    request.set(http::field::host, ServerAddress{server.Host, server.Port, {}}.ToString());
    request.set(http::field::accept, "application/json");
    request.set(VersionHeader, GameVersion());
    const SecretText credentials = CredentialsFor(asked, server);
    if (!credentials.IsEmpty()) {
        const std::string_view text = credentials.View();
        request.set(http::field::authorization, beast::string_view(text.data(), text.size()));
    }
    if (!asked.Body.IsEmpty()) {
        request.set(http::field::content_type, "application/json");
        const std::string_view body = asked.Body.View();
        request.body().assign(body.begin(), body.end());
    }
    request.keep_alive(false);
    request.prepare_payload();
    return request;
}

std::optional<std::int64_t> ReadDate(const std::string& text) {
    std::tm time{};
    const char* end = strptime(text.c_str(), "%a, %d %b %Y %H:%M:%S GMT", &time);
    return end ? std::optional<std::int64_t>(timegm(&time)) : std::nullopt;
}

HttpAnswer Read(const Response& response) {
    const std::string_view body(response.body().data(), response.body().size());
    const beast::string_view type = response[http::field::content_type];
    constexpr beast::string_view json = "application/json";
    const bool isJson = type.size() >= json.size() && beast::iequals(type.substr(0, json.size()), json);
    if ((!body.empty() && !isJson) || !IsValidUtf8(body)) {
        return {.Failure = HttpFailure::Unusable};
    }
    return {.Status = static_cast<int>(response.result_int()),
            .Body = SecretText(body),
            .ServerTime = ReadDate(std::string(response[http::field::date]))};
}

struct Exchange {
    Exchange(NetThread::Inside& net, HttpRequest request, ServerAddress server, std::shared_ptr<HttpCall::Desk> desk)
        : Asked(std::move(request)),
          Server(std::move(server)),
          Desk(std::move(desk)),
          Stream(net.Context, net.Security),
          Deadline(net.Context, HttpClient::Patience) {}

    HttpRequest Asked;
    ServerAddress Server;
    std::shared_ptr<HttpCall::Desk> Desk;
    SecureStream Stream;
    asio::steady_timer Deadline;
};

asio::awaitable<HttpAnswer> Ask(Exchange& exchange) {
    co_await Connect(exchange.Stream, exchange.Server);
    const Request request = Write(exchange.Asked, exchange.Server);
    co_await http::async_write(exchange.Stream, request, asio::use_awaitable);

    ResponseParser parser;
    parser.body_limit(HttpAnswer::MaxBody);
    beast::basic_flat_buffer<WipingAllocator<char>> buffer;
    // By itself first: with the body behind it, Beast forgets that the body is too long, and makes room for it.
    co_await http::async_read_header(exchange.Stream, buffer, parser, asio::use_awaitable);
    co_await http::async_read(exchange.Stream, buffer, parser, asio::use_awaitable);
    co_return Read(parser.get());
}

asio::awaitable<void> Run(std::shared_ptr<Exchange> exchange) {
    HttpAnswer answer;
    try {
        answer = co_await Ask(*exchange);
    } catch (const UntrustedError&) {
        answer.Failure = HttpFailure::Untrusted;
    } catch (const boost::system::system_error& error) {
        const bool isTooLong = error.code() == http::error::body_limit || error.code() == http::error::header_limit;
        answer.Failure = isTooLong ? HttpFailure::Unusable : HttpFailure::Unreachable;
    }
    exchange->Desk->Lay(std::move(answer));
    exchange->Deadline.cancel();
}

}  // namespace

HttpCall HttpClient::Send(HttpRequest request) {
    auto desk = std::make_shared<HttpCall::Desk>();
    asio::post(net_.In().Context, [&net = net_.In(), request = std::move(request), server = server_, desk]() mutable {
        const auto exchange = std::make_shared<Exchange>(net, std::move(request), std::move(server), desk);
        exchange->Deadline.async_wait([exchange](const boost::system::error_code& error) {
            if (!error) {
                // A name may still be looked up, which nothing can stop.
                exchange->Desk->Lay({.Failure = HttpFailure::Unreachable});
                beast::get_lowest_layer(exchange->Stream).close();
            }
        });
        asio::co_spawn(net.Context, Run(exchange), asio::detached);
    });
    return HttpCall(desk);
}

}  // namespace Ordovan::Networking
