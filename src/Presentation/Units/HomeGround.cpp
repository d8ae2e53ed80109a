#include "Presentation/Units/HomeGround.h"

#include <algorithm>

#include "Match/Economy/BuildReach.h"

namespace Ordovan::Presentation {

using namespace Match;

namespace {

/// From its buildings: new soldiers gather before them.
constexpr double Reach = 45;

/// A derrick may stand far away.
bool IsOfBase(const ViewEntity& entity) {
    const BuildingDefinition* building = BuildingDefinitions::TryGet(entity.DefinitionId);
    return building && building->NeutralIncome <= 0 && WidensBase(entity.DefinitionId, entity.IsBuilt);
}

}  // namespace

HomeGround::HomeGround(const ViewProjection& view, std::int64_t owner) : owner_(owner) {
    std::ranges::copy_if(*view.Entities, std::back_inserter(buildings_), [owner](const auto& entity) {
        return entity->Owner == owner && entity->Key.Kind == EntityKind::Building && IsOfBase(*entity);
    });
}

bool HomeGround::IsAttackedBy(const ProjectedReadout& event, const ViewEntity& victim) const {
    // Whoever walks through crystal is hurt by nobody, and a dog that comes to look around can't harm a base.
    const bool isAttack = event.Cause != DamageCause::Toxin && event.Cause != DamageCause::Claws;
    return event.Kind == CombatReadoutKind::Hit && isAttack && victim.Owner == owner_ &&
           victim.Key.Kind == EntityKind::Unit && std::ranges::any_of(buildings_, [&](const auto& building) {
               return GroundDistance(building->Position, victim.Position) <= building->SelectionRadius + Reach;
           });
}

}  // namespace Ordovan::Presentation
