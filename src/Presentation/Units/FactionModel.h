#pragma once

#include <string>

#include "Content/ModelLibrary.h"
#include "Definitions/Faction.h"
#include "Match/Entities/SupplyConfig.h"

namespace Ordovan::Presentation {

/// The model of a unit or building as a faction has it. Null when there is none.
inline const Content::Model* FindModel(std::string_view definitionId, Faction faction) {
    if (definitionId == Match::SupplyConfig::DecoyId) {
        definitionId = Match::SupplyConfig::DecoyMimicId;
    }
    const Content::Model* own =
        faction == Faction::Syndicate ? Content::FindModel("F2_" + std::string(definitionId)) : nullptr;
    return own ? own : Content::FindModel(definitionId);
}

}  // namespace Ordovan::Presentation
