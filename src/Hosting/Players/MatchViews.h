#pragma once

// What the players see of a match, and what has happened in its last frame. PlayerPictures make use of it.

#include <cstdint>
#include <memory>

#include "Core/View/ViewFeedSources.h"
#include "Core/View/ViewProjection.h"
#include "Hosting/Players/Witness.h"

namespace Ordovan::Core {
struct MatchRules;
}  // namespace Ordovan::Core

namespace Ordovan::Hosting {

class MatchViews {
public:
    explicit MatchViews(Core::MatchRules& rules) : rules_(rules) {}

    /// At the end of each frame: collects what the rules have to tell, in place of what they told before.
    void Publish();
    /// Shows the witness what one player may know of the last frame.
    void TellEvents(std::int64_t viewer, Witness& witness) const;

    /// The match as this player and their team see it. `previous` is their picture before: what did not change is taken
    /// from it. What has happened comes from the player's witness.
    std::shared_ptr<const Core::ViewProjection> Take(std::int64_t viewer,
                                                     const std::shared_ptr<const Core::ViewProjection>& previous,
                                                     Witness& witness) const;

private:
    Core::ViewFeedSources AskAboutEntities() const;
    void AddSnapshots(Core::ViewFeedSources& sources) const;

    Core::MatchRules& rules_;
    std::vector<Core::CombatReadout> combat_;
    std::vector<Core::AbilityReadout> strikes_;
};

}  // namespace Ordovan::Hosting
