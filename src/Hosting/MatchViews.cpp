#include "Hosting/MatchViews.h"

#include "Hosting/MatchRules.h"

namespace Ordovan::Hosting {
namespace {

constexpr int MaxReadouts = 256;

template <typename Item>
SharedList<Item> ShareOrEmpty(std::vector<Item> items) {
    return items.empty() ? EmptyList<Item>() : Share(std::move(items));
}

}  // namespace

void MatchViews::Publish() {
    combat_ = ShareOrEmpty(rules_.Combat.DrainReadouts(MaxReadouts));
    sequence_ = NextCounter(sequence_);
}

}  // namespace Ordovan::Hosting
