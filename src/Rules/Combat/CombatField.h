#pragma once

// The match as combat sees it: who lives, on which team, what each is made of, and what other rules add through their
// hooks. The parts of combat read entities afresh through it before every shot and hit.

#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

#include "Match/Entities/CombatTraits.h"
#include "Rules/Combat/CombatHooks.h"
#include "Rules/Combat/ICombatPolicy.h"
#include "Rules/State/MatchAuthority.h"

namespace Ordovan::Rules {

using namespace Match;

class CombatField {
public:
    CombatField(MatchAuthority& authority, ICombatPolicy& policy);

    MatchAuthority& Authority() const { return authority_; }
    const MatchState& State() const { return authority_.State(); }
    double Now() const { return authority_.Now(); }

    /// The unit or building as it is now; none when it is gone, dead or a resource.
    std::optional<EntityState> TryLive(const EntityKey& key) const;
    /// The owner's team: 0 for neutral owners, none for owners who don't take part.
    std::optional<int> TryTeam(std::int64_t owner) const;
    /// What the entity is made of and armed with, in its owner's faction.
    const CombatTraits& TraitsOf(const EntityState& entity) const;

    /// Calls `work` with everybody alive within `radius` of `center` and the distance, by kind and id. They are chosen
    /// first, so `work` may change the match; then the records are as they were before.
    template <typename Work>
    void ForEachWithin(const WorldPosition& center, double radius, Work work) {
        // Somebody's death may lead to another blast, which then finds no list to borrow.
        std::vector<EntityState> near = std::exchange(near_, {});
        near.clear();
        CollectWithin(center, radius, near);
        for (const EntityState& entity : near) {
            work(entity, GroundDistance(entity.Position, center));
        }
        near_ = std::move(near);
    }

    ICombatPolicy& Policy;
    CombatHooks Hooks;

private:
    void CollectWithin(const WorldPosition& center, double radius, std::vector<EntityState>& into) const;

    MatchAuthority& authority_;
    CombatTraitsTable traits_;
    std::vector<EntityState> near_;
};

}  // namespace Ordovan::Rules
