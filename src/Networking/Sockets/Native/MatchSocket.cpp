#include "Networking/Sockets/MatchSocket.h"

#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <deque>
#include <mutex>

#include "Base/Secret.h"
#include "Networking/Sockets/Native/SecureStream.h"

namespace Ordovan::Networking {

namespace websocket = beast::websocket;

namespace {

constexpr std::chrono::seconds MaxGreeting{10};
constexpr std::chrono::seconds MaxSilence{45};

}  // namespace

/// Shared by the game, which sends and takes, and the network's thread, which does the rest.
class MatchSocket::Connection : public std::enable_shared_from_this<Connection> {
public:
    Connection(NetThread::Inside& net, ServerAddress server)
        : server_(std::move(server)), stream_(net.Context, net.Security), greeting_(net.Context, MaxGreeting) {}

    void Start() {
        greeting_.async_wait([self = shared_from_this()](const boost::system::error_code& error) {
            if (!error) {
                self->End(SocketState::Closed);
            }
        });
        asio::co_spawn(stream_.get_executor(), Run(shared_from_this()), asio::detached);
    }

    void Cut() {
        // Not the stream's executor: the line that reaches the server brings its own.
        asio::post(greeting_.get_executor(), [self = shared_from_this()] { self->End(SocketState::Closed); });
    }

    SocketState State() const {
        const std::lock_guard lock(guard_);
        return state_;
    }

    std::string CloseReason() const {
        const std::lock_guard lock(guard_);
        return closeReason_;
    }

    bool Send(bool isText, std::string_view bytes) {
        {
            const std::lock_guard lock(guard_);
            if (state_ > SocketState::Open || unsentSize_ + bytes.size() > MaxUnsent) {
                return false;
            }
            unsentSize_ += bytes.size();
            unsent_.push_back({isText, SecretText(bytes)});
        }
        asio::post(greeting_.get_executor(), [self = shared_from_this()] { self->SendNext(); });
        return true;
    }

    std::optional<SocketMessage> Take() {
        const std::lock_guard lock(guard_);
        if (arrived_.empty()) {
            return std::nullopt;
        }
        SocketMessage message = std::move(arrived_.front());
        arrived_.pop_front();
        arrivedSize_ -= message.Bytes.size();
        return message;
    }

private:
    struct Outgoing {
        bool IsText = false;
        /// The first one is a ticket.
        SecretText Bytes;
    };

    static asio::awaitable<void> Run(std::shared_ptr<Connection> self) {
        SocketState end = SocketState::Closed;
        try {
            co_await self->Greet();
            while (co_await self->Receive()) {
            }
        } catch (const UntrustedError&) {
            end = SocketState::Untrusted;
        } catch (const boost::system::system_error&) {
            // Nobody but the player needs to know why: they connect anew.
        }
        self->End(end);
    }

    asio::awaitable<void> Greet() {
        co_await Connect(stream_.next_layer(), server_);
        websocket::permessage_deflate compression;
        compression.client_enable = true;
        stream_.set_option(compression);
        stream_.set_option(websocket::stream_base::timeout{MaxGreeting, MaxSilence, true});
        stream_.read_message_max(MaxText);
        const std::string host = ServerAddress{server_.Host, server_.Port, {}}.ToString();
        co_await stream_.async_handshake(host, "/v1/play", asio::use_awaitable);
        greeting_.cancel();
        {
            const std::lock_guard lock(guard_);
            if (state_ == SocketState::Connecting) {
                state_ = SocketState::Open;
            }
        }
        SendNext();
    }

    asio::awaitable<bool> Receive() {
        std::size_t size = 0;
        do {
            size += co_await stream_.async_read_some(asio::buffer(buffer_) + size, asio::use_awaitable);
        } while (!stream_.is_message_done());
        SocketMessage message{stream_.got_text(), buffer_.substr(0, size)};

        const std::lock_guard lock(guard_);
        arrivedSize_ += message.Bytes.size();
        if (arrivedSize_ > MaxWaiting || (!message.IsText && message.Bytes.size() > MaxBinary)) {
            co_return false;
        }
        arrived_.push_back(std::move(message));
        co_return true;
    }

    void SendNext() {
        {
            const std::lock_guard lock(guard_);
            if (state_ != SocketState::Open || isSending_ || unsent_.empty()) {
                return;
            }
            isSending_ = true;
            sending_ = std::move(unsent_.front());
            unsent_.pop_front();
        }
        stream_.text(sending_.IsText);
        const std::string_view bytes = sending_.Bytes.View();
        stream_.async_write(asio::buffer(bytes),
                            [self = shared_from_this()](const boost::system::error_code& error, std::size_t) {
                                {
                                    const std::lock_guard lock(self->guard_);
                                    self->isSending_ = false;
                                    self->unsentSize_ -= self->sending_.Bytes.View().size();
                                    self->sending_ = {};
                                }
                                error ? self->End(SocketState::Closed) : self->SendNext();
                            });
    }

    void End(SocketState end) {
        {
            const std::lock_guard lock(guard_);
            if (state_ <= SocketState::Open) {
                state_ = end;
                closeReason_ = stream_.reason().reason.c_str();
            }
        }
        greeting_.cancel();
        beast::get_lowest_layer(stream_).close();
    }

    // Used by the network's thread alone
    ServerAddress server_;
    websocket::stream<SecureStream> stream_;
    asio::steady_timer greeting_;
    /// Never full: where one fills up within the last packed bytes of a message, Beast takes the message for broken.
    std::string buffer_ = std::string(MaxText + 1, '\0');
    Outgoing sending_;

    mutable std::mutex guard_;
    SocketState state_ = SocketState::Connecting;
    std::string closeReason_;
    std::deque<Outgoing> unsent_;
    std::size_t unsentSize_ = 0;
    bool isSending_ = false;
    std::deque<SocketMessage> arrived_;
    std::size_t arrivedSize_ = 0;
};

MatchSocket::MatchSocket(NetThread& net, const ServerAddress& server)
    : connection_(std::make_shared<Connection>(net.In(), server)) {
    connection_->Start();
}

MatchSocket::~MatchSocket() {
    connection_->Cut();
}

SocketState MatchSocket::State() const {
    return connection_->State();
}

std::string MatchSocket::CloseReason() const {
    return connection_->CloseReason();
}

bool MatchSocket::SendText(std::string_view text) {
    return connection_->Send(true, text);
}

bool MatchSocket::SendBinary(std::span<const std::uint8_t> bytes) {
    return connection_->Send(false, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

std::optional<SocketMessage> MatchSocket::Take() {
    return connection_->Take();
}

}  // namespace Ordovan::Networking
