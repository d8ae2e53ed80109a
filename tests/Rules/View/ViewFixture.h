#pragma once

// A match seen through the eyes of a team. The player's scout looks at the middle of the map; the north-east corner at
// (700, 700) lies in the dark, where an enemy camp sees.

#include <string_view>

#include "Rules/MatchFixture.h"
#include "Rules/View/EventFilter.h"
#include "Rules/View/ProjectView.h"

namespace Ordovan::Rules {

class ViewFixture : protected MatchFixture {
protected:
    static constexpr WorldPosition InSight{420, 0, 404};
    static constexpr WorldPosition InTheDark{700, 0, 700};

    using Picture = std::shared_ptr<const ViewProjection>;

    template <typename Happening>
    static auto ToldBy(const EventFilter& filter, const std::vector<Happening>& happenings) {
        std::vector<typename decltype(filter.Tell(happenings[0]))::value_type> told;
        for (const Happening& happening : happenings) {
            if (const auto item = filter.Tell(happening)) {
                told.push_back(*item);
            }
        }
        return ShareOrEmpty(std::move(told));
    }

    Picture See(std::int64_t viewer, const Picture& previous = {}) {
        Vision.Update();
        ViewFeedSources sources = Sources;
        sources.ViewerOwner = viewer;
        const EventFilter filter(Authority.State(), Vision, viewer);
        sources.Readouts = ToldBy(filter, Readouts);
        sources.AbilityReadouts = ToldBy(filter, Strikes);
        return ProjectView(Authority.State(), Vision, Authority.State().TeamOf(viewer), Clock.Now, std::move(sources),
                           previous);
    }
    void Change(const EntityKey& key, const WorldPosition& position, double hitPoints) {
        EntityState entity = Entity(key);
        entity.Position = position;
        entity.HitPoints = hitPoints;
        Authority.TryUpdateEntity(entity);
    }
    EntityKey AddUnitAt(std::int64_t owner, const WorldPosition& position, Name definition = "HeavyTank") {
        return AddUnit(owner, position.X, position.Z, definition);
    }

    TeamVisibility Vision{Authority.State()};
    ViewFeedSources Sources;
    /// What has just happened.
    std::vector<CombatReadout> Readouts;
    std::vector<AbilityReadout> Strikes;
    EntityKey Scout = AddUnit(PlayerOwner, 404, 404);
    EntityKey Camp = AddBuilding(EnemyOwner, 700, 700, "Barracks");
};

}  // namespace Ordovan::Rules
