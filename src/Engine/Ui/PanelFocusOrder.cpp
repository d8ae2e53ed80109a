#include "Engine/Ui/PanelFocusOrder.h"

#include <algorithm>
#include <tuple>
#include <utility>

namespace Ordovan::Engine {

void PanelFocusOrder::Register(std::string id, int order, std::function<bool()> isAvailable,
                               std::function<void()> focus) {
    std::erase_if(entries_, [&](const Entry& entry) { return entry.Id == id; });
    entries_.push_back({std::move(id), order, std::move(isAvailable), std::move(focus)});
    std::ranges::sort(entries_, {}, [](const Entry& entry) { return std::tie(entry.Order, entry.Id); });
}

void PanelFocusOrder::Unregister(std::string_view id) {
    std::erase_if(entries_, [id](const Entry& entry) { return entry.Id == id; });
    if (current_ == id) {
        current_.clear();
    }
}

void PanelFocusOrder::Clear() {
    entries_.clear();
    current_.clear();
}

bool PanelFocusOrder::Step(int direction) {
    const auto count = static_cast<int>(entries_.size());
    const auto now = static_cast<int>(std::ranges::find(entries_, current_, &Entry::Id) - entries_.begin());
    // From nowhere, it begins at the end where the way begins.
    const int start = now < count ? now : direction > 0 ? -1 : count;
    for (int step = 1; step <= count; ++step) {
        // Registering or closing panels is up to whoever is called.
        const Entry entry = entries_[static_cast<std::size_t>((start + direction * step + count) % count)];
        if (entry.IsAvailable()) {
            current_ = entry.Id;
            entry.Focus();
            return true;
        }
    }
    return false;
}

void PanelFocusOrder::ChainVertical(const std::vector<Selectable*>& items) {
    const std::size_t count = items.size();
    for (std::size_t i = 0; i < count; ++i) {
        items[i]->SetNeighbor(Direction::Up, *items[(i + count - 1) % count]);
        items[i]->SetNeighbor(Direction::Down, *items[(i + 1) % count]);
    }
}

}  // namespace Ordovan::Engine
