#pragma once

#include <memory>
#include <vector>

#include "Match/Picture/ViewProjection.h"
#include "Rules/State/MatchState.h"
#include "Rules/View/ViewFeedSources.h"
#include "Rules/Vision/TeamVisibility.h"

namespace Ordovan::Rules {

using namespace Match;

/// Shows one team the units, buildings and crystal that it may know of.
class EntityPictures {
public:
    using List = SharedList<std::shared_ptr<const ViewEntity>>;

    EntityPictures(const MatchState& state, const TeamVisibility& visibility, int team, const ViewFeedSources& sources)
        : state_(state), visibility_(visibility), team_(team), sources_(sources) {}

    /// Records of `before` that still hold are used again, and so is the whole list.
    List Take(const List& before) const;

private:
    /// Adds the buildings of others in `before` whose place the team doesn't see any more.
    void Remember(const List& before, std::vector<std::shared_ptr<const ViewEntity>>& pictures) const;
    ViewEntity Describe(const EntityState& entity) const;
    void DescribeUnit(const EntityState& unit, ViewEntity& picture) const;
    void DescribeBuilding(const EntityState& building, ViewEntity& picture) const;
    void DescribeTarget(const EntityState& entity, ViewEntity& picture) const;

    const MatchState& state_;
    const TeamVisibility& visibility_;
    int team_;
    const ViewFeedSources& sources_;
};

}  // namespace Ordovan::Rules
