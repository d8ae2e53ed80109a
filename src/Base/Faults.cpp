#include "Base/Faults.h"

#include <atomic>
#include <exception>
#include <typeinfo>

#include "Base/Log.h"
#include "Base/Numbers.h"

namespace Ordovan {
namespace {

std::atomic<std::int64_t> total = 0;

}  // namespace

std::int64_t Faults::Total() {
    return total;
}

void Faults::CountOne() {
    count_ = NextCounter(count_);
    ++total;
}

void Faults::RecordCurrent(std::string_view place) {
    CountOne();
    std::string type = "unknown";
    std::string what = "something that is no exception was thrown";
    try {
        throw;
    } catch (const std::exception& error) {
        type = typeid(error).name();
        what = error.what();
    } catch (...) {
    }
    if (logged_.insert(std::string(place) + '|' + type).second) {
        Log::Exception(tag_, std::string(place) + ": " + what);
    }
}

void Faults::Record(std::string_view place, std::string_view what) {
    CountOne();
    if (logged_.emplace(place).second) {
        Log::Warning(tag_, std::string(place) + ": " + std::string(what));
    }
}

}  // namespace Ordovan
