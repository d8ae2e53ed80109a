#pragma once

#include <algorithm>
#include <cmath>

#include "Core/Map/FindAround.h"
#include "Core/View/PlacementPreview.h"
#include "Core/View/PlayedMatch.h"

namespace Ordovan::Bootstrap {

/// Where the player may build this near their yard.
inline std::optional<Core::CellCoordinate> FindSite(const Core::PlayedMatch& match, std::string_view building) {
    const auto picture = match.Picture();
    const Core::CellRectangle& yard = picture->Buildings->front().Footprint;
    Core::PlacementPreview sites(match.Map());
    return Core::FindAround({yard.X, yard.Z}, 0, 12, [&](Core::CellCoordinate cell) {
        return sites.Check(*picture, building, cell) == Core::SafeRefusal::None;
    });
}

/// Called now and then, it gives the player soldiers: it builds a barracks and keeps it busy.
inline void Recruit(Core::PlayedMatch& match) {
    const auto picture = match.Picture();
    const auto& buildings = *picture->Buildings;
    const auto barracks = std::ranges::find(buildings, Name("Barracks"), &Core::BuildingSnapshot::DefinitionId);
    if (barracks == buildings.end()) {
        if (const auto site = buildings.empty() ? std::nullopt : FindSite(match, "Barracks")) {
            match.Submit(Core::CommandKind::PlaceBuilding, Core::Payload::Placement{"Barracks", site->X, site->Z});
        }
        return;
    }
    const auto queue = std::ranges::find(*picture->Queues, barracks->Key, &Core::ProductionQueueSnapshot::BuildingKey);
    if (queue != picture->Queues->end() && queue->Items.empty()) {
        match.Submit(Core::CommandKind::ProduceUnit, Core::Payload::Production{barracks->Key, "Minigunner"});
    }
}

}  // namespace Ordovan::Bootstrap
