/*
 * Stands between a player and a server on the same machine and passes their bytes on late, slowly
 * or not at all. For each connection it accepts it opens one to the server and runs two lanes, one
 * for each direction. A lane reads, cuts the bytes into pieces with a due time, waits and writes
 * them in order. Lanes work on the one thread that runs the context, while the test's thread sets
 * atomic values or posts work to it.
 */
#pragma once

// A bad network between a player and a server, for tests: everything arrives late, and now and then the line is cut.
//
//     RoughRoad road(server.Address().Port);
//     road.Delay = std::chrono::milliseconds(75);   // each way
//     road.BytesPerSecond = 40'000;                 // in small pieces
//     online.TrySetServer("127.0.0.1:" + ToText(road.Port()) + "#" + key);
//     road.Cut();
//     road.Mend();

#include <atomic>
#include <boost/asio.hpp>
#include <chrono>
#include <deque>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <thread>

namespace Ordovan::Networking {

class RoughRoad {
    using Tcp = boost::asio::ip::tcp;
    using Clock = std::chrono::steady_clock;

public:
    explicit RoughRoad(std::uint16_t server)
        : server_(boost::asio::ip::address_v4::loopback(), server),
          acceptor_(context_, Tcp::endpoint(boost::asio::ip::address_v4::loopback(), 0)) {
        // Has to be pending before the thread starts, because run() returns as soon as there is no
        // work. Port 0 above lets the system choose a free one.
        Accept();
        thread_ = std::thread([this] { context_.run(); });
    }
    ~RoughRoad() {
        // Comes before join(), since the pending accept would otherwise keep run() from returning.
        context_.stop();
        thread_.join();
    }
    RoughRoad(const RoughRoad&) = delete;
    RoughRoad& operator=(const RoughRoad&) = delete;

    std::uint16_t Port() const { return acceptor_.local_endpoint().port(); }
    /// Each way.
    std::atomic<std::chrono::milliseconds> Delay{};
    /// Each way of each connection.
    std::atomic<int> BytesPerSecond = 1'000'000'000;

    /// Nothing gets through until it is mended.
    void Cut() {
        // The flag turns new connections away at once, while the closing is posted because lanes_
        // is used on the context's thread.
        isCut_ = true;
        boost::asio::post(context_, [this] {
            for (const auto& lane : std::exchange(lanes_, {})) {
                lane->Close();
            }
        });
    }
    // Lets new connections through; those that were cut stay closed, so the player has to connect
    // again.
    void Mend() { isCut_ = false; }

private:
    /// One direction of a connection.
    struct Lane : std::enable_shared_from_this<Lane> {
        Lane(RoughRoad& road, std::shared_ptr<Tcp::socket> from, std::shared_ptr<Tcp::socket> to)
            : Road(road), From(std::move(from)), To(std::move(to)), Timer(road.context_) {}

        void Read() {
            From->async_read_some(
                boost::asio::buffer(Buffer),
                [self = shared_from_this()](const boost::system::error_code& error, std::size_t size) {
                    if (error) {
                        self->Close();
                        return;
                    }
                    // Asked before queueing: if something waits already, a Write is under way and
                    // goes on to the new pieces. A second one would mix its bytes into the same
                    // socket.
                    const bool isIdle = self->Waiting.empty();
                    self->Queue({self->Buffer.data(), size});
                    if (isIdle) {
                        self->Write();
                    }
                    self->Read();
                });
        }
        // Gives each piece the time at which it may leave. With a delay of 75 ms and 40'000 bytes
        // a second, 1200 bytes become 500, 500 and 200, due after 75, 87.5 and 100 ms, and the
        // lane is free after 105.
        void Queue(std::string_view bytes) {
            constexpr std::size_t piece = 500;
            Clock::time_point at = Clock::now() + Road.Delay.load();
            while (!bytes.empty()) {
                const std::string_view next = bytes.substr(0, piece);
                at = std::max(at, FreeAt);
                // BytesPerSecond is the divisor and must not be 0.
                FreeAt = at + std::chrono::nanoseconds(1'000'000'000 * next.size() / Road.BytesPerSecond);
                Waiting.push_back({at, std::string(next)});
                bytes.remove_prefix(next.size());
            }
        }
        void Write() {
            Timer.expires_at(Waiting.front().first);
            Timer.async_wait([self = shared_from_this()](const boost::system::error_code& error) {
                if (error) {
                    return;
                }
                boost::asio::async_write(*self->To, boost::asio::buffer(self->Waiting.front().second),
                                         [self](const boost::system::error_code& broken, std::size_t) {
                                             // Removed only now, because async_write reads
                                             // straight from this string until it is done.
                                             self->Waiting.pop_front();
                                             if (broken) {
                                                 self->Close();
                                             } else if (!self->Waiting.empty()) {
                                                 self->Write();
                                             }
                                         });
            });
        }
        // Ends the opposite lane as well, which uses the same two sockets: their pending
        // operations finish with an error. That lane then calls Close again, and the error codes
        // are ignored.
        void Close() {
            boost::system::error_code ignored;
            From->close(ignored);
            To->close(ignored);
        }

        RoughRoad& Road;
        std::shared_ptr<Tcp::socket> From;
        std::shared_ptr<Tcp::socket> To;
        boost::asio::steady_timer Timer;
        std::array<char, 16'384> Buffer{};
        std::deque<std::pair<Clock::time_point, std::string>> Waiting;
        /// When all that waits is through.
        Clock::time_point FreeAt;
    };

    void Accept() {
        const auto player = std::make_shared<Tcp::socket>(context_);
        acceptor_.async_accept(*player, [this, player](const boost::system::error_code& error) {
            const auto server = std::make_shared<Tcp::socket>(context_);
            boost::system::error_code refused;
            // When the road is cut or the server refuses, nothing keeps the player's socket after
            // this handler, so it closes and the player sees the connection end.
            if (!error && !isCut_ && !server->connect(server_, refused)) {
                for (const auto& lane :
                     {std::make_shared<Lane>(*this, player, server), std::make_shared<Lane>(*this, server, player)}) {
                    lanes_.insert(lane);
                    lane->Read();
                }
            }
            Accept();
        });
    }

    // Declared before the acceptor and the lanes, so that it is destroyed after them; their
    // sockets and timers still need it then.
    boost::asio::io_context context_;
    Tcp::endpoint server_;
    Tcp::acceptor acceptor_;
    std::atomic<bool> isCut_ = false;
    std::set<std::shared_ptr<Lane>> lanes_;
    std::thread thread_;
};

}  // namespace Ordovan::Networking
