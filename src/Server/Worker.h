#pragma once

// One thread for what would hold up the matches: hashing passwords, writing to the disk, making maps. Results come back
// to the loop.
//
//     worker.Run([=] { return MakeMap(seed); }, [this](std::optional<Map> map) { ... });   // none: it failed

#include <atomic>
#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <thread>
#include <type_traits>
#include <utility>

#include "Base/Faults.h"
#include "Server/Loop.h"

namespace Ordovan::Server {

class Worker {
public:
    /// Who comes when so many are waiting is asked to come again.
    static constexpr std::size_t MaxWaiting = 8;

    explicit Worker(Loop& loop);
    /// Finishes what it was given.
    ~Worker();
    Worker(const Worker&) = delete;
    Worker& operator=(const Worker&) = delete;

    bool IsBusy() const;

    /// `done` gets what `work` answers, or none when it threw.
    template <typename Work, typename Done>
    void Run(Work work, Done done) {
        // Both may hold secrets, which nobody copies.
        auto job = std::make_shared<std::pair<Work, Done>>(std::move(work), std::move(done));
        Add([this, job = std::move(job)]() mutable {
            using Result = std::optional<std::invoke_result_t<Work&>>;
            auto result = std::make_shared<Result>();
            const bool isDone = faults_.Guard("work", [&] { result->emplace(job->first()); });
            // Nothing of it is left here: what `done` holds belongs to the loop.
            loop_.Post([job = std::move(job), result = std::move(result), isDone] {
                job->second(isDone ? std::move(*result) : Result());
            });
        });
    }

private:
    void Add(std::function<void()> job);
    void WorkOff();

    Loop& loop_;
    Faults faults_{"OV Server"};
    mutable std::mutex guard_;
    std::condition_variable changed_;
    std::deque<std::function<void()>> jobs_;
    bool isEnding_ = false;
    std::thread thread_;
};

}  // namespace Ordovan::Server
