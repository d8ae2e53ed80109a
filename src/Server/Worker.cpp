#include "Server/Worker.h"

namespace Ordovan::Server {

Worker::Worker(Loop& loop) : loop_(loop), thread_([this] { WorkOff(); }) {}

Worker::~Worker() {
    {
        const std::lock_guard lock(guard_);
        isEnding_ = true;
    }
    changed_.notify_one();
    thread_.join();
}

bool Worker::IsBusy() const {
    const std::lock_guard lock(guard_);
    return jobs_.size() >= MaxWaiting;
}

void Worker::Add(std::function<void()> job) {
    {
        const std::lock_guard lock(guard_);
        jobs_.push_back(std::move(job));
    }
    changed_.notify_one();
}

void Worker::WorkOff() {
    std::unique_lock lock(guard_);
    while (true) {
        changed_.wait(lock, [this] { return isEnding_ || !jobs_.empty(); });
        if (jobs_.empty()) {
            return;
        }
        const auto job = std::move(jobs_.front());
        jobs_.pop_front();
        lock.unlock();
        job();
        lock.lock();
    }
}

}  // namespace Ordovan::Server
