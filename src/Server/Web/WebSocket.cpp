#include "Server/Web/WebSocket.h"

#include <algorithm>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <deque>

#include "Base/Faults.h"
#include "Server/Web/Connections.h"

namespace Ordovan::Server {

namespace websocket = beast::websocket;
using Networking::SocketMessage;

namespace {

/// The bytes of a whole message. A type of its own, so that the compression below is for the server's messages alone.
struct Whole : asio::const_buffer {
    using asio::const_buffer::const_buffer;
};

}  // namespace

}  // namespace Ordovan::Server

#if BOOST_VERSION < 108100
namespace boost::beast::websocket::detail {

/// Beast's own forgets after each message what it has sent, which makes pictures of a match seven times as long. This
/// one only ends the message; Beast does the same from 1.81 on.
template <>
bool impl_base<true>::deflate(net::mutable_buffer& out, buffers_suffix<Ordovan::Server::Whole>& rest, bool isLast,
                              std::size_t& taken, error_code& error) {
    constexpr std::size_t endMark = 4;
    const net::const_buffer in = beast::buffers_front(rest);
    zlib::z_params part;
    part.next_in = in.data();
    part.avail_in = in.size();
    part.next_out = out.data();
    part.avail_out = out.size();
    const auto write = [&](zlib::Flush flush) {
        pmd_->zo.write(part, flush, error);
        if (error == zlib::error::need_buffers) {
            error = {};
        }
    };
    write(zlib::Flush::none);
    taken = part.total_in;
    rest.consume(taken);
    bool isDone = false;
    if (isLast && part.avail_in == 0 && part.avail_out > 0) {
        write(zlib::Flush::block);
        // The mark must not be cut in two, since messages go without it.
        isDone = part.avail_out >= endMark + 2;
        if (isDone) {
            write(zlib::Flush::sync);
            part.total_out -= endMark;
        }
    }
    out = net::buffer(out.data(), part.total_out);
    return !isDone;
}

}  // namespace boost::beast::websocket::detail
#endif

namespace Ordovan::Server {

namespace {

/// How fast a player's messages are read; faster ones wait where they are, in the player's own queue.
class Pace {
public:
    /// How long to wait before the next one is read.
    std::chrono::milliseconds After(std::size_t size) {
        const auto now = std::chrono::steady_clock::now();
        const double passed = std::chrono::duration<double>(now - last_).count();
        last_ = now;
        // A message costs as much as the bytes that could have come in its place.
        const double cost = std::max(static_cast<double>(size), BytesPerSecond / MessagesPerSecond);
        debt_ = std::max(0.0, debt_ - passed * BytesPerSecond) + cost;
        const std::chrono::duration<double> rest(std::max(0.0, debt_ / BytesPerSecond - BurstSeconds));
        return std::chrono::duration_cast<std::chrono::milliseconds>(rest);
    }

private:
    static constexpr double BytesPerSecond = 16'384;
    static constexpr double MessagesPerSecond = 60;
    /// After a moment without connection, much comes at once.
    static constexpr double BurstSeconds = 4;

    double debt_ = 0;
    std::chrono::steady_clock::time_point last_ = std::chrono::steady_clock::now();
};

constexpr std::chrono::seconds MaxSilence{30};

class Socket final : public WebSocket, public std::enable_shared_from_this<Socket> {
public:
    Socket(SecureStream line, std::shared_ptr<Place> place)
        : stream_(std::in_place, std::move(line)),
          place_(std::move(place)),
          timer_(stream_->get_executor()),
          pause_(timer_.get_executor()) {
        place_->Cut = [this] { Cut(); };
    }

    asio::awaitable<void> Accept(const Request& request) {
        beast::get_lowest_layer(*stream_).expires_never();
        websocket::permessage_deflate compression;
        compression.server_enable = true;
        compression.compLevel = 6;
        stream_->set_option(compression);
        // After half of the silence, it asks whether the other side is still there.
        stream_->set_option(websocket::stream_base::timeout{Patience, MaxSilence, true});
        stream_->read_message_max(MaxMessage);
        co_await stream_->async_accept(request, asio::use_awaitable);
        CutAfter(Patience);
        ReceiveNext();
    }

    void Stay() override { place_->IsKept = true; }
    void Listen(Listener listener) override { listener_ = std::make_shared<Listener>(std::move(listener)); }

    void Send(SocketMessage message) override {
        if (isClosing_) {
            return;
        }
        waitingSize_ += message.Bytes.size();
        waiting_.push_back(std::move(message));
        if (waitingSize_ > MaxWaiting) {
            const auto listener = listener_;
            Close("delivery_overflow");
            if (listener->Closed) {
                listener->Closed();
            }
        } else {
            SendNext();
        }
    }

    void Close(std::string_view reason) override {
        if (std::exchange(isClosing_, true)) {
            return;
        }
        place_->IsKept = false;
        listener_ = std::make_shared<Listener>();
        // Some never answer a goodbye.
        CutAfter(std::chrono::seconds(5));
        const websocket::close_reason why(websocket::close_code::normal,
                                          beast::string_view(reason.data(), reason.size()));
        stream_->async_close(why, [self = shared_from_this()](const boost::system::error_code&) { self->Cut(); });
    }

private:
    // With callbacks, since a waiting coroutine would keep the stream alive.

    void ReceiveNext() {
        if (!stream_) {
            return;
        }
        stream_->async_read(buffer_, [self = shared_from_this()](const boost::system::error_code& error, std::size_t) {
            // Whoever is gone or sends what nobody may send hears no more.
            error ? self->End() : self->Take();
        });
    }

    void Take() {
        SocketMessage message{stream_->got_text(), beast::buffers_to_string(buffer_.data())};
        buffer_.clear();
        // It may be replaced meanwhile.
        const auto listener = listener_;
        if (listener->Received && !faults_.Guard("message", [&] { listener->Received(message); })) {
            End();
            return;
        }
        if (!isClosing_) {
            timer_.cancel();
        }
        pause_.expires_after(pace_.After(message.Bytes.size()));
        pause_.async_wait([self = shared_from_this()](const boost::system::error_code&) { self->ReceiveNext(); });
    }

    void SendNext() {
        if (isSending_ || isClosing_ || waiting_.empty()) {
            return;
        }
        isSending_ = true;
        sending_ = std::move(waiting_.front());
        waiting_.pop_front();
        stream_->text(sending_.IsText);
        stream_->async_write(Whole(sending_.Bytes.data(), sending_.Bytes.size()),
                             [self = shared_from_this()](const boost::system::error_code& error, std::size_t) {
                                 self->isSending_ = false;
                                 self->waitingSize_ -= self->sending_.Bytes.size();
                                 if (!error) {
                                     self->SendNext();
                                 }
                             });
    }

    void CutAfter(std::chrono::seconds time) {
        timer_.expires_after(time);
        timer_.async_wait([self = shared_from_this()](const boost::system::error_code& error) {
            if (!error) {
                self->Cut();
                self->ForgetSoon();
            }
        });
    }

    /// Beast's closing and its reading may wait for each other for ever, and would keep all of this alive.
    void ForgetSoon() {
        timer_.expires_after(std::chrono::seconds(1));
        timer_.async_wait([self = shared_from_this()](const boost::system::error_code& error) {
            if (!error) {
                self->stream_.reset();
            }
        });
    }

    void Cut() {
        if (stream_) {
            beast::get_lowest_layer(*stream_).close();
        }
    }

    void End() {
        Cut();
        timer_.cancel();
        isClosing_ = true;
        const auto listener = std::exchange(listener_, std::make_shared<Listener>());
        if (listener->Closed) {
            listener->Closed();
        }
    }

    std::optional<websocket::stream<SecureStream>> stream_;
    std::shared_ptr<Place> place_;
    asio::steady_timer timer_;
    beast::basic_flat_buffer<WipingAllocator<char>> buffer_;
    Pace pace_;
    asio::steady_timer pause_;
    Faults faults_{"OV Server"};
    std::shared_ptr<Listener> listener_ = std::make_shared<Listener>();
    std::deque<SocketMessage> waiting_;
    std::size_t waitingSize_ = 0;
    SocketMessage sending_;
    bool isSending_ = false;
    bool isClosing_ = false;
};

}  // namespace

asio::awaitable<std::shared_ptr<WebSocket>> Upgrade(SecureStream line, std::shared_ptr<Place> place,
                                                    const Request& request) {
    const auto socket = std::make_shared<Socket>(std::move(line), std::move(place));
    co_await socket->Accept(request);
    co_return socket;
}

}  // namespace Ordovan::Server
