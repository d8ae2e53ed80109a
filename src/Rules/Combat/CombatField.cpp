#include "Rules/Combat/CombatField.h"

#include <cmath>

#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {

CombatField::CombatField(MatchAuthority& authority, ICombatPolicy& policy)
    : Policy(policy), authority_(authority), traits_(authority.State().GridSize()) {}

std::optional<EntityState> CombatField::TryLive(const EntityKey& key) const {
    auto entity = State().TryGetEntity(key);
    if (entity && (!entity->IsAlive() || key.Kind == EntityKind::Resource)) {
        entity.reset();
    }
    return entity;
}

std::optional<int> CombatField::TryTeam(std::int64_t owner) const {
    const int team = State().TeamOf(owner);
    return team > 0 || owner == 0 ? std::optional(team) : std::nullopt;
}

const CombatTraits& CombatField::TraitsOf(const EntityState& entity) const {
    return traits_.Of(FactionCatalog::FactionOf(State(), entity.Owner), entity);
}

void CombatField::CollectWithin(const WorldPosition& center, double radius, std::vector<EntityState>& into) const {
    const auto entities = State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        // Most are far away: one comparison shows it.
        if (std::fabs(entity.Position.X - center.X) <= radius && GroundDistance(entity.Position, center) <= radius &&
            entity.IsAlive() && entity.Key.Kind != EntityKind::Resource) {
            into.push_back(entity);
        }
    }
}

}  // namespace Ordovan::Rules
