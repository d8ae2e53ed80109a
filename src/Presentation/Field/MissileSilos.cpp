#include "Presentation/Field/MissileSilos.h"

#include <algorithm>

#include "Definitions/GameDefinition.h"
#include "Engine/Scene/Node.h"
#include "Presentation/Units/EntityView.h"

namespace Ordovan::Presentation {

using namespace Match;

namespace {

/// Of other players' missiles, everybody knows only how long one takes at best.
double NextAt(const ViewProjection& view, const ViewEntity& silo, double leftAt) {
    const auto own = std::ranges::find_if(*view.OwnAbilities, [&](const AbilitySnapshot& ability) {
        return ability.Owner == silo.Owner && ability.Ability == "nuke";
    });
    return own == view.OwnAbilities->end() ? leftAt + GameDefinition::Default.NukeCooldown : own->ReadyAt;
}

}  // namespace

void MissileSilos::Present(const ViewProjection& view) {
    for (const AbilityReadout& strike : *view.AbilityReadouts) {
        if (strike.Event != StrikeEvent::NukeLaunch || !strike.LaunchOrigin) {
            continue;
        }
        for (const auto& entity : *view.Entities) {
            if (entity->DefinitionId == "NuclearSilo" && GroundDistance(entity->Position, *strike.LaunchOrigin) < 1) {
                empty_[entity->Key] = strike.StartedAt;
            }
        }
    }
    std::erase_if(empty_, [&](const auto& left) {
        const auto silo = view.Find(left.first);
        const bool isReady = !silo || view.ServerTime >= NextAt(view, *silo, left.second);
        if (Engine::Node* model = entities_.VisualRoot(left.first)) {
            model->FindChild("Missile")->SetActive(isReady);
        }
        return isReady;
    });
}

}  // namespace Ordovan::Presentation
