#pragma once

// Where the game goes on after an error, the error is counted, and logged once for its place and type.
//
//     Faults faults("OV Host");
//     faults.Guard("harvesters", [&] { harvesters.Tick(dt); });
//     faults.Count();

#include <cstdint>
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <utility>

namespace Ordovan {

class Faults {
public:
    /// `when` says at which moment something went wrong, in words that end a line: " after 723 s".
    explicit Faults(
        std::string tag, std::function<std::string()> when = [] { return std::string(); })
        : tag_(std::move(tag)), when_(std::move(when)) {}

    /// Runs `work`; false when it threw. Then don't read what `work` was to assign: GCC may have written half of it.
    template <typename Work>
    bool Guard(std::string_view place, Work&& work) {
        try {
            std::forward<Work>(work)();
            return true;
        } catch (...) {
            RecordCurrent(place);
            return false;
        }
    }

    /// Inside a catch block: counts the error being handled.
    void RecordCurrent(std::string_view place);
    /// A fault that is no exception.
    void Record(std::string_view place, std::string_view what);

    std::int64_t Count() const { return count_; }
    /// Faults of the whole program so far: to see that nothing went wrong anywhere.
    static std::int64_t Total();

private:
    void CountOne();

    std::string tag_;
    std::function<std::string()> when_;
    std::int64_t count_ = 0;
    std::set<std::string, std::less<>> logged_;
};

}  // namespace Ordovan
