#include "Server/Loop.h"

#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/steady_timer.hpp>
#include <csignal>

#include "Base/Faults.h"

namespace Ordovan::Server {

namespace asio = boost::asio;

namespace {

struct Beat {
    asio::steady_timer Timer;
    std::chrono::milliseconds Period;
    std::function<void()> Work;

    static void Wait(std::shared_ptr<Beat> beat) {
        const auto next = beat->Timer.expiry() + beat->Period;
        beat->Timer.expires_at(std::max(next, std::chrono::steady_clock::now()));
        beat->Timer.async_wait([beat](const boost::system::error_code& error) {
            if (!error) {
                // Whatever becomes of the work.
                Wait(beat);
                beat->Work();
            }
        });
    }
};

void WaitForSignal(const std::shared_ptr<asio::signal_set>& signals, const std::function<void()>& work) {
    signals->async_wait([signals, work](const boost::system::error_code& error, int) {
        if (!error) {
            work();
            WaitForSignal(signals, work);
        }
    });
}

}  // namespace

Loop::Loop() : context_(std::make_unique<asio::io_context>(1)) {}
Loop::~Loop() = default;

void Loop::Run() {
    const auto guard = asio::make_work_guard(*context_);
    Faults faults("OV Server");
    // One player's trouble must not end the evening for all.
    while (!context_->stopped()) {
        faults.Guard("loop", [this] { context_->run(); });
    }
}

void Loop::Stop() {
    context_->stop();
}

void Loop::Post(std::function<void()> work) {
    asio::post(*context_, std::move(work));
}

void Loop::Every(std::chrono::milliseconds period, std::function<void()> work) {
    Beat::Wait(std::make_shared<Beat>(
        Beat{asio::steady_timer(*context_, std::chrono::steady_clock::now()), period, std::move(work)}));
}

void Loop::OnEndAsked(std::function<void()> work) {
    WaitForSignal(std::make_shared<asio::signal_set>(*context_, SIGTERM, SIGINT), work);
}

void Loop::OnTerminalClosed(std::function<void()> work) {
    struct sigaction present {};
    sigaction(SIGHUP, nullptr, &present);
    // Whoever has started it with nohup wants it to stay.
    if (present.sa_handler != SIG_IGN) {
        WaitForSignal(std::make_shared<asio::signal_set>(*context_, SIGHUP), work);
    }
}

}  // namespace Ordovan::Server
