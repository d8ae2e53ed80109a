#pragma once

// All that one team may know of a match at one moment. Presentation, effects, audio and panels read nothing else, and
// need not hide anything themselves.
//
//     for (const auto& entity : *view->Entities) ...
//     if (view->Entities == previous->Entities) ...   // no entity has changed
//
// What did not change since the team's previous picture is the same object: an entity's record, and each list as a
// whole. Only what just happened always comes in new lists.

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "Base/SharedList.h"
#include "Match/Picture/AbilityRecords.h"
#include "Match/Picture/OwnOrderSnapshot.h"
#include "Match/Picture/Snapshots.h"
#include "Match/Picture/SupplyTruckSnapshot.h"
#include "Match/Picture/SupportSnapshot.h"
#include "Match/Picture/ViewRecords.h"

namespace Ordovan::Match {

struct ViewProjection {
    MatchStamp Stamp;
    /// The revisions of content and rules that the match is played with.
    std::string ContentIdentity{};
    std::string RulesVersion{};
    /// The revision of the team's fog; it never falls within one match.
    std::int64_t Revision = 0;
    /// Seconds on the match clock.
    double ServerTime = 0;
    int ViewerTeam = 0;

    /// All entities that the team is told of, and enemy buildings that it remembers, by kind, then id.
    SharedList<std::shared_ptr<const ViewEntity>> Entities = EmptyList<std::shared_ptr<const ViewEntity>>();
    ViewFog Fog{};

    // What just happened; the next picture has others
    SharedList<ProjectedReadout> Readouts = EmptyList<ProjectedReadout>();
    /// Strikes and airdrops on their way. Owner is 0 for those of other players.
    SharedList<AbilityReadout> AbilityReadouts = EmptyList<AbilityReadout>();

    // The battlefield
    std::optional<IonStormSnapshot> Storm{};
    SharedList<CrateSnapshot> Crates = EmptyList<CrateSnapshot>();
    SharedList<WreckSnapshot> Wrecks = EmptyList<WreckSnapshot>();
    SharedList<ToxicZoneSnapshot> ToxicZones = EmptyList<ToxicZoneSnapshot>();
    /// Who holds a building is left out where the team can't see it.
    SharedList<GarrisonStructureSnapshot> Garrisons = EmptyList<GarrisonStructureSnapshot>();
    SharedList<ControlPointSnapshot> ControlPoints = EmptyList<ControlPointSnapshot>();
    SharedList<BridgeSnapshot> Bridges = EmptyList<BridgeSnapshot>();
    /// Every truck in sight; supplies, cargo and loading only of the viewer's own.
    SharedList<SupplyTruckSnapshot> SupplyTrucks = EmptyList<SupplyTruckSnapshot>();

    // The viewer's own affairs; allies don't see them
    SharedList<SupportSnapshot> OwnSupport = EmptyList<SupportSnapshot>();
    SharedList<NeutralCaptureSnapshot> OwnCaptures = EmptyList<NeutralCaptureSnapshot>();
    SharedList<TransportSnapshot> OwnTransports = EmptyList<TransportSnapshot>();
    SharedList<UnitAbilitySnapshot> OwnUnitAbilities = EmptyList<UnitAbilitySnapshot>();
    /// Superweapons and the airdrop.
    SharedList<AbilitySnapshot> OwnAbilities = EmptyList<AbilitySnapshot>();
    SharedList<OwnOrderSnapshot> OwnOrders = EmptyList<OwnOrderSnapshot>();
    /// Engineers told to reclaim wrecks.
    SharedList<EntityKey> OwnReclaimArmed = EmptyList<EntityKey>();

    /// The entity's record; null when the team is not told of it.
    std::shared_ptr<const ViewEntity> Find(const EntityKey& key) const;

    /// Cheap: lists are compared by identity.
    bool operator==(const ViewProjection&) const = default;
};

}  // namespace Ordovan::Match
