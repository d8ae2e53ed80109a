#pragma once

#include "Core/Combat/ICombatPolicy.h"
#include "Core/Match/Commands/Commands.h"

namespace Ordovan::Hosting {

struct MatchRules;

/// What a match answers when the command router and the combat rules ask about it.
class HostPolicy final : public Core::ICommandPolicy, public Core::ICombatPolicy {
public:
    explicit HostPolicy(MatchRules& rules) : rules_(rules) {}

    bool HasDefinition(Core::EntityKind kind, std::string_view definitionId) override;
    bool IsTargetVisible(const Core::ActorContext& actor, const Core::EntityState& target) override;

    bool IsVisible(int team, const Core::EntityState& target) override;
    Core::CombatOperation Operation(const Core::EntityState& attacker) override;
    void OnDestroyed(const Core::EntityState& destroyed, const Core::EntityKey& attacker) override;

private:
    MatchRules& rules_;
};

}  // namespace Ordovan::Hosting
