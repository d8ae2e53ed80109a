#pragma once

// The server's main thread: sockets, rooms and matches all run here, one thing after the other, so that none of them
// needs a lock. Whatever takes longer than a moment belongs to the Worker.

#include <chrono>
#include <functional>
#include <memory>

namespace boost::asio {
class io_context;
}

namespace Ordovan::Server {

class Loop {
public:
    Loop();
    ~Loop();
    Loop(const Loop&) = delete;
    Loop& operator=(const Loop&) = delete;

    /// Until somebody calls Stop.
    void Run();
    /// These two from any thread.
    void Stop();
    void Post(std::function<void()> work);

    /// Again and again; missed beats are not made up for.
    void Every(std::chrono::milliseconds period, std::function<void()> work);
    /// When the program is asked to end (SIGTERM, SIGINT).
    void OnEndAsked(std::function<void()> work);
    /// When the terminal that the program runs in is closed (SIGHUP): both the system and the shell may tell so.
    void OnTerminalClosed(std::function<void()> work);

    /// For sockets.
    boost::asio::io_context& Context() { return *context_; }

private:
    std::unique_ptr<boost::asio::io_context> context_;
};

}  // namespace Ordovan::Server
