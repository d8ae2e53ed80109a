#include "Base/Name.h"

#include <set>

#include "Base/Beside.h"

namespace Ordovan {

Name::Name(std::string_view text) {
    if (text.empty()) {
        return;
    }
    static Mutex guard;
    static auto& texts = *new std::set<std::string, std::less<>>;
    const Lock lock(guard);
    auto known = texts.find(text);
    if (known == texts.end()) {
        known = texts.emplace(text).first;
    }
    text_ = &*known;
}

}  // namespace Ordovan
