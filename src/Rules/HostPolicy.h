#pragma once

#include "Rules/Combat/ICombatPolicy.h"
#include "Rules/Commands/CommandHandler.h"

namespace Ordovan::Rules {

using namespace Match;

struct MatchRules;

/// What a match answers when the command router and the combat rules ask about it.
class HostPolicy final : public ICommandPolicy, public ICombatPolicy {
public:
    explicit HostPolicy(MatchRules& rules) : rules_(rules) {}

    bool HasDefinition(EntityKind kind, std::string_view definitionId) override;
    bool IsTargetVisible(const ActorContext& actor, const EntityState& target) override;

    bool IsVisible(int team, const EntityState& target) override;
    CombatOperation Operation(const EntityState& attacker) override;
    void OnDestroyed(const EntityState& destroyed, std::int64_t byOwner) override;

private:
    MatchRules& rules_;
};

}  // namespace Ordovan::Rules
