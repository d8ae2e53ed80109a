#pragma once

#include <memory>
#include <utility>
#include <vector>

namespace Ordovan {

/// A picture that many may hold: never null, never changed. "Nothing changed" means the same pointer.
template <typename Item>
using SharedList = std::shared_ptr<const std::vector<Item>>;

template <typename Item>
SharedList<Item> Share(std::vector<Item> items) {
    return std::make_shared<const std::vector<Item>>(std::move(items));
}

/// The one empty list of its kind.
template <typename Item>
const SharedList<Item>& EmptyList() {
    static const SharedList<Item> empty = Share(std::vector<Item>{});
    return empty;
}

/// For lists that are mostly empty.
template <typename Item>
SharedList<Item> ShareOrEmpty(std::vector<Item> items) {
    return items.empty() ? EmptyList<Item>() : Share(std::move(items));
}

/// For lists that seldom change: `before` itself when the new one is equal.
template <typename Item>
SharedList<Item> ShareIfNew(const SharedList<Item>& before, std::vector<Item> items) {
    return items == *before ? before : Share(std::move(items));
}

/// The same for a list that is shared already.
template <typename Item>
SharedList<Item> KeepIfEqual(const SharedList<Item>& before, const SharedList<Item>& now) {
    return *now == *before ? before : now;
}

}  // namespace Ordovan
