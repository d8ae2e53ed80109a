#pragma once

// What the players see of a match, and what has happened in its last frame. PlayerPictures make use of it.

#include <cstdint>
#include <memory>

#include "Hosting/Players/Witness.h"
#include "Match/Picture/ViewProjection.h"
#include "Rules/View/ViewFeedSources.h"

namespace Ordovan::Rules {
struct MatchRules;
}  // namespace Ordovan::Rules

namespace Ordovan::Hosting {

class MatchViews {
public:
    explicit MatchViews(Rules::MatchRules& rules) : rules_(rules) {}

    /// At the end of each frame: collects what the rules have to tell, in place of what they told before.
    void Publish();
    /// Shows the witness what one player may know of the last frame.
    void TellEvents(std::int64_t viewer, Witness& witness) const;

    /// The match as this player and their team see it. `previous` is their picture before: what did not change is taken
    /// from it. What has happened comes from the player's witness.
    std::shared_ptr<const Match::ViewProjection> Take(std::int64_t viewer,
                                                      const std::shared_ptr<const Match::ViewProjection>& previous,
                                                      Witness& witness) const;

private:
    Rules::ViewFeedSources AskAboutEntities() const;
    void AddSnapshots(Rules::ViewFeedSources& sources) const;

    Rules::MatchRules& rules_;
    std::vector<Match::CombatReadout> combat_;
    std::vector<Match::AbilityReadout> strikes_;
};

}  // namespace Ordovan::Hosting
