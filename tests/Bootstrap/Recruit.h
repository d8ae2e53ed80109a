#pragma once

#include <algorithm>
#include <cmath>

#include "Match/Economy/PlacementPreview.h"
#include "Match/Map/FindAround.h"
#include "Match/PlayedMatch.h"

namespace Ordovan::Bootstrap {

/// Where the player may build this near their yard.
inline std::optional<Match::CellCoordinate> FindSite(const Match::PlayedMatch& match, std::string_view building) {
    const auto picture = match.Picture();
    const Match::CellRectangle& yard = picture->Buildings->front().Footprint;
    Match::PlacementPreview sites(match.Map());
    return Match::FindAround({yard.X, yard.Z}, 0, 12, [&](Match::CellCoordinate cell) {
        return sites.Check(*picture, building, cell) == Match::SafeRefusal::None;
    });
}

/// Called now and then, it gives the player soldiers: it builds a barracks and keeps it busy.
inline void Recruit(Match::PlayedMatch& match) {
    const auto picture = match.Picture();
    const auto& buildings = *picture->Buildings;
    const auto barracks = std::ranges::find(buildings, Name("Barracks"), &Match::BuildingSnapshot::DefinitionId);
    if (barracks == buildings.end()) {
        if (const auto site = buildings.empty() ? std::nullopt : FindSite(match, "Barracks")) {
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
