#pragma once

// What the players see of a match.
//
//     if (views.Sequence() != lastSequence) picture = views.Take(owner, picture);

#include <cstdint>
#include <memory>

#include "Base/SharedList.h"
#include "Core/Abilities/AbilityRecords.h"
#include "Core/Combat/CombatReadout.h"
#include "Core/View/ViewFeedSources.h"
#include "Core/View/ViewProjection.h"

namespace Ordovan::Core {
struct MatchRules;
}  // namespace Ordovan::Core

namespace Ordovan::Hosting {

class MatchViews {
public:
    explicit MatchViews(Core::MatchRules& rules) : rules_(rules) {}

    /// At the end of each frame: collects what the rules have to tell, in place of what they told before.
    void Publish();
    /// Rises with every frame: a new picture is due when it has changed.
    std::int64_t Sequence() const { return sequence_; }
    /// Something happened in the last frame that must be shown, such as a shot.
    bool HasEvents() const { return !combat_->empty() || !strikes_->empty(); }

    /// The match as this player and their team see it. `previous` is their picture before: what did not change is taken
    /// from it. Without events, it shows only how things stand.
    std::shared_ptr<const Core::ViewProjection> Take(std::int64_t viewer,
                                                     const std::shared_ptr<const Core::ViewProjection>& previous,
                                                     bool withEvents = true) const;

private:
    Core::ViewFeedSources AskAboutEntities() const;
    void AddSnapshots(Core::ViewFeedSources& sources) const;

    Core::MatchRules& rules_;
    SharedList<Core::CombatReadout> combat_ = EmptyList<Core::CombatReadout>();
    SharedList<Core::AbilityReadout> strikes_ = EmptyList<Core::AbilityReadout>();
    std::int64_t sequence_ = 0;
};

}  // namespace Ordovan::Hosting
