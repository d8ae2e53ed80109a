#pragma once

#include <vector>

#include "Match/Picture/ViewProjection.h"
#include "Rules/State/MatchState.h"
#include "Rules/View/ViewFeedSources.h"
#include "Rules/Vision/TeamVisibility.h"

namespace Ordovan::Rules {

using namespace Match;

/// Takes what the rules tell about everybody, and leaves what one player and their team may know.
class FeedFilter {
public:
    /// `before` is the team's former picture: lists that are still the same are taken from it.
    FeedFilter(const MatchState& state, const TeamVisibility& visibility, int team, std::int64_t viewer,
               const ViewProjection& before);

    void Fill(ViewProjection& view, ViewFeedSources& sources) const;

private:
    void FillBattlefield(ViewProjection& view, ViewFeedSources& sources) const;
    void FillOwn(ViewProjection& view, ViewFeedSources& sources) const;

    bool Sees(const WorldPosition& position) const { return visibility_.IsPositionVisible(team_, position); }
    /// The entity is part of the team's picture.
    bool Knows(const EntityKey& key) const;
    bool IsViewer(std::int64_t owner) const { return viewer_ != 0 && owner == viewer_; }
    /// Whether the entity lives, and is the viewer's.
    bool IsOwn(const EntityKey& key) const;

    template <typename Item, typename Test>
    void Keep(std::vector<Item>& items, Test mayKnow) const;

    const MatchState& state_;
    const TeamVisibility& visibility_;
    int team_;
    /// The player whom the picture is for; 0 when it is nobody's in particular.
    std::int64_t viewer_;
    const ViewProjection& before_;
};

}  // namespace Ordovan::Rules
