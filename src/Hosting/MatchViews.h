#pragma once

// What happened in the last frame, for those who show it: shots, hits, losses, strikes.

#include <cstdint>
#include <vector>

#include "Base/SharedList.h"
#include "Core/Combat/CombatReadout.h"

namespace Ordovan::Hosting {

using namespace Core;

struct MatchRules;

class MatchViews {
public:
    explicit MatchViews(MatchRules& rules) : rules_(rules) {}

    /// At the end of each frame: collects what the rules have to tell, in place of what they told before.
    void Publish();

    const SharedList<CombatReadout>& Combat() const { return combat_; }
    /// Rises with every frame: a new picture is due when it has changed.
    std::int64_t Sequence() const { return sequence_; }
    bool HasReadouts() const { return !combat_->empty(); }

private:
    MatchRules& rules_;
    SharedList<CombatReadout> combat_ = EmptyList<CombatReadout>();
    std::int64_t sequence_ = 0;
};

}  // namespace Ordovan::Hosting
