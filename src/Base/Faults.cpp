#include "Base/Faults.h"

#include <atomic>
#include <exception>
#include <typeinfo>

#include "Base/Log.h"
#include "Base/Numbers.h"
#include "Base/ThrownFrom.h"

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
    const std::string where = std::string(place) + ": ";
    try {
        throw;
    } catch (const std::exception& error) {
        if (logged_.insert(where + typeid(error).name()).second) {
            Log::Exception(tag_, where + error.what() + when_() + ThrownFrom(error));
        }
    } catch (...) {
        if (logged_.insert(where).second) {
            Log::Exception(tag_, where + "something that is no exception was thrown" + when_());
        }
    }
}

void Faults::Record(std::string_view place, std::string_view what) {
    CountOne();
    if (logged_.emplace(place).second) {
        Log::Warning(tag_, std::string(place) + ": " + std::string(what) + when_());
    }
}

}  // namespace Ordovan
