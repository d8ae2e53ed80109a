#include "Rules/View/ProjectView.h"

#include "Rules/View/EntityPictures.h"
#include "Rules/View/FeedFilter.h"

namespace Ordovan::Rules {
namespace {

ViewFog FogOf(const MatchState& state, const TeamVisibility& visibility, int team) {
    return {.Revision = visibility.GetRevision(team),
            .ViewerTeam = team,
            .GridWidth = state.GridWidth(),
            .GridHeight = state.GridHeight(),
            .VisibleCells = visibility.GetVisibleCells(team),
            .ExploredCells = visibility.GetExploredCells(team),
            .RevealAll = visibility.IsRevealed(team)};
}

}  // namespace

std::shared_ptr<const ViewProjection> ProjectView(const MatchState& state, const TeamVisibility& visibility,
                                                  int viewerTeam, double serverTime, ViewFeedSources sources,
                                                  const std::shared_ptr<const ViewProjection>& previous) {
    static const ViewProjection nothing;
    const bool continues = previous && previous->ViewerTeam == viewerTeam;
    const ViewProjection& before = continues ? *previous : nothing;

    ViewProjection view{.Stamp = state.Stamp(),
                        .ContentIdentity = state.Settings().ContentRevision,
                        .RulesVersion = state.Settings().RulesRevision,
                        .Revision = visibility.GetRevision(viewerTeam),
                        .ServerTime = serverTime,
                        .ViewerTeam = viewerTeam,
                        .Fog = FogOf(state, visibility, viewerTeam),
                        .Storm = sources.Storm};
    if (viewerTeam > 0) {
        view.Readouts = sources.Readouts;
        view.AbilityReadouts = sources.AbilityReadouts;
        view.Entities = EntityPictures(state, visibility, viewerTeam, sources).Take(before.Entities);
        FeedFilter(state, visibility, viewerTeam, sources.ViewerOwner, before).Fill(view, sources);
    }
    return std::make_shared<const ViewProjection>(std::move(view));
}

}  // namespace Ordovan::Rules
