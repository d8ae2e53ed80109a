#include "Rules/View/FeedFilter.h"

#include <algorithm>
#include <utility>

#include "Match/Picture/ViewLimits.h"

namespace Ordovan::Rules {

FeedFilter::FeedFilter(const MatchState& state, const TeamVisibility& visibility, int team, std::int64_t viewer,
                       const ViewProjection& before)
    : state_(state),
      visibility_(visibility),
      team_(team),
      viewer_(state.TeamOf(viewer) == team ? viewer : 0),
      before_(before) {}

void FeedFilter::Fill(ViewProjection& view, ViewFeedSources& sources) const {
    FillBattlefield(view, sources);
    FillOwn(view, sources);
}

void FeedFilter::FillBattlefield(ViewProjection& view, ViewFeedSources& sources) const {
    Keep(sources.Crates, [&](const CrateSnapshot& crate) { return Sees(crate.Position); });
    view.Crates = ShareIfNew(before_.Crates, std::move(sources.Crates));

    // Wrecks, control points and bridges are known to all, and so is where a strike has come down.
    Keep(sources.Wrecks, [](const WreckSnapshot&) { return true; });
    view.Wrecks = ShareIfNew(before_.Wrecks, std::move(sources.Wrecks));
    view.ToxicZones = ShareIfNew(before_.ToxicZones, std::move(sources.ToxicZones));
    view.ControlPoints = ShareIfNew(before_.ControlPoints, std::move(sources.ControlPoints));
    view.Bridges = ShareIfNew(before_.Bridges, std::move(sources.Bridges));

    Keep(sources.Garrisons, [](const GarrisonStructureSnapshot&) { return true; });
    for (GarrisonStructureSnapshot& structure : sources.Garrisons) {
        if (structure.OccupantTeam != team_ && !Sees(structure.Center)) {
            structure.OccupantOwner = 0;
            structure.OccupantTeam = 0;
            structure.Occupants.clear();
        }
    }
    view.Garrisons = ShareIfNew(before_.Garrisons, std::move(sources.Garrisons));

    Keep(sources.SupplyTrucks, [&](const SupplyTruckSnapshot& truck) { return Knows(truck.Truck); });
    for (SupplyTruckSnapshot& truck : sources.SupplyTrucks) {
        if (!IsViewer(truck.Owner)) {
            truck.Pool = 0;
            truck.Cargo = 0;
            truck.ChargeEndsAt.reset();
        }
    }
    view.SupplyTrucks = ShareIfNew(before_.SupplyTrucks, std::move(sources.SupplyTrucks));
}

void FeedFilter::FillOwn(ViewProjection& view, ViewFeedSources& sources) const {
    Keep(sources.Support, [&](const SupportSnapshot& support) { return IsOwn(support.Recipient); });
    view.OwnSupport = ShareIfNew(before_.OwnSupport, std::move(sources.Support));

    Keep(sources.Captures,
         [&](const NeutralCaptureSnapshot& capture) { return IsOwn(capture.Engineer) && Knows(capture.Target); });
    view.OwnCaptures = ShareIfNew(before_.OwnCaptures, std::move(sources.Captures));

    Keep(sources.Transports, [&](const TransportSnapshot& transport) { return IsOwn(transport.Transport); });
    view.OwnTransports = ShareIfNew(before_.OwnTransports, std::move(sources.Transports));

    Keep(sources.UnitAbilities, [&](const UnitAbilitySnapshot& ability) { return IsOwn(ability.Unit); });
    view.OwnUnitAbilities = ShareIfNew(before_.OwnUnitAbilities, std::move(sources.UnitAbilities));

    Keep(sources.Abilities, [&](const AbilitySnapshot& ability) { return IsViewer(ability.Owner); });
    view.OwnAbilities = ShareIfNew(before_.OwnAbilities, std::move(sources.Abilities));

    Keep(sources.ReclaimArmed, [&](const EntityKey& unit) { return IsOwn(unit); });
    view.OwnReclaimArmed = ShareIfNew(before_.OwnReclaimArmed, std::move(sources.ReclaimArmed));

    if (viewer_ != 0) {
        view.OwnOrders = sources.OwnOrders;
    }
}

bool FeedFilter::Knows(const EntityKey& key) const {
    const auto entity = state_.TryGetLiving(key);
    return entity && visibility_.IsReplicatedTo(team_, *entity);
}

bool FeedFilter::IsOwn(const EntityKey& key) const {
    const auto entity = state_.TryGetLiving(key);
    return entity && IsViewer(entity->Owner);
}

/// Drops what the viewer must not know, and what is too much.
template <typename Item, typename Test>
void FeedFilter::Keep(std::vector<Item>& items, Test mayKnow) const {
    std::erase_if(items, [&](const Item& item) { return !mayKnow(item); });
    if (items.size() > ViewLimits::Items) {
        items.erase(items.begin() + ViewLimits::Items, items.end());
    }
}

}  // namespace Ordovan::Rules
