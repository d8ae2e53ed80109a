#include "Base/Name.h"

#include <mutex>
#include <set>

namespace Ordovan {

Name::Name(std::string_view text) {
    if (text.empty()) {
        return;
    }
    static std::mutex guard;
    static auto& texts = *new std::set<std::string, std::less<>>;
    const std::lock_guard lock(guard);
    auto known = texts.find(text);
    if (known == texts.end()) {
        known = texts.emplace(text).first;
    }
    text_ = &*known;
}

}  // namespace Ordovan
