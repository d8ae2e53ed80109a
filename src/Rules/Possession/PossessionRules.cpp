#include "Rules/Possession/PossessionRules.h"

#include <algorithm>

namespace Ordovan::Rules {

bool PossessionRules::IsPossessed(const EntityKey& unit) const {
    return std::ranges::any_of(players_, [&](const auto& player) { return player.second.Unit == unit; });
}

std::optional<EntityKey> PossessionRules::TryGetPossessed(std::int64_t owner) const {
    const auto player = players_.find(owner);
    return player != players_.end() ? player->second.Unit : std::nullopt;
}

PossessionRefusal PossessionRules::TryBeginPossession(std::int64_t owner, const EntityState& unit, bool isGarrisoned,
                                                      double now) {
    if (unit.Owner != owner) {
        return PossessionRefusal::NotOwned;
    }
    if (unit.Key.Kind != EntityKind::Unit) {
        return PossessionRefusal::NotAUnit;
    }
    if (!unit.IsAlive()) {
        return PossessionRefusal::Dead;
    }
    if (isGarrisoned) {
        return PossessionRefusal::Garrisoned;
    }
    if (TryGetPossessed(owner) || IsPossessed(unit.Key)) {
        return PossessionRefusal::AlreadyPossessing;
    }
    Player& player = players_[owner];
    if (player.LeftAt && now < *player.LeftAt + MinReentryInterval) {
        return PossessionRefusal::Cooldown;
    }
    player.Unit = unit.Key;
    return PossessionRefusal::None;
}

std::optional<EntityKey> PossessionRules::TryEndPossession(std::int64_t owner, double now) {
    const auto released = TryGetPossessed(owner);
    if (released) {
        players_[owner] = {.Unit = std::nullopt, .LeftAt = now};
    }
    return released;
}

}  // namespace Ordovan::Rules
