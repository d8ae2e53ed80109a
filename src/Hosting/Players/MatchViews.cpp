#include "Hosting/Players/MatchViews.h"

#include "Rules/MatchRules.h"
#include "Rules/View/ProjectView.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;

void MatchViews::Publish() {
    combat_ = rules_.Combat.TakeReadouts();
    strikes_ = rules_.Strikes.TakeReadouts();
}

void MatchViews::TellEvents(std::int64_t viewer, Witness& witness) const {
    if (!combat_.empty() || !strikes_.empty()) {
        witness.See({rules_.State(), rules_.Visibility, viewer}, combat_, strikes_);
    }
}

std::shared_ptr<const ViewProjection> MatchViews::Take(std::int64_t viewer,
                                                       const std::shared_ptr<const ViewProjection>& previous,
                                                       Witness& witness) const {
    ViewFeedSources sources = AskAboutEntities();
    sources.ViewerOwner = viewer;
    sources.Readouts = witness.TakeReadouts();
    sources.AbilityReadouts = witness.TakeStrikes();
    // After a fault, the picture shows at least the match itself.
    rules_.Faults.Guard("picture", [&] { AddSnapshots(sources); });
    return ProjectView(rules_.State(), rules_.Visibility, rules_.State().TeamOf(viewer), rules_.Clock.Now,
                       std::move(sources), previous);
}

ViewFeedSources MatchViews::AskAboutEntities() const {
    ViewFeedSources sources;
    sources.TargetOf = [this](const EntityKey& key) { return rules_.Orders.Combat.GetTarget(key); };
    sources.BuildingOf = [this](const EntityKey& key) { return rules_.Buildings.TryGetBuildingSnapshot(key); };
    sources.RankOf = [this](const EntityKey& key) { return rules_.Combat.Rank(key); };
    sources.IsReversing = [this](const EntityKey& key) { return rules_.Orders.Book.IsReversing(key); };
    sources.IsGarrisoned = [this](const EntityKey& key) { return rules_.Garrisons.IsGarrisoned(key); };
    return sources;
}

void MatchViews::AddSnapshots(ViewFeedSources& sources) const {
    sources.Storm = rules_.Storms.Snapshot();
    sources.Crates = rules_.Crates.Snapshot();
    sources.Wrecks = rules_.Wrecks.Snapshot();
    sources.ToxicZones = rules_.ToxicZones.Snapshot();
    sources.ReclaimArmed = rules_.Reclaiming.Armed();
    sources.Garrisons = rules_.Garrisons.Snapshot();
    sources.ControlPoints = rules_.ControlPoints.Snapshot();
    sources.Bridges = rules_.Bridges.Snapshot();
    sources.Captures = rules_.Structures.SnapshotCaptures();
    sources.Transports = rules_.Transports.Snapshot();
    sources.UnitAbilities = rules_.UnitAbilities.Snapshot();
    sources.Abilities = rules_.Strikes.Snapshot(sources.ViewerOwner);
    sources.OwnOrders = rules_.Orders.Markers.Snapshot(sources.ViewerOwner);
    sources.SupplyTrucks = rules_.Supply.Snapshot();
    sources.Support = rules_.Support.SnapshotSupport();
}

}  // namespace Ordovan::Hosting
