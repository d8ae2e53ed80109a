#pragma once

// Undoes what was done, last step first, unless all of it succeeded. Undo steps must not throw.
//
//     Rollback rollback;
//     Reserve(cells);
//     rollback.Add([&] { Release(cells); });
//     ...                    // an error here releases the cells
//     rollback.Dismiss();    // all is well: they stay

#include <functional>
#include <utility>
#include <vector>

namespace Ordovan {

class [[nodiscard]] Rollback {
public:
    Rollback() = default;
    Rollback(const Rollback&) = delete;
    Rollback& operator=(const Rollback&) = delete;
    ~Rollback() {
        for (auto step = steps_.rbegin(); step != steps_.rend(); ++step) {
            (*step)();
        }
    }

    void Add(std::function<void()> undo) { steps_.push_back(std::move(undo)); }
    void Dismiss() { steps_.clear(); }

private:
    std::vector<std::function<void()>> steps_;
};

}  // namespace Ordovan
