#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "Base/SharedList.h"
#include "Match/Picture/AbilityRecords.h"
#include "Match/Picture/OwnOrderSnapshot.h"
#include "Match/Picture/Snapshots.h"
#include "Match/Picture/SupplyTruckSnapshot.h"
#include "Match/Picture/SupportSnapshot.h"
#include "Match/Picture/ViewRecords.h"
#include "Rules/Construction/BuildingRules.h"

namespace Ordovan::Rules {

using namespace Match;

/// Everything that the rules of a match tell about all players: what a picture is made from, beside the match and its
/// fog. Whatever is left out does not show.
struct ViewFeedSources {
    /// The viewing player; 0 for a team's picture that belongs to nobody in particular.
    std::int64_t ViewerOwner = 0;

    // Asked for each entity
    std::function<std::optional<EntityKey>(const EntityKey&)> TargetOf{};
    std::function<std::optional<BuildingSnapshot>(const EntityKey&)> BuildingOf{};
    std::function<int(const EntityKey&)> RankOf{};
    std::function<bool(const EntityKey&)> IsReversing{};
    std::function<bool(const EntityKey&)> IsGarrisoned{};

    /// What an EventFilter has told the viewer.
    SharedList<ProjectedReadout> Readouts = EmptyList<ProjectedReadout>();
    SharedList<AbilityReadout> AbilityReadouts = EmptyList<AbilityReadout>();

    std::optional<IonStormSnapshot> Storm{};
    std::vector<CrateSnapshot> Crates{};
    std::vector<WreckSnapshot> Wrecks{};
    std::vector<ToxicZoneSnapshot> ToxicZones{};
    std::vector<GarrisonStructureSnapshot> Garrisons{};
    std::vector<ControlPointSnapshot> ControlPoints{};
    std::vector<BridgeSnapshot> Bridges{};
    std::vector<SupplyTruckSnapshot> SupplyTrucks{};

    std::vector<SupportSnapshot> Support{};
    std::vector<NeutralCaptureSnapshot> Captures{};
    std::vector<TransportSnapshot> Transports{};
    std::vector<UnitAbilitySnapshot> UnitAbilities{};
    std::vector<AbilitySnapshot> Abilities{};
    /// What the viewing player's units have been told.
    SharedList<OwnOrderSnapshot> OwnOrders = EmptyList<OwnOrderSnapshot>();
    std::vector<EntityKey> ReclaimArmed{};
};

}  // namespace Ordovan::Rules
