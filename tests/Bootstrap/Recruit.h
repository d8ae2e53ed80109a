#pragma once

#include <algorithm>
#include <cmath>

#include "Match/Economy/PlacementPreview.h"
#include "Match/Map/FindAround.h"
#include "Match/PlayedMatch.h"

namespace Ordovan::Bootstrap {

/// The player's first building of a type; null without one.
inline const Match::BuildingSnapshot* FindBuilding(const Match::PlayedMatch& match, std::string_view type) {
    const auto& buildings = *match.Picture()->Buildings;
    const auto found = std::ranges::find(buildings, Name(type), &Match::BuildingSnapshot::DefinitionId);
    return found == buildings.end() ? nullptr : &*found;
}

/// Where the player may build this near their yard.
inline std::optional<Match::CellCoordinate> FindSite(const Match::PlayedMatch& match, std::string_view building) {
    const auto picture = match.Picture();
    const Match::CellRectangle& yard = FindBuilding(match, "ConstructionYard")->Footprint;
    Match::PlacementPreview sites(match.Map());
    return Match::FindAround({yard.X, yard.Z}, 0, 12, [&](Match::CellCoordinate cell) {
        return sites.Check(*picture, building, cell) == Match::SafeRefusal::None;
    });
}

/// One of the player's buildings trains somebody.
inline bool IsTraining(const Match::PlayedMatch& match) {
    return std::ranges::any_of(*match.Picture()->Queues, [](const auto& queue) { return !queue.Items.empty(); });
}

/// Called now and then, it gives the player soldiers: it builds a barracks and keeps it busy.
inline void Recruit(Match::PlayedMatch& match) {
    const auto picture = match.Picture();
    const Match::BuildingSnapshot* barracks = FindBuilding(match, "Barracks");
    if (!barracks) {
        if (const auto site = FindBuilding(match, "ConstructionYard") ? FindSite(match, "Barracks") : std::nullopt) {
            match.Submit(Match::CommandKind::PlaceBuilding, Match::Payload::Placement{"Barracks", site->X, site->Z});
        }
        return;
    }
    const auto queue = std::ranges::find(*picture->Queues, barracks->Key, &Match::ProductionQueueSnapshot::BuildingKey);
    if (queue != picture->Queues->end() && queue->Items.empty()) {
        match.Submit(Match::CommandKind::ProduceUnit, Match::Payload::Production{barracks->Key, "Minigunner"});
    }
}

}  // namespace Ordovan::Bootstrap
